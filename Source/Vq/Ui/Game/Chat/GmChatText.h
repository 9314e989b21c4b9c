// The chat's texts, without frames: turns a typed line into what is sent, and a received one into what is
// shown. On the interactive thread, because the word filter is.
//
//     const GmChatMarkup line = GmChatMarkUp(decoded, COMM_TYPE_GUILD, PrefGetChatFilterLevel(), captions);
#pragma once

#include <array>
#include <string>

#include "Base/Rtl/Array.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Protocol/CommType.h"

// Colours are ARGB.
uint32_t GmChatGetTextColor(ECommType type);
uint32_t GmChatGetNameColor(ECommType type);

// Puts the channel's mark and a whisper's recipient in front, unless the player has typed a mark himself.
// Empty if there is nothing to say.
std::u16string GmChatCompose(ECommMark mark, std::u16string_view recipient, std::u16string_view typed);

constexpr uint32_t GM_CHAT_LINK_NAME = 1, GM_CHAT_LINK_FIRST_TEMPLATE = 2;
struct GmChatLink {
    EAccountTemplateType type;
    std::u16string code, name;
};
struct GmChatMarkup {
    std::u16string text;       // empty for a line that the filter suppresses
    TArray<GmChatLink> links;  // the first link's id is GM_CHAT_LINK_FIRST_TEMPLATE
};
// The text in front of a link, for each type of template.
using GmChatLinkCaptions = std::array<std::u16string_view, 2>;
// Prepares a decoded line as markup. The part after the first "<quote>" is a player's own text: it is
// filtered, its templates become links, except on the channels that all can read, and nothing else in it is
// ever treated as markup.
GmChatMarkup GmChatMarkUp(std::u16string_view line, ECommType type, uint32_t filterLevel,
                          const GmChatLinkCaptions& captions);

// A received text for a speech bubble, as plain text: templates are shown by name only.
std::u16string GmChatGetSpeech(std::u16string_view text, uint32_t filterLevel, bool isShortened);
