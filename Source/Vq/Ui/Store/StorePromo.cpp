// The promotion page, which may be the store's first.
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Store/Art/Assets.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StoreFiles.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

// The ground behind a heading.
class CPromoStrip final : public CFrameClass {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        const float rim = FrameGetFontHeight(m_frame) / 4;
        RectF rect = UiRectGrow(update.frameRect, rim);
        std::swap(rect.x0, rect.x1);
        FrameAddArtFrame(m_frame, rect, {}, PICTURE_STORE_TAB_BAR, FRAME_CONTENT_BACKGROUND);
    }
};
constinit const TFrameProc<> StorePromoStripProc = FrameProcOf<CPromoStrip>("StorePromoStrip");

class CPromo final : public CStorePanel {
    enum : uint32_t {
        WARE,
        FIRST_BULLET,
        GO_ON = 5,
        TITLE,
        PRICE,
        FIRST_POINT,
        BRINGS = 12,
        SET_PRICE,
        SETS,
        NO_MONEY,
        PAYING,
    };
    static constexpr TextId POINTS[] = {TEXT_STORE_PROMO_LANDS, TEXT_STORE_PROMO_SKILLS,
                                        TEXT_STORE_PROMO_SLOTS, TEXT_STORE_PROMO_TRAVEL};
    static constexpr FrameInsets RIM = {5, 10, 0, 5};

public:
    static FrameRecipe Base() { return StorePanelFrameProc(); }

    void OnFrameCreate() {
        constexpr TextId prices[] = {TEXT_STORE_PROMO_PRICE_CROWNS, TEXT_STORE_PROMO_PRICE_CROWNS,
                                     TEXT_STORE_PROMO_PRICE_FLORINS, TEXT_STORE_PROMO_PRICE_MARKS};
        constexpr TextId setPrices[] = {TEXT_STORE_PROMO_SET_CROWNS, TEXT_STORE_PROMO_SET_CROWNS,
                                        TEXT_STORE_PROMO_SET_FLORINS, TEXT_STORE_PROMO_SET_MARKS};
        const uint32_t currency = StoreGetCart().GetCurrency();
        Create(WARE, StorePictureProc({PICTURE_STORE_PROMO_WARE.fileId, {256, 256}}));
        for (uint32_t point = 0; point < std::size(POINTS); ++point) {
            Create(FIRST_BULLET + point, StorePictureProc({PICTURE_STORE_PROMO_BULLET.fileId, {32, 32}}));
            CreateText(FIRST_POINT + point, POINTS[point], TEXT_STYLE_BODY, CTLTEXT_STYLE_VCENTER);
        }
        CreateText(GO_ON, TEXT_STORE_PROMO_GO_ON, TEXT_STYLE_HEADER2,
                   CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER);
        CreateText(TITLE, TEXT_STORE_PROMO_TITLE, TEXT_STYLE_BANNER_SUB, CTLTEXT_STYLE_CENTER);
        CreateText(PRICE, prices[currency], TEXT_STYLE_HEADER1, CTLTEXT_STYLE_CENTER);
        CreateText(BRINGS, TEXT_STORE_PROMO_BRINGS, TEXT_STYLE_HEADER1);
        CreateText(SETS, TEXT_STORE_PROMO_SETS, TEXT_STYLE_HEADER1);
        CreateText(SET_PRICE, setPrices[currency], TEXT_STYLE_BODY);
        CreateText(PAYING, TEXT_STORE_PROMO_PAYING, TEXT_STYLE_HEADER1);
        CreateText(NO_MONEY, TEXT_STORE_PROMO_NO_MONEY, TEXT_STYLE_BODY);
        for (const uint32_t code : {SETS, PAYING}) FrameAddClass(Child(code), StorePromoStripProc());
        FrameAddClass(Child(GO_ON), StoreHoverFrameProc());
        FrameSetGamepadFlags(Child(GO_ON), FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, STORE_MSG_FILE_READY);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float gap = GetHalfLine();
        const Bands bands = GetBands(layout.frameRect);
        // The banner is calm in its right third, below the title.
        RectF calm = {layout.size.x * 0.62f, 0, layout.size.x, bands.banner.y1 * 0.6f};
        FrameMarginsPlace(Child(PRICE), FRAME_MARGINS_TOP | FRAME_MARGINS_ROW, calm);
        FrameMarginsShrink(gap, FRAME_MARGINS_TOP, calm);
        FrameMarginsPlace(Child(GO_ON), FRAME_MARGINS_TOP | FRAME_MARGINS_CENTER, calm,
                          {FrameAtLeast(200), FrameExactly(4 * gap)});

        auto margins = CFrameMargins::ForPlacing(layout.size);
        margins.Shrink(bands.sky.y0, FRAME_MARGINS_BOTTOM);
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(TITLE));
        margins.Shrink(3 * gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        constexpr float narrowest = 800;  // with room for the picture beside the words
        FrameShow(Child(WARE), layout.size.x >= narrowest);
        if (FrameIsShown(Child(WARE))) {
            margins.Place(Child(WARE), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
            margins.Shrink(3 * gap, FRAME_MARGINS_LEFT);
        }
        PlaceWords(margins, gap);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_DECORATION)) return;
        const Bands bands = GetBands(update.frameRect);
        if (StoreFileRequest(PICTURE_STORE_PROMO_BANNER.fileId))
            FrameAddArt(m_frame, bands.banner, PICTURE_STORE_PROMO_BANNER, FRAME_CONTENT_DECORATION);
        StoreDrawBand(m_frame, bands.band, FRAME_CONTENT_DECORATION);
        if (StoreFileRequest(PICTURE_STORE_PROMO_SKY.fileId))
            FrameAddArt(m_frame, bands.sky, PICTURE_STORE_PROMO_SKY, FRAME_CONTENT_DECORATION);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        StorePlayClick();
        const Coord2f point = FrameConvertPoint(m_frame, mouse.point, {});
        if (mouse.button == MOUSE_LEFT && MathRectContains(FrameGetScreenRect(Child(GO_ON)), point))
            FrameNotify(m_frame, STORE_NOTIFY_GO_HOME);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_MSG_FILE_READY, [&] { FrameClearContent(m_frame); });
    }

private:
    // Areas of the page, from the bottom up.
    struct Bands {
        RectF banner, band, sky;
    };
    static Bands GetBands(const RectF& page) {
        const auto [x0, y0, x1, y1] = UiRectGrow(page, {-RIM.left, -RIM.bottom, -RIM.right, -RIM.top});
        const float scale = (x1 - x0) / static_cast<float>(PICTURE_STORE_PROMO_BANNER.dims.x);
        const float bannerTop = y0 + scale * static_cast<float>(PICTURE_STORE_PROMO_BANNER.dims.y);
        const float bandTop = bannerTop + scale * STORE_BAND_HEIGHT;
        return {{x0, y0, x1, bannerTop}, {x0, bannerTop, x1, bandTop}, {x0, bandTop, x1, y1}};
    }

    void CreateText(uint32_t code, TextId text, EConstTxtStyle style, uint32_t styles = 0) const {
        AddText(code, text, {style, UI_COLOR_WHITE, GR_FONT_FLAG_SHADOW, styles});
    }

    void PlaceWords(CFrameMargins& margins, float gap) const {
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(BRINGS));
        for (uint32_t point = 0; point < std::size(POINTS); ++point) {
            CFrameMargins row = margins;
            const float height = row.Place(Child(FIRST_BULLET + point),
                                           FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X)
                                     .Height();
            row.Shrink(gap / 2, FRAME_MARGINS_LEFT);
            margins.Shrink(
                row.PlaceRow(Child(FIRST_POINT + point), {.height = FrameAtLeast(height)}).Height(),
                FRAME_MARGINS_TOP);
        }
        // In a low window the points are all.
        for (const auto& [heading, text] : {std::pair(SETS, SET_PRICE), {PAYING, NO_MONEY}}) {
            const auto [width, room] = margins.GetRect().Size();
            const float height = FrameMeasure(Child(heading), {width, 0}).y +
                                 FrameMeasure(Child(text), {width, 0}).y + 2 * gap;
            for (const uint32_t code : {heading, text}) {
                FrameShow(Child(code), height <= room);
                if (height > room) continue;
                margins.Shrink(gap, FRAME_MARGINS_TOP);
                margins.PlaceRow(Child(code));
            }
        }
    }
};

}  // namespace

constinit const TFrameProc<> StorePromoProc = FrameProcOf<CPromo>("StorePromo");
