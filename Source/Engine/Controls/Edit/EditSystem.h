// What an edit box has to do with the system while it has the focus: the input method and its windows, the
// keyboard on the screen, and the secrecy and Caps Lock warning of a password. For the edit box alone.
#pragma once

#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Controls/Edit/EditText.h"

class CEditSystem {
public:
    CEditSystem(FrameId frame, CEditText& text);
    void OnDestroy();

    void OnFocus();
    // Whether the input method was open. Its composition is gone then.
    bool OnBlur();
    void OnLayout(const FrameMsgLayout& layout);
    // Places the input method's windows.
    void SetCaret(const RectF& caret) const;
    // Takes the messages about the input method's mode and windows.
    void OnMessage(FrameMsg& msg);

    bool IsImeOpen() const { return m_isImeOpen; }
    bool IsImeActive() const { return m_isImeOpen && m_imeState; }
    // Whether that changed anything.
    bool Compose(const ImeComposition& composition);
    void CompleteComposition();
    // After each change that the box makes itself.
    void TellIme() const;

    bool ShowKeyboard();
    void UpdateCapsWarning() const;
    void HideCapsWarning() const;

private:
    FrameId Child(uint32_t code) const { return FrameGetChild(m_frame, code); }
    bool IsPassword() const { return FrameTestStyles(m_frame, CTL_EDIT_STYLE_PASSWORD); }
    bool IsSecret() const {
        return FrameTestStyles(m_frame, CTL_EDIT_STYLE_PASSWORD | CTL_EDIT_STYLE_SECRET);
    }
    FrameId NeedWindow(uint32_t code, FrameRecipe CtlEditChildClasses::*recipe) const;
    void CloseIme();
    RectI ToPixels(const RectF& rect) const;

    const FrameId m_frame;
    CEditText& m_text;
    bool m_hasFocus = false;
    bool m_isImeOpen = false;
    uint32_t m_imeState = 0;
    std::optional<RectF> m_frameRect;  // from the first layout on
    bool m_wantsKeyboard = false, m_showsKeyboard = false;
};
