#include "Vq/Char/Cli/CharContext.h"

#include "Base/Rtl/Prop.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Protocol/AgentDefs.h"

namespace {

std::unique_ptr<IAgentObject> MakeCharacter(AgentId agent, uint32_t classId) {
    const CharContext* chars = CharContextFind();
    return std::make_unique<CCharacter>(agent, classId, chars ? chars->events.GetVitals(agent).status : 0);
}

void SendPrefs(std::span<const std::byte> data) {
    MsgConnSend(CharContextGet().GetConn(), CharMsgPrefStore{data});
}

}  // namespace

void CharCliRegister() {
    PropRegister<CharContext>(PROP_SLOT_CHAR);
    // What the parts of one context listen to, each will get.
    static const auto s_defs = PropContext(true).Get<CharContext>(PROP_SLOT_CHAR).channel.GetDefs();
    MsgChannelGet().Delegate(s_defs, []() -> const CMsgChannelBase& { return CharContextGet().channel; });
}

void CharCliReset() { CharContextGet().Reset(); }
void CharCliSetConnection(IMsgConn* conn) { CharContextGet().testConn = conn; }

CharContext& CharContextGet() { return PropContextGet()->Get<CharContext>(PROP_SLOT_CHAR); }

CharContext* CharContextFind() { return PropContextGet()->Has(PROP_SLOT_CHAR) ? &CharContextGet() : nullptr; }

void CharContext::ForEachPart(auto visit) {
    [&](auto&... parts) { (visit(parts), ...); }(stores, roster, events, scene, observer, talk, merchants,
                                                 account);
}

CharContext::CharContext() {
    ForEachPart([this](auto& part) { part.Listen(channel); });
    AgentRegisterDef(VQ_AGENTDEF_CHAR, MakeCharacter);
}

CharContext::~CharContext() { SetControlled(nullptr); }

void CharContext::Reset() {
    SetControlled(nullptr);
    localPlayer = 0;
    ForEachPart([](auto& part) { part.Reset(); });
}

// The controlled character

CCharacter* CharContext::GetControlledAlive() const {
    CCharacter* character = GetControlled();
    return character && !character->walker.IsDead() ? character : nullptr;
}

void CharContext::SetControlled(CCharacter* character) {
    CCharacter* previous = GetControlled();
    if (character == previous) return;
    if (previous) previous->walker.SetController(nullptr);
    if (character) character->walker.SetController(this);
    m_controlled = character ? character->GetAgent() : 0;
    // The server accepts preferences only for a character in its world.
    PrefSetServerSender(PREF_LOCATION_CHAR, character ? SendPrefs : nullptr);
}

void CharContext::FaceWithControlled(AgentId other) const {
    if (CCharacter* character = GetControlled()) character->walker.Face(other);
}

void CharContext::Restart() {
    stores.quests.ClearObjectives();
    if (CCharacter* character = GetControlled()) character->walker.ForgetReport();
    FrameBroadcastMsg(UI_MSG_AGENT_INIT_REPORTING);
}

// The game around

IMsgConn* CharContext::GetConn() { return testConn ? testConn : NetGameClientGetGameConn(); }

AgentId CharContext::GetControlledAgent() const {
    const uint32_t player = MissionCliGetPlayerId();
    return player ? roster.GetPlayer(player).agent : 0;
}

bool CharContext::IsInGameMap() const { return MissionCliIsInGameMap(); }
bool CharContext::IsInOutpost() const { return MissionCliIsInOutpost(); }

void CharContext::AfterViews(std::function<void()> step) { AvQueueDeferredCall(std::move(step)); }
void CharContext::PreloadSkill(uint32_t skill) { AvCharPreloadSkill(skill); }

void CharContext::FloatExperience(uint32_t gain) {
    if (m_controlled) AvCharShowExperience(m_controlled, gain);
}

void CharContext::FloatFactionPoints(uint32_t faction, uint32_t gain) {
    if (m_controlled) AvCharShowFactionPoints(m_controlled, faction, gain);
}

void CharContext::PostNotice(CodedView text) { CommCliPostCodedText(COMM_TYPE_NOTICE, text); }
