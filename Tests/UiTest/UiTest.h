// Tests a window as a player uses it. It runs the frame engine with a clock of its own, the sandbox's
// content, the game's fonts and cursors, and a driver that only records; all input goes through the event
// loop.
//
//     UiTest ui;
//     ui.Open(RenameDlgProc(someFriend));
//     ui.Type(u"Taken Name");
//     ui.FindText(TEXT_RENAME).Click();
//     FrameBroadcastMsg(UI_MSG_FRIEND_RESULT, {u"Taken Name", NAME_TAKEN});
//     EXPECT_EQ(ui.Find("RenameDlg/3").GetText(), u"That name is taken.");
//
// The test fails by itself on an error in the log, which a missing form or picture is, and on a frame that is
// left when those that it opened have gone. Keys, gamepad and the rest of the raw input are in UiPlayer.h.
// One at a time; its tests link Tests.UiTest.
#pragma once

#include <gtest/gtest.h>

#include "Engine/Frame/FrameClass.h"
#include "Engine/Gr/Img/Image.h"
#include "Engine/Text/Text.h"
#include "Tests/UiTest/UiPlayer.h"

class UiTest;
class CUiStage;
class CUiTexts;
class IDdiDriver;

// A frame that was found, and a point on it. When it is gone, or none was found, an action fails the test.
class UiTarget {
public:
    UiTarget(UiTest& ui, FrameId frame, std::optional<Coord2f> point = {})
        : m_ui(&ui), m_frame(frame), m_point(point) {}

    operator FrameId() const { return m_frame; }
    bool Exists() const { return FrameIsValid(m_frame); }
    // On the screen. The point is the middle of what can be seen of it, unless At or a text has given
    // another.
    RectF GetRect() const;
    Coord2f GetPoint() const;
    // What it draws; if nothing, what its descendants do, a line for each. Accelerators aren't marked.
    std::u16string GetText() const;

    // Among its descendants.
    UiTarget Find(std::string_view path) const;
    // From the lower left corner of its rectangle; negative lengths count from the right and the top.
    UiTarget At(Coord2f point) const;
    // Whether it is there, and a press of the mouse's left button would get to it.
    bool IsReachable() const;
    // Whether it would itself get it, and nothing that lies on it or under it.
    bool TakesPress() const;

    // The functions below fail when something else would get the input.
    void Hover() const;
    void Click(uint32_t button = MOUSE_LEFT) const;
    void RightClick() const { Click(MOUSE_RIGHT); }
    void DoubleClick() const;
    void Wheel(float notches) const;
    void DragTo(const UiTarget& target) const { DragBy(target.GetPoint() - GetPoint()); }
    void DragBy(Coord2f way) const;
    void Tap() const;
    // Takes the gamepad's cursor there by the stick, or fails.
    void ReachByPad() const;

private:
    bool CheckReachable(uint32_t mouseFlags, uint32_t touchFlags = 0) const;

    UiTest* m_ui;
    FrameId m_frame;
    std::optional<Coord2f> m_point;  // from its lower left corner
};

struct UiTestDesc {
    Coord2u size = {1024, 768};  // in pixels; at this one each is a UI unit
    uint32_t dpi = 96;
    bool draws = false;            // with the real driver, for Picture
    IDdiDriver* driver = nullptr;  // in place of the one that records
    // Event files. In a playback the test only steps, as often as the recording did.
    std::string recordTo = {}, playFrom = {};
};

class UiTest final : public CUiPlayer {
public:
    explicit UiTest(const UiTestDesc& desc = {});
    // Steers a frame engine that runs already, such as the whole client's: `step` lets so much time pass and
    // takes one step of its event loop. It sees only texts that are drawn from now on.
    explicit UiTest(std::function<void(uint32_t ms)> step);
    ~UiTest() override;

    // Under the root: in the middle of the screen, unless it has placed itself, or in the rectangle.
    UiTarget Open(const FrameRecipe& recipe, uint32_t styles = FRAME_STYLE_POPUP);
    UiTarget Open(const FrameRecipe& recipe, const RectF& rect, uint32_t styles = FRAME_STYLE_POPUP);

    // Finding takes a step first, so that all is laid out and drawn. None, or several that can be seen, fail
    // the test with the tree.

    // Each step of "RenameDlg/Buttons/3" is the name or a class of any descendant, or the code of a child.
    UiTarget Find(std::string_view path);
    // A frame that draws just this text, or has it as one of its runs.
    UiTarget FindText(std::u16string_view text);
    UiTarget FindText(CodedView coded) { return FindText(Decode(coded)); }
    UiTarget FindText(TextId textId) { return FindText(TextEncodeId(textId)); }
    TArray<UiTarget> FindAllTexts(std::u16string_view text);  // none is no failure
    // Whether any can be seen.
    bool Shows(std::string_view path);
    bool ShowsText(std::u16string_view text);
    bool ShowsText(CodedView coded) { return ShowsText(Decode(coded)); }
    bool ShowsText(TextId textId) { return ShowsText(TextEncodeId(textId)); }
    std::u16string Decode(CodedView coded);

    void Step(uint32_t ms = STEP_MS) override;
    void Wait(float seconds);
    // Fails when it hasn't come true in so many seconds of the test's clock.
    bool WaitFor(const std::function<bool()>& condition, float seconds = 10);

    void Resize(Coord2u pixels);
    void SetDpi(uint32_t dpi);
    void SetLanguage(ETextLanguage language);
    // From now on each decode is held back for some steps. Finding waits until they are through.
    void LateTexts();
    // Texts that are decoded from now on are 40 % longer, as in other languages.
    void LongTexts();
    // Plays at random, the same way for one seed, and lets go of everything in the end.
    void Monkey(uint32_t seed, uint32_t steps);

    // A line for each frame: path, classes, rectangle, state, text.
    std::string Dump();
    // A line for each fault, by its frame's path: a text that is empty, unworded, cut or lacks a glyph; a
    // missing picture, a magenta stand-in or an unknown form; controls that overlap, have no size or leave
    // their window. A label that is meant to be blank has TEXT_ID_EMPTY. What is English must pass in German
    // too, which takes more room.
    std::string Audit();
    // A picture of the next step.
    CImage Picture();
    // Takes the errors that contain the words out of the log; fails when there is none.
    void ExpectError(std::string_view words);
    // Takes out errors that may or may not come.
    void ForgiveErrors(std::string_view words) { TakeErrors(words); }

    // The data of each such broadcast, or notification of any frame, from now on. It lasts as long as the
    // test.
    template <class Data, class Reply>
    const std::vector<Data>& Spy(const TFrameMsg<Data, Reply>& message) {
        const auto seen = std::make_shared<std::vector<Data>>();
        m_broadcastSpies.Add(
            FrameSubscribe(message, [seen](const Data& data, Reply&) { seen->push_back(data); }));
        return *seen;
    }
    template <class Data, class Reply>
    const std::vector<Data>& Spy(const TFrameNotify<Data, Reply>& notification) {
        const auto seen = std::make_shared<std::vector<Data>>();
        m_notifySpies.Add([seen, &notification](const FrameNotifyMsg& notify) {
            notify.On(notification, [&](const Data& data, Reply&) { seen->push_back(data); });
        });
        return *seen;
    }

private:
    friend class UiTarget;

    std::string AuditLanguage();
    void Watch();
    std::vector<std::string> TakeErrors(std::string_view words);
    // Until what the last action has set going is on the screen.
    void Settle();
    void StepUntilRendered();
    UiTarget Choose(TArray<UiTarget> found, std::string_view what);
    TArray<UiTarget> FindAll(FrameId under, std::string_view path);

    std::vector<std::string> m_errors;
    int m_logSink = 0;
    std::unique_ptr<CUiTexts> m_texts;
    std::unique_ptr<CUiStage> m_stage;  // none when it steers another's engine
    std::function<void(uint32_t ms)> m_step;
    TArray<FrameId> m_opened;
    bool m_hasLateTexts = false, m_hasLongTexts = false;
    uint32_t m_stepCount = 0;
    TArray<FrameSubscription> m_broadcastSpies;
    TArray<std::function<void(const FrameNotifyMsg&)>> m_notifySpies;
};

// How a message's or notification's constant goes on behind its kind: CLICKED, for CTL_BTN_NOTIFY_CLICKED.
// Only those of headers have names.
std::string UiNameOf(FrameMsgId message);
