#include "Vq/Ui/Root/UiGameWorld.h"

#include "Base/Rtl/Log.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Map/Map.h"
#include "Engine/Sound/Snd.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Net/Cli/NetTerritory.h"
#include "Vq/Param/Param.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiChSummary.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Loading/LdFrame.h"
#include "Vq/Ui/Root/Assets.h"

namespace {

constexpr uint32_t GAME_TYPE_GUILD_HALL = 2;

// GAME_TYPES if the mission can't be requested.
uint32_t GetGameType(uint32_t mission) {
    if (mission == MISSION_NOWHERE || mission >= MISSIONS) return GAME_TYPES;
    return MsnGetGameType(mission, MsnHasOnlyGameMap(mission));
}

UiDestination GetLastPlace(const CharacterSummary& summary) {
    if (summary.guildKey != NetGuid{}) return {.key = summary.guildKey};
    if (summary.mission >= MISSIONS) return {};
    const UiDistrict preferred = UiGetPreferredDistrict(summary.mission);
    if (NetTerritorySameRegion(NetGameClientGetTerritory(), preferred.territory))
        return UiGameGetDestination(preferred);
    return {.mission = summary.mission};
}

// The player can return to his own guild's hall, but not to another's.
NetGuid GetHallKey() {
    const uint32_t own = GuildCliGetPlayerGuildId();
    const bool isOwn = MissionCliGetMissionType() == MISSION_TYPE_GUILD_HALL &&
                       GuildCliGetHallMission() != MISSIONS && own && GuildCliGetHostGuildId() == own &&
                       !GuildCliGet(own).keepsToHall;
    return isOwn ? GuildCliGetPlayerGuildKey() : NetGuid{};
}

std::optional<CharacterSummary> DescribeCharacter() {
    constexpr uint32_t helmInOutposts = CHAR_VISIBLE_HELM & CHAR_VISIBLE_IN_OUTPOST;
    const std::optional<CpsSummary> look = CpsGetSummary();
    if (!look) return {};
    const AgentId agent = CharCliAgentGetControlled();
    const uint32_t secondary = CharCliAgentGetSecondaryProfession(agent);
    const uint32_t badges = CharCliPlayerGetBadges(MissionCliGetPlayerId());
    CharacterSummary summary = {.appearance = look->appearance,
                                .chapter = CharCliGetSummaryValue(),
                                .level = CharCliGetLevel(agent),
                                .secondaryProfession = secondary < CHAR_PROFESSIONS ? secondary : 0,
                                .isPvp = CharCliIsPvpCharacter(),
                                .statsFlag = (CharCliGetVisibilityFlags() & helmInOutposts) != 0,
                                .playModes = {(badges & 1) != 0, (badges & 2) != 0}};
    if (CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, look->appearance) >= CHAR_PROFESSIONS ||
        summary.chapter >= CHAPTERS) {
        LogPrintf(LOG_ERROR, "Character summary profession invalid");
        return {};
    }
    for (const auto& [compositeId, dye, material] : look->pieces) {
        if (!CpsIsItemComposite(compositeId) || summary.items.size() == SUMMARY_ITEMS_MAX) {
            LogPrintf(LOG_ERROR, "Character summary item invalid");
            return {};
        }
        summary.items.Add({static_cast<uint16_t>(compositeId), dye, static_cast<uint8_t>(material)});
    }
    return summary;
}

}  // namespace

UiDestination UiGameGetDestination(const UiDistrict& district) {
    return {{},
            district.mission,
            ENetTerritory{district.territory},
            static_cast<int32_t>(district.language),
            district.number};
}

UiDestination UiGameGetDestination(const UiPlay& play, const std::optional<CharacterSummary>& summary) {
    if (play.mission != MISSIONS) return {.mission = play.mission};
    if (play.key != NetGuid{}) return {.key = play.key};
    if (ParamGetFlag(PARAM_FLAG_RESETMAP)) return {};
    static_assert(PARAM_NO_MAP == MISSIONS);
    if (const uint32_t mission = ParamGetValue(PARAM_VALUE_MAP); mission != MISSIONS)
        return {.mission = mission};
    return summary ? GetLastPlace(*summary) : UiDestination{};
}

bool UiGameTravelWithParty(const UiDestination& to, bool asksParty) {
    if (!MissionCliIsConnected() || MissionCliIsObserver() || MissionCliIsMapLoaded()) return false;
    if (to.key != NetGuid{})
        PartyCliTravelByKey(to.key, asksParty);
    else if (to.mission < MISSIONS)
        PartyCliTravelToMission(to.mission, to.territory, to.district, to.language, asksParty);
    else
        PartyCliTravelDefault(asksParty);
    return true;
}

void UiGameRequest(const UiDestination& to) {
    if (to.key != NetGuid{}) return MissionCliRequestGame(GAME_TYPE_GUILD_HALL, to.key);
    const uint32_t gameType = GetGameType(to.mission);
    if (gameType == GAME_TYPES) return MissionCliRequestGameEx(GAME_TYPE_ANYWHERE, MISSION_NOWHERE);
    MissionCliRequestGameEx(gameType, to.mission, to.territory, to.district, to.language);
}

void UiGameCreateMap(const UiMapOffer& offer) {
    constexpr uint32_t fadeMs = 500;
    SndStopAll(fadeMs);
    AvShutdown();
    MapCreate(offer.file);
    MapSetId(offer.mission);
    SndSetMapId(static_cast<int32_t>(offer.mission));
    SndSetMusicContext(offer.map == MISSION_MAP_OUTPOST, 0);
    AgentSetWorldRect(MapGetRect());
    AvInit();
}

void UiGameLoadView(const UiMapOffer& offer) {
    constexpr float cameraBehind = 400, cameraAbove = 250, eyeHeight = 60;
    const Coord2f at = offer.start.Xy();
    const Coord2f eye =
        at - Coord2f{std::cos(offer.facingRadians), std::sin(offer.facingRadians)} * cameraBehind;
    const float ground = MapGetTerrainAltitude(at);
    LdRenderMap({{eye.x, eye.y, ground - cameraAbove}, {at.x, at.y, ground - eyeHeight}});
}

void UiGameDestroyMap() {
    CpsSetControlledPlayer({});
    AvShutdown();
    if (MapIsCreated()) MapDestroy();
    GrFontPurgePages();
}

void UiGameStoreDistrict() {
    const EMissionType type = MissionCliGetMissionType();
    if (!MissionCliIsInOutpost() || type == MISSION_TYPE_GUILD_HALL || type == MISSION_TYPE_INTERNATIONAL)
        return;
    const uint32_t language = MissionCliGetDistrictLanguage();
    const ENetTerritory territory = NetGameClientGetDistrictTerritory();
    if (language >= TEXT_LANGUAGES || !NetIsDistrictTerritory(territory))
        return LogPrintf(LOG_ERROR, "There is no district of territory %d and language %u", territory,
                         language);
    PrefSetValue(PREF_VALUE_DISTRICT_LANGUAGE, language);
    PrefSetValue(PREF_VALUE_DISTRICT_TERRITORY, static_cast<uint32_t>(territory));
    if (territory == TERRITORY_INTERNATIONAL) return;
    PrefSetValue(PREF_VALUE_HOME_DISTRICT_LANGUAGE, language);
    PrefSetValue(PREF_VALUE_HOME_DISTRICT_TERRITORY, static_cast<uint32_t>(territory));
}

void UiGameStoreSummary(CharacterSummary& summary, uint32_t mission, uint32_t mapValue) {
    const bool isHere = mission == MISSIONS;
    if (isHere && MissionCliGetMissionId() == MISSIONS) return;
    std::optional<CharacterSummary> now = DescribeCharacter();
    if (!now) return;
    now->mission = isHere ? MissionCliGetMissionId() : mission;
    now->mapValue = isHere ? MissionCliGetMapValue() : mapValue;
    if (isHere) now->guildKey = GetHallKey();
    // A character can't start in the middle of a fight.
    const bool allowsLocation =
        !isHere || (MissionCliGetMissionType() != MISSION_TYPE_COMPETITIVE && !MissionCliIsInGameMap());
    if (UiChSummaryUpdate(summary, *now, allowsLocation))
        NetGameClientCharacterSetSummary(MissionCliGetCharacterId(),
                                         MissionCliEncodeCharacterSummary(summary));
}
