#include "Vq/Ui/Icons/UiIcon.h"

#include "Engine/Frame/FrameClass.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Icons/Assets.h"
#include "Vq/Ui/Icons/IconCache.h"

namespace {

constexpr Coord2u SKILL_SIZE = {56, 56}, SKILL_MARGIN = {4, 4};
constexpr uint32_t SOURCE_FLAGS = GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_ENABLE_MODIFICATION;
enum EOverlay : uint32_t {
    OVERLAY_SKILL,
    OVERLAY_EMPTY,
    OVERLAY_ELITE,
    OVERLAY_HARMFUL,
    OVERLAY_HELPFUL,
    OVERLAYS
};

struct Icons {
    static constexpr size_t ITEMS_MAX = 89, SKILLS_MAX = 64;
    CIconCache items{ITEMS_MAX}, pvpItems{ITEMS_MAX}, unlocks{ITEMS_MAX}, skills{SKILLS_MAX};
    HFrameImageList overlays;
    HGrTexture unknownSkill;
};
Icons& GetIcons() { return FrameGetShared<Icons>(); }

void CopyOverlay(const HFrameImageList& list, uint32_t index, EOverlay overlay) {
    const uint32_t blend = overlay >= OVERLAY_ELITE ? uint32_t{FRAME_IMAGE_BLEND} : 0;
    FrameImageListCopyImage(list, index, UiIconCreateSkillOverlays(), overlay,
                            FRAME_IMAGE_SECOND_LAYER | blend);
}

void SetFramed(const HFrameImageList& list, uint32_t index, const HGrTexture& picture, Coord2u origin = {}) {
    FrameImageListSetImage(list, index, picture, origin);
    CopyOverlay(list, index, OVERLAY_SKILL);
}

}  // namespace

HGrTexture UiIconGetItemImage(uint32_t itemId) {
    ASSERT(itemId);
    return GetIcons().items.Get(itemId, [&] { return CpsLoadItemUiTexture(itemId); });
}

HGrTexture UiIconGetPvpItemImage(uint32_t pvpIndex, uint16_t dye) {
    ASSERT(pvpIndex);
    return GetIcons().pvpItems.Get(uint64_t{pvpIndex} << 16 | dye, [&] {
        const ItemPvpItem& item = ConstItemPvpGetItem(pvpIndex);
        return CpsLoadDyedUiTexture(item.fileId, item.flags, dye, item.material);
    });
}

HGrTexture UiIconGetUnlockImage(uint32_t unlockIndex) {
    ASSERT(unlockIndex);
    return GetIcons().unlocks.Get(unlockIndex, [&] {
        const ItemPvpUnlock& unlock = ConstItemPvpGetUnlock(unlockIndex);
        return CpsLoadFlaggedUiTexture(unlock.fileId, unlock.flags);
    });
}

void UiIconReleaseItem(uint32_t itemId) {
    UiIconDropItem(itemId);
    FrameBroadcastMsg(UI_MSG_ITEM_ICON_CHANGED, itemId);
}

void UiIconDropItem(uint32_t itemId) { GetIcons().items.Drop(itemId); }

void UiIconShutdown() { GetIcons() = Icons(); }

HFrameImageList UiIconCreateSkillOverlays() {
    HFrameImageList& overlays = GetIcons().overlays;
    if (!overlays)
        overlays = FrameImageListCreateFromArt({}, SKILL_SIZE, PICTURE_SKILL_OVERLAYS.dims,
                                               PICTURE_SKILL_OVERLAYS, OVERLAYS);
    return overlays;
}

HFrameImageList UiIconCreateOverlay(uint32_t imageCount, uint32_t listFlags) {
    const bool hasColor = listFlags & UI_ICON_LIST_COLOR;
    const HFrameImageList list =
        FrameImageListCreate(hasColor ? FrameImageLayer{GR_FORMAT_DXT1}
                                      : FrameImageLayer{GR_FORMAT_DXTL, GR_TEXOP_LOAD, GR_TEXFLAG_DXTL},
                             SKILL_SIZE);
    FrameImageListAddLayer(list, {.texFlags = hasColor ? uint32_t{GR_TEXFLAG_FADED} : 0});
    FrameImageListSetMaterialFlags(list, GR_MATERIAL_INTERFACE | GR_MATERIAL_WAIT_FOR_TEXTURES,
                                   GR_SORT_DEFAULT);
    for (uint32_t i = 0; i < imageCount; ++i) FrameImageListAllocIndex(list);
    return list;
}

void UiIconBuildOverlayModel(const HFrameImageList& list, uint32_t index, uint32_t skillId, uint32_t flags) {
    Icons& icons = GetIcons();
    if (flags & UI_ICON_UNKNOWN) {
        if (!icons.unknownSkill)
            icons.unknownSkill = GrTextureCreateFromFile(PICTURE_SKILL_UNKNOWN, SOURCE_FLAGS);
        SetFramed(list, index, icons.unknownSkill);
    } else if (skillId) {
        const auto load = [&] {
            return GrTextureCreateFromFile(UiGetSkillIconFileId(skillId, false), SOURCE_FLAGS);
        };
        SetFramed(list, index, icons.skills.Get(skillId, load), SKILL_MARGIN);
        if (ConstSkillGetData(skillId).flags & SKILLFLAG_ELITE) CopyOverlay(list, index, OVERLAY_ELITE);
    } else {
        CopyOverlay(list, index, OVERLAY_EMPTY);
    }
    if (flags & UI_ICON_MARK_HELPFUL) CopyOverlay(list, index, OVERLAY_HELPFUL);
    if (flags & UI_ICON_MARK_HARMFUL) CopyOverlay(list, index, OVERLAY_HARMFUL);
    if (flags & UI_ICON_GREYED) {
        const HGrTexture grey = FrameImageListCreateTexture(list, index).texture;
        GrTextureAdjust(grey, {.saturation = 0.25f});
        FrameImageListSetImage(list, index, grey);
    }
}

void UiIconSetOverlayImage(const HFrameImageList& list, uint32_t index, const FilePath& file) {
    ASSERT(!file.IsEmpty());
    SetFramed(list, index, GrTextureCreateFromFile(file, SOURCE_FLAGS));
}
