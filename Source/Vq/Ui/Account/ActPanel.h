// The base of the account's dialogs and pages: Tab cycles through the controls, and there are functions for
// the usual ones. Names are for forms, and may be empty.
#pragma once

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Ui/Account/Assets.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiPanel.h"

constexpr uint32_t ACT_URL_SECURITY = 10, ACT_URL_NEW_PASSWORD = 11, ACT_URL_ACCOUNT = 17;

// Edit box lengths, with the terminator.
constexpr size_t ACT_NAME_UNITS = 64, ACT_PASSWORD_UNITS = SECRET_MAX_UNITS + 1;

class CActPanel : public CUiPanel {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    // The base enables everything inside, so what was to stay disabled is disabled again afterwards.
    void OnFrameEnable(bool enable) final;

protected:
    // Enables the controls that can be used now.
    virtual void UpdateControls() {}
    void Enable(uint32_t code, bool canBeUsed) const;

    FrameId AddCheckBox(uint32_t code, TextId caption, bool isChecked, std::u16string_view name = {}) const;
    FrameId AddLink(uint32_t code, TextId caption, std::u16string_view name = {}) const;
    // Above an edit box.
    FrameId AddLabel(uint32_t code, TextId text, std::u16string_view name = {}, uint32_t color = 0) const;
    FrameId AddPasswordEdit(uint32_t code, std::u16string_view name) const;
    // For an account's name; masked if the player hides account names. An existing child with the code is
    // replaced, and its text and focus are kept.
    FrameId SetNameEdit(uint32_t code, std::u16string_view name,
                        const FrameRecipe& edit = UiCtlEditProc()) const;
};

// The name itself, or asterisks for a player who wants it hidden.
std::u16string_view ActGetShownName(std::u16string_view accountName);
// Whether the message says that PREF_FLAG_HIDE_ACCOUNT_NAME has changed.
bool ActIsNameHidingChange(const FrameMsg& msg);

// What is wrong with an address, for a message box; empty for a good one. The mode is EEmailModeFlags.
CodedView ActCheckAddress(std::u16string_view address, uint32_t mode);

// For the screens' tables of children (UiPageChildren.h)

constexpr uint32_t ACT_STYLES_TITLE = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER;
constexpr uint32_t ACT_STYLES_BACK = UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_CANCEL;
constexpr uint32_t ACT_STYLES_NEXT = UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_DEFAULT;
template <auto CAPTION>
FrameRecipe ActGetButton() {
    return UiCtlBtnProc(TextEncodeId(CAPTION));
}

// The banner along the foot of a screen.
extern const TFrameProc<> ActBottomBarProc;
// To be put on top of a page: a faint ornament at its foot.
extern const TFrameProc<> ActPageArtProc;
constexpr uint32_t ACT_PAGE_ART_WEB = 0x1;  // class flag: the ornament of pages that lead to the website

// Fades a screen out, and tells the "Game" frame.
void ActCloseScreen(FrameId screen);
