// What a player types reaches others as it stands: his words, less paragraph marks and gaps, and templates as
// links that still hold their codes. The first two characters choose the channel and the filter's level.
// Above 0, words may be blotted out, or the whole line left out.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/Markup.h"
#include "Engine/Text/Text.h"
#include "Fuzz/Fuzz.h"
#include "Vq/Name/GmChatText.h"
#include "Vq/Ui/Game/Chat/GmChatText.h"

namespace {

// A link is its bracket, its name and the other bracket. Its code is put back where it was.
std::u16string GetDrawn(const GmChatMarkup& line) {
    const Markup markup = MarkupParse(line.text);
    std::u16string drawn;
    size_t closed = 0, run = 0;
    for (const MarkupItem& item : markup.items) {
        ASSERT(item.kind == MarkupItem::TEXT);
        const std::u16string_view text = markup.GetText(item.start, item.length);
        if (item.state.IsLink() && ++run % 3 == 0) drawn.append(u";").append(line.links[closed++].code);
        drawn += text;
    }
    ASSERT(closed == line.links.Count());
    return drawn;
}

// The characters that a font shows, without its blanks.
std::u16string GetInk(std::u16string_view text) {
    const std::u16string seen = GmChatTextFilter(text, text.size() + 1, TEXT_LANGUAGE_ENGLISH, true).filtered;
    std::u16string ink;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == seen[i] && text[i] != u' ' && text[i] != u'\u3000') ink += text[i];
    return ink;
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    const std::u16string words = FuzzGetText(input);
    if (words.size() < 2) return;
    const auto type = static_cast<ECommType>(words[0] % COMM_TYPES);
    std::u16string typed(StrUntilZero(std::u16string_view(words).substr(2)));
    const uint32_t level = words[1] % 4;
    const std::u16string said = u"<a=1></a><quote>" + typed;
    const GmChatMarkup line = GmChatMarkUp(said, type, level, {});

    if (type == COMM_TYPE_PARTY)
        for (size_t at = 0; (at = typed.find(u"<p>", at)) != typed.npos;) typed.erase(at, 3);
    std::ranges::replace(typed, TEXT_LESS_THAN, u'<');
    const std::u16string drawn = GetDrawn(GmChatMarkUp(said, type, 0, {}));
    ASSERT(GetInk(drawn) == GetInk(typed));
    ASSERT(line.text.empty() || GetDrawn(line).size() == drawn.size());
    ASSERT(level || !line.text.empty());
    GmChatGetSpeech(typed, level, words[1] & 4);
}

std::vector<ByteArray> FuzzSeeds() {
    const std::u16string code =
        *AccountTemplateEncode(AccountTemplateDataSkill{.profPrimary = 1, .attribs = {}});
    const std::u16string unfiltered = {COMM_TYPE_PARTY, 0}, filtered = {COMM_TYPE_PARTY, 3};
    return {FuzzSeedText(unfiltered + u"go <p><quote=2>[Mine;" + code + u"] and []; <c=1>"),
            FuzzSeedText(filtered + u"[a;" + code + u"][damn;" + code + u"] damn classic</a>")};
}
