#include "Base/Rtl/Log.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Net/Cli/NetTerritory.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Common/UiLanguage.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Dialog/UiMsgBox.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/IUiDistrict.h"
#include "Vq/Ui/Widgets/UiJourney.h"

namespace {

CodedView GetName(const UiDistrict& district) {
    const EDistrictRegion region = IUiDistrictGetRegion(district.territory);
    const uint32_t language = IUiDistrictGetShownLanguage(district.territory, district.language);
    CodedView name = TextEncodeId(IUiDistrictGetRegionText(region));
    if (region != DISTRICT_REGION_INTERNATIONAL)
        name = TextEncodeId(TEXT_DISTRICT_NAME, name, TextEncodeId(LangGetNameText(language)));
    return TextEncodeId(TEXT_DISTRICT_ENTRY, name,
                        district.number ? TextEncodeId(TEXT_DISTRICT_NUMBER, district.number)
                                        : TextEncodeId(TEXT_DISTRICT_ANY));
}

// The player's last district that wasn't international.
UiDistrict GetHome(uint32_t mission) {
    const auto territory = PrefGetValue(PREF_VALUE_HOME_DISTRICT_TERRITORY);
    const UiDistrict stored = {mission, static_cast<int32_t>(territory),
                               PrefGetValue(PREF_VALUE_HOME_DISTRICT_LANGUAGE)};
    if (territory < TERRITORIES && IUiDistrictIsAccessible(stored.territory) &&
        NetTerritoryFilterLanguage(stored.territory, stored.language) == stored.language)
        return stored;
    const ENetTerritory own = NetGameClientGetTerritory();
    return {mission, own, NetTerritoryFilterLanguage(own, UiLanguageGetPreferred(LANGUAGE_USE_TEXT))};
}

bool HasOthers(const UiDistrict& current) {
    if (UiIsInternationalOnly(current.mission)) return false;
    for (int32_t territory = TERRITORY_INTERNATIONAL; territory < TERRITORIES; ++territory)
        if (NetIsDistrictTerritory(territory) && IUiDistrictIsAccessible(territory))
            for (const uint32_t language : NetTerritoryGetLanguages(territory))
                if (territory != current.territory || language != current.language) return true;
    return false;
}

// All entries of the list but the last, which opens the dialog.
TArray<UiDistrict> ListDistricts(const UiDistrict& current, const UiDistrict& shown) {
    TArray<UiDistrict> districts;
    const auto add = [&](const UiDistrict& district) {
        if (!std::ranges::count(districts, district)) districts.Add(district);
    };
    const auto [mission, territory, ownLanguage, ownNumber] = current;
    for (uint32_t number = 0; number <= IUiDistrictGetListedCount(current); ++number)
        districts.Add({mission, territory, ownLanguage, number});
    add(current);
    add(shown);
    for (const uint32_t language : NetTerritoryGetLanguages(territory))
        if (language == TEXT_LANGUAGE_ENGLISH || language == UiLanguageGetPreferred(LANGUAGE_USE_TEXT))
            add({mission, territory, language});
    if (!HasOthers(current)) return districts;

    if (territory == TERRITORY_INTERNATIONAL)
        add(GetHome(mission));
    else if (IUiDistrictIsAccessible(TERRITORY_INTERNATIONAL))
        add({mission, TERRITORY_INTERNATIONAL});
    return districts;
}

// A language without districts has no numbers: the server opens a district when somebody goes there.
UiDistrict WithoutUnknownNumber(UiDistrict district) {
    if (DistrictCountsGet(district.mission, district.territory, district.language) == 0u) district.number = 0;
    return district;
}

UiDistrict GetPlayersDistrict() {
    return {MissionCliGetMissionId(), NetGameClientGetDistrictTerritory(), MissionCliGetDistrictLanguage(),
            static_cast<uint32_t>(MissionCliGetDistrict())};
}

class CCtlDistrict final : public CFrameClass {
    enum { LIST, SELECTION_DIALOG, CONFIRMATION };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        Create(LIST, UiCtlDropListProc(), FRAME_STYLE_MEASURED);
        CtlDropListSetMaxHeight(Child(LIST), DISTRICT_LIST_MAX_HEIGHT);
        FrameRegisterMsg(m_frame, UI_MSG_DISTRICT_COUNTS);
        UpdateEnabled();
    }

    void OnFrameEnable(bool) override { UpdateEnabled(); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, FrameMeasure(Child(LIST), available).y};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f size = FrameMeasure(Child(LIST), layout.size);
        FrameSetPosSize(Child(LIST), {},
                        {HasStyle(UI_CTL_DISTRICT_STYLE_FULL_WIDTH) ? layout.size.x : size.x, size.y});
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LIST, CTL_DROPLIST_NOTIFY_OPENED, [&] { OnOpen(); });
        notify.On(LIST, CTL_DROPLIST_NOTIFY_SELECTED,
                  [&](size_t index) { OnSelect(CtlDropListGetItemData<UiDistrict>(Child(LIST), index)); });
        notify.On(SELECTION_DIALOG, DISTRICT_SELECT_NOTIFY_CHANGED,
                  [&](const UiDistrict& district) { Show(district); });
        notify.On(SELECTION_DIALOG, DISTRICT_SELECT_NOTIFY_OK,
                  [&](const UiDistrict& district) { Choose(district); });
        notify.On(SELECTION_DIALOG, DISTRICT_SELECT_NOTIFY_CANCEL, [&] { Release(); });
        notify.On(CONFIRMATION, DLG_MSG_NOTIFY_YES, [&] { Choose(m_shown); });
        notify.On(CONFIRMATION, DLG_MSG_NOTIFY_NO, [&] { Release(); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_DISTRICT_MSG_SET, [&](const UiDistrict& district) { SetCurrent(district); });
        msg.On(UI_MSG_DISTRICT_COUNTS, [&](const UiDistrictCounts& counts) {
            if (m_wait != WAIT_COUNTS || counts.mission != m_current.mission ||
                counts.territory != m_current.territory)
                return;
            SetWait(WAIT_NONE);
            Refill();
            CtlDropListOpen(Child(LIST));
        });
    }

private:
    enum EWait { WAIT_NONE, WAIT_COUNTS, WAIT_TRAVEL, WAIT_PLAYER };

    void SetCurrent(const UiDistrict& district) {
        if (district.mission >= MISSIONS || !NetIsDistrictTerritory(district.territory) ||
            district.language >= NET_LANGUAGES)
            return LogPrintf(LOG_ERROR, "There is no district of mission %u in territory %d and language %u",
                             district.mission, district.territory, district.language);
        if (std::exchange(m_current, district) == district) return;
        CtlDropListClose(Child(LIST));
        // If the list was waiting for an answer, that would be for the former district.
        SetWait(m_wait == WAIT_PLAYER ? WAIT_PLAYER : WAIT_NONE);
        Show(m_wait == WAIT_PLAYER ? m_shown : m_current);
    }

    void OnOpen() {
        CtlDropListClose(Child(LIST));
        if (DistrictCountsGetState(m_current.mission, m_current.territory) == DISTRICT_COUNTS_CURRENT) {
            Refill();
            return CtlDropListOpen(Child(LIST));
        }
        SetWait(WAIT_COUNTS);
        DistrictCountsRequest(m_current.mission, m_current.territory);
    }

    void OnSelect(const UiDistrict& district) {
        const bool travels = HasStyle(UI_CTL_DISTRICT_STYLE_TRAVEL);
        if (district.mission == MISSIONS) {
            Show({m_current.mission, m_current.territory, m_current.language});
            SetWait(WAIT_PLAYER);
            Create(SELECTION_DIALOG, UiCtlDistrictSelectProc(m_shown),
                   travels ? DISTRICT_SELECT_STYLE_TRAVEL : 0);
            return;
        }
        Show(district);
        if (!travels) return Choose(district);
        if (district == GetPlayersDistrict()) return;
        SetWait(WAIT_PLAYER);
        UiQuestionShow(m_frame, CONFIRMATION, TextEncodeId(TEXT_DISTRICT_CONFIRM));
    }

    void Choose(const UiDistrict& district) {
        const bool travels = HasStyle(UI_CTL_DISTRICT_STYLE_TRAVEL);
        SetWait(travels ? WAIT_TRAVEL : WAIT_NONE);
        travels ? FrameBroadcastMsg(UI_MSG_DISTRICT_TRAVEL, WithoutUnknownNumber(district))
                : FrameNotify(m_frame, UI_CTL_DISTRICT_NOTIFY_CHOSEN, WithoutUnknownNumber(district));
    }

    void Release() {
        SetWait(WAIT_NONE);
        Show(m_current);
    }

    void Show(const UiDistrict& district) {
        m_shown = district;
        Refill();
    }

    void Refill() {
        const FrameId list = Child(LIST);
        CtlDropListClear(list);
        for (const UiDistrict& district : ListDistricts(m_current, m_shown)) {
            CtlDropListAddItem(list, GetName(district), district);
            if (district == m_shown) CtlDropListSelect(list, CTL_DROPLIST_LAST);
        }
        if (HasOthers(m_current)) CtlDropListAddItem(list, TextEncodeId(TEXT_DISTRICT_OTHERS), UiDistrict{});
    }

    void SetWait(EWait wait) {
        m_wait = wait;
        UpdateEnabled();
    }
    void UpdateEnabled() {
        FrameEnable(Child(LIST),
                    FrameIsEnabled(m_frame) && m_wait == WAIT_NONE && m_current.mission != MISSIONS);
    }

    UiDistrict m_current, m_shown;
    EWait m_wait = WAIT_NONE;
    const UiJourneyWatch m_journeys = UiJourneyOnAbandoned([this] {
        if (m_wait == WAIT_TRAVEL) Release();
    });
};

}  // namespace

constinit const TFrameProc<> UiCtlDistrictProc = FrameProcOf<CCtlDistrict>("UiCtlDistrict");
