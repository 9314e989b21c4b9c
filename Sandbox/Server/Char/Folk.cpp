#include "Sandbox/Server/Char/Folk.h"

#include "Sandbox/Rules/Creatures.h"
#include "Sandbox/Rules/Townsfolk.h"
#include "Sandbox/Server/Char/Assets.h"
#include "Vq/Protocol/CharClassMsg.h"

static_assert(FolkGetClassId(FOLK_NONE) == CHAR_CLASS_MONSTER_BASE);

namespace {

constexpr FolkData Townsperson(ETownsfolk look, TextId name) {
    return {TownsfolkGetModelFile(look), name, CHAR_CLASS_FLAG_TOWNSFOLK, 10};
}

constexpr FolkData Watchman(ETownsfolk look, TextId name) {
    FolkData folk = Townsperson(look, name);
    folk.health = 140;
    folk.arms = {.damageMin = 5, .damageMax = 9};
    return folk;
}

constexpr uint32_t FOE = CHAR_CLASS_FLAG_CORPSE, SKILLED = CHAR_CLASS_FLAG_HAS_PROFESSION;
constexpr uint32_t HENCHMAN = CHAR_CLASS_FLAG_HENCHMAN | SKILLED;
constexpr uint32_t LOW = CHAR_CLASS_FLAG_SECOND_MARKER, TALL = CHAR_CLASS_FLAG_THIRD_MARKER;

constexpr Arms Shot(uint32_t damageMin, uint32_t damageMax, float seconds, uint32_t missile,
                    uint8_t kind = 0) {
    return {damageMin, damageMax, seconds, Arms::SHOT, missile, kind};
}
constexpr uint16_t Bolt(ECharProfession profession) {
    return ConstEffectCompose(EFFECT_SHAPE_BOLT, profession);
}

// What he strikes with is a beginner's, and grows with his level.
constexpr FolkData Warden(ETownsfolk look, TextId name, ECharProfession profession, uint8_t skillCount,
                          const Arms& arms) {
    return {.model = TownsfolkGetModelFile(look),
            .name = name,
            .classFlags = FOE | SKILLED,
            .level = 0,
            .profession = profession,
            .skillCount = skillCount,
            .arms = arms};
}

// Heroes' names stand in the table of heroes, and they carry arms of their own.
constexpr FolkData Hero(ETownsfolk look, ECharProfession profession) {
    return {TownsfolkGetModelFile(look),
            TEXT_ID_UNKNOWN,
            CHAR_CLASS_FLAG_HERO | SKILLED,
            4,
            profession,
            8,
            160,
            {.damageMin = 7, .damageMax = 10, .kind = SKILL_WEAPON_SWORD, .armor = 73}};
}

constexpr FolkData FOLK[FOLK_KINDS] = {
    {},
    Watchman(TOWNSFOLK_GUARD, TEXT_FOLK_GUARD),
    Watchman(TOWNSFOLK_CAPTAIN, TEXT_FOLK_CAPTAIN),
    Townsperson(TOWNSFOLK_MERCHANT, TEXT_FOLK_MERCHANT),
    Townsperson(TOWNSFOLK_DYER, TEXT_FOLK_DYER),
    Townsperson(TOWNSFOLK_SMITH, TEXT_FOLK_SMITH),
    Townsperson(TOWNSFOLK_ELDER, TEXT_FOLK_ELDER),
    Townsperson(TOWNSFOLK_SCHOLAR, TEXT_FOLK_TRAINER),
    Townsperson(TOWNSFOLK_RINGER, TEXT_FOLK_HERALD),
    Townsperson(TOWNSFOLK_FARMER, TEXT_FOLK_FARMER),
    Townsperson(TOWNSFOLK_FARMER, TEXT_FOLK_TOWNSMAN),
    Townsperson(TOWNSFOLK_DYER, TEXT_FOLK_TOWNSWOMAN),
    Townsperson(TOWNSFOLK_STOREKEEPER, TEXT_FOLK_STOREKEEPER),
    Townsperson(TOWNSFOLK_STEWARD, TEXT_FOLK_STEWARD),
    Townsperson(TOWNSFOLK_QUARTERMASTER, TEXT_FOLK_QUARTERMASTER),
    Townsperson(TOWNSFOLK_SETTER, TEXT_FOLK_SETTER),
    Townsperson(TOWNSFOLK_PRISER, TEXT_FOLK_PRISER),

    {TownsfolkGetModelFile(TOWNSFOLK_HEALER), TEXT_FOLK_HEALER, HENCHMAN, 3, CHAR_PROFESSION_LAMPLIGHTER, 8,
     140, Shot(4, 7, 1.75f, Bolt(CHAR_PROFESSION_LAMPLIGHTER), SKILL_WEAPON_STAFF)},
    {TownsfolkGetModelFile(TOWNSFOLK_SCOUT), TEXT_FOLK_SCOUT, HENCHMAN, 3, CHAR_PROFESSION_FOWLER, 8, 140,
     Shot(7, 12, 2.2f, EFFECT_ARROW, SKILL_WEAPON_BOW)},
    Hero(TOWNSFOLK_CAPTAIN, CHAR_PROFESSION_MASON),
    Hero(TOWNSFOLK_FARMER, CHAR_PROFESSION_DROVER),
    Hero(TOWNSFOLK_SCHOLAR, CHAR_PROFESSION_GLAZIER),
    Hero(TOWNSFOLK_GUARD, CHAR_PROFESSION_LAMPLIGHTER),
    Hero(TOWNSFOLK_DYER, CHAR_PROFESSION_KILNWRIGHT),
    Hero(TOWNSFOLK_MERCHANT, CHAR_PROFESSION_WEAVER),
    Hero(TOWNSFOLK_SCOUT, CHAR_PROFESSION_FOWLER),
    Hero(TOWNSFOLK_ELDER, CHAR_PROFESSION_TIDEWARDEN),
    {.model = MonsterGetModelFile(MONSTER_WOLF),
     .name = TEXT_FOLK_HOUND,
     .classFlags = LOW,
     .level = 2,
     .health = 120,
     .arms = {3, 6, 1.6f},
     .scalePercent = 75,
     .speedPercent = 110},
    {.model = MonsterGetModelFile(MONSTER_KILN_CRAB),
     .name = TEXT_FOLK_MITE,
     .classFlags = CHAR_CLASS_FLAG_MINION | LOW,
     .level = 2,
     .health = 60,
     .arms = {3, 5, 1.8f},
     .scalePercent = 45},

    {.model = MonsterGetModelFile(MONSTER_WOLF),
     .name = TEXT_FOLK_WOLF,
     .classFlags = FOE | LOW,
     .health = 48,
     .arms = {3, 6, 1.6f}},
    {.model = MonsterGetModelFile(MONSTER_PACK_LEADER),
     .name = TEXT_FOLK_PACK_LEADER,
     .classFlags = FOE | SKILLED,
     .level = 5,
     .profession = CHAR_PROFESSION_DROVER,
     .skillCount = 3,
     .health = 220,
     .arms = {8, 13, 1.6f},
     .scalePercent = 135,
     .isLeader = true},
    {.model = MonsterGetModelFile(MONSTER_BOAR),
     .name = TEXT_FOLK_BOAR,
     .classFlags = FOE | LOW,
     .level = 2,
     .health = 80,
     .arms = {5, 9, 2},
     .speedPercent = 90},
    {.model = MonsterGetModelFile(MONSTER_KILN_CRAB),
     .name = TEXT_FOLK_KILN_CRAB,
     .classFlags = FOE | LOW,
     .level = 2,
     .health = 55,
     .arms = Shot(4, 7, 2.4f, EFFECT_SPIT),
     .speedPercent = 60},
    {.model = MonsterGetModelFile(MONSTER_CLAY_GIANT),
     .name = TEXT_FOLK_CLAY_GIANT,
     .classFlags = FOE | TALL,
     .level = 8,
     .health = 420,
     .arms = {22, 34, 2.6f, 140},
     .speedPercent = 70,
     .knocksDown = true},
    {.model = MonsterGetModelFile(MONSTER_WISP),
     .name = TEXT_FOLK_WISP,
     .classFlags = CHAR_CLASS_FLAG_SPIRIT | SKILLED,
     .level = 3,
     .profession = CHAR_PROFESSION_TIDEWARDEN,
     .skillCount = 4,
     .health = 60,
     .arms = Shot(3, 6, 2, Bolt(CHAR_PROFESSION_TIDEWARDEN))},
    {.model = TownsfolkGetModelFile(TOWNSFOLK_BANDIT),
     .name = TEXT_FOLK_BANDIT,
     .classFlags = FOE | SKILLED,
     .level = 3,
     .profession = CHAR_PROFESSION_CUTLER,
     .skillCount = 4,
     .health = 100,
     .arms = {.damageMin = 4, .damageMax = 8, .seconds = 1.3f, .kind = SKILL_WEAPON_KNIVES}},
    Warden(TOWNSFOLK_GUARD, TEXT_FOLK_WARDEN, CHAR_PROFESSION_MASON, 3,
           {.damageMin = 2, .damageMax = 4, .kind = SKILL_WEAPON_SWORD}),
    Warden(TOWNSFOLK_HEALER, TEXT_FOLK_WARDEN_HEALER, CHAR_PROFESSION_LAMPLIGHTER, 1,
           Shot(1, 3, 1.75f, Bolt(CHAR_PROFESSION_LAMPLIGHTER), SKILL_WEAPON_STAFF)),
    Warden(TOWNSFOLK_SCOUT, TEXT_FOLK_WARDEN_ARCHER, CHAR_PROFESSION_FOWLER, 3,
           Shot(2, 4, 2.2f, EFFECT_ARROW, SKILL_WEAPON_BOW)),
};

}  // namespace

const FolkData& FolkGetData(EFolk folk) { return FOLK[folk]; }

EFolk FolkGetKind(const CActor& actor) {
    return actor.IsCharacter() && CharClassIsMonster(actor.defData) ? EFolk(CharClassGetIndex(actor.defData))
                                                                    : FOLK_NONE;
}

CActor& FolkAdd(CGame& game, EFolk folk, const PlaceSpot& spot, uint32_t teamToken,
                const CGame::Prepare& prepare) {
    AgentMsgCreate description = MoveDescribePerson(GameGetPoint(spot), FolkGetClassId(folk));
    description.direction = Coord2f{std::cos(spot.facingRadians), std::sin(spot.facingRadians)};
    description.teamToken = teamToken;
    description.maxSpeed = MOVE_RUN_SPEED * FOLK[folk].speedPercent / 100;
    // Strangers keep so far apart that a few of them would close a square. So a town's people are of the
    // players' team, and whoever can't be, since he may yet join them, is in nobody's way.
    if (game.desc.isOutpost && teamToken == CHAR_TEAM_TOWNSFOLK) {
        if (FOLK[folk].classFlags & CHAR_CLASS_FLAG_TOWNSFOLK)
            description.teamToken = TEAM_PLAYERS;
        else
            description.flags &= ~AGENT_FLAG_SOLID;
        if (!spot.name.empty()) description.teamRadius = MOVE_BODY_RADIUS;
    }
    return game.AddActor(description, prepare);
}
