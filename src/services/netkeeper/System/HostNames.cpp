#include "HostNames.h"
#include <netdb.h>
#include <cstring>
#include <map>
#include <mutex>
#include "SystemNetwork.h"
#include "etlBase.h"
#include "messageData.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

enum WORKER_STATE { WORKER_IDLE = 0, WORKER_BUSY = 1 };

// The workers of this daemon by task id.
struct HostWorkers {
    std::mutex lock;
    std::map<unsigned, int> states;
};

HostWorkers& GetHostWorkers()
{
    static HostWorkers& list = *new HostWorkers;
    return list;
}

addrinfo* LookUp(const char* name, int family)
{
    addrinfo wanted{}, *answers = nullptr;
    wanted.ai_family = family;
    wanted.ai_socktype = SOCK_DGRAM;
    wanted.ai_protocol = IPPROTO_UDP;
    return getaddrinfo(name, nullptr, &wanted, &answers) == 0 ? answers : nullptr;
}

int FamilyOf(int ipMode) { return ipMode == IP_MODE_V4 ? AF_INET : ipMode == IP_MODE_V6 ? AF_INET6 : AF_UNSPEC; }

const sockaddr* FindFamily(const addrinfo* answers, int family)
{
    for (; answers; answers = answers->ai_next)
        if (answers->ai_family == family)
            return answers->ai_addr;
    return nullptr;
}

int LookUpIPv4(const std::string& name)
{
    in_addr address{};
    addrinfo* answers = LookUp(name.c_str(), AF_INET);
    if (!answers)
        return -1;
    memcpy(&address, &reinterpret_cast<const sockaddr_in*>(answers->ai_addr)->sin_addr, sizeof address);
    freeaddrinfo(answers);
    return static_cast<int>(address.s_addr);
}

// One worker stays for the next look-up; any other ends after its answer.
void KeepOrEndWorker(unsigned task)
{
    HostWorkers& tasks = GetHostWorkers();
    std::lock_guard lock(tasks.lock);
    const auto worker = tasks.states.find(task);
    if (worker == tasks.states.end())
        return;
    if (tasks.states.size() == 1) {
        worker->second = WORKER_IDLE;
        return;
    }
    tasks.states.erase(worker);
    msgPostMsgToThread(task, TM_QUIT, 0, 0);
}

}

int ResolveHostAddresses(const char* name, in_addr* ipv4, bool* foundIPv4, in6_addr* ipv6, bool* foundIPv6)
{
    if (!name || !foundIPv4 || !foundIPv6)
        return 0;
    *foundIPv4 = *foundIPv6 = false;
    addrinfo* answers = LookUp(name, FamilyOf(OpenNetworkInfo()->ipMode));
    if (!answers)
        return 0;
    if (const sockaddr* found = FindFamily(answers, AF_INET); found && ipv4) {
        memcpy(ipv4, &reinterpret_cast<const sockaddr_in*>(found)->sin_addr, sizeof *ipv4);
        *foundIPv4 = true;
    }
    if (const sockaddr* found = FindFamily(answers, AF_INET6); found && ipv6) {
        memcpy(ipv6, &reinterpret_cast<const sockaddr_in6*>(found)->sin6_addr, sizeof *ipv6);
        *foundIPv6 = true;
    }
    freeaddrinfo(answers);
    return 1;
}

int HostWorkerHandler(msgObject& msg)
{
    if (msg.id != MSG_GET_HOST_BY_NAME)
        return -1;
    const int address = msg.GetExtraData() ? LookUpIPv4(textOf(msg)) : -1;
    msg.ReplyMessage(address);
    KeepOrEndWorker(etlGetCurrentTaskId());
    return address;
}

unsigned StartHostWorker()
{
    const std::string name = std::to_string(etlGetTickCount()) + "_gethostbyname";
    chThreadLocal* worker = msgLaunchCallbackWorkThread(name.c_str(), HostWorkerHandler);
    etlErrorMessage(worker != nullptr, __FILE__, __LINE__, "pNewThread != NULL");
    if (!worker)
        return 0;
    const unsigned task = worker->GetTaskId();
    HostWorkers& tasks = GetHostWorkers();
    std::lock_guard lock(tasks.lock);
    tasks.states[task] = WORKER_BUSY;
    return task;
}

void StopHostWorkers()
{
    std::map<unsigned, int> workers;
    {
        HostWorkers& tasks = GetHostWorkers();
        std::lock_guard lock(tasks.lock);
        workers.swap(tasks.states);
    }
    auto* process = uCSystemShareHelpergetGlobalObject();
    for (const auto& [task, state] : workers)
        process->ShutdownLocalThread(process->GetLocalThreadByTaskID(task));
}
