#include <random>

#include "Base/Os/Window/Clipboard.h"
#include "Engine/Controls/Edit/CtlEditAutoComplete.h"
#include "Engine/Controls/Edit/EditLines.h"
#include "Engine/Controls/Edit/EditText.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Engine/Controls/Edit/EditTest.h"

namespace {

constexpr uint32_t NAME = CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_MULTIWORD;

TEST(EditText, TypingAndPastingKeepToFilterAndMaximum) {
    const struct {
        uint32_t styles;
        size_t maxLength;
        std::u16string_view input, typed, pasted;
    } cases[] = {
        {0, 99, u"a\tb\nc\x7F", u"a b c ", u"a b c "},
        {CTL_EDIT_STYLE_MULTILINE, 99, u"a\tb\nc", u"a b\nc", u"a b\nc"},
        {CTL_EDIT_STYLE_MULTILINE | CTL_EDIT_STYLE_NO_NEWLINE, 99, u"a\nb", u"ab", u"ab"},
        {NAME, 99, u" Él  4 vy ", u"Él vy", u"Él vy"},
        {NAME | CTL_EDIT_STYLE_CAPITALIZE, 99, u"oLD mILL", u"Old Mill", u"Old Mill"},
        {CTL_EDIT_STYLE_UPPERCASE | CTL_EDIT_STYLE_NO_WHITESPACE, 99, u"a é-1", u"Aé-1", u"Aé-1"},
        {CTL_EDIT_STYLE_NUMERIC, 3, u"1a2 34", u"123", u"12"},  // only what has room is read
        {0, 4, u"a😀😀b", u"a😀b", u"a😀"},
        {0, 9, u"\xDE00x\xD83Dy", u"xy", u"xy"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(StrToUtf8(c.input));
        CEditText typed(c.styles), pasted(c.styles);
        typed.SetMaxLength(c.maxLength);
        pasted.SetMaxLength(c.maxLength);
        for (const char16_t unit : c.input) typed.Type(unit);
        pasted.Paste(c.input);
        EXPECT_EQ(typed.GetTrimmed(), c.typed);
        EXPECT_EQ(pasted.GetTrimmed(), c.pasted);
    }
}

TEST(EditText, WhatIsDeletedLeavesNoTrace) {
    constexpr std::u16string_view secret = u"correct horse battery";
    CEditText text(CTL_EDIT_STYLE_PASSWORD);
    text.Set(secret);
    const char16_t* const memory = text.Get().data();
    text.Set(u"x");
    ASSERT_EQ(text.Get().data(), memory);
    EXPECT_EQ(std::count(memory, memory + secret.size(), 0), std::ssize(secret) - 1);
}

// An edit box in whole characters, as simply as can be.
struct StringModel {
    std::u32string text, clipboard;
    size_t cursor = 0, anchor = 0;

    static std::u16string ToUnits(std::u32string_view characters) {
        std::u16string units;
        for (const char32_t c : characters) units += c == U'😀' ? u"😀" : std::u16string(1, char16_t(c));
        return units;
    }
    std::u32string GetSelected() const {
        return text.substr(std::min(cursor, anchor), std::max(cursor, anchor) - std::min(cursor, anchor));
    }
    // Whether any of it had room.
    bool Put(std::u32string put, size_t maxUnits, bool needsRoom) {
        const size_t kept = ToUnits(text).size() - ToUnits(GetSelected()).size();
        while (kept + ToUnits(put).size() > maxUnits) put.pop_back();
        if (needsRoom && put.empty()) return false;
        text.replace(std::min(cursor, anchor), GetSelected().size(), put);
        cursor = anchor = std::min(cursor, anchor) + put.size();
        return true;
    }
    void Move(int way, bool byWord, bool extend) {
        const auto isAhead = [&](bool blank) {
            return cursor != (way < 0 ? 0 : text.size()) && (text[cursor - (way < 0)] <= U' ') == blank;
        };
        if (byWord) {
            while (isAhead(way < 0)) cursor += size_t(way);
            while (isAhead(way > 0)) cursor += size_t(way);
        } else if (cursor != anchor && !extend) {
            cursor = way < 0 ? std::min(cursor, anchor) : std::max(cursor, anchor);
        } else if (isAhead(true) || isAhead(false)) {
            cursor += size_t(way);
        }
        if (!extend) anchor = cursor;
    }
};

TEST_F(EditTest, RandomEditsAgreeWithAString) {
    constexpr size_t maxUnits = 60;
    for (const uint32_t styles : {0u, CTL_EDIT_STYLE_MULTILINE | CTL_EDIT_STYLE_ENABLE_IME}) {
        const FrameId edit = AddFocused(styles, RectF{10, 10, 110, 60});
        CtlEditSetMaxLength(edit, maxUnits + 1);
        OsClipboardSetText({});
        StringModel model;
        std::mt19937 random(styles);
        for (int step = 0; step < 2500; ++step) {
            const bool isCtrl = random() % 3 == 0, isShift = random() % 2, isBack = random() % 2;
            const uint32_t shift = isShift ? SHIFT : 0;
            switch (random() % 12) {
                case 0:
                case 1:
                case 2:
                    ui.Key(isBack ? KEY_LEFT : KEY_RIGHT, shift | (isCtrl ? CTRL : 0));
                    model.Move(isBack ? -1 : 1, isCtrl, isShift);
                    break;
                case 3:
                    ui.Key(isBack ? KEY_BACKSPACE : KEY_DELETE);
                    if (model.cursor == model.anchor) model.Move(isBack ? -1 : 1, false, true);
                    model.Put({}, maxUnits, false);
                    break;
                case 4:
                    ui.Key(isBack ? KEY_HOME : KEY_END, CTRL | shift);
                    model.cursor = isBack ? 0 : model.text.size();
                    if (!isShift) model.anchor = model.cursor;
                    break;
                case 5:
                    ui.Key(isCtrl ? 'X' : 'C', CTRL);
                    if (model.cursor != model.anchor) model.clipboard = model.GetSelected();
                    if (isCtrl) model.Put({}, maxUnits, false);
                    break;
                case 6:
                    ui.Key('V', CTRL);
                    model.Put(model.clipboard, maxUnits, false);
                    break;
                default: {
                    const std::u32string character(1, U"iWé 😀\n"[random() % (styles ? 6 : 5)]);
                    character == U"\n" ? ui.Key(KEY_RETURN) : ui.Type(StringModel::ToUnits(character));
                    model.Put(character, maxUnits, true);
                }
            }
            ASSERT_EQ(CtlEditGetText(edit), StringModel::ToUnits(model.text)) << "step " << step;
        }
    }
}

TEST_F(EditTest, LinesBrokenAroundEditsAreThoseOfTheWholeText) {
    std::mt19937 random(1);
    std::u16string text;
    CEditLines kept;
    for (int step = 0; step < 3000; ++step) {
        std::u16string put;
        for (size_t count = random() % 9; count; --count) put += u"iiiiWWWm   \n(,"[random() % 14];
        text.replace(random() % (text.size() + 1), random() % (text.size() > 300 ? 30 : 4), put);
        kept.Update(host, text, 60);
        CEditLines fresh;
        fresh.Update(host, text, 60);
        ASSERT_EQ(kept.Count(), fresh.Count()) << "step " << step;
        for (size_t line = 0; line < kept.Count(); ++line)
            ASSERT_EQ(kept.GetStart(line), fresh.GetStart(line));
    }
}

TEST_F(EditTest, TellsItsParentWhoMayDestroyIt) {
    const FrameId first = AddFocused(CTL_EDIT_STYLE_ENABLE_IME), second = Add(CtlEditProc());
    CtlEditSetText(first, u"quiet");
    CtlEditSetReadOnly(second, true);
    EXPECT_EQ(Heard(), "0:FOCUS");
    ui.Type(u"a");
    for (const uint32_t key : {KEY_LEFT, KEY_RETURN, KEY_ESCAPE, KEY_TAB}) ui.Key(key);
    EXPECT_EQ(Heard(), "0:CHANGED 0:ENTER 0:ESCAPE 0:TAB 0:CHANGED 0:BLUR 1:FOCUS");
    ui.Type(u"a");
    ui.Key(KEY_BACKSPACE);
    ui.Key('V', CTRL);
    EXPECT_EQ(Heard(), "");

    FrameSetFocus(first);
    onNotify = [&](const FrameNotifyMsg&) { FrameDestroy(first); };
    ui.Type(u"ab");
    EXPECT_FALSE(FrameIsValid(first));
    EXPECT_EQ(EventGetImeLanguage(), IME_LANG_NONE);
}

TEST_F(EditTest, TheMouseSelects) {
    const FrameId other = AddFocused();
    const UiTarget edit = Add(CtlEditProc());
    CtlEditSetText(edit, u"salt road inn");
    const auto at = [&](std::u16string_view before, float beyond = 0) {
        return edit.At({4 + beyond + FrameMeasureText(edit, before, {0, 0, 999, 0}).x, 14});
    };
    at(u"salt", 1).Click();
    EXPECT_EQ(GetSelected(), u"salt road inn");  // it came with the focus
    at(u"salt ").DoubleClick();
    EXPECT_EQ(GetSelected(), u"road ");
    FrameSetFocus(other);
    at(u"sa", -1).DragTo(at(u"salt ro", 1));
    EXPECT_EQ(GetSelected(), u"lt ro");
}

TEST_F(EditTest, ALongLineScrollsToItsCaret) {
    const UiTarget edit = AddFocused(0, RectF{10, 10, 70, 40});  // narrower than a step
    const std::u16string text = u"The quick brown fox jumps over the lazy dog";
    ui.Type(text);
    for (size_t cursor = text.size(); cursor; --cursor) {
        const std::u16string shown = edit.GetText();
        const size_t first = text.find(shown);
        ASSERT_TRUE(shown.size() > 4 && first <= cursor && cursor <= first + shown.size() + 1) << cursor;
        ui.Key(KEY_LEFT);
    }
}

TEST_F(EditTest, AHintStandsInForNoText) {
    ui.LateTexts();
    const UiTarget edit = AddFocused();
    CtlEditSetHint(edit, Literal(u"Name"));
    EXPECT_TRUE(ui.ShowsText(u"Name"));
    EXPECT_EQ(GetSelected(), u"Name");
    edit.Click();
    ui.Type(u"x");
    EXPECT_EQ(edit.GetText(), u"x");
}

TEST(EditPassword, IsNeitherShownCopiedNorRecorded) {
    const std::string recording = testing::TempDir() + "Password" + std::to_string(getpid());
    const auto play = [](const UiTestDesc& desc) {
        UiTest ui(desc);
        // What is typed there is no secret to the player.
        const FrameId code =
            ui.Open(CtlEditProc(), {10, 50, 210, 80}, CTL_EDIT_STYLE_NUMERIC | CTL_EDIT_STYLE_SECRET);
        FrameSetFocus(code);
        ui.Step();
        ui.Type(u"4711");
        const std::u16string digits = CtlEditGetText(code);
        FrameDestroy(code);
        const UiTarget edit = ui.Open(CtlEditProc(), {10, 10, 210, 40}, CTL_EDIT_STYLE_PASSWORD);
        FrameSetFocus(edit);
        OsClipboardSetText(desc.playFrom.empty() ? u"before" : u"since");
        ui.Step();
        ui.Type(u"tide 7");
        ui.Key('V', CTRL);
        for (const char key : {'A', 'C', 'X'}) ui.Key(uint32_t(key), CTRL);
        EXPECT_EQ(OsClipboardGetText(99), desc.playFrom.empty() ? u"before" : u"since");
        EXPECT_EQ(edit.GetText(), u"************");
        EXPECT_EQ(ui.Dump().find("tide"), std::string::npos);
        const CSecret password = CtlEditGetSecret(edit);

        FrameDestroy(edit);
        const FrameId next = ui.Open(CtlEditProc(), {10, 10, 210, 40});
        FrameSetFocus(next);
        ui.Step();
        ui.Key('V', CTRL);
        ui.Type(u" open");
        return digits + u' ' + std::u16string(password.View()) + CtlEditGetText(next);
    };
    EXPECT_EQ(play({.recordTo = recording}), u"4711 tide 7beforebefore open");
    EXPECT_EQ(play({.playFrom = recording}), u"0000 000000000000before open");
    std::remove(recording.c_str());
}

// Several lines

TEST_F(EditTest, TheCursorMovesByLinesAndPages) {
    const UiTarget edit = AddFocused(CTL_EDIT_STYLE_MULTILINE, ForLines(3));
    const auto typeAfter = [&](std::initializer_list<uint32_t> keys) {
        CtlEditSetText(edit, u"0000\n1\n2222\n333333\n4\n");
        for (const uint32_t key : keys) ui.Key(key);
        ui.Type(u"|");
        return CtlEditGetText(edit).find(u'|');
    };
    EXPECT_EQ(typeAfter({KEY_RIGHT, KEY_RIGHT, KEY_DOWN, KEY_DOWN}), 9u);  // through the short line
    EXPECT_EQ(typeAfter({KEY_DOWN, KEY_END, KEY_DOWN, KEY_DOWN}), 18u);
    EXPECT_EQ(typeAfter({KEY_UP, KEY_END, KEY_HOME}), 0u);
    EXPECT_EQ(typeAfter({KEY_PAGE_DOWN}), 12u);
    EXPECT_EQ(typeAfter({KEY_PAGE_DOWN, KEY_PAGE_DOWN, KEY_DOWN}), 21u);
    EXPECT_EQ(typeAfter({KEY_PAGE_DOWN, KEY_DOWN, KEY_PAGE_UP}), 0u);

    // A line without blanks ends where the next begins.
    CtlEditSetText(edit, std::u16string(80, u'w'));
    for (const uint32_t key : {KEY_END, KEY_END, KEY_HOME}) ui.Key(key);
    ui.Type(u"|");
    EXPECT_EQ(CtlEditGetText(edit)[0], u'|');
}

TEST_F(EditTest, OnlyKeysBringTheCaretBackIntoSight) {
    const UiTarget edit = AddFocused(CTL_EDIT_STYLE_MULTILINE, ForLines(2));
    CtlEditSetText(edit, u"0\n1\n2\n3\n4");
    edit.Wheel(-1);
    edit.Wheel(-1);
    EXPECT_EQ(edit.GetText(), u"2\n3\n");
    edit.At({100, 8}).Click();
    FrameNotify(edit.Find("0"), CTL_SCROLL_NOTIFY_POSITION, -7);
    EXPECT_EQ(edit.GetText(), u"0\n1\n");
    ui.Type(u"x");
    EXPECT_EQ(edit.GetText(), u"2\n3x\n");
    EXPECT_EQ(CtlScrollGetPos(edit.Find("0")), 2);
}

// Completion

TEST_F(EditTest, CompletesFromItsCandidates) {
    ui.Decode(Literal(u"loads the strings"));
    for (const bool isLate : {false, true}) {
        if (isLate) ui.LateTexts();
        const UiTarget edit = Add(CtlEditAutoCompleteProc());
        TArray<CodedString> names;
        for (const char16_t* name : {u"abc", u"xyz", u"Abd", u"ABC"}) names.Emplace(Literal(name));
        CtlEditAutoCompleteSetCandidates(edit, names);
        FrameSetFocus(edit);
        ui.Type(u"a");
        EXPECT_EQ(CtlEditGetText(edit), isLate ? u"a" : u"Abd");
        EXPECT_EQ(edit.Find("0").GetText(), u"Abd\nabc");
        ui.Type(u"b");
        EXPECT_EQ(GetSelected(), u"d");
        ui.Key(KEY_BACKSPACE);

        std::u16string walked;
        for (const uint32_t key : {KEY_DOWN, KEY_DOWN, KEY_UP, KEY_UP, KEY_UP}) {
            ui.Key(key);
            walked += CtlEditGetText(edit) + u" ";
        }
        EXPECT_EQ(walked, u"Abd abc Abd Ab abc ");

        CtlEditAutoCompleteSetCandidates(edit, std::span(names).subspan(1, 2));
        ui.FindText(u"Abd").Click();
        EXPECT_EQ(CtlEditGetText(edit), u"Abd");
        EXPECT_FALSE(FrameGetChild(edit, CTL_EDIT_AUTOCOMPLETE_LIST));

        // A list without a match is none to the player.
        ui.Type(u"q");
        Heard();
        ui.Key(KEY_ESCAPE);
        EXPECT_TRUE(Heard().ends_with(":ESCAPE"));
        FrameDestroy(edit);
    }
}

TEST_F(EditTest, OutlastsTheMonkey) {
    const CodedString names[] = {CodedString(Literal(u"aa")), CodedString(Literal(u"ab"))};
    const uint32_t ime = CTL_EDIT_STYLE_ENABLE_IME;
    CtlEditAutoCompleteSetCandidates(
        Add(CtlEditAutoCompleteProc(), ime | CTL_EDIT_AUTOCOMPLETE_STYLE_SHOW_ALWAYS,
            RectF{0, 300, 400, 600}),
        names);
    CtlEditSetText(Add(CtlEditProc(), ime | CTL_EDIT_STYLE_MULTILINE, RectF{400, 0, 460, 600}),
                   std::u16string(900, u'm'));
    const FrameId name = Add(CtlEditProc(), ime | NAME, RectF{0, 0, 400, 300});
    CtlEditSetMaxLength(name, 5);
    CtlEditSetHint(Add(CtlEditProc(), CTL_EDIT_STYLE_MULTILINE, RectF{460, 0, 466, 6}), Literal(u"No room"));
    onNotify = [&](const FrameNotifyMsg&) { EXPECT_LT(CtlEditGetTextLength(name), 5u); };
    ui.Monkey(1, 6000);
}

}  // namespace
