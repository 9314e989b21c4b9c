// The action bar, the fill bar and the rectangle bar.
#include "Vq/Ui/Controls/UiCtlProgress.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Ui/Controls/IUiBar.h"

namespace {

using namespace UiBar;

uint32_t MixColors(uint32_t from, uint32_t to, float t) {
    uint32_t color = 0;
    for (uint32_t shift = 0; shift < 32; shift += 8) {
        const auto a = static_cast<float>(from >> shift & 0xFF), b = static_cast<float>(to >> shift & 0xFF);
        color |= static_cast<uint32_t>(std::lround(a + (b - a) * t)) << shift;
    }
    return color;
}

class CActionBar final : public CSkinnedBar {
    static constexpr uint32_t LAYER_FRAME = FRAME_CONTENT_SELECTION, LAYER_FLASH = FRAME_CONTENT_TOP;
    static constexpr FrameInsets FRAME = {3, 3, 4, 2};
    static constexpr float FADE_SECONDS = 0.3f, FLASH_RISE_SECONDS = 0.2f, FLASH_FALL_SECONDS = 1;

public:
    struct Shared {
        static FillSource Load(const PictureAsset& picture) { return LoadFill(picture, 180, 186); }
        FillSource sources[UI_CTL_PROGRESS_ACTION_SKINS] = {
            Load(PICTURE_ACTION_RED), Load(PICTURE_ACTION_TURQUOISE), Load(PICTURE_ACTION_AMBER),
            Load(PICTURE_ACTION_VIOLET)};
    };

    CActionBar() { m_textLayers = CTL_TEXT_LAYER; }

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {4, 2, 4, 2}); }
    void OnMessage(FrameMsg& msg) override {
        CBar::OnMessage(msg);
        msg.On(UI_CTL_PROGRESS_ACTION_MSG_FLASH_FAILED, [&] { Flash(PICTURE_ACTION_FLASH_FAILED); });
        msg.On(UI_CTL_PROGRESS_ACTION_MSG_FLASH_DONE, [&] { Flash(PICTURE_ACTION_FLASH_DONE); });
        msg.On(UI_CTL_PROGRESS_ACTION_MSG_SET_SKIN, [&](EUiActionSkin skin) {
            ASSERT(skin <= UI_CTL_PROGRESS_ACTION_SKINS);
            SetSource(skin < UI_CTL_PROGRESS_ACTION_SKINS ? &FrameGetShared<Shared>().sources[skin] : nullptr,
                      FADE_SECONDS);
        });
    }

private:
    void Flash(const PictureAsset& picture) {
        m_flash = &picture;
        m_flashSeconds = 0;
        StartAnimating();
        Redraw(FrameContentMask(LAYER_FLASH));
    }

    bool Animate(float seconds) override {
        const bool hasFaded = CSkinnedBar::Animate(seconds);
        if (!m_flash) return hasFaded;
        m_flashSeconds += seconds;
        if (m_flashSeconds >= FLASH_RISE_SECONDS + FLASH_FALL_SECONDS) {
            m_flash = nullptr;
            Redraw(FrameContentMask(LAYER_FLASH));
        }
        return true;
    }

    void Draw(const CtlProgressDraw& draw) override {
        if (draw.HasLayer(LAYER_FILL)) AddFill(m_source, draw.GetFraction(), LAYER_FILL);
        if (draw.HasLayer(LAYER_OVERLAY) && IsFading())
            AddFill(m_previous, draw.GetFraction(), LAYER_OVERLAY);
        if (draw.HasLayer(FRAME_CONTENT_TEXT) && !draw.text.empty() && HasRoomForText())
            AddText(draw, 0, GR_FONT_FLAG_GLOW, FRAME_CONTENT_TEXT);
        if (draw.HasLayer(LAYER_FRAME)) AddFrame(PICTURE_ACTION_FRAME, FRAME, LAYER_FRAME);
        if (draw.HasLayer(LAYER_FLASH) && m_flash)
            AddFrame({*m_flash, GR_TEXOP_ADD_ALPHA}, FRAME, LAYER_FLASH);
    }

    uint32_t GetColor(uint32_t layer) const override {
        if (layer == LAYER_OVERLAY) return White(GetPreviousOpacity());
        if (layer != LAYER_FLASH) return UI_COLOR_WHITE;
        const float fallen = m_flashSeconds - FLASH_RISE_SECONDS;
        return White(fallen < 0 ? GetShareLeft(m_flashSeconds, FLASH_RISE_SECONDS)
                                : GetShareLeft(FLASH_FALL_SECONDS - fallen, FLASH_FALL_SECONDS));
    }

    const PictureAsset* m_flash = nullptr;
    float m_flashSeconds = 0;
};

class CFillBar final : public CBar {
    static constexpr uint32_t LAYER_ARROWS = FRAME_CONTENT_TEXT, LAYER_FRAME = FRAME_CONTENT_SELECTION;

    struct ColorFade {
        static constexpr float SECONDS = 0.5f;
        uint32_t from = UI_COLOR_WHITE, to = UI_COLOR_WHITE;
        float secondsLeft = 0;

        uint32_t Get() const { return MixColors(to, from, GetShareLeft(secondsLeft, SECONDS)); }
        void Start(uint32_t color) { *this = {Get(), color, SECONDS}; }
        bool Advance(float seconds) {
            return std::exchange(secondsLeft, std::max(secondsLeft - seconds, 0.0f)) > 0;
        }
    };

public:
    struct Shared {
        FillSource body = LoadFill(PICTURE_FILL_BODY, 6, 5), marker = LoadFill(PICTURE_FILL_MARKER, 6, 5);
    };

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {2, 2, 2, 2}); }
    void OnMessage(FrameMsg& msg) override {
        CBar::OnMessage(msg);
        const auto fade = [&](ColorFade& what, uint32_t color) {
            what.Start(color);
            StartAnimating();
        };
        msg.On(UI_CTL_PROGRESS_FILL_MSG_SET_BORDER_COLOR, [&](uint32_t color) { fade(m_border, color); });
        msg.On(UI_CTL_PROGRESS_FILL_MSG_SET_COLOR, [&](uint32_t color) { fade(m_fill, color); });
        msg.On(UI_CTL_PROGRESS_MSG_SET_RATE, [&](int32_t rate) {
            if (std::exchange(m_rate, rate) != rate) Redraw(FrameContentMask(LAYER_ARROWS));
        });
    }

private:
    bool Animate(float seconds) override { return m_border.Advance(seconds) | m_fill.Advance(seconds); }

    void Draw(const CtlProgressDraw& draw) override {
        const Shared& shared = FrameGetShared<Shared>();
        if (draw.HasLayer(LAYER_FILL)) AddFill(&shared.body, draw.GetFraction(), LAYER_FILL);
        if (draw.HasLayer(LAYER_OVERLAY)) AddFill(&shared.marker, draw.GetFraction(), LAYER_OVERLAY);
        if (draw.HasLayer(LAYER_ARROWS)) AddArrows(m_rate, 0, LAYER_ARROWS);
        if (draw.HasLayer(LAYER_FRAME))
            AddFrame({PICTURE_FILL_FRAME, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED}, {3, 3, 3, 3}, LAYER_FRAME);
    }

    uint32_t GetColor(uint32_t layer) const override {
        return layer == LAYER_FILL ? m_fill.Get() : layer == LAYER_FRAME ? m_border.Get() : UI_COLOR_WHITE;
    }

    ColorFade m_border, m_fill;
    int32_t m_rate = 0;
};

class CRectBar final : public CBar {
public:
    struct Shared {
        HGrMaterial white = UiArtCreateMaterial(GrBuildColorTexture(UI_COLOR_WHITE));
    };

    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {}); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        Answer(desired, {available.x, 3 * FrameGetPixelSize()});
    }
    void OnMessage(FrameMsg& msg) override {
        CBar::OnMessage(msg);
        msg.On(UI_CTL_PROGRESS_RECT_MSG_FLASH, [&] {
            m_flash.value = 1;
            StartAnimating();
        });
        msg.On(UI_CTL_PROGRESS_RECT_MSG_SET_COLOR, [&](uint32_t color) {
            m_color = color;
            Recolor();
        });
    }

private:
    bool Animate(float seconds) override {
        if (!ToAlpha(m_flash.value)) return false;
        m_flash.Step(seconds);
        return true;
    }

    void Draw(const CtlProgressDraw& draw) override {
        const auto add = [&](const RectF& rect, uint32_t layer) {
            if (draw.HasLayer(layer) && rect.Width() > 0 && rect.Height() > 0)
                Keep(FrameAddMaterial(m_frame, rect, FrameGetShared<Shared>().white, {1, 1}, {}, layer),
                     layer);
        };
        RectF fill = UiRectGrow(m_rect, -FrameGetPixelSize());
        fill.x1 = fill.x0 + fill.Width() * draw.GetFraction();
        add(m_rect, LAYER_FILL);
        add(fill, LAYER_OVERLAY);
    }

    // The bar fades sooner than the name above it, since its own opacity counts twice.
    uint32_t GetColor(uint32_t layer) const override {
        const uint32_t color = layer == LAYER_OVERLAY ? MixColors(m_color, UI_COLOR_WHITE, m_flash.value) : 0;
        return White(m_opacity) & (color | 0xFF00'0000);
    }

    uint32_t m_color = UI_COLOR_WHITE;
    TSpringDamp<float> m_flash = {0.5f, 0, 0, 0};
};

}  // namespace

constinit const TFrameProc<> UiCtlProgressActionProc = FrameProcOf<CActionBar>("UiCtlProgressAction");
constinit const TFrameProc<> UiCtlProgressFillProc = FrameProcOf<CFillBar>("UiCtlProgressFill");
constinit const TFrameProc<> UiCtlProgressRectProc = FrameProcOf<CRectBar>("UiCtlProgressRect");
