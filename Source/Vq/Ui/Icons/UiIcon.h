// Textures of items' and skills' icons, cached until the frame engine stops. On the interactive thread.
//
//     const HGrTexture icon = UiIconGetItemImage(itemId);
//
//     m_skills = UiIconCreateOverlay(1, UI_ICON_LIST_COLOR);
//     UiIconBuildOverlayModel(m_skills, 0, skillId, isReady ? 0 : UI_ICON_GREYED);
#pragma once

#include "Engine/Frame/Art/FrameImageList.h"
#include "Engine/Frame/Msg/FrameMsg.h"

// The ids must not be 0.
HGrTexture UiIconGetItemImage(uint32_t itemId);
HGrTexture UiIconGetPvpItemImage(uint32_t pvpIndex, uint16_t dye);
HGrTexture UiIconGetUnlockImage(uint32_t unlockIndex);

// For an item whose look has changed. UiIconReleaseItem also broadcasts UI_MSG_ITEM_ICON_CHANGED.
inline constexpr TFrameMsg<uint32_t> UI_MSG_ITEM_ICON_CHANGED;
void UiIconReleaseItem(uint32_t itemId);
void UiIconDropItem(uint32_t itemId);
// Clears the caches, as when item ids are about to stand for other items.
void UiIconShutdown();

// Skills' icons: 56 × 56, with a frame in a second layer

// The five frames. They are loaded when first needed; a screen may call this to load them early.
HFrameImageList UiIconCreateSkillOverlays();

// Icons in their own colours. Otherwise they are monochrome, to be tinted by the model's colour.
constexpr uint32_t UI_ICON_LIST_COLOR = 0x1;
// An image list with `imageCount` images for the two functions below to compose into.
HFrameImageList UiIconCreateOverlay(uint32_t imageCount, uint32_t listFlags);

constexpr uint32_t UI_ICON_GREYED = 0x1;
constexpr uint32_t UI_ICON_UNKNOWN = 0x4;  // a question mark instead of the skill
constexpr uint32_t UI_ICON_MARK_HARMFUL = 0x8, UI_ICON_MARK_HELPFUL = 0x10;
// Skill 0 is an empty slot.
void UiIconBuildOverlayModel(const HFrameImageList& list, uint32_t index, uint32_t skillId, uint32_t flags);
// Puts any picture into a skill's frame.
void UiIconSetOverlayImage(const HFrameImageList& list, uint32_t index, const FilePath& file);
