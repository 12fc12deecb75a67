#pragma once

// Which loudspeakers and microphones a talk uses. Messages and the voice API speak of IPP modes; the layers below
// number the same modes differently.
enum IppMode {
    IPP_MODE_NONE,
    IPP_MODE_HANDFREE,
    IPP_MODE_HANDSET,
    IPP_MODE_HEADSET,
    IPP_MODE_BLUETOOTH,
    IPP_MODE_GROUP_HANDSET,  // handset and hands-free
    IPP_MODE_GROUP_HEADSET,  // headset and hands-free
    IPP_MODE_GROUP_PRIVATE,  // headset and handset
};

struct AudioMode {
    int ipp;
    int ccu;    // call control unit
    int audio;  // audio layer
    int mixer;
    int board;  // record of the board information; -1: none of its own
};

constexpr AudioMode kAudioModes[] = {
    {IPP_MODE_NONE,          0, 7, 7, -1},
    {IPP_MODE_HANDFREE,      1, 0, 0,  0},
    {IPP_MODE_HANDSET,       2, 1, 1,  1},
    {IPP_MODE_HEADSET,       3, 2, 2,  2},
    {IPP_MODE_BLUETOOTH,     7, 3, 3,  3},
    {IPP_MODE_GROUP_HANDSET, 4, 4, 4, -1},
    {IPP_MODE_GROUP_HEADSET, 5, 5, 5, -1},
    {IPP_MODE_GROUP_PRIVATE, 6, 6, 6, -1},
};

// FindAudioMode(&AudioMode::ccu, 7): the Bluetooth headset. Null for a number that the layer does not know.
constexpr const AudioMode* FindAudioMode(int AudioMode::*numbering, int number)
{
    for (const AudioMode& mode : kAudioModes) {
        if (mode.*numbering == number)
            return &mode;
    }
    return nullptr;
}
