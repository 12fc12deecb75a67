#include "Language.h"
#include <QString>

void CLanguageHelper::InitializeLangHelper(const std::string&) {}
void CLanguageHelper::UninitializeLangHelper() {}
QString CLanguageHelper::TranslateText(const QString& text) { return text; }

bool CLanguageHelper::GetAllLangInfo(ETL_ArrayHelper::chObjArray<CLangInfo, true, 4>& languages)
{
    CLangInfo english;
    english.name = "English";
    languages.Add(english);
    return true;
}

CLanguageHelper* GetLanguageHelper()
{
    static CLanguageHelper helper;
    return &helper;
}
