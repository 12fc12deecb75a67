// Pictures and names that come to a call while it lasts.
#include "CallInfo.h"
#include "CallTest.h"
#include "Files.h"
#include "LdapAction.h"
#include "Manager/InTalkHelpers.h"

using LateResult = CallTest;

TEST_F(LateResult, A_picture_lives_as_long_as_its_call)
{
    for (const bool ended : {false, true}) {
        CSingleSession* call = Call(ROUTINE_CONNECTING);
        const std::string path = "/tmp/SIPPic100.png";
        WriteText(path, "picture");
        CSipPicAction* action = talklogic_CreateSipPicAction(path, "http://pbx/face.png");
        action->SetTaskActionErrorType(NS_TA::TA_SUCCESS);
        core.Pictures().SetCallID(action, 100);
        if (ended)
            call->HangUp();
        core.Pictures().OnTaskActionCallback(action);
        EXPECT_EQ(Exists(path), !ended);
        if (!ended) {
            EXPECT_EQ(call->GetCallInfo()->m_strRemotePhoto, path);
            call->HangUp();
        }
        Pass(1);
        EXPECT_FALSE(Exists(path));
    }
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
