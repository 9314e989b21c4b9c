#include "Vq/Ui/Game/Skills/Image/GmSkEffects.h"

#include "Base/File/File.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Skills/Image/Assets.h"
#include "Vq/Ui/Game/Skills/Image/GmClock.h"

namespace {

constexpr uint32_t LAYER = FRAME_CONTENT_BACKGROUND;

Coord2u GetImageOrigin(const PictureAsset& picture, Coord2u size, uint32_t image) {
    const uint32_t columns = picture.dims.x / size.x;
    return {image % columns * size.x, image / columns * size.y};
}

void AddImage(FrameId frame, const RectF& rect, const PictureAsset& picture, Coord2u size, uint32_t image,
              uint32_t layer, EGrTexOp op = GR_TEXOP_BLEND) {
    FrameAddArt(frame, rect, {picture, op}, GetImageOrigin(picture, size, image), size, layer);
}

// Sixteen images a second. Each loop begins at a random one, so that neighbours aren't in step.
class CLoop {
public:
    // Returns whether the image has changed.
    bool Advance(float seconds) {
        const uint32_t before = GetImage();
        m_phase = std::fmod(m_phase + seconds, 1.f);
        return GetImage() != before;
    }
    uint32_t GetImage() const { return static_cast<uint32_t>(m_phase * 16); }

private:
    float m_phase = RandomGetFloat();
};

class COverlay final : public CFrameClass {
public:
    void OnFrameCreate(const GmSkOverlay& overlay) {
        m_overlay = overlay;
        FrameSetOpacity(m_frame, overlay.opacity);
        if (overlay.isAnimated) FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (m_loop.Advance(update.seconds)) FrameClearContent(m_frame);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(LAYER)) return;
        const uint32_t image = m_overlay.isAnimated ? m_loop.GetImage() : m_overlay.image;
        AddImage(m_frame, update.frameRect, *m_overlay.picture, {m_overlay.side, m_overlay.side}, image,
                 LAYER, m_overlay.op);
    }

private:
    GmSkOverlay m_overlay = {};
    CLoop m_loop;
};

// Adrenaline that rises through the icon. Before it is lost, it blinks ever faster.
class CCharge final : public CFrameClass {
public:
    void OnFrameCreate() { FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE); }

    void OnMessage(FrameMsg& msg) override {
        constexpr float BLINKING_SECONDS = 4;
        msg.On(GM_SK_EFFECT_MSG_SET<float>, [&](float fraction) {
            m_fraction = std::clamp(fraction, 0.f, 1.f);
            FrameClearContent(m_frame);
        });
        msg.On(GM_SK_CHARGE_MSG_SET_TIMER, [&](float seconds) {
            m_secondsLeft = seconds;
            m_nextBlink = std::min(seconds, BLINKING_SECONDS);
            m_isDark = false;
        });
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        const bool wasDark = m_isDark;
        if (m_secondsLeft > 0) Blink(update.seconds);
        const bool hasMoved = m_loop.Advance(update.seconds) && m_fraction > 0;
        if (hasMoved || m_isDark != wasDark) FrameClearContent(m_frame);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(LAYER)) return;
        const FrameArt art(PICTURE_SKILL_CHARGE, GR_TEXOP_MODULATE);
        const Coord2u cell = PICTURE_SKILL_CHARGE.cellDims;
        const Coord2u origin = GetImageOrigin(PICTURE_SKILL_CHARGE, cell, m_loop.GetImage());
        const float fraction = m_isDark ? 0 : m_fraction, level = update.size.y * fraction;
        FrameAddArt(m_frame, {0, level, update.size.x, update.size.y}, art, origin, {cell.x, 1}, LAYER);
        if (const uint32_t rows = MathCeilToUnsigned(static_cast<float>(cell.y) * fraction))
            FrameAddArt(m_frame, {0, 0, update.size.x, level}, art, origin, {cell.x, rows}, LAYER);
    }

private:
    void Blink(float seconds) {
        m_secondsLeft -= seconds;
        if (m_secondsLeft > 0 && m_secondsLeft > m_nextBlink) return;
        m_isDark = m_secondsLeft <= 0 || !m_isDark;
        m_nextBlink = m_secondsLeft - std::clamp(m_secondsLeft / 8, 1.f / 16, 1.f / 3);
    }

    CLoop m_loop;
    float m_fraction = 1;
    float m_secondsLeft = 0, m_nextBlink = 0;
    bool m_isDark = false;
};

class CBarTimer final : public CFrameClass {
    enum { BAR };
    static constexpr float FULL = 10'000;

public:
    void OnFrameCreate() {
        CtlProgressSetMax(Create(BAR, UiCtlProgressRectProc(), FRAME_STYLE_PARENT_LAYOUT),
                          static_cast<uint32_t>(FULL));
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float width = layout.size.x * 0.85f, pixel = FrameGetPixelSize();
        FrameSetPosSize(Child(BAR),
                        {(layout.size.x - width) / 2, MathFloor(layout.size.y * 0.04f / pixel) * pixel},
                        {width, FrameMeasure(Child(BAR), layout.size).y});
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_SK_BAR_TIMER_MSG_SET_COLOR,
               [&](uint32_t color) { FrameSendMsg(Child(BAR), UI_CTL_PROGRESS_RECT_MSG_SET_COLOR, color); });
        msg.On(GM_SK_EFFECT_MSG_SET<GmSkillTime>, [&](const GmSkillTime& time) {
            const bool runs = std::isfinite(time.left) && time.total > 0;
            const float fraction = runs                    ? std::min(time.left / time.total, 1.f)
                                   : std::isinf(time.left) ? 1
                                                           : 0;
            const uint32_t position = MathFloorToUnsigned(FULL * fraction);
            if (position > CtlProgressGetCurr(Child(BAR)))
                FrameSendMsg(Child(BAR), UI_CTL_PROGRESS_RECT_MSG_FLASH);
            CtlProgressSetCurr(Child(BAR), position);
            CtlProgressSetSpeed(Child(BAR), runs ? -FULL / time.total : 0);
        });
    }
};

class CWipe final : public CFrameClass {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_SK_EFFECT_MSG_SET<GmSkillTime>, [&](const GmSkillTime& time) {
            m_clock.Set(time.left < time.total ? time.total - time.left : 0, time.total);
            FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        });
    }
    // Counts raw time, as the recharge does: smoothed time lags when frames get slower.
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (!m_clock.Advance(update.rawSeconds)) FrameNotify(m_frame, GM_SK_WIPE_NOTIFY_DONE);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(LAYER)) GmSkAddStretched(m_frame, m_clock.GetModel(), update.size, LAYER);
    }

private:
    GmClock m_clock;
};

class CKey final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, FRAME_MSG_GAMEPAD_USER, FRAME_MSG_GAMEPAD_MODIFIER, FRAME_MSG_KEY_REMAP);
    }

    void OnMessage(FrameMsg& msg) override {
        const bool isSet =
            msg.On(GM_SK_EFFECT_MSG_SET<uint32_t>, [&](uint32_t command) { m_command = command; });
        if (!isSet && !msg.Is(FRAME_MSG_GAMEPAD_USER) && !msg.Is(FRAME_MSG_GAMEPAD_MODIFIER) &&
            !msg.Is(FRAME_MSG_KEY_REMAP))
            return;
        // The key's sign is faint until its modifier is held.
        m_glyph = UiInputGetCommandGlyph(m_command);
        const uint32_t modifier = m_glyph && m_glyph->binding ? m_glyph->binding->modifier : 0;
        FrameSetOpacity(m_frame, !modifier || FrameIsGamepadModifierActive(modifier) ? 1 : 0.5f);
        FrameClearContent(m_frame);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float SIDE = 24;
        desired = {std::min(available.x, SIDE), std::min(available.y, SIDE)};
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (m_glyph && update.HasLayer(LAYER))
            FrameAddImage(m_frame, update.frameRect, m_glyph->list, m_glyph->image, LAYER);
    }

private:
    uint32_t m_command = 0;
    std::optional<UiInputGlyph> m_glyph;
};

class CMarks final : public CFrameClass {
public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_SK_EFFECT_MSG_SET<GmSkMarks>, [&](const GmSkMarks& marks) {
            m_marks = marks;
            FrameClearContent(m_frame);
        });
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (m_marks.hasFailed && update.HasLayer(LAYER))
            AddImage(m_frame, update.frameRect, PICTURE_SKILL_FAILED, {56, 56}, 0, LAYER);
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;

        // The marks hang from the icon's top corners, at the scale of an icon of 56 texels.
        const auto hang = [&](const PictureAsset& picture, Coord2u texels, uint32_t image, bool isRight) {
            const auto [width, height] = update.size;
            const Coord2f size = {width * texels.x / 56, height * texels.y / 56};
            const float left = isRight ? width - size.x : 0;
            AddImage(m_frame, {left, height - size.y, left + size.x, height}, picture, texels, image,
                     FRAME_CONTENT_IMAGE);
        };
        if (m_marks.provided) hang(PICTURE_SKILL_PROVIDES, {32, 32}, *m_marks.provided, true);
        if (m_marks.weapon)
            hang(PICTURE_SKILL_WEAPONS, {21, 64}, *m_marks.weapon, false);
        else if (m_marks.required)
            hang(PICTURE_SKILL_REQUIRES, {32, 32}, *m_marks.required, false);
    }

private:
    GmSkMarks m_marks;
};

// Covers an icon until its file has been downloaded.
class CWaiting final : public CFrameClass {
    static constexpr float POLL_SECONDS = 1, FADE_SECONDS = 1.5f;

public:
    static FrameRecipe Base() { return GmSkOverlayProc({&PICTURE_SKILL_WAITING, 56}); }

    void OnFrameCreate(FileId file) {
        m_file = file;
        FrameSetTimer(m_frame, 0, POLL_SECONDS);
    }
    void OnFrameTimer(const FrameMsgTimer&) override {
        if (FileExists(m_file))
            FrameFadeOpacity(m_frame, 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
        else
            FrameSetTimer(m_frame, 0, POLL_SECONDS);
    }

private:
    FileId m_file = 0;
};

// Two stars and a ring that turn and shrink towards the icon.
class CBurst final : public CFrameClass {
    struct Spark {
        Coord2f texOrigin, texSize;
        float startScale, endScale, turns;
    };
    static constexpr Spark SPARKS[] = {
        {{-0.0078125f, 0.0234375f}, {0.40625f, 0.40625f}, 1, 0.75f, 0.5f},
        {{-0.0078125f, 0.0234375f}, {0.40625f, 0.40625f}, 1, 0.75f, -0.3f},
        {{0.390625f, 0.375f}, {0.625f, 0.625f}, 1.5f, 0.75f, 0.25f},
    };

public:
    void OnFrameCreate() {
        const HGrTexture texture = GrTextureCreateFromFile(PICTURE_SKILL_BURST, GR_TEXTURE_FULL_DETAIL);
        const HGrMaterial material = GrMaterialCreate(
            {{texture, GR_TEXOP_ADD_ALPHA, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}}, GR_MATERIAL_INTERFACE);
        for (const Spark& spark : SPARKS)
            m_models.Add(GmCtlSkImageBuildModel({-1, -1, 1, 1}, material, spark.texOrigin, spark.texSize));
        FrameSetManualOpacity(m_frame, true);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
        OnFramePrepare(0);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(LAYER)) FrameAddModels(m_frame, m_models, LAYER);
    }

    void OnFramePrepare(float seconds) override {
        constexpr float SECONDS = 3, FADING_SHARE = 0.1f, REACH = 0.4f;
        m_progress += seconds / SECONDS;
        if (m_progress > 1) return FrameDestroy(m_frame);
        const float opacity = std::min({m_progress / FADING_SHARE, (1 - m_progress) / FADING_SHARE, 1.f});
        const Coord2f size = FrameGetClientSize(m_frame);
        for (size_t index = 0; index < m_models.Count(); ++index) {
            const Spark& spark = SPARKS[index];
            const float scale = std::max(size.x + size.y, 1.f) * REACH *
                                std::lerp(spark.startScale, spark.endScale, m_progress);
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrTransformTranslate(GR_TRANSFORM_WORLD, {size.x / 2, size.y / 2, 0});
            GrTransformScaleUniform(GR_TRANSFORM_WORLD, scale);
            GrTransformRotate(GR_TRANSFORM_WORLD, 2 * MATH_PI * spark.turns * m_progress, {0, 0, -1});
            GrModelSetTransform(m_models[index], 0);
            GrModelSetColor(m_models[index], MathFloorToUnsigned(opacity * 255) * 0x01010101);
        }
    }

private:
    TArray<HGrModel> m_models;
    float m_progress = 0;
};

}  // namespace

constinit const TFrameProc<GmSkOverlay> GmSkOverlayProc = FrameProcOf<COverlay>("GmSkOverlay");
constinit const TFrameProc<> GmSkChargeProc = FrameProcOf<CCharge>("GmSkCharge");
constinit const TFrameProc<> GmSkBarTimerProc = FrameProcOf<CBarTimer>("GmSkBarTimer");
constinit const TFrameProc<> GmSkWipeProc = FrameProcOf<CWipe>("GmSkWipe");
constinit const TFrameProc<> GmSkKeyProc = FrameProcOf<CKey>("GmSkKey");
constinit const TFrameProc<> GmSkMarksProc = FrameProcOf<CMarks>("GmSkMarks");
constinit const TFrameProc<FileId> GmSkWaitingProc = FrameProcOf<CWaiting>("GmSkWaiting");
constinit const TFrameProc<> GmSkBurstProc = FrameProcOf<CBurst>("GmSkBurst");

void GmSkAddStretched(FrameId frame, const HGrModel& model, Coord2f size, uint32_t layer) {
    if (size.x <= 0 || size.y <= 0) return;
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformScale(GR_TRANSFORM_WORLD, {size.x, size.y, 1});
    GrModelSetTransform(model, 0);
    FrameAddModels(frame, {&model, 1}, layer);
}

HGrModel GmCtlSkImageBuildModel(const RectF& rect, const HGrMaterial& material, Coord2f texOrigin,
                                Coord2f texSize) {
    const Coord2f texEnd = texOrigin + texSize;
    const GmSkVertex vertices[] = {
        {{rect.x0, rect.y0, 0}, {texOrigin.x, texEnd.y}},
        {{rect.x1, rect.y0, 0}, texEnd},
        {{rect.x0, rect.y1, 0}, texOrigin},
        {{rect.x1, rect.y1, 0}, {texEnd.x, texOrigin.y}},
    };
    return UiArtBuildModel(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, GM_SK_QUAD),
                           material);
}
