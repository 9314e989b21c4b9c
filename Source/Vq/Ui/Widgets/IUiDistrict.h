// Shared by the district picker and its dialog. For this folder alone.
#pragma once

#include "Vq/Ui/Common/DistrictCounts.h"
#include "Vq/Ui/Widgets/UiCtlDistrict.h"

constexpr float DISTRICT_LIST_MAX_HEIGHT = 150;

// The regions that the player sees. Asia consists of several territories, each with its own language.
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
// The language that is spoken in the district.
uint32_t IUiDistrictGetShownLanguage(int32_t territory, uint32_t language);
bool IUiDistrictIsAccessible(int32_t territory);
// How many numbered districts the list shows; at least 1.
uint32_t IUiDistrictGetListedCount(const UiDistrict& district);

// The dialog. The parameter is the first choice. It destroys itself after OK or Cancel.
extern const TFrameProc<UiDistrict> UiCtlDistrictSelectProc;
constexpr uint32_t DISTRICT_SELECT_STYLE_TRAVEL = 0x1000;
inline constexpr TFrameNotify<UiDistrict> DISTRICT_SELECT_NOTIFY_OK;
inline constexpr TFrameNotify<> DISTRICT_SELECT_NOTIFY_CANCEL;
inline constexpr TFrameNotify<UiDistrict> DISTRICT_SELECT_NOTIFY_CHANGED;
