// The base of windows, pages and panels. Its functions make the usual controls with their usual styles;
// parameters say only what differs. Arrange or BuildLayout (CtlLayout.h) places the controls. On the
// interactive thread.
//
//     class CPetitionDlg final : public CUiPanel {
//         enum { TITLE, SIGNERS, SIGN };
//     public:
//         void OnFrameCreate(const TArray<CodedString>& names) {
//             AddText(TITLE, TEXT_PETITION, {.textStyle = TEXT_STYLE_HEADER2, .color = UI_COLOR_GOLD});
//             const FrameId signers = AddList(SIGNERS);
//             for (uint32_t code = 0; const CodedString& name : names)
//                 CtlFrameListAddItem(signers, 0, code++, CtlTextProc(name));
//             AddButton(SIGN, TEXT_PETITION_SIGN, {.styles = CTL_BTN_STYLE_DEFAULT});
//         }
//         void Arrange(CFrameMargins& margins) override {
//             margins.PlaceRow(Child(TITLE));
//             margins.PlaceBottomRow(Child(SIGN));
//             margins.Place(Child(SIGNERS), FRAME_MARGINS_FILL);
//         }
//         void OnFrameNotify(FrameNotifyMsg& notify) override {
//             notify.On(SIGN, CTL_BTN_NOTIFY_CLICKED, [] { CharCliPetitionSign(); });
//         }
//     };
#pragma once

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/CtlLayout.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"

struct UiPanelText {
    int32_t textStyle = FRAME_TEXT_STYLE_DEFAULT;  // default: the panel's
    uint32_t color = 0;                            // ARGB; 0 for the text style's colour
    uint32_t fontFlags = 0;                        // such as a shadow or an outline
    uint32_t styles = 0;                           // added to the usual ones
    std::u16string_view name = {};                 // for a form
};
struct UiPanelButton {
    uint32_t styles = 0;  // CTL_BTN_STYLE_DEFAULT for the main choice
    std::u16string_view name = {};
    uint32_t classFlags = 0;  // such as UI_CTL_BTN_SMALL
};

class CUiPanel : public CtlInstance {
protected:
    FrameId AddText(uint32_t code, CodedView text, const UiPanelText& look = {}) const;
    FrameId AddText(uint32_t code, TextId text, const UiPanelText& look = {}) const {
        return AddText(code, TextEncodeId(text), look);
    }
    // A text with tags, such as links (CtlTextMl.h).
    FrameId AddMarkup(uint32_t code, CodedView text, const UiPanelText& look = {}) const;
    FrameId AddMarkup(uint32_t code, TextId text, const UiPanelText& look = {}) const {
        return AddMarkup(code, TextEncodeId(text), look);
    }
    FrameId AddButton(uint32_t code, CodedView caption, const UiPanelButton& look = {}) const;
    FrameId AddButton(uint32_t code, TextId caption, const UiPanelButton& look = {}) const {
        return AddButton(code, TextEncodeId(caption), look);
    }
    // A frame list that scrolls (CtlFrameList.h). In a select list the player selects an item.
    FrameId AddList(uint32_t code, uint32_t styles = 0, std::u16string_view name = {}) const;
    FrameId AddSelectList(uint32_t code, uint32_t styles = 0, std::u16string_view name = {}) const;
};
