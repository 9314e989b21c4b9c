#include "Vq/Ui/Game/Commanders/GmCommanderBase.h"

#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Commanders/Assets.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Doll/GmAgentDoll.h"
#include "Vq/Ui/Game/Effects/GmEffect.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Status/GmAgentStatus.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

class CTargetTip final : public UiTip {
public:
    explicit CTargetTip(std::function<CodedString()> getText) : m_getText(std::move(getText)) {}

    CodedString GetText() override { return m_getText(); }
    bool OnMessage(FrameMsg& msg) override { return std::ranges::count(MESSAGES, msg.GetId()) != 0; }
    TArray<FrameMsgId> GetMessages() override {
        TArray<FrameMsgId> messages;
        messages.Append(MESSAGES);
        return messages;
    }

private:
    static constexpr FrameMsgId MESSAGES[] = {&UI_MSG_TARGET_CHANGED,    &UI_MSG_AGENT_VIEW_CREATED,
                                              &UI_MSG_CHAR_BUNDLE_TAKEN, &UI_MSG_CHAR_BUNDLE_DROPPED,
                                              &UI_MSG_HERO_TARGET,       &UI_MSG_PET_TARGET};

    const std::function<CodedString()> m_getText;
};

}  // namespace

void CGmCommander::Build(const GmPictureCells& modes, std::span<const TextId, CHAR_AI_MODES> tips) const {
    for (uint32_t mode = 0; mode < CHAR_AI_MODES; ++mode) {
        GmPictureCells cells = modes;
        cells.first = 2 * mode;
        FrameSetTip(Create(mode, GmCtlPictureBtnProc({cells}), CTL_BTN_STYLE_CLICK_ON_PRESS), 0,
                    UiTipTextProc(TextEncodeId(tips[mode])));
    }
    Create(DOLL, GmAgentDollProc(), AGENT_DOLL_STYLE_PANEL);
    FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_INTERACTION, {.isRotatable = false});
    Create(HEALTH, GmAgentStatusProc(), AGENT_STATUS_STYLE_STAT | AGENT_STATUS_STYLE_SHOW_HEALTH);
    constexpr uint32_t styles = FRAME_STYLE_PARENT_LAYOUT | GM_EFFECT_STYLE_COMPACT;
    Create(UPKEEP, GmEffectProc(), styles | GM_EFFECT_STYLE_UPKEEP, u"StandsOut");
    Create(EFFECTS, GmEffectProc(), styles, u"StandsOut");
}

void CGmCommander::Follow(AgentId agent) const {
    for (const uint32_t code : {HEALTH, UPKEEP, EFFECTS}) FrameSendMsg(Child(code), GM_MSG_SET_AGENT, agent);
    FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_AGENT, agent);
    FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
}

void CGmCommander::ShowMode(uint32_t shown) const {
    for (uint32_t mode = 0; mode < CHAR_AI_MODES; ++mode) CtlBtnSetChecked(Child(mode), mode == shown);
}

void CGmCommander::PlaceDoll(RectF& band) const {
    const FrameLength side = FrameExactly(band.Height());
    FrameMarginsPlace(Child(DOLL), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, band,
                      {side, side});
    FrameMarginsShrink(2, FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM, band);
}

void CGmCommander::HangEffects(float width, float iconSize) {
    constexpr float LINES = 3;
    const bool isNewSize = std::exchange(m_effectSize, iconSize) != iconSize;
    float y = 0;
    for (const auto& [bar, gap, size] :
         {std::tuple(UPKEEP, 9.0f, std::min(iconSize, EFFECT_SIZE_MAX)), {EFFECTS, 3.0f, iconSize}}) {
        if (isNewSize) FrameSendMsg(Child(bar), GM_EFFECT_MSG_SET_ICON_SIZE, size);
        const Coord2f taken = FrameMeasure(Child(bar), {width, LINES * size});
        y -= gap + taken.y;
        FrameSetPosSize(Child(bar), {0, y}, taken);
    }
}

AgentId GmCommanderGetSelection() {
    const AgentId target = AvGetTarget();
    if (!AvIsChar(target)) return 0;
    const uint32_t allegiance = AvCharGetAllegiance(target);
    return allegiance == CHAR_ALLEGIANCE_NEUTRAL || allegiance == CHAR_ALLEGIANCE_FOE ? target : 0;
}

CodedString GmCommanderGetTargetText(CodedView name, AgentId target) {
    const auto word = [&](TTextId<0, 2> text, AgentId foe) {
        return CodedString(TextEncodeId(
            text, name, AvIsChar(foe) ? CharCliAgentGetName(foe) : TextEncodeId(TEXT_OUT_OF_SIGHT)));
    };
    if (target) return word(TEXT_COMMANDER_TARGET_LOCKED, target);
    if (const AgentId selection = GmCommanderGetSelection()) return word(TEXT_COMMANDER_TARGET, selection);
    return CodedString(TextEncodeId(TEXT_COMMANDER_TARGET_NONE, name));
}

FrameRecipe GmCommanderTargetTip(std::function<CodedString()> getText) {
    return UiTipFactoryProc([getText] { return std::make_unique<CTargetTip>(getText); });
}
