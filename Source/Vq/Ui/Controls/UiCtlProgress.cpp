#include "Vq/Ui/Controls/UiCtlProgress.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Ui/Controls/IUiSkin.h"

namespace {

constexpr uint32_t LAYER_FILL = FRAME_CONTENT_CLIENT, LAYER_OVERLAY = FRAME_CONTENT_IMAGE;
constexpr uint32_t FILL_LAYERS = FrameContentMask(LAYER_FILL, LAYER_OVERLAY);
constexpr uint32_t TEXT_FLAGS = FRAME_TEXT_CENTER | FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE;

// A picture whose first column is the full bar and whose last is the empty one, with the edge between them.
struct FillSource {
    HGrMaterial material;
    float width, edgeStart, edgeEnd;
};

FillSource LoadFill(const PictureAsset& picture, float edgeStart, float edgeEnd) {
    return {UiArtCreateMaterial(UiArtLoadTexture(picture)), static_cast<float>(picture.dims.x), edgeStart,
            edgeEnd};
}

// From 1, when all of the time is left, down to 0, gently at both ends.
float GetShareLeft(float secondsLeft, float span) {
    const float t = std::clamp(secondsLeft / span, 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

uint32_t MixColors(uint32_t from, uint32_t to, float t) {
    uint32_t color = 0;
    for (uint32_t shift = 0; shift < 32; shift += 8) {
        const auto a = static_cast<float>(from >> shift & 0xFF), b = static_cast<float>(to >> shift & 0xFF);
        color |= static_cast<uint32_t>(std::lround(a + (b - a) * t)) << shift;
    }
    return color;
}

uint8_t ToAlpha(float opacity) { return static_cast<uint8_t>(std::lround(opacity * UINT8_MAX)); }

// Builds lying bars, and turns them upright where need be. It fades its models itself, since some have an
// alpha of their own.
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
    // Whether colours have changed.
    virtual bool Animate(float seconds) = 0;
    // Of all in the layer, before the frame's opacity.
    virtual uint32_t GetColor(uint32_t layer) const = 0;

    void Redraw(uint32_t layers) const { FrameClearContentLayers(m_frame, layers); }
    // Not the frame's subscription, which the engine's bar drops when it stops running.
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

    // One quad: beyond its ends the picture repeats its first and last column.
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

    // Returns its width.
    float AddText(const CtlProgressDraw& draw, float overhang, uint32_t fontFlags, uint32_t layer) {
        const float lacking = std::max(FrameGetFontHeight(m_frame) - draw.clientRect.Height(), 0.0f) / 2;
        RectF bounds = {};
        FrameAddText(m_frame, draw.text, UiRectGrow(draw.clientRect, {overhang, lacking, overhang, lacking}),
                     {TEXT_FLAGS, FRAME_TEXT_STYLE_DEFAULT, fontFlags, UI_COLOR_TEXT}, layer,
                     {.bounds = &bounds}, &m_models[layer]);
        return std::max(bounds.Width(), 0.0f);
    }

    // Beside the text, as many as fit.
    void AddArrows(int32_t rate, float textWidth, uint32_t layer) {
        constexpr Coord2u cell = PICTURE_RATE_ARROWS.GetCellDims();
        const float height = FrameGetFontHeight(m_frame), width = height * cell.x / cell.y;
        const float count = std::abs(static_cast<float>(rate)), total = width * (count + 1);
        const float halfGap = (textWidth > 0 ? textWidth + 2 * width : 3 * width) / 2;
        const float middle = (m_rect.x0 + m_rect.x1) / 2, y = (m_rect.y0 + m_rect.y1 - height) / 2;
        float x = rate > 0 ? std::max(std::min(m_rect.x1 - total, middle + halfGap), m_rect.x0)
                           : std::min(std::max(m_rect.x0 + total, middle - halfGap), m_rect.x1) - width;
        for (float i = 0; i < count && x >= m_rect.x0 && x + width <= m_rect.x1; ++i) {
            Keep(FrameAddImage(m_frame, {x, y, x + width, y + height}, IUiGetImages<PICTURE_RATE_ARROWS>(),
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

    RectF m_rect = {};  // lying
    float m_opacity = 1;
    uint32_t m_textLayers = 0;

private:
    // Loud on purpose: somebody has forgotten the skin.
    void AddPlainFill(float fraction, uint32_t layer) {
        const float edge = m_rect.x0 + m_rect.Width() * fraction;
        Keep(FrameAddColor(m_frame, {m_rect.x0, m_rect.y0, edge, m_rect.y1}, 0xFFFF00FF, layer), layer);
        Keep(FrameAddColor(m_frame, {edge, m_rect.y0, m_rect.x1, m_rect.y1}, 0xFF800080, layer), layer);
    }

    std::array<TArray<HGrModel>, FRAME_CONTENT_LAYERS> m_models;
    FrameSubscription m_onUpdate;
    bool m_isUpright = false;
};

// A bar whose fill before fades out over a new one.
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

class CActionBar final : public CSkinnedBar {
    static constexpr uint32_t LAYER_FRAME = FRAME_CONTENT_SELECTION, LAYER_FLASH = FRAME_CONTENT_TOP;
    static constexpr FrameInsets FRAME = {3, 3, 4, 2};
    static constexpr float FADE_SECONDS = 0.3f, FLASH_RISE_SECONDS = 0.2f, FLASH_FALL_SECONDS = 1;

public:
    struct Shared {
        static FillSource Load(const PictureAsset& picture) { return LoadFill(picture, 180, 186); }
        FillSource sources[UI_CTL_PROGRESS_ACTION_SKINS] = {
            Load(PICTURE_ACTION_AMBER), Load(PICTURE_ACTION_TURQUOISE), Load(PICTURE_ACTION_RED),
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

    // It fades sooner than the name above it.
    uint32_t GetColor(uint32_t layer) const override {
        const uint32_t color = layer == LAYER_OVERLAY ? MixColors(m_color, UI_COLOR_WHITE, m_flash.value) : 0;
        return White(m_opacity) & (color | 0xFF00'0000);
    }

    uint32_t m_color = UI_COLOR_WHITE;
    TSpringDamp<float> m_flash = {0.5f, 0, 0, 0};
};

class CStatBar final : public CSkinnedBar {
    static constexpr uint32_t LAYER_FRAME = FRAME_CONTENT_TEXT, LAYER_TEXT = FRAME_CONTENT_SELECTION;
    static constexpr uint32_t TEAM_COLORS = 8;

public:
    struct Shared {
        static FillSource Load(const PictureAsset& picture) { return LoadFill(picture, 5, 4); }
        Shared() {
            for (uint32_t team = 0; team < TEAM_COLORS; ++team) {
                const HGrTexture texture =
                    UiArtLoadTexture(PICTURE_STAT_TEAM, GR_TEXTURE_ENABLE_MODIFICATION);
                GrTextureAdjust(texture, ConstColorGetAgentColorRecord(team ? team : TEAM_COLORS - 1));
                teams[team] = limit;
                teams[team].material = UiArtCreateMaterial(texture);
            }
        }

        FillSource skins[UI_CTL_PROGRESS_STAT_SKINS] = {
            Load(PICTURE_STAT_BLEEDING), Load(PICTURE_STAT_HEXED),      Load(PICTURE_STAT_DISABLED),
            Load(PICTURE_STAT_ENERGY),   Load(PICTURE_STAT_EXPERIENCE), Load(PICTURE_STAT_HEALTH),
            Load(PICTURE_STAT_STANDING), Load(PICTURE_STAT_POISONED),   Load(PICTURE_STAT_BLANK)};
        FillSource limit = Load(PICTURE_STAT_LIMIT);
        FillSource teams[TEAM_COLORS];
    };

    CStatBar() { m_textLayers = FrameContentMask(LAYER_TEXT); }

    void OnFrameGetInsets(FrameInsets& insets) override {
        if (!HasStyle(UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME)) Answer(insets, {2, 2, 2, 2});
    }
    void OnMessage(FrameMsg& msg) override {
        CBar::OnMessage(msg);
        const auto onSet = [&](auto message, auto& member, uint32_t layer) {
            msg.On(message, [&](const std::decay_t<decltype(member)>& value) {
                if (std::exchange(member, value) != value) Redraw(FrameContentMask(layer));
            });
        };
        onSet(UI_CTL_PROGRESS_STAT_MSG_SET_HOVERED, m_isHovered, FRAME_CONTENT_TOP);
        onSet(UI_CTL_PROGRESS_STAT_MSG_SET_SELECTED, m_isSelected, FRAME_CONTENT_TOP);
        onSet(UI_CTL_PROGRESS_STAT_MSG_SET_LIMIT, m_limit, LAYER_OVERLAY);
        onSet(UI_CTL_PROGRESS_MSG_SET_RATE, m_rate, LAYER_TEXT);
        msg.On(UI_CTL_PROGRESS_STAT_MSG_SET_SKIN, [&](EUiStatSkin skin) { Choose(skin, m_team); });
        msg.On(UI_CTL_PROGRESS_STAT_MSG_SET_TEAM,
               [&](std::optional<uint32_t> team) { Choose(m_skin, team); });
    }

private:
    void Choose(EUiStatSkin skin, std::optional<uint32_t> team) {
        ASSERT(skin <= UI_CTL_PROGRESS_STAT_SKINS);
        m_skin = skin;
        m_team = team;
        const Shared& shared = FrameGetShared<Shared>();
        const FillSource* source = nullptr;
        if (team && skin == UI_STAT_SKIN_HEALTH) source = &shared.teams[std::min(*team, TEAM_COLORS - 1)];
        if (!team && skin < UI_CTL_PROGRESS_STAT_SKINS) source = &shared.skins[skin];
        SetSource(source, HasStyle(UI_CTL_PROGRESS_STAT_STYLE_FAINT) ? 0 : 0.2f);
    }

    void Draw(const CtlProgressDraw& draw) override {
        if (draw.HasLayer(LAYER_FILL)) AddFill(m_source, draw.GetFraction(), LAYER_FILL);
        if (draw.HasLayer(LAYER_OVERLAY)) DrawOverlay(draw);
        if (draw.HasLayer(LAYER_FRAME)) DrawFrame();
        if (draw.HasLayer(LAYER_TEXT)) DrawText(draw);
        if (draw.HasLayer(FRAME_CONTENT_TOP) && (m_isHovered || m_isSelected))
            AddFrame(!m_isSelected ? PICTURE_STAT_HOVERED
                     : m_isHovered ? PICTURE_STAT_BOTH
                                   : PICTURE_STAT_SELECTED,
                     {2, 2, 2, 2}, FRAME_CONTENT_TOP);
    }

    void DrawOverlay(const CtlProgressDraw& draw) {
        m_showsLimit = m_limit && *m_limit < draw.max;
        if (m_showsLimit)
            AddFill(&FrameGetShared<Shared>().limit,
                    static_cast<float>(*m_limit) / static_cast<float>(draw.max), LAYER_OVERLAY);
        else if (IsFading())
            AddFill(m_previous, draw.GetFraction(), LAYER_OVERLAY);
    }

    void DrawFrame() {
        if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME))
            AddFrame(PICTURE_STAT_FRAME_THIN, {2, 2, 2, 2}, LAYER_FRAME);
        else if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_OPEN_RIGHT))
            AddFrame(PICTURE_STAT_FRAME_OPEN_RIGHT, {7, 2, 0, 2}, LAYER_FRAME);
        else if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_OPEN_LEFT))
            AddFrame(PICTURE_STAT_FRAME_OPEN_LEFT, {0, 2, 7, 2}, LAYER_FRAME);
        else
            AddFrame(PICTURE_STAT_FRAME, {7, 2, 7, 2}, LAYER_FRAME);
    }

    void DrawText(const CtlProgressDraw& draw) {
        constexpr float anyWidth = 5000;
        const bool isForced = HasStyle(UI_CTL_PROGRESS_STAT_STYLE_ALWAYS_TEXT);
        const bool showsText = !draw.text.empty() && (isForced || HasRoomForText());
        // The arrows keep clear of the widest text so far, or they would jump with every digit.
        if (showsText)
            m_textWidth = std::max(m_textWidth,
                                   AddText(draw, isForced ? anyWidth : 0, GR_FONT_FLAG_SHADOW, LAYER_TEXT));
        AddArrows(m_rate, showsText ? m_textWidth : 0, LAYER_TEXT);
    }

    uint32_t GetColor(uint32_t layer) const override {
        if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_FAINT)) return 0x3CFFFFFF;
        return layer == LAYER_OVERLAY && !m_showsLimit ? White(GetPreviousOpacity()) : UI_COLOR_WHITE;
    }

    EUiStatSkin m_skin = UI_CTL_PROGRESS_STAT_SKINS;
    std::optional<uint32_t> m_team, m_limit;
    int32_t m_rate = 0;
    float m_textWidth = 0;
    bool m_isHovered = false, m_isSelected = false, m_showsLimit = false;
};

}  // namespace

constinit const TFrameProc<> UiCtlProgressActionProc = FrameProcOf<CActionBar>("UiCtlProgressAction");
constinit const TFrameProc<> UiCtlProgressFillProc = FrameProcOf<CFillBar>("UiCtlProgressFill");
constinit const TFrameProc<> UiCtlProgressRectProc = FrameProcOf<CRectBar>("UiCtlProgressRect");
constinit const TFrameProc<> UiCtlProgressStatProc = FrameProcOf<CStatBar>("UiCtlProgressStat");
