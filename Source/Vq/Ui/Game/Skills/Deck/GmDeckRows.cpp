#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Deck/Assets.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckPanels.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CSkillRows final : public CFrameClass {
    static constexpr uint32_t SLOTS = CHAR_SKILL_HOTKEYS, FIRST_TEXT = SLOTS;  // the images' codes are slots

public:
    void OnFrameCreate() {
        constexpr uint32_t TEXT_COLOR = 0xFFB0B0B0;
        for (uint32_t slot = 0; slot < SLOTS; ++slot) {
            Create(slot, GmCtlSkImageProc());
            CtlTextMlSetColor(Create(FIRST_TEXT + slot, CtlTextMlProc(), FRAME_STYLE_MEASURED), TEXT_COLOR);
            Refresh(slot);
        }
        FrameRegisterMsg(m_frame, UI_MSG_SKILLBAR_CHANGED, UI_MSG_PREF_CHANGED, UI_MSG_ATTRIB_CHANGED,
                         UI_MSG_TITLE_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.IsOfEngine()) return;
        bool isOtherBar = msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { m_agent = agent; });
        msg.On(UI_MSG_SKILLBAR_CHANGED, [&](AgentId agent) { isOtherBar = agent == m_agent; });
        for (uint32_t slot = 0; slot < SLOTS; ++slot)
            if (isOtherBar || GmSkChangesDescription(msg, GetSkill(slot), m_agent)) Refresh(slot);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_TEXTML_NOTIFY_LINK,
                  [](const CtlTextMlClick&) { PrefSetFlag(PREF_FLAG_DECK_SKILL_LIST, true); });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, WalkRows(available.x, [](FrameId, Coord2f, Coord2f) {})};
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        WalkRows(layout.size.x, [&](FrameId child, Coord2f offset, Coord2f size) {
            FrameSetPosSize(child, {offset.x, layout.size.y - offset.y - size.y}, size);
        });
    }

private:
    uint32_t GetSkill(uint32_t slot) const { return CharCliSkillbarGetSlot(m_agent, slot).skill.skill; }

    // Calls `put` for each child, with its place from the top left. Returns the height of all rows.
    float WalkRows(float width, const std::function<void(FrameId, Coord2f offset, Coord2f size)>& put) const {
        const float line = FrameGetFontHeight(m_frame), side = std::round(3 * line + 4);
        const float left = side + std::round(line / 4), textWidth = std::max(width - left, 1.f);
        float top = 0;
        for (uint32_t slot = 0; slot < SLOTS; ++slot) {
            const float height = FrameMeasure(Child(FIRST_TEXT + slot), {textWidth, 0}).y;
            put(Child(slot), {0, top}, {side, side});
            put(Child(FIRST_TEXT + slot), {left, top}, {textWidth, height});
            top += std::max(side, height) + line;
        }
        return top - line;
    }

    void Refresh(uint32_t slot) const {
        const uint32_t skill = GetSkill(slot);
        FrameSendMsg(Child(slot), GM_CTL_SKILL_IMAGE_MSG_SET_AGENT, m_agent);
        FrameSendMsg(Child(slot), GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
        CtlTextMlSetCodedText(Child(FIRST_TEXT + slot),
                              skill ? TextEncodeId(TEXT_DECK_ROW, TextEncodeId(ConstSkillGetData(skill).name),
                                                   GmSkGetDescriptionFor(skill, m_agent))
                                    : TextEncodeId(MissionCliIsChapter5Mission() ? TEXT_DECK_ROW_EMPTY_LENT
                                                                                 : TEXT_DECK_ROW_EMPTY));
    }

    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<> GmDeckBuilderSkillRowsProc = FrameProcOf<CSkillRows>("GmDeckBuilderSkillRows");
