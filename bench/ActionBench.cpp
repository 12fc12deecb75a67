// Small jobs through the worker pool and back to the caller's thread, compared with Qt's pool and a queued result.
#include <benchmark/benchmark.h>
#include <QCoreApplication>
#include <QThreadPool>
#include "TaskActionThreadManager.h"
#include "jobrunner.h"

constexpr int kJobs = 1000;

struct Job : NS_TA::CTaskAction {
    Job() : CTaskAction(NS_TA::TA_XML_BROWSER) { SetSync(false); }
    bool Exec() override { return true; }
};

struct Receiver : NS_TA::CTaskActionCallbackBase {
    void OnTaskActionCallback(NS_TA::CTaskAction*) override { ++results; }
    int results = 0;
};

static void Actions(benchmark::State& state)
{
    static chThreadLocal caller("caller");
    static const bool created = uCSystemShareHelpergetGlobalObject()->CreateLocalThread(&caller);
    if (!created)
        return state.SkipWithError("no thread");
    Receiver receiver;
    for (auto _ : state) {
        receiver.results = 0;
        for (int i = 0; i < kJobs; ++i) {
            auto* job = NS_TA::CreateObject<Job>();
            job->SetCallback(&receiver);
            TaskAction_ExecAction(job);
            job->Release();
        }
        while (receiver.results < kJobs)
            caller.ProcessOne(1000);
    }
    state.SetItemsProcessed(state.iterations() * kJobs);
}
BENCHMARK(Actions)->UseRealTime();

static void Actions_Qt(benchmark::State& state)
{
    QThreadPool pool;
    pool.setMaxThreadCount(5);
    QObject receiver;
    int results = 0;
    for (auto _ : state) {
        results = 0;
        for (int i = 0; i < kJobs; ++i)
            pool.start([&] { QMetaObject::invokeMethod(&receiver, [&] { ++results; }, Qt::QueuedConnection); });
        while (results < kJobs)
            QCoreApplication::processEvents();
    }
    state.SetItemsProcessed(state.iterations() * kJobs);
}
BENCHMARK(Actions_Qt)->UseRealTime();

int main(int argc, char** argv)
{
    QCoreApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    NS_TA::CTaskActionThreadManager::RemoveInstance();
}
