#include "Vq/Ui/Common/UiCommon.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Download/Download.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Net/Cli/NetTerritory.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Screen/UiScreens.h"

void UiFlushPreferences() {
    if (const auto written = PrefFlush(); !written)
        LogPrintf(LOG_PLAYER, "The preferences can't be saved: %s", written.Error());
    DownloadFlushArchive();
}

void UiLogOut() {
    UiFlushPreferences();
    ChatReset();
    NetGameClientLogout();
}

TextId UiGetKindText(int32_t territory) {
    switch (territory) {
        case TERRITORY_INTERNATIONAL: return TEXT_TERRITORY_INTERNATIONAL;
        case TERRITORY_AMERICA: return TEXT_TERRITORY_AMERICA;
        case TERRITORY_KOREA: return TEXT_TERRITORY_KOREA;
        case TERRITORY_EUROPE: return TEXT_TERRITORY_EUROPE;
        case TERRITORY_CHINESE_TRADITIONAL: return TEXT_TERRITORY_CHINESE_TRADITIONAL;
        case TERRITORY_JAPAN: return TEXT_TERRITORY_JAPAN;
        case TERRITORY_CHINESE_SIMPLIFIED:
        case TERRITORY_CHINESE_SECOND_NETWORK: return TEXT_TERRITORY_CHINESE_SIMPLIFIED;
        default: return TEXT_ID_NONE;
    }
}

bool UiIsInternationalOnly(uint32_t mission) {
    return ConstMissionGetClientData(mission).type == MISSION_TYPE_INTERNATIONAL &&
           NetTerritorySameRegion(NetGameClientGetTerritory(), TERRITORY_INTERNATIONAL);
}

UiDistrict UiGetPreferredDistrict(uint32_t mission) {
    ASSERT(mission < MISSIONS);
    const auto isHome = [](int32_t territory) { return territory >= 0 && territory < TERRITORIES; };
    auto territory = static_cast<int32_t>(PrefGetValue(PREF_VALUE_DISTRICT_TERRITORY));
    if (!isHome(territory)) territory = NetGameClientGetDistrictTerritory();
    if (!isHome(territory)) territory = NetGameClientGetTerritory();

    uint32_t language = PrefGetValue(PREF_VALUE_DISTRICT_LANGUAGE);
    if (NetTerritoryFilterLanguage(territory, language) != language)
        language = MissionCliGetDistrictLanguage();
    if (UiIsInternationalOnly(mission)) territory = TERRITORY_INTERNATIONAL;
    return {mission, territory, NetTerritoryFilterLanguage(territory, language)};
}

FileId UiGetSkillIconFileId(uint32_t skill, bool wantsLarge) {
    const SkillData& data = ConstSkillGetData(skill);
    const bool isLarge = wantsLarge && FeatureEnabled(FEATURE_HD_UI) && PrefGetFlag(PREF_FLAG_HD_UI);
    if (isLarge && data.largeIcon) return data.largeIcon;
    return data.regionalIcon && UiIsRegionalTerritory(NetGameClientGetTerritory()) ? data.regionalIcon
                                                                                   : data.icon;
}

void UiPlaySound(const FilePath& name, bool isUnique) {
    SndPlay(name,
            SND_TYPE_INTERFACE | SND_FLAG_NO_HANDLE | SND_FLAG_PRIORITY | (isUnique ? SND_FLAG_UNIQUE : 0u));
}

uint32_t UiFloatToPref(float value) { return MathRoundToUnsigned(value * 100) + 1; }

void UiPrefGetValueMapping(EPrefValue pref, uint32_t& first, uint32_t& second) {
    first = second = 0;
    const UiScreens& screens = UiScreensGet();
    if (pref != PREF_VALUE_LAST_LOGIN_METHOD) {
        if (screens.mapGamePref) screens.mapGamePref(pref, first, second);
    } else if (screens.mapLoginMethod) {
        screens.mapLoginMethod(first, second);
    }
}

uint32_t UiGetPlacementAnchors(const RectF& rect, Coord2f parentSize, bool allowsCenter) {
    const auto choose = [&](float from, float to, float length, uint32_t low, uint32_t high) {
        const float center = (from + to) / 2, toCenter = std::abs(center - length / 2);
        if (allowsCenter && toCenter < std::min(std::abs(center), std::abs(length - center))) return 0u;
        return std::abs(from) <= std::abs(length - to) ? low : high;
    };
    return choose(rect.x0, rect.x1, parentSize.x, FRAME_PLACE_LEFT, FRAME_PLACE_RIGHT) |
           choose(rect.y0, rect.y1, parentSize.y, FRAME_PLACE_BOTTOM, FRAME_PLACE_TOP);
}
