// Edit boxes while they are being used, and model views.
#include "Base/Os/Window/InputQueue.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Controls/Model/Ctl3dModel.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Model/Model.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Tests/Gallery/Gallery.h"

namespace {

FrameId Add(const FrameRecipe& recipe, uint32_t styles, Coord2f position, Coord2f size) {
    const FrameId frame = FrameCreate({}, styles, 0, recipe);
    FrameSetPosSize(frame, position, size);
    return frame;
}

void AddEditBoxes() {
    constexpr std::u16string_view letter =
        u"The ferryman will not cross before dawn, whatever you offer.\n\nWait at the well by the old "
        u"beacon, and "
        u"bring salt.\nTell nobody.\nBurn this.\nYours,\nThe drover";
    const FrameId lines = Add(CtlEditProc(), CTL_EDIT_STYLE_MULTILINE, {30, 170}, {260, 130});
    CtlEditSetText(lines, letter);
    CtlEditSetSelection(lines, letter.find(u"the well"), letter.find(u"cross"));

    const FrameId scrolled = Add(CtlEditProc(), 0, {30, 120}, {260, 28});
    CtlEditSetText(scrolled, letter.substr(0, letter.find(u'\n')));

    const FrameId marked = Add(CtlEditProc(), 0, {30, 80}, {260, 28});
    CtlEditSetText(marked, u"Wa1den of the F0rd");
    const uint32_t marks[] = {0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1};
    CtlEditSetCharAttributes(marked, marks);
}

void Compose() {
    FrameSetFocus(Add(CtlEditProc(), CTL_EDIT_STYLE_ENABLE_IME, {30, 510}, {420, 28}));
    InputPost(INPUT_IME_MODE, {0, 1, IME_LANG_JPN});
    const TArray<ImeRun> runs = {{5, 8, IME_ATTRIBUTE_CONVERTED},
                                 {8, 10, IME_ATTRIBUTE_TARGET_CONVERTED},
                                 {10, 13, IME_ATTRIBUTE_INPUT}};
    InputPost(INPUT_IME_COMPOSITION, {10, 10, 1, 0, u"Say: 明日は橋でまつよ", runs});
    InputPost(INPUT_IME_CANDIDATES_OPEN,
              {1, 14, 1, 1, 0, 5, {u"端で", u"橋で", u"箸で", u"はしで", u"ハシデ"}});
    InputPost(INPUT_IME_READING, {0, 1, {u"ha", u"shi", u"de"}});
}

void AddModelView(Coord2f position, const Coord3f& eye, uint32_t color) {
    const FrameId view = Add(Ctl3dModelProc(), 0, position, {200, 240});
    Ctl3dModelSetModel(view, MODEL_FILE_SPROUT);
    Ctl3dModelSetEye(view, eye);
    Ctl3dModelSetTarget(view, {0, 0, -40});
    Ctl3dModelSetLight(view, {{0.5f, -1, 0.6f}, color, 0.8f, 0xFF8890A8, 0.8f});
}

}  // namespace

GALLERY_FRAMES_SCENE(EditBoxesAndModelViews, 96) {
    FrameSetLayer(FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, FrameElementProc()), -1);
    AddEditBoxes();
    Compose();
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    AddModelView({500, 300}, {80, 300, -80}, 0xFFFFF0D8);
    AddModelView({710, 300}, {0, 0, -340}, 0xFFFF6040);
    return {10};
}
