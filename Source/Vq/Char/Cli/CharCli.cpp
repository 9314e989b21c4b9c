#include "Vq/Char/Cli/CharCli.h"

#include "Vq/Char/Cli/CharContext.h"
#include "Vq/Char/Cli/CharScoreTeams.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

const CharStores& GetStores() { return CharContextGet().stores; }
const CCharRoster& GetRoster() { return CharContextGet().roster; }

uint32_t GetClassId(AgentId agent) {
    const CCharacter* character = CharFind(agent);
    return character ? character->GetClassId() : 0;
}

uint32_t GetShownClassId(AgentId agent) {
    const CCharacter* character = CharFind(agent);
    return character ? character->GetShownClassId() : 0;
}

CodedView FindName(AgentId agent) {
    const CCharRoster& roster = GetRoster();
    if (agent && agent == CharCliAgentGetControlled() && !roster.GetOwnName().IsEmpty())
        return roster.GetOwnName();
    if (const CodedString& name = roster.GetTraits(agent).name; !name.IsEmpty()) return name;
    if (const CharHero* hero = CharCliHeroFind(agent))
        return TextEncodeId(ConstHeroGetClientData(hero->hero).name);
    const uint32_t classId = GetClassId(agent);
    if (CharClassIsPlayer(classId)) return CharCliPlayerGetTableName(CharClassGetIndex(classId));
    return roster.GetClass(classId).name;
}

bool IsInOwnParty(const CCharacter& character) {
    if (CharClassIsPlayer(character.GetClassId()))
        return PartyCliFindMemberByPlayer(PARTY_OWN, CharClassGetIndex(character.GetClassId()));
    return PartyCliFindMemberByAgent(PARTY_OWN, character.GetAgent());
}

}  // namespace

// Players

AgentId CharCliAgentGetControlled() { return CharContextGet().GetControlledAgent(); }
AgentId CharCliPlayerGetAgent(uint32_t player) { return GetRoster().GetPlayer(player).agent; }
const CharClassData& CharCliPlayerGetData(uint32_t player) { return GetRoster().GetPlayer(player).data; }
CodedView CharCliPlayerGetTableName(uint32_t player) { return GetRoster().GetPlayer(player).codedName; }
std::u16string_view CharCliPlayerGetCharName(uint32_t player) { return GetRoster().GetPlayer(player).name; }
uint32_t CharCliPlayerGetBadges(uint32_t player) { return GetRoster().GetPlayer(player).badgeBits; }
uint32_t CharCliPlayerGetTitle(uint32_t player) { return GetRoster().GetPlayer(player).titleTier; }
uint32_t CharCliPlayerGetLeader(uint32_t player) { return GetRoster().GetPlayer(player).leader; }
CodedView CharCliGetOwnNameOverride() { return GetRoster().GetOwnName(); }

CodedView CharCliPlayerGetName(uint32_t player) {
    const CodedView ownName = CharCliGetOwnNameOverride();
    return !ownName.IsEmpty() && player == MissionCliGetPlayerId() ? ownName
                                                                   : CharCliPlayerGetTableName(player);
}

uint32_t CharCliPlayerFindByName(std::u16string_view name) {
    for (const CharPlayer& player : GetRoster().GetPlayers())
        if (player.id && !name.empty() && player.name == name) return player.id;
    return 0;
}

uint32_t CharCliPlayerGetPartySize(uint32_t player) {
    return GetRoster().GetPlayer(CharCliPlayerGetLeader(player)).partySize;
}

bool CharCliIsPvpCharacter() {
    const uint32_t player = CharContextGet().localPlayer;
    return player && (CharCliPlayerGetData(player).flags & CHAR_CLASS_FLAG_PVP);
}

// Characters

const CharClassData& CharCliClassGetData(uint32_t classId) {
    if (CharClassIsPlayer(classId)) return CharCliPlayerGetData(CharClassGetIndex(classId));
    return GetRoster().GetClass(classId).data;
}

const CharClassData& CharCliCharacterGetClassData(AgentId agent) {
    return CharCliClassGetData(GetShownClassId(agent));
}
const CharClassData& CharCliCharacterGetClassDataByAgent(AgentId agent) {
    return CharCliClassGetData(GetClassId(agent));
}
const CharClassData& CharCliMinionGetClassData(AgentId agent) {
    return CharCliClassGetData(GetRoster().GetAllyClassId(agent));
}
bool CharCliAgentHasDisplay(AgentId agent) { return GetRoster().IsAlly(agent); }
std::span<const AgentId> CharCliGetHenchmenForHire() { return GetRoster().GetHenchmen(); }
ECharAllegiance CharCliAgentGetDisplayKind(AgentId agent) { return GetRoster().GetAllegiance(agent); }
const CharLook& CharCliAgentGetLook(AgentId agent) { return GetRoster().GetTraits(agent).look; }
AgentId CharCliGetMarkedAgent() { return CharContextGet().events.GetMarkedAgent(); }
const CharVitals& CharCliAgentGetVitals(AgentId agent) { return CharContextGet().events.GetVitals(agent); }

CodedView CharCliAgentGetName(AgentId agent) {
    const CodedView name = FindName(agent);
    return name.IsEmpty() ? TextEncodeId(TEXT_ID_UNKNOWN) : name;
}

uint32_t CharCliGetLevel(AgentId agent) {
    const uint32_t level = GetRoster().GetTraits(agent).level;
    return level ? level : CharCliCharacterGetClassData(agent).level;
}

uint32_t CharCliCharacterGetModelId(AgentId agent) {
    const uint32_t classId = GetShownClassId(agent), own = GetRoster().GetTraits(agent).modelValue;
    const bool hasScale = own >= CharModelValue(1);
    return hasScale && CharClassIsMonster(classId) ? own : CharCliClassGetData(classId).modelValue;
}

TArray<FileId> CharCliCharacterGetComposites(AgentId agent) {
    TArray<FileId> shown;
    if (const CCharacter* character = CharFind(agent)) {
        const auto& all = GetRoster().GetClass(character->GetShownClassId()).composites;
        for (size_t i = 0; i < all.Count(); ++i)
            if (!(character->hiddenComposites >> i & 1)) shown.Add(all[i]);
    }
    return shown;
}

uint32_t CharCliAgentGetItem(AgentId agent, EItemEquipSlot slot) {
    ASSERT(slot < ITEM_EQUIP_SLOTS);
    const CCharacter* character = CharFind(agent);
    return character ? character->GetItem(slot) : 0;
}

uint32_t CharCliAgentGetBundle(AgentId agent) {
    const CCharacter* character = CharFind(agent);
    return character ? character->GetBundle() : 0;
}

uint32_t CharCliControlledGetBundle() {
    const CCharacter* character = CharContextGet().GetControlled();
    return character ? character->GetBundle() : 0;
}

// Professions, attributes and buffs

ECharProfession CharCliAgentGetPrimaryProfession(AgentId agent) {
    return GetStores().attribs.GetProfessions(agent).primary;
}
ECharProfession CharCliAgentGetSecondaryProfession(AgentId agent) {
    return GetStores().attribs.GetProfessions(agent).secondary;
}
uint32_t CharCliAgentGetSecondaryChoices(AgentId agent) {
    return GetStores().attribs.GetProfessions(agent).secondaryBits;
}
CharAttrib CharCliAttribGet(AgentId agent, ECharAttrib attribute) {
    return GetStores().attribs.Get(agent, attribute);
}
TArray<CharAttrib> CharCliAttribGetListed(AgentId agent) { return GetStores().attribs.GetListed(agent); }
uint32_t CharCliAttribGetPointsAvail(AgentId agent) { return GetStores().attribs.GetPointsAvail(agent); }
uint32_t CharCliAttribGetPointsTotal(AgentId agent) { return GetStores().attribs.GetPointsTotal(agent); }
std::span<const CharBuffTarget> CharCliGetEffects(AgentId agent) {
    return GetStores().buffs.GetTargets(agent);
}
std::span<const CharBuffSource> CharCliGetUpkeeps(AgentId agent) {
    return GetStores().buffs.GetSources(agent);
}
uint32_t CharCliMoraleGet(AgentId agent) { return GetStores().companions.GetMorale(agent); }
uint32_t CharCliGetCounter(AgentId agent) { return GetStores().buffs.GetCounter(agent); }

// Skills

CharSkillSlot CharCliSkillbarGetSlot(AgentId agent, uint32_t hotKey) {
    return GetStores().bars.GetSlot(agent, hotKey);
}
bool CharCliSkillbarIsSlotActive(AgentId agent, uint32_t hotKey) {
    return GetStores().bars.IsActive(agent, hotKey);
}
bool CharCliSkillbarIsSlotPending(AgentId agent, uint32_t hotKey) {
    return GetStores().bars.IsPending(agent, hotKey);
}
uint32_t CharCliSkillGetCopyCount(uint32_t skill) { return GetStores().ownedSkills.GetCopyCount(skill); }
TArray<uint32_t> CharCliSkillGetOwned() { return GetStores().ownedSkills.GetOwned(); }

TArray<uint32_t> CharCliSkillList(uint32_t chapter, uint32_t profession) {
    TArray<uint32_t> skills;
    for (uint32_t id = SKILL_EMPTY + 1; id < SKILLS; ++id) {
        const SkillData& skill = ConstSkillGetData(id);
        if (skill.isPlayable && skill.chapter == chapter && skill.profession == profession) skills.Add(id);
    }
    return skills;
}

bool CharCliSkillTargetIsValid(ESkillTarget targetType, AgentId target) {
    const AgentId own = CharCliAgentGetControlled();
    const CCharacter* character = CharFind(target);
    if (!character || !CharFind(own)) return false;
    const uint32_t flags = CharCliCharacterGetClassDataByAgent(target).flags;
    const bool isOther = target != own, isAlly = CharCliAgentGetDisplayKind(target) != CHAR_ALLEGIANCE_FOE;
    const bool isPlayer = CharClassIsPlayer(character->GetClassId());

    if (character->walker.IsDead()) {
        const CharPet* pet = CharCliPetFind(target);
        switch (targetType) {
            case SKILL_TARGET_DEAD_PARTY_MEMBER: return isOther && IsInOwnParty(*character);
            case SKILL_TARGET_OWN_DEAD_PET: return pet && pet->owner == own;
            case SKILL_TARGET_CORPSE:
                return flags & CHAR_CLASS_FLAG_CORPSE &&
                       !(CharCliAgentGetVitals(target).status & CHAR_STATUS_SPENT);
            case SKILL_TARGET_DEAD_ALLY: return isAlly && isOther;
            default: return false;
        }
    }
    switch (targetType) {
        case SKILL_TARGET_SELF: return !isOther;
        case SKILL_TARGET_ANY: return true;
        case SKILL_TARGET_OTHER: return isOther;
        case SKILL_TARGET_ALLY: return isAlly;
        case SKILL_TARGET_OTHER_ALLY: return isAlly && isOther;
        case SKILL_TARGET_FOE:
        case SKILL_TARGET_FOE_AREA: return !isAlly;
        case SKILL_TARGET_TOWNSFOLK: return flags & CHAR_CLASS_FLAG_TOWNSFOLK;
        case SKILL_TARGET_PLAYER: return isPlayer;
        case SKILL_TARGET_OTHER_PLAYER: return isPlayer && isOther;
        case SKILL_TARGET_ALLIED_MINION: return isAlly && flags & CHAR_CLASS_FLAG_MINION;
        case SKILL_TARGET_ALLIED_SPIRIT: return isAlly && flags & CHAR_CLASS_FLAG_SPIRIT;
        case SKILL_TARGET_SPIRIT: return flags & CHAR_CLASS_FLAG_SPIRIT;
        default: return false;
    }
}

// Heroes and pets

std::span<const CharHero> CharCliGetHeroes() { return GetStores().companions.GetHeroes(); }
const CharHero* CharCliHeroFind(AgentId agent) { return GetStores().companions.FindHero(agent); }
std::span<const CharHeroData> CharCliGetHeroPool() { return GetStores().companions.GetHeroPool(); }
const CharHeroData* CharCliHeroFindByHero(uint32_t hero) { return GetStores().companions.FindHeroData(hero); }
std::optional<AgentPoint> CharCliPartyFlagGet() { return GetStores().companions.GetPartyFlag(); }
std::span<const CharPet> CharCliGetPets() { return GetStores().companions.GetPets(); }
const CharPet* CharCliPetFind(AgentId agent) { return GetStores().companions.FindPet(agent); }

// Quests and maps

std::span<const CharQuest> CharCliGetQuests() { return GetStores().quests.GetAll(); }
const CharQuest* CharCliQuestFind(uint32_t quest) { return GetStores().quests.Find(quest); }
const CharQuest* CharCliQuestGetActive() { return GetStores().quests.GetActive(); }
const CBitArray& CharCliGetFinishedQuests() { return GetStores().quests.GetFinished(); }
std::span<const CharObjective> CharCliGetObjectives() { return GetStores().quests.GetObjectives(); }
std::span<const CharBlurb> CharCliGetBlurbs() { return CharContextGet().talk.GetBlurbs(); }

std::span<const CharMarker> CharCliGetMarkers() { return GetStores().maps.GetMarkers(); }
const CharMarker* CharCliMarkerGet(uint32_t marker) { return GetStores().maps.FindMarker(marker); }
Coord2u CharCliGetExploredDims() { return GetStores().maps.GetExploredDims(); }
std::span<const uint32_t> CharCliGetExploredBits() { return GetStores().maps.GetExploredBits(); }
bool CharCliIsExplored(Coord2u cell) { return GetStores().maps.IsExplored(cell); }
const CBitArray& CharCliGetMissions(ECharMissionSet set) { return GetStores().maps.GetMissions(set); }
uint32_t CharCliGetMissionMedal(uint32_t mission, bool inHardMode) {
    return GetStores().maps.GetMissionMedal(mission, inHardMode);
}
const CBitArray& CharCliGetMissionsCleared() { return GetStores().maps.GetMissionsCleared(); }
CharFoeCount CharCliGetFoeCount() { return GetStores().maps.GetFoeCount(); }

// Statistics and titles

uint32_t CharCliGetStat(ECharStat stat) { return GetStores().stats.Get(stat); }
uint32_t CharCliGetFactionMax(uint32_t faction) { return GetStores().stats.GetFactionMax(faction); }
uint32_t CharCliGetAllegiance() { return GetStores().stats.GetAllegiance(); }
uint32_t CharCliGetVisibilityFlags() { return GetStores().stats.GetVisibilityFlags(); }
const CharTitle& CharCliTitleGet(uint32_t title) { return GetStores().stats.GetTitle(title); }
const CharTitleTier& CharCliTitleGetTier(uint32_t tier) { return GetStores().stats.GetTier(tier); }
CodedView CharCliTitleGetText(uint32_t tier, ECharSex sex, bool withValue) {
    return GetStores().stats.GetTierText(tier, sex, withValue);
}
std::span<const CharScoreSlice> CharCliScoreGetHistory(uint32_t team) {
    return GetStores().scores.GetHistory(team);
}

TArray<uint32_t> CharCliScoreGetTeams() {
    TArray<uint32_t> teams;
    for (uint32_t team = 1; team < CHAR_SCORE_TEAMS; ++team)
        if (!CharCliScoreGetHistory(team).empty()) teams.Add(team);
    return teams;
}
void CharCliScoreAnnounceSummary() {
    if (const std::optional<CharMsgScoreSummary>& summary = CharContextGet().talk.GetScoreSummary())
        FrameBroadcastMsg(UI_MSG_SCORE_SUMMARY,
                          {summary->colorIds,
                           {GameMsgGetCoded(summary->texts[0]), GameMsgGetCoded(summary->texts[1])},
                           summary->value});
}
void CharCliObserverNotify() { CharContextGet().observer.RankTeams(); }

// The account

const CharAcctData* CharCliGetAcctNameData() { return CharContextGet().account.GetData(); }
bool CharCliGetPartyModeChoice() { return CharContextGet().account.OffersPartyMode(); }
uint32_t CharCliGetSummaryValue() { return CharContextGet().account.GetSummaryValue(); }
