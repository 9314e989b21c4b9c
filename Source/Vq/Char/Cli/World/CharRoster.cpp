#include "Vq/Char/Cli/World/CharRoster.h"

#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/Assets.h"
#include "Vq/Char/Cli/World/Character.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

template <class Record>
const Record& OrEmpty(const Record* record) {
    static const Record EMPTY;
    return record ? *record : EMPTY;
}

bool RemoveId(TArray<uint32_t>& ids, uint32_t id) {
    const auto found = std::ranges::find(ids, id);
    if (found == ids.end()) return false;
    ids.RemoveAt(static_cast<size_t>(found - ids.begin()));
    return true;
}

}  // namespace

void CCharRoster::Listen(CMsgChannel& channel) {
    using Self = CCharRoster;
    channel.Register(
        MsgHandlers<&Self::OnTeamToken, &Self::OnClassSet, &Self::OnClassComposites, &Self::OnPlayerName,
                    &Self::OnPlayerSet, &Self::OnPlayerRemove, &Self::OnPlayerBadges, &Self::OnPlayerTitle,
                    &Self::OnPartySize, &Self::OnLeader, &Self::OnOwnName, &Self::OnModelValue, &Self::OnName,
                    &Self::OnAllyAdd, &Self::OnHenchmanOffer, &Self::OnLeave>(),
        *this);
    channel.On([](const CharMsgPlayerTarget& call) { PartyCliPlayerSetTarget(call.player, call.target); });
}

const CharPlayer& CCharRoster::GetPlayer(uint32_t player) const {
    return OrEmpty(m_known.players.Find(player));
}

const CharClass& CCharRoster::GetClass(uint32_t classId) const {
    return OrEmpty(CharClassIsMonster(classId) ? m_known.classes.Find(CharClassGetIndex(classId)) : nullptr);
}

const CharTraits& CCharRoster::GetTraits(AgentId agent) const { return OrEmpty(m_known.traits.Find(agent)); }

const CharClassData* CCharRoster::FindClassData(uint32_t classId) const {
    const auto getData = [](const auto* record) { return record ? &record->data : nullptr; };
    const uint32_t index = CharClassGetIndex(classId);
    if (CharClassIsPlayer(classId)) return getData(m_known.players.Find(index));
    return CharClassIsMonster(classId) ? getData(m_known.classes.Find(index)) : nullptr;
}

ECharAllegiance CCharRoster::GetAllegiance(AgentId agent) const {
    const CCharacter* character = CharFind(agent);
    if (!character) return CHAR_ALLEGIANCE_NONE;
    if (const uint32_t token = AgentGetTeamToken(agent); token != m_known.teamToken) {
        if (token == CHAR_TEAM_ANIMAL) return CHAR_ALLEGIANCE_NEUTRAL;
        return ConstCharIsNonPlayerTag(token) ? CHAR_ALLEGIANCE_TOWNSFOLK : CHAR_ALLEGIANCE_FOE;
    }
    const uint32_t flags = GetClass(character->GetClassId()).data.flags;
    if (CharClassIsPlayer(character->GetClassId()) ||
        flags & (CHAR_CLASS_FLAG_HENCHMAN | CHAR_CLASS_FLAG_HERO))
        return CHAR_ALLEGIANCE_PARTY;
    if (flags & CHAR_CLASS_FLAG_TOWNSFOLK) return CHAR_ALLEGIANCE_TOWNSFOLK;
    return flags & CHAR_CLASS_FLAG_MINION ? CHAR_ALLEGIANCE_MINION : CHAR_ALLEGIANCE_ALLY;
}

uint32_t CCharRoster::GetAllyClassId(AgentId agent) const {
    const Ally* ally = m_known.allies.Find(agent);
    return ally ? ally->classId : 0;
}

// Classes

void CCharRoster::OnClassSet(const CharMsgClassSet& message) {
    CharClass* record = m_known.classes.FindOrAdd(message.index);
    if (!record) return CharRefuse("There are too many classes of characters");
    record->data = {.modelFile = message.modelFile,
                    .skinFile = message.skinFile,
                    .modelValue = message.modelValue,
                    .appearance = message.appearance,
                    .flags = message.flags,
                    .primary = message.profession,
                    .level = message.level};
    record->name = GameMsgGetCoded(message.name);
    record->composites = {};
}

void CCharRoster::OnClassComposites(const CharMsgClassComposites& message) {
    if (CharClass* record = m_known.classes.FindOrAdd(message.index)) record->composites = message.composites;
}

// Players

bool CCharRoster::PutPlayer(uint32_t id, AgentId agent, const CharClassData& data, std::u16string_view name) {
    CharPlayer* player = m_known.players.FindOrAdd(id);
    if (!player) return CharRefuse("There are too many players"), false;
    player->agent = agent;
    player->data = data;
    player->name = name;
    player->codedName = TextEncodeId(TEXT_CHAR_PLAYER_NAME, name);
    return true;
}

void CCharRoster::OnPlayerSet(const CharMsgPlayerSet& message) {
    const auto primary =
        static_cast<ECharProfession>(CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, message.appearance));
    const CharClassData data = {.appearance = message.appearance,
                                .flags = message.flags | CHAR_CLASS_FLAG_CORPSE,
                                .primary = primary,
                                .secondary = message.secondary};
    if (PutPlayer(message.player, message.agent, data, message.name) && message.agent)
        AvCharSetProfessions(message.agent, data.primary, data.secondary);
}

void CCharRoster::OnPlayerRemove(const CharMsgPlayerRemove& message) {
    if (const AgentId agent = GetPlayer(message.player).agent) Leave(agent);
    CharPlayer* player = m_known.players.Find(message.player);
    if (!player) return;
    LeaveLeader(*player);
    // Keeps the name, since chat lines may still mention the player.
    CharPlayer gone;
    gone.id = player->id;
    gone.name = std::move(player->name);
    gone.codedName = std::move(player->codedName);
    *player = std::move(gone);
}

void CCharRoster::OnPlayerBadges(const CharMsgPlayerBadges& message) {
    CharPlayer* player = m_known.players.FindOrAdd(message.player);
    if (!player) return;
    player->badgeBits = (player->badgeBits & ~message.clearBits) | message.setBits;
    FrameBroadcastMsg(UI_MSG_CHAR_BADGES, {player->id, message.clearBits, player->badgeBits});
}

void CCharRoster::OnPlayerTitle(const CharMsgPlayerTitle& message) {
    CharPlayer* player = m_known.players.FindOrAdd(message.player);
    if (!player) return;
    player->titleTier = message.tier;
    FrameBroadcastMsg(UI_MSG_CHAR_DISPLAYED_TITLE, {player->id, message.tier});
}

void CCharRoster::OnPartySize(const CharMsgPlayerPartySize& message) {
    CharPlayer* leader = m_known.players.FindOrAdd(message.leader);
    if (!leader) return;
    leader->partySize = message.size;
    for (const uint32_t follower : TArray<uint32_t>(leader->followers))
        FrameBroadcastMsg(UI_MSG_PLAYER_PARTY_CHANGED, follower);
}

void CCharRoster::OnLeader(const CharMsgPlayerLeader& message) {
    CharPlayer* player = m_known.players.FindOrAdd(message.player);
    if (!player || player->leader == message.leader) return;
    CharPlayer* leader = message.leader ? m_known.players.Find(message.leader) : nullptr;
    if (message.leader && !leader) return CharRefuse("The leader %u is no known player", message.leader);
    LeaveLeader(*player);
    player->leader = message.leader;
    if (leader) leader->followers.Add(player->id);
    FrameBroadcastMsg(UI_MSG_PLAYER_PARTY_CHANGED, player->id);
}

void CCharRoster::LeaveLeader(CharPlayer& player) {
    if (CharPlayer* leader = m_known.players.Find(player.leader)) RemoveId(leader->followers, player.id);
}

// Single agents

void CCharRoster::OnModelValue(const CharMsgModelValue& message) {
    if (CharTraits* traits = EditTraits(message.agent)) traits->modelValue = message.modelValue;
}

void CCharRoster::OnName(const CharMsgName& message) {
    const CodedView name = GameMsgGetCoded(message.name);
    CharTraits* traits = EditTraits(message.agent);
    if (!traits || name == traits->name) return;
    traits->name = name;
    if (IsAlly(message.agent)) FrameBroadcastMsg(UI_MSG_CHAR_NAME, {message.agent, name});
}

void CCharRoster::OnAllyAdd(const CharMsgAllyAdd& message) {
    const Ally ally = {message.agent, message.teamToken, message.classId};
    if (m_known.allies.Add(ally)) TellParties(ally, PartyCliMinionAdd);
}

void CCharRoster::OnHenchmanOffer(const CharMsgHenchmanOffer& message) {
    TArray<AgentId>& henchmen = m_known.henchmen;
    const auto place = std::ranges::lower_bound(henchmen, *message.agent);
    if (place != henchmen.end() && *place == message.agent) return;
    henchmen.Insert(static_cast<size_t>(place - henchmen.begin()), *message.agent);
    FrameBroadcastMsg(UI_MSG_CHAR_HENCHMAN_AVAILABLE, *message.agent);
}

void CCharRoster::Leave(AgentId agent) {
    // Party panels may still ask for the agent's class while they remove it.
    if (const Ally* ally = m_known.allies.Find(agent)) TellParties(Ally(*ally), PartyCliMinionRemove);
    m_known.allies.Remove(agent);
    AvCharDataReset(agent);
    ForgetTraits(agent);
    if (RemoveId(m_known.henchmen, agent)) FrameBroadcastMsg(UI_MSG_CHAR_HENCHMAN_UNAVAILABLE, agent);
}

void CCharRoster::TellParties(const Ally& ally, void (*tell)(uint32_t party, AgentId agent)) const {
    if (!m_host.IsInGameMap()) return;
    for (uint32_t n = 0; const uint32_t party = MissionCliFindTeam(ally.teamToken, n); ++n)
        tell(party, ally.agent);
}
