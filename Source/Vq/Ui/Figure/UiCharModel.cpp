#include "Vq/Ui/Figure/UiCharModel.h"

#include "Base/Rtl/Math.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Item/Cli/ItemCli.h"

namespace {

// The first letters of idle sequences' names, in order of preference.
std::string_view GetStances(uint32_t itemId) {
    switch (itemId ? ItemCliGetData(itemId).type : ITEM_TYPE_NONE) {
        case ITEM_TYPE_CLAWS:
        case ITEM_TYPE_HAMMER:
        case ITEM_TYPE_FOCUS:
        case ITEM_TYPE_SWORD: return "wstuhcr";
        case ITEM_TYPE_BOW: return "bswuhcr";
        case ITEM_TYPE_BUNDLE: return "phbuscr";
        case ITEM_TYPE_GLAIVE: return "hbwsucr";
        case ITEM_TYPE_ROD: return "rswcubh";
        case ITEM_TYPE_SHIELD: return "stuhbcr";
        case ITEM_TYPE_STAFF: return "crswuhb";
        case ITEM_TYPE_THROWN: return "tsrcubh";
        case ITEM_TYPE_KNIVES: return "dswtuhc";
        case ITEM_TYPE_FLAIL: return "yhcwsur";
        case ITEM_TYPE_JAVELIN: return "atrswch";
        default: return "usthbcr";
    }
}

uint32_t FindStance(const HModel& model, uint32_t itemId) {
    constexpr uint32_t lastResort = 0x33E46F23;
    char name[] = "?stdidl";
    for (const char letter : GetStances(itemId)) {
        name[0] = letter;
        if (const auto range = ModelGetSequenceRange(model, SndKeyFromName(name)); range.count)
            return range.first;
    }
    const ModelSequenceRange range = ModelGetSequenceRange(model, lastResort);
    return range.count ? range.first : 0;
}

bool IsHidden(uint32_t slot, uint32_t flags) {
    return (slot == ITEM_EQUIP_HELM && flags & UI_CHAR_MODEL_HIDE_HELM) ||
           (slot == ITEM_EQUIP_COSTUME && flags & UI_CHAR_MODEL_HIDE_COSTUME) ||
           (slot == ITEM_EQUIP_COSTUME_HAT && flags & UI_CHAR_MODEL_HIDE_COSTUME_HAT);
}

}  // namespace

void UiCharModelSetEquipSlot(const HComposite& composite, std::span<const uint32_t, ITEM_EQUIP_SLOTS> itemIds,
                             std::span<const uint16_t> dyes, uint32_t slot, uint32_t flags) {
    const auto getItem = [&](uint32_t at) { return ItemCliValidate(itemIds[at]) ? itemIds[at] : 0; };
    const auto show = [&](uint32_t at, uint32_t itemId) {
        CpsSetSlotItem(composite, at, itemId, itemId && !dyes.empty() ? dyes[at] : 0);
    };
    if (slot > ITEM_EQUIP_SECONDARY_HAND) return show(slot, IsHidden(slot, flags) ? 0 : getItem(slot));

    const uint32_t primary = getItem(ITEM_EQUIP_PRIMARY_HAND);
    const bool takesBothHands = primary && ItemCliGetData(primary).flags & ITEM_FLAG_TWO_HANDED;
    show(ITEM_EQUIP_SECONDARY_HAND, takesBothHands ? 0 : getItem(ITEM_EQUIP_SECONDARY_HAND));
    show(ITEM_EQUIP_PRIMARY_HAND, primary);
    const HModel model = CpsGetModel(composite);
    ModelPlaySequenceIndex(model, FindStance(model, primary ? primary : getItem(slot)),
                           MODEL_PLAY_CONTINUE | (flags & UI_CHAR_MODEL_CUT ? uint32_t{MODEL_PLAY_CUT} : 0));
}

struct CUiCharLights::Set {
    const HGrLightZone zone = GrLightZoneCreate(true);
    // Models that double their colours (modulate 2x) need half the light.
    const float strength = ModelGetModulate2x() ? 0.5f : 1;
    const HGrLight key = Add(0xD1A486, 0.347f, 0x626270, {0.219465f, -0.845841f, 0.484308f});
    const HGrLight fill = Add(0x7DCDFF, 0.323232f, 0, {0, -1, 0});

    HGrLight Add(uint32_t color, float intensity, uint32_t ambient, const Coord3f& direction) const {
        HGrLight light = GrLightCreate(GR_LIGHT_DIRECTIONAL, color, intensity * strength, zone);
        GrLightSetAmbientColor(light, ambient, strength);
        GrLightSetDirection(light, MathNormalize(direction));
        return light;
    }
};

CUiCharLights::CUiCharLights() {
    static std::weak_ptr<const Set> s_shared;
    m_set = s_shared.lock();
    if (!m_set) s_shared = m_set = std::make_shared<const Set>();
}

void CUiCharLights::Apply(std::span<const HGrModel> models) const {
    GrModelSetLightZone(models, m_set->zone);
}
