#include "Vq/Ui/Game/Status/GmAgentLabel.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Gadget/Cli/GadgetCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Status/Assets.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

class CAgentLabel final : public CUiPanel {
    enum { NAME, PROFESSION };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        for (const uint32_t code : {PROFESSION, NAME}) {
            if (code == NAME && HasStyle(AGENT_LABEL_STYLE_NO_NAME)) continue;
            m_texts.Add(FrameIgnoreMouse(
                AddMarkup(code, TEXT_ID_EMPTY,
                          {.fontFlags = GR_FONT_FLAG_SHADOW, .styles = CTL_TEXTML_STYLE_SINGLE_LINE})));
        }
        if (HasStyle(AGENT_LABEL_STYLE_DIM)) FrameSetOpacity(m_frame, 0.5f);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_VIEW_CREATED, UI_MSG_AGENT_LEVEL, UI_MSG_AGENT_PROFESSIONS,
                         UI_MSG_CHAR_NAME);
    }

    void Arrange(CFrameMargins& margins) override {
        const auto place = [&](FrameId text) {
            const RectF middle =
                margins.Place(text, FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
            // It stands a unit lower.
            if (text && !margins.IsMeasuring())
                FrameSetPosSize(text, {middle.x0, middle.y0 - 1}, middle.Size());
        };
        place(Child(PROFESSION));
        margins.Shrink(6, FRAME_MARGINS_LEFT);
        place(Child(NAME));
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { Bind(agent, 0); });
        msg.On(AGENT_LABEL_MSG_SET_PLAYER,
               [&](uint32_t player) { Bind(CharCliPlayerGetAgent(player), player); });
        msg.On(AGENT_LABEL_MSG_SET_LIVE, [&](bool isLive) {
            if (std::exchange(m_isLive, isLive) != isLive) Update(m_agent);
        });
        msg.On(AGENT_LABEL_MSG_SET_NAME_TEXT, [&](CodedView name) { SetText(NAME, name); });
        msg.On(AGENT_LABEL_MSG_SET_PROFESSIONS, [&](const GmProfessions& professions) {
            SetText(PROFESSION, GmPosseProfessionText(professions));
        });
        for (const FrameId text : m_texts) {
            msg.On(AGENT_LABEL_MSG_SET_COLOR, [&](uint32_t color) { CtlTextMlSetColor(text, color); });
            msg.On(AGENT_LABEL_MSG_SET_FONT_FLAGS,
                   [&](uint32_t flags) { CtlTextMlSetFontFlags(text, flags); });
        }
        msg.On(UI_MSG_AGENT_VIEW_CREATED, [&](AgentId agent) { Update(agent); });
        msg.On(UI_MSG_AGENT_LEVEL, [&](const UiAgentValue& level) { UpdateProfession(level.agent); });
        msg.On(UI_MSG_AGENT_PROFESSIONS,
               [&](const UiProfessions& professions) { UpdateProfession(professions.agent); });
        msg.On(UI_MSG_CHAR_NAME, [&](const TUiOfAgent<CodedView>& name) { UpdateName(name.agent); });
    }

private:
    void SetText(uint32_t code, CodedView text) { GmSend(Child(code), CTL_TEXTML_MSG_SET_CODED_TEXT, text); }

    void Bind(AgentId agent, uint32_t player) {
        m_agent = agent;
        m_player = player;
        m_isLive = true;
        for (const uint32_t code : {PROFESSION, NAME}) SetText(code, TextEncodeId(TEXT_ID_EMPTY));
        Update(agent);
    }

    bool IsCharacter() const {
        return m_player || HasStyle(AGENT_LABEL_STYLE_CHARACTER) || AvGetType(m_agent) == AV_TYPE_CHAR;
    }

    CodedView GetName() const {
        if (m_player) return CharCliPlayerGetName(m_player);
        if (IsCharacter()) return CharCliAgentGetName(m_agent);
        if (AvGetType(m_agent) == AV_TYPE_GADGET) return GadgetCliAgentGetName(m_agent);
        const ItemId item = AvItemGetItemId(m_agent);
        return item && ItemCliValidate(item) ? ItemCliGetName(item, ITEM_NAME_FULL) : CodedView();
    }

    void Update(AgentId changed) {
        UpdateName(changed);
        UpdateProfession(changed);
    }
    bool Follows(AgentId changed) const { return changed == m_agent && m_isLive && (m_agent || m_player); }
    void UpdateName(AgentId changed) {
        if (!Follows(changed)) return;
        if (const CodedView name = GetName(); !name.IsEmpty()) SetText(NAME, name);
    }
    void UpdateProfession(AgentId changed) {
        if (!Follows(changed)) return;
        SetText(PROFESSION, IsCharacter()
                                ? GmPosseAgentProfessionText(m_agent, !HasStyle(AGENT_LABEL_STYLE_NO_LEVEL))
                                : TextEncodeId(TEXT_ID_EMPTY));
    }

    TArray<FrameId> m_texts;
    AgentId m_agent = 0;
    uint32_t m_player = 0;
    bool m_isLive = true;
};

}  // namespace

constinit const TFrameProc<> GmAgentDollLabelProc = FrameProcOf<CAgentLabel>("GmAgentDollLabel");

CodedView GmPosseProfessionText(const GmProfessions& professions) {
    const auto [primary, secondary, level] = professions;
    if (!primary && !secondary)
        return level ? TextEncodeId(TEXT_POSSE_LEVEL, *level) : TextEncodeId(TEXT_ID_EMPTY);
    const CodedView first = TextEncodeId(ConstCharGetProfessionAbbrev(primary));
    if (!secondary)
        return level ? TextEncodeId(TEXT_POSSE_PROFESSION, first, *level)
                     : TextEncodeId(TEXT_POSSE_PROFESSION.id, first);
    const CodedView second = TextEncodeId(ConstCharGetProfessionAbbrev(secondary));
    return level ? TextEncodeId(TEXT_POSSE_TWO_PROFESSIONS, first, second, *level)
                 : TextEncodeId(TEXT_POSSE_TWO_PROFESSIONS.id, first, second);
}

CodedView GmPosseAgentProfessionText(AgentId agent, bool withLevel) {
    const AvProfessions known = AvCharGetProfessions(agent);
    GmProfessions shown = {known.primary, known.secondary};
    if (withLevel && AvCharGetLevel(agent) != AV_LEVEL_UNKNOWN) shown.level = AvCharGetLevel(agent);
    return GmPosseProfessionText(shown);
}
