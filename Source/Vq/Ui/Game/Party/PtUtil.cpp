#include "Vq/Ui/Game/Party/PtUtil.h"

#include "Engine/Frame/Frame.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatFilter.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Party/Assets.h"

// The place

static const MissionClientData& GetMission() { return ConstMissionGetClientData(MissionCliGetMissionId()); }

bool PtCanFormParty() { return !(MissionCliGetMissionFlags() & MISSION_FLAG_NO_PARTY_FORMING); }

bool PtIsPartyMissionType() {
    constexpr EMissionType partyTypes[] = {
        MISSION_TYPE_COMPETITIVE, MISSION_TYPE_ARENA,      MISSION_TYPE_GUILD_HALL, MISSION_TYPE_STORY,
        MISSION_TYPE_LADDER,      MISSION_TYPE_TRAINING,   MISSION_TYPE_TOURNAMENT, MISSION_TYPE_TRIAL,
        MISSION_TYPE_CHALLENGE,   MISSION_TYPE_TEAM_ARENA, MISSION_TYPE_DUEL_HALL};
    return std::ranges::count(partyTypes, MissionCliGetMissionType()) &&
           !(MissionCliGetMissionFlags() & MISSION_FLAG_NO_PARTY);
}

bool PtIsEnterableOutpost() {
    const EMissionType type = MissionCliGetMissionType();
    return MissionCliIsInOutpost() && (type == MISSION_TYPE_GUILD_HALL || type == MISSION_TYPE_DUEL_HALL);
}

uint32_t PtGetMaxPartySize() { return GetMission().partySizeMax; }
bool PtIsAccountEuropean() { return NetGameClientGetLanguage() == TERRITORY_EUROPE; }

// Members

GmPartyMember PtMemberOfAgent(AgentId agent) {
    if (!agent) return {};
    if (const uint32_t player = AvCharGetPlayerId(agent)) return {GM_PARTY_PLAYER, player};
    return AvCharIsHenchman(agent) ? GmPartyMember{GM_PARTY_HENCHMAN, agent} : GmPartyMember();
}

CodedString PtGetMemberName(const GmPartyMember& member) {
    const CodedView name =
        member.kind == GM_PARTY_PLAYER ? CharCliPlayerGetName(member.id) : CharCliAgentGetName(member.id);
    return CodedString(name.IsEmpty() ? TextEncodeId(TEXT_OUT_OF_SIGHT) : name);
}

bool PtIsInParty(uint32_t party, const GmPartyMember& member) {
    switch (member.kind) {
        case GM_PARTY_PLAYER: return PartyCliFindPlayer(party, member.id);
        case GM_PARTY_HERO: return PartyCliFindHero(party, member.id);
        case GM_PARTY_HENCHMAN: return PartyCliFindHenchman(party, member.id);
        case GM_PARTY_MINION: return std::ranges::count(PartyCliGetMinions(party), member.id) > 0;
        default: return false;
    }
}

bool PtMayInvite() {
    if (!PartyCliGetPartyId() || !PartyCliIsLeader() || PartyCliIsMembershipLocked()) return false;
    return MissionCliGetMissionType() == MISSION_TYPE_GUILD_HALL ||
           (PtPartyGetSize(PARTY_OWN) < GetMission().partySizeMax &&
            PartyCliGetPlayers(PARTY_OWN).size() < GetMission().playersMax);
}

bool PtCanAdd(const GmPartyMember& member) {
    return member && !PtIsInParty(PARTY_OWN, member) &&
           !(member.kind == GM_PARTY_PLAYER && PartyCliIsPlayerInvited(member.id));
}

void PtInvite(const GmPartyMember& member) {
    if (!PartyCliGetPartyId()) return;
    if (member.kind == GM_PARTY_PLAYER) PartyCliInvitePlayer(member.id);
    if (member.kind == GM_PARTY_HENCHMAN) PartyCliInviteAgent(member.id);
}

static bool IsOwnHero(const GmPartyMember& member) {
    const PartyHero* hero = PartyCliFindHero(PARTY_OWN, member.id);
    return hero && hero->owner == MissionCliGetPlayerId();
}

bool PtSelectionCanRemove(const GmPartyMember& selection) {
    switch (selection.kind) {
        case GM_PARTY_NOBODY: return false;
        case GM_PARTY_HERO: return IsOwnHero(selection);
        case GM_PARTY_PLAYER: return selection.id != MissionCliGetPlayerId() && PartyCliIsLeader();
        default: return PartyCliIsLeader();
    }
}

void PtSelectionRemove(const GmPartyMember& selection) {
    if (!PartyCliGetPartyId()) return;
    switch (selection.kind) {
        case GM_PARTY_HENCHMAN: return PartyCliKickHenchman(selection.id);
        case GM_PARTY_PLAYER: return PartyCliKickPlayer(selection.id);
        case GM_PARTY_INVITE_SENT: return PartyCliInviteCancel(selection.id);
        case GM_PARTY_HERO:
            if (IsOwnHero(selection)) CharCliHeroKick(PartyCliFindHero(PARTY_OWN, selection.id)->hero);
            return;
        default: return;
    }
}

bool PtIsMemberListMsg(FrameMsgId message) { return std::ranges::count(PT_MEMBER_LIST_MSGS, message) > 0; }
void PtRegisterMemberListMsgs(FrameId frame) {
    for (const FrameMsgId id : PT_MEMBER_LIST_MSGS) FrameRegisterMsg(frame, id);
}

float PtGetWindowHeightMax() {
    constexpr float above = 196, below = 76, ownFrame = 46;
    return GmViewGetSize().y - above - below - ownFrame;
}

// Parties

CodedString PtTeamGetDisplayName(uint32_t party) {
    const CodedView name = MissionCliGetTeamName(party);
    const uint32_t rating = MissionCliGetTeamRating(party);
    return CodedString(rating ? TextEncodeId(TEXT_PT_TEAM_RATING, rating, name) : name);
}

CodedView PtPartyGetLeaderName(uint32_t party) {
    const std::span<const PartyPlayer> players = PartyCliGetPlayers(party);
    const CodedView name = players.empty() ? CodedView() : CharCliPlayerGetName(players[0].id);
    return name.IsEmpty() ? TextEncodeId(TEXT_OUT_OF_SIGHT) : name;
}

uint32_t PtPartyGetSize(uint32_t party) {
    return PtPartyGetSizeNoHenchmen(party) + static_cast<uint32_t>(PartyCliGetHenchmen(party).size());
}
uint32_t PtPartyGetSizeNoHenchmen(uint32_t party) {
    return static_cast<uint32_t>(PartyCliGetPlayers(party).size() + PartyCliGetHeroes(party).size()) +
           PartyCliGetExtraMemberCount(party);
}

// The party search

static constexpr EPartySearchCategory CATEGORIES[] = {
    PARTY_SEARCH_MISSION, PARTY_SEARCH_QUEST, PARTY_SEARCH_HUNTING, PARTY_SEARCH_GUILD, PARTY_SEARCH_TRADE};

EPartySearchCategory PtSearchCategoryFromIndex(uint32_t index) {
    return index < std::size(CATEGORIES) ? CATEGORIES[index] : PARTY_SEARCH_CATEGORIES;
}
std::optional<uint32_t> PtSearchCategoryToIndex(EPartySearchCategory category) {
    const auto found = std::ranges::find(CATEGORIES, category);
    if (found == std::end(CATEGORIES)) return {};
    return static_cast<uint32_t>(found - CATEGORIES);
}

TextId PtSearchCategoryGetText(EPartySearchCategory category) {
    switch (category) {
        case PARTY_SEARCH_HUNTING: return TEXT_PT_SEARCH_HUNTING;
        case PARTY_SEARCH_MISSION: return TEXT_PT_SEARCH_MISSION;
        case PARTY_SEARCH_QUEST: return TEXT_PT_SEARCH_QUEST;
        case PARTY_SEARCH_TRADE: return TEXT_PT_SEARCH_TRADE;
        case PARTY_SEARCH_GUILD: return TEXT_PT_SEARCH_GUILD;
        default: return TEXT_ID_NONE;
    }
}

std::u16string PtSearchGetDescription(const PartySearchEntry& advert) {
    std::u16string description(advert.description.View());
    ChatFilterApply(description, PrefGetChatFilterLevel());
    return description;
}
