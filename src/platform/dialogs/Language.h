// All screen texts are in English, but go through this translator all the same.
#pragma once
#include <string>
#include "etlArray.h"
#include "etlString.h"

class QString;

struct CLangInfo
{
    ETL_StringHelper::chReferenceStringT<char> name, text2, text3, text4;
};

class CLanguageHelper
{
public:
    void    InitializeLangHelper(const std::string& language);      // no effect on the texts
    void    UninitializeLangHelper();
    bool    GetAllLangInfo(ETL_ArrayHelper::chObjArray<CLangInfo, true, 4>& languages);
    QString TranslateText(const QString& text);
    QString TranslateKeyLabel(const QString& label);                // of a key that the user has not labelled
};
CLanguageHelper* GetLanguageHelper();
