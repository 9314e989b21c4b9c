// A category's page: the strip of items, and beside it two views of details that take turns.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Store/StoreFiles.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

// Rectangles are in the parent's coordinates.
struct Flight {
    FileId file;
    RectF from, to;
};

// An item's picture that flies into the cart.
class CFlyingPicture final : public CStorePanel {
public:
    static FrameRecipe Base(const Flight& flight) { return StorePictureProc({flight.file}); }

    void OnFrameCreate(const Flight& flight) {
        m_flight = flight;
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
        Place();
    }

    void OnFramePrepare(float seconds) override {
        constexpr float arrived = 0.98f;
        m_way.Step(seconds);
        Place();
        if (m_way.value <= arrived) return;
        FrameUnregisterMsg(m_frame, FRAME_MSG_PREPARE);
        FrameFadeOpacity(m_frame, 1, 0, STORE_FADE_SECONDS, FRAME_FADE_DESTROY);
    }

private:
    void Place() const {
        const auto& [file, from, to] = m_flight;
        const float turn = 2 * MATH_PI * m_way.value;
        const auto between = [&](Coord2f a, Coord2f b) { return a + (b - a) * m_way.value; };
        const Coord2f arc = {std::cos(turn + MATH_PI / 2) * from.Width() / 2,
                             std::sin(turn) * from.Height() / 2};
        FrameSetPosSize(m_frame, between({from.x0, from.y0}, {to.x0, to.y0}) + arc,
                        between(from.Size(), to.Size()));
    }

    Flight m_flight = {};
    TSpringDamp<float> m_way{0.25f, 0, 1, 0};
};
constinit const TFrameProc<Flight> StoreFlyingPictureProc = FrameProcOf<CFlyingPicture>("StoreFlyingPicture");

class CItemPage final : public CStorePanel {
    enum : uint32_t { STRIP, FIRST_VIEW, SECOND_VIEW, FLYING };
    static constexpr float STRIP_WIDTH = 290, STRIP_BOTTOM = 66, GAP = 25;

public:
    void OnFrameCreate() {
        Create(STRIP, StoreItemStripProc(), FRAME_STYLE_HIDDEN);
        for (const uint32_t code : {FIRST_VIEW, SECOND_VIEW}) {
            Create(code, UiCtlViewProc({0, StoreDetailsProc()}),
                   FRAME_STYLE_MEASURED | FRAME_STYLE_HIDDEN | CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
            FrameSetOpacity(Child(code), 0);
        }
        for (const uint32_t code : {STRIP, FIRST_VIEW, SECOND_VIEW})
            FrameAddClass(Child(code), StorePanelFrameProc());
        FrameIgnoreMouse(m_frame);
        SetCategory(FrameBroadcastMsg(STORE_MSG_GET_CATEGORY));
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, STORE_MSG_ITEM_SHOW_DETAILS, STORE_MSG_CATEGORY_CHANGED,
                         STORE_MSG_CART_REGION_CHANGED);
    }

    void OnFrameLayout(const FrameMsgLayout&) override { Place(); }
    void OnFramePrepare(float seconds) override {
        bool hasMoved = false;
        for (CStoreSlide& slide : m_slides) hasMoved |= slide.Step(seconds);
        if (hasMoved) Place();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(STORE_DETAILS_NOTIFY_ADDED, [&](const StoreAddedPicture& picture) { Fly(picture); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_ITEM_PAGE_MSG_RESET, [&] {
            SetCategory(STORE_CATEGORIES);
            FrameBroadcastMsg(STORE_MSG_LIST_SHOWN);
        });
        msg.On(STORE_MSG_CATEGORY_CHANGED, [&](uint32_t category) { SetCategory(category); });
        msg.On(STORE_MSG_ITEM_SHOW_DETAILS, [&](uint32_t item) { Show(item); });
        // The details now show the region's variant of the item, so its tile is marked.
        msg.On(STORE_MSG_CART_REGION_CHANGED, [&] {
            if (m_item == STORE_ITEM_NONE) return;
            m_item = StoreCatalogGetVariant(m_item, StoreGetRegion());
            FrameBroadcastMsg(STORE_MSG_ITEM_SHOW_DETAILS, m_item);
        });
    }

private:
    void SetCategory(uint32_t category) {
        if (std::exchange(m_category, category) == category) return;
        TArray<uint32_t> items;
        if (category < STORE_CATEGORIES) items = FrameBroadcastMsg(STORE_MSG_GET_LISTED, category);
        m_slides[STRIP].Open(!items.IsEmpty());
        if (!items.IsEmpty()) Show(items[0]);
    }

    void Show(uint32_t item) {
        if (std::exchange(m_item, item) == item) return;
        m_view = m_view == FIRST_VIEW ? SECOND_VIEW : FIRST_VIEW;
        for (const uint32_t code : {FIRST_VIEW, SECOND_VIEW}) {
            const bool isShown = code == m_view;
            m_slides[code].Open(isShown);
            FrameFadeOpacity(Child(code), !isShown, isShown, STORE_FADE_SECONDS);
            FrameEnable(Child(code), isShown);
        }
        FrameSendMsg(Child(m_view), STORE_DETAILS_MSG_SHOW, item);
        CtlViewSetScrollPosV(Child(m_view), 0);
        FrameBroadcastMsg(STORE_MSG_ITEM_SHOW_DETAILS, item);
    }

    // Hides what has slid away completely.
    void Place() const {
        constexpr float stripWay = 330, stripStart = -340, keptFree = 185;
        const Coord2f page = FrameGetClientSize(m_frame);
        for (const uint32_t code : {STRIP, FIRST_VIEW, SECOND_VIEW})
            FrameShow(Child(code), m_slides[code].Get() > 0);
        FrameSetPosSize(Child(STRIP), {stripStart + stripWay * m_slides[STRIP].Get(), STRIP_BOTTOM},
                        {STRIP_WIDTH, page.y - STRIP_BOTTOM});
        const Coord2f room = {page.x - STRIP_WIDTH - 2 * GAP, page.y - keptFree};
        for (const uint32_t code : {FIRST_VIEW, SECOND_VIEW}) {
            if (!FrameIsShown(Child(code))) continue;
            // 2 more units, since a page that is slightly too high for its view would get a scroll bar.
            const float height = std::min(room.y, FrameMeasure(Child(code), room).y + 2);
            FrameSetPosSize(Child(code),
                            {(1 - m_slides[code].Get()) * page.x + STRIP_WIDTH + GAP, page.y - height - GAP},
                            {room.x, height});
        }
    }

    RectF FromScreen(const RectF& rect) const {
        const Coord2f corner = FrameConvertPoint({}, {rect.x0, rect.y0}, m_frame);
        return {corner.x, corner.y, corner.x + rect.Width(), corner.y + rect.Height()};
    }

    void Fly(const StoreAddedPicture& picture) const {
        const RectF cart = FromScreen(FrameNotify(m_frame, STORE_ITEM_PAGE_NOTIFY_GET_CART_RECT));
        const float middle = (cart.x0 + cart.x1) / 2;
        const Flight flight = {
            picture.file, FromScreen(picture.from), {middle, cart.y0, middle + cart.Height(), cart.y1}};
        FrameDestroy(Child(FLYING));
        FrameSetLayer(Create(FLYING, StoreFlyingPictureProc(flight), FRAME_STYLE_OVERLAY), 3);
    }

    CStoreSlide m_slides[3] = {CStoreSlide(0.125f), CStoreSlide(0.25f), CStoreSlide(0.25f)};  // by child code
    uint32_t m_view = SECOND_VIEW;  // the view that shows the item
    uint32_t m_category = STORE_CATEGORIES;
    uint32_t m_item = STORE_ITEM_NONE;
};

}  // namespace

constinit const TFrameProc<> StoreItemPageProc = FrameProcOf<CItemPage>("StoreItemPage");
