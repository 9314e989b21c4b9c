#include "Vq/Ui/Game/Chat/GmChatText.h"

#include "Base/Rtl/Format.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Vq/Chat/ChatFilter.h"
#include "Vq/Name/GmChatText.h"

namespace {

constexpr std::u16string_view QUOTE = u"<quote>", PARAGRAPH = u"<p>";

struct Colors {
    uint32_t text, name;
};
constexpr uint32_t PALE = 0xFFE0E0E0, GREY = 0xFFCCCCCC, OFFICIAL = 0xFF50FFDF;
constexpr Colors COLORS[COMM_TYPES + 1] = {
    {PALE, 0xFFFFC060},        // alliance
    {PALE, 0xFF60A0FF},        // allies
    {0xFFC0D0FF, 0xFFC0D0FF},  // game
    {0xFFFFFFFF, 0xFFFFFF80},  // local
    {0xFFB0B0B0, GREY},        // observers
    {OFFICIAL, OFFICIAL},      // game master
    {0xFFFFFFFF, 0xFFFFFFFF},  // emote
    {GREY, GREY},              // error
    {OFFICIAL, GREY},          // broadcast
    {PALE, 0xFF00FF60},        // guild
    {0xFF80FF80, 0xFF80FF80},  // notice
    {PALE, 0xFF80C0FF},        // party
    {0xFFFFC4C0, 0xFFFFC0C4},  // trade
    {0xFFFF9020, 0xFFFF9020},  // warning
    {PALE, 0xFF80C0FF},        // whisper
    {GREY, GREY},              // any other
};

// The positions of the three marks in "[name;code]".
struct Bracket {
    size_t open, middle, close;

    std::u16string_view GetName(std::u16string_view text) const {
        return text.substr(open + 1, middle - open - 1);
    }
    std::u16string_view GetCode(std::u16string_view text) const {
        return text.substr(middle + 1, close - middle - 1);
    }
};

// Nothing if the next opening bracket doesn't begin a link.
std::optional<Bracket> FindBracket(std::u16string_view text, size_t from) {
    const size_t open = text.find(u'[', from), middle = text.find(u';', open),
                 close = text.find(u']', middle);
    if (close == text.npos || middle == open + 1 || close == middle + 1) return {};
    return Bracket{open, middle, close};
}

void AppendQuoted(std::u16string& markup, std::u16string_view text) {
    if (text.empty()) return;
    StrAppendf(markup, u"<quote=%u>", text.size());
    markup += text;
}

void AppendLink(GmChatMarkup& line, GmChatLink link, std::u16string_view caption, uint32_t color) {
    const size_t id = GM_CHAT_LINK_FIRST_TEMPLATE + line.links.Count();
    StrAppendf(line.text, u"<a=%u color=@Quest>[%s</a><a=%u color=%u>", id, caption, id, color);
    AppendQuoted(line.text, link.name);
    StrAppendf(line.text, u"</a><a=%u color=@Quest>]</a>", id);
    line.links.Add(std::move(link));
}

// Turns blanks of every kind, and characters that fonts show as blanks, into single plain blanks. A long gap
// would push the next words onto a line of their own, as if somebody else had said them.
void CloseGaps(std::u16string& said) {
    const std::u16string seen = GmChatTextFilter(said, said.size() + 1, TEXT_LANGUAGE_ENGLISH, true).filtered;
    for (size_t i = 0; i < said.size(); ++i)
        if (said[i] != seen[i] || said[i] == u'\u3000') said[i] = u' ';
    const auto isGap = [](char16_t a, char16_t b) { return a == u' ' && b == u' '; };
    said.erase(std::ranges::unique(said, isGap).begin(), said.end());
}

}  // namespace

uint32_t GmChatGetTextColor(ECommType type) { return COLORS[std::min(type, COMM_TYPES)].text; }
uint32_t GmChatGetNameColor(ECommType type) { return COLORS[std::min(type, COMM_TYPES)].name; }

std::u16string GmChatCompose(ECommMark mark, std::u16string_view recipient, std::u16string_view typed) {
    constexpr char16_t marks[] = {COMM_MARK_ALLIANCE, COMM_MARK_LOCAL,   COMM_MARK_GUILD,  COMM_MARK_PARTY,
                                  COMM_MARK_TRADE,    COMM_MARK_WHISPER, COMM_MARK_COMMAND};
    const bool isMarked = !typed.empty() && std::ranges::count(marks, typed.front());
    if (StrTrim(typed.substr(isMarked), u" \t\n\v\f\r").empty()) return {};
    std::u16string line;
    if (!isMarked) line += mark;
    if (!isMarked && mark == COMM_MARK_WHISPER) line.append(recipient) += u',';
    return line.append(typed);
}

GmChatMarkup GmChatMarkUp(std::u16string_view line, ECommType type, uint32_t filterLevel,
                          const GmChatLinkCaptions& captions) {
    const size_t quote = line.find(QUOTE);
    if (quote == line.npos) return {std::u16string(line), {}};
    std::u16string said(line.substr(quote + QUOTE.size()));
    if (type == COMM_TYPE_PARTY)
        for (size_t at = 0; (at = said.find(PARAGRAPH, at)) != said.npos;) said.erase(at, PARAGRAPH.size());
    std::ranges::replace(said, TEXT_LESS_THAN, u'<');
    CloseGaps(said);

    // The filter keeps every character's position, so codes can be read from the unfiltered text.
    std::u16string shown = said;
    ChatFilterApply(shown, filterLevel);
    if (shown.size() != said.size()) return {};

    GmChatMarkup result = {std::u16string(line.substr(0, quote)), {}};
    size_t done = 0;
    const bool hasLinks = type != COMM_TYPE_LOCAL && type != COMM_TYPE_TRADE;
    while (const std::optional<Bracket> bracket = hasLinks ? FindBracket(said, done) : std::nullopt) {
        const auto build = AccountTemplateDecodeAny(bracket->GetCode(said));
        if (!build) break;
        AppendQuoted(result.text, std::u16string_view(shown).substr(done, bracket->open - done));
        AppendLink(result,
                   {static_cast<EAccountTemplateType>(build->index()), std::u16string(bracket->GetCode(said)),
                    std::u16string(bracket->GetName(shown))},
                   captions[build->index()], GmChatGetTextColor(type));
        done = bracket->close + 1;
    }
    AppendQuoted(result.text, std::u16string_view(shown).substr(done));
    return result;
}

std::u16string GmChatGetSpeech(std::u16string_view text, uint32_t filterLevel, bool isShortened) {
    constexpr size_t tooLong = 32, kept = 28;
    std::u16string speech(text);
    for (size_t at = 0; const std::optional<Bracket> link = FindBracket(speech, at);) {
        at = link->middle;
        speech.erase(at, link->close - at);
    }
    for (size_t at = 0;
         (at = speech.find(u'<', at)) != speech.npos && !speech.compare(at, PARAGRAPH.size(), PARAGRAPH);)
        speech.erase(at, PARAGRAPH.size());
    ChatFilterApply(speech, filterLevel);
    if (!isShortened || speech.size() < tooLong) return speech;
    const bool splitsPair = (speech[kept] & 0xFC00) == 0xDC00;
    return speech.substr(0, kept - splitsPair) + u"...";
}
