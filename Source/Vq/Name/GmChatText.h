// Which characters players may use in texts for each other: those that the readers' fonts can show.
// Stateless: any thread may call.
//
//     const ChatText text = GmChatTextFilter(typed, 122, language, false);
//     if (!text.failureFlags) Send(text.filtered);
#pragma once

#include "Engine/Text/Text.h"

enum EChatTextFailureFlags : uint32_t {
    CHAT_TEXT_FAILURE_CUT = 0x1,
    CHAT_TEXT_FAILURE_NO_SCRIPT = 0x2,     // a character of no script that the game knows
    CHAT_TEXT_FAILURE_OTHER_SCRIPT = 0x8,  // a character of a script that the language doesn't use
};

struct ChatText {
    std::u16string filtered;    // with '#' for each character that fails
    uint32_t failureFlags = 0;  // EChatTextFailureFlags
};

// `maxChars` counts a terminator, as the texts of messages do: one less is kept.
ChatText GmChatTextFilter(std::u16string_view text, size_t maxChars, ETextLanguage language,
                          bool allowsAnyScript);
