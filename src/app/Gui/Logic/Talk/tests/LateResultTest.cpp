// Pictures and names that arrive during a call.
#include <cstring>
#include "CallInfo.h"
#include "CallTest.h"
#include "Files.h"
#include "LdapAction.h"
#include "Manager/InTalkHelpers.h"

using LateResult = CallTest;

TEST_F(LateResult, Pictures_are_discarded_once_the_party_changes_or_the_call_ends)
{
    const std::string path = "/tmp/SIPPic100.png";
    const auto isKept = [&](const char* url) {
        WriteText(path, "picture");
        CSipPicAction* action = talklogic_CreateSipPicAction(path, url);
        action->SetTaskActionErrorType(NS_TA::TA_SUCCESS);
        core.Pictures().SetCallID(action, 100);
        core.Pictures().OnTaskActionCallback(action);
        return Exists(path);
    };
    CSingleSession* call = Call(ROUTINE_CONNECTING);
    CCallInfo* info = call->GetCallInfo();
    info->m_tRemoteInfo.m_strNumber = "200";
    info->SetCallerImageURL("http://pbx/new.png");
    EXPECT_FALSE(isKept("http://pbx/old.png"));
    EXPECT_TRUE(isKept("http://pbx/new.png"));
    EXPECT_EQ(info->m_strRemotePhoto, path);

    sipua_user_info_t another{};
    strcpy(another.user, "300");
    info->SetRemoteInfo(&another);
    EXPECT_FALSE(Exists(path));
    EXPECT_FALSE(isKept("http://pbx/new.png"));

    info->SetCallerImageURL("http://pbx/another.png");
    EXPECT_TRUE(isKept("http://pbx/another.png"));
    call->HangUp();
    Pass(1);
    EXPECT_FALSE(Exists(path));
    EXPECT_FALSE(isKept("http://pbx/another.png"));
}

TEST_F(LateResult, Pictures_load_one_at_a_time_and_only_for_calls_that_still_exist)
{
    CSingleSession* calls[] = {Call(ROUTINE_RINGING), Call(ROUTINE_RINGING), Call(ROUTINE_RINGING)};
    for (const int callId : {100, 101, 102})
        core.UpdateCallerImage(callId, "http://pbx/" + std::to_string(callId) + ".png");
    const auto loaded = [] { return dynamic_cast<CSipPicAction*>(neighbours.download)->GetFilePathRemote(); };
    EXPECT_EQ(loaded(), "http://pbx/100.png");
    calls[1]->HangUp();
    core.Pictures().OnTaskActionCallback(neighbours.download);
    EXPECT_EQ(loaded(), "http://pbx/102.png");
    core.Pictures().OnTaskActionCallback(neighbours.download);
}

TEST_F(LateResult, Ending_a_call_cancels_its_picture_download_and_starts_the_next)
{
    CSingleSession* call = Call(ROUTINE_RINGING);
    Call(ROUTINE_RINGING);
    for (const int callId : {100, 101})
        core.UpdateCallerImage(callId, "http://pbx/" + std::to_string(callId) + ".png");
    call->HangUp();
    auto* const picture = dynamic_cast<CSipPicAction*>(neighbours.download);
    EXPECT_EQ(picture->GetFilePathRemote(), "http://pbx/101.png");
    core.Pictures().OnTaskActionCallback(picture);
}

TEST_F(LateResult, A_directory_search_supplies_a_new_name_for_exactly_the_same_number)
{
    CCallInfo info;
    info.m_tRemoteInfo.m_strDisplayName = "Bob";
    LDAPSearchInfo search;
    search.strKey = "200";
    const std::list<NS_TA::LDAPITEMINFO> results{{"Eve", "2001"}, {"Bob", "200"}, {"Robert", "200"}, {"Rob", "200"}};
    EXPECT_TRUE(CTalklogicManager::ProcessLdap(&search, &info, &results));
    EXPECT_EQ(info.m_tRemoteInfo.m_strDisplayName, "Robert");
    EXPECT_FALSE(CTalklogicManager::ProcessLdap(&search, nullptr, &results));
}
