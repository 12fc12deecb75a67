#include "CaptureService.h"

int main()
{
    CCaptureService().RunHere();
    return 0;
}
