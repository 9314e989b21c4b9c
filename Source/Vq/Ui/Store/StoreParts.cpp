#include "Vq/Ui/Store/StoreParts.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Store/Art/Assets.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StoreFiles.h"

namespace {

// Indexed by EStoreEmblem.
constexpr PictureAsset EMBLEMS[STORE_EMBLEMS] = {PICTURE_STORE_BTN_CHAPTERS, PICTURE_STORE_BTN_LEAVE,
                                                 PICTURE_STORE_BTN_CART, PICTURE_STORE_BTN_CHECKOUT,
                                                 PICTURE_STORE_BTN_EXTRAS};

class CPicture final : public CStorePanel {
public:
    void OnFrameCreate(const StorePicture& picture) {
        m_picture = picture;
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, STORE_MSG_FILE_READY);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = m_picture.size; }
    // Loads the texture only when the picture is visible.
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE) || !StoreFileRequest(m_picture.file)) return;
        if (!m_material) m_material = StoreMaterialFromFile(m_picture.file);
        FrameAddMaterial(m_frame, update.clientRect, m_material, m_picture.share, {}, FRAME_CONTENT_IMAGE);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_MSG_FILE_READY, [&](FileId file) {
            if (file == m_picture.file) FrameClearContent(m_frame);
        });
        msg.On(STORE_PICTURE_MSG_SET, [&](const StorePicture& picture) {
            m_picture = picture;
            m_material = nullptr;
            CtlInvalidate(m_frame);
        });
    }

private:
    StorePicture m_picture;
    HGrMaterial m_material;
};

class CPanelFrame final : public CFrameClass {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {5, 5, 5, 5}; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        FrameAddArtFrameThirds(
            m_frame, UiRectGrow(update.frameRect, {13, 26, 11, 16}),
            GetClassFlags() & STORE_PANEL_SOLID ? PICTURE_STORE_PANEL_CART : PICTURE_STORE_PANEL,
            FRAME_CONTENT_BACKGROUND);
    }
};

class CHoverFrame final : public CFrameClass {
public:
    void OnFrameCreate() { FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_HOVER, FRAME_MOUSE_FLAG_LEFT); }
    void OnFrameMouseFocus(bool) override {
        FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_TOP));
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_TOP) && FrameHasMouseFocus(m_frame))
            FrameAddArtFrameThirds(m_frame, UiRectGrow(update.frameRect, 4), PICTURE_STORE_HOVER,
                                   FRAME_CONTENT_TOP);
    }
};

CodedView EncodePrice(const StorePrice& price) {
    const auto in = [&](uint32_t currency) { return StoreEncodeAmount(price.prices[currency], currency); };
    if (price.currency == STORE_CURRENCY_UNSETTLED)
        return TextConcatCoded(TextConcatId(in(STORE_CURRENCY_FLORINS), TEXT_ID_LINE_BREAK),
                               in(STORE_CURRENCY_MARKS));
    if (price.former <= 0) return in(price.currency);
    return TextEncodeId(TEXT_STORE_REDUCED, StoreEncodeAmount(price.former, price.currency),
                        in(price.currency));
}

class CPrice final : public CFrameClass {
public:
    static FrameRecipe Base(const std::optional<StorePrice>& price) {
        return CtlTextMlProc(price ? EncodePrice(*price) : TextEncodeId(TEXT_ID_EMPTY));
    }
    // The line breaks only between two currencies.
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = SendToBase(FRAME_MSG_MEASURE, {FRAME_LENGTH_UNBOUNDED, FRAME_LENGTH_UNBOUNDED});
        Stop();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_PRICE_MSG_SET,
               [&](const StorePrice& price) { CtlTextMlSetCodedText(m_frame, EncodePrice(price)); });
    }
};

class CTabButton final : public CStorePanel {
    enum { CAPTION };
    enum : uint32_t { IMAGE_NORMAL, IMAGE_HOVERED, IMAGE_SELECTED, IMAGE_GLOW };

public:
    struct Shared {
        Shared() { std::ranges::transform(EMBLEMS, images, UiArtCreateImageList); }
        HFrameImageList images[STORE_EMBLEMS];
    };

    void OnFrameCreate(const StoreTabButton& button) {
        m_emblem = button.emblem;
        AddText(CAPTION, button.caption,
                {.textStyle = IsCategory() ? TEXT_STYLE_HEADER1 : TEXT_STYLE_BODY,
                 .styles = CTLTEXT_STYLE_SINGLE_LINE});
        MakeGamepadTarget();
        UpdateLook();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {FrameMeasureUnbounded(Child(CAPTION)).x + available.y, available.y};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        auto margins = CFrameMargins::ForPlacing(layout.size);
        const uint32_t edge = IsCategory() ? FRAME_MARGINS_LEFT : FRAME_MARGINS_RIGHT;
        margins.Shrink(layout.size.y, edge);
        margins.Place(Child(CAPTION), FRAME_MARGINS_CENTER);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t disabledTint = 0x8F8F8F8F;
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        const float side = std::min(update.size.x, update.size.y),
                    left = IsCategory() ? 0 : update.size.x - side;
        const RectF square = {left, 0, left + side, side};
        const HFrameImageList& images = FrameGetShared<Shared>().images[m_emblem];
        const HGrModel model = FrameAddImage(m_frame, square, images, GetImage(), FRAME_CONTENT_BACKGROUND);
        if (model && !FrameIsEnabled(m_frame)) GrModelSetColor(model, disabledTint);
        m_glowModel =
            m_glow ? FrameAddImage(m_frame, square, images, IMAGE_GLOW, FRAME_CONTENT_DECORATION) : nullptr;
        ShowGlow();
    }

    void OnFramePrepare(float seconds) override {
        m_glow->Step(seconds);
        if (m_glow->value > 0.9f) m_glow->target = 0;
        if (m_glow->value < 0.1f) m_glow->target = 1;
        ShowGlow();
    }

    void OnFrameEnable(bool) override { UpdateLook(); }
    void OnFrameMouseFocus(bool) override { UpdateLook(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) Press();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_BUTTON_MSG_PRESS, [&] { Press(); });
        msg.On(STORE_BUTTON_MSG_GLOW, [&](bool glows) { SetGlow(glows); });
        msg.On(STORE_BUTTON_MSG_SELECT, [&](bool isSelected) {
            m_isSelected = isSelected;
            UpdateLook();
        });
    }

private:
    bool IsCategory() const { return m_emblem == STORE_EMBLEM_CHAPTERS || m_emblem == STORE_EMBLEM_EXTRAS; }
    uint32_t GetImage() const {
        if (!FrameIsEnabled(m_frame)) return IMAGE_NORMAL;
        if (FrameHasMouseFocus(m_frame)) return IMAGE_HOVERED;
        return m_isSelected && IsCategory() ? IMAGE_SELECTED : IMAGE_NORMAL;
    }

    void UpdateLook() const {
        const uint32_t color = FrameHasMouseFocus(m_frame) ? UI_COLOR_WHITE : UI_COLOR_TITLE;
        CtlTextSetColor(Child(CAPTION), FrameIsEnabled(m_frame) ? color : CTL_COLOR_DISABLED);
        FrameClearContent(m_frame);
    }

    void Press() {
        m_isSelected = true;
        FrameNotify(m_frame, STORE_BUTTON_NOTIFY_PRESSED);
        UpdateLook();
        StorePlayClick();
    }

    void SetGlow(bool glows) {
        if (glows == m_glow.has_value()) return;
        if (glows) {
            m_glow = {0.5f, 0, 1, 0};
            FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
        } else {
            m_glow.reset();
            m_glowModel = nullptr;
            FrameUnregisterMsg(m_frame, FRAME_MSG_PREPARE);
        }
        FrameClearContent(m_frame);
    }
    void ShowGlow() const {
        if (m_glowModel)
            GrModelSetAlpha(m_glowModel, static_cast<uint8_t>(std::clamp(m_glow->value, 0.f, 1.f) * 255));
    }

    EStoreEmblem m_emblem = STORE_EMBLEM_CHAPTERS;
    bool m_isSelected = false;
    std::optional<TSpringDamp<float>> m_glow;
    HGrModel m_glowModel;
};

}  // namespace

constinit const TFrameProc<StorePicture> StorePictureProc = FrameProcOf<CPicture>("StorePicture");
constinit const TFrameProc<> StorePanelFrameProc = FrameProcOf<CPanelFrame>("StorePanelFrame");
constinit const TFrameProc<> StoreHoverFrameProc = FrameProcOf<CHoverFrame>("StoreHoverFrame");
constinit const TFrameProc<std::optional<StorePrice>> StorePriceProc = FrameProcOf<CPrice>("StorePrice");
constinit const TFrameProc<StoreTabButton> StoreTabButtonProc = FrameProcOf<CTabButton>("StoreTabButton");

void CStorePanel::MakeGamepadTarget() const {
    FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
}

void StorePlayClick() { UiPlaySound(SOUND_CARD_SELECT); }

bool StoreRequestArt() {
    bool hasAll = true;
    for (const PictureAsset& picture : EMBLEMS) hasAll &= StoreFileRequest(picture.fileId);
    for (const PictureAsset& picture :
         {PICTURE_STORE_LOGO, PICTURE_STORE_TOP_BAR, PICTURE_STORE_TAB_BAR, PICTURE_STORE_BACKGROUND,
          PICTURE_STORE_PANEL, PICTURE_STORE_PANEL_CART, PICTURE_STORE_HOVER, PICTURE_STORE_BAND,
          PICTURE_STORE_BADGE, PICTURE_STORE_TAG, PICTURE_STORE_TAG_HOVER})
        hasAll &= StoreFileRequest(picture.fileId);
    return hasAll;
}

FrameRecipe StoreDivider() { return StorePictureProc({PICTURE_STORE_DIVIDER.fileId, {16, 16}}); }

void StoreDrawBand(FrameId frame, const RectF& rect, uint32_t layer) {
    FrameAddArt(frame, rect, PICTURE_STORE_BAND, {}, {PICTURE_STORE_BAND.dims.x, STORE_BAND_HEIGHT}, layer);
}

CodedView StoreEncodeAmount(float amount, uint32_t currency) {
    const auto text = currency == STORE_CURRENCY_FLORINS ? TEXT_STORE_FLORINS
                      : currency == STORE_CURRENCY_MARKS ? TEXT_STORE_MARKS
                                                         : TEXT_STORE_CROWNS;
    return TextEncodeId(text, StoreFormatAmount(amount, currency));
}

bool CStoreSlide::Step(float seconds) {
    constexpr float unseen = 0.0002f;
    if (m_spring.value == m_spring.target) return false;
    m_spring.Step(seconds);
    if (std::abs(m_spring.value - m_spring.target) < unseen)
        m_spring = {m_spring.smoothTime, m_spring.target, m_spring.target, 0};
    return true;
}
