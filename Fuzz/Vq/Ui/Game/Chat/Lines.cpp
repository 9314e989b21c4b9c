// What a player types reaches others as it stands: his words, less paragraph marks, and templates as links
// that still hold their codes. The first character chooses the channel.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/Markup.h"
#include "Fuzz/Fuzz.h"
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

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    const std::u16string words = FuzzGetText(input);
    if (words.empty()) return;
    const auto type = static_cast<ECommType>(words[0] % COMM_TYPES);
    std::u16string typed(StrUntilZero(std::u16string_view(words).substr(1)));
    const GmChatMarkup line = GmChatMarkUp(u"<a=1></a><quote>" + typed, type, 0, {});

    if (type == COMM_TYPE_PARTY)
        for (size_t at = 0; (at = typed.find(u"<p>", at)) != typed.npos;) typed.erase(at, 3);
    ASSERT(GetDrawn(line) == typed);
    GmChatGetSpeech(typed, 0, words[0] & 0x100);
}

std::vector<ByteArray> FuzzSeeds() {
    const std::u16string code =
        *AccountTemplateEncode(AccountTemplateDataSkill{.profPrimary = 1, .attribs = {}});
    const std::u16string type(1, char16_t{COMM_TYPE_PARTY});
    return {FuzzSeedText(type + u"go <p><quote=2>[Mine;" + code + u"] and []; <c=1>"),
            FuzzSeedText(type + u"[a;" + code + u"][b;?][c;" + code + u"]</a>")};
}
