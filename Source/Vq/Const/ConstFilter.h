// Censors words in the chat, by a built-in list. Any thread may call.
#pragma once

#include <string>

constexpr uint32_t CONST_FILTER_LEVEL_MAX = 3;

// Level 0 censors nothing; higher levels censor more. Names can't contain words that level 1 censors.
void ConstFilterChatApply(std::u16string& text, uint32_t level);
