// The lower half of the graphics page: single quality settings.
#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/OptPage.h"

namespace {

// The slider's gamma goes from 0.5 to 3.5, in 16.16 fixed point.
constexpr int32_t GAMMA_STEPS = 1000, GAMMA_USUAL_STEP = 166;
constexpr int32_t GAMMA_LOWEST = 0x8000, GAMMA_SPAN = 0x3'0000;

// The 1 makes up for rounding down when the step was stored. Without it the thumb would sink by a step.
int32_t GetGammaStep() {
    return (UiSettingGet(PREF_VALUE_FULLSCREEN_GAMMA) + 1 - GAMMA_LOWEST) * GAMMA_STEPS / GAMMA_SPAN;
}

void SetGammaStep(int32_t step) {
    UiSettingSet(PREF_VALUE_FULLSCREEN_GAMMA, GAMMA_LOWEST + step * GAMMA_SPAN / GAMMA_STEPS);
}

void ChooseForThisDevice() {
    UiSettingsChooseForDevice();
    if (FeatureEnabled(FEATURE_HD_UI)) UiSettingSet(PREF_FLAG_HD_UI, true);
    SetGammaStep(GAMMA_USUAL_STEP);
}

bool HasPostProcessing() { return PrefGetFlag(PREF_FLAG_POST_PROCESS); }

class CAdvancedPage final : public COptPage {
public:
    void OnFrameCreate() {
        const bool isAdvanced = FeatureEnabled(FEATURE_ADVANCED_POST_PROCESSING);
        m_look = {.headingGap = 5, .labelGap = 25, .margin = 5, .hasGoldLabels = true};
        Build({
            OptHeading(TEXT_OPT_ADVANCED_HEADING),
            OptList(u"CboTerrainQlty", TEXT_OPT_TERRAIN, PREF_ENUM_TERRAIN_QUALITY,
                    {{TEXT_OPT_TERRAIN_1, 1}, {TEXT_OPT_TERRAIN_2, 2}, {TEXT_OPT_TERRAIN_3, 3}}),
            OptList(u"CboReflectQlty", TEXT_OPT_REFLECTIONS, PREF_ENUM_REFLECTIONS,
                    {{TEXT_OPT_REFLECTIONS_0, 0},
                     {TEXT_OPT_REFLECTIONS_1, 1},
                     {TEXT_OPT_REFLECTIONS_2, 2},
                     {TEXT_OPT_REFLECTIONS_3, 3}}),
            // The setting is the number of mipmap levels that are left out.
            OptList(u"CboTextureQlty", TEXT_OPT_TEXTURES, PREF_VALUE_TEXTURE_LOD,
                    {{TEXT_OPT_TEXTURES_LOW, 2}, {TEXT_OPT_TEXTURES_MEDIUM, 1}, {TEXT_OPT_TEXTURES_HIGH, 0}}),
            OptList(u"CboShadowQlty", TEXT_OPT_SHADOWS, PREF_ENUM_SHADOW_QUALITY,
                    {{TEXT_OPT_SHADOWS_0, 0},
                     {TEXT_OPT_SHADOWS_1, 1},
                     {TEXT_OPT_SHADOWS_2, 2},
                     {TEXT_OPT_SHADOWS_3, 3},
                     {TEXT_OPT_SHADOWS_4, 4}}),
            OptList(u"CboShaderQlty", TEXT_OPT_SHADERS, PREF_ENUM_SHADER_QUALITY,
                    {{TEXT_OPT_SHADERS_1, 1}, {TEXT_OPT_SHADERS_2, 2}, {TEXT_OPT_SHADERS_3, 3}}),
            OptList(
                u"CboFpsLimit", TEXT_OPT_FPS, PREF_ENUM_FPS_LIMIT,
                {{TEXT_OPT_OFF, 0}, {TEXT_OPT_FPS_30, 1}, {TEXT_OPT_FPS_60, 2}, {TEXT_OPT_FPS_DISPLAY, 3}})
                .EnabledWhile([] { return !ParamGetValue(PARAM_VALUE_FPS); }),
            OptSlider(u"SliderGamma", TEXT_OPT_GAMMA, {GetGammaStep, SetGammaStep}, {0, GAMMA_STEPS}),

            OptSwitch(u"ChkVsync", TEXT_OPT_VSYNC, PREF_FLAG_VERTICAL_SYNC),
            OptSwitch(u"ChkHdUi", TEXT_OPT_HD_UI, PREF_FLAG_HD_UI).OnlyIf(FeatureEnabled(FEATURE_HD_UI)),
            OptSwitch(u"ChkPostProcess", TEXT_OPT_POST_PROCESS, PREF_FLAG_POST_PROCESS),
            OptSwitch(u"ChkBloomHD", TEXT_OPT_BLOOM, PREF_FLAG_POST_PROC_BLOOM_HD)
                .OnlyIf(isAdvanced)
                .EnabledWhile(HasPostProcessing),
            OptSwitch(u"ChkSsao", TEXT_OPT_SSAO, PREF_FLAG_POST_PROC_SSAO)
                .OnlyIf(isAdvanced)
                .EnabledWhile(HasPostProcessing),
            OptSwitch(u"ChkForceFiltering", TEXT_OPT_FILTERING, PREF_VALUE_TEX_FILTER_MODE),
            OptSwitch(u"ChkNoLod", TEXT_OPT_NO_LOD, PREF_FLAG_NO_LOD),
            OptSwitch(u"ChkPlayerResolution", TEXT_OPT_PLAYER_RESOLUTION, PREF_FLAG_PLAYER_RESOLUTION),
            OptButton(u"BtnAutoDetect", TEXT_OPT_AUTO_DETECT, ChooseForThisDevice),
            OptFrame(u"TxtInterface",
                     UiCtlTextStyle3Proc(TextEncodeId(TEXT_OPT_INTERFACE, TextEncodeId(TEXT_OPT_DX9))))
                .OnlyIf(GrDeviceGetInterface() == GR_INTERFACE_DX9),
        });
    }
};

}  // namespace

constinit const TFrameProc<> DlgOptGrAdvancedProc = FrameProcOf<CAdvancedPage>("DlgOptGrAdvanced");
