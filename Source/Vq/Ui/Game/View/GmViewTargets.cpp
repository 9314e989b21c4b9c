// Choosing a target, and acting on it.
#include "Base/Rtl/Find.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Actions/GmCoreAction.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Panels/GmActionMsg.h"
#include "Vq/Ui/Game/Panels/GmAgentTextMsg.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

bool IsSingleClick(uint32_t flags) {
    return flags & UiMsgGameSelect::FLAG_DUE_TO_CLICK && !(flags & UiMsgGameSelect::FLAG_DBL_CLICK);
}

// A single click only targets these agents, so that healing them doesn't send the player running.
bool IsFriendly(AgentId agent) {
    const uint32_t allegiance = AvCharGetAllegiance(agent);
    return AvIsChar(agent) && (allegiance == CHAR_ALLEGIANCE_PARTY || allegiance == CHAR_ALLEGIANCE_NEUTRAL ||
                               allegiance == CHAR_ALLEGIANCE_ALLY || allegiance == CHAR_ALLEGIANCE_MINION);
}

EWorldAction GetSelectAction(const GmView& view, AgentId agent, bool forceMove, uint32_t flags) {
    const AgentId own = CharCliAgentGetControlled();
    if (!AvValidate(agent) || view.isObserver || view.suppressesActions || !own || AvCharIsDead(own) ||
        agent == own)
        return WORLD_ACTIONS;
    if (IsSingleClick(flags) && (!PrefGetFlag(PREF_FLAG_MOUSE_ACTION) || IsFriendly(agent)))
        return WORLD_ACTIONS;
    const EWorldAction action = GmCoreActionGetDefault(agent);
    return forceMove && action != WORLD_ACTION_TRADE && action != WORLD_ACTIONS ? WORLD_ACTION_GO_TO : action;
}

// In the beginners' regions, tells a player who keeps clicking that one click is enough.
void CountAttack(GmView& view) {
    constexpr uint32_t hintMs = 15'000, element = 18;
    const uint32_t region = ConstMissionGetClientData(MissionCliGetMissionId()).region;
    if (GmViewIsMatch() || (region != 7 && region != 11) || ++view.hastyAttacks < 5) return;
    view.hastyAttacks = 0;
    FrameBroadcastMsg(UI_MSG_HINT,
                      {HINT_ID_BIT_CLIENT, {TextEncodeId(TEXT_HINT_ONE_CLICK)}, {}, hintMs, element});
}

void Select(GmView& view, AgentId agent, uint32_t player, uint32_t flags) {
    ASSERT(!(flags & UiMsgGameSelect::FLAG_DBL_CLICK) || flags & UiMsgGameSelect::FLAG_DUE_TO_CLICK);
    // Another agent may have moved under the pointer since the first click. That isn't a double click.
    if (flags & UiMsgGameSelect::FLAG_DUE_TO_CLICK && std::exchange(view.clickedAgent, agent) != agent)
        flags &= ~UiMsgGameSelect::FLAG_DBL_CLICK;
    if (AvValidate(agent)) AvSetTarget(agent);
    if (!view.suppressesActions) {
        if (GmApiIsPartyPlayer(player))
            CharCliObservePlayer(player);
        else if (GmApiIsPartyAgent(agent))
            CharCliObserveAgent(agent);
    }
    if (flags & UiMsgGameSelect::FLAG_DUE_TO_CLICK) GmCamNoteClickSelect();
    if (!(flags & UiMsgGameSelect::FLAG_NO_INTERACT)) GmViewSelectAgent(view, agent, false, flags);
}

// Shows the gamepad's button that would act on the agent.
void ShowKeyGlyph(GmView& view, AgentId agent, uint32_t code, uint32_t command) {
    view.children.Destroy(code);
    if (!FrameIsGamepadActive()) return;
    const EWorldAction action = GetSelectAction(view, agent, false, 0);
    if (action == WORLD_ACTIONS || (code == CONTROL_TARGET_GLYPH && GmProximityIsInteractionKind(action)))
        return;
    if (const auto glyph = UiInputGetCommandGlyph(command))
        view.children.Create(code, view.panels.agentGlyph({agent, glyph->list, glyph->image, {}, {16, 16}}),
                             {.layer = 6});
}

void OnTargetChanged(GmView& view, const UiTargetChange& change) {
    if (change.hasChanged) {
        view.hasMouseMoved = false;
        AvSetSelected(change.target);
    }
    if (change.hasManualChanged) GmCamSetSubject(0);
    if (view.examinesTargets && change.target) FrameBroadcastMsg(UI_MSG_EXAMINE_TARGET);
    ShowKeyGlyph(view, change.target, CONTROL_TARGET_GLYPH, CONST_KEY_INTERACT);
}

void ApplyNearNames(const GmView& view) {
    uint32_t filter = AV_FILTER_ITEM | AV_FILTER_MARKED_NPC;
    if (PrefGetFlag(PREF_FLAG_TARGET_HIGHLIGHT) && view.isGameMap && GmViewIsMatch())
        filter |= GmViewGetFoes(view) | GmViewGetAllies(view);
    AvSetNameTagFilterB(filter);
}

struct Option {
    EPrefFlag pref;
    void (*apply)(GmView& view, bool isOn);
};
constexpr Option OPTIONS[] = {
    {PREF_FLAG_FLOATER_SKILL_TEXT, [](GmView&, bool isOn) { AvSetTextStyle(isOn); }},
    {PREF_FLAG_MOUSE_INVERT_Y, [](GmView&, bool isOn) { GmCamSetInvertY(isOn); }},
    {PREF_FLAG_WALK_DOUBLE_TAP, [](GmView&, bool isOn) { GmWalkEnableDoubleTap(isOn); }},
    {PREF_FLAG_AUTO_TARGET_COMBAT, [](GmView&, bool isOn) { AvSetAutoTargetFacing(isOn); }},
    {PREF_FLAG_AUTO_TARGET_NON_COMBAT, [](GmView&, bool isOn) { AvSetAutoTargetNearest(isOn); }},
    {PREF_FLAG_GAMEPAD_DYNAMIC_TARGETING,
     [](GmView& view, bool isOn) { AvSetAutoTargetIgnoreManual(isOn && view.isGameMap); }},
    {PREF_FLAG_TARGET_HIGHLIGHT, [](GmView& view, bool) { ApplyNearNames(view); }},
    {PREF_FLAG_NAMES_OF_OTHERS,
     [](GmView& view, bool isOn) {
         view.showsNamesOfOthers = isOn;
         GmViewApplyHighlight(view);
     }},
    {PREF_FLAG_NAMES_OF_TARGETS,
     [](GmView& view, bool isOn) {
         view.showsNamesOfTargets = isOn;
         GmViewApplyHighlight(view);
     }},
};

void SelectMember(const PartyMember& member) {
    FrameBroadcastMsg(member.isPlayer ? UI_MSG_GAME_SELECT_PLAYER : UI_MSG_GAME_SELECT,
                      {UiMsgGameSelect::FLAG_NO_INTERACT, member.id});
}

}  // namespace

uint32_t GmViewGetFoes(const GmView& view) {
    return view.isGameMap ? AV_FILTER_FOE | GM_FILTER_NO_DEAD_FOE
                          : AV_FILTER_FRIEND | AV_FILTER_NO_CONTROLLED;
}

uint32_t GmViewGetAllies(const GmView& view) {
    if (!view.isGameMap) return AV_FILTER_NPC | AV_FILTER_HENCHMAN;
    return AV_FILTER_FRIEND | AV_FILTER_ANIMAL | AV_FILTER_COMPANION | AV_FILTER_NPC | AV_FILTER_NPC_LAST |
           (view.isObserver ? 0u : AV_FILTER_NO_CONTROLLED);
}

void GmViewApplyOptions(GmView& view) {
    AvSetAutoTargetMode(FrameIsGamepadActive() ? AV_AUTO_TARGET_WALKING : AV_AUTO_TARGET_FACING);
    AvSetAutoTargetMask(~0u, 0);
    for (const Option& option : OPTIONS) option.apply(view, PrefGetFlag(option.pref));
}

void GmViewApplyHighlight(const GmView& view) {
    uint32_t filter = 0;
    if (view.showsNamesOfTargets) filter |= GmViewGetFoes(view);
    if (view.showsNamesOfOthers) filter |= AV_FILTER_GADGET | AV_FILTER_ITEM | GmViewGetAllies(view);
    AvSetNameTagFilterA(filter);
}

void GmViewSelectAgent(GmView& view, AgentId agent, bool forceMove, uint32_t selectFlags) {
    const EWorldAction action = GetSelectAction(view, agent, forceMove, selectFlags);
    const bool isSingleClick = IsSingleClick(selectFlags);
    if (action == WORLD_ACTIONS) {
        if (agent && !isSingleClick && GmChatIsCallKeyDown()) GmCoreActionCallOut(agent);
        return;
    }
    if (selectFlags & UiMsgGameSelect::FLAG_DUE_TO_CLICK) GmCamNoteSelect();
    if (action == WORLD_ACTION_ATTACK) {
        CountAttack(view);
        // The player has just steered towards another foe, who is meant.
        const AgentId aimedAt = AvIsAutoTargetAimed() ? AvGetAutoTarget() : 0;
        if (AvValidate(aimedAt) && GmCoreActionGetDefault(aimedAt) == WORLD_ACTION_ATTACK) agent = aimedAt;
    }
    GmCoreActionPerformWorld(action, agent, isSingleClick);
}

void GmViewSelectPartySlot(uint32_t position) {
    if (const PartyMember* member = PartyCliGetMember(PARTY_OWN, position)) SelectMember(*member);
}

void GmViewCycleParty(bool isForward) {
    // Dead players and observers go on from the agent whom they watch, and may choose members out of sight.
    const AgentId own = CharCliAgentGetControlled();
    const bool isWatching = !own || AvCharIsDead(own);
    const AgentId from = isWatching ? AvGetControlledAgent() : AvGetTarget();
    const uint32_t player = AvCharGetPlayerId(from);
    const PartyMember* current =
        player ? PartyCliFindMemberByPlayer(PARTY_OWN, player) : PartyCliFindMemberByAgent(PARTY_OWN, from);

    uint32_t count = 0;
    while (PartyCliGetMember(PARTY_OWN, count)) ++count;
    uint32_t position = current ? current->position : isForward ? count - 1 : 0;
    for (uint32_t step = 0; step < count; ++step) {
        position = (position + (isForward ? 1 : count - 1)) % count;
        const PartyMember& member = *PartyCliGetMember(PARTY_OWN, position);
        if (isWatching || AvValidate(member.isPlayer ? CharCliPlayerGetAgent(member.id) : member.id))
            return SelectMember(member);
    }
}

void GmViewListenToTargets(GmView& view) {
    view.On(UI_MSG_GAME_SELECT, [&](const UiMsgGameSelect& select) {
        Select(view, select.id, AvCharGetPlayerId(select.id), select.flags);
    });
    view.On(UI_MSG_GAME_SELECT_PLAYER, [&](const UiMsgGameSelect& select) {
        Select(view, CharCliPlayerGetAgent(select.id), select.id, select.flags);
    });
    view.On(UI_MSG_TARGET_CHANGED, [&](const UiTargetChange& change) { OnTargetChanged(view, change); });
    view.On(UI_MSG_AGENT_HOVER, [&](AgentId agent) {
        view.isHoverFromPanel = agent;
        if (agent) AvSetSelected(agent);
    });
    view.On(UI_MSG_HERO_SKILL_QUERY, [&](bool& reply) { reply = view.suppressesActions; });
    view.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
        if (const Option* option = FindBy(OPTIONS, &Option::pref, flag.pref)) option->apply(view, flag.value);
    });

    view.On(UI_MSG_PROXIMITY_SELECT, [&](const UiProximity& entry) {
        ShowKeyGlyph(view, entry.agent, CONTROL_PROXIMITY_GLYPH, UI_KEY_NEARBY_ACT);
    });
    view.On(CONTROL_PROXIMITY, PROXIMITY_NOTIFY_ACT,
            [](const UiProximity& entry) { GmCoreActionPerformWorld(entry.action, entry.agent, true); });
    view.On(CONTROL_ACTION_CLUSTER, ACTION_CLUSTER_NOTIFY_ACT,
            [&] { GmViewSelectAgent(view, AvGetTarget(), false); });
    view.On(CONTROL_ACTION_CLUSTER, ACTION_CLUSTER_NOTIFY_COMMAND, [&](uint32_t command) {
        GmViewCommandKey(view, {command, 0, 0});
    });
}
