// The page of parties that look for company, in a group for each category.
#include <tuple>

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Lang/Lang.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtSearchPage.h"
#include "Vq/Ui/Game/Party/PtUtil.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

bool IsOwn(const PartySearchEntry& advert) { return advert.id == PartyCliSearchGetOwnId(); }

// The requests between the player's party and another. They choose the picture in front of the row.
enum ERequest : uint32_t { REQUEST_IN, REQUEST_OUT, REQUEST_BOTH, REQUEST_NONE };
ERequest GetRequest(uint32_t advert) {
    const bool isIncoming = PartyCliSearchTestIncoming(advert),
               isOutgoing = PartyCliSearchTestOutgoing(advert);
    if (isIncoming && isOutgoing) return REQUEST_BOTH;
    return isIncoming ? REQUEST_IN : isOutgoing ? REQUEST_OUT : REQUEST_NONE;
}

// Texts

CodedView GetLeaderText(const PartySearchEntry& advert) {
    return TextEncodeId(TEXT_PT_MEMBER,
                        GmPosseProfessionText({advert.primary, advert.secondary, advert.level}),
                        advert.leaderName.View());
}

// The text's colour says whether the player's party could join.
CodedView GetSizeText(const PartySearchEntry& advert, bool isTip) {
    constexpr TextId texts[3][3] = {
        {TEXT_PT_ADVERT_SIZE.id, TEXT_PT_ADVERT_SIZE_HEROES_TIP.id, TEXT_PT_ADVERT_SIZE_HEROES.id},
        {TEXT_PT_ADVERT_FILLS.id, TEXT_PT_ADVERT_FILLS_HEROES_TIP.id, TEXT_PT_ADVERT_FILLS_HEROES.id},
        {TEXT_PT_ADVERT_EXCEEDS.id, TEXT_PT_ADVERT_EXCEEDS_HEROES_TIP.id, TEXT_PT_ADVERT_EXCEEDS_HEROES.id}};
    const uint32_t together = PtPartyGetSizeNoHenchmen(PARTY_OWN) + advert.memberCount,
                   most = PtGetMaxPartySize();
    const uint32_t row = IsOwn(advert) || together < most ? 0 : together == most ? 1 : 2;
    const uint32_t column = !advert.heroCount ? 0 : isTip ? 1 : 2;
    return TextEncodeId(texts[row][column], advert.memberCount, most, advert.heroCount);
}

CodedView GetDistrictText(const PartySearchEntry& advert, bool isTip) {
    const bool isHere = !IsOwn(advert) && advert.district == MissionCliGetDistrict() &&
                        advert.language == MissionCliGetDistrictLanguage();
    const bool isEuropean = PtIsAccountEuropean();
    if (isHere) return TextEncodeId(isEuropean ? TEXT_PT_ADVERT_HERE_IN : TEXT_PT_ADVERT_HERE);
    if (!isEuropean) return TextEncodeId(TEXT_PT_ADVERT_DISTRICT, uint32_t{advert.district});
    const TextId known = isTip ? LangGetNameText(advert.language) : LangGetShortNameText(advert.language);
    const CodedView language = TextEncodeId(known == TEXT_ID_NONE ? TEXT_ID_UNKNOWN : known);
    return TextEncodeId(TEXT_PT_ADVERT_DISTRICT_IN, language, uint32_t{advert.district});
}

// Returns markup.
CodedView GetDescriptionText(const PartySearchEntry& advert) {
    const std::u16string description = PtSearchGetDescription(advert);
    const CodedView said =
        description.empty() ? TextEncodeId(TEXT_ID_EMPTY) : TextEncodeId(TEXT_PT_ADVERT_SAYS, description);
    if (!(advert.flags & PARTY_SEARCH_FLAG_HARD_MODE)) return said;
    if (IsOwn(advert)) return TextEncodeId(TEXT_PT_ADVERT_OWN_HARD, said);
    return TextEncodeId(PartyCliIsHardMode() ? TEXT_PT_ADVERT_HARD_TOO : TEXT_PT_ADVERT_HARD, said);
}

class CPartyTip final : public UiTip {
public:
    explicit CPartyTip(uint32_t id) : m_id(id) {}

    CodedString GetText() override {
        const PartySearchEntry* advert = PartyCliSearchGet(m_id);
        if (!advert) return CodedString(TextEncodeId(TEXT_ID_EMPTY));
        CodedString text(GetLeaderText(*advert));
        const auto add = [&](CodedView line) {
            TextAppendId(text, TEXT_ID_LINE_BREAK);
            TextAppendCoded(text, line);
        };
        constexpr TTextId<0, 1> requests[] = {TEXT_PT_ADVERT_ASKS_YOU, TEXT_PT_ADVERT_ASKED,
                                              TEXT_PT_ADVERT_BOTH_ASKED};
        if (const ERequest request = GetRequest(m_id); request != REQUEST_NONE)
            add(TextEncodeId(requests[request], advert->leaderName.View()));
        add(TextEncodeId(TEXT_ID_EMPTY));
        add(TextEncodeId(TEXT_PT_ADVERT_TIP_SIZE, GetSizeText(*advert, true)));
        add(TextEncodeId(TEXT_PT_ADVERT_TIP_DISTRICT, GetDistrictText(*advert, true)));
        if (const CodedView said = GetDescriptionText(*advert); said != TextEncodeId(TEXT_ID_EMPTY))
            add(said);
        return text;
    }
    bool OnMessage(FrameMsg&) override { return true; }
    TArray<FrameMsgId> GetMessages() override {
        return {&UI_MSG_PARTY_SEARCH_ENTRY_CHANGED, &UI_MSG_PARTY_SEARCH_REQUEST_IN,
                &UI_MSG_PARTY_SEARCH_REQUEST_OUT, &UI_MSG_PARTY_SEARCH_REQUEST_CLEARED,
                &UI_MSG_MARKUP_REFRESH};
    }

private:
    const uint32_t m_id;
};

// The columns of the list, equally wide in the rows and in the heading.

enum : uint32_t { LEADER, SIZE, DISTRICT, DESCRIPTION };
constexpr float MARGIN = 4, GAP = 2;
constexpr Coord2f REQUEST_SIZE = {32, 16};

void PlaceColumns(CFrameMargins& margins, FrameId frame) {
    constexpr float widths[] = {200, 50, 60};
    constexpr uint32_t side = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
    margins.Shrink(MARGIN, FRAME_MARGINS_RIGHT);
    margins.Shrink(MARGIN + REQUEST_SIZE.x + GAP, FRAME_MARGINS_LEFT);
    for (uint32_t column = LEADER; const float width : widths) {
        margins.Place(FrameGetChild(frame, column++), side, {FrameExactly(width)});
        margins.Shrink(GAP, FRAME_MARGINS_LEFT);
    }
    margins.Place(FrameGetChild(frame, DESCRIPTION), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
}

class CHeading final : public CUiPanel {
    enum { LINE = DESCRIPTION + 1 };

public:
    void OnFrameCreate() {
        constexpr std::pair<TextId, uint32_t> titles[] = {{TEXT_PT_SEARCH_LEADER, 0},
                                                          {TEXT_PT_SEARCH_SIZE, CTLTEXT_STYLE_CENTER},
                                                          {TEXT_PT_SEARCH_DISTRICT, CTLTEXT_STYLE_CENTER},
                                                          {TEXT_PT_SEARCH_DESCRIPTION, 0}};
        for (uint32_t column = LEADER; const auto& [title, styles] : titles)
            AddText(column++, title, {.color = UI_COLOR_GOLD, .styles = styles | CTLTEXT_STYLE_SINGLE_LINE});
        Create(LINE, UiCtlSeparatorProc(), FRAME_STYLE_MEASURED);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, FrameGetFontHeight(m_frame) + 6};
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceBottomRow(Child(LINE));
        PlaceColumns(margins, m_frame);
    }
};
constinit const TFrameProc<> HeadingProc = FrameProcOf<CHeading>("PtSearchPartyHeading");

// All that a row depends on.
struct Shown {
    TMsgText<32> description;
    TMsgText<20> leaderName;
    std::array<uint32_t, 17> numbers;

    bool operator==(const Shown&) const = default;
};
Shown GetShown(const PartySearchEntry& advert) {
    return {advert.description,
            advert.leaderName,
            {advert.memberCount, advert.heroCount, advert.district, advert.language, advert.flags,
             *advert.primary, *advert.secondary, advert.level, GetRequest(advert.id), IsOwn(advert),
             PtPartyGetSizeNoHenchmen(PARTY_OWN), PtGetMaxPartySize(), PartyCliIsHardMode(),
             PtIsAccountEuropean(), static_cast<uint32_t>(MissionCliGetDistrict()),
             MissionCliGetDistrictLanguage(), PrefGetChatFilterLevel()}};
}

class CPartyRow final : public CGmListRow {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 2, 0, 2}; }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = {available.x, 20}; }
    void Arrange(CFrameMargins& margins) override { PlaceColumns(margins, m_frame); }
    void OnFrameRect(const FrameMsgRectChanged&) override { GmCtlRowPlaceTip(m_frame); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_CLIENT) || m_request == REQUEST_NONE) return;
        const RectF& row = update.clientRect;
        const float x = row.x0 + MARGIN, y = (row.y0 + row.y1 - REQUEST_SIZE.y) / 2;
        FrameAddImage(m_frame, {x, y, x + REQUEST_SIZE.x, y + REQUEST_SIZE.y},
                      UiArtGetImages<PICTURE_PT_REQUESTS>(), m_request, FRAME_CONTENT_CLIENT);
    }

private:
    void Build() override {
        const auto addMarkup = [&](uint32_t column) {
            return FrameIgnoreMouse(
                AddMarkup(column, TEXT_ID_EMPTY, {.styles = CTL_TEXTML_STYLE_SINGLE_LINE}));
        };
        const auto addText = [&](uint32_t column) {
            return AddText(column, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_SINGLE_LINE});
        };
        for (const FrameId text :
             {addText(LEADER), addMarkup(SIZE), addText(DISTRICT), addMarkup(DESCRIPTION)})
            GmCtlRowSetTitle(m_frame, text);
        FrameSetTip(m_frame, 0, UiTipFactoryProc([id = GetId()] { return std::make_unique<CPartyTip>(id); }));
    }
    void Refresh() override {
        const PartySearchEntry* advert = PartyCliSearchGet(GetId());
        if (!advert) return;
        // Only an advert that has changed is shown anew: each change is sent to all rows, and there may be
        // hundreds.
        const Shown shown = GetShown(*advert);
        if (m_shown == shown) return;
        m_shown = shown;
        CtlTextSetCodedText(Child(LEADER), GetLeaderText(*advert));
        CtlTextMlSetCodedText(Child(SIZE), GetSizeText(*advert, false));
        CtlTextSetCodedText(Child(DISTRICT), GetDistrictText(*advert, false));
        CtlTextMlSetCodedText(Child(DESCRIPTION), GetDescriptionText(*advert));
        GmCtlRowSetGrey(m_frame, IsOwn(*advert));
        const ERequest request = GetRequest(GetId());
        if (std::exchange(m_request, request) != request)
            FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_CLIENT));
    }

    ERequest m_request = REQUEST_NONE;
    std::optional<Shown> m_shown;
};
constinit const TFrameProc<uint32_t> PartyRowProc = FrameProcOf<CPartyRow>("PtSearchParty");

// The list

EPrefFlag GetClosedPref(uint32_t category) {
    return category == PARTY_SEARCH_GUILD ? PREF_FLAG_ADVERTS_4_COLLAPSED
                                          : static_cast<EPrefFlag>(PREF_FLAG_ADVERTS_0_COLLAPSED + category);
}

// The adverts by category. Within each, those with requests come first.
TArray<const PartySearchEntry*> GetAdverts() {
    constexpr uint32_t ranks[] = {2, 1, 0, 3};
    // Sorts precomputed keys, since each change sorts all adverts, and there may be hundreds.
    TArray<std::tuple<uint32_t, uint32_t, uint32_t, const PartySearchEntry*>> sorted;
    for (uint32_t cursor = 0; const PartySearchEntry* advert = PartyCliSearchEnum(cursor);)
        sorted.Add({*advert->category * std::size(ranks) + ranks[GetRequest(advert->id)], advert->order,
                    static_cast<uint32_t>(sorted.Count()), advert});
    std::ranges::sort(sorted);
    TArray<const PartySearchEntry*> adverts;
    for (const auto& entry : sorted) adverts.Add(std::get<const PartySearchEntry*>(entry));
    return adverts;
}

// In Europe an outpost's districts have different languages. The player may hide the adverts of others.
bool IsLeftOut(const PartySearchEntry& advert) {
    return PtIsAccountEuropean() && !PrefGetFlag(PREF_FLAG_ADVERTS_OF_OTHER_REGIONS) &&
           advert.language != MissionCliGetDistrictLanguage() && GetRequest(advert.id) == REQUEST_NONE;
}

class CPartyList final : public CPtSearchPage {
public:
    void OnFrameCreate() {
        const FrameId list = BuildList(
            0, PartyRowProc, UI_MSG_PARTY_SEARCH_ENTRY_ADDED, UI_MSG_PARTY_SEARCH_ENTRY_CHANGED,
            UI_MSG_PARTY_SEARCH_ENTRY_REMOVED, UI_MSG_PARTY_SEARCH_OWN_ENTRY, UI_MSG_PARTY_SEARCH_REQUEST_IN,
            UI_MSG_PARTY_SEARCH_REQUEST_OUT, UI_MSG_PARTY_SEARCH_REQUEST_CLEARED, UI_MSG_PARTY_ASSIGNED,
            UI_MSG_PARTY_MODE, UI_MSG_PREF_CHANGED, UI_MSG_MARKUP_REFRESH);
        for (const FrameMsgId id : PT_MEMBER_LIST_MSGS)
            FrameSendMsg(list, GM_CTL_GROUP_LIST_MSG_REFRESH_ON, id);
        CtlViewSetHeader(list, 0, HeadingProc());
        for (const PartySearchEntry* advert : GetAdverts())
            if (!IsLeftOut(*advert)) return CtlFrameListSelect(list, advert->id);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        CPtSearchPage::OnFrameNotify(notify);
        notify.On(LIST, GM_CTL_GROUP_LIST_NOTIFY_OPEN,
                  [](const GmCtlGroupOpen& group) { PrefSetFlag(GetClosedPref(group.code), !group.isOpen); });
    }

private:
    void Fill(TArray<GmCtlGroup>& groups) override {
        const TArray<const PartySearchEntry*> adverts = GetAdverts();
        for (uint32_t index = 0; index < PARTY_SEARCH_CATEGORIES; ++index) {
            const EPartySearchCategory category = PtSearchCategoryFromIndex(index);
            GmCtlGroup group = {.code = category, .isOpen = !PrefGetFlag(GetClosedPref(category))};
            uint32_t total = 0;
            for (const PartySearchEntry* advert : adverts) {
                if (*advert->category != category) continue;
                ++total;
                if (!IsLeftOut(*advert)) group.ids.Add(advert->id);
            }
            const uint32_t shown = static_cast<uint32_t>(group.ids.Count());
            const CodedView name = TextEncodeId(PtSearchCategoryGetText(category));
            group.title =
                CodedString(shown < total ? TextEncodeId(TEXT_PT_SEARCH_GROUP_FILTERED, shown, total, name)
                                          : TextEncodeId(TEXT_PT_SEARCH_GROUP, total, name));
            groups.Add(std::move(group));
        }
    }
};

}  // namespace

constinit const TFrameProc<> PtSearchPartyListProc = FrameProcOf<CPartyList>("PtSearchPartyList");
