// The texts over agents. Each is a child of the view; its code is the first one of its kind plus the agent.
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Game/Panels/GmAgentTextMsg.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

constexpr int32_t TEXT_LAYER = -8;
constexpr uint32_t CODES_OF_KIND = 0x100'0000;

// No frame for an agent whose id is too large, since ids come from the server.
FrameId Find(const GmView& view, uint32_t first, AgentId agent) {
    return agent < CODES_OF_KIND ? view.children.Get(first + agent) : FrameId();
}

void Remove(const GmView& view, uint32_t first, AgentId agent) {
    if (agent < CODES_OF_KIND) view.children.Destroy(first + agent);
}

void Add(GmView& view, uint32_t first, AgentId agent, const GmChild& child,
         const GmChildDesc& desc = {0, TEXT_LAYER}) {
    if (agent < CODES_OF_KIND) view.children.Create(first + agent, child, desc);
}

int32_t GetNameLayer(const UiAgentName& name) { return TEXT_LAYER + static_cast<int32_t>(name.rank); }

void AddMonolog(GmView& view, const GmSpeech& speech) {
    if (view.isInCinematic || !speech.agent) return;
    Remove(view, CONTROL_MONOLOG_FIRST, speech.agent);
    Add(view, CONTROL_MONOLOG_FIRST, speech.agent, view.panels.speechBubble(speech),
        {0, TEXT_LAYER, u"StandsOut"});
}

// Shows no bubbles in a match, where the other side could read them.
void AddChatBubble(GmView& view, AgentId agent, CodedView text, bool isPlayer) {
    constexpr uint32_t ms = 3000;
    if (!(view.isGameMap && GmViewIsMatch())) AddMonolog(view, {agent, CodedString(text), ms, isPlayer});
}

// Parties have tags only where they can form.
bool ShowsPartyTags(const GmView& view) {
    const EMissionType type = MissionCliGetMissionType();
    return !view.isGameMap && MissionCliGetMissionWorld() != WORLD_OF_BEGINNERS &&
           type != MISSION_TYPE_TOWN && type != MISSION_TYPE_INTERNATIONAL &&
           !(MissionCliGetMissionFlags() & (MISSION_FLAG_NO_PARTY_FORMING | GM_MISSION_FLAG_NO_PARTY_LABELS));
}

void SetPartyTag(GmView& view, uint32_t player) {
    constexpr uint32_t aloneColor = 0xFFFFFFFF, partyColor = 0xFF00FFFF;
    if (!player || !ShowsPartyTags(view)) return;
    const AgentId agent = CharCliPlayerGetAgent(player);
    Remove(view, CONTROL_PARTY_LABEL_FIRST, agent);
    if (!AvValidate(agent) || CharCliPlayerGetLeader(player) != player || player == MissionCliGetPlayerId())
        return;
    const uint32_t size = CharCliPlayerGetPartySize(player);
    Add(view, CONTROL_PARTY_LABEL_FIRST, agent,
        view.panels.partyLabel({player, size, size == 1 ? aloneColor : partyColor}),
        {FRAME_STYLE_PARENT_LAYOUT, TEXT_LAYER});
}

void AddName(GmView& view, const UiAgentName& name) {
    Remove(view, CONTROL_NAME_FIRST, name.agent);
    Add(view, CONTROL_NAME_FIRST, name.agent, view.panels.namePlate(name),
        {FRAME_STYLE_PARENT_LAYOUT, GetNameLayer(name), u"StandsOut"});
}

void ListenToNames(GmView& view) {
    view.On(UI_MSG_AGENT_NAME_ADD, [&](const UiAgentName& name) { AddName(view, name); });
    view.On(UI_MSG_AGENT_NAME_REMOVE, [&](AgentId agent) { Remove(view, CONTROL_NAME_FIRST, agent); });
    view.On(UI_MSG_AGENT_NAME_UPDATE, [&](const UiAgentName& name) {
        const FrameId plate = Find(view, CONTROL_NAME_FIRST, name.agent);
        if (!plate) return AddName(view, name);
        FrameSendMsg(plate, UI_MSG_AGENT_NAME_REFRESH, name);
        FrameSetLayer(plate, GetNameLayer(name));
    });
    view.On(UI_MSG_CHAR_STATUS_CHANGED, [&](const UiCharStatusChange& change) {
        constexpr uint32_t shownOnPlate = 1u << 31;
        if (change.changed & shownOnPlate)
            GmSend(Find(view, CONTROL_NAME_FIRST, change.agent), UI_MSG_CHAR_STATUS_CHANGED, change);
    });
    view.On(UI_MSG_CHAR_BADGES, [&](const UiPlayerBadges& badges) {
        GmSend(Find(view, CONTROL_NAME_FIRST, CharCliPlayerGetAgent(badges.player)), UI_MSG_CHAR_BADGES,
               badges);
    });
    view.On(UI_MSG_AGENT_VIEW_CREATED, [&](AgentId agent) { SetPartyTag(view, AvCharGetPlayerId(agent)); });
    view.On(UI_MSG_PLAYER_PARTY_CHANGED, [&](uint32_t player) { SetPartyTag(view, player); });
}

void ListenToSpeech(GmView& view) {
    view.On(UI_MSG_AGENT_MONOLOG, [&](const TUiOfAgent<CodedView>& line) {
        AddMonolog(view, {line.agent, CodedString(line.value)});
    });
    view.On(UI_MSG_AGENT_MONOLOG_REMOVE, [&](AgentId agent) { Remove(view, CONTROL_MONOLOG_FIRST, agent); });
    view.On(UI_MSG_CHAT_NAMED_TEXT, [&](const UiChatNamedText& line) {
        if (!line.isShownAlready && (line.commType == COMM_TYPE_ALLIES || line.commType == COMM_TYPE_PARTY))
            AddChatBubble(view, line.agent, line.text, false);
    });
    view.On(UI_MSG_CHAT_PLAYER_TEXT, [&](const UiChatPlayerText& line) {
        if (line.commType == COMM_TYPE_LOCAL || line.commType == COMM_TYPE_ALLIES ||
            line.commType == COMM_TYPE_PARTY)
            AddChatBubble(view, CharCliPlayerGetAgent(line.player), line.text, true);
    });
}

}  // namespace

void GmViewAddPartyTags(GmView& view) {
    TArray<AgentId> agents;
    AvFindAgents(AV_FILTER_PLAYER, agents);
    for (const AgentId agent : agents) SetPartyTag(view, AvCharGetPlayerId(agent));
}

void GmViewListenToAgents(GmView& view) {
    ListenToNames(view);
    ListenToSpeech(view);
    view.On(UI_MSG_AGENT_FLOAT_ADD, [&](const UiAgentText& text) {
        Add(view, CONTROL_FLOAT_FIRST, text.agent, view.panels.floatingText(text));
    });
    view.On(UI_MSG_AGENT_MODEL_TEXT_ADD, [&](const UiAgentText& text) {
        Add(view, CONTROL_FLOAT_FIRST, text.agent, view.panels.modelText(text));
    });
    view.On(UI_MSG_AGENT_NUMBER_ADD, [&](const UiAgentNumber& number) {
        Add(view, CONTROL_FLOAT_FIRST, number.agent, view.panels.floatingNumber(number));
    });
    for (const auto* message :
         {&UI_MSG_AGENT_FLOAT_REMOVE, &UI_MSG_AGENT_NUMBER_REMOVE, &UI_MSG_AGENT_MODEL_TEXT_REMOVE})
        view.On(*message, [&](AgentId agent) { Remove(view, CONTROL_FLOAT_FIRST, agent); });
}
