#include "Engine/Controls/Edit/EditSystem.h"

#include "Base/Os/Window/Ime.h"
#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Edit/CtlIme.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"

constexpr uint32_t WINDOW_STYLES = FRAME_STYLE_POPUP | FRAME_STYLE_PARENT_LAYOUT;
constexpr float WARNING_WIDTH = 200, WARNING_GAP = 16, WARNING_FADE_SECONDS = 0.15f;

static bool s_usesOnScreenKeyboard = false;

void CtlEditEnableOnScreenKeyboard(bool enable) { s_usesOnScreenKeyboard = enable; }

CEditSystem::CEditSystem(FrameId frame, CEditText& text) : m_frame(frame), m_text(text) {
    if (IsSecret()) EventAddMaskedBox();
}

void CEditSystem::OnDestroy() {
    OnBlur();
    if (IsSecret()) EventRemoveMaskedBox();
}

void CEditSystem::OnFocus() {
    m_hasFocus = true;
    EventSetTyping(IsSecret() ? EVENT_TYPING_MASKED : EVENT_TYPING_PLAIN);
    UpdateCapsWarning();
    if (FrameTestStyles(m_frame, CTL_EDIT_STYLE_ENABLE_IME)) {
        m_isImeOpen = true;
        ImeEnable();
        EventSetTextInputTarget({0, m_imeState, IME_LANG_OTHER});
    }
    ShowKeyboard();
}

bool CEditSystem::OnBlur() {
    if (!std::exchange(m_hasFocus, false)) return false;
    EventSetTyping(EVENT_TYPING_UNUSED);
    HideCapsWarning();
    m_wantsKeyboard = false;
    if (std::exchange(m_showsKeyboard, false)) OsInputOskHide();
    if (!std::exchange(m_isImeOpen, false)) return false;
    CloseIme();
    return true;
}

void CEditSystem::OnLayout(const FrameMsgLayout& layout) {
    m_frameRect = layout.frameRect;
    if (m_wantsKeyboard) ShowKeyboard();
    if (const FrameId warning = Child(CTL_EDIT_CAPS_WARNING)) {
        const Coord2f size = FrameMeasure(warning, {WARNING_WIDTH, 0});
        FrameSetPosSize(warning, {layout.frameRect.x0 - size.x - WARNING_GAP, layout.frameRect.y0 - size.y},
                        size);
    }
}

RectI CEditSystem::ToPixels(const RectF& rect) const {
    const Coord2f topLeft = FrameConvertPoint(m_frame, {rect.x0, rect.y1}, {});
    const float left = topLeft.x, top = FrameGetScreenSize().y - topLeft.y;
    const auto pixels = [](float units) { return MathRoundToInt(units / FrameGetPixelSize()); };
    return {pixels(left), pixels(top), pixels(left + rect.Width()), pixels(top + rect.Height())};
}

// The input method

void CEditSystem::CloseIme() {
    ImeCancelComposition();
    m_text.CancelComposition();
    if (Child(CTL_EDIT_CANDIDATES)) ImeCloseCandidateList();
    ImeDisable();
    EventSetTextInputTarget({0, std::exchange(m_imeState, 0), IME_LANG_NONE});
    for (const uint32_t code : {CTL_EDIT_CANDIDATES, CTL_EDIT_READING}) FrameDestroy(Child(code));
}

bool CEditSystem::Compose(const ImeComposition& composition) {
    // The end of a composition that this box, or the one before it, has ended itself.
    const bool isEcho = !composition.composing && !m_text.IsComposing() && composition.text == m_text.Get();
    if (!isEcho) m_text.Compose(composition);
    // The input method goes on from all that it composed, also where the box has no room for that.
    if (m_text.IsComposing()) ImeSetText(composition.text);
    TellIme();
    return !isEcho;
}

void CEditSystem::CompleteComposition() {
    if (!m_text.IsComposing()) return;
    ImeCompleteComposition();
    m_text.CompleteComposition();
    TellIme();
    FrameClearContent(m_frame);
}

void CEditSystem::TellIme() const {
    if (!m_isImeOpen || m_text.IsComposing()) return;
    const auto cursor = static_cast<uint32_t>(m_text.GetCursor());
    ImeSetText(m_text.Get());
    ImeSetSelection(cursor, cursor, static_cast<uint32_t>(m_text.GetAnchor()));
}

void CEditSystem::OnMessage(FrameMsg& msg) {
    msg.On(FRAME_MSG_IME_MODE, [&](const ImeMode& mode) {
        if (m_isImeOpen && std::exchange(m_imeState, mode.state) != mode.state) FrameClearContent(m_frame);
    });
    msg.On(FRAME_MSG_IME_CANDIDATES_OPEN, [&](const ImeCandidates& candidates) {
        if (m_isImeOpen)
            CtlImeCandShow(NeedWindow(CTL_EDIT_CANDIDATES, &CtlEditChildClasses::candidates), candidates);
    });
    msg.On(FRAME_MSG_IME_CANDIDATES_CHANGED, [&](const ImeCandidates& candidates) {
        if (const FrameId window = Child(CTL_EDIT_CANDIDATES)) CtlImeCandShow(window, candidates);
    });
    msg.On(FRAME_MSG_IME_READING, [&](const ImeReading& reading) {
        if (m_isImeOpen)
            CtlImeReadingShow(NeedWindow(CTL_EDIT_READING, &CtlEditChildClasses::reading), reading);
    });
    msg.On(FRAME_MSG_IME_CANDIDATES_CLOSE, [&] { FrameDestroy(Child(CTL_EDIT_CANDIDATES)); });
    msg.On(FRAME_MSG_IME_READING_CLOSE, [&] { FrameDestroy(Child(CTL_EDIT_READING)); });
}

FrameId CEditSystem::NeedWindow(uint32_t code, FrameRecipe CtlEditChildClasses::*recipe) const {
    const FrameId window = Child(code);
    return window ? window
                  : FrameCreate(m_frame, WINDOW_STYLES, code, CtlEditGetChildClasses(m_frame).*recipe);
}

void CEditSystem::SetCaret(const RectF& caret) const {
    ImeSetRect(ToPixels(caret));
    std::optional<float> left;
    for (const uint32_t code : {CTL_EDIT_CANDIDATES, CTL_EDIT_READING}) {
        const FrameId window = Child(code);
        if (!window) continue;
        const Coord2f size = FrameMeasureUnbounded(window);
        if (!left) left = std::max(std::min(caret.x0, FrameGetClientSize(m_frame).x - size.x), 0.0f);
        // At the screen's bottom, where the chat is, they would be pushed over what is being written.
        const bool fitsBelow = FrameConvertPoint(m_frame, {0, caret.y0}, {}).y >= size.y;
        FrameSetPosSize(window, {*left, fitsBelow ? caret.y0 - size.y : caret.y1}, size);
        *left += size.x;
    }
}

// The keyboard on the screen

bool CEditSystem::ShowKeyboard() {
    if (!s_usesOnScreenKeyboard || !m_hasFocus) return false;
    m_wantsKeyboard = !m_frameRect;
    if (!m_frameRect || !OsInputOskShow(ToPixels(*m_frameRect))) return false;
    return m_showsKeyboard = true;
}

// Caps Lock

void CEditSystem::UpdateCapsWarning() const {
    if (!IsPassword()) return;
    if (!FrameIsKeyToggled(KEY_CAPS_LOCK)) return HideCapsWarning();
    FrameId label = Child(CTL_EDIT_CAPS_WARNING);
    if (!label) {
        const CtlEditCapsWarning warning = CtlEditGetCapsWarning(m_frame);
        if (warning.text.IsEmpty()) return;
        label = FrameCreate(m_frame, WINDOW_STYLES, CTL_EDIT_CAPS_WARNING, CtlTextProc(warning.text));
        if (warning.skin) FrameAddClass(label, warning.skin);
        FrameSetOpacity(label, 0);
    }
    FrameFadeOpacity(label, 0, 1, WARNING_FADE_SECONDS);
}

void CEditSystem::HideCapsWarning() const {
    if (const FrameId label = Child(CTL_EDIT_CAPS_WARNING))
        FrameFadeOpacity(label, 1, 0, WARNING_FADE_SECONDS, FRAME_FADE_DESTROY);
}
