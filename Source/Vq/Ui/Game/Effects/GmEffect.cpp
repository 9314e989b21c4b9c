#include "Vq/Ui/Game/Effects/GmEffect.h"

#include "Base/Rtl/Log.h"
#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Game/Effects/GmEffectIcon.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

// The groups of icons, in their order; an icon's user data is its group. Within a group icons are in the
// order of their arrival.
enum EGroup : uint32_t { GROUP_MISSION, GROUP_MORALE, GROUP_COUNTER, GROUP_UPKEEP, GROUP_FIRST_SKILL };

uint32_t GetGroup(uint32_t skill) {
    constexpr uint8_t order[] = {SKILL_TYPE_CONDITION,
                                 SKILL_TYPE_BURDEN,
                                 SKILL_TYPE_GLOBAL,
                                 SKILL_TYPE_CRAFT,
                                 SKILL_TYPE_PLAIN,
                                 SKILL_TYPE_GUARD,
                                 19,
                                 12,
                                 SKILL_TYPE_BOON};
    const ESkillType type = ConstSkillGetData(skill).type;
    if (type > SKILL_TYPE_NONE && type <= SKILL_TYPE_DISGUISE)
        return GROUP_FIRST_SKILL + static_cast<uint32_t>(std::ranges::find(order, type) - order);
    LogPrintf(LOG_ERROR,
              "GmEffect::ActivateEffect() ERROR: Skill type %u could not be assigned to a sort group. "
              "(Skill: %u) \n PLEASE REPORT THIS ERROR IN THE FORUMS!",
              type, skill);
    return GROUP_FIRST_SKILL + std::size(order) + 1;
}

class CEffectBar final : public CFrameClass {
    enum : uint32_t { MISSION = 1, COUNTER, MORALE, FIRST_SKILL, UPKEEP = FIRST_SKILL + SKILLS };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        if (HasStyle(GM_EFFECT_STYLE_UPKEEP))
            FrameRegisterMsg(m_frame, UI_MSG_BUFF_SOURCE_ADD);
        else
            FrameRegisterMsg(m_frame, UI_MSG_COUNTER_CHANGED, UI_MSG_MORALE_CHANGED, UI_MSG_BUFF_TARGET_ADD,
                             UI_MSG_BUFF_TARGET_EXTEND);
    }

    void OnFrameRect(const FrameMsgRectChanged&) override { FrameInvalidateLayout(m_frame); }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = available;
        if (HasStyle(GM_EFFECT_STYLE_FILL)) return;
        const Grid grid = GetGrid(available);
        const auto count = static_cast<float>(CtlGetChildren(m_frame).Count());
        const Coord2f size =
            Coord2f{std::min(count, grid.perLine), std::ceil(count / grid.perLine)} * grid.edge;
        desired = grid.isTall ? Coord2f{size.y, size.x} : size;
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Grid grid = GetGrid(layout.size);
        const GmCorner corner = GmCornerOf(m_frame);
        for (float index = 0; const FrameId icon : CtlGetChildren(m_frame)) {
            const Coord2f place =
                Coord2f{std::fmod(index, grid.perLine), std::floor(index / grid.perLine)} * grid.edge;
            const auto [x, y] = grid.isTall ? Coord2f{place.y, place.x} : place;
            FrameSetPosSize(icon,
                            {corner.isRight ? layout.size.x - grid.edge - x : x,
                             corner.isLow ? y : layout.size.y - grid.edge - y},
                            {grid.edge, grid.edge});
            ++index;
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); });
        msg.On(GM_EFFECT_MSG_SET_ICON_SIZE, [&](float size) {
            m_iconSize = size;
            FrameInvalidateSize(m_frame);
            FrameInvalidateLayout(m_frame);
        });
        msg.On(UI_MSG_COUNTER_CHANGED, [&] { AddStates(); });
        msg.On(UI_MSG_MORALE_CHANGED, [&] { AddStates(); });
        msg.On(UI_MSG_BUFF_TARGET_ADD, [&](const TUiOfAgent<const CharBuffTarget*>& buff) {
            if (buff.agent == m_agent) AddEffect(*buff.value);
        });
        msg.On(UI_MSG_BUFF_TARGET_EXTEND, [&](const TUiOfAgent<const CharBuffTarget*>& buff) {
            if (buff.agent == m_agent) Renew(Child(FIRST_SKILL + buff.value->skill));
        });
        msg.On(UI_MSG_BUFF_SOURCE_ADD, [&](const TUiOfAgent<const CharBuffSource*>& buff) {
            if (buff.agent == m_agent) AddUpkeep(*buff.value);
        });
    }

private:
    // Lines run along the longer side. If only one fits, it isn't limited in length.
    struct Grid {
        float edge, perLine;
        bool isTall;
    };
    Grid GetGrid(Coord2f size) const {
        const float length = std::max(size.x, size.y), depth = std::min(size.x, size.y);
        const float edge = std::max(1.0f, std::min(depth, m_iconSize));
        return {edge, depth < 2 * edge ? FRAME_LENGTH_UNBOUNDED : std::floor(length / edge), size.x < size.y};
    }

    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) == agent) return;
        FrameDestroyChildren(m_frame);
        if (HasStyle(GM_EFFECT_STYLE_UPKEEP)) {
            for (const CharBuffSource& buff : CharCliGetUpkeeps(agent)) AddUpkeep(buff);
            return;
        }
        AddStates();
        for (const CharBuffTarget& buff : CharCliGetEffects(agent)) AddEffect(buff);
    }

    void AddStates() {
        if (!m_agent) return;
        if (!Child(COUNTER) && CharCliGetCounter(m_agent))
            Add(COUNTER, GROUP_COUNTER, GmEffectCounterIconProc(m_agent));
        // The server doesn't tell the morale of most agents.
        const uint32_t morale = CharCliMoraleGet(m_agent);
        if (!Child(MORALE) && morale && morale != EFFECT_MORALE_NEUTRAL)
            Add(MORALE, GROUP_MORALE, GmEffectMoraleIconProc(m_agent));
    }

    void AddEffect(const CharBuffTarget& buff) {
        if (!buff.skill || buff.skill >= SKILLS) return;
        if (buff.skill == SKILL_MISSION_STATUS) {
            if (!Child(MISSION)) Add(MISSION, GROUP_MISSION, GmEffectMissionIconProc(m_agent));
            return;
        }
        const uint32_t code = FIRST_SKILL + buff.skill;
        if (Child(code))
            Renew(Child(code));
        else
            Add(code, GetGroup(buff.skill), GmEffectSkillIconProc({m_agent, buff.skill}));
        FrameSendMsg(Child(code), EFFECT_ICON_MSG_ADD, buff);
        if (ConstSkillGetData(buff.skill).type != SKILL_TYPE_CONDITION) GmHelpAddSkill(buff.skill);
    }

    void AddUpkeep(const CharBuffSource& buff) {
        if (buff.skill < SKILLS) Add(UPKEEP, GROUP_UPKEEP, GmEffectUpkeepIconProc({m_agent, buff}));
    }

    void Add(uint32_t code, uint32_t group, const FrameRecipe& recipe) {
        const FrameId icon = Create(code, recipe, FRAME_STYLE_MEASURED);
        FrameSetUserData(icon, group);
        Place(icon, GetNextGroup(group));
    }

    // Moves an icon to the end of its group, unless it is there already.
    void Renew(FrameId icon) {
        if (!icon) return;
        const FrameId next = GetNextGroup(FrameGetUserData<uint32_t>(icon));
        if (next != CtlGetNextSibling(icon)) Place(icon, next);
    }

    FrameId GetNextGroup(uint32_t group) const {
        for (const FrameId icon : CtlGetChildren(m_frame))
            if (FrameGetUserData<uint32_t>(icon) > group) return icon;
        return {};
    }

    // The newest icon pops in over the others.
    void Place(FrameId icon, FrameId next) {
        FrameSetOrder(icon, FRAME_ORDER_BEFORE, next);
        FrameSetLayer(icon, m_nextLayer++);
        FrameInvalidateLayout(m_frame);
        FrameSendMsg(icon, EFFECT_ICON_MSG_POP_IN);
    }

    AgentId m_agent = 0;
    float m_iconSize = GM_EFFECT_ICON_SIZE;
    int32_t m_nextLayer = 0;
};

}  // namespace

constinit const TFrameProc<> GmEffectProc = FrameProcOf<CEffectBar>("GmEffect");
