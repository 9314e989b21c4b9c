// What the district picker shares with its dialog.
#pragma once

#include "Vq/Ui/Common/DistrictCounts.h"
#include "Vq/Ui/Widgets/UiCtlDistrict.h"

constexpr float DISTRICT_LIST_MAX_HEIGHT = 150;

// Territories as the player sees them: Asia is several, each with a language of its own.
enum EDistrictRegion : uint32_t {
    DISTRICT_REGION_AMERICA,
    DISTRICT_REGION_CHINA_SECOND,
    DISTRICT_REGION_CHINA,
    DISTRICT_REGION_ASIA,
    DISTRICT_REGION_EUROPE,
    DISTRICT_REGION_INTERNATIONAL,
};
EDistrictRegion IUiDistrictGetRegion(int32_t territory);
TextId IUiDistrictGetRegionText(EDistrictRegion region);
// What is spoken in a district of that language.
uint32_t IUiDistrictGetShownLanguage(int32_t territory, uint32_t language);
bool IUiDistrictIsAccessible(int32_t territory);
// How many numbered ones are listed: at least one.
uint32_t IUiDistrictGetListedCount(const UiDistrict& district);

// The dialog, from its first choice. It destroys itself after OK or Cancel.
extern const TFrameProc<UiDistrict> UiCtlDistrictSelectProc;
constexpr uint32_t DISTRICT_SELECT_STYLE_TRAVEL = 0x1000;
inline constexpr TFrameNotify<UiDistrict> DISTRICT_SELECT_NOTIFY_OK{84};
inline constexpr TFrameNotify<> DISTRICT_SELECT_NOTIFY_CANCEL{85};
inline constexpr TFrameNotify<UiDistrict> DISTRICT_SELECT_NOTIFY_CHANGED{86};
