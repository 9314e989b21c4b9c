#include "Vq/Ui/Game/Actions/GmCoreAction.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlDropMenu.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"

namespace {

bool IsLivingChar(AgentId agent) { return AvIsChar(agent) && !AvCharIsDead(agent); }

bool IsArmed() {
    const ItemId held =
        ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), ITEM_EQUIP_PRIMARY_HAND).item;
    return held && ItemCliGetData(held).flags & ITEM_FLAG_WEAPON && !CharCliControlledGetBundle();
}

bool IsForHire(AgentId agent) {
    return MissionCliIsInOutpost() &&
           CharCliCharacterGetClassDataByAgent(agent).flags & CHAR_CLASS_FLAG_HENCHMAN;
}

void GoTo(AgentId target, bool isCalled) {
    IsLivingChar(target) ? CharCliFollow(target) : GmWalkToPoint(AgentGetPoint(target));
    if (isCalled) CharCliSendCallout(CHAR_CALLOUT_FOLLOWING, target);
}

TextId GetText(uint32_t action, AgentId target) {
    constexpr TextId texts[WORLD_ACTIONS] = {TEXT_ACTION_ATTACK,  TEXT_ACTION_GO_TO, TEXT_ACTION_TALK,
                                             TEXT_ACTION_PICK_UP, TEXT_ACTION_TRADE, TEXT_ACTION_USE};
    if (action == CORE_ACTION_CALL_OUT) return TEXT_ACTION_CALL_OUT;
    const uint32_t worldAction = action - CORE_ACTION_WORLD_FIRST;
    return worldAction == WORLD_ACTION_GO_TO && IsLivingChar(target) ? TEXT_ACTION_FOLLOW
                                                                     : texts[worldAction];
}

class CToggle final : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlToggleProc(); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        constexpr uint32_t colors[] = {0xFF404040, 0xFF808080, 0x80FFFFFF, 0x808080FF, 0x8080FF80};
        const uint32_t index = draw.element - UI_CTL_TOGGLE_ELEMENT_GROUND_ON;
        if (index < std::size(colors)) model = FrameAddColor(m_frame, draw.rect, colors[index], draw.layer);
        Stop();
    }
};
constinit const TFrameProc<> ToggleProc = FrameProcOf<CToggle>("GmCoreActionToggle");

class CCoreAction final : public CFrameClass {
    enum { MENU };

public:
    void OnFrameCreate() { Create(MENU, UiCtlDropMenuProc(ToggleProc())); }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(MENU), FRAME_MARGINS_FILL); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetTarget(agent); });
        msg.On(CORE_ACTION_MSG_SET_NAME, [&] { SetTarget(0); });
        msg.On(CORE_ACTION_MSG_SET_FRIEND, [&] { SetTarget(0); });
        msg.On(CORE_ACTION_MSG_SET_GUILD_MEMBER, [&] { SetTarget(0); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] { Fill(); });
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t action) {
            if (action == CORE_ACTION_CALL_OUT) return GmCoreActionCallOut(m_target);
            GmCoreActionPerformWorld(EWorldAction{action - CORE_ACTION_WORLD_FIRST}, m_target, false);
        });
    }

private:
    void SetTarget(AgentId agent) {
        if (std::exchange(m_target, agent) != agent) UiCtlDropMenuRefill(Child(MENU));
    }

    void Fill() const {
        const TArray<uint32_t> actions = GmCoreActionGetAvailable(m_target);
        for (const uint32_t action : actions)
            UiCtlDropMenuAdd(Child(MENU),
                             {.value = action, .text = CodedString(TextEncodeId(GetText(action, m_target)))});
        if (actions.IsEmpty())
            UiCtlDropMenuAddDisabled(
                Child(MENU), {.value = CORE_ACTIONS, .text = CodedString(TextEncodeId(TEXT_ACTION_NONE))});
    }

    AgentId m_target = 0;
};

}  // namespace

constinit const TFrameProc<> GmCoreActionProc = FrameProcOf<CCoreAction>("GmCoreAction");

EWorldAction GmCoreActionGetDefault(AgentId target) {
    ASSERT(AvValidate(target));
    if (AvGetType(target) == AV_TYPE_GADGET) return WORLD_ACTION_USE;
    if (AvGetType(target) == AV_TYPE_ITEM) return WORLD_ACTION_PICK_UP;
    if (!AvIsChar(target)) return WORLD_ACTIONS;
    if (AvCharIsDead(target)) return WORLD_ACTION_GO_TO;
    switch (AvCharGetAllegiance(target)) {
        case CHAR_ALLEGIANCE_NEUTRAL:
        case CHAR_ALLEGIANCE_FOE: return IsArmed() ? WORLD_ACTION_ATTACK : WORLD_ACTION_GO_TO;
        case CHAR_ALLEGIANCE_TOWNSFOLK: return WORLD_ACTION_TALK;
        case CHAR_ALLEGIANCE_PARTY:
        case CHAR_ALLEGIANCE_ALLY:
        case CHAR_ALLEGIANCE_MINION: return IsForHire(target) ? WORLD_ACTION_TALK : WORLD_ACTION_GO_TO;
        default: return WORLD_ACTIONS;
    }
}

void GmCoreActionPerformWorld(EWorldAction action, AgentId target, bool noCall) {
    ASSERT(action < WORLD_ACTIONS);
    if (!AvValidate(target)) return;
    const bool isCalled = !noCall && GmChatIsCallKeyDown();
    switch (action) {
        case WORLD_ACTION_ATTACK:
            CharCliAttack(target, isCalled);
            if (target == AvGetAutoTarget()) AvSetTarget(target);
            return;
        case WORLD_ACTION_GO_TO: return GoTo(target, isCalled);
        case WORLD_ACTION_TALK: return CharCliTalk(target, isCalled);
        case WORLD_ACTION_PICK_UP: return CharCliPickUp(target, isCalled);
        case WORLD_ACTION_TRADE: return FrameBroadcastMsg(UI_MSG_PLAYER_ACTION, target);
        default: return CharCliUseGadget(target, isCalled);
    }
}

void GmCoreActionCallOut(AgentId target) {
    CharCliSendCallout(AvCharIsDead(target) ? CHAR_CALLOUT_DEAD : CHAR_CALLOUT_TARGET, target);
}

TArray<uint32_t> GmCoreActionGetAvailable(AgentId target) {
    if (!AvValidate(target) || MissionCliIsObserver()) return {};
    const AgentId own = CharCliAgentGetControlled();
    if (target == own || AvCharIsDead(own)) return {CORE_ACTION_CALL_OUT};

    // Going to the target is always possible, besides the default action.
    TArray<uint32_t> actions;
    const EWorldAction usual = GmCoreActionGetDefault(target);
    if (usual != WORLD_ACTIONS && usual != WORLD_ACTION_GO_TO) actions.Add(CORE_ACTION_WORLD_FIRST + usual);
    actions.Add(CORE_ACTION_WORLD_FIRST + WORLD_ACTION_GO_TO);
    if (AvCharIsPlayer(target) && AvCharGetAllegiance(target) != CHAR_ALLEGIANCE_FOE)
        actions.Add(CORE_ACTION_WORLD_FIRST + WORLD_ACTION_TRADE);
    actions.Add(CORE_ACTION_CALL_OUT);
    return actions;
}
