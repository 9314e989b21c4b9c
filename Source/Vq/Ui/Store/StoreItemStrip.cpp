// An item's tile, and the strip with the tiles of a category.
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Msg/UiMsgStore.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

class CTile final : public CStorePanel {
    enum : uint32_t { PICTURE, NAME, SELECTION, DIVIDER };

public:
    void OnFrameCreate(uint32_t item) {
        m_item = item;
        const StoreEntry& entry = ConstStoreGet(item);
        AddText(NAME, entry.name, {.textStyle = TEXT_STYLE_EMPHASIS, .styles = CTLTEXT_STYLE_CENTER});
        if (!IsCard()) Create(DIVIDER, StoreDivider());
        const Coord2f texels = {static_cast<float>(entry.pictureDims.x),
                                static_cast<float>(entry.pictureDims.y)};
        const float height = HasStyle(STORE_TILE_STYLE_LARGE) ? 200 : 128;
        Create(
            PICTURE,
            StorePictureProc({entry.pictures[0], texels * (height / texels.y), texels * (1 / FILE_TEXELS)}),
            0, u"ImgItem");
        FrameAddClass(Child(PICTURE), StoreHoverFrameProc());
        FrameSetMouseFlags(m_frame, 0, FRAME_MOUSE_FLAG_HOVER);
        MakeGamepadTarget();
        FrameRegisterMsg(m_frame, STORE_MSG_ITEM_SHOW_DETAILS);
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = GetHalfLine();
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP);
        if (IsCard()) {
            margins.PlaceCenteredRow(Child(PICTURE));
            margins.Shrink(gap, FRAME_MARGINS_TOP | FRAME_MARGINS_BOTTOM);
            margins.PlaceCenteredRow(Child(NAME));
            return;
        }
        margins.PlaceBottomRow(Child(DIVIDER));
        margins.Place(Child(PICTURE), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        FrameBroadcastMsg(STORE_MSG_SET_CATEGORY, ConstStoreGet(m_item).category);
        FrameBroadcastMsg(STORE_MSG_ITEM_SHOW_DETAILS, m_item);
        StorePlayClick();
    }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* message : {&STORE_TILE_MSG_SET_SHOWN_ITEM, &STORE_MSG_ITEM_SHOW_DETAILS})
            msg.On(*message, [&](uint32_t shown) { Select(shown == m_item && !IsCard()); });
    }

private:
    static constexpr float FILE_TEXELS = 256;

    bool IsCard() const { return HasStyle(STORE_TILE_STYLE_CARD); }

    void Select(bool isSelected) const {
        if (!isSelected) return FrameDestroy(Child(SELECTION));
        if (Child(SELECTION)) return;
        Create(SELECTION, UiCtlAnimSelectionProc(),
               UI_CTL_ANIM_SELECTION_STYLE_LARGE | FRAME_STYLE_FILL_PARENT);
        FrameSetLayer(Child(SELECTION), 1);
    }

    uint32_t m_item = 0;
};

// STORE_CATEGORIES fades out the title.
constexpr TFrameMsg<uint32_t> HEADER_MSG_SET_CATEGORY;

class CStripHeader final : public CStorePanel {
    enum : uint32_t { TITLE, DIVIDER };

public:
    void OnFrameCreate() {
        Create(DIVIDER, StoreDivider());
        FrameSetOpacity(AddText(TITLE, TEXT_STORE_CHAPTERS, {.textStyle = TEXT_STYLE_HEADER2}), 0);
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GetHalfLine(), FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Place(Child(TITLE), STORE_TOP_LEFT);
        margins.PlaceRow(Child(DIVIDER));
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(HEADER_MSG_SET_CATEGORY, [&](uint32_t category) {
            constexpr float fadeSeconds = 0.125f;
            const bool isShown = category < STORE_CATEGORIES;
            FrameFadeOpacity(Child(TITLE), !isShown, isShown, fadeSeconds);
            if (!isShown) return;
            CtlTextSetCodedText(
                Child(TITLE),
                TextEncodeId(category == STORE_CATEGORY_CHAPTERS ? TEXT_STORE_CHAPTERS : TEXT_STORE_EXTRAS));
        });
    }
};
constinit const TFrameProc<> StoreStripHeaderProc = FrameProcOf<CStripHeader>("StoreStripHeader");

// When the category changes, the list slides out at the bottom, is refilled, and slides in again.
class CStrip final : public CStorePanel {
    enum { VIEW };

public:
    void OnFrameCreate() {
        CtlViewSetHeader(AddList(VIEW), FRAME_STYLE_MEASURED, StoreStripHeaderProc());
        FrameSetScrollOffset(m_frame, {0, 0});  // turns on clipping
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, UI_MSG_ACCOUNT_REFRESH, STORE_MSG_ADD_TO_CART,
                         STORE_MSG_CATEGORY_CHANGED, STORE_MSG_ITEM_SHOW_DETAILS, STORE_MSG_REMOVE_TO_CART,
                         STORE_MSG_UPDATE_TO_CART, STORE_MSG_CART_REGION_CHANGED);
    }

    void OnFrameLayout(const FrameMsgLayout&) override { PlaceView(); }

    void OnFramePrepare(float seconds) override {
        constexpr float outOfSight = 0.01f;
        if (m_slide.Step(seconds)) PlaceView();
        if (m_slide.IsOpening() || m_slide.Get() >= outOfSight) return;
        m_slide.Open(true);
        Refill();
        CtlViewSetScrollPosV(Child(VIEW), 0);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_MSG_ITEM_SHOW_DETAILS, [&](uint32_t item) { m_shownItem = item; });
        msg.On(STORE_MSG_CATEGORY_CHANGED, [&](uint32_t category) {
            if (std::exchange(m_category, category) == category || !m_slide.IsOpening()) return;
            m_slide.Open(false);
            SetTitle(STORE_CATEGORIES);
        });
        // The filter may depend on the cart and the account.
        if (!m_slide.IsOpening()) return;
        for (const auto* change : {&STORE_MSG_ADD_TO_CART, &STORE_MSG_REMOVE_TO_CART})
            msg.On(*change, [&] { Refill(); });
        for (const auto* change : {&UI_MSG_ACCOUNT_REFRESH, &STORE_MSG_CART_REGION_CHANGED})
            msg.On(*change, [&] { Refill(); });
        msg.On(STORE_MSG_UPDATE_TO_CART, [&] { Refill(); });
    }

private:
    void PlaceView() const {
        constexpr float indent = 10;
        FrameSetPosSize(Child(VIEW), {indent, (m_slide.Get() - 1) * FrameGetScreenSize().y},
                        FrameGetClientSize(m_frame) - Coord2f{indent, 0});
    }

    void SetTitle(uint32_t category) const {
        FrameSendMsg(CtlViewGetHeader(Child(VIEW)), HEADER_MSG_SET_CATEGORY, category);
    }

    // Keeps the tiles and the scroll position if the items are the same.
    void Refill() {
        if (m_category == STORE_CATEGORIES) return;
        SetTitle(m_category);
        TArray<uint32_t> items = FrameBroadcastMsg(STORE_MSG_GET_LISTED, m_category);
        if (std::ranges::equal(items, m_items)) return;
        m_items = std::move(items);
        CtlFrameListClear(Child(VIEW));
        for (const uint32_t item : m_items)
            FrameSendMsg(CtlFrameListAddItem(Child(VIEW), 0, item, StoreItemTileProc(item)),
                         STORE_TILE_MSG_SET_SHOWN_ITEM, m_shownItem);
    }

    CStoreSlide m_slide{0.125f};
    uint32_t m_category = STORE_CATEGORIES;
    uint32_t m_shownItem = STORE_ITEM_NONE;
    TArray<uint32_t> m_items;
};

}  // namespace

constinit const TFrameProc<uint32_t> StoreItemTileProc = FrameProcOf<CTile>("StoreItemTile");
constinit const TFrameProc<> StoreItemStripProc = FrameProcOf<CStrip>("StoreItemStrip");
