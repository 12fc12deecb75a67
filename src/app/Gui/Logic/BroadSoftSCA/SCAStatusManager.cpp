#include "SCAStatusManager.h"
#include <algorithm>
#include "trace.h"

constexpr int kStep = 25, kMost = 1000;         // appearances

static bool IsIndex(const std::vector<BLF_STATUS_CODE>& status, int index)
{
    return index >= 1 && index <= static_cast<int>(status.size());
}

void CSCAStatusManager::InitBSSCAManager(int accountId)
{
    m_iAccountId = accountId;
    m_vStatus.assign(kStep, CN_BLF_STATUS_SCA_UNKNOWN);
    m_vList.clear();
    m_vCallIn.clear();
    m_bReported = false;
}

bool CSCAStatusManager::ParseSCANotify(const std::string& text)
{
    if (text.empty())
        return false;
    m_bReported = true;
    m_vList.clear();
    std::fill(m_vStatus.begin(), m_vStatus.end(), CN_BLF_STATUS_SCA_IDLE);
    for (const SCA_Info& info : ParseSCAStatus(text)) {
        if (info.index > kMost)
            continue;
        while (!IsIndex(m_vStatus, info.index))
            m_vStatus.resize(m_vStatus.size() + kStep, CN_BLF_STATUS_SCA_IDLE);
        m_vStatus[info.index - 1] = info.status;
        if (info.status < CN_BLF_STATUS_SCA_ALERTING || info.status > CN_BLF_STATUS_SCA_BRIDGE_HELD)
            continue;
        app_log(MODULE_SHARED_LINES, 6, "[SCA] Add ScaInfo: index[%d] status[%d] display[%s] uri[%s]\n", info.index,
                info.status, info.displayName.c_str(), info.uri.c_str());
        m_vList.push_back(info);
    }
    UpDateLightInfo();
    return true;
}

BLF_STATUS_CODE CSCAStatusManager::GetStatusByIndex(int index) const
{
    const BLF_STATUS_CODE status = IsIndex(m_vStatus, index) ? m_vStatus[index - 1] : CN_BLF_STATUS_SCA_UNKNOWN;
    app_log(MODULE_SHARED_LINES, 6, "CSCAStatusManager::GetStatusByIndex(%d) m_iAppearanceNum(%d) [%d]\n", index,
            static_cast<int>(m_vStatus.size()), status);
    return status;
}

int CSCAStatusManager::GetFirstFreeIndex()
{
    if (!m_bReported)
        return 0;
    const auto free = std::find(m_vStatus.begin(), m_vStatus.end(), CN_BLF_STATUS_SCA_IDLE);
    const int index = static_cast<int>(free - m_vStatus.begin()) + 1;
    if (free == m_vStatus.end())
        m_vStatus.resize(m_vStatus.size() + kStep, CN_BLF_STATUS_SCA_IDLE);
    return index;
}

void CSCAStatusManager::SetFreeIndex(int index)
{
    if (IsIndex(m_vStatus, index))
        m_vStatus[index - 1] = CN_BLF_STATUS_SCA_IDLE;
}

template <class Condition>
static const SCA_Info* Find(const std::vector<SCA_Info>& list, Condition condition)
{
    const auto found = std::find_if(list.begin(), list.end(), condition);
    return found == list.end() ? nullptr : &*found;
}

const SCA_Info* CSCAStatusManager::GetFirstInfoByStatus(BLF_STATUS_CODE status) const
{
    return Find(m_vList, [=](const SCA_Info& info) { return info.status == status; });
}

const SCA_Info* CSCAStatusManager::GetScaInfoByIndex(int index) const
{
    return Find(m_vList, [=](const SCA_Info& info) { return info.index == index; });
}

bool CSCAStatusManager::BeShowSharedCalls() const
{
    return Find(m_vList, [](const SCA_Info& info) { return info.status != CN_BLF_STATUS_SCA_HELD_PRIVATE; });
}

const SCA_CallIn_Info* CSCAStatusManager::GetCallInInfoByIndex(int index) const
{
    const auto caller = m_vCallIn.find(index);
    return caller == m_vCallIn.end() ? nullptr : &caller->second;
}

void CSCAStatusManager::AddCallInInfo(int index, const std::string& displayName, const std::string& uri)
{
    if (index > 0 && !uri.empty())
        m_vCallIn[index] = {index, displayName, uri};
}

void CSCAStatusManager::UpDateCallInList()
{
    for (auto caller = m_vCallIn.begin(); caller != m_vCallIn.end();)
        caller = GetScaInfoByIndex(caller->first) ? std::next(caller) : m_vCallIn.erase(caller);
}
