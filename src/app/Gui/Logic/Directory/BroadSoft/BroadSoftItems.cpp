/*
 * Each function passes its own name to Absent, then returns an empty value or false; mergeList
 * leaves its output list as it was.
 */
#include "absent.h"

#include "BroadSoftItems.h"

namespace NS_DIRECTORY {

ContactBroadSoftItemData GetItemData(const ContactBroadSoftItemBase& item)
{
    Absent(__func__);
    return {};
}

bool Comp(const ContactBroadSoftItemBase* a, const ContactBroadSoftItemBase* b)
{
    Absent(__func__);
    return {};
}

void mergeList(const ContactBroadSoftItems& first, const ContactBroadSoftItems& second, ContactBroadSoftItems& out)
{
    Absent(__func__);
}

}
