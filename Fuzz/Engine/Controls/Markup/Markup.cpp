#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/MarkupLayout.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Fuzz/Fuzz.h"

// The first character chooses the width and the look; the others are the markup.
void FuzzInput(std::span<const std::byte> input) {
    const std::u16string words = FuzzGetText(input);
    if (words.empty()) return;
    const std::u16string text(StrUntilZero(std::u16string_view(words).substr(1)));
    const MarkupLook look = {.isSingleLine = (words[0] & 1) != 0, .hidesLinks = (words[0] & 2) != 0};
    const FilePath images[] = {1, 2};

    PropContext context(true);
    const CPropScope scope(&context);
    const Markup markup = MarkupParse(text, images);
    const MarkupLayout layout = MarkupLayOut(markup, look, static_cast<float>(words[0] >> 2));
    IFrameFontShutdown();

    // Each piece uses some of the text up, and nothing is shown twice or goes back up.
    ASSERT(layout.pieces.Count() <= text.size() && std::isfinite(layout.size.x + layout.size.y));
    size_t end = 0;
    float top = 0;
    for (const MarkupPiece& piece : layout.pieces) {
        ASSERT(piece.position.y >= std::exchange(top, piece.position.y));
        if (piece.length) ASSERT(piece.start >= std::exchange(end, piece.start + piece.length));
    }
    ASSERT(end <= text.size());

    const Markup quoted = MarkupParse(StrPrintf(u"<quote=%u>%s<br>", text.size(), text), images);
    ASSERT(quoted.items.Count() == 1u + !text.empty() && quoted.items[0].length == text.size());
}

std::vector<ByteArray> FuzzSeeds() {
    return {
        FuzzSeedText(u"\x0400<font=$Body><b>One</b></font><brx><img=0 size=(48, 48) artSize=(256,256) "
                     u"viewPos=(0x40,0) viewSize=(64,64)>two <c=@Quest>three</c>\n<s><u>four</s></u><br>"),
        FuzzSeedText(u"\x0100<li size=(8,8)><indent><a=1 text=x color=#A0F5F8 "
                     u"hoverColor=0>「はい」。\U0001F600</a></indent></li><p><img fileId=9 size=(1,1)><img=1 "
                     u"size=(9,9) halign=right textFlow=0 consumeV=1><quote=3><b>")};
}
