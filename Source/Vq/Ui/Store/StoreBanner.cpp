// The wide banner of the running promotion, with its text where the picture is calm.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Store/Art/StoreBanners.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

constexpr Coord2f PICTURE_SIZE = {1024, 256};
constexpr uint32_t ORANGE = 0xFFFFBA00;

// The text's place. Lengths are shares of the picture's.
struct BannerLook {
    float width, fromRight, top;
    EConstTxtStyle upperStyle = TEXT_STYLE_BANNER_SUB;
    uint32_t upperColor = UI_COLOR_WHITE;
    bool hasTag = false;
};
constexpr BannerLook COLUMN = {0.35f, 0.025f, 0.5f};
constexpr BannerLook TAGGED = {.width = 0.28333f, .fromRight = 0.05f, .top = 0.6f, .hasTag = true};
constexpr BannerLook FESTIVE = {.width = 0.4f, .fromRight = 0.025f, .top = 0.47f, .upperColor = ORANGE};
// Indexed by the banner's kind.
constexpr BannerLook LOOKS[] = {COLUMN,
                                {0.375f, 0.575f, 0.85f},
                                TAGGED,
                                TAGGED,
                                {0.6f, 0.4f, 0.6f, TEXT_STYLE_BANNER},
                                {0.35f, 0.025f, 0.37f},
                                {0.35f, 0.025f, 0.47f},
                                COLUMN,
                                COLUMN,
                                COLUMN,
                                {0.75f, -0.16f, 0.45f, TEXT_STYLE_BANNER},
                                COLUMN,
                                COLUMN,
                                FESTIVE,
                                FESTIVE,
                                FESTIVE,
                                FESTIVE,
                                FESTIVE,
                                FESTIVE,
                                COLUMN,
                                COLUMN,
                                COLUMN};
static_assert(std::size(LOOKS) == std::size(STORE_BANNERS));

// The tag only lights up under the pointer: a press goes to the banner.
class CTag final : public CStorePanel {
    enum { TEXT };

public:
    void OnFrameCreate() {
        AddText(TEXT, TEXT_STORE_TAG);
        FrameSetMouseFlags(m_frame, 0, FRAME_MOUSE_FLAG_LEFT);
    }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(TEXT), FRAME_MARGINS_CENTER); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Coord2f text = FrameMeasure(Child(TEXT), available);
        const float line = FrameGetFontHeight(m_frame);
        desired = {std::max(text.x, 120.f) + line, text.y + line};
    }
    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        FrameAddArtFrame(m_frame, UiRectGrow(update.frameRect, {9, 22, 25, 12}), {16.6667f, 12, 34.3333f, 12},
                         FrameHasMouseFocus(m_frame) ? PICTURE_STORE_TAG_HOVER : PICTURE_STORE_TAG,
                         FRAME_CONTENT_BACKGROUND);
    }
};
constinit const TFrameProc<> StorePromoTagProc = FrameProcOf<CTag>("StorePromoTag");

class CBanner final : public CStorePanel {
    enum : uint32_t { PICTURE, TAG, LEFT_FILL, RIGHT_FILL, LOWER, UPPER };

public:
    void OnFrameCreate(uint32_t kind) {
        m_kind = kind;
        const StoreBannerArt& art = STORE_BANNERS[kind];
        const BannerLook& look = LOOKS[kind];
        Create(PICTURE, StorePictureProc({art.picture, PICTURE_SIZE}));
        for (const uint32_t code : {LEFT_FILL, RIGHT_FILL})
            FrameSetLayer(Create(code, StorePictureProc({PICTURE_STORE_BANNER_FILL.fileId, {64, 64}})), -1);
        CreateLine(UPPER, art.upper, look.upperStyle, look.upperColor);
        CreateLine(LOWER, art.lower, TEXT_STYLE_BANNER_SUB, UI_COLOR_WHITE);
        if (look.hasTag) FrameSetLayer(Create(TAG, StorePromoTagProc(), FRAME_STYLE_PARENT_LAYOUT), 1);
        MakeGamepadTarget();
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {FrameGetScreenSize().x, GetPictureSize().y};
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f picture = GetPictureSize();
        const float side = (layout.size.x - picture.x) / 2;
        FrameSetPosSize(Child(PICTURE), {side, 0}, picture);
        for (const uint32_t code : {LEFT_FILL, RIGHT_FILL}) {
            FrameShow(Child(code), side >= 1);
            FrameSetPosSize(Child(code), {code == LEFT_FILL ? 0 : side + picture.x, 0},
                            {std::max(side, 1.f), picture.y});
        }
        PlaceWords(side, picture);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        FrameNotify(m_frame, STORE_BANNER_NOTIFY_PRESSED, m_kind);
        StorePlayClick();
    }

private:
    // The narrowest screens are a little narrower than the picture.
    static Coord2f GetPictureSize() {
        return PICTURE_SIZE * std::min(1.f, FrameGetScreenSize().x / PICTURE_SIZE.x);
    }

    void CreateLine(uint32_t code, TextId text, EConstTxtStyle style, uint32_t color) const {
        if (text == TEXT_ID_NONE) return;
        FrameSetLayer(AddText(code, text, {style, color, GR_FONT_FLAG_SHADOW, CTLTEXT_STYLE_CENTER}), 1);
    }

    void PlaceWords(float pictureLeft, Coord2f picture) const {
        const BannerLook& look = LOOKS[m_kind];
        // A text column that would extend beyond the picture is narrowed on both sides, to stay on the
        // screen.
        const float width = (look.width + 2 * std::min(look.fromRight, 0.f)) * picture.x;
        const float middle = pictureLeft + (1 - look.fromRight - look.width / 2) * picture.x;
        const float line = FrameGetFontHeight(m_frame);
        float y = look.top * picture.y;
        for (const uint32_t code : {UPPER, LOWER}) {
            if (!Child(code)) continue;
            const float height = FrameMeasure(Child(code), {width, 0}).y;
            y -= height + (code == LOWER ? line - 10 : 0);
            FrameSetPosSize(Child(code), {middle - width / 2, y}, {width, height});
        }
        if (!Child(TAG)) return;
        const Coord2f size = FrameMeasure(Child(TAG), {width, 0});
        FrameSetPosSize(Child(TAG), {middle - size.x / 2, y - std::max(2 * line, size.y) - 12}, size);
    }

    uint32_t m_kind = 0;
};

}  // namespace

constinit const TFrameProc<uint32_t> StorePromoBannerProc = FrameProcOf<CBanner>("StorePromoBanner");
