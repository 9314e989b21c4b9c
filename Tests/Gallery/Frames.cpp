// The frame engine: windows, clipping, 3-D frames, wrapped text and the software cursor, at two DPIs.
#include "Base/Os/Window/InputQueue.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameAnchor.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/SampleFrames.h"
#include "Tests/Gallery/Stage.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Cursors/UiCursors.h"

namespace {

// A globe that is larger than its frame.
class CGlobe final : public CFrameClass {
    HGrLight m_sun = MakeSun(MathNormalize(Coord3f{-0.6f, 0.7f, 0.5f}), 0xFFFFF2D0, 1.1f);
    HGrLight m_fill = MakeSun(MathNormalize(Coord3f{0.8f, 0.4f, -0.3f}), 0xFF5070B0, 0.5f);
    HGrModel m_model = GrModelCreate(
        {{MakeSphere(),
          GrMaterialCreate({{.texture = MakeChecker(0xFFE6D19E, 0xFF336BD9, 4), .flags = LIT}})}});

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return SampleWellProc();
    }
    void OnFrameRender3d(const FrameMsgRender3d&) override {
        GrDeviceClear(GR_CLEAR_DEPTH);
        FrameSetProjection(m_frame, 0.9f, 100);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, {0.5f, -3, -1.3f}, {0, 0, -0.35f}, UP);
        Place(m_model, {0, 0, 0});
        GrModelSetCamera(m_model);
        GrDeviceRenderModels({&m_model, 1});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddText(m_frame, u"The Known World", {0, 0, update.size.x, update.size.y - 8},
                     {FRAME_TEXT_CENTER, TEXT_STYLE_HEADER1});
    }
};
constinit const TFrameProc<> GlobeProc = FrameProcOf<CGlobe>("Globe");

// Returns the frame that fills it.
FrameId OpenSample(const char16_t* title, const RectF& rect, const FrameRecipe& inside, uint32_t styles = 0) {
    const FrameId window = FrameCreate({}, styles, 1, SampleWindowProc(title));
    FrameSetPosSize(window, {rect.x0, rect.y0}, rect.Size());
    return FrameCreate(window, 0, 0, inside);
}

// A list whose first and last visible rows are cut.
void OpenList(const RectF& rect) {
    const SampleRow rows[] = {
        {0, u"Tempered blade", 0.9f}, {1, u"Warden's shield", 0.55f}, {2, u"Felling axe", 0.3f},
        {3, u"Ash bow", 1},           {4, u"Draught of dawn", 0.75f}, {5, u"Last apple", 0.15f},
        {6, u"Sealed letter", 0.6f},  {7, u"Beacon key", 0.85f},      {8, u"Ferry fare", 0.4f},
        {9, u"Tide glass", 0.7f},     {10, u"Keepsake", 0.2f}};
    const FrameId list = OpenSample(u"Pack", rect, SampleWellProc());
    for (uint32_t i = 0; i < std::size(rows); ++i) {
        const float top = SAMPLE_ROW_HEIGHT * static_cast<float>(i);
        FrameSetPlacement(
            FrameCreate(list, 0, i, SampleRowProc(rows[i])),
            {FRAME_PLACE_LEFT | FRAME_PLACE_RIGHT | FRAME_PLACE_TOP, 0, top + SAMPLE_ROW_HEIGHT, 0, top});
    }
    FrameSetScrollOffset(list, {0, 16});
}

GalleryScene PointAt(Coord2f point) {
    // Long enough for the dimming to settle.
    return {.frames = 10, .draw = [=] {
                const auto [x, y] = FrameNormalizePoint(point);
                InputPost(INPUT_MOUSE_MOVE, {BUTTONS, 0, x, y, 0, 0});
            }};
}

// The pointer rests on a button of the modal window, which shows its tip.
GalleryScene CreateWindows() {
    GrDeviceDisableCaps(GR_CAPS_CURSOR);
    UiCursorsDefine();
    GrTextureFinishLoads();
    SampleFramesStart();
    OpenList({60, 124, 340, 520});
    OpenSample(u"Atlas", {690, 180, 1090, 540}, GlobeProc());
    OpenSample(u"Journal", {250, 70, 540, 270},
               SampleTextProc(u"The ferryman would not cross before dawn. We made camp under the old beacon, "
                              u"and counted what was left in the packs.\nTomorrow we look for the road that "
                              u"the atlas leaves out."));

    enum { QUESTION, STAY, LEAVE };
    const FrameId body = OpenSample(u"Break camp?", {0, 0, 340, 170}, {}, FRAME_STYLE_MODAL);
    FrameCreate(body, 0, QUESTION, SampleTextProc(u"What you leave behind here stays here."));
    FrameCreate(body, 0, STAY, SampleButtonProc(u"_Stay"));
    const FrameId leave = FrameCreate(body, 0, LEAVE, SampleButtonProc(u"_Leave"));
    FrameAddLayoutAnchor(body, QUESTION, FRAME_ANCHOR_TOP | FRAME_ANCHOR_LEFT);
    FrameAddLayoutAnchor(body, LEAVE, FRAME_ANCHOR_AREA | FRAME_ANCHOR_BOTTOM | FRAME_ANCHOR_RIGHT);
    FrameAddLayoutAnchor(body, STAY, FRAME_ANCHOR_LEFT_OF | FRAME_ANCHOR_SPACING);
    FrameSetTip(leave, 0, SampleTipProc(u"The fire goes out,\nand the party sets off."));
    return PointAt({706, 236});
}

GalleryScene CreateTexts() {
    SampleFramesStart();
    const std::pair<const char16_t*, const char16_t*> pages[] = {
        {u"Français",
         u"Le passeur ne traverse pas avant l'aube. Nous avons dressé le camp sous le vieux phare "
         u"(éteint depuis l'hiver), et compté ce qui restait."},
        {u"Русский",
         u"Паромщик не переправит нас до рассвета. Мы разбили лагерь под старым маяком и пересчитали "
         u"всё, что осталось в мешках."},
        {u"日本語",
         u"渡し守は「夜明けまで舟は出さない」と言った。私たちは古い灯台の下で野営し、荷物の残りを数えた。"},
        {u"한국어",
         u"뱃사공은 동이 트기 전에는 강을 건너지 않겠다고 했다. 우리는 낡은 등대 아래에서 야영하며 남은 짐을 "
         u"세었다."}};
    float left = 68;
    for (const auto& [title, text] : pages) {
        OpenSample(title, {left, 190, left + 230, 390}, SampleTextProc(text));
        left += 262;
    }
    return {.frames = 2};
}

}  // namespace

GALLERY_FRAMES_SCENE(FrameWindows, 96) { return CreateWindows(); }
GALLERY_FRAMES_SCENE(FrameWindows192, 192) { return CreateWindows(); }
GALLERY_FRAMES_SCENE(FrameTexts, 96) { return CreateTexts(); }
GALLERY_FRAMES_SCENE(FrameTexts192, 192) { return CreateTexts(); }
