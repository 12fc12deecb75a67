// The phonebook with 1,000 contacts, compared with an SQLite table of the same contacts with an index by number.
// A caller's name is also looked up among 10,000 contacts, and in directories of servers.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <fstream>
#include <string>
#include "ContactBroadSoftModel.h"
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"
#include "GuiThread.h"
#include "XsiServer.h"
#include "configParser.h"

using namespace NS_DIRECTORY;

int netIsNetworkReady() { return 1; }

namespace {

constexpr int kContacts = 1000;
std::string NameOf(int i) { return "Contact " + std::to_string(1000 + i); }
std::string NumberOf(int i) { return std::to_string(100000 + i); }

void WritePhonebook(int contacts = kContacts)
{
    mkdir("/config/data", 0777);
    std::ofstream file("/config/data/contact_list.xml");
    file << "<root_contact>";
    for (int i = 0; i < contacts; ++i)
        file << "<contact display_name='" << NameOf(i) << "' office_number='" << NumberOf(i) << "' group_id_name='0'/>";
    file << "</root_contact>";
}

class Table {
public:
    explicit Table(int contacts = kContacts)
    {
        sqlite3_open("/config/data/contacts.db", &m_base);
        Run("drop table if exists contact; create table contact (name text, number text); begin");
        for (int i = 0; i < contacts; ++i)
            Run("insert into contact values ('" + NameOf(i) + "', '" + NumberOf(i) + "')");
        Run("commit; create index by_number on contact (number)");
    }
    ~Table() { sqlite3_close(m_base); }

    void Run(const std::string& sql) { sqlite3_exec(m_base, sql.c_str(), nullptr, nullptr, nullptr); }
    sqlite3_stmt* Prepare(const char* sql)
    {
        sqlite3_stmt* statement = nullptr;
        sqlite3_prepare_v2(m_base, sql, -1, &statement, nullptr);
        return statement;
    }
    static int Count(sqlite3_stmt* statement, const std::string& value)     // rows found; also reads their names
    {
        sqlite3_bind_text(statement, 1, value.c_str(), -1, SQLITE_TRANSIENT);
        int rows = 0;
        for (; sqlite3_step(statement) == SQLITE_ROW; ++rows)
            benchmark::DoNotOptimize(std::string(reinterpret_cast<const char*>(sqlite3_column_text(statement, 0))));
        sqlite3_reset(statement);
        return rows;
    }

private:
    sqlite3* m_base = nullptr;
};

// In phoneui a new phonebook reuses the memory of the old one, since the heap has other data behind it. Here the memory
// might be returned to the system and fetched again each time, depending on how the heap happens to end.
void KeepMemory()
{
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
}

void Load(benchmark::State& state)
{
    KeepMemory();
    WritePhonebook();
    for (auto _ : state)
        benchmark::DoNotOptimize(CContactGeneralModel().GetContacts().size());
}

void LoadFromSQLite(benchmark::State& state)
{
    Table table;
    for (auto _ : state) {
        sqlite3_stmt* all = table.Prepare("select name, number from contact where number > ? order by name");
        benchmark::DoNotOptimize(Table::Count(all, ""));
        sqlite3_finalize(all);
    }
}

void SearchNextKey(benchmark::State& state)
{
    WritePhonebook();
    CContactGeneralModel phonebook;
    const char* const keys[] = {"c", "co", "con", "cont", "contact 1", "contact 15"};
    size_t key = 0;
    for (auto _ : state) {
        ContactGeneralSearchItemListData list;
        list.count = 10;
        phonebook.Search(&list, "local_contact_0", keys[key++ % std::size(keys)]);
        benchmark::DoNotOptimize(list.total);
    }
}

void SearchNextKeyInSQLite(benchmark::State& state)
{
    Table table;
    sqlite3_stmt* search = table.Prepare("select name from contact where name like '%' || ? || '%' order by name");
    const char* const keys[] = {"c", "co", "con", "cont", "contact 1", "contact 15"};
    size_t key = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(Table::Count(search, keys[key++ % std::size(keys)]));
    sqlite3_finalize(search);
}

// Sources of a caller's name

class Phonebook {
public:
    explicit Phonebook(int contacts)
    {
        WritePhonebook(contacts);
        m_model.ReloadContactXml();
    }
    bool Knows(const std::string& number) { return !m_model.GetContactNameByPhoneNumber(number.c_str()).empty(); }

private:
    CContactGeneralModel m_model;
};

// Two remote phonebooks, each with half of the contacts.
class RemotePhonebooks {
public:
    explicit RemotePhonebooks(int contacts) : m_contacts(contacts)
    {
        std::ofstream file("/config/data/remote_phonebook_list.xml");
        file << "<root_remote_phonebook><item name='0' url='" << m_server.Url("/0") << "'/><item name='1' url='"
             << m_server.Url("/1") << "'/></root_remote_phonebook>";
        file.close();
        configParser_SetConfigInt("SearchNameFromRemoteSwitch", 1);
        m_model.ReloadConfigure();
        GuiThread::Until([&] { return Knows(NumberOf(0)) && Knows(NumberOf(m_contacts - 1)); });
    }
    bool Knows(const std::string& number) { return !m_model.GetContactNameByNumber(number).empty(); }

private:
    void Serve(int client) const
    {
        const bool isSecond = ScriptedServer::Hear(client, "\r\n\r\n").compare(0, 6, "GET /1") == 0;
        std::string book = "<IPPhoneBook><Menu Name='All'>";
        for (int i = isSecond ? m_contacts / 2 : 0; i < (isSecond ? m_contacts : m_contacts / 2); ++i)
            book += "<Unit Name='" + NameOf(i) + "' Phone1='" + NumberOf(i) + "'/>";
        book += "</Menu></IPPhoneBook>";
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(book.size()) + "\r\n\r\n" +
                                        book);
    }

    const int m_contacts;
    ScriptedServer m_server{[this](int client) { Serve(client); }};
    CContactGeneralModel m_local;
    CContactRemoteModel m_model{m_local};
};

class XsiDirectory {
public:
    explicit XsiDirectory(int contacts)
    {
        std::string entries;
        for (int i = 0; i < contacts; ++i)
            entries += "<entry><name>" + NameOf(i) + "</name><number>" + NumberOf(i) + "</number></entry>";
        m_server.SetDocument("directories/Personal", "<Personal>" + entries + "</Personal>");
        m_server.SetAccount();
        for (const char* key : {"BSFTActive", "BsftPersonal"})
            configParser_SetConfigInt(key, 1);
        m_model.ReloadConfigure(true);
        GuiThread::Until([&] { return Knows(NumberOf(0)); });
    }
    bool Knows(const std::string& number) { return !m_model.GetContactNameByNumber(number).empty(); }

private:
    XsiServer m_server;
    CContactGeneralModel m_local;
    CContactBroadSoftModel m_model{m_local};
};

class SQLite {
public:
    explicit SQLite(int contacts) : m_table(contacts) {}
    ~SQLite() { sqlite3_finalize(m_search); }
    bool Knows(const std::string& number) { return Table::Count(m_search, number) > 0; }

private:
    Table m_table;
    sqlite3_stmt* const m_search = m_table.Prepare("select name from contact where number = ?");
};

template <class Directory>
void NameByNumber(benchmark::State& state)
{
    const GuiThread gui;
    const int contacts = static_cast<int>(state.range(0));
    Directory directory(contacts);
    int i = 0;
    for (auto _ : state)
        if (!directory.Knows(NumberOf(i++ % contacts)))
            state.SkipWithError("nobody has the number");
}

}

BENCHMARK(Load)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadFromSQLite)->Unit(benchmark::kMicrosecond);
BENCHMARK(SearchNextKey)->Unit(benchmark::kMicrosecond);
BENCHMARK(SearchNextKeyInSQLite)->Unit(benchmark::kMicrosecond);
BENCHMARK(NameByNumber<Phonebook>)->Arg(1000)->Arg(10000);
BENCHMARK(NameByNumber<RemotePhonebooks>)->Arg(1000)->Arg(10000);
BENCHMARK(NameByNumber<XsiDirectory>)->Arg(1000)->Arg(10000);
BENCHMARK(NameByNumber<SQLite>)->Arg(1000)->Arg(10000);
