// The character client: what the game server has said about characters, above all the player's own. It
// broadcasts changes to the interface (UiMsgChar.h, UiMsgCharWorld.h, UiMsgCharTalk.h, UiMsgMerchant.h), and
// reports to the agent views. The player's commands are in CharCommands.h.
//
//     const AgentId own = CharCliAgentGetControlled();
//     CtlTextSetCodedText(title, CharCliAgentGetName(own));
//     for (const CharAttrib& attrib : CharCliAttribGetListed(own)) AddRow(attrib);
//
// The state belongs to the current context. A server may forget anything at any time, so functions accept any
// id, and return an empty answer for an unknown one. Records, spans and texts are valid until the next
// message or the end of the frame.
#pragma once

#include "Base/Rtl/BitArray.h"
#include "Vq/Char/CharPool.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

class IMsgConn;

// Gives characters to each context that is made afterwards, and message handlers to the game channel. Call it
// at start-up, where agents are registered.
void CharCliRegister();
// Call it when the player leaves a game. Finished quests and missions, the explored ground, titles' tiers and
// the score history are kept.
void CharCliReset();
// For tests: replaces the game server's connection. The caller keeps ownership, and restores it with null.
void CharCliSetConnection(IMsgConn* conn);

// Players

AgentId CharCliAgentGetControlled();  // of the local player, whether or not it is in the world
AgentId CharCliPlayerGetAgent(uint32_t player);
const CharClassData& CharCliPlayerGetData(uint32_t player);
CodedView CharCliPlayerGetName(uint32_t player);
CodedView CharCliPlayerGetTableName(uint32_t player);  // ignores CharCliGetOwnNameOverride
std::u16string_view CharCliPlayerGetCharName(uint32_t player);
uint32_t CharCliPlayerFindByName(std::u16string_view name);  // 0 for none
uint32_t CharCliPlayerGetBadges(uint32_t player);
uint32_t CharCliPlayerGetTitle(uint32_t player);  // the displayed tier; 0 for none
uint32_t CharCliPlayerGetLeader(uint32_t player);
uint32_t CharCliPlayerGetPartySize(uint32_t player);
CodedView CharCliGetOwnNameOverride();
bool CharCliIsPvpCharacter();

// Characters

const CharClassData& CharCliClassGetData(uint32_t classId);
// The class of the character's present look, and its real class.
const CharClassData& CharCliCharacterGetClassData(AgentId agent);
const CharClassData& CharCliCharacterGetClassDataByAgent(AgentId agent);
// For members of a party's list, even while they are out of sight.
const CharClassData& CharCliMinionGetClassData(AgentId agent);
bool CharCliAgentHasDisplay(AgentId agent);
std::span<const AgentId> CharCliGetHenchmenForHire();

CodedView CharCliAgentGetName(AgentId agent);  // never empty
ECharAllegiance CharCliAgentGetDisplayKind(AgentId agent);
uint32_t CharCliGetLevel(AgentId agent);
uint32_t CharCliCharacterGetModelId(AgentId agent);           // see CharModelValue
TArray<FileId> CharCliCharacterGetComposites(AgentId agent);  // the class's composites that aren't hidden
const CharLook& CharCliAgentGetLook(AgentId agent);
uint32_t CharCliAgentGetItem(AgentId agent, EItemEquipSlot slot);
uint32_t CharCliAgentGetBundle(AgentId agent);  // the item; 0 for none
uint32_t CharCliControlledGetBundle();
AgentId CharCliGetMarkedAgent();

// The server's latest values, which are ahead of what the views show. Times are those of AgentGetTime.
struct CharVitals {
    CCharPool energy, energyLimit, health;
    uint32_t status = 0;  // ECharStatus
};
const CharVitals& CharCliAgentGetVitals(AgentId agent);

// Professions, attributes and buffs

ECharProfession CharCliAgentGetPrimaryProfession(AgentId agent);  // CHAR_PROFESSION_ANY while unknown
ECharProfession CharCliAgentGetSecondaryProfession(AgentId agent);
uint32_t CharCliAgentGetSecondaryChoices(AgentId agent);  // a bit for each profession

CharAttrib CharCliAttribGet(AgentId agent, ECharAttrib attribute);
TArray<CharAttrib> CharCliAttribGetListed(AgentId agent);
uint32_t CharCliAttribGetPointsAvail(AgentId agent);
uint32_t CharCliAttribGetPointsTotal(AgentId agent);

std::span<const CharBuffTarget> CharCliGetEffects(AgentId agent);
std::span<const CharBuffSource> CharCliGetUpkeeps(AgentId agent);
uint32_t CharCliMoraleGet(AgentId agent);
uint32_t CharCliGetCounter(AgentId agent);

// Skills

CharSkillSlot CharCliSkillbarGetSlot(AgentId agent, uint32_t hotKey);
bool CharCliSkillbarIsSlotActive(AgentId agent, uint32_t hotKey);
bool CharCliSkillbarIsSlotPending(AgentId agent, uint32_t hotKey);
uint32_t CharCliSkillGetCopyCount(uint32_t skill);
TArray<uint32_t> CharCliSkillGetOwned();
// All skills of the chapter and profession that players can have.
TArray<uint32_t> CharCliSkillList(uint32_t chapter, uint32_t profession);
// From the controlled character's point of view.
bool CharCliSkillTargetIsValid(ESkillTarget targetType, AgentId target);

// Heroes and pets

std::span<const CharHero> CharCliGetHeroes();  // those in the world
const CharHero* CharCliHeroFind(AgentId agent);
std::span<const CharHeroData> CharCliGetHeroPool();
const CharHeroData* CharCliHeroFindByHero(uint32_t hero);
std::optional<AgentPoint> CharCliPartyFlagGet();
std::span<const CharPet> CharCliGetPets();
const CharPet* CharCliPetFind(AgentId agent);

// Quests and maps

std::span<const CharQuest> CharCliGetQuests();
const CharQuest* CharCliQuestFind(uint32_t quest);
const CharQuest* CharCliQuestGetActive();
const CBitArray& CharCliGetFinishedQuests();
std::span<const CharObjective> CharCliGetObjectives();
std::span<const CharBlurb> CharCliGetBlurbs();

std::span<const CharMarker> CharCliGetMarkers();
const CharMarker* CharCliMarkerGet(uint32_t marker);
// The map's size in cells. The bits are in rows, beginning with each word's lowest bit.
Coord2u CharCliGetExploredDims();
std::span<const uint32_t> CharCliGetExploredBits();
bool CharCliIsExplored(Coord2u cell);
const CBitArray& CharCliGetMissions(ECharMissionSet set);
uint32_t CharCliGetMissionMedal(uint32_t mission, bool inHardMode);  // 2 for the first goal, 1 for the second
const CBitArray& CharCliGetMissionsCleared();                        // missions without any foes left
CharFoeCount CharCliGetFoeCount();

// Statistics and titles

uint32_t CharCliGetStat(ECharStat stat);
uint32_t CharCliGetFactionMax(uint32_t faction);
// The one of the first two factions with more points, or MISSION_FACTION_NONE.
uint32_t CharCliGetAllegiance();
uint32_t CharCliGetVisibilityFlags();  // see ECharVisibility

// `title` is below CHAR_TITLES. Its value is 0 if the player doesn't have it. See also CharFormatTitleValue.
const CharTitle& CharCliTitleGet(uint32_t title);
const CharTitleTier& CharCliTitleGetTier(uint32_t tier);
CodedView CharCliTitleGetText(uint32_t tier, ECharSex sex, bool withValue);

// The oldest slice comes first. Empty for a team that doesn't play. `team` is below CHAR_SCORE_TEAMS.
std::span<const CharScoreSlice> CharCliScoreGetHistory(uint32_t team);
// Broadcasts UI_MSG_OBSERVER_TEAMS now.
void CharCliObserverNotify();

// The account

const CharAcctData* CharCliGetAcctNameData();  // null until the server has sent it
bool CharCliGetPartyModeChoice();
uint32_t CharCliGetSummaryValue();
