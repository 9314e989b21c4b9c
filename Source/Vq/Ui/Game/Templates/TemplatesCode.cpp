#include "Base/Rtl/Str.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Game/Skills/Assets.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesDialogs.h"
#include "Vq/Ui/Game/Templates/TemplatesSubject.h"
#include "Vq/Ui/Game/Templates/TemplatesSummary.h"
#include "Vq/Ui/Game/Templates/TemplatesWindow.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

class CTemplatesCode final : public CTemplatesWindow {
    enum : uint32_t { CLOSE, LOAD, SAVE, LINK, CODE, NAME, SUMMARY, CODE_LABEL, NAME_LABEL };
    static constexpr float BOX_WIDTH = 300;

public:
    void OnFrameCreate(const TemplatesCodeCreateParam& param) {
        ASSERT(param.type < ACCOUNT_TEMPLATE_TYPES);
        m_type = param.type;
        m_subject.SetCharacter(param.source);
        CreateChildren();
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_MEMBERSHIP_LOCK, UI_MSG_CHAR_PROFESSION_MASK);
        if (param.source) {
            FrameSendMsg(Child(SUMMARY), TEMPLATES_SUMMARY_MSG_SET_TITLE, m_subject.GetTitle(m_type));
            m_subject.FetchBuild(m_type);
            return ShowCharactersBuild();
        }
        CtlEditSetText(Child(NAME), param.name);  // drops characters that can't be shown
        FrameSendMsg(Child(SUMMARY), TEMPLATES_SUMMARY_MSG_SET_NAME, CtlEditGetText(Child(NAME)));
        CtlEditSetText(Child(CODE), param.code);
        Decode();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        // A long name takes more lines at this width.
        available.x = MeasureButtons({CLOSE, SAVE, LOAD, LINK}, FrameGetFontHeight(m_frame) / 2);
        CTemplatesWindow::OnFrameMeasure(available, desired);
        desired.x = available.x;
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t below = FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y;
        const float gap = FrameGetFontHeight(m_frame) / 2;
        const FrameLength summaryWidth =
            m_type == ACCOUNT_TEMPLATE_TYPE_SKILL ? FrameAtMost(BOX_WIDTH) : FrameLength();
        margins.Place(Child(SUMMARY), below | FRAME_MARGINS_CENTER, {.width = summaryWidth});
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        for (const auto& [label, box] : {std::pair(NAME_LABEL, NAME), {CODE_LABEL, CODE}}) {
            CFrameMargins row = margins;
            const float height = FrameMeasure(Child(box), {BOX_WIDTH, 0}).y;
            row.Place(Child(label), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                      {.height = FrameExactly(height)});
            row.Shrink(gap, FRAME_MARGINS_LEFT);
            row.Place(Child(box), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT, {.width = FrameExactly(BOX_WIDTH)});
            margins.Shrink(height + gap, FRAME_MARGINS_TOP);
        }
        UiCtlBtnPlaceRow(margins, {Child(CLOSE), Child(SAVE), Child(LOAD), Child(LINK)}, gap);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CODE, CTL_EDIT_NOTIFY_CHANGED, [&] { Decode(); });
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { UpdateButtons(); });
        for (const uint32_t box : {CODE, NAME})
            notify.On(box, CTL_EDIT_NOTIFY_ESCAPE, [] { FrameSetFocus({}); });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });

        const AccountTemplateData* build = m_subject.GetBuild();
        if (!build) return;
        notify.On(LOAD, CTL_BTN_NOTIFY_CLICKED, [&] { TemplatesLoad(CharCliAgentGetControlled(), *build); });
        notify.On(SAVE, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {m_type, 0, *build});
        });
        notify.On(LINK, CTL_BTN_NOTIFY_CLICKED, [&] { Link(*build); });
    }

    // The proposed name has been decoded.
    void OnFrameTextDecoded(const FrameMsgTextDecoded& decoded) override {
        if (decoded.code != NAME || CtlEditGetTextLength(Child(NAME))) return;
        CtlEditSetText(Child(NAME), decoded.text);
        UpdateButtons();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PARTY_MEMBERSHIP_LOCK, [&] { UpdateButtons(); });
        msg.On(UI_MSG_CHAR_PROFESSION_MASK, [&] { UpdateButtons(); });
    }

private:
    void CreateChildren() const {
        Create(SUMMARY, TemplatesSummaryProc(m_subject.GetAgent()), FRAME_STYLE_MEASURED);
        AddText(NAME_LABEL, TEXT_TEMPLATES_NAME, LABEL);
        CreateNameBox(NAME);
        AddText(CODE_LABEL, TEXT_TEMPLATES_CODE, LABEL);
        // Spaces that were copied along with a code are ignored.
        Create(CODE, UiCtlEditProc(), CTL_EDIT_STYLE_NO_WHITESPACE);
        AddButton(LINK, TEXT_TEMPLATES_LINK);
        AddButton(LOAD, TEXT_TEMPLATES_LOAD);
        AddButton(SAVE, TEXT_TEMPLATES_SAVE);
        AddButton(CLOSE, TEXT_CANCEL);
    }

    void OnSubjectChange() {
        if (!m_subject.HasLeft()) return ShowCharactersBuild();
        FrameSendMsg(Child(SUMMARY), TEMPLATES_SUMMARY_MSG_SET_AGENT, 0);
    }

    void ShowCharactersBuild() {
        FrameSendMsg(Child(SUMMARY), TEMPLATES_SUMMARY_MSG_SHOW_BUILD, m_subject.GetBuild());
        if (const AccountTemplateData* build = m_subject.GetBuild()) {
            const std::optional<std::u16string> code = TemplatesEncode(*build);
            CtlEditSetText(Child(CODE), code.value_or(u""));
            // The server may have given the character something that no code can hold.
            if (!code) m_subject.SetBuild(std::nullopt);
            if (m_subject.GetAgent() == CharCliAgentGetControlled()) ProposeName();
        }
        UpdateButtons();
    }

    void ProposeName() const {
        const auto text = m_type == ACCOUNT_TEMPLATE_TYPE_SKILL ? TEXT_SKILLS_OF : TEXT_TEMPLATES_OWN_EQUIP;
        FrameDecodeText(m_frame, TextEncodeId(text, m_subject.GetName()), NAME);
    }

    // For a wrong code an empty build is shown.
    void Decode() {
        m_subject.SetBuild(TemplatesDecode(m_type, CtlEditGetText(Child(CODE))));
        const AccountTemplateData empty = TemplatesMakeEmpty(m_type), *build = m_subject.GetBuild();
        FrameSendMsg(Child(SUMMARY), TEMPLATES_SUMMARY_MSG_SHOW_BUILD, build ? build : &empty);
        UpdateButtons();
    }

    void UpdateButtons() const {
        const AccountTemplateData* build = m_subject.GetBuild();
        FrameEnable(Child(LOAD), build && TemplatesCanLoad(CharCliAgentGetControlled(), *build));
        FrameEnable(Child(SAVE), build);
        FrameEnable(Child(LINK), build && CtlEditGetTextLength(Child(NAME)));
    }

    void Link(const AccountTemplateData& build) const {
        std::u16string name = CtlEditGetText(Child(NAME));
        // A link's name ends with the first semicolon.
        std::ranges::replace(name, u';', u',');
        if (const std::optional<std::u16string> code = TemplatesEncode(TemplatesNormalize(build)))
            FrameBroadcastMsg(UI_MSG_CHAT_INSERT_LINK, StrPrintf(u"[%s;%s]", name, *code));
    }

    EAccountTemplateType m_type = {};
    CTemplatesSubject m_subject{[this] { OnSubjectChange(); }};
};

}  // namespace

constinit const TFrameProc<TemplatesCodeCreateParam> TemplatesCodeProc =
    FrameProcOf<CTemplatesCode>("TemplatesCode");
