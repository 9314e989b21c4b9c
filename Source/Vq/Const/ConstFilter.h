// The words that the chat censors by itself. Any thread may call.
#pragma once

#include <string>

constexpr uint32_t CONST_FILTER_LEVEL_MAX = 3;

// Level 0 censors nothing, and each higher one more. No name may hold what level 1 censors.
void ConstFilterChatApply(std::u16string& text, uint32_t level);
