// Plays the far end of the phone's calls: hands its words to sipclient and prints the answer.
#include <cstdio>
#include <string>
#include "../sipControl.h"
#include "etlMessage.h"

int main(int argc, char** argv)
{
    std::string words;
    for (int i = 1; i < argc; ++i)
        words.append(i > 1 ? "\n" : "").append(argv[i]);
    const int answer = msgSendMsgToThreadTimeoutEx(msgGetThreadByName("app_sipServer"), SIP_REQ_CONTROL, 0, 0,
                                                   static_cast<int>(words.size()) + 1, words.c_str(), 15000);
    printf("%d\n", answer);
    return answer > 0 ? 0 : 1;
}
