// Controls the far end of the phone's calls: passes its arguments to sipclient and prints the answer.
#include <cstdio>
#include <string>
#include "../sipControl.h"
#include "etlMessage.h"

static constexpr char kUsage[] = R"(sipctl in LINE NUMBER [NAME [INFO]] [KEY=VALUE...]
                                           call the phone; INFO "0": by intercom; keys: ring (Bellcore-dr2), ringurl,
                                           alert, picture (a URL), forwarder, forwardername, noforward (1)
sipctl answer CALL                         answer the phone's call
sipctl fail CALL STATUS [REASON]           refuse it
sipctl hangup CALL [REASON]
sipctl hold CALL 1|0
sipctl refer CALL NUMBER [NAME]            transfer the phone; answer the new call, then hang up the old one
sipctl sms LINE NUMBER TEXT                send a text message
sipctl mwi LINE UNREAD READ                report voice messages
sipctl key FLATKEY STATE                   change a remote key state, 0 to 255
sipctl event ID WPARAM LPARAM [TEXT|@FILE] send any event of messages.h; FILE lies in the phone's "/tmp"
sipctl set KEY VALUE                       line0 to line6: "2" registers, "3 403 Forbidden" fails;
                                           out: "ring", "answer" or "486 Busy Here"; transfer, sms, seize: 1 or 0
sipctl reg LINE                            register the line again
sipctl late REQUEST SECONDS|never          how late the far end answers from now on; REQUEST: call, answer, hold,
                                           transfer, conference, sms, seize, register, agent, guest, or all

CALL is a call's number or "last". The answer is 1 or the number of a new call; 0 when it did not work or the phone
forwarded the call; below 0 the SIP status with which the phone refused it.
)";

int main(int argc, char** argv)
{
    // Status 2 tells wrong usage apart from 1, which stands for a command that did not work.
    if (argc < 2) {
        fputs(kUsage, stderr);
        return 2;
    }
    const unsigned client = msgGetThreadByName("app_sipServer");
    // The program goes on after this message: it still prints 0 and exits with 1, so a calling
    // script gets its answer line in this case too.
    if (!client)
        fputs("sipclient is not running: start the phone\n", stderr);
    // Line ends keep an argument with blanks in one piece: in 0 200 'Bob B.' becomes
    // "in\n0\n200\nBob B.".
    std::string words;
    for (int i = 1; i < argc; ++i)
        words.append(i > 1 ? "\n" : "").append(argv[i]);
    // The size includes the closing NUL. The call waits up to 15 seconds, because an incoming call
    // is only answered once the phone has replied to the SIP client.
    const int answer = msgSendMsgToThreadTimeoutEx(client, SIP_REQ_CONTROL, 0, 0, static_cast<int>(words.size()) + 1,
                                                   words.c_str(), 15000);
    printf("%d\n", answer);
    // A refusal such as -486 and a plain 0 both become exit status 1; the printed number tells
    // them apart.
    return answer > 0 ? 0 : 1;
}
