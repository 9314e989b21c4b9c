// A text in the languages that all of the sandbox supports.
#pragma once

#include <string_view>

// The German text defaults to the English one, as names are often the same.
struct Wording {
    std::u16string_view english, german = english;
};
