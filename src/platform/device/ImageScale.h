// Makes pictures fit the screen, by the phone's own tool. Any thread of any process.
#pragma once
#include <string>

enum SCALE_RESULT : int { SCALE_FAILED = 0, SCALE_DONE = 1, SCALE_TOO_LARGE = 2 };      // as the tool reports it

SCALE_RESULT ScaleImage(const std::string& source, const std::string& target, int width, int height, long maxBytes);
