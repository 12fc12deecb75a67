// Pictures and names that come to a call while it lasts.
#include <cstring>
#include "CallInfo.h"
#include "CallTest.h"
#include "Files.h"
#include "LdapAction.h"
#include "Manager/InTalkHelpers.h"

using LateResult = CallTest;

TEST_F(LateResult, A_picture_shows_the_party_as_long_as_its_call_lasts)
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

TEST_F(LateResult, A_slow_picture_takes_one_worker_and_the_next_is_that_of_a_call_that_lasts)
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

TEST_F(LateResult, A_slow_picture_goes_with_its_call_and_lets_the_next_one_come)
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

TEST_F(LateResult, A_name_is_that_of_the_same_number_and_new)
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
