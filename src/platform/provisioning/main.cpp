#include "ProvisioningService.h"

int main()
{
    CProvisioningService().RunOnThisThread();
    return 0;
}
