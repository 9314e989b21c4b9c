// The bases of the dialogs of templates.
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Game/Templates/TemplatesList.h"

class CTemplatesWindow : public CUiPanel {
protected:
    static constexpr float GAP = 6;

    // For a label in front of a box.
    static constexpr UiPanelText LABEL = {.color = UI_COLOR_GOLD, .styles = CTLTEXT_STYLE_VCENTER};

    FrameId AddButton(uint32_t code, TextId caption, uint32_t styles = 0) const {
        return CUiPanel::AddButton(code, caption, {.styles = styles, .classFlags = UI_CTL_BTN_MIN_WIDTH_100});
    }
    // Creates the box for a template's name.
    FrameId CreateNameBox(uint32_t code) const;
    // The width of a row of these buttons.
    float MeasureButtons(std::initializer_list<uint32_t> codes, float gap) const;
    // Places a label and its box in a row at the bottom.
    void PlaceField(CFrameMargins& margins, uint32_t labelCode, uint32_t boxCode, float gap) const;
};

// A dialog with a list, and under it buttons to close it, to read the disk again and for the dialog's own
// action. While a folder is selected, a button that opens it takes the place of the last.
class CTemplatesBrowser : public CTemplatesWindow {
public:
    void OnFrameNotify(FrameNotifyMsg& notify) override;

protected:
    enum : uint32_t { CLOSE, ACTION, OPEN_FOLDER, RELOAD, LIST, WARNING, FIRST_OWN };

    void CreateBrowser(const TemplatesListCreate& list, TextId closeCaption, TextId actionCaption);
    // Updates what the dialog shows of the selection.
    virtual void OnSelection() = 0;
    virtual void OnAction() = 0;
    virtual void OnClose() { FrameDestroy(m_frame); }

    TemplatesSelection GetSelection() const {
        return FrameSendMsg(Child(LIST), TEMPLATES_LIST_MSG_GET_SELECTION);
    }
    std::u16string GetFolder() const { return FrameSendMsg(Child(LIST), TEMPLATES_LIST_MSG_GET_FOLDER); }
    // Gives the list the rest of the room. All else must have been placed, since the window's least size
    // follows from that.
    void PlaceList(CFrameMargins& margins) const;
    // Covers the whole window for good.
    void ShowWarning(CodedView text) const;

private:
    void FollowSelection();
};
