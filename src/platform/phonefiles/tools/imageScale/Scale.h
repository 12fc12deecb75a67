// Scales a picture.
#pragma once
#include <QString>

enum SCALE_RESULT { SCALE_FAILED = 0, SCALE_DONE = 1, SCALE_TOO_LARGE = 2 };

// Fits the picture into the width and height, never enlarged, and writes it in the format that the target's ending
// names, else in its own, else as PNG. The target may be the source; it changes only on success.
SCALE_RESULT Scale(const QString& source, int width, int height, const QString& target, long long maxBytes);
