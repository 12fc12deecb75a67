// imageScale SOURCE WIDTH HEIGHT TARGET LIMIT: the result, one digit, goes to "/tmp/imageScale.out".
#include <sys/resource.h>
#include <QFile>
#include "Scale.h"

int main(int argc, char** argv)
{
    constexpr rlimit kSeconds = {5, 5};         // other callers wait, and a malicious picture could take a minute
    setrlimit(RLIMIT_CPU, &kSeconds);
    SCALE_RESULT result = SCALE_FAILED;
    if (argc == 6)
        result = Scale(QString::fromLocal8Bit(argv[1]), atoi(argv[2]), atoi(argv[3]), QString::fromLocal8Bit(argv[4]),
                       atoll(argv[5]));
    QFile answer("/tmp/imageScale.out");
    const QByteArray digit = QByteArray::number(result);
    const bool told = answer.open(QIODevice::WriteOnly) && answer.write(digit) == digit.size();
    return told && result == SCALE_DONE ? 0 : 1;
}
