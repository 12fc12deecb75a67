#include "absent.h"

#include "TextFitting.h"

QString cutTextForWidth(const QString& text, const QFontMetrics& fm, int width, bool anywhere)
{
    Absent(__func__);
    return {};
}

QString replaceTextByWidth(const QString& text, int width, const QFontMetrics& fm)
{
    Absent(__func__);
    return {};
}

QString replaceLabelText(const QString& text, QLabel* label)
{
    Absent(__func__);
    return {};
}

int GetSumPage(int pageHeight, const std::vector<int>& heights, std::vector<int>& itemsPerPage)
{
    Absent(__func__);
    return {};
}
