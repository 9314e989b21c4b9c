#include "Vq/Ui/Game/Templates/TemplatesSummary.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Game/Templates/TemplatesSummaryParts.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

CodedView ExplainFailure(int code) {
    return TextEncodeId(code == ACCOUNT_TEMPLATE_ERROR_CODE   ? TEXT_TEMPLATES_NO_CODE
                        : code == ACCOUNT_TEMPLATE_ERROR_FILE ? TEXT_TEMPLATES_UNREADABLE
                                                              : TEXT_TEMPLATES_NOT_SHOWN);
}

class CTemplatesSummary final : public CUiPanel {
    enum { CODE_BUTTON, PART, ERROR, TITLE };

public:
    void OnFrameCreate(AgentId agent) {
        ASSERT(!HasStyle(TEMPLATES_SUMMARY_STYLE_CODE_BUTTON) || !HasStyle(TEMPLATES_SUMMARY_STYLE_PASSIVE));
        m_agent = agent;
        if (HasStyle(TEMPLATES_SUMMARY_STYLE_PASSIVE)) FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_TEMPLATE_CHANGED, UI_MSG_TEMPLATE_REMOVED);
    }

    void Arrange(CFrameMargins& margins) override {
        if (Child(TITLE)) {
            margins.PlaceRow(Child(TITLE));
            margins.Shrink(2, FRAME_MARGINS_TOP);
        }
        margins.PlaceRow(Child(PART));
        margins.PlaceRow(Child(ERROR));
        if (!Child(CODE_BUTTON)) return;
        margins.Shrink(FrameGetFontHeight(m_frame) / 2, FRAME_MARGINS_TOP);
        margins.Place(Child(CODE_BUTTON), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float leastEquipWidth = 400;
        CUiPanel::OnFrameMeasure(available, desired);
        if (HasStyle(TEMPLATES_SUMMARY_STYLE_PASSIVE) && m_build &&
            TemplatesGetType(*m_build) == ACCOUNT_TEMPLATE_TYPE_EQUIP)
            desired.x = std::max(desired.x, leastEquipWidth);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CODE_BUTTON, CTL_BTN_NOTIFY_CLICKED, [&] {
            const std::u16string name = Child(TITLE) ? CtlTextGetDecodedText(Child(TITLE)) : u"";
            FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_CODE,
                              {0, TemplatesGetType(*m_build), TemplatesEncode(*m_build).value_or(u""), name});
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(TEMPLATES_SUMMARY_MSG_SET_TITLE, [&](CodedView title) {
            m_title = title;
            UpdateTitle();
        });
        msg.On(TEMPLATES_SUMMARY_MSG_SET_NAME, [&](std::u16string_view name) {
            m_name = name;
            UpdateTitle();
        });
        msg.On(TEMPLATES_SUMMARY_MSG_SET_AGENT, [&](AgentId agent) {
            if (std::exchange(m_agent, agent) != agent) MakePart();
        });
        msg.On(TEMPLATES_SUMMARY_MSG_SHOW_BUILD, [&](const AccountTemplateData* build) { Show(0, build); });
        msg.On(TEMPLATES_SUMMARY_MSG_SHOW_TEMPLATE, [&](uint32_t id) { ShowTemplate(id); });
        msg.On(UI_MSG_TEMPLATE_CHANGED, [&](uint32_t id) {
            if (id == m_templateId) ShowTemplate(id);
        });
        msg.On(UI_MSG_TEMPLATE_REMOVED, [&](uint32_t id) {
            if (id == m_templateId) ShowTemplate(0);
        });
    }

private:
    void ShowTemplate(uint32_t id) {
        if (!id) return Show(0, nullptr);
        const Result<AccountTemplateData> build = TemplatesRead(id);
        Show(id, build ? &*build : nullptr);
        if (!build) AddText(ERROR, ExplainFailure(build.GetFailure().code));
    }

    void Show(uint32_t templateId, const AccountTemplateData* build) {
        m_templateId = templateId;
        FrameDestroy(Child(ERROR));
        UpdateTitle();
        if (build ? m_build == *build : !m_build) return;
        if (build)
            m_build = *build;
        else
            m_build.reset();
        MakePart();
    }

    void MakePart() const {
        FrameDestroy(Child(PART));
        FrameDestroy(Child(CODE_BUTTON));
        if (!m_build) return;
        const auto* skills = std::get_if<AccountTemplateDataSkill>(&*m_build);
        Create(PART,
               skills ? TemplatesSummarySkillProc({*skills, m_agent})
                      : TemplatesSummaryEquipProc({std::get<AccountTemplateDataEquip>(*m_build), m_agent}),
               FRAME_STYLE_MEASURED | FrameTestStyles(m_frame, TEMPLATES_SUMMARY_STYLE_CODE_BUTTON |
                                                                   TEMPLATES_SUMMARY_STYLE_PASSIVE));
        if (HasStyle(TEMPLATES_SUMMARY_STYLE_CODE_BUTTON))
            AddButton(CODE_BUTTON, TEXT_TEMPLATES_SHOW_CODE, {.classFlags = UI_CTL_BTN_SMALL});
    }

    CodedView GetTitle() const {
        if (!m_title.IsEmpty()) return m_title;
        if (!m_name.empty()) return TextEncodeId(TEXT_ID_LITERAL, m_name);
        return m_templateId ? TextEncodeId(TEXT_ID_LITERAL, AccountCliTemplateGetName(m_templateId))
                            : CodedView();
    }

    void UpdateTitle() const {
        const CodedView title = GetTitle();
        if (title.IsEmpty()) return FrameDestroy(Child(TITLE));
        if (Child(TITLE)) return CtlTextSetCodedText(Child(TITLE), title);
        AddText(TITLE, title, {.textStyle = TEXT_STYLE_HEADER1, .color = UI_COLOR_GOLD});
    }

    AgentId m_agent = 0;
    uint32_t m_templateId = 0;
    std::optional<AccountTemplateData> m_build;
    CodedString m_title;
    std::u16string m_name;
};

class CTemplatesTip final : public CFrameClass {
    enum { SUMMARY };

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const TemplatesTip& tip) {
        ASSERT(tip.templateId);
        FrameIgnoreMouse(m_frame);
        const FrameId summary =
            Create(SUMMARY, TemplatesSummaryProc(tip.agent),
                   TEMPLATES_SUMMARY_STYLE_PASSIVE | FRAME_STYLE_FILL_PARENT | FRAME_STYLE_PARENT_SIZE);
        FrameSendMsg(summary, TEMPLATES_SUMMARY_MSG_SHOW_TEMPLATE, tip.templateId);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float widest = 400;
        desired = FrameMeasure(Child(SUMMARY), {std::min(available.x, widest), available.y});
    }
};

}  // namespace

constinit const TFrameProc<AgentId> TemplatesSummaryProc = FrameProcOf<CTemplatesSummary>("TemplatesSummary");
constinit const TFrameProc<TemplatesTip> TemplatesTipProc = FrameProcOf<CTemplatesTip>("TemplatesTip");
