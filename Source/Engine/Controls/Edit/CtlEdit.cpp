#include "Engine/Controls/Edit/CtlEdit.h"

#include "Base/Os/Window/Clipboard.h"
#include "Base/Rtl/Recall.h"
#include "Engine/Controls/CtlInput.h"
#include "Engine/Controls/Edit/CtlIme.h"
#include "Engine/Controls/Edit/EditSystem.h"
#include "Engine/Controls/Edit/EditView.h"
#include "Engine/Controls/Scroll/CtlScroll.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr float INSET = 4;
constexpr uint32_t COLOR_FOCUSED = 0xFF555555;
// Indexed by element; 0 draws nothing.
constexpr uint32_t COLORS[] = {
    0xFF464646, 0xFFF0F0F0,                                      // background and caret
    0,          0x80FA3232, 0,                                   // marks
    0x80C8C832, 0xFF64C864, 0x8064C864, 0xFF32C8C8, 0x80FA3232,  // a composition's runs
    0x4032C8C8, 0x40C8C832,                                      // further marks
    0,          0x60A096DC,                                      // input mode and selection
};

class CCtlEdit final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        ASSERT(!(styles & CTL_EDIT_STYLE_ENABLE_IME && styles & CTL_EDIT_STYLE_PASSWORD));
        if (styles & CTL_EDIT_STYLE_MULTIWORD) {
            ASSERT(styles & (CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC));
            ASSERT(!(styles & CTL_EDIT_STYLE_NO_WHITESPACE));
        }
        styles |= CTL_STYLE_FOCUSABLE;
        return CtlDefProc();
    }

    void OnFrameCreate() {
        m_text.emplace(FrameTestStyles(m_frame, ~0u));
        m_system.emplace(m_frame, *m_text);
        m_view = IsMultiLine() ? EditViewCreateLines(m_frame) : EditViewCreateLine(m_frame);
        FrameSetScrollOffset(m_frame, {0, 0});  // for the clipping that comes with it
        FrameSetGamepadFlags(m_frame,
                             FRAME_GAMEPAD_FLAG_ACTION | FRAME_GAMEPAD_FLAG_DIALOG |
                                 FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP,
                             0);
    }
    void OnFrameDestroy() override { m_system->OnDestroy(); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_EDIT_MSG_IS_READ_ONLY, [&](bool& isReadOnly) { isReadOnly = m_isReadOnly; });
        msg.On(CTL_EDIT_MSG_GET_TEXT, [&](std::u16string_view& text) { text = m_text->GetTrimmed(); });
        msg.On(CTL_EDIT_MSG_GET_TEXT_LENGTH, [&](size_t& length) { length = m_text->GetTrimmed().size(); });
        msg.On(CTL_EDIT_MSG_SET_CHAR_ATTRIBUTES, [&](std::span<const uint32_t> marks) {
            if (std::ranges::equal(marks, m_marks)) return;
            m_marks.Assign(marks);
            FrameClearContent(m_frame);
        });
        msg.On(CTL_EDIT_MSG_SET_MAX_LENGTH, [&](size_t count) {
            ASSERT(count >= 1);
            Change([&] { m_text->SetMaxLength(count - 1); });
        });
        msg.On(CTL_EDIT_MSG_SET_READ_ONLY,
               [&](bool isReadOnly) { Change([&] { m_isReadOnly = isReadOnly; }); });
        msg.On(CTL_EDIT_MSG_SET_HINT, [&](CodedView hint) { m_hint.SetCoded(hint); });
        msg.On(CTL_EDIT_MSG_SET_SELECTION, [&](CtlEditSelection selection) {
            Change([&] { m_text->Select(selection.cursor, selection.anchor); });
        });
        msg.On(CTL_EDIT_MSG_SET_TEXT, [&](std::u16string_view text) {
            Change([&] {
                m_text->Set(text);
                if (IsMultiLine()) m_text->MoveTo(0, false);
            });
        });
        msg.On(CTL_EDIT_MSG_DRAW_TEXT,
               [&](const FrameTextRequest& request) { FrameAddTextEx(m_frame, request); });

        msg.On(FRAME_MSG_POST_CREATE, [&] { m_view->OnPostCreate(); });
        msg.On(FRAME_MSG_TEXT_STYLE, [&] { CtlInvalidate(m_frame); });
        msg.On(FRAME_MSG_IME_COMPOSITION, [&](const ImeComposition& composition) {
            if (m_isReadOnly || !m_system->IsImeActive() || !m_system->Compose(composition)) return;
            Refresh();
            FrameNotify(m_frame, CTL_EDIT_NOTIFY_CHANGED);
        });
        msg.On(FRAME_MSG_IME_CARET, [&](const ImeCaret& caret) {
            m_text->Select(caret.cursor, caret.end == caret.cursor ? caret.start : caret.end);
            Refresh();
        });
        m_system->OnMessage(msg);
    }

    void OnFrameFocus(bool hasFocus) override {
        const bool keepsSelection = HasStyle(CTL_EDIT_STYLE_KEEP_SELECTION);
        if (hasFocus) {
            if (!m_isReadOnly && !keepsSelection) m_text->SelectAll();
            m_system->OnFocus();
            FollowWithIme();
            FrameClearContent(m_frame);
            return FrameNotify(m_frame, CTL_EDIT_NOTIFY_FOCUS);
        }
        const bool wasImeOpen = m_system->OnBlur();
        if (!keepsSelection) m_text->MoveTo(m_text->GetCursor(), false);
        FrameClearContent(m_frame);
        if (wasImeOpen) FrameNotify(m_frame, CTL_EDIT_NOTIFY_CHANGED);
        FrameNotify(m_frame, CTL_EDIT_NOTIFY_BLUR);
    }

    // The keyboard

    void OnFrameChar(const FrameMsgChar& typed) override { Type(typed.character); }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.modifiers & KEY_MODIFIER_ALT) return;
        const bool isCtrl = key.modifiers & KEY_MODIFIER_CTRL, isShift = key.modifiers & KEY_MODIFIER_SHIFT;
        if (!m_text->IsComposing())
            if (const std::optional<size_t> place = m_view->Move(GetDisplay(), key))
                return PlaceCursor(*place, isShift);
        switch (key.key) {
            case KEY_CAPS_LOCK: return m_system->UpdateCapsWarning();
            case KEY_ESCAPE: return FrameNotify(m_frame, CTL_EDIT_NOTIFY_ESCAPE);
            case KEY_TAB: return FrameNotify(m_frame, CTL_EDIT_NOTIFY_TAB);
            case KEY_RETURN:
            case KEY_PAD_ENTER:
                if (IsMultiLine()) Type(u'\n');
                return FrameNotify(m_frame, CTL_EDIT_NOTIFY_ENTER);
            case KEY_BACKSPACE: return Edit([&] { m_text->DeleteBack(); });
            case KEY_DELETE: return Edit([&] { m_text->DeleteForward(); });
            case KEY_HOME: return Change([&] { m_text->MoveTo(0, isShift); });
            case KEY_END: return Change([&] { m_text->MoveTo(m_text->Get().size(), isShift); });
            case KEY_LEFT: return Change([&] { m_text->MoveLeft(isCtrl, isShift); });
            case KEY_RIGHT: return Change([&] { m_text->MoveRight(isCtrl, isShift); });
            default:
                if (isCtrl) OnShortcut(CtlKeyToShortcut(key.key));
        }
    }

    // The mouse

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (m_text->IsComposing()) return m_system->CompleteComposition();
        if (mouse.button != MOUSE_LEFT) return;
        m_pressPoint = mouse.point;
        if (mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) return Change([&] { m_text->SelectWord(); });
        PlaceCursor(m_view->Point(GetDisplay(), mouse.point), mouse.modifiers & KEY_MODIFIER_SHIFT);
        m_pressAnchor = m_text->GetAnchor();
        m_system->ShowKeyboard();
    }

    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!CtlIsLeftHeld(mouse) || m_text->IsComposing() || !m_pressPoint || mouse.point == m_pressPoint)
            return;
        // The press that brought the focus has selected everything, but a drag begins where that was.
        if (m_pressAnchor) m_text->MoveTo(*m_pressAnchor, false);
        PlaceCursor(m_view->Point(GetDisplay(), mouse.point), true);
    }

    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        m_pressPoint.reset();
        m_pressAnchor.reset();
    }

    void OnFrameScroll(const FrameMsgWheel& wheel) override { m_view->OnWheel(wheel.amount); }
    void OnFrameNotify(FrameNotifyMsg& notify) override { m_view->OnNotify(notify); }
    void OnFrameGamepadAction(const FrameMsgGamepadAction& pad, bool& isHandled) override {
        if (pad.action == FRAME_GAMEPAD_ACTION_ACCEPT && m_system->ShowKeyboard()) isHandled = true;
    }

    // The look

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {INSET, INSET, INSET, INSET}; }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        m_system->OnLayout(layout);
        if (m_system->IsImeOpen()) m_system->SetCaret(m_view->LocateCaret(GetDisplay()));
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const std::u16string_view text = GetDisplay().text;
        const float height = FrameGetFontHeight(m_frame);
        desired = {height, height};
        if (!text.empty())
            desired =
                FrameMeasureText(m_frame, text, {0, 0, available.x, available.y}, {FRAME_TEXT_SINGLE_LINE});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        // Skins may have their own layers drawn anew. The box's come together.
        constexpr uint32_t own = FRAME_CONTENT_ALL & ~(FrameContentMask(FRAME_CONTENT_CLIENT) - 1);
        if ((update.layers & own) == own) return m_view->Draw(GetDisplay());
        if (update.layers & own) FrameClearContentLayers(m_frame, own);
    }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        uint32_t color = draw.element < std::size(COLORS) ? COLORS[draw.element] : 0;
        RectF rect = draw.rect;
        if (draw.element == FRAME_ELEMENT_BACKGROUND) {
            rect = {rect.x0 + 1, rect.y0 + 1, rect.x1 - 1, rect.y1 - 1};
            if (FrameHasFocus(m_frame) && !m_isReadOnly) color = COLOR_FOCUSED;
        }
        if (color && rect.x0 < rect.x1 && rect.y0 < rect.y1)
            model = FrameAddColor(m_frame, rect, color, draw.layer);
    }

private:
    bool IsMultiLine() const { return HasStyle(CTL_EDIT_STYLE_MULTILINE); }
    bool IsPassword() const { return HasStyle(CTL_EDIT_STYLE_PASSWORD); }
    bool ShowsHint() const {
        return m_text->Get().empty() && !m_text->IsComposing() && !m_hint.Get().empty();
    }

    EditDisplay GetDisplay() {
        EditDisplay display = {.text = m_text->Get(),
                               .caret = m_text->GetCursor(),
                               .selectionEnd = m_text->GetAnchor(),
                               .isComposing = m_text->IsComposing(),
                               .blinksSelection = m_text->IsWholeSelected(),
                               .showsImeMode = m_system->IsImeActive(),
                               .marks = m_marks,
                               .runs = m_text->GetRuns()};
        if (ShowsHint()) {
            display.text = m_hint.Get();
            display.marks = {};
            if (FrameHasFocus(m_frame)) display.caret = display.text.size();
        } else if (IsPassword()) {
            display.text = m_asterisks.assign(display.text.size(), u'*');
        }
        // What is being converted is shown as selected.
        bool hasTarget = false;
        for (const ImeRun& run : display.runs) {
            if (!display.blinksSelection && run.attribute != IME_ATTRIBUTE_TARGET_CONVERTED &&
                run.attribute != IME_ATTRIBUTE_TARGET_NOT_CONVERTED)
                continue;
            if (!std::exchange(hasTarget, true)) display.caret = run.first;
            display.selectionEnd = run.end;
        }
        display.showsCaret =
            !m_isReadOnly && display.caret == display.selectionEnd && !display.blinksSelection;
        return display;
    }

    // The input method's windows are placed with the layout, so that they are never a frame late.
    void FollowWithIme() const {
        m_system->TellIme();
        if (m_system->IsImeOpen()) FrameInvalidateLayout(m_frame);
    }

    void Refresh() {
        m_view->FollowCaret();
        FollowWithIme();
        CtlInvalidate(m_frame);
    }

    // A change of the text or the selection by anybody but the input method.
    template <class Function>
    void Change(Function&& change) {
        m_system->CompleteComposition();
        change();
        Refresh();
    }

    // A change of the text by the player.
    template <class Function>
    void Edit(Function&& edit) {
        if (m_isReadOnly) return;
        Change(edit);
        FrameNotify(m_frame, CTL_EDIT_NOTIFY_CHANGED);
    }

    // Where the view has said.
    void PlaceCursor(size_t place, bool extend) {
        m_text->MoveTo(place, extend);
        FollowWithIme();
        FrameClearContent(m_frame);
    }

    void Type(char16_t unit) {
        if (m_isReadOnly) return;
        m_system->HideCapsWarning();
        bool isTaken = false;
        Change([&] { isTaken = m_text->Type(unit); });
        if (isTaken) FrameNotify(m_frame, CTL_EDIT_NOTIFY_CHANGED);
    }

    void OnShortcut(char16_t letter) {
        switch (letter) {
            case u'A': return Change([&] { m_text->SelectAll(); });
            case u'C': Copy(); return;
            case u'X':
                if (!m_isReadOnly && Copy()) Edit([&] { m_text->Paste({}); });
                return;
            case u'V':
                if (!HasStyle(CTL_EDIT_STYLE_NO_PASTE)) Edit([&] { Paste(); });
                return;
        }
    }

    bool Copy() const {
        const std::u16string_view text = ShowsHint() ? m_hint.Get() : m_text->GetSelected();
        if (IsPassword() || text.empty()) return false;
        OsClipboardSetText(text);
        return true;
    }

    void Paste() {
        std::u16string text;
        if (!EventIsPlayback()) text = OsClipboardGetText(m_text->GetRoom());
        // A recording keeps what was pasted, but of a secret only how long it was.
        text.resize(std::min(Recall(text.size()), m_text->GetRoom()), EVENT_STAND_IN);
        if (!IsPassword() && !HasStyle(CTL_EDIT_STYLE_SECRET))
            for (char16_t& unit : text) unit = Recall(unit);
        m_text->Paste(text);
        MemWipe(text);
    }

    // Made when the frame is created, from its styles.
    std::optional<CEditText> m_text;
    std::optional<CEditSystem> m_system;
    std::unique_ptr<CEditView> m_view;

    CFrameText m_hint{m_frame};
    std::u16string m_asterisks;
    TArray<uint32_t> m_marks;
    bool m_isReadOnly = false;
    std::optional<Coord2f> m_pressPoint;
    std::optional<size_t> m_pressAnchor;
};

}  // namespace

constinit const TFrameProc<> CtlEditProc = FrameProcOf<CCtlEdit>("CtlEdit");

CtlEditChildClasses CtlEditGetChildClasses(FrameId edit) {
    CtlEditChildClasses classes = {CtlImeCandProc(), CtlImeReadingProc(), CtlScrollProc()};
    FrameSendMsg(edit, CTL_EDIT_MSG_GET_CHILD_CLASSES, {}, classes);
    return classes;
}
