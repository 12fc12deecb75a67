/*
 * Both methods pass their own name to Absent and return false; list stays unwritten.
 */
#include "absent.h"

#include "DirectoryShortcut.h"

namespace NS_DIRECTORY {

bool CDirectoryShortcut::LoadConfigure()
{
    Absent(__func__);
    return {};
}

bool CDirectoryShortcut::GetShortcutList(DirShortcutListData* list)
{
    Absent(__func__);
    return {};
}

}
