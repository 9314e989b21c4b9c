// Input events as event files hold them.
#include "Base/Os/Window/Input.h"

#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/ByteCursor.h"
#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    ByteCursor cursor(input);
    while (const std::optional<InputEvent> event = InputRead(cursor)) {
        ByteWriter writer;
        InputWrite(writer, *event);
        ASSERT(writer.Position() <= input.size());
    }
}

std::vector<ByteArray> FuzzSeeds() {
    ByteWriter writer;
    InputWrite(writer, {INPUT_KEY_DOWN.id, InputKey{KEY_F1, 0, 0}});
    InputWrite(writer, {INPUT_IME_COMPOSITION.id, ImeComposition{1, 1, 1, 0, u"ab", {{0, 1, 0}}}});
    InputWrite(writer, {INPUT_IME_CANDIDATES_OPEN.id, ImeCandidates{0, 2, 1, 0, 0, 9, {u"a", u"b"}}});
    return {writer.Take()};
}
