/*
 * Keeps the stored language and the texts loaded by the language helper in step. A new choice goes
 * into the model first and is then loaded, while OnMessage loads the stored language again after a
 * change announced with ST_LANGUAGE. VeryfyLanguage replaces a stored language that the helper
 * does not list.
 */
#include "LanguageController.h"

namespace NS_SETTING {

using Languages = ETL_ArrayHelper::chObjArray<CLangInfo, true, 4>;

static void Translate(const std::string& language)
{
    GetLanguageHelper()->UninitializeLangHelper();
    GetLanguageHelper()->InitializeLangHelper(language);
}

void CLanguageController::SetCurrentLanguage(const std::string& language)
{
    if (language == GetCurrentLanguage())
        return;
    m_model.SetCurrentLanguage(language);
    Translate(language);
}

bool CLanguageController::GetLanguageList(LanguageItemListData* list) const
{
    Languages languages;
    if (!list || !GetLanguageHelper()->GetAllLangInfo(languages))
        return false;
    for (int i = 0; i < languages.GetSize(); ++i) {
        const auto& language = languages[i];
        list->push_back({std::string(language.name), std::string(language.text2), std::string(language.text3)});
    }
    return true;
}

void CLanguageController::VeryfyLanguage()
{
    Languages languages;
    // An empty current language is never found, so it is replaced as well. If the list cannot be
    // read, the setting stays.
    if (!GetLanguageHelper()->GetAllLangInfo(languages) || FindLanguage(languages, GetCurrentLanguage()))
        return;
    if (FindLanguage(languages, "English"))
        SetCurrentLanguage("English");
    else if (languages.GetSize() > 0)
        SetCurrentLanguage(std::string(languages[0].name));
}

bool CLanguageController::FindLanguage(const Languages& languages, std::string name) const
{
    for (int i = 0; !name.empty() && i < languages.GetSize(); ++i)
        if (languages[i].name == name.c_str())
            return true;
    return false;
}

int CLanguageController::OnMessage(msgObject& msg)
{
    if (msg.wParam != ST_LANGUAGE)
        return 0;
    const std::string language = GetInstance()->GetCurrentLanguage();
    Tell(SETTING_MSG_LANGUAGE, language);
    Translate(language);
    // Comes last, so that the helper already has the new language when the app is notified.
    EtlMsgHandler_NotifyApp(true, SETTING_MSG_LANGUAGE, 0, 0);
    return 0;
}

}
