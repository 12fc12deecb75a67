#include "absent.h"

#include "DlgZeroStatus.h"

CDlgZeroStatus::CDlgZeroStatus(QWidget* parent)
{
    Absent(__func__);
}

bool CDlgZeroStatus::LoadPageData()
{
    Absent(__func__);
    return {};
}
