// The kinds of non-player characters: townspeople, companions and monsters. Each is a class that every client
// learns as it enters.
//
//     CActor& wolf = FolkAdd(game, FOLK_WOLF, den, TEAM_MONSTERS);
#pragma once

#include "Sandbox/Server/World/World.h"
#include "Vq/Const/ConstEffect.h"

enum EFolk : uint32_t {
    FOLK_NONE,
    FOLK_GUARD,
    FOLK_CAPTAIN,
    FOLK_MERCHANT,
    FOLK_DYER,
    FOLK_SMITH,
    FOLK_ELDER,
    FOLK_TRAINER,
    FOLK_HERALD,
    FOLK_FARMER,
    FOLK_TOWNSMAN,
    FOLK_TOWNSWOMAN,
    FOLK_STOREKEEPER,
    FOLK_STEWARD,
    FOLK_QUARTERMASTER,
    FOLK_SETTER,  // these two speak for their factions
    FOLK_PRISER,
    // Henchmen
    FOLK_HEALER,
    FOLK_SCOUT,
    FOLK_HERO,  // the first of them
    FOLK_HERO_LAST = FOLK_HERO + 7,
    FOLK_HOUND,
    FOLK_MITE,
    // Foes
    FOLK_WOLF,
    FOLK_PACK_LEADER,
    FOLK_BOAR,
    FOLK_KILN_CRAB,
    FOLK_CLAY_GIANT,
    FOLK_WISP,
    FOLK_BANDIT,
    FOLK_WARDEN,  // these keep the yard's ring
    FOLK_WARDEN_HEALER,
    FOLK_WARDEN_ARCHER,
    FOLK_KINDS,
};
constexpr EFolk FOLK_HENCHMEN[] = {FOLK_HEALER, FOLK_SCOUT};
// Heroes' ids are those of their professions. Mercenaries, whose ids are higher, are made of the same folk.
constexpr uint32_t FOLK_HEROES = FOLK_HERO_LAST - FOLK_HERO + 1;
constexpr EFolk FolkOfHero(uint32_t hero) { return EFolk{FOLK_HERO + (hero - 1) % FOLK_HEROES}; }
constexpr bool FolkIsHero(EFolk folk) { return folk - FOLK_HERO < FOLK_HEROES; }
constexpr bool FolkIsPerson(EFolk folk) { return folk < FOLK_HOUND || folk >= FOLK_BANDIT; }

// What a character strikes with, and what it wears.
struct Arms {
    static constexpr float MELEE = 100, SHOT = 900;

    uint32_t damageMin = 2, damageMax = 4;
    float seconds = 1.4f;
    float range = MELEE;
    uint32_t missile = EFFECT_NONE;
    uint8_t kind = 0;  // one of ESkillWeapons, or none
    uint32_t damageType = 0;
    uint32_t armor = 60;
    uint32_t health = 0, energy = 0;  // on top of its own
};

struct FolkData {
    FileId model = 0;
    TextId name = TEXT_ID_UNKNOWN;
    uint32_t classFlags = 0;
    uint8_t level = 1;  // 0: set before the actor is added, to make him a match for a player
    ECharProfession profession = CHAR_PROFESSION_NONE;
    uint8_t skillCount = 0;  // the first so many of its profession's usual bar
    uint32_t health = 100;
    Arms arms = {};
    uint8_t scalePercent = 100;
    uint8_t speedPercent = 100;
    bool knocksDown = false;
    bool isLeader = false;
};
const FolkData& FolkGetData(EFolk folk);

constexpr uint32_t FolkGetClassId(EFolk folk) { return 0x2000'0000 + folk; }
// FOLK_NONE for players, gadgets and items.
EFolk FolkGetKind(const CActor& actor);

CActor& FolkAdd(CGame& game, EFolk folk, const PlaceSpot& spot, uint32_t teamToken = CHAR_TEAM_TOWNSFOLK,
                const CGame::Prepare& prepare = {});
inline PlaceSpot FolkGetSpot(const AgentPoint& point, float facingRadians = 0) {
    return {{}, point.Xy(), facingRadians, point.plane};
}
