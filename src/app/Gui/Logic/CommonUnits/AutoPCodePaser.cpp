#include "AutoPCodePaser.h"
#include "AccountManager.h"
#include "etlIni.h"
#include "trace.h"

CAutoPCodePaser* GetParserInstance()
{
    static auto* const instance = new CAutoPCodePaser;
    return instance;
}

void CAutoPCodePaser::Release()
{
    m_codes.clear();
    m_matched = -1;
}

void CAutoPCodePaser::Init()
{
    Release();
    void* file = profileOpen("/config/system/autop_code.cfg");
    for (int number = 1; file && number <= 50; ++number) {
        const std::string section = "autoprovision" + std::to_string(number);
        const auto read = [&](const char* key) {
            return std::string(profileGetString(file, section.c_str(), key, ""));
        };
        const autop_info info{read("user"), read("password"), read("server_address"),
                              read("Name"), read("AES"),      read("MAC_AES")};
        if (const std::string code = read("code"); !code.empty())
            m_codes.push_back({code, info});
    }
    if (file)
        profileClose(file);
}

// Compares the dialled text with the code: 1 equal, 0 the beginning of the code, -1 neither.
static int Match(const std::string& code, const std::string& text)
{
    if (text.empty() || code.compare(0, text.size(), text) != 0)
        return -1;
    return code.size() == text.size();
}

int CAutoPCodePaser::MatchAutopEnterCode(const std::string& text)
{
    const int match = Match("**731**", text);
    if (match == 1)
        m_matched = -1;
    return match;
}

int CAutoPCodePaser::MatchAutoPCodePrefix(const std::string& text)
{
    if (text.empty())
        return -1;
    m_matched = -1;
    for (size_t i = 0; i < m_codes.size(); ++i) {
        const int match = Match(m_codes[i].code, text);
        if (match == 1)
            m_matched = int(i);
        if (match >= 0)
            return match;
    }
    return -1;
}

int CAutoPCodePaser::MatchAutoProvisionPrefix(const std::string& text)
{
    const int match = MatchAutopEnterCode(text);
    if (match >= 0)
        return match;
    return CAccountManager::GetInstance()->GetUsableAccountCount() > 0 ? -1 : MatchAutoPCodePrefix(text);
}

const autop_info* CAutoPCodePaser::GetMatchedAutopData() const
{
    if (m_matched >= 0)
        return &m_codes[m_matched].info;
    app_log(MODULE_PHONEKIT, 6, "no matched autop code\n");
    return nullptr;
}
