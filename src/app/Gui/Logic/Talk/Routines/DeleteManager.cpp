#include "DeleteManager.h"
#include <algorithm>
#include <utility>
#include <vector>
#include "threadTimer.h"
#include "trace.h"

namespace {
struct DeleteQueue {
    std::vector<CBaseDeleteLater*> targets;
    IntervalTimer timer;
};

DeleteQueue& TheDeleteQueue()
{
    static auto* const one = new DeleteQueue;   // never destroyed: destructors of static objects may still use it
    return *one;
}
}

void CBaseDeleteLater::deleteLater() { CDeleteManager::deleteLater(this); }

void CDeleteManager::deleteLater(CBaseDeleteLater* target)
{
    auto& targets = TheDeleteQueue().targets;
    if (!target)
        return;
    if (std::count(targets.begin(), targets.end(), target)) {
        app_log(MODULE_TALK, 3, "[deleteLater:Error] target already exist!!!\n");
        return;
    }
    targets.push_back(target);
    TheDeleteQueue().timer.Start(1);
}

bool CDeleteManager::OnTimer(uintptr_t timerId)
{
    if (!TheDeleteQueue().timer.Is(timerId))
        return false;
    TheDeleteQueue().timer.Cancel();
    DeleteTraget();
    return true;
}

void CDeleteManager::DeleteTraget()
{
    for (CBaseDeleteLater* target : std::exchange(TheDeleteQueue().targets, {}))
        delete target;
}
