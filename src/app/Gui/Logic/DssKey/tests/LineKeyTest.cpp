#include "AccountManager.h"
#include "DssKeyLine.h"
#include "KeyTest.h"

TEST_F(KeyTest, A_line_key_for_any_line_stands_for_the_first_that_works)
{
    const struct {
        LINE_STATE first, second;
        int line;
    } steps[] = {
        {LINE_REGISTERED, LINE_REGISTERED, 0}, {LINE_FAILED, LINE_REGISTERED, 1}, {LINE_FAILED, LINE_FAILED, 1},
        {LINE_REGISTERED, LINE_REGISTERED, 0},
    };
    WriteKeys("linekey.xml", {"15|-1"});
    keys.InitModuleKeys();
    auto* key = dynamic_cast<CDssKeyLine*>(Key(0));
    for (const auto& [first, second, line] : steps) {
        CAccountManager::GetInstance()->GetAccountByAccountId(0)->SetAccountState(first);
        CAccountManager::GetInstance()->GetAccountByAccountId(1)->SetAccountState(second);
        key->UpdateLineInfo();
        EXPECT_EQ(key->GetRealAccount(), line) << first << ' ' << second;
    }
}
