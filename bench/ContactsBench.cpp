// The phonebook with 1,000 contacts, beside an SQLite table of the same with an index by number.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <fstream>
#include <string>
#include "ContactGeneralModel.h"

using namespace NS_DIRECTORY;

namespace {

constexpr int kContacts = 1000;
std::string NameOf(int i) { return "Contact " + std::to_string(1000 + i); }
std::string NumberOf(int i) { return std::to_string(100000 + i); }

void WritePhonebook()
{
    mkdir("/config/data", 0777);
    std::ofstream file("/config/data/contact_list.xml");
    file << "<root_contact>";
    for (int i = 0; i < kContacts; ++i)
        file << "<contact display_name='" << NameOf(i) << "' office_number='" << NumberOf(i) << "' group_id_name='0'/>";
    file << "</root_contact>";
}

class Table {
public:
    Table()
    {
        sqlite3_open("/config/data/contacts.db", &m_base);
        Run("drop table if exists contact; create table contact (name text, number text); begin");
        for (int i = 0; i < kContacts; ++i)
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
    static int Count(sqlite3_stmt* statement, const std::string& value)     // of the rows, whose names are read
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

// In phoneui other things lie above the phonebook, so that the memory of a former one is there for the next. Here it
// would be given back to the system and fetched again each time, or not, as the heap happens to end.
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

void OneMoreKeyOfASearch(benchmark::State& state)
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

void OneMoreKeyInSQLite(benchmark::State& state)
{
    Table table;
    sqlite3_stmt* search = table.Prepare("select name from contact where name like '%' || ? || '%' order by name");
    const char* const keys[] = {"c", "co", "con", "cont", "contact 1", "contact 15"};
    size_t key = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(Table::Count(search, keys[key++ % std::size(keys)]));
    sqlite3_finalize(search);
}

void NameByNumber(benchmark::State& state)
{
    WritePhonebook();
    const CContactGeneralModel phonebook;
    int i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(phonebook.GetContactNameByPhoneNumber(NumberOf(i++ % kContacts).c_str()));
}

void NameByNumberInSQLite(benchmark::State& state)
{
    Table table;
    sqlite3_stmt* search = table.Prepare("select name from contact where number = ?");
    int i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(Table::Count(search, NumberOf(i++ % kContacts)));
    sqlite3_finalize(search);
}

}

BENCHMARK(Load)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadFromSQLite)->Unit(benchmark::kMicrosecond);
BENCHMARK(OneMoreKeyOfASearch)->Unit(benchmark::kMicrosecond);
BENCHMARK(OneMoreKeyInSQLite)->Unit(benchmark::kMicrosecond);
BENCHMARK(NameByNumber)->Unit(benchmark::kNanosecond);
BENCHMARK(NameByNumberInSQLite)->Unit(benchmark::kNanosecond);
