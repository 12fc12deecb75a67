#include "CaptureService.h"

int main()
{
    CCaptureService().RunOnThisThread();
    return 0;
}
