#include "Vq/Ui/Controls/UiCtlDisplay.h"

#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlTip.h"

namespace {

RectF Center(Coord2f size, Coord2f area) {
    return {(area.x - size.x) / 2, (area.y - size.y) / 2, (area.x + size.x) / 2, (area.y + size.y) / 2};
}

class CModeIcon final : public CUiSkin {
public:
    void OnFrameCreate(EUiModeIcon icon) { Set(icon); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float side = PICTURE_MODE_ICONS.dims.y;
        desired = {std::min(side, available.x), std::min(side, available.y)};
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t images[UI_MODE_ICONS] = {2, 3, 0, 1};
        const float side = std::min(update.size.x, update.size.y);
        if (update.HasLayer(FRAME_CONTENT_CLIENT) && m_icon < UI_MODE_ICONS)
            FrameAddImage(m_frame, Center({side, side}, update.size), UiArtGetImages<PICTURE_MODE_ICONS>(),
                          images[m_icon], FRAME_CONTENT_CLIENT);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_MODE_ICON_MSG_SET_ICON, [&](EUiModeIcon icon) { Set(icon); });
        msg.On(UI_CTL_MODE_ICON_MSG_ENABLE_TIP, [&](bool enable) {
            m_hasTip = enable;
            if (enable) SetTip();
            if (!enable) FrameClearTip(m_frame);
        });
    }

private:
    void Set(EUiModeIcon icon) {
        ASSERT(icon <= UI_MODE_ICONS);
        if (std::exchange(m_icon, icon) == icon) return;
        if (m_hasTip) SetTip();
        FrameClearContent(m_frame);
    }
    void SetTip() const {
        if (m_icon == UI_MODE_ICON_FIRST_RULE)
            FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(TEXT_MODE_FIRST_RULE)));
        else if (m_icon == UI_MODE_ICON_SECOND_RULE)
            FrameSetTip(m_frame, 0, UiTipTextProc(TextEncodeId(TEXT_MODE_SECOND_RULE)));
        else
            FrameClearTip(m_frame);
    }

    EUiModeIcon m_icon = UI_MODE_ICONS;
    bool m_hasTip = false;
};

// Two bands of light along the edges. The lower half of the picture stands still, and the upper half runs
// around.
class CAnimSelection final : public CUiSkin {
public:
    struct Shared {
        HGrMaterial Make(uint32_t flags) const {
            return GrMaterialCreate(
                {{texture, GR_TEXOP_ADD_ALPHA, GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP_V | flags}},
                GR_MATERIAL_INTERFACE);
        }
        HGrTexture texture = UiArtLoadTexture(PICTURE_SELECTION_LIGHTS);
        HGrMaterial standing = Make(0), running = Make(GR_TEXFLAG_TRANSFORM);
    };

    void OnFrameCreate() { FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE); }
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        m_turn = std::fmod(m_turn + (IsLarge() ? 0.2f : 0.5f) * update.seconds, 1.0f);
        if (m_running) Turn();
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TOP)) return;
        const Shared& shared = FrameGetShared<Shared>();
        m_running = UiArtBuildModel(BuildBand(update.size, 0), shared.running);
        Turn();
        const HGrModel models[] = {UiArtBuildModel(BuildBand(update.size, 0.5f), shared.standing), m_running};
        FrameAddModels(m_frame, models, FRAME_CONTENT_TOP);
    }

private:
    bool IsLarge() const { return HasStyle(UI_CTL_ANIM_SELECTION_STYLE_LARGE); }

    void Turn() const {
        const CGrTransformScope scope(GR_TRANSFORM_TEXTURE);
        GrTransformIdentity(GR_TRANSFORM_TEXTURE);
        GrTransformTranslate(GR_TRANSFORM_TEXTURE, {-m_turn, 0, 0});
        GrModelSetTexTransform(m_running, 0);
    }

    HGrGeoset BuildBand(Coord2f size, float v) const {
        constexpr uint16_t sides = 4;
        constexpr Coord2f corners[sides] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
        const float width = (IsLarge() ? 4.0f : 10.0f) / 77;
        struct Vertex {
            Coord3f position;
            Coord2f uv;
        };
        TArray<Vertex> vertices;
        TArray<uint16_t> indices;
        for (uint16_t i = 0; i <= sides; ++i) {
            const auto [x, y] = corners[i % sides];
            const float u = static_cast<float>(i) / sides;
            vertices.Add({{x * size.x, y * size.y, 0}, {u, v}});
            vertices.Add({{std::abs(x - width) * size.x, std::abs(y - width) * size.y, 0}, {u, v + 0.5f}});
            if (i < sides)
                for (const int corner : {0, 2, 1, 1, 2, 3})
                    indices.Add(static_cast<uint16_t>(2 * i + corner));
        }
        return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices);
    }

    HGrModel m_running;
    float m_turn = 0;
};

class CCtlBullet final : public CUiSkin {
    enum EImage : uint32_t { LIT, DARK };

public:
    static FrameRecipe Base() { return CtlImageListProc({UiArtGetImages<PICTURE_BULLETS>(), LIT}); }

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {0, 0, 2, 0}); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { Answer(desired, {10, 10}); }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CTL_BULLET_MSG_SET_LIT,
               [&](bool isLit) { CtlImageListSetIndex(m_frame, isLit ? LIT : DARK); });
    }
};

class CImageFit final : public CUiSkin {
public:
    static FrameRecipe Base(const UiCtlImageFit& create) { return CtlImageListProc(create.image); }

    void OnFrameCreate(const UiCtlImageFit& create) { m_fit = create.fit; }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        if (m_fit != UI_IMAGE_FIT_NONE) Answer(desired, available);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (m_fit == UI_IMAGE_FIT_NONE) return;
        Stop();
        const auto [list, index] = CtlImageListGetImage(m_frame);
        if (!update.HasLayer(FRAME_CONTENT_IMAGE) || !list || !index) return;
        const Coord2f image = FrameImageListGetImageDims(list);
        const Coord2f scales = {update.size.x / image.x, update.size.y / image.y};
        const Coord2f size = m_fit == UI_IMAGE_FIT_COVER     ? image * std::max({scales.x, scales.y, 1.0f})
                             : m_fit == UI_IMAGE_FIT_CONTAIN ? image * std::min({scales.x, scales.y, 1.0f})
                                                             : update.size;
        FrameAddImage(m_frame, Center(size, update.size), list, *index, FRAME_CONTENT_IMAGE);
    }

private:
    EUiImageFit m_fit = UI_IMAGE_FIT_NONE;
};

class CSeparator final : public CUiSkin {
public:
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }
    void OnFrameGetInsets(FrameInsets& insets) override {
        const float pixel = FrameGetPixelSize();
        if (!IsBeam())
            Answer(insets, IsVertical() ? FrameInsets{3 * pixel, 0, 3 * pixel, 0}
                                        : FrameInsets{0, pixel, 0, 4 * pixel});
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        (IsVertical() ? desired.x : desired.y) = (IsBeam() ? 12.0f : 1.0f) * FrameGetPixelSize();
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t layer = FRAME_CONTENT_BACKGROUND;
        if (!update.HasLayer(layer)) return;
        const RectF rect = IsVertical() ? CtlProgressRotateRect(update.clientRect) : update.clientRect;
        const PictureAsset& line =
            HasStyle(UI_CTL_SEPARATOR_STYLE_BRIGHT) ? PICTURE_LINE_BRIGHT : PICTURE_LINE;
        const HGrModel model =
            IsBeam() ? FrameAddArtFrame(m_frame, UiRectGrow(rect, {7, 0, 8, 0}), PICTURE_BEAM, layer)
                     : FrameAddArt(m_frame, rect, line, {}, {line.dims.x, 1}, layer);
        if (model && IsVertical()) CtlProgressRotateModels({&model, 1});
    }

private:
    bool IsBeam() const { return HasStyle(UI_CTL_SEPARATOR_STYLE_BEAM); }
    bool IsVertical() const { return HasStyle(UI_CTL_SEPARATOR_STYLE_VERTICAL); }
};

class CFadePanel final : public CFrameClass {
    static constexpr float RESTING_OPACITY = 0.7f, FADE_SECONDS = 0.2f;

public:
    void OnFrameCreate() {
        FrameSetOpacity(m_frame, RESTING_OPACITY);
        FrameRegisterMsg(m_frame, FRAME_MSG_MOUSE_FOCUS_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_MOUSE_FOCUS_CHANGED, [&](const FrameMsgMouseFocusChanged& change) {
            const bool isOver = change.focus && FrameContains(m_frame, change.focus);
            if (std::exchange(m_isOver, isOver) != isOver)
                FrameFadeOpacity(m_frame, isOver ? RESTING_OPACITY : 1, isOver ? 1 : RESTING_OPACITY,
                                 FADE_SECONDS);
        });
    }

private:
    bool m_isOver = false;
};

class CBagFrame final : public CUiSkin {
    static constexpr float HEIGHT = 20;

public:
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {0, 0, 0, HEIGHT}); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& outer = update.frameRect;
        const RectF strip = {outer.x0, outer.y1 - HEIGHT, outer.x1, outer.y1};
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            AddThirds(UiRectGrow(strip, {-5, 0, -5, 12}), PICTURE_BAG_TITLE, FRAME_CONTENT_BACKGROUND);
        if (update.HasLayer(UI_LAYER_TITLE))
            FrameAddText(m_frame, IUiGetCaption(m_frame), UiRectGrow(strip, {-32, 0, -32, 0}),
                         {FRAME_TEXT_SINGLE_LINE | FRAME_TEXT_VCENTER, TEXT_STYLE_EMPHASIS, GR_FONT_FLAG_GLOW,
                          UI_COLOR_TITLE},
                         UI_LAYER_TITLE);
    }
};

}  // namespace

constinit const TFrameProc<EUiModeIcon> UiCtlModeIconProc = FrameProcOf<CModeIcon>("UiCtlModeIcon");
constinit const TFrameProc<> UiCtlAnimSelectionProc = FrameProcOf<CAnimSelection>("UiCtlAnimSelection");
constinit const TFrameProc<> UiCtlBulletProc = FrameProcOf<CCtlBullet>("UiCtlBullet");
constinit const TFrameProc<UiCtlImageFit> UiCtlImageFitProc = FrameProcOf<CImageFit>("UiCtlImageFit");
constinit const TFrameProc<> UiCtlSeparatorProc = FrameProcOf<CSeparator>("UiCtlSeparator");
constinit const TFrameProc<> UiCtlFadePanelProc = FrameProcOf<CFadePanel>("UiCtlFadePanel");
constinit const TFrameProc<> UiCtlBagFrameProc = FrameProcOf<CBagFrame>("UiCtlBagFrame");
