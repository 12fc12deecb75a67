#include "ProvisioningService.h"

int main()
{
    CProvisioningService().RunHere();
    return 0;
}
