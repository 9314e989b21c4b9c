// One item in detail: its description, its price, and a button to add it, or the reason why it can't be
// added.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Msg/UiMsgStore.h"
#include "Vq/Ui/Store/Art/Assets.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StoreFiles.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

// URL ids of the links in descriptions. Link 1 leads to the terms of sale.
constexpr uint32_t URL_TERMS = 48, URL_TERMS_EUROPE = 49;
struct LinkRow {
    uint32_t firstItem, lastItem, link, url;
};
constexpr LinkRow LINKS[] = {
    {STORE_ITEM_MAKEOVER, STORE_ITEM_MAKEOVER, 2, 41},
    {STORE_ITEM_MAKEOVER_FULL, STORE_ITEM_MAKEOVER_FULL, 2, 42},
    {STORE_ITEM_MAKEOVER, STORE_ITEM_MAKEOVER_FULL, 3, 46},
    {STORE_ITEM_RENAME, STORE_ITEM_RENAME, 2, 43},
    {STORE_ITEM_RENAME, STORE_ITEM_RENAME, 3, 45},
    {STORE_ITEM_STORAGE_PANE, STORE_ITEM_STORAGE_PANE, 2, 40},
    {STORE_ITEM_MAKEOVER_PACK, STORE_ITEM_MAKEOVER_PACK, 2, 44},
    {STORE_ITEM_MAKEOVER_PACK, STORE_ITEM_MAKEOVER_PACK, 3, 47},
    {STORE_ITEM_MERCENARY, STORE_ITEM_MERCENARIES_8, 2, 51},
    {STORE_ITEM_EVERYTHING + 1, STORE_ITEM_WARDROBE, 2, 50},  // all other costumes
};

void OpenLink(uint32_t item, uint32_t link) {
    if (link == 1)
        return UiOpenUrlById(NetGameClientGetDistrictTerritory() == TERRITORY_EUROPE ? URL_TERMS_EUROPE
                                                                                     : URL_TERMS);
    for (const LinkRow& row : LINKS)
        if (item >= row.firstItem && item <= row.lastItem && link == row.link) return UiOpenUrlById(row.url);
}

TextId GetNeededChapter(uint32_t item) {
    switch (item) {
        case STORE_ITEM_SKILLS_2: return TEXT_STORE_SECOND_CHAPTER;
        case STORE_ITEM_SKILLS_3: return TEXT_STORE_THIRD_CHAPTER;
        case STORE_ITEM_SKILLS_SEQUEL: return TEXT_STORE_FOURTH_CHAPTER;
        default: return TEXT_STORE_ITS_CHAPTER;
    }
}

CodedView GetReason(EStoreAvailability availability, uint32_t item) {
    switch (availability) {
        case STORE_NEEDS_ANY_CHAPTER: return TextEncodeId(TEXT_STORE_NEEDS_ANY_CHAPTER);
        case STORE_NEEDS_FIRST_CHAPTER: return TextEncodeId(TEXT_STORE_NEEDS_FIRST_CHAPTER);
        case STORE_NEEDS_OWN_CHAPTER:
            return TextEncodeId(TEXT_STORE_NEEDS, TextEncodeId(GetNeededChapter(item)));
        default: return TextEncodeId(TEXT_STORE_NOT_AVAILABLE);
    }
}

class CBadge final : public CStorePanel {
    enum { TEXT };

public:
    void OnFrameCreate(TextId text) {
        AddText(TEXT, text,
                {.fontFlags = GR_FONT_FLAG_OUTLINE, .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER});
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(5, FRAME_MARGINS_EDGES);
        margins.Place(Child(TEXT), FRAME_MARGINS_FILL);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {128, 128}; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, update.frameRect, PICTURE_STORE_BADGE, FRAME_CONTENT_BACKGROUND);
    }
};
constinit const TFrameProc<TextId> StoreBadgeProc = FrameProcOf<CBadge>("StoreBadge");

class CDetails final : public CStorePanel {
    // No item has a badge yet.
    enum : uint32_t { ADD, PICTURE, REASON, PRICE, BADGE_NEW, BADGE_OFFER, DESCRIPTION, SHOW_SKILLS, SKILLS };

public:
    void OnFrameCreate() {
        constexpr uint32_t hidden = FRAME_STYLE_MEASURED | FRAME_STYLE_HIDDEN;
        AddButton(ADD, TEXT_STORE_ADD, {.styles = FRAME_STYLE_DISABLED});
        Create(PICTURE, StorePictureProc(), hidden);
        AddText(REASON, TEXT_STORE_NOT_AVAILABLE,
                {.textStyle = TEXT_STYLE_HEADER1, .color = UI_COLOR_ERROR, .styles = FRAME_STYLE_HIDDEN});
        FrameSetTextStyle(Create(PRICE, StorePriceProc(), hidden), TEXT_STYLE_HEADER1);
        Create(BADGE_NEW, StoreBadgeProc(TEXT_STORE_BADGE_NEW.id), hidden);
        Create(BADGE_OFFER, StoreBadgeProc(TEXT_STORE_BADGE_OFFER.id), hidden);
        AddMarkup(DESCRIPTION, TEXT_ID_EMPTY);
        Create(SHOW_SKILLS, UiCtlBtnProc(TextEncodeId(TEXT_STORE_SHOW_SKILLS)), hidden | CTL_BTN_STYLE_CHECK);
        FrameAddClass(Create(SKILLS, StoreSkillListProc(), FRAME_STYLE_HIDDEN),
                      UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE));
        FrameSetLayer(Child(SKILLS), 1);
        FrameRegisterMsg(m_frame, STORE_MSG_ADD_TO_CART, STORE_MSG_REMOVE_TO_CART, STORE_MSG_UPDATE_TO_CART,
                         STORE_MSG_CART_ITEM_REPLACED, STORE_MSG_CART_REGION_CHANGED, STORE_MSG_FILE_READY,
                         UI_MSG_ACCOUNT_REFRESH);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        if (!m_entry) return;
        CFrameClass::OnFrameMeasure({available.x, FRAME_LENGTH_UNBOUNDED}, desired);
        desired.x = available.x;
    }

    void Arrange(CFrameMargins& margins) override {
        if (!m_entry || m_entry->display == STORE_DISPLAY_NONE) return;
        constexpr float besideDescription = 30;
        const RectF page = margins.GetRect();
        const float gap = GetHalfLine();
        const bool isExtra = m_entry->display == STORE_DISPLAY_EXTRA;
        margins.Shrink(gap, FRAME_MARGINS_TOP | (isExtra ? 0 : FRAME_MARGINS_LEFT));
        margins.Place(Child(DESCRIPTION), STORE_TOP_LEFT,
                      {.width = FrameExactly(std::max(1.f, margins.GetRect().Width() - besideDescription))});
        // A hidden picture takes its room all the same.
        if (isExtra) margins.PlaceBottomRow(Child(PICTURE));
        margins.Shrink(gap, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | (isExtra ? FRAME_MARGINS_LEFT : 0));
        if (m_entry->display != STORE_DISPLAY_SKILL_PACK) {
            margins.Shrink(gap, FRAME_MARGINS_TOP);
            return Stack(margins, {ADD, REASON, PRICE, BADGE_NEW, BADGE_OFFER},
                         m_entry->display == STORE_DISPLAY_CHAPTER ? STORE_BOTTOM_RIGHT : STORE_BOTTOM_LEFT);
        }
        ArrangePack(margins, gap);
        if (margins.IsMeasuring()) return;
        FrameSetPosSize(Child(SKILLS), page.Size() * 0.1f, page.Size() * 0.8f);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (!m_entry) return;
        notify.On(ADD, CTL_BTN_NOTIFY_CLICKED, [&] { Add(); });
        notify.On(SHOW_SKILLS, CTL_BTN_NOTIFY_CLICKED, [&] {
            ShowSkills(!FrameIsShown(Child(SKILLS)));
            StorePlayClick();
        });
        notify.On(SKILLS, FRAME_NOTIFY_CLOSE, [&](bool& refuse) {
            ShowSkills(false);
            refuse = true;
        });
        notify.On(DESCRIPTION, CTL_TEXTML_NOTIFY_LINK,
                  [&](const CtlTextMlClick& click) { OpenLink(m_entry->index, click.linkId); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_DETAILS_MSG_SHOW, [&](uint32_t item) { Show(item); });
        if (!m_entry) return;
        const auto showAgain = [&] { Show(m_entry->index); };
        for (const auto* change : {&STORE_MSG_ADD_TO_CART, &STORE_MSG_REMOVE_TO_CART})
            msg.On(*change, showAgain);
        msg.On(STORE_MSG_UPDATE_TO_CART, showAgain);
        msg.On(UI_MSG_ACCOUNT_REFRESH, [&] { ShowOffer(); });
        msg.On(STORE_MSG_CART_ITEM_REPLACED, [&](const StoreCartReplacement& replacement) {
            if (replacement.oldItem == m_entry->index) Show(replacement.newItem);
        });
        msg.On(STORE_MSG_CART_REGION_CHANGED,
               [&] { Show(StoreCatalogGetVariant(m_entry->index, StoreGetRegion())); });
        msg.On(STORE_MSG_FILE_READY, [&](FileId file) {
            if (std::ranges::count(m_entry->pictures, file)) ShowDescription();
        });
    }

private:
    // Places the visible ones, from the bottom up.
    void Stack(CFrameMargins& margins, std::initializer_list<uint32_t> codes, uint32_t corner) const {
        for (const uint32_t code : codes) {
            if (!FrameIsShown(Child(code))) continue;
            if (code != *codes.begin()) margins.Shrink(GetHalfLine(), FRAME_MARGINS_BOTTOM);
            margins.Place(Child(code), corner);
        }
    }

    // Arranges three columns: the skills, the reason, and the price.
    void ArrangePack(CFrameMargins& margins, float gap) const {
        const auto getWidth = [&](std::initializer_list<uint32_t> codes) {
            float width = 0;
            for (const uint32_t code : codes)
                if (FrameIsShown(Child(code))) width = std::max(width, FrameMeasureUnbounded(Child(code)).x);
            return width + gap;
        };
        margins.Shrink(25, FRAME_MARGINS_TOP);
        CFrameMargins right = margins, middle = margins;
        Stack(margins, {SHOW_SKILLS, PICTURE}, STORE_BOTTOM_LEFT);
        Stack(right, {ADD, PRICE, BADGE_NEW, BADGE_OFFER}, STORE_BOTTOM_RIGHT);
        middle.Shrink(getWidth({SHOW_SKILLS, PICTURE}), FRAME_MARGINS_LEFT);
        middle.Shrink(getWidth({ADD, PRICE, BADGE_NEW, BADGE_OFFER}), FRAME_MARGINS_RIGHT);
        Stack(middle, {REASON}, FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER);
    }

    void Show(uint32_t item) {
        m_entry = &ConstStoreGet(item);
        const bool isPack = m_entry->display == STORE_DISPLAY_SKILL_PACK;
        for (const uint32_t code : {SHOW_SKILLS, PICTURE}) FrameShow(Child(code), isPack);
        for (const uint32_t code : {ADD, DESCRIPTION})
            FrameShow(Child(code), m_entry->display != STORE_DISPLAY_NONE);
        if (isPack) FrameSendMsg(Child(PICTURE), STORE_PICTURE_MSG_SET, {m_entry->pictures[3], {128, 128}});
        ShowSkills(false);
        m_skills = FrameSendMsg(Child(SKILLS), STORE_SKILL_LIST_MSG_FILL, item);
        ShowDescription();
        ShowOffer();
    }

    // The description may contain pictures, so only the summary is shown until these have been downloaded.
    void ShowDescription() const {
        const auto& pictures = m_entry->pictures;
        bool hasPictures = true;
        for (const FileId picture : pictures) hasPictures &= !picture || StoreFileRequest(picture);
        const CodedView summary = TextEncodeId(m_entry->summary);
        CodedView text = summary;
        if (hasPictures && m_entry->display == STORE_DISPLAY_SKILL_PACK)
            text = TextEncodeId(m_entry->description, pictures[0], pictures[1], m_skills.core + m_skills.own,
                                m_skills.core, m_skills.own, pictures[2], summary);
        else if (hasPictures)
            text = TextEncodeId(m_entry->description, pictures[0], pictures[1], pictures[2], summary);
        CtlTextMlSetCodedText(Child(DESCRIPTION), text);
    }

    void ShowOffer() const {
        const StoreShopCart& cart = StoreGetCart();
        const uint32_t item = m_entry->index;
        const EStoreAvailability availability = cart.CanAdd(item);
        const bool hasPage = m_entry->display != STORE_DISPLAY_NONE;
        FrameEnable(Child(ADD), availability == STORE_AVAILABLE);
        FrameSendMsg(Child(PRICE), STORE_PRICE_MSG_SET, cart.GetPagePrice(item));
        FrameShow(Child(PRICE), hasPage && availability == STORE_AVAILABLE);
        CtlTextSetCodedText(Child(REASON), GetReason(availability, item));
        FrameShow(Child(REASON), hasPage && availability != STORE_AVAILABLE && !cart.GetQuantity(item));
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    void ShowSkills(bool show) const {
        FrameShow(Child(SKILLS), show);
        CtlBtnSetChecked(Child(SHOW_SKILLS), show);
    }

    void Add() const {
        // The description is far wider than the picture in it.
        RectF from = FrameGetScreenRect(Child(DESCRIPTION));
        from.x1 = std::min(from.x1, from.x0 + from.Height());
        FrameNotify(m_frame, STORE_DETAILS_NOTIFY_ADDED, {m_entry->pictures[0], from});
        StoreGetCart().Add(m_entry->index);
        StorePlayClick();
    }

    const StoreEntry* m_entry = nullptr;  // the shown item
    StoreSkillCounts m_skills = {};
};

}  // namespace

constinit const TFrameProc<> StoreDetailsProc = FrameProcOf<CDetails>("StoreDetails");
