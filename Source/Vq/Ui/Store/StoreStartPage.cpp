// The store's first page: the banner of the running offer, above a row of extras.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Msg/UiMsgStore.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

// The first row with a running offer determines the banner.
struct OfferRow {
    EStoreOffer offer;
    uint32_t value;
    bool needsSequelUnowned = false;
};
constexpr uint32_t USUAL_BANNER = 12;
constexpr OfferRow BANNERS[] = {
    {STORE_OFFER_SECOND_CHAPTER, 1}, {STORE_OFFER_STORAGE, 4},      {STORE_OFFER_WEDDING, 7},
    {STORE_OFFER_WILDWOOD, 8},       {STORE_OFFER_TOURNEY, 20},     {STORE_OFFER_SEQUEL, 10, true},
    {STORE_OFFER_MIDWINTER, 9},      {STORE_OFFER_MASQUE, 21},      {STORE_OFFER_SEQUEL, 10},
    {STORE_OFFER_PAGEANT, 11},       {STORE_OFFER_MERCENARIES, 12}, {STORE_OFFER_KILN_DAYS, 16},
    {STORE_OFFER_SALT_FAIR, 17},     {STORE_OFFER_HARVEST, 18},     {STORE_OFFER_REGATTA, 19},
};
constexpr OfferRow FEATURED_ITEMS[] = {
    {STORE_OFFER_WEDDING, STORE_ITEM_WEDDING_SET},   {STORE_OFFER_STORAGE, STORE_ITEM_STORAGE_PANE},
    {STORE_OFFER_WILDWOOD, STORE_ITEM_WILDWOOD_SET}, {STORE_OFFER_TOURNEY, STORE_ITEM_TOURNEY_SET},
    {STORE_OFFER_SEQUEL, STORE_ITEM_SEQUEL, true},   {STORE_OFFER_MIDWINTER, STORE_ITEM_MIDWINTER_SET},
    {STORE_OFFER_MASQUE, STORE_ITEM_MASQUE_SET},     {STORE_OFFER_PAGEANT, STORE_ITEM_PAGEANT_SET},
    {STORE_OFFER_MERCENARIES, STORE_ITEM_MERCENARY}, {STORE_OFFER_REGATTA, STORE_ITEM_REGATTA_SET},
};

std::optional<uint32_t> Choose(std::span<const OfferRow> rows) {
    const StoreShopCart& cart = StoreGetCart();
    const bool ownsSequel = cart.GetAccount().access & STORE_ACCESS_SEQUEL;
    for (const OfferRow& row : rows)
        if (cart.TestOffer(row.offer) && !(row.needsSequelUnowned && ownsSequel)) return row.value;
    return {};
}

class CBand : public CStorePanel {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            StoreDrawBand(m_frame, update.frameRect, FRAME_CONTENT_BACKGROUND);
    }
};

class CBox final : public CBand {
    enum { NEWS };

public:
    void OnFrameCreate() {
        Create(NEWS, CtlTextMlProc(TextEncodeId(TEXT_STORE_NEWS)),
               FRAME_STYLE_HIDDEN | FRAME_STYLE_FILL_PARENT);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired.y = STORE_BAND_HEIGHT; }
};
constinit const TFrameProc<> StoreStartBoxProc = FrameProcOf<CBox>("StoreStartBox");

// A press anywhere leads to the category.
class CHeader final : public CBand {
    enum : uint32_t { TITLE, LINK };

public:
    void OnFrameCreate(uint32_t category) {
        m_category = category;
        AddText(
            TITLE,
            category == STORE_CATEGORY_CHAPTERS ? TEXT_STORE_FEATURED_CHAPTERS : TEXT_STORE_FEATURED_EXTRAS,
            {.textStyle = TEXT_STYLE_HEADER2, .color = UI_COLOR_WHITE});
        AddMarkup(LINK, TEXT_STORE_SEE_ALL, {.textStyle = TEXT_STYLE_EMPHASIS});
        MakeGamepadTarget();
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GetHalfLine(), FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM);
        margins.Shrink(3 * GetHalfLine(), FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Place(Child(LINK), STORE_FROM_RIGHT);
        margins.Place(Child(TITLE), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER);
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) Follow();
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LINK, CTL_TEXTML_NOTIFY_LINK, [&] { Follow(); });
    }

private:
    void Follow() const {
        FrameBroadcastMsg(STORE_MSG_SET_CATEGORY, m_category);
        StorePlayClick();
    }

    uint32_t m_category = 0;
};
constinit const TFrameProc<uint32_t> StoreStartHeaderProc = FrameProcOf<CHeader>("StoreStartHeader");

// Centres as many cards as fit side by side.
void LayOutRow(std::span<const FrameId> cards, const FrameMsgLayout& layout) {
    float x = layout.size.x;
    for (const FrameId card : cards) x -= FrameMeasureUnbounded(card).x;
    x /= 2;
    for (const FrameId card : cards) {
        const float width = FrameMeasureUnbounded(card).x;
        FrameSetPosSize(card, {x, 0}, {width, layout.size.y});
        x += width;
    }
}

Coord2f MeasureRow(std::span<const FrameId> cards, Coord2f) {
    Coord2f size = {};
    for (const FrameId card : cards) {
        const Coord2f own = FrameMeasureUnbounded(card);
        size = {size.x + own.x, std::max(size.y, own.y)};
    }
    return size;
}

class CSection final : public CStorePanel {
    enum : uint32_t { HEADER, ROW };

public:
    void OnFrameCreate(uint32_t category) {
        m_category = category;
        Create(HEADER, StoreStartHeaderProc(category), FRAME_STYLE_MEASURED);
        Create(ROW, CtlFrameListProc(), FRAME_STYLE_MEASURED);
        CtlFrameListSetLayoutHandler(Child(ROW), LayOutRow);
        CtlFrameListSetMeasureHandler(Child(ROW), MeasureRow);
        FrameRegisterMsg(m_frame, STORE_MSG_CART_REGION_CHANGED, UI_MSG_ACCOUNT_REFRESH,
                         FRAME_MSG_SCREEN_CHANGED);
        Fill();
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(HEADER));
        margins.Shrink(GetHalfLine(), FRAME_MARGINS_TOP);
        if (!CtlFrameListIsEmpty(Child(ROW))) margins.PlaceRow(Child(ROW));
    }
    void OnMessage(FrameMsg& msg) override {
        for (const auto* change :
             {&STORE_MSG_CART_REGION_CHANGED, &UI_MSG_ACCOUNT_REFRESH, &FRAME_MSG_SCREEN_CHANGED})
            msg.On(*change, [&] { Fill(); });
    }

private:
    // Items that the player can buy come first.
    void Fill() const {
        constexpr float widestCard = 230;
        const auto room = static_cast<size_t>(FrameGetScreenSize().x / widestCard);
        TArray<uint32_t> items = FrameBroadcastMsg(STORE_MSG_GET_LISTED, m_category);
        std::ranges::stable_partition(items, [](uint32_t item) { return !StoreGetCart().CanAdd(item); });
        CtlFrameListClear(Child(ROW));
        for (const uint32_t item : std::span(items).first(std::min(room, items.Count())))
            CtlFrameListAddItem(Child(ROW), STORE_TILE_STYLE_CARD | STORE_TILE_STYLE_LARGE, item,
                                StoreItemTileProc(item));
        FrameShow(Child(ROW), !items.IsEmpty());
    }

    uint32_t m_category = 0;
};
constinit const TFrameProc<uint32_t> StoreStartSectionProc = FrameProcOf<CSection>("StoreStartSection");

class CStartPage final : public CStorePanel {
    enum : uint32_t { BANNER, BOX, SECTIONS, WELCOME = 4 };

public:
    void OnFrameCreate() {
        Create(BANNER, StorePromoBannerProc(Choose(BANNERS).value_or(USUAL_BANNER)), FRAME_STYLE_MEASURED);
        Create(BOX, StoreStartBoxProc());
        CtlFrameListAddItem(AddList(SECTIONS), 0, STORE_CATEGORY_EXTRAS,
                            StoreStartSectionProc(uint32_t{STORE_CATEGORY_EXTRAS}));
        AddText(WELCOME, TEXT_STORE_WELCOME,
                {TEXT_STYLE_BANNER_SUB, UI_COLOR_WHITE, GR_FONT_FLAG_GLOW, CTLTEXT_STYLE_VCENTER});
    }

    // The welcome text is on the top bar, where other pages have the logo.
    void Arrange(CFrameMargins& margins) override {
        CFrameMargins bar = margins;
        bar.Shrink(3 * GetHalfLine(), FRAME_MARGINS_LEFT);
        bar.Place(Child(WELCOME), STORE_TOP_LEFT, {.height = FrameExactly(STORE_TOP_BAR_HEIGHT)});
        margins.Shrink(STORE_TOP_BAR_HEIGHT, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(BOX));
        margins.PlaceRow(Child(BANNER));
        margins.Place(Child(SECTIONS), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BANNER, STORE_BANNER_NOTIFY_PRESSED, [] {
            const std::optional<uint32_t> item = Choose(FEATURED_ITEMS);
            if (!item) return;
            FrameBroadcastMsg(STORE_MSG_SET_CATEGORY, ConstStoreGet(*item).category);
            FrameBroadcastMsg(STORE_MSG_ITEM_SHOW_DETAILS, *item);
        });
    }
};

}  // namespace

constinit const TFrameProc<> StoreStartPageProc = FrameProcOf<CStartPage>("StoreStartPage");
