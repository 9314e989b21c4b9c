#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/Controls/UiArt.h"

TEST(Audit, FindsAPlantedFaultOfEachKind) {
    UiTest ui;
    const auto label = [](std::u16string_view text) {
        return CtlTextProc(TextEncodeId(TEXT_ID_LITERAL, text));
    };
    constexpr RectF usual = {10, 10, 210, 40};
    const struct {
        FrameRecipe recipe;
        RectF rect;
        std::string fault;
    } cases[] = {
        {label(u"All is well"), usual, ""},
        {CtlTextProc(TextEncodeId(TEXT_ID_EMPTY)), usual, ""},
        {CtlTextProc(), usual, "has an empty text"},
        {label(u"Costs #1234"), usual, "shows \"#1234\" in place of words"},
        {label(u"Hello %str1%"), usual, "shows \"%str1%\" in place of words"},
        {label(u"<quote=3>Ada is here"), usual, "shows \"<quote\" in place of words"},
        {label(u"\u0E01"), usual, "has no glyph for U+0E01"},
        {label(u"Far away"), {1000, 10, 1200, 40}, "lies outside its window"},
        {CtlImgProc({GrBuildColorMaterial(0xFFFF00FF, GR_MATERIAL_INTERFACE)}), usual,
         "shows a magenta stand-in"},
        {CtlImgProc({UiArtCreateMaterial(GrTextureCreateFromFile(0x12FFFE), GR_TEXFLAG_FADED)}), usual,
         "lacks the file 0x12fffe"},
        {CtlBtnProc(), {10, 10, 11, 11}, "has no size"},
    };
    for (const auto& [recipe, rect, fault] : cases) {
        const FrameId frame = ui.Open(recipe, rect, 0);
        EXPECT_EQ(ui.Audit(), fault.empty() ? "" : FrameGetPath(frame) + ' ' + fault + '\n');
        FrameDestroy(frame);
    }
    ui.ForgiveErrors("12fffe");

    FrameSetForm(ui.Open(label(u"Formless")), u"Nonesuch");
    EXPECT_EQ(ui.Audit(), "Frame: There is no form 'Nonesuch' for CtlText\n");
}
