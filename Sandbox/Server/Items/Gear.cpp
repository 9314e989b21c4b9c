#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Items/Owner.h"

namespace {

constexpr float POLE = 1.4f * Arms::MELEE, THROW = 0.75f * Arms::SHOT;
constexpr uint32_t BARE_ARMOR = 30;

constexpr struct Handling {
    EItemType type;
    float range, seconds;
    uint8_t kind;
    uint32_t missile = EFFECT_NONE;  // a caster's is his profession's
} HANDLINGS[] = {
    {ITEM_TYPE_SWORD, Arms::MELEE, 1.3f, SKILL_WEAPON_SWORD},
    {ITEM_TYPE_HAMMER, Arms::MELEE, 1.45f, SKILL_WEAPON_HAMMER},
    {ITEM_TYPE_KNIVES, Arms::MELEE, 1, SKILL_WEAPON_KNIVES},
    {ITEM_TYPE_GLAIVE, POLE, 1.7f, SKILL_WEAPON_GLAIVE},
    {ITEM_TYPE_FLAIL, POLE, 1.6f, SKILL_WEAPON_FLAIL},
    {ITEM_TYPE_JAVELIN, THROW, 1.6f, SKILL_WEAPON_JAVELIN, EFFECT_JAVELIN},
    {ITEM_TYPE_BOW, Arms::SHOT, 1.9f, SKILL_WEAPON_BOW, EFFECT_ARROW},
    {ITEM_TYPE_STAFF, Arms::SHOT, 1.8f, SKILL_WEAPON_STAFF},
    {ITEM_TYPE_ROD, Arms::SHOT, 1.7f, SKILL_WEAPON_STAFF},
    {ITEM_TYPE_SLING, THROW, 1.5f, 0, EFFECT_SPIT},
};

// What a piece covers, in eighths. What is held counts for the whole body.
constexpr uint32_t SIZES[ITEM_EQUIP_SLOTS] = {0, 0, 3, 2, 1, 1, 1}, WHOLE_BODY = 8;

// Adds up the modifiers that hold without a condition.
struct Tally {
    CActor& actor;
    Arms arms = {};
    uint32_t armorEighths = 0, damagePercent = 100;
    uint32_t requiredAttrib = ATTRIB_NONE, requiredRank = 0;

    void Add(ItemCode code, uint32_t size);
    bool MeetsRequirement() const;
};

void Tally::Add(ItemCode code, uint32_t size) {
    const uint32_t a = code.GetA(), b = code.GetB(), cover = size ? size : WHOLE_BODY;
    // In unskilled hands a thing is half as good.
    const auto ifMet = [&](uint32_t amount) { return MeetsRequirement() ? amount : amount / 2; };
    switch (code.GetMod()) {
        case ITEM_MOD_REQUIREMENT: requiredAttrib = a, requiredRank = b; break;
        case ITEM_MOD_DAMAGE_TYPE: arms.damageType = a; break;
        case ITEM_MOD_DAMAGE_RANGE: arms.damageMin = b, arms.damageMax = a; break;
        case ITEM_MOD_REQUIRED_DAMAGE_RANGE: arms.damageMin = ifMet(b), arms.damageMax = ifMet(a); break;
        case ITEM_MOD_CUSTOMIZED: damagePercent = a; break;
        case ITEM_MOD_BASE_ARMOR: armorEighths += a * cover; break;
        case ITEM_MOD_REQUIRED_ARMOR: armorEighths += ifMet(a) * cover; break;
        case ITEM_MOD_ARMOR_BY_LEVEL:
            armorEighths += (b + (a - b) * BodyOf(actor).level / PLAYER_LEVEL_MAX) * cover;
            break;
        case ITEM_MOD_ARMOR_UP: armorEighths += b * cover; break;
        case ITEM_MOD_BASE_ENERGY: arms.energy += a; break;
        case ITEM_MOD_REQUIRED_ENERGY: arms.energy += ifMet(a); break;
        case ITEM_MOD_ENERGY_UP: arms.energy += b; break;
        case ITEM_MOD_ENERGY_BY_PIECE: arms.energy += b * size; break;
        case ITEM_MOD_HEALTH_UP: arms.health += a; break;
        case ITEM_MOD_HEALTH_BY_PIECE: arms.health += a * size; break;
        default: break;
    }
}

bool Tally::MeetsRequirement() const {
    const auto& ranks = BuildOf(actor).plan.ranks;
    return (requiredAttrib < ATTRIB_OF_CASTER ? ranks[requiredAttrib] : std::ranges::max(ranks)) >=
           requiredRank;
}

// Armour of his profession, or arms that require one of its attributes.
bool IsFor(const ItemPvpItem& row, uint32_t profession) {
    return row.profession == profession || std::ranges::any_of(row.codes, [&](ItemCode code) {
               return code.GetMod() == ITEM_MOD_REQUIREMENT &&
                      ConstAttribGetProfession(code.GetA()) == profession;
           });
}

// Its like among the equipment for matches, which is all that templates replace.
Ware MakeForMatches(const Ware& ware, uint32_t profession) {
    const EItemType type = WareGetData(ware).type;
    for (uint32_t index = 0; ware && index < ITEM_PVP_ITEM_COUNT; ++index) {
        const ItemPvpItem& row = ConstItemPvpGetItem(index);
        if (row.type != type || !IsFor(row, profession)) continue;
        Ware made = WareOfRow(WARE_PVP, index);
        made.dye = ware.dye;
        return made;
    }
    return ware;
}

// One of another sort than he wields: for those who fight at arm's length a bow, and else a sword.
Ware GetSecondWeapon(uint32_t profession, const Ware& first) {
    const EItemType type = WareGetData(first).type;
    const bool isForMelee = type == ITEM_TYPE_GLAIVE || type == ITEM_TYPE_KNIVES || type == ITEM_TYPE_FLAIL;
    return WareOfArms(profession == CHAR_PROFESSION_MASON ? ITEM_TYPE_HAMMER
                      : isForMelee                        ? ITEM_TYPE_BOW
                                                          : ITEM_TYPE_SWORD,
                      first.percent);
}

// The first two that go on it together.
std::array<Ware, 2> FindUpgrades(const Ware& weapon) {
    std::array<Ware, 2> found;
    for (uint32_t row = 1; row < ITEM_PVP_UNLOCK_COUNT && !found[1]; ++row) {
        const Ware upgrade = WareOfRow(WARE_UPGRADE, row);
        if (!WareIsValid(upgrade) || !WareUpgrade(weapon, upgrade)) continue;
        if (!found[0])
            found[0] = upgrade;
        else if ((WareGetData(found[0]).flags ^ WareGetData(upgrade).flags) & ITEM_FLAG_SUFFIX)
            found[1] = upgrade;
    }
    return found;
}

}  // namespace

void GearApply(CActor& actor) {
    const Worn& worn = ItemsGetWorn(actor);
    Tally tally = {actor};
    for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot)
        if (worn[slot])
            for (const ItemCode code : WareGetFacts(worn[slot]).codes) tally.Add(code, SIZES[slot]);

    Arms& arms = tally.arms;
    arms.damageMin = arms.damageMin * tally.damagePercent / 100;
    arms.damageMax = arms.damageMax * tally.damagePercent / 100;
    // Heroes come dressed.
    arms.armor =
        tally.armorEighths / WHOLE_BODY + (actor.player ? 0 : FolkGetData(FolkGetKind(actor)).arms.armor);
    arms.armor = std::max(arms.armor, BARE_ARMOR);
    const Handling* handling =
        std::ranges::find(HANDLINGS, WareGetData(worn[ITEM_EQUIP_PRIMARY_HAND]).type, &Handling::type);
    if (handling != std::end(HANDLINGS)) {
        const ECharProfession profession = std::max(BuildOf(actor).primary, CHAR_PROFESSION_MASON);
        arms.range = handling->range;
        arms.seconds = handling->seconds;
        arms.kind = handling->kind;
        arms.missile = arms.kind == SKILL_WEAPON_STAFF ? ConstEffectCompose(EFFECT_SHAPE_BOLT, profession)
                                                       : handling->missile;
    }
    BodySetArms(actor, arms);
}

Worn GearGetShown(CActor& actor) {
    constexpr uint32_t PERCENT = 50;
    const EFolk folk = FolkGetKind(actor);
    if (folk == FOLK_GUARD) return {WareOfArms(ITEM_TYPE_GLAIVE, PERCENT)};
    if (folk == FOLK_SMITH) return {WareOfArms(ITEM_TYPE_HAMMER, PERCENT)};
    const uint8_t kind = FolkGetData(folk).arms.kind;
    return kind ? Worn{WareOfArms(std::ranges::find(HANDLINGS, kind, &Handling::kind)->type, PERCENT)}
                : Worn();
}

Worn StarterGetArms(uint32_t profession) {
    constexpr uint32_t PERCENT = 45;
    const auto arms = [](std::same_as<EItemType> auto... types) {
        return Worn{WareOfArms(types, PERCENT)...};
    };
    switch (profession) {
        case CHAR_PROFESSION_DROVER: return arms(ITEM_TYPE_GLAIVE);
        case CHAR_PROFESSION_FOWLER: return arms(ITEM_TYPE_BOW);
        case CHAR_PROFESSION_CUTLER: return arms(ITEM_TYPE_KNIVES);
        case CHAR_PROFESSION_BELLRINGER: return arms(ITEM_TYPE_FLAIL);
        case CHAR_PROFESSION_KILNWRIGHT:
        case CHAR_PROFESSION_TIDEWARDEN: return arms(ITEM_TYPE_STAFF);
        case CHAR_PROFESSION_GLAZIER:
        case CHAR_PROFESSION_LAMPLIGHTER:
        case CHAR_PROFESSION_WEAVER: return arms(ITEM_TYPE_ROD, ITEM_TYPE_FOCUS);
        default: return arms(ITEM_TYPE_SWORD, ITEM_TYPE_SHIELD);
    }
}

Worn StarterGetWorn(uint32_t profession, std::span<const uint8_t, ITEM_EQUIP_SLOTS> dyes) {
    Worn worn = StarterGetArms(profession);
    for (const EOutfitPiece piece : {OUTFIT_FEET, OUTFIT_LEGS, OUTFIT_HANDS, OUTFIT_CHEST, OUTFIT_HEAD}) {
        const EItemEquipSlot slot = ItemTypeGetEquipSlot(ITEM_OUTFIT_TYPES[piece]);
        if (profession) worn[slot] = WareOfOutfit(profession, OUTFIT_STARTER, piece, dyes[slot]);
    }
    return worn;
}

void StarterGive(Belongings& belongings, const PlayerProfile& profile) {
    constexpr uint32_t GOLD = 60, FIGHTERS_GOLD = 15'000, BUNS = 3, MADDER = 5, MOTLEY = 1;
    const uint32_t profession = profile.GetProfession();
    const Worn worn = StarterGetWorn(profession, profile.starterColors);
    for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot)
        belongings.GetWorn().slots[slot].ware =
            profile.isPvp ? MakeForMatches(worn[slot], profession) : worn[slot];

    const Ware satchel = WareOfSundry(SUNDRY_SATCHEL);
    Sack& sack = belongings.AddSack(ITEM_BAG_TYPE_BASIC, ITEM_BAG_SLOT_BASIC_FIRST, satchel.amount);
    sack.item.ware = satchel;
    const Ware weapon = GetSecondWeapon(profession, worn[0]);
    const auto [fitted, loose] = FindUpgrades(weapon);
    Ware packed[] = {WareOfSundry(SUNDRY_ALMANAC),
                     WareOfSundry(SUNDRY_LOAF, BUNS),
                     WareOfSundry(SUNDRY_LENS),
                     WareOfSundry(SUNDRY_PRY_BAR),
                     WareOfSundry(SUNDRY_FINE_PRY_BAR),
                     WareOfSundry(SUNDRY_POUCH),
                     WareUpgrade(weapon, fitted).value_or(weapon),
                     loose,
                     WareOfRow(WARE_DYE, MADDER),
                     WareOfCostume(MOTLEY, false),
                     WareOfCostume(MOTLEY, true)};
    for (Ware& ware : packed)
        if (ware) sack.Fill(ware, true);
    belongings.gold = profile.isPvp ? FIGHTERS_GOLD : GOLD;
}
