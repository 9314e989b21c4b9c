#include "Base/Os/Window/Input.h"

#include <gtest/gtest.h>

#include "Base/Os/Window/Clipboard.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Os/Window/Window.h"
#include "Base/Os/Window/WindowFit.h"
#include "Base/Rtl/ByteCursor.h"

namespace {

template <class Record>
InputEvent Make(TInput<Record> input, const std::type_identity_t<Record>& record = {}) {
    return {input.id, record};
}

ByteArray Write(const InputEvent& event) {
    ByteWriter writer;
    InputWrite(writer, event);
    return writer.Take();
}

}  // namespace

TEST(Input, RecordingsKeepEventsAndRefuseDamage) {
    const InputEvent events[] = {
        Make(INPUT_KEY_DOWN, {KEY_F1, 1, KEY_MODIFIER_SHIFT}),
        Make(INPUT_CHAR, {u'é', 0, 0}),
        Make(INPUT_MOUSE_MOVE, {BUTTONS, 0, 0.5f, 0.25f, 3, 0}),
        Make(INPUT_MOUSE_LEAVE),
        Make(INPUT_WINDOW_SIZE, {1920, 1080}),
        Make(INPUT_IME_COMPOSITION, {2, 1, 1, 0, u"a漢\0b", {{1, 2, IME_ATTRIBUTE_INPUT}}}),
        Make(INPUT_IME_CANDIDATES_OPEN, {1, 20, 1, -1, 10, 9, {u"一", u"", u"二"}}),
        Make(INPUT_IME_READING, {0, 1, {u"yi", u"er"}}),
    };
    for (const InputEvent& event : events) {
        const ByteArray bytes = Write(event);
        ByteCursor cursor(bytes);
        const auto read = InputRead(cursor);
        ASSERT_TRUE(read) << int(event.id);
        EXPECT_TRUE(cursor.IsAtEnd());
        EXPECT_EQ(Write(*read), bytes);
        for (size_t length = 0; length < bytes.Count(); ++length) {
            ByteCursor cut(std::span<const std::byte>(bytes).first(length));
            EXPECT_FALSE(InputRead(cut)) << int(event.id) << " cut to " << length;
        }
    }
    // What would lead a handler out of its tables.
    const InputEvent bad[] = {
        Make(INPUT_KEY_UP, {KEYS, 0, 0}),
        Make(INPUT_MOUSE_DOWN, {MOUSE_LEFT, 0, 0, 0, 0x100, 0}),
        Make(INPUT_TOUCH_MOVE, {32, 0, 0, 0, 0}),
        Make(INPUT_GAMEPAD_AXIS, {0, 6, 0, 0}),
        Make(INPUT_IME_COMPOSITION, {3, 0, 1, 0, u"ab", {}}),
        Make(INPUT_IME_CANDIDATES_OPEN, {0, 11, 1, 0, 0, 11, {}}),
        {99, InputNothing{}},
    };
    for (const InputEvent& event : bad) {
        const ByteArray bytes = Write(event);
        ByteCursor cursor(bytes);
        EXPECT_FALSE(InputRead(cursor)) << int(event.id);
    }
}

TEST(Window, FitsItsMonitor) {
    struct Case {
        const char* what;
        RectI wanted;
        WindowFit fit;
        RectI fitted;
    };
    const RectI area = {0, 0, 1280, 1000};
    const Case cases[] = {
        {"too wide", {100, 100, 1600, 700}, {area, 1280, 20, false}, {100, 100, 1380, 700}},
        {"as wide as the primary monitor", {0, 20, 1500, 620}, {area, 1920, 20, false}, {0, 20, 1500, 620}},
        {"too high", {0, 20, 800, 2000}, {area, 1280, 20, false}, {0, 20, 800, 1000}},
        {"off to the right", {5000, 100, 5800, 700}, {area, 1280, 20, false}, {1260, 100, 2060, 700}},
        {"off to the left", {-5000, 100, -4200, 700}, {area, 1280, 20, false}, {-780, 100, 20, 700}},
        {"above", {0, -50, 800, 550}, {area, 1280, 20, false}, {0, 20, 800, 620}},
        {"below", {0, 3000, 800, 3600}, {area, 1280, 20, false}, {0, 1000, 800, 1600}},
        {"anew", {300, 300, 1100, 900}, {{1280, 30, 2560, 1000}, 1280, 20, true}, {1280, 50, 2080, 650}},
    };
    for (const Case& c : cases) EXPECT_EQ(WindowFitRect(c.wanted, c.fit), c.fitted) << c.what;
}

TEST(Window, NeedsNoScreenForTests) {
    const auto window = WindowCreateNull();
    ASSERT_TRUE(window->SetPlacement({WINDOW_FRAMED, {10, 20}, {4000, 600}}));
    EXPECT_FALSE(InputPoll());
    window->Show();
    window->Minimize();
    TArray<Coord2u> sizes;
    while (const auto event = InputPoll())
        if (const Coord2u* size = event->Get(INPUT_WINDOW_SIZE)) sizes.Add(*size);
    EXPECT_EQ(sizes, (TArray<Coord2u>{{1920, 600}, {0, 0}}));

    InputPost(INPUT_KEY_DOWN, {KEY_CAPS_LOCK, 0, 0});
    EXPECT_TRUE(InputIsKeyToggled(KEY_CAPS_LOCK));
    ASSERT_TRUE(InputPoll());
    EXPECT_EQ(InputKeyToChar(KEY_SLASH), u'/');
    OsClipboardSetText(u"ab\U0001F600");
    EXPECT_EQ(OsClipboardGetText(3), u"ab");
    EXPECT_EQ(OsClipboardGetText(4), u"ab\U0001F600");
}
