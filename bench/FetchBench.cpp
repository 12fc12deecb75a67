// Transfers over the loopback, compared with curl: one large file, many small ones. "cpu": CPU seconds of the client.
// Both check the server's certificate, as the phone does.
#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include "tests/FetchServers.h"
#include "tests/TestCertificates.h"

static const int kSmallFiles = 2000;
static const char* const kSites[] = {"http://127.0.0.1:8080/", "https://127.0.0.1:8443/"};

static void PrepareFiles()
{
    mkdir("/tmp/www", 0755);
    mkdir("/tmp/got", 0755);
    WriteText("/tmp/www/large", "");
    if (truncate("/tmp/www/large", 1 << 30) != 0)
        abort();
    for (int i = 1; i <= kSmallFiles; i++)
        WriteText("/tmp/www/" + std::to_string(i), std::string(2000, 'x'));
    const TestCertificate certificate({"127.0.0.1", "IP:127.0.0.1"});
    WriteText("/tmp/server.pem", certificate.Pem() + certificate.Key());
    mkdir("/tmp/trusted", 0755);
    WriteText("/tmp/trusted/" + certificate.Hash() + ".0", certificate.Pem());
}

static bool Fetch(const std::string& url, const std::string& path)
{
    dl_url_info info{DL_HTTP_GET, url.c_str(), nullptr, nullptr, nullptr, nullptr, nullptr};
    dl_error_info error;
    char redirected[DL_URL_BUFFER_SIZE];
    return dl_http_recv_to_file(&info, path.c_str(), redirected, &error) == 0;
}

static bool Read(const std::string& url)
{
    dl_url_info info{DL_HTTP_GET, url.c_str(), nullptr, nullptr, nullptr, nullptr, nullptr};
    dl_error_info error;
    char redirected[DL_URL_BUFFER_SIZE];
    dl_http_handle* handle = nullptr;
    if (dl_http_open(&handle, &info, redirected, &error) != 0)
        return false;
    std::vector<char> piece(64 * 1024);
    int got;
    do
        got = dl_http_read(handle, piece.data(), unsigned(piece.size()), &error);
    while (got > 0);
    dl_http_close(handle);
    return got == 0;
}

static void StartServer()
{
    static bool started = false;
    if (std::exchange(started, true))
        return;
    PrepareFiles();
    WriteText("/tmp/nginx.conf", R"(
        user root; daemon off; pid /tmp/nginx.pid; error_log /tmp/nginx.log;
        events {}
        http {
            access_log off; sendfile on; keepalive_requests 10000; root /tmp/www;
            ssl_certificate /tmp/server.pem; ssl_certificate_key /tmp/server.pem;
            client_body_temp_path /tmp/b; proxy_temp_path /tmp/p; fastcgi_temp_path /tmp/f;
            uwsgi_temp_path /tmp/u; scgi_temp_path /tmp/s;
            server { listen 8080; listen 8443 ssl; }
        })");
    static const ServerProgram nginx({"nginx", "-c", "/tmp/nginx.conf"}, 8080);
    SetNumber(DL_OPTIONS_MAX_FILESIZE, UINT32_MAX);
    SetNumber(DL_OPTIONS_TIMEOUT, 10);
    SetNumber(DL_OPTIONS_SSL_METHOD, 3);
    SetNumber(DL_OPTIONS_SSL_TRUST, 1);
    SetNumber(DL_OPTIONS_SSL_CHECK_CN, 1);
    dl_set_option(DL_OPTIONS_SSL_CA_TRUST_USE_PATH, "/tmp/trusted");
    Read(std::string(kSites[0]) + "large"); // the file is in memory from now on
}

static double CpuSeconds(int who)
{
    rusage usage;
    getrusage(who, &usage);
    return double(usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) +
           double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e6;
}

static bool Curl(const std::string& url, const std::string& path)
{
    std::vector<std::string> command{"curl", "-s", "-f", "--cacert", "/tmp/server.pem", "-o", path, url};
    std::vector<char*> arguments;
    for (std::string& each : command)
        arguments.push_back(each.data());
    arguments.push_back(nullptr);
    pid_t pid;
    int status = 1;
    return posix_spawnp(&pid, "curl", nullptr, nullptr, arguments.data(), environ) == 0 &&
           waitpid(pid, &status, 0) == pid && status == 0;
}

template <class Transfer>
static void Measure(benchmark::State& state, int who, Transfer transfer)
{
    StartServer();
    const std::string site = kSites[state.range(0)];
    const double before = CpuSeconds(who);
    for (auto _ : state) {
        if (!transfer(site))
            state.SkipWithError("transfer failed");
    }
    state.counters["cpu"] = benchmark::Counter(CpuSeconds(who) - before, benchmark::Counter::kAvgIterations);
    state.SetLabel(site.substr(0, site.find(':')));
}

static void LargeFile_fetch(benchmark::State& state)
{
    Measure(state, RUSAGE_SELF, [](const std::string& site) { return Read(site + "large"); });
}

static void LargeFile_curl(benchmark::State& state)
{
    Measure(state, RUSAGE_CHILDREN, [](const std::string& site) { return Curl(site + "large", "/dev/null"); });
}

static void SmallFiles_fetch(benchmark::State& state)
{
    Measure(state, RUSAGE_SELF, [](const std::string& site) {
        for (int i = 1; i <= kSmallFiles; i++) {
            if (!Fetch(site + std::to_string(i), "/tmp/got/" + std::to_string(i)))
                return false;
        }
        return true;
    });
}

static void SmallFiles_curl(benchmark::State& state)
{
    Measure(state, RUSAGE_CHILDREN, [](const std::string& site) {
        return Curl(site + "[1-" + std::to_string(kSmallFiles) + "]", "/tmp/got/#1");
    });
}

// curl gets the small files over one connection. The phone opens one for each transfer, since transfers are rare.
BENCHMARK(LargeFile_fetch)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(LargeFile_curl)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(SmallFiles_fetch)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(SmallFiles_curl)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
