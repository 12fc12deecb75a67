#include "absent.h"

#include "LanguageController.h"

namespace NS_SETTING {

void CLanguageController::SetCurrentLanguage(const std::string& language)
{
    Absent(__func__);
}

bool CLanguageController::GetLanguageList(LanguageItemListData* list) const
{
    Absent(__func__);
    return {};
}

void CLanguageController::VeryfyLanguage()
{
    Absent(__func__);
}

bool CLanguageController::FindLanguage(const ETL_ArrayHelper::chObjArray<CLangInfo, true, 4>& languages,
                                       std::string name) const
{
    Absent(__func__);
    return {};
}

int CLanguageController::OnMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
