// What the four kinds of progress bars (UiCtlProgress.h) share. For this folder alone.
#pragma once

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"

namespace UiBar {

constexpr uint32_t LAYER_FILL = FRAME_CONTENT_CLIENT, LAYER_OVERLAY = FRAME_CONTENT_IMAGE;
constexpr uint32_t FILL_LAYERS = FrameContentMask(LAYER_FILL, LAYER_OVERLAY);
constexpr uint32_t TEXT_FLAGS = FRAME_TEXT_CENTER | FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE;

// A bar's picture, from full in the first column to empty in the last. The visible edge between the two lies
// from `edgeStart` to `edgeEnd`.
struct FillSource {
    HGrMaterial material;
    float width, edgeStart, edgeEnd;
};

inline FillSource LoadFill(const PictureAsset& picture, float edgeStart, float edgeEnd) {
    return {UiArtCreateMaterial(UiArtLoadTexture(picture)), static_cast<float>(picture.dims.x), edgeStart,
            edgeEnd};
}

// Smoothstep from 1, when all of the time is left, down to 0.
inline float GetShareLeft(float secondsLeft, float span) {
    const float t = std::clamp(secondsLeft / span, 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

inline uint8_t ToAlpha(float opacity) { return static_cast<uint8_t>(std::lround(opacity * UINT8_MAX)); }

// Builds each bar horizontally, and rotates the models of a vertical one. It applies the frame's opacity to
// its models itself, since some have an alpha of their own.
class CBar : public CUiSkin {
public:
    static FrameRecipe Base() { return CtlProgressProc(); }

    void OnFrameCreate() { FrameSetManualOpacity(m_frame, true); }
    void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) override { Stop(); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        Answer(desired, {available.x, FrameGetFontHeight(m_frame) + 2});
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_PROGRESS_MSG_DRAW, [&](const CtlProgressDraw& draw) {
            Stop();
            for (uint32_t layer = 0; layer < FRAME_CONTENT_LAYERS; ++layer)
                if (draw.HasLayer(layer)) m_models[layer].Clear();
            m_isUpright = CtlProgressRectIsVertical(draw.clientRect);
            m_rect =
                FrameSnapRectToPixels(m_isUpright ? CtlProgressRotateRect(draw.clientRect) : draw.clientRect);
            Draw(draw);
            Recolor();
        });
        msg.On(CTL_PROGRESS_MSG_INVALIDATE, [&](uint32_t changed) {
            Stop();
            Redraw((changed & CTL_PROGRESS_CHANGED_BAR ? FILL_LAYERS : 0) |
                   (changed & CTL_PROGRESS_CHANGED_TEXT ? m_textLayers : 0));
        });
        msg.On(FRAME_MSG_OPACITY, [&](float opacity) {
            m_opacity = opacity;
            Recolor();
        });
    }

protected:
    virtual void Draw(const CtlProgressDraw& draw) = 0;
    // Returns whether colours have changed. The animation ends when they haven't.
    virtual bool Animate(float seconds) = 0;
    // The colour of all models in the layer, before the frame's opacity.
    virtual uint32_t GetColor(uint32_t layer) const = 0;

    void Redraw(uint32_t layers) const { FrameClearContentLayers(m_frame, layers); }
    // The engine's bar drops the frame's own subscription when it stops running, so this is another.
    void StartAnimating() {
        m_onUpdate = FrameSubscribe(FRAME_MSG_UPDATE, [this](const FrameMsgUpdate& update) {
            if (Animate(update.seconds))
                Recolor();
            else
                m_onUpdate.reset();
        });
    }

    void Keep(const HGrModel& model, uint32_t layer) {
        if (m_isUpright) CtlProgressRotateModels({&model, 1});
        m_models[layer].Add(model);
    }

    // One quad is enough: beyond its ends the texture repeats its first and last column.
    void AddFill(const FillSource* source, float fraction, uint32_t layer) {
        if (!source) return AddPlainFill(fraction, layer);
        const float edge = source->edgeEnd - source->edgeStart;
        const float at = std::round(m_rect.x0 + (m_rect.Width() - edge) * fraction);
        const float left = std::min(at, at + edge) - source->edgeStart;
        const float length = std::max(at, at + edge) + source->width - source->edgeEnd - left;
        const float halfPixel = FrameGetPixelSize() / 2;
        Keep(FrameAddMaterial(
                 m_frame, m_rect, source->material, {m_rect.Width() / length, 1},
                 {(m_rect.x0 + halfPixel - left) / length, halfPixel / std::max(m_rect.Height(), 1.0f)},
                 layer),
             layer);
    }

    void AddFrame(const FrameArt& art, const FrameInsets& outside, uint32_t layer) {
        Keep(AddThirds(UiRectGrow(m_rect, outside), art, layer), layer);
    }

    bool HasRoomForText() const {
        return !m_isUpright && m_rect.Height() >= 0.7f * FrameGetFontHeight(m_frame);
    }

    // Returns the text's width.
    float AddText(const CtlProgressDraw& draw, float overhang, uint32_t fontFlags, uint32_t layer) {
        const float lacking = std::max(FrameGetFontHeight(m_frame) - draw.clientRect.Height(), 0.0f) / 2;
        RectF bounds = {};
        FrameAddText(m_frame, draw.text, UiRectGrow(draw.clientRect, {overhang, lacking, overhang, lacking}),
                     {TEXT_FLAGS, FRAME_TEXT_STYLE_DEFAULT, fontFlags, UI_COLOR_TEXT}, layer,
                     {.bounds = &bounds}, &m_models[layer]);
        return std::max(bounds.Width(), 0.0f);
    }

    // Arrows beside the text, as many as fit, from the bar's edge where that is too near.
    void AddArrows(int32_t rate, float textWidth, uint32_t layer) {
        constexpr Coord2u cell = PICTURE_RATE_ARROWS.cellDims;
        const float height = FrameGetFontHeight(m_frame), width = height * cell.x / cell.y;
        const float count = std::abs(static_cast<float>(rate)), total = width * (count + 1);
        const float halfGap = (textWidth > 0 ? textWidth + 2 * width : 3 * width) / 2;
        const float middle = (m_rect.x0 + m_rect.x1) / 2, y = (m_rect.y0 + m_rect.y1 - height) / 2;
        float x = rate > 0 ? std::max(std::min(m_rect.x1 - total, middle + halfGap), m_rect.x0)
                           : std::min(std::max(m_rect.x0 + total, middle - halfGap), m_rect.x1) - width;
        for (float i = 0; i < count && x >= m_rect.x0 && x + width <= m_rect.x1; ++i) {
            Keep(FrameAddImage(m_frame, {x, y, x + width, y + height}, UiArtGetImages<PICTURE_RATE_ARROWS>(),
                               rate > 0, layer),
                 layer);
            x += rate > 0 ? width : -width;
        }
    }

    void Recolor() const {
        for (uint32_t layer = 0; layer < FRAME_CONTENT_LAYERS; ++layer) {
            const uint32_t color = GetColor(layer);
            const uint8_t alpha = ToAlpha(m_opacity * static_cast<float>(color >> 24) / UINT8_MAX);
            for (const HGrModel& model : m_models[layer]) {
                // Texts keep the colour that they were built with.
                if (!(m_textLayers & FrameContentMask(layer))) GrModelSetColor(model, color);
                GrModelSetAlpha(model, alpha);
            }
        }
    }
    static uint32_t White(float opacity) { return uint32_t{ToAlpha(opacity)} << 24 | 0xFF'FFFF; }

    RectF m_rect = {};  // as if the bar were horizontal
    float m_opacity = 1;
    uint32_t m_textLayers = 0;

private:
    // Glaring colours, because a bar without a skin is a mistake.
    void AddPlainFill(float fraction, uint32_t layer) {
        const float edge = m_rect.x0 + m_rect.Width() * fraction;
        Keep(FrameAddColor(m_frame, {m_rect.x0, m_rect.y0, edge, m_rect.y1}, 0xFFFF00FF, layer), layer);
        Keep(FrameAddColor(m_frame, {edge, m_rect.y0, m_rect.x1, m_rect.y1}, 0xFF800080, layer), layer);
    }

    std::array<TArray<HGrModel>, FRAME_CONTENT_LAYERS> m_models;
    FrameSubscription m_onUpdate;
    bool m_isUpright = false;
};

// A bar that fades its previous fill out over the new one.
class CSkinnedBar : public CBar {
protected:
    void SetSource(const FillSource* source, float fadeSeconds) {
        if (source == m_source) return;
        m_previous = std::exchange(m_source, source);
        m_fadeSpan = m_fadeLeft = m_source && m_previous ? fadeSeconds : 0;
        if (m_fadeLeft > 0) StartAnimating();
        Redraw(FILL_LAYERS);
    }
    bool Animate(float seconds) override {
        if (!IsFading()) return false;
        m_fadeLeft -= seconds;
        if (!IsFading()) Redraw(FILL_LAYERS);
        return true;
    }
    bool IsFading() const { return m_fadeLeft > 0; }
    float GetPreviousOpacity() const { return IsFading() ? GetShareLeft(m_fadeLeft, m_fadeSpan) : 0; }

    const FillSource* m_source = nullptr;
    const FillSource* m_previous = nullptr;

private:
    float m_fadeLeft = 0, m_fadeSpan = 0;
};

}  // namespace UiBar
