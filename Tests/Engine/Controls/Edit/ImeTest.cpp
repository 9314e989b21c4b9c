#include "Base/Os/Window/ImeText.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Edit/CtlEditAutoComplete.h"
#include "Engine/Controls/Edit/CtlIme.h"
#include "Tests/Engine/Controls/Edit/EditTest.h"

namespace {

class ImeTest : public EditTest {
protected:
    // With the cursor between the brackets.
    ImeTest() {
        CtlEditSetText(edit, u"[]");
        ui.Key(KEY_LEFT);
    }
    std::u16string GetText() const { return CtlEditGetText(edit); }
    template <class Record>
    void Post(TInput<Record> input, const std::type_identity_t<Record>& record = {}) {
        InputPost(input, record);
        ui.Step();
    }

    const UiTarget edit = AddFocused(CTL_EDIT_STYLE_ENABLE_IME);
};

TEST_F(ImeTest, ComposesInTheMiddleOfAText) {
    ui.Compose(u"に");
    ui.Compose(u"にほん");
    EXPECT_EQ(GetText(), u"[にほん]");
    ui.Commit(u"日本");
    EXPECT_EQ(GetText(), u"[日本]");

    // Korean commits a syllable and begins the next with one key.
    ui.Compose(u"한");
    ImeTextPostComposition({});
    InputPost(INPUT_IME_CHAR, {u'하', 0, 0});
    ui.Compose(u"나");
    ui.Compose(u"날");
    EXPECT_EQ(GetText(), u"[日本하날]");

    // A click leaves it as it stands.
    edit.Click();
    ui.Compose(u"x");
    EXPECT_EQ(GetText(), u"[日本하날x]");
}

TEST_F(ImeTest, ALongCompositionPushesNothingOut) {
    CtlEditSetMaxLength(edit, 5);
    ui.Compose(u"zhong");
    ui.Compose(u"zhongwen");
    EXPECT_EQ(GetText(), u"[zh]");
    ui.Commit(u"中文字");
    EXPECT_EQ(GetText(), u"[中文]");
}

TEST_F(ImeTest, LosingTheFocusCancelsIt) {
    const FrameId next = Add(CtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME);
    CtlEditSetText(next, u"all selected");
    ui.Compose(u"にほ");
    Heard();
    FrameSetFocus(next);
    ui.Step();
    EXPECT_EQ(Heard(), "0:CHANGED 0:BLUR 1:FOCUS");
    EXPECT_EQ(GetText(), u"[]");
    ui.Compose(u"ん");
    EXPECT_EQ(CtlEditGetText(next), u"ん");
}

TEST_F(ImeTest, CompletionWaitsForTheCommit) {
    const FrameId box = Add(CtlEditAutoCompleteProc(), CTL_EDIT_STYLE_ENABLE_IME);
    const CodedString name(Literal(u"にほんばし"));
    CtlEditAutoCompleteSetCandidates(box, {&name, 1});
    FrameSetFocus(box);
    ui.Compose(u"に");
    ui.Compose(u"にほ");
    EXPECT_EQ(CtlEditGetText(box), u"にほ");
    ui.Commit(u"にほ");
    EXPECT_EQ(GetSelected(), u"んばし");
}

TEST_F(ImeTest, PositionsBeyondTheTextAreClamped) {
    Post(INPUT_IME_MODE, {0, 1, IME_LANG_JPN});
    Post(INPUT_IME_COMPOSITION, {99, ~0u, 1, 1, u"a😀", {{2, 99, ~0u}, {7, 3, 1}}});
    Post(INPUT_IME_CARET, {2, 500, 2});
    EXPECT_EQ(GetSelected(), u"😀");
}

TEST_F(ImeTest, TheCandidateWindowShowsAPage) {
    const auto page = [](size_t count) {
        TArray<std::u16string> strings;
        while (strings.Count() < count) strings.Add(std::u16string(1, char16_t(u'a' + strings.Count())));
        return strings;
    };
    // A sign for each child: hidden, disabled, enabled, selected.
    const struct {
        ImeCandidates list;
        std::string_view children;
        std::u16string_view pageText;
    } cases[] = {
        {{0, 45, 1, -1, 18, 9, page(4)}, "..oooo-----..o", u"3/5"},
        {{0, 45, 1, 22, 18, 9, page(9)}, "oooooo*oooo..o", u"23/45"},
        {{0, 45, 1, 2, 36, 9, page(9)}, "-oooooooooo..o", u"3/45"},
        {{1, 45, 1, 0, 0, 3, page(3)}, "..*oo.......o.", u""},
        {{0, 5, 1, -1, 0, 0, page(2)}, "..oo.........o", u"1/3"},
        {{0, ~0u, ~0u, INT32_MAX, ~0u, 500, page(20)}, "-ooooooooooo.o", u"2147483648/4294967295"},
    };
    for (const auto& c : cases) {
        Post(INPUT_IME_CANDIDATES_OPEN, c.list);
        const FrameId window = edit.Find("CtlImeCand");
        std::string children;
        for (const FrameId child : CtlGetChildren(window)) {
            const bool isSelected =
                FrameHasClass(child, CtlImeCandItemProc) && CtlTextSelectableIsSelected(child);
            children += !FrameIsShown(child) ? '.' : !FrameIsEnabled(child) ? '-' : isSelected ? '*' : 'o';
        }
        EXPECT_EQ(children, c.children);
        if (!c.list.vertical) {
            EXPECT_EQ(CtlTextGetDecodedText(FrameGetChild(window, CTL_IMECAND_PAGE_TEXT)), c.pageText);
        }
        EXPECT_LE(FrameGetScreenRect(window).y1, edit.GetRect().y0 + 4);
    }
    Post(INPUT_IME_CANDIDATES_CHANGE, {0, 45, 1, 0, 0, 10, page(10)});
    EXPECT_EQ(CtlTextSelectableGetNumber(edit.Find("CtlImeCand/11")).number, 0);

    Post(INPUT_IME_READING, {0, 1, page(30)});
    EXPECT_TRUE(edit.Find("CtlImeReading").GetText().ends_with(u"t"));
    EXPECT_EQ(ui.Audit(), "");
    FrameSetFocus({});
    EXPECT_TRUE(CtlGetChildren(edit).IsEmpty());
}

}  // namespace
