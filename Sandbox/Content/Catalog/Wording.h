// What somebody says, in the languages that all of the sandbox speaks.
#pragma once

#include <string_view>

// Names are often alike in both.
struct Wording {
    std::u16string_view english, german = english;
};
