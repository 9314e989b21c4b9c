// What the dialogs of templates are built on.
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Game/Templates/TemplatesList.h"

class CTemplatesWindow : public CUiPanel {
protected:
    static constexpr float GAP = 6;

    // Of a text before a box.
    static constexpr UiPanelText LABEL = {.color = UI_COLOR_GOLD, .styles = CTLTEXT_STYLE_VCENTER};

    FrameId AddButton(uint32_t code, TextId caption, uint32_t styles = 0) const {
        return CUiPanel::AddButton(code, caption, {.styles = styles, .classFlags = UI_CTL_BTN_MIN_WIDTH_100});
    }
    // For a template's name.
    FrameId CreateNameBox(uint32_t code) const;
    // With a tip that says why not. Null is no build.
    void EnableLoading(uint32_t buttonCode, AgentId target, const AccountTemplateData* build) const;

    // The width of a row of them.
    float MeasureButtons(std::initializer_list<uint32_t> codes) const;
    // At that edge, with a gap beyond it.
    void PlaceField(CFrameMargins& margins, uint32_t edge, uint32_t labelCode, uint32_t boxCode,
                    float labelWidth = 0) const;
};

// One with a list, and under that buttons to close it, to read the disk again and for its own action. While a
// folder is selected, one that opens it stands in the place of the last.
class CTemplatesBrowser : public CTemplatesWindow {
public:
    void OnFrameNotify(FrameNotifyMsg& notify) override;

protected:
    enum : uint32_t { CLOSE, ACTION, OPEN_FOLDER, RELOAD, LIST, WARNING, FIRST_OWN };

    void CreateBrowser(const TemplatesListCreate& list, TextId closeCaption, TextId actionCaption);
    // Whatever its class has to show of the selection.
    virtual void OnSelection() = 0;
    virtual void OnAction() = 0;
    virtual void OnClose() { FrameDestroy(m_frame); }

    TemplatesSelection GetSelection() const {
        return FrameSendMsg(Child(LIST), TEMPLATES_LIST_MSG_GET_SELECTION);
    }
    std::u16string GetFolder() const { return FrameSendMsg(Child(LIST), TEMPLATES_LIST_MSG_GET_FOLDER); }
    // The rest of the room. All else must have been placed: the window can't be made smaller than that needs.
    void PlaceList(CFrameMargins& margins) const;
    // Over all, for good.
    void ShowWarning(CodedView text) const;

private:
    void FollowSelection();
};
