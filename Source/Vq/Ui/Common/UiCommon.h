// Small things that all screens and panels share. On the interactive thread.
//
//     UiPlaySound(SOUND_CLICK);
//     Create(TERRITORY, CtlTextProc(TextEncodeId(UiGetKindText(NetGameClientGetTerritory()))));
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

// Hands the player's latest preferences to the servers, and logs the account out.
void UiLogOut();
// Only the first: before a connection is closed.
void UiFlushPreferences();

// The name of a territory; TEXT_ID_NONE for what is none.
TextId UiGetKindText(int32_t territory);
constexpr bool UiIsRegionalTerritory(int32_t territory) {
    return territory == TERRITORY_CHINESE_SIMPLIFIED || territory == TERRITORY_CHINESE_SECOND_NETWORK;
}
// Where the player was last, as far as that exists for the mission. Its number is 0.
UiDistrict UiGetPreferredDistrict(uint32_t mission);
// Some places have only international districts.
bool UiIsInternationalOnly(uint32_t mission);

FileId UiGetSkillIconFileId(uint32_t skill, bool wantsLarge);

// A unique one isn't started while it still plays.
void UiPlaySound(const FilePath& name, bool isUnique = false);

// Preferences keep 0 for "not set", and hundredths above that.
constexpr float UiPrefToFloat(uint32_t value) { return (static_cast<float>(value) - 1) / 100; }
uint32_t UiFloatToPref(float value);
void UiPrefGetValueMapping(EPrefValue pref, uint32_t& first, uint32_t& second);

// The parent's edges (FRAME_PLACE_LEFT and so on) that a rectangle in it is nearest to. Where its middle is
// nearer still to the parent's, and that is allowed, the axis has none.
uint32_t UiGetPlacementAnchors(const RectF& rect, Coord2f parentSize, bool allowsCenter);
