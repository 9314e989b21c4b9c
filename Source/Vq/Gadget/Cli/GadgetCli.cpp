#include "Vq/Gadget/Cli/GadgetCli.h"

#include "Base/Rtl/Prop.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Engine/Model/Anim/ModelPlayFlags.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharTextPieces.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/MsnTeam.h"
#include "Vq/Protocol/AgentDefs.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

constexpr uint16_t GADGET_MSG_FIRST = 0x107, GADGET_MSG_LAST = 0x115;

GadgetTabardPainter s_tabardPainter;

struct GadgetContext {
    GadgetContext();

    TSortedArray<GadgetEntry, &GadgetEntry::index, GADGET_KINDS_MAX> entries;
    CCharTextPieces dialogText;
};

GadgetContext& GetContext() { return PropContextGet()->Get<GadgetContext>(PROP_SLOT_GADGET); }

struct GadgetAgent final : IAgentObject {
    GadgetAgent(uint32_t kind, bool isSeen) : index(kind), hasView(isSeen) {}

    void OnAgentNotify(const AgentNotify& notify) override {
        if (hasView && notify.code == NOTIFY_CREATE) AvCreateGadget(notify.targetAgent, index);
        if (hasView && notify.code == NOTIFY_DESTROY) AvDestroyGadget(notify.targetAgent);
    }

    const uint32_t index;
    const bool hasView;
    uint32_t state = 0;
    CodedString name;  // replaces the name of its kind
};

GadgetContext::GadgetContext() {
    AgentRegisterDef(VQ_AGENTDEF_GADGET, [](AgentId agent, uint32_t index) {
        const GadgetEntry* entry = GetContext().entries.Find(index);
        if (!entry) CharRefuse("Agent %u is the unknown gadget %u", agent, index);
        return std::make_unique<GadgetAgent>(index, entry && !(entry->flags & GADGET_FLAG_NO_VIEW));
    });
    AgentRegisterDef(VQ_AGENTDEF_GADGET_INERT, [](AgentId, uint32_t) { return nullptr; });
}

GadgetAgent* FindGadget(AgentId agent) {
    const AgentDefObject found = AgentGetDef(agent);
    return found.def == VQ_AGENTDEF_GADGET ? static_cast<GadgetAgent*>(found.object) : nullptr;
}

bool HasView(AgentId agent) {
    const GadgetAgent* gadget = FindGadget(agent);
    return gadget && gadget->hasView;
}

bool IsTeam(uint32_t teamToken) { return MissionCliIsInGameMap() && MissionCliValidateTeam(teamToken); }

// Kinds. FindOrAdd can't fail: the table has room for every index that a message can contain.

void OnSet(const GadgetMsgSet& message) {
    GadgetEntry& entry = *GetContext().entries.FindOrAdd(message.index);
    entry.modelFile = message.modelFile;
    entry.flags = message.flags;
    entry.scalePercent = message.scalePercent;
    if (!message.name->IsEmpty()) entry.name = GameMsgGetCoded(message.name);
}

void OnSetUnseen(const GadgetMsgSetUnseen& message) {
    GetContext().entries.FindOrAdd(message.index)->flags = GADGET_FLAG_NO_VIEW;
}

// Agents

void OnState(const GadgetMsgState& message) {
    const auto [agent, state] = message;
    GadgetAgent* gadget = FindGadget(agent);
    if (!gadget) return;
    const uint32_t changed = std::exchange(gadget->state, state) ^ state;
    if (!gadget->hasView) return;
    if (state & GADGET_STATE_OPEN)
        AvGadgetActivate(agent, state);
    else
        AvGadgetReset(agent, state);
    if (changed & GADGET_STATE_UNTARGETABLE)
        AvGadgetSetUntargetable(agent, state & GADGET_STATE_UNTARGETABLE);
}

void OnLaunch(const GadgetMsgLaunch& message) {
    if (HasView(message.agent)) AvGadgetLaunch(message.agent);
    if (GadgetAgent* gadget = FindGadget(message.agent)) gadget->state &= ~GADGET_STATE_OPEN;
}

void OnColor(const GadgetMsgColor& message) {
    if (message.colorId && HasView(message.agent)) AvGadgetSetColor(message.agent, message.colorId);
}

void OnName(const GadgetMsgName& message) {
    GadgetAgent* gadget = FindGadget(message.agent);
    if (gadget && !message.name->IsEmpty()) gadget->name = GameMsgGetCoded(message.name);
}

void OnTeam(const GadgetMsgTeam& message) {
    if (IsTeam(message.teamToken) && HasView(message.agent))
        AvGadgetSetTeam(message.agent, message.teamToken);
}

// Dialogs

void OnDialogText(const GadgetMsgDialogText& message) { GetContext().dialogText.Append(message.piece); }

void OnDialogOpen(const GadgetMsgDialogOpen& message) {
    if (const std::optional<CodedString> text = GetContext().dialogText.Take())
        FrameBroadcastMsg(UI_MSG_NPC_INTERACT_OPEN, {UI_SPEAKER_GADGET, message.agent, *text});
}

void OnDialogOption(const GadgetMsgDialogOption& message) {
    FrameBroadcastMsg(UI_MSG_NPC_OPTION,
                      {message.type, GameMsgGetCoded(message.text), message.reply, message.extra});
}

void OnEvent(const GadgetMsgEvent& message) {
    FrameBroadcastMsg(UI_MSG_GADGET_EVENT, {message.value, GameMsgGetCoded(message.text)});
}

// Props

void OnPropPlay(const GadgetMsgPropPlay& message) {
    uint32_t flags = 0;
    if (message.flags & message.AT_ITS_END) flags |= MODEL_PLAY_FROM_END | MODEL_PLAY_CUT;
    if (message.flags & message.ONCE) flags |= MODEL_PLAY_ONCE;
    if (MapIsCreated()) MapPropPlaySequence(message.prop, message.sequence, flags);
}

void OnPropColor(const GadgetMsgPropColor& message) {
    if (!MapIsCreated()) return;
    if (message.colorId) return MapPropSetColor(message.prop, ConstColorGetAgentColorRecord(message.colorId));
    for (const uint32_t blitSlot : {1, 2}) MapPropRestoreTexture(message.prop, blitSlot);
}

void OnPropTeam(const GadgetMsgPropTeam& message) {
    if (MapIsCreated())
        MapPropSetCallback(message.prop, message.teamToken,
                           message.teamToken ? GadgetCliTeamColorCallback : nullptr);
}

void OnPropShut(const GadgetMsgPropShut& message) {
    constexpr uint32_t SIGHT_OPEN = 1, SIGHT_SHUT = 2;
    if (!MapIsCreated()) return;
    for (uint32_t left = message.mask; left; left &= left - 1) {
        const auto surface = static_cast<uint32_t>(std::countr_zero(left));
        const bool isShut = message.shutBits >> surface & 1;
        MapPropSetPathEnabled(message.prop, surface, !isShut);
        MapSightSetEnabled(message.prop, isShut ? SIGHT_SHUT : SIGHT_OPEN);
    }
}

constexpr auto HANDLERS =
    MsgHandlers<OnSet, OnSetUnseen, OnState, OnLaunch, OnColor, OnName, OnTeam, OnDialogText, OnDialogOpen,
                OnDialogOption, OnEvent, OnPropPlay, OnPropColor, OnPropTeam, OnPropShut>();
static_assert(MsgHandlesAll<GADGET_MSG_FIRST, GADGET_MSG_LAST>(HANDLERS));

}  // namespace

void GadgetCliRegister() {
    PropRegister<GadgetContext>(PROP_SLOT_GADGET);
    MsgChannelRegister(HANDLERS);
}

void GadgetCliReset() { GetContext().dialogText.Clear(); }

const GadgetEntry& GadgetCliGetEntry(uint32_t index) {
    static const GadgetEntry UNKNOWN;
    const GadgetEntry* entry = GetContext().entries.Find(index);
    return entry ? *entry : UNKNOWN;
}

CodedView GadgetCliAgentGetName(AgentId agent) {
    const GadgetAgent* gadget = FindGadget(agent);
    if (!gadget) return {};
    return gadget->name.IsEmpty() ? GadgetCliGetEntry(gadget->index).name : gadget->name;
}

void GadgetCliTeamColorCallback(const HGrTexture& texture, uint32_t teamToken, bool useTabard) {
    if (!IsTeam(teamToken)) return;
    const uint32_t party = MissionCliFindTeam(teamToken), colorId = MissionCliGetTeamColor(party);
    const MsnTeamGuild* guild = useTabard ? MissionCliGetTeamGuildInfo(party) : nullptr;
    if (guild && s_tabardPainter)
        s_tabardPainter(texture, guild->tabard, colorId);
    else if (colorId)
        GrTextureAdjust(texture, ConstColorGetAgentColorRecord(colorId));
}

void GadgetCliSetTabardPainter(GadgetTabardPainter painter) { s_tabardPainter = painter; }
