// Small things that all screens and panels share. On the interactive thread.
//
//     UiPlaySound(SOUND_CLICK);
//     Create(TERRITORY, CtlTextProc(TextEncodeId(UiGetKindText(NetGameClientGetTerritory()))));
#pragma once

#include "Base/File/FilePath.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

// Flushes the preferences, resets the chat, and logs the account out.
void UiLogOut();
// Sends changed preferences to the servers, and writes those of this computer. Call it before a connection is
// closed.
void UiFlushPreferences();

// TEXT_ID_NONE when the territory doesn't exist.
TextId UiGetKindText(int32_t territory);
constexpr bool UiIsRegionalTerritory(int32_t territory) {
    return territory == TERRITORY_CHINESE_SIMPLIFIED || territory == TERRITORY_CHINESE_SECOND_NETWORK;
}
// The district that the player chose last, as far as the mission has it. The district's number is 0.
UiDistrict UiGetPreferredDistrict(uint32_t mission);
// Whether the mission has only international districts.
bool UiIsInternationalOnly(uint32_t mission);

FileId UiGetSkillIconFileId(uint32_t skill, bool wantsLarge);

// With `isUnique` the sound isn't started again while it plays.
void UiPlaySound(const FilePath& name, bool isUnique = false);

// Preferences store a fraction as hundredths plus 1, and 0 for "not set".
constexpr float UiPrefToFloat(uint32_t value) { return (static_cast<float>(value) - 1) / 100; }
uint32_t UiFloatToPref(float value);
void UiPrefGetValueMapping(EPrefValue pref, uint32_t& first, uint32_t& second);

// For a part of the HUD that is anchored to edges alone when the player moves it.
constexpr uint32_t UI_STYLE_NEVER_CENTERED = 0x800;

// The parent's edges (FRAME_PLACE_LEFT and so on) that the rectangle is nearest to. An axis on which the
// middle is nearer than both edges has none, if `allowsCenter`.
uint32_t UiGetPlacementAnchors(const RectF& rect, Coord2f parentSize, bool allowsCenter);
