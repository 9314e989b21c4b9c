// Modifiers of weapons and armour: damage, armour, and requirements.
#include "Vq/Item/ItemComposer.h"
#include "Vq/Item/ItemWords.h"

using namespace ItemWords;

namespace {

constexpr uint32_t LEVEL_MAX = 20;

// The attributes of which one must meet the requirement.
std::span<const uint32_t> GetChoices(const uint32_t& required) {
    static constexpr uint32_t CASTER[] = {ATTRIB_SHARDS, ATTRIB_DRAUGHT, ATTRIB_GLARE, ATTRIB_DARNING,
                                          ATTRIB_MIST},
                              KILNWRIGHT[] = {ATTRIB_DRAUGHT, ATTRIB_EMBER, ATTRIB_SLAG, ATTRIB_GLAZE},
                              LAMPLIGHTER[] = {ATTRIB_GLARE, ATTRIB_KINDLING, ATTRIB_WICK, ATTRIB_VIGIL},
                              WEAVER[] = {ATTRIB_DARNING, ATTRIB_KNOTS, ATTRIB_FRAYING, ATTRIB_NEEDLEWORK,
                                          ATTRIB_LOOM},
                              GLAZIER[] = {ATTRIB_SHARDS, ATTRIB_MIRRORS, ATTRIB_CLARITY, ATTRIB_PRISMS},
                              TIDEWARDEN[] = {ATTRIB_BRINE, ATTRIB_SPRINGWATER, ATTRIB_UNDERTOW, ATTRIB_MIST};
    switch (required) {
        case ATTRIB_OF_CASTER: return CASTER;
        case ATTRIB_OF_KILNWRIGHT: return KILNWRIGHT;
        case ATTRIB_OF_LAMPLIGHTER: return LAMPLIGHTER;
        case ATTRIB_OF_WEAVER: return WEAVER;
        case ATTRIB_OF_GLAZIER: return GLAZIER;
        case ATTRIB_OF_TIDEWARDEN: return TIDEWARDEN;
        default: return {&required, 1};
    }
}

}  // namespace

// Reads the item's basic values, at the top of its tooltip. The last one of a group is used.
bool CItemComposer::ReadBase(const Reading& reading) {
    const ItemCode code = reading.code;
    const uint32_t a = code.GetA(), b = code.GetB();
    const bool isLast = !ItemCodeFind(reading.after, code.GetMod());
    switch (code.GetMod()) {
        case ITEM_MOD_BASE_ENERGY:
            if (isLast) Say(Signed(TEXT_ITEM_STAT_ENERGY_OWN, code.GetSignedA()), HEAD, BASIC);
            break;
        case ITEM_MOD_BASE_ARMOR:
            if (isLast) Say(Amount(TEXT_ITEM_STAT_ARMOR, a), HEAD, BASIC);
            break;
        case ITEM_MOD_DAMAGE_RANGE:
            if (!isLast) break;
            SayDamage(code);
            m_damageTypeIsUpgrade = false;
            break;
        case ITEM_MOD_ARMOR_BY_LEVEL: {
            const int64_t gain = (int64_t{a} - b) * m_in.level / LEVEL_MAX;
            const CodedView armor = Text(TEXT_ITEM_STAT_ARMOR);
            Say(m_in.level ? Text(TEXT_ITEM_AMOUNT, armor, b + gain) : Text(TEXT_ITEM_RANGE, armor, b, a),
                HEAD, BASIC);
            When(Text(TEXT_ITEM_BY_LEVEL));
            break;
        }
        case ITEM_MOD_BAG_SLOTS: Say(Text(TEXT_ITEM_BAG_SLOTS, a), HEAD, BASIC); break;
        default: return false;
    }
    return true;
}

// Reads modifiers that depend on the item's requirement.
bool CItemComposer::ReadRequired(ItemCode code) {
    const uint32_t a = code.GetA();
    const bool hasRequirement = m_requiredAttrib != ATTRIB_NONE;
    const auto say = [&](CodedView text, ESection section, EColor color) {
        if (!hasRequirement) return;
        Say(text, section, color);
        RequireAttribute(m_requiredAttrib);
    };
    const auto sayHalved = [&](TextId stat) {
        When(Chance(a));
        Say(hasRequirement ? Text(TEXT_ITEM_HALVED_OF_ATTRIB, Text(stat), Attrib(m_requiredAttrib))
                           : Text(TEXT_ITEM_HALVED_OF_OWN_ATTRIB, Text(stat)));
    };
    switch (code.GetMod()) {
        case ITEM_MOD_REQUIRED_DAMAGE_RANGE:
            if (!hasRequirement) break;
            for (const uint32_t attribute : GetChoices(m_requiredAttrib)) SayDamage(code, attribute);
            m_damageTypeIsUpgrade = false;
            break;
        case ITEM_MOD_REQUIRED_ENERGY: {
            const CodedView line = Signed(TEXT_ITEM_STAT_ENERGY_OWN, code.GetSignedA());
            if (m_requiredAttrib != ATTRIB_OF_CASTER) {
                say(line, HEAD, BASIC);
                break;
            }
            for (const uint32_t attribute : GetChoices(m_requiredAttrib)) {
                Say(line, HEAD, BASIC);
                RequireAttribute(attribute);
                EndLine();
            }
            break;
        }
        case ITEM_MOD_REQUIRED_ARMOR: say(Amount(TEXT_ITEM_STAT_ARMOR, a), HEAD, BASIC); break;
        case ITEM_MOD_REQUIRED_HEALTH:
            say(Signed(TEXT_ITEM_STAT_HEALTH_OWN, code.GetSignedA()), HEAD, BASIC);
            break;
        case ITEM_MOD_REQUIRED_ARMOR_SIGNED:
            say(Signed(TEXT_ITEM_STAT_ARMOR, code.GetSignedA()), BODY, OF_ITEM);
            break;
        case ITEM_MOD_REQUIRED_QUICK_CAST: sayHalved(TEXT_ITEM_STAT_CASTING_TIME); break;
        case ITEM_MOD_REQUIRED_QUICK_RECHARGE: sayHalved(TEXT_ITEM_STAT_RECHARGE); break;
        case ITEM_MOD_REQUIRED_ATTRIB_BY_CHANCE:
            When(Chance(a));
            Say(Plus(Attrib(m_requiredAttrib), 1));
            break;
        default: return false;
    }
    return true;
}

bool CItemComposer::ReadArmor(ItemCode code) {
    const uint32_t a = code.GetA(), b = code.GetB();
    const auto sayInSteps = [&](std::initializer_list<uint32_t> steps, auto when) {
        for (const uint32_t step : steps) {
            Say(Plus(TEXT_ITEM_STAT_ARMOR, a));
            When(when(step));
            EndLine();
        }
    };
    switch (code.GetMod()) {
        case ITEM_MOD_ARMOR_VS_DAMAGE_TYPE:
            When(Text(TEXT_ITEM_IF_DAMAGE_TYPE, DamageType(a)));
            Say(Plus(TEXT_ITEM_STAT_ARMOR, b));
            break;
        case ITEM_MOD_ARMOR_VS_KIND:
            When(Text(TEXT_ITEM_IF_KIND, Text(ConstCharGetKindText(a))));
            Say(Plus(TEXT_ITEM_STAT_ARMOR, b));
            break;
        case ITEM_MOD_ENERGY_BY_PIECE: SayByPiece(TEXT_ITEM_PLUS.id, Text(TEXT_ITEM_STAT_ENERGY), b); break;
        case ITEM_MOD_HEALTH_BY_PIECE: SayByPiece(TEXT_ITEM_PLUS.id, Text(TEXT_ITEM_STAT_HEALTH), a); break;
        case ITEM_MOD_ABSORB_BY_PIECE:
        case ITEM_MOD_ABSORB_BY_PIECE_STACKING: SayByPiece(TEXT_ITEM_ABSORBS.id, DamageType(b), a); break;
        case ITEM_MOD_ARMOR_PER_BOON:
            sayInSteps({1, 3, 5}, [](uint32_t count) { return Text(TEXT_ITEM_IF_BOONS, count); });
            break;
        case ITEM_MOD_ARMOR_PER_RECHARGING:
            sayInSteps({1, 2, 3}, [](uint32_t count) { return Text(TEXT_ITEM_IF_RECHARGING, count); });
            break;
        case ITEM_MOD_ARMOR_PER_COMPANION:
            sayInSteps({1, 3, 5}, [](uint32_t count) { return Text(TEXT_ITEM_IF_COMPANIONS, count); });
            break;
        case ITEM_MOD_ARMOR_PER_WEAVER_ATTRIB:
            sayInSteps({ATTRIB_KNOTS, ATTRIB_FRAYING, ATTRIB_NEEDLEWORK, ATTRIB_LOOM},
                       [&](uint32_t attribute) { return Text(TEXT_ITEM_NEEDS, Attrib(attribute), b); });
            break;
        case ITEM_MOD_ARMOR_PER_SKILL_OF_TYPE:
            sayInSteps({1, 2, 3, 4}, [&](uint32_t count) {
                return Text(TEXT_ITEM_IF_TYPE_ON_BAR, Text(ItemNameGetTypeText(b)), count);
            });
            break;
        case ITEM_MOD_ARMOR_PER_WOUND:
            sayInSteps({80, 60, 40, 20}, [](uint32_t percent) {
                return Text(TEXT_ITEM_IF_BELOW, Text(TEXT_ITEM_STAT_HEALTH), percent);
            });
            break;
        default: return false;
    }
    return true;
}

void CItemComposer::SayDamage(ItemCode code, uint32_t attribute) {
    const CodedView damage = Text(TEXT_ITEM_STAT_BLOW);
    const uint32_t low = code.GetB(), high = code.GetA();
    if (m_damageType == CHAR_DAMAGES)
        Say(Text(TEXT_ITEM_RANGE, damage, low, high), HEAD, BASIC);
    else
        Say(Text(TEXT_ITEM_RANGE_OF_TYPE, damage, DamageType(m_damageType), low, high), HEAD,
            m_damageTypeIsUpgrade ? OF_ITEM : BASIC);
    if (attribute == ATTRIB_NONE) return;
    RequireAttribute(attribute);
    EndLine();
}

void CItemComposer::RequireAttribute(uint32_t attribute) { Require(Attrib(attribute), m_requiredRank); }

// The amount is multiplied by 3 for a coat, and by 2 for breeches. An upgrade shows all three values.
void CItemComposer::SayByPiece(TextId form, CodedView what, uint32_t amount) {
    const auto say = [&](uint32_t times) { Say(Text(form, what, times * amount)); };
    switch (m_in.type) {
        case ITEM_TYPE_BOOTS:
        case ITEM_TYPE_GLOVES:
        case ITEM_TYPE_HELM: return say(1);
        case ITEM_TYPE_LEGS: return say(2);
        case ITEM_TYPE_CHEST: return say(3);
        default: break;
    }
    uint32_t times = 3;
    for (const TextId piece : {TEXT_ITEM_ON_CHEST, TEXT_ITEM_ON_LEGS, TEXT_ITEM_ON_OTHERS}) {
        say(times--);
        When(Text(piece));
        EndLine();
    }
}
