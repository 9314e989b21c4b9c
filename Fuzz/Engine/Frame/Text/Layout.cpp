#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Frame/Text/FrameTextLayout.h"
#include "Fuzz/Fuzz.h"

// The first characters choose the room and the flags; the others are the text.
void FuzzInput(std::span<const std::byte> input) {
    enum { WIDTH, INDENT, FLAGS, TEXT };
    const std::u16string words = FuzzGetText(input);
    if (words.size() < TEXT) return;
    const std::u16string_view text = StrUntilZero(std::u16string_view(words).substr(TEXT));
    const FrameTextFormat format = {.layoutFlags = words[FLAGS] & 0xFFu,
                                    .fontFlags = words[FLAGS] >> 8 & 0xFFu};
    const auto width = static_cast<float>(static_cast<int16_t>(words[WIDTH]));

    PropContext context(true);
    const CPropScope scope(&context);
    Coord2f pen = {static_cast<float>(words[INDENT] % 64), 0};
    TArray<FrameTextLine> lines;
    IFrameTextLayOut(text, {0, 0, width, 1e6f}, format, 1, {.lines = &lines, .pen = &pen}, nullptr);
    IFrameFontShutdown();

    const bool wraps = !(format.layoutFlags & FRAME_TEXT_SINGLE_LINE);
    size_t end = 0;
    for (const FrameTextLine& line : lines) {
        ASSERT(line.start == end && line.drawn <= line.consumed);
        ASSERT(line.consumed || &line == lines.data());
        ASSERT(!wraps || text.substr(line.start, line.drawn).find(u'\n') == text.npos);
        end += line.consumed;
        const bool splitsPair =
            end && end < text.size() && text[end - 1] >> 10 == 0x36 && text[end] >> 10 == 0x37;
        ASSERT(!splitsPair);
    }
    ASSERT(wraps && width >= 0 ? end == text.size() : end <= text.size());
}

std::vector<ByteArray> FuzzSeeds() {
    return {FuzzSeedText(u"\x60\x10\x0200One _two\nthree (four) 「はい」。\U0001F600")};
}
