// Texts and numbers that rise from an agent, and fade.

#include "Base/Rtl/Format.h"
#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/AgentText/Assets.h"
#include "Vq/Ui/Game/AgentText/AtBase.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/HudBase/GmCurve.h"
#include "Vq/Ui/Icons/UiIcon.h"

namespace {

struct Motion {
    GmCurve scale, opacity, rise;  // the text ends with the last key of `opacity`
};
constexpr EGmEase SMOOTH = GM_EASE_SMOOTH;
constexpr GmCurveKey UNSCALED[] = {{0, 1}};
constexpr GmCurveKey QUICK_OPACITY[] = {{0, 0}, {0.0625f, 1}, {0.625f, 1}, {1.25f, 0}};
constexpr GmCurveKey QUICK_RISE[] = {{0, -15}, {1.25f, 35}};
constexpr GmCurveKey SLOW_OPACITY[] = {{0, 0}, {0.5f, 1}, {1.5f, 1}, {2, 0}};
constexpr GmCurveKey SLOW_RISE[] = {{0, -15}, {2, 35}};
constexpr GmCurveKey GAIN_SCALE[] = {{0, 0.7574f}};
constexpr GmCurveKey GAIN_OPACITY[] = {{0, 0.001f},          {0.2009f, 0.3714f, SMOOTH}, {0.424f, 1, SMOOTH},
                                       {0.8374f, 1, SMOOTH}, {1.0809f, 0.3714f, SMOOTH}, {1.25f, 0, SMOOTH}};
constexpr GmCurveKey GAIN_RISE[] = {{0, 42.1f}, {1.25f, 150}};
constexpr GmCurveKey LOSS_SCALE[] = {{0, 0.7574f}, {0.0788f, 1.2301f, SMOOTH}, {0.2489f, 0.8841f, SMOOTH}};
constexpr GmCurveKey LOSS_OPACITY[] = {{0, 1}, {1.12f, 1, SMOOTH}, {1.25f, 0, SMOOTH}};
constexpr GmCurveKey LOSS_RISE[] = {{0, 42.1f}, {1.25f, 150, SMOOTH}};
constexpr GmCurveKey WORD_SCALE[] = {{0, 0.4321f}, {0.2187f, 0.7574f}};
constexpr GmCurveKey WORD_OPACITY[] = {{0, 1}, {1.12f, 1}, {1.25f, 0}};
constexpr GmCurveKey WORD_RISE[] = {{0, 22.1f}};

constexpr Motion QUICK_TEXT = {UNSCALED, QUICK_OPACITY, QUICK_RISE},
                 SLOW_TEXT = {UNSCALED, SLOW_OPACITY, SLOW_RISE};
constexpr Motion GAIN = {GAIN_SCALE, GAIN_OPACITY, GAIN_RISE}, LOSS = {LOSS_SCALE, LOSS_OPACITY, LOSS_RISE};
constexpr Motion WORD = {WORD_SCALE, WORD_OPACITY, WORD_RISE};

class CFloater : public CAtText {
public:
    struct Side {
        bool isLeft = false;  // the side to which new texts give way
    };

    std::optional<RectF> Locate(float seconds) override {
        if (!m_motion) return {};
        m_age += seconds;
        if (m_age >= m_motion->opacity.back().seconds) {
            FrameDestroy(m_frame);
            return {};
        }
        m_offset.y = m_startHeight + GmCurveEvaluate(m_motion->rise, m_age) * m_baseScale;
        FrameSetOpacity(m_frame, std::clamp(GmCurveEvaluate(m_motion->opacity, m_age), 0.0f, 1.0f));
        std::optional<RectF> rect = CAtText::Locate(seconds);
        // Its words may come late, and it has no size before.
        if (rect && !m_hasGivenWay && HasWords()) {
            m_hasGivenWay = true;
            GiveWay(*rect);
            rect = CAtText::Locate(seconds);
        }
        m_rect = m_hasGivenWay ? rect : std::nullopt;
        return rect;
    }

protected:
    void Start(AgentId agent, EAtAnchor anchor, const Motion& motion, float gap) {
        m_motion = &motion;
        m_gap = gap;
        FrameIgnoreMouse(m_frame);
        Attach(agent, anchor, AT_GROUP_FLOAT);
    }

    FrameId CreateText(CodedView text, uint32_t color, uint32_t style) {
        return AddText(0, text,
                       {static_cast<int32_t>(style), color | 0xFF000000, GR_FONT_FLAG_SHADOW,
                        CTLTEXT_STYLE_SINGLE_LINE});
    }

    const Motion* m_motion = nullptr;
    float m_age = 0, m_startHeight = 0, m_baseScale = 1;

private:
    bool HasWords() const { return !Child(0) || !CtlTextGetDecodedText(Child(0)).empty(); }

    // A new text moves sideways, once, away from those that are there already.
    void GiveWay(RectF rect) {
        const bool isLeft = FrameGetShared<Side>().isLeft;
        for (bool hasMoved = true; std::exchange(hasMoved, false);)
            for (const CAtText* text : GetGroup(AT_GROUP_FLOAT)) {
                if (text == this) continue;
                const std::optional<RectF>& other =
                    text ? static_cast<const CFloater*>(text)->m_rect : std::nullopt;
                if (!other || !MathRectOverlap(rect, *other)) continue;
                const float way = isLeft ? other->x0 - m_gap - rect.x1 : other->x1 + m_gap - rect.x0;
                rect = {rect.x0 + way, rect.y0, rect.x1 + way, rect.y1};
                m_offset.x += way;
                hasMoved = true;
            }
    }

    std::optional<RectF> m_rect;
    float m_gap = 0;
    bool m_hasGivenWay = false;
};

class CFloatText final : public CFloater {
public:
    void OnFrameCreate(const UiAgentText& text) {
        CreateText(text.text, text.color, text.textStyle);
        FrameGetShared<Side>().isLeft ^= true;
        Start(text.agent, AT_ANCHOR_HEAD, text.isQuick ? QUICK_TEXT : SLOW_TEXT, 4);
    }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(0), FRAME_MARGINS_CENTER); }
};

// The models grow about their middle, which lies at the frame's top.
class CModelFloater : public CFloater {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            FrameAddModels(m_frame, m_models, FRAME_CONTENT_DECORATION);
    }

    void Place(const RectF& line) override {
        CAtText::Place(line);
        const float scale = GmCurveEvaluate(m_motion->scale, m_age) * m_baseScale;
        const Coord3f middle = {line.Width() / 2, line.Height() - m_size.y * m_baseScale / 2, 0};
        for (size_t i = 0; i < m_models.Count(); ++i) {
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrTransformTranslate(GR_TRANSFORM_WORLD, middle);
            GrTransformScaleUniform(GR_TRANSFORM_WORLD, scale);
            GrTransformTranslate(GR_TRANSFORM_WORLD, m_origins[i] - Coord3f{m_size.x / 2, m_size.y / 2, 0});
            GrModelSetTransform(m_models[i], 0);
        }
    }

protected:
    // The models must lie in a rectangle of `size` from the origin.
    void StartModels(AgentId agent, const Motion& motion, Coord2f size) {
        for (const HGrModel& model : m_models) {
            GrModelLoadTransform(model, 0);
            GrTransformPositions(GR_TRANSFORM_WORLD, false, {&m_origins.Emplace(Coord3f{}), 1});
        }
        m_size = size;
        const float wanted = static_cast<float>(PrefGetValue(PREF_VALUE_FLOATER_SCALE)) / 100 * 0.8f + 0.7f;
        const float distanceSq =
            AvValidate(agent) ? MathLengthSq(AvGetPosition(agent) - GmCamGetView().eye) : 0;
        m_baseScale =
            std::max(0.5f, std::min(1 / FrameGetFontScale(), 1.0f) * wanted * (1.1f - distanceSq / 1e7f));
        Start(agent, AT_ANCHOR_BODY, motion, 10);
    }

    Sizes Measure() override {
        const Coord2f caption = Child(0) ? FrameMeasureUnbounded(Child(0)) : Coord2f{};
        const Coord2f size = {std::max(m_size.x * m_baseScale, caption.x),
                              m_size.y * m_baseScale + caption.y};
        return {size, size};
    }

    TArray<HGrModel> m_models;

private:
    TArray<Coord3f> m_origins;
    Coord2f m_size = {};
};

class CFloatNumber final : public CModelFloater {
    static constexpr float CELL = 32, STEP = 16;
    enum ESheet { HEALING, OUTCOME, GAIN_SHEET, HARM, BLOW };

public:
    struct Shared {
        static HGrMaterial Load(const PictureAsset& sheet) {
            return UiArtCreateMaterial(UiArtLoadTexture(sheet));
        }

        HGrMaterial sheets[5] = {Load(PICTURE_DIGITS_HEALING), Load(PICTURE_DIGITS_OUTCOME),
                                 Load(PICTURE_DIGITS_GAIN), Load(PICTURE_DIGITS_HARM),
                                 Load(PICTURE_DIGITS_BLOW)};
        HFrameImageList icons = UiIconCreateOverlay(1, UI_ICON_LIST_COLOR);
    };

    void OnFrameCreate(const UiAgentNumber& number) {
        const bool isByFriend =
            AvValidate(number.source) && AvCharGetAllegiance(number.source) != CHAR_ALLEGIANCE_FOE;
        const ESheet sheet = number.kind == UI_FLOAT_OUTCOME  ? OUTCOME
                             : number.kind != UI_FLOAT_AMOUNT ? GAIN_SHEET
                             : number.value > 0               ? HEALING
                             : isByFriend                     ? BLOW
                                                              : HARM;
        float width = AddDigits(number.value, FrameGetShared<Shared>().sheets[sheet]);
        if (number.skill && number.skillDisplay == UI_SKILL_DISPLAY_ICON) {
            AddIcon(number.skill, width + 2);
            width += 42;
        }
        if (number.skill && number.skillDisplay == UI_SKILL_DISPLAY_NAME)
            CreateText(number.skillName, isByFriend ? 0xFFFFFF00 : 0xFFFF8080, number.textStyle);
        m_startHeight = -20;
        constexpr float HEIGHT = 52;  // leaves room above the digits
        StartModels(number.agent, number.value > 0 ? GAIN : LOSS, {width, HEIGHT});
    }

    void OnFrameDestroy() override {
        CAtText::OnFrameDestroy();
        if (m_icon) FrameImageListFreeIndex(FrameGetShared<Shared>().icons, *m_icon);
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(0), FRAME_MARGINS_CENTER | FRAME_MARGINS_BOTTOM);
    }

private:
    struct Quads {
        void Add(float x, Coord2f uv, Coord2f uvSize) {
            for (const size_t corner : {0, 1, 2, 1, 3, 2})
                indices.Add(static_cast<uint16_t>(vertices.Count() + corner));
            for (const float v : {0.0f, 1.0f})
                for (const float u : {0.0f, 1.0f})
                    vertices.Add(
                        {{x + u * CELL, (1 - v) * CELL, 0}, {uv.x + u * uvSize.x, uv.y + v * uvSize.y}});
        }
        HGrModel Build(const HGrMaterial& material) const {
            return UiArtBuildModel(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices),
                                   material);
        }

        TArray<AtVertex> vertices;
        TArray<uint16_t> indices;
    };

    // Adds the sign and the five lowest digits. Returns their width.
    float AddDigits(int32_t value, const HGrMaterial& sheet) {
        constexpr std::string_view cells = "0123456789-+";
        constexpr size_t lengthMax = 6;
        std::string text = value ? StrPrintf("%+d", value) : "0";
        if (text.size() > lengthMax) text.erase(1, text.size() - lengthMax);
        Quads quads;
        for (float x = (STEP - CELL) / 2; const char character : text) {
            const size_t cell = cells.find(character);
            quads.Add(std::exchange(x, x + STEP),
                      Coord2f{static_cast<float>(cell % 4), static_cast<float>(cell / 4)} * 0.25f,
                      {0.25f, 0.25f});
        }
        m_models.Add(quads.Build(sheet));
        return STEP * static_cast<float>(text.size());
    }

    void AddIcon(uint32_t skill, float x) {
        const HFrameImageList& icons = FrameGetShared<Shared>().icons;
        m_icon = FrameImageListAllocIndex(icons);
        UiIconBuildOverlayModel(icons, *m_icon, skill, 0);
        const FrameImage image = FrameImageListGetImage(icons, *m_icon);
        Quads quad;
        quad.Add(x, image.texPosition, image.texSize);
        m_models.Add(quad.Build(image.material));
    }

    std::optional<uint32_t> m_icon;
};

class CFloatModelText final : public CModelFloater {
public:
    void OnFrameCreate(const UiAgentText& text) {
        m_agent = text.agent;
        m_color = text.color;
        FrameSetTextStyle(m_frame, static_cast<int32_t>(text.textStyle));
        FrameDecodeText(m_frame, text.text, 0);
    }

    void OnFrameTextDecoded(const FrameMsgTextDecoded& decoded) override {
        const FrameTextFormat format = {.fontFlags = GR_FONT_FLAG_GLOW, .color = m_color};
        const Coord2f size =
            FrameMeasureText(m_frame, decoded.text, {0, 0, FRAME_LENGTH_UNBOUNDED, 256}, format) +
            Coord2f{2, 2};
        FrameLayoutText(m_frame, decoded.text, {0, 0, size.x, size.y}, format, {}, &m_models);
        StartModels(m_agent, WORD, size);
    }

private:
    uint32_t m_color = 0;
};

}  // namespace

constinit const TFrameProc<UiAgentText> AtFloatProc = FrameProcOf<CFloatText>("AtFloat");
constinit const TFrameProc<UiAgentNumber> AtModelNumberProc = FrameProcOf<CFloatNumber>("AtModelNumber");
constinit const TFrameProc<UiAgentText> AtModelTextProc = FrameProcOf<CFloatModelText>("AtModelText");
