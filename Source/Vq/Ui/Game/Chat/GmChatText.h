// The chat's texts, apart from any frame: what a typed line is sent as, and what a received one is shown as.
// On the interactive thread, for the word filter's sake.
//
//     const GmChatMarkup line = GmChatMarkUp(decoded, COMM_TYPE_GUILD, PrefGetChatFilterLevel(), captions);
#pragma once

#include <array>
#include <string>

#include "Base/Rtl/Array.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Protocol/CommType.h"

// ARGB
uint32_t GmChatGetTextColor(ECommType type);
uint32_t GmChatGetNameColor(ECommType type);

// With the channel's mark and a whisper's recipient in front, unless the player has typed a mark himself.
// Empty when there is nothing to say.
std::u16string GmChatCompose(ECommMark mark, std::u16string_view recipient, std::u16string_view typed);

constexpr uint32_t GM_CHAT_LINK_NAME = 1, GM_CHAT_LINK_FIRST_TEMPLATE = 2;
struct GmChatLink {
    EAccountTemplateType type;
    std::u16string code, name;
};
struct GmChatMarkup {
    std::u16string text;       // empty for a line that the filter suppresses
    TArray<GmChatLink> links;  // their ids count from GM_CHAT_LINK_FIRST_TEMPLATE
};
// For each type of template, what its links begin with.
using GmChatLinkCaptions = std::array<std::u16string_view, 2>;
// The line has been decoded as markup. What follows its first "<quote>" is a player's own text: that is
// filtered, its templates become links, and nothing else of it is ever markup.
GmChatMarkup GmChatMarkUp(std::u16string_view line, ECommType type, uint32_t filterLevel,
                          const GmChatLinkCaptions& captions);

// The links of the line that is being typed. The player sees "[name]", and "[name;code]" is sent.
class CGmChatLinks {
public:
    // What the edit box shows of a line. The links of the last one are forgotten.
    std::u16string Hide(std::u16string_view line);
    // The whole line again. The player may have edited it around the links.
    std::u16string Restore(std::u16string_view shown) const;

private:
    struct Link {
        std::u16string shown, whole;
    };
    TArray<Link> m_links;
};

// A received text for a speech bubble, which shows it plain: templates are only named.
std::u16string GmChatGetSpeech(std::u16string_view text, uint32_t filterLevel, bool isShortened);
