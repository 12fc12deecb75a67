/*
 * Keeps what the server reports about the shared appearances of one line. ParseSCANotify replaces
 * the whole picture: m_status gets one status per appearance, with appearance 1 in slot 0, and
 * m_list gets the reports whose status lies between alerting and bridge-held. It then updates the
 * local calls' appearances and the lights. The lookups read these two, while m_callIn separately
 * remembers callers by appearance. InitBSSCAManager has to run first, since it creates the slots.
 */
#include "SCAStatusManager.h"
#include <algorithm>
#include "trace.h"

// m_status grows by kStep slots at a time; kMaxAppearances stops a huge index in a notify from
// using up memory.
constexpr int kStep = 25, kMaxAppearances = 1000;   // appearances

static bool IsIndex(const std::vector<BLF_STATUS_CODE>& status, int index)
{
    return index >= 1 && index <= static_cast<int>(status.size());
}

template <class Condition>
static const SCA_Info* Find(const std::vector<SCA_Info>& list, Condition condition)
{
    const auto found = std::find_if(list.begin(), list.end(), condition);
    return found == list.end() ? nullptr : &*found;
}

void CSCAStatusManager::InitBSSCAManager(int accountId)
{
    m_accountId = accountId;
    // m_bReported survives a new start, so a line that has heard from the server before begins
    // with idle slots.
    m_status.assign(kStep, m_bReported ? CN_BLF_STATUS_SCA_IDLE : CN_BLF_STATUS_SCA_UNKNOWN);
    m_list.clear();
    m_callIn.clear();
}

bool CSCAStatusManager::ParseSCANotify(const std::string& text)
{
    if (text.empty())
        return false;
    m_bReported = true;
    m_list.clear();
    // An appearance that the notify leaves out counts as idle.
    std::fill(m_status.begin(), m_status.end(), CN_BLF_STATUS_SCA_IDLE);
    for (const SCA_Info& info : ParseSCAStatus(text)) {
        if (info.index > kMaxAppearances)
            continue;
        // Index 30 grows 25 slots to 50. The loop ends because the parser gives indexes from 1 up.
        while (!IsIndex(m_status, info.index))
            m_status.resize(m_status.size() + kStep, CN_BLF_STATUS_SCA_IDLE);
        m_status[info.index - 1] = info.status;
        if (info.status < CN_BLF_STATUS_SCA_ALERTING || info.status > CN_BLF_STATUS_SCA_BRIDGE_HELD)
            continue;
        app_log(MODULE_SHARED_LINES, 6, "[SCA] Add ScaInfo: index[%d] status[%d] display[%s] uri[%s]\n", info.index,
                info.status, info.displayName.c_str(), info.uri.c_str());
        m_list.push_back(info);
    }
    UpdateCallerAppearances();
    UpDateLightInfo();
    return true;
}

BLF_STATUS_CODE CSCAStatusManager::GetStatusByIndex(int index) const
{
    const BLF_STATUS_CODE status = IsIndex(m_status, index) ? m_status[index - 1] : CN_BLF_STATUS_SCA_UNKNOWN;
    app_log(MODULE_SHARED_LINES, 6, "CSCAStatusManager::GetStatusByIndex(%d) m_iAppearanceNum(%d) [%d]\n", index,
            static_cast<int>(m_status.size()), status);
    return status;
}

// Returns 0 until the server has reported. An idle slot with a local session is passed over, as
// the server may not have reported that call yet. With all 25 slots taken it adds 25 more and
// returns 26. Nothing is reserved for the caller.
int CSCAStatusManager::GetFirstFreeIndex()
{
    if (!m_bReported)
        return 0;
    int index = 1;
    while (IsIndex(m_status, index) && (m_status[index - 1] != CN_BLF_STATUS_SCA_IDLE || GetSession(index)))
        ++index;
    if (!IsIndex(m_status, index))
        m_status.resize(m_status.size() + kStep, CN_BLF_STATUS_SCA_IDLE);
    return index;
}

// Lasts until the next notify, and leaves m_list as it is.
void CSCAStatusManager::SetFreeIndex(int index)
{
    if (IsIndex(m_status, index))
        m_status[index - 1] = CN_BLF_STATUS_SCA_IDLE;
}

const SCA_Info* CSCAStatusManager::GetFirstInfoByStatus(BLF_STATUS_CODE status) const
{
    return Find(m_list, [=](const SCA_Info& info) { return info.status == status; });
}

const SCA_Info* CSCAStatusManager::GetScaInfoByIndex(int index) const
{
    return Find(m_list, [=](const SCA_Info& info) { return info.index == index; });
}

// Leaves out private holds and appearances that have a session at this phone.
std::vector<SCA_Info> CSCAStatusManager::GetList() const
{
    std::vector<SCA_Info> list;
    std::copy_if(m_list.begin(), m_list.end(), std::back_inserter(list), [this](const SCA_Info& info) {
        return info.status != CN_BLF_STATUS_SCA_HELD_PRIVATE && !GetSession(info.index);
    });
    return list;
}

const SCA_CallIn_Info* CSCAStatusManager::GetCallInInfoByIndex(int index) const
{
    const auto caller = m_callIn.find(index);
    return caller == m_callIn.end() ? nullptr : &caller->second;
}

bool CSCAStatusManager::GetLineIndexCallInfo(int index, std::string& displayName, std::string& uri) const
{
    const SCA_Info* info = GetScaInfoByIndex(index);
    if (!info)
        return false;
    const SCA_CallIn_Info* caller = GetCallInInfoByIndex(index);
    // A remembered caller takes precedence over the server's report.
    displayName = caller ? caller->displayName : info->displayName;
    uri = caller ? caller->uri : info->uri;
    return true;
}

void CSCAStatusManager::AddCallInInfo(int index, const std::string& displayName, const std::string& uri)
{
    if (index > 0 && !uri.empty())
        m_callIn[index] = {index, displayName, uri};
}

// Forgets the callers whose appearance is no longer in m_list.
void CSCAStatusManager::UpDateCallInList()
{
    for (auto caller = m_callIn.begin(); caller != m_callIn.end();)
        caller = GetScaInfoByIndex(caller->first) ? std::next(caller) : m_callIn.erase(caller);
}
