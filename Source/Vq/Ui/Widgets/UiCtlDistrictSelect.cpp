// The district picker's dialog, with three lists: region, language and number.
#include <map>

#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Net/Cli/NetTerritory.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Widgets/Assets.h"
#include "Vq/Ui/Widgets/IUiDistrict.h"

namespace {

constexpr struct TerritoryRow {
    int32_t territory;
    EDistrictRegion region;
    std::optional<uint32_t> ownLanguage;
} s_territories[] = {
    // Sorted as in the list of regions.
    {TERRITORY_AMERICA, DISTRICT_REGION_AMERICA, {}},
    {TERRITORY_EUROPE, DISTRICT_REGION_EUROPE, {}},
    {TERRITORY_KOREA, DISTRICT_REGION_ASIA, TEXT_LANGUAGE_KOREAN},
    {TERRITORY_CHINESE_TRADITIONAL, DISTRICT_REGION_ASIA, TEXT_LANGUAGE_CHINESE_TRADITIONAL},
    {TERRITORY_JAPAN, DISTRICT_REGION_ASIA, TEXT_LANGUAGE_JAPANESE},
    {TERRITORY_CHINESE_SECOND_NETWORK, DISTRICT_REGION_CHINA_SECOND, TEXT_LANGUAGE_CHINESE_SIMPLIFIED},
    {TERRITORY_CHINESE_SIMPLIFIED, DISTRICT_REGION_CHINA, TEXT_LANGUAGE_CHINESE_SIMPLIFIED},
    {TERRITORY_INTERNATIONAL, DISTRICT_REGION_INTERNATIONAL, {}},
};

const TerritoryRow& GetRow(int32_t territory) {
    ASSERT(NetIsDistrictTerritory(territory));
    return *std::ranges::find(s_territories, territory, &TerritoryRow::territory);
}

class CDistrictSelect final : public CUiPanel {
    enum : uint32_t { OK, CANCEL, NUMBERS, LANGUAGE_LIST, REGIONS };
    static constexpr float GAP = 8;

public:
    static FrameRecipe Base(const UiDistrict&, uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP | FRAME_STYLE_MODAL;
        return UiCtlDlgProc();
    }

    void OnFrameCreate(const UiDistrict& district) {
        m_first = m_choice = district;
        AddButton(OK, HasStyle(DISTRICT_SELECT_STYLE_TRAVEL) ? TEXT_TRAVEL.id : TEXT_ACCEPT.id,
                  {.styles = CTL_BTN_STYLE_DEFAULT, .classFlags = UI_CTL_BTN_MIN_WIDTH_100});
        AddButton(CANCEL, TEXT_CANCEL,
                  {.styles = CTL_BTN_STYLE_CANCEL, .classFlags = UI_CTL_BTN_MIN_WIDTH_100});
        for (const uint32_t list : {REGIONS, LANGUAGE_LIST, NUMBERS})
            Create(list, UiCtlDropListProc(), FRAME_STYLE_MEASURED);
        CtlDropListSetMaxHeight(Child(NUMBERS), DISTRICT_LIST_MAX_HEIGHT);
        FrameRegisterMsg(m_frame, UI_MSG_DISTRICT_COUNTS);
        FillLists();
    }

    void Arrange(CFrameMargins& margins) override {
        m_rowWidth = UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(OK)}, GAP).GetOccupied().x;
        // The lists' widths never shrink, so that the dialog keeps its size when they are refilled.
        for (const uint32_t list : {NUMBERS, LANGUAGE_LIST, REGIONS}) {
            float& width = m_widths[list - NUMBERS];
            width = std::max(width, FrameMeasureUnbounded(Child(list)).x);
            const uint32_t place = list == REGIONS && !margins.IsMeasuring()
                                       ? FRAME_MARGINS_FILL_X
                                       : FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X;
            if (margins.IsMeasuring() || FrameIsShown(Child(list)))
                margins.Place(Child(list), place | FRAME_MARGINS_TOP, {.width = FrameAtLeast(width)});
        }
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure(available, desired);
        desired.x = std::max(desired.x, m_rowWidth);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(OK, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, DISTRICT_SELECT_NOTIFY_OK, m_choice);
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, DISTRICT_SELECT_NOTIFY_CANCEL);
            FrameDestroy(m_frame);
        });
        notify.On(CTL_DROPLIST_NOTIFY_SELECTED, [&](size_t index) {
            m_choice = CtlDropListGetItemData<UiDistrict>(notify.frame, index);
            FillLists();
            FrameNotify(m_frame, DISTRICT_SELECT_NOTIFY_CHANGED, m_choice);
        });
        notify.On(NUMBERS, CTL_DROPLIST_NOTIFY_OPENED, [&] {
            if (DistrictCountsGetState(m_choice.mission, m_choice.territory) == DISTRICT_COUNTS_CURRENT)
                return;
            CtlDropListClose(Child(NUMBERS));
            m_isWaiting = true;
            FillLists();
            DistrictCountsRequest(m_choice.mission, m_choice.territory);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_DISTRICT_COUNTS, [&](const UiDistrictCounts& counts) {
            if (counts.mission != m_choice.mission || counts.territory != m_choice.territory) return;
            const bool wasWaiting = std::exchange(m_isWaiting, false);
            FillLists();
            if (wasWaiting) CtlDropListOpen(Child(NUMBERS));
        });
    }

private:
    // An entry's data is the district that becomes the choice.
    void FillLists() {
        for (const uint32_t list : {REGIONS, LANGUAGE_LIST, NUMBERS}) CtlDropListClear(Child(list));
        const EDistrictRegion region = IUiDistrictGetRegion(m_choice.territory);
        std::optional<EDistrictRegion> previous;
        for (const TerritoryRow& row : s_territories)
            if (IsOffered(row.territory) && std::exchange(previous, row.region) != row.region)
                Add(REGIONS, TextEncodeId(IUiDistrictGetRegionText(row.region)), ChooseIn(row.region),
                    row.region == region);

        for (const auto& [language, district] : ListLanguages(region))
            Add(LANGUAGE_LIST, GetLanguageName(language), district, language == GetShownLanguage());
        FrameShow(Child(LANGUAGE_LIST), region != DISTRICT_REGION_INTERNATIONAL);

        const uint32_t count = IUiDistrictGetListedCount(m_choice);
        for (uint32_t number = 0; number <= count; ++number) AddNumber(number);
        if (m_choice.number > count) AddNumber(m_choice.number);

        for (const uint32_t list : {REGIONS, LANGUAGE_LIST, NUMBERS})
            FrameEnable(Child(list), !m_isWaiting && CtlDropListGetCount(Child(list)) > 1);
        FrameInvalidateLayout(m_frame);
    }

    void Add(uint32_t list, CodedView text, const UiDistrict& district, bool isSelected) {
        CtlDropListAddItem(Child(list), text, district);
        if (isSelected) CtlDropListSelect(Child(list), CTL_DROPLIST_LAST);
    }
    void AddNumber(uint32_t number) {
        Add(NUMBERS, number ? TextEncodeId(TEXT_DISTRICT_NUMBER, number) : TextEncodeId(TEXT_DISTRICT_ANY),
            {m_choice.mission, m_choice.territory, m_choice.language, number}, number == m_choice.number);
    }
    static CodedView GetLanguageName(uint32_t language) { return TextEncodeId(LangGetNameText(language)); }

    // A server may have put the player into a territory that he couldn't choose.
    bool IsOffered(int32_t territory) const {
        return territory == m_first.territory || IUiDistrictIsAccessible(territory);
    }
    uint32_t GetShownLanguage() const {
        return IUiDistrictGetShownLanguage(m_choice.territory, m_choice.language);
    }

    // The region's districts by shown language.
    std::map<uint32_t, UiDistrict> ListLanguages(EDistrictRegion region) const {
        std::map<uint32_t, UiDistrict> districts;
        for (const TerritoryRow& row : s_territories)
            if (row.region == region && IsOffered(row.territory))
                for (const uint32_t language : NetTerritoryGetLanguages(row.territory))
                    districts[row.ownLanguage.value_or(language)] = {m_choice.mission, row.territory,
                                                                     language};
        return districts;
    }
    // Keeps the language if the region has it.
    UiDistrict ChooseIn(EDistrictRegion region) const {
        const auto districts = ListLanguages(region);
        const auto same = districts.find(GetShownLanguage());
        return (same == districts.end() ? districts.begin() : same)->second;
    }

    UiDistrict m_first, m_choice;
    bool m_isWaiting = false;
    std::array<float, 3> m_widths = {};
    float m_rowWidth = 0;
};

}  // namespace

constinit const TFrameProc<UiDistrict> UiCtlDistrictSelectProc =
    FrameProcOf<CDistrictSelect>("UiCtlDistrictSelect");

EDistrictRegion IUiDistrictGetRegion(int32_t territory) { return GetRow(territory).region; }

TextId IUiDistrictGetRegionText(EDistrictRegion region) {
    switch (region) {
        case DISTRICT_REGION_AMERICA: return TEXT_REGION_AMERICA;
        case DISTRICT_REGION_EUROPE: return TEXT_REGION_EUROPE;
        case DISTRICT_REGION_INTERNATIONAL: return TEXT_REGION_INTERNATIONAL;
        default: return TEXT_REGION_ASIA;
    }
}

uint32_t IUiDistrictGetShownLanguage(int32_t territory, uint32_t language) {
    return GetRow(territory).ownLanguage.value_or(language);
}

bool IUiDistrictIsAccessible(int32_t territory) {
    return NetTerritorySameRegion(NetGameClientGetTerritory(), territory);
}

uint32_t IUiDistrictGetListedCount(const UiDistrict& district) {
    return std::max(DistrictCountsGet(district.mission, district.territory, district.language).value_or(0),
                    1u);
}
