#include "Vq/Mission/Cli/MsContext.h"

namespace {

constexpr uint32_t LAST_CHAPTER = 5;

const MissionClientData& GetRow() { return ConstMissionGetClientData(MsGetGame().mission); }

}  // namespace

void MissionCliRegister() {
    PropRegister<MissionCliContext>(PROP_SLOT_MISSION);
    MsBoardsListen();
    MsDisplayListen();
    MsEntryListen();
    MsLinkListen();
    MsManifestsListen();
    MsNoticesListen();
    MsTeamsListen();
    MsTournamentsListen();
}

NetGuid MissionCliGetCharacterId() { return MsGetContext().characterId; }
void MissionCliSetCharacterId(const NetGuid& id) { MsGetContext().characterId = id; }
std::u16string_view MissionCliGetCharacterName() { return MsGetGame().characterName; }
void MissionCliSetCharacterName(std::u16string_view name) { MsGetGame().characterName = name; }
std::u16string_view MissionCliGetAccountEmail() { return MsGetContext().accountEmail; }
void MissionCliSetAccountEmail(std::u16string_view address) { MsGetContext().accountEmail = address; }

uint32_t MissionCliGetPlayerId() { return MsGetContext().player; }
bool MissionCliIsPrivileged() { return MsGetGame().playerFlags & MissionMsgPlayerFlags::PRIVILEGED; }
bool MissionCliIsGameMaster() { return MsGetGame().playerFlags & MissionMsgPlayerFlags::GAME_MASTER; }
bool MissionCliIsObserver() { return MsGetGame().isObserver; }

bool MissionCliIsConnected() { return MsGetGame().isConnected; }
bool MissionCliIsMapLoaded() { return MsGetGame().isCreation; }
uint32_t MissionCliGetMissionId() { return MsGetGame().mission; }
uint32_t MissionCliGetPlayerMissionId() { return MsGetContext().ownMission; }
EMissionMap MissionCliGetMap() { return MsGetGame().map; }
int32_t MissionCliGetDistrict() { return MsGetGame().district; }
uint32_t MissionCliGetDistrictLanguage() { return MsGetGame().districtLanguage; }
uint32_t MissionCliGetMapValue() { return MsGetGame().mapValue; }
uint64_t MissionCliGetServerTime() { return TimeGetFileTime() + MsGetGame().serverTimeOffset; }

uint32_t MissionCliGetMissionFlags() { return GetRow().flags; }
EMissionType MissionCliGetMissionType() { return GetRow().type; }
uint32_t MissionCliGetMissionWorld() { return GetRow().world; }
bool MissionCliIsChapter5Mission() { return GetRow().chapter == LAST_CHAPTER; }

bool MissionCliIsTerritory5Or6() {
    const ENetTerritory territory = NetGameClientGetTerritory();
    return territory == TERRITORY_CHINESE_SIMPLIFIED || territory == TERRITORY_CHINESE_SECOND_NETWORK;
}

bool MissionCliDistrictAllowsAnyScript() {
    const MissionClientData& row = GetRow();
    const bool isMatch = row.flags & MISSION_FLAG_MATCH || row.type == MISSION_TYPE_LADDER;
    return row.type == MISSION_TYPE_GUILD_HALL ||
           NetGameClientGetDistrictTerritory() == TERRITORY_INTERNATIONAL ||
           (MissionCliIsInGameMap() && isMatch);
}
