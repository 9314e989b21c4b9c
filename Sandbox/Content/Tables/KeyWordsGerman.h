// What keys and commands are called in German.
#pragma once

#include <string_view>

struct GermanCommand {
    std::u16string_view english, name, description;
};
std::u16string_view KeyWordsGetGermanKey(std::u16string_view english);
const GermanCommand& KeyWordsGetGermanCommand(std::u16string_view english);
