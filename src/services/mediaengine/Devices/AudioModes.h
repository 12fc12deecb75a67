// Which loudspeakers and microphones a call uses. Messages and the voice API speak of IPP modes; the layers below
// number the same modes differently.
#pragma once

enum IppMode {
    IPP_NONE,
    IPP_HANDSFREE,
    IPP_HANDSET,
    IPP_HEADSET,
    IPP_BLUETOOTH,
    IPP_GROUP_HANDSET,                          // handset and hands-free
    IPP_GROUP_HEADSET,                          // headset and hands-free
    IPP_GROUP_BOTH,                             // headset and handset
};

struct AudioMode {
    int ipp;
    int callControl;
    int audio;
    int mixer;
    int board;                                  // record of the board information, -1 for the modes that have none
};

constexpr AudioMode kAudioModes[] = {
    {IPP_NONE,          0, 7, 7, -1},
    {IPP_HANDSFREE,     1, 0, 0,  0},
    {IPP_HANDSET,       2, 1, 1,  1},
    {IPP_HEADSET,       3, 2, 2,  2},
    {IPP_BLUETOOTH,     7, 3, 3,  3},
    {IPP_GROUP_HANDSET, 4, 4, 4, -1},
    {IPP_GROUP_HEADSET, 5, 5, 5, -1},
    {IPP_GROUP_BOTH,    6, 6, 6, -1},
};

// FindMode(&AudioMode::callControl, 7) is the Bluetooth headset. Null for a number that the layer does not know.
constexpr const AudioMode* FindMode(int AudioMode::*numbering, int number)
{
    for (const AudioMode& mode : kAudioModes)
        if (mode.*numbering == number)
            return &mode;
    return nullptr;
}
