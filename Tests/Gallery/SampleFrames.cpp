#include "Tests/Gallery/SampleFrames.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Sample/Assets.h"
#include "Vq/Const/ConstTxtStyle.h"

namespace {

class CWindow final : public CFrameClass {
    static constexpr float BAR_HEIGHT = 34, GRIP = 12;

    static RectF GetCloseRect(const RectF& frame) {
        return {frame.x1 - 32, frame.y1 - 28, frame.x1 - 16, frame.y1 - 12};
    }

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return {};
    }
    void OnFrameCreate(const std::u16string& title) {
        FrameSetTitle(m_frame, TextEncodeId(TEXT_ID_LITERAL, title));
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {18, 20, 18, BAR_HEIGHT + 10}; }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(0), FRAME_MARGINS_FILL); }

    void OnFrameHitTest(const FrameMsgHitTest& test, uint32_t& element) override {
        if (!element) return;
        const auto [x, y] = test.point;
        if (y >= test.size.y - BAR_HEIGHT)
            element = x >= test.size.x - BAR_HEIGHT ? FRAME_HIT_CLOSE : FRAME_HIT_TITLE;
        if (x >= test.size.x - GRIP && y < GRIP) element = FRAME_HIT_BOTTOM_RIGHT;
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& rect = update.frameRect;
        FrameAddArtFrame(m_frame, rect, PICTURE_SAMPLE_WINDOW, FRAME_CONTENT_BACKGROUND);
        FrameAddArt(m_frame, GetCloseRect(rect), PICTURE_SAMPLE_CLOSE, FRAME_CONTENT_DECORATION);
        FrameAddText(
            m_frame, FrameGetTitleText(m_frame), {0, rect.y1 - BAR_HEIGHT, update.size.x, rect.y1 - 6},
            {FRAME_TEXT_VCENTER | FRAME_TEXT_SINGLE_LINE, TEXT_STYLE_TITLE}, FRAME_CONTENT_DECORATION);
    }
};

class CText final : public CFrameClass {
    CFrameText m_text{m_frame};

public:
    void OnFrameCreate(const std::u16string& text) { m_text.SetPlain(text); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasureText(m_frame, m_text.Get(), {0, 0, available.x, available.y});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddText(m_frame, m_text.Get(), update.clientRect);
    }
};

class CButton final : public CFrameClass {
    std::u16string m_caption;

public:
    void OnFrameCreate(const std::u16string& caption) { m_caption = caption; }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {112, 32}; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddArtFrame(m_frame, update.clientRect, PICTURE_SAMPLE_BUTTON, FRAME_CONTENT_CLIENT);
        FrameAddText(m_frame, m_caption, update.clientRect,
                     {FRAME_TEXT_CENTER | FRAME_TEXT_VCENTER, TEXT_STYLE_LABEL});
    }
};

class CWell final : public CFrameClass {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {3, 3, 3, 3}; }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        model = FrameAddArtFrame(m_frame, draw.rect, PICTURE_SAMPLE_WELL, draw.layer);
    }
};

class CTip final : public CFrameClass {
public:
    static FrameRecipe Base() { return SampleWellProc(); }
    void OnFrameCreate(const std::u16string& text) { Create(0, SampleTextProc(text)); }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(7, FRAME_MARGINS_EDGES);
        margins.Place(Child(0), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP);
    }
};

class CRow final : public CFrameClass {
    SampleRow m_row;

public:
    struct Shared {
        HFrameImageList icons = FrameImageListCreateFromArt(
            {}, PICTURE_SAMPLE_ICONS.cellDims, PICTURE_SAMPLE_ICONS.dims, PICTURE_SAMPLE_ICONS, 16);
    };
    void OnFrameCreate(const SampleRow& row) { m_row = row; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const float right = update.size.x - 8;
        FrameAddImage(m_frame, {4, 2, 36, 34}, FrameGetShared<Shared>().icons, m_row.icon,
                      FRAME_CONTENT_IMAGE);
        FrameAddText(m_frame, m_row.name, {44, 14, right, 33});
        FrameAddColor(m_frame, {44, 6, right, 12}, PaintPackColor(PAINT_SHADE), FRAME_CONTENT_CLIENT);
        FrameAddColor(m_frame, {45, 7, std::lerp(45.0f, right - 1, m_row.filled), 11},
                      PaintPackColor(PaintMix(PAINT_GOLD, PAINT_GREEN, m_row.filled)), FRAME_CONTENT_IMAGE);
        if (m_row.filled == 1)
            FrameAddDashedRect(m_frame, update.clientRect, PaintPackColor(PAINT_GOLD), 0x0F0F0F0F,
                               FRAME_CONTENT_TOP);
    }
};

// An evening, from its zenith down to the horizon.
class CSky final : public CFrameClass {
    TArray<HGrTexture> m_skin;

public:
    void OnFrameCreate() {
        constexpr uint32_t flags = GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS;
        for (const PictureAsset& picture :
             {PICTURE_SAMPLE_WINDOW, PICTURE_SAMPLE_BUTTON, PICTURE_SAMPLE_WELL, PICTURE_SAMPLE_CLOSE})
            m_skin.Add(GrTextureCreateFromFile(picture, flags));
        m_skin.Add(GrTextureCreateFromFile(PICTURE_SAMPLE_ICONS, flags | GR_TEXTURE_ENABLE_MODIFICATION));
        for (const HGrTexture& texture : m_skin) GrTextureSampleAlpha(texture, {0, 0});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        CCanvas canvas({4, 64});
        canvas.Fill([](Coord2f at) {
            return PaintTexel{PaintMix(PaintRgb(0x4F7FB8), PaintRgb(0xF0C896), at.y * at.y)};
        });
        const HGrMaterial sky = GrMaterialCreate(
            {{GrTextureCreate(canvas.Finish(), GR_TEXTURE_NO_MIPS), GR_TEXOP_LOAD, GR_TEXFLAG_CLAMP}},
            GR_MATERIAL_INTERFACE);
        FrameAddMaterial(m_frame, update.clientRect, sky, {1, 1}, {0, 0}, FRAME_CONTENT_BACKGROUND);
    }
};
constinit const TFrameProc<> SkyProc = FrameProcOf<CSky>("Sky");

}  // namespace

constinit const TFrameProc<std::u16string> SampleWindowProc = FrameProcOf<CWindow>("SampleWindow");
constinit const TFrameProc<std::u16string> SampleTextProc = FrameProcOf<CText>("SampleText");
constinit const TFrameProc<std::u16string> SampleButtonProc = FrameProcOf<CButton>("SampleButton");
constinit const TFrameProc<> SampleWellProc = FrameProcOf<CWell>("SampleWell");
constinit const TFrameProc<std::u16string> SampleTipProc = FrameProcOf<CTip>("SampleTip");
constinit const TFrameProc<SampleRow> SampleRowProc = FrameProcOf<CRow>("SampleRow");

void SampleFramesStart() { FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, SkyProc()); }
