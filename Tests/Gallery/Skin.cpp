// The skin: windows, bars, boxes and ornaments.
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Tests/Gallery/ControlSheet.h"
#include "Tests/Gallery/SampleFrames.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlGroupHeader.h"
#include "Vq/Ui/Controls/UiCtlHideUi.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiCtlUrl.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Icons/UiTabard.h"

namespace {

// Frames are put into it from its top left.
struct Area {
    FrameId frame;
    float height;

    FrameId Add(Coord2f corner, Coord2f size, const FrameRecipe& recipe, uint32_t styles = 0) const {
        return Put(frame, height, corner, size, recipe, styles);
    }
    Area AddWindow(Coord2f corner, Coord2f size, uint32_t flags, std::u16string_view title) const {
        constexpr float insets = 46;
        const FrameId window = Add(corner, size, UiCtlDlgProc().WithFlags(flags));
        FrameSetTitle(window, Literal(title));
        return {window, size.y - insets};
    }
    void AddBox(Coord2f corner, Coord2f size, const FrameRecipe& box, std::u16string_view text) const {
        FrameAddClass(Add(corner, size, CtlTextProc(Literal(text)), CTLTEXT_STYLE_VCENTER), box);
    }
};

class CArt final : public CFrameClass {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_CLIENT)) return;
        UiArtDrawStrip(m_frame, update.size, FRAME_CONTENT_CLIENT);
        FrameAddArt(m_frame, {400, 0, 656, 128}, PICTURE_GAMEPAD_GLYPHS, FRAME_CONTENT_IMAGE);
        FrameAddArt(m_frame, {670, 0, 798, 128}, PICTURE_KEY_GLYPHS, FRAME_CONTENT_IMAGE);
        FrameAddArt(m_frame, {810, 0, 938, 128}, PICTURE_IME_MODES, FRAME_CONTENT_IMAGE);
        UiArtDrawBanner(m_frame, 300, FRAME_CONTENT_IMAGE);
    }
};
constinit const TFrameProc<> ArtProc = FrameProcOf<CArt>("Art");

void AddOptions(const Area& window) {
    constexpr float width = 302;
    window.Add({0, 0}, {width, 26}, UiCtlTextProc(Literal(u"Before you set out")));
    window.Add({0, 28}, {width, 6}, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BRIGHT);
    const FrameId name =
        window.Add({0, 40}, {width, 24}, UiCtlEditCaptionProc({0, CodedString(Literal(u"Name"))}));
    CtlEditSetText(name, u"Maren of the Marsh");
    window.Add({0, 68}, {190, 36}, UiCtlDropListProc(TArray{CodedString(Literal(u"By the salt road"))}));
    CtlSliderSetValue(window.Add({190, 70}, {112, 32}, UiCtlSliderProc({0, 10})), 7);
    CtlBtnSetChecked(window.Add({0, 106}, {190, 22}, UiCtlHideUiProc()), true);
    window.Add({220, 108}, {104, 20}, UiCtlUrlProc(UI_URL_SUPPORT));
    UiCtlGroupHeaderSetOpen(window.Add({0, 134}, {width, 26}, UiCtlGroupHeaderProc(Literal(u"Provisions"))),
                            true);
    float top = 162;
    for (const auto& [what, count] : {std::pair{u"Water skins", 12}, {u"Morale", -15}}) {
        FrameSendMsg(window.Add({20, top + 9}, {12, 10}, UiCtlBulletProc()), UI_CTL_BULLET_MSG_SET_LIT,
                     count > 0);
        const FrameId stat = window.Add({38, std::exchange(top, top + 28)}, {220, 28}, UiCtlStatProc());
        UiCtlStatSetName(stat, Literal(what));
        UiCtlStatSetNumber(stat, count);
    }
    window.Add({268, 162}, {34, 27}, UiCtlExpandPlusProc());
    window.Add({268, 196}, {32, 16}, UiArtImageBtnProc());
    window.Add({0, 224}, {width, 12}, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BEAM);
    float left = 0;
    for (const auto& [caption, styles] : {std::pair{u"Set out", CTL_BTN_STYLE_DEFAULT},
                                          {u"Buy a mule", UI_CTL_BTN_STYLE_FESTIVE},
                                          {u"Cancel", 0u}})
        window.Add({std::exchange(left, left + 100), 244}, {100, 36}, UiCtlBtnProc(Literal(caption)),
                   UI_CTL_BTN_STYLE_FACE | styles);
}

void AddBars(const Area& window) {
    auto add = [&, count = 0u](const FrameRecipe& recipe, uint32_t styles, float height = 22) mutable {
        const Coord2f corner = {6 + 170 * static_cast<float>(count % 2), 28 * static_cast<float>(count / 2)};
        const FrameId bar = window.Add(corner, {154, height}, recipe, styles);
        CtlProgressSetCurr(bar, count == 8 ? 0 : count == 4 ? 100 : 45 + count * 17 % 40);
        ++count;
        return bar;
    };
    for (uint32_t skin = 0; skin < UI_CTL_PROGRESS_STAT_SKINS; ++skin) {
        const FrameId bar = add(UiCtlProgressStatProc(), CTL_PROGRESS_STYLE_TEXT_PERCENT);
        UiCtlProgressStatSetSkin(bar, EUiStatSkin{skin});
        if (skin == UI_STAT_SKIN_ENERGY || skin == UI_STAT_SKIN_POISONED)
            UiCtlProgressSetRate(bar, skin < 5 ? 3 : -2);
        if (skin == UI_STAT_SKIN_HEALTH) FrameSendMsg(bar, UI_CTL_PROGRESS_STAT_MSG_SET_LIMIT, 80);
    }
    for (const uint32_t team : {1, 2, 3}) {
        const FrameId bar = add(UiCtlProgressStatProc(), UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME, 16);
        UiCtlProgressStatSetSkin(bar, UI_STAT_SKIN_HEALTH);
        FrameSendMsg(bar, UI_CTL_PROGRESS_STAT_MSG_SET_TEAM, team);
        FrameSendMsg(bar, UI_CTL_PROGRESS_STAT_MSG_SET_SELECTED, team == 2);
    }
    for (uint32_t skin = 0; skin < UI_CTL_PROGRESS_ACTION_SKINS; ++skin)
        UiCtlProgressActionSetSkin(add(UiCtlProgressActionProc(), CTL_PROGRESS_STYLE_TEXT_COUNT),
                                   EUiActionSkin{skin});
    UiCtlProgressSetRate(add(UiCtlProgressFillProc(), 0, 18), 2);
    FrameSendMsg(add(UiCtlProgressRectProc(), 0, 5), UI_CTL_PROGRESS_RECT_MSG_SET_COLOR, 0xFF60D060);
    const FrameId upright = window.Add({342, 4}, {18, 240}, UiCtlProgressStatProc());
    UiCtlProgressStatSetSkin(upright, UI_STAT_SKIN_ENERGY);
    CtlProgressSetCurr(upright, 30);
}

void AddBoxes(const Area& screen) {
    screen.AddBox({780, 14}, {170, 96}, UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE),
                  u"A window without a title bar.");
    screen.AddBox({960, 6}, {186, 108}, UiArtPanelProc(), u"  An ornate panel.");
    screen.Add({780, 122}, {170, 52},
               UiTipTextProc(Literal(TextMarkup(u"<c=@ItemRare>Warden's Shield</c><br>Armour 16"))));
    screen.AddBox({960, 118}, {186, 60}, UiCtlHintProc().WithFlags(UI_CTL_HINT_CLOSE),
                  u"Speak to the ferryman.");
    screen.AddBox({780, 180}, {170, 48}, UiCtlHintProc().WithFlags(UI_CTL_HINT_WARNING),
                  u"Your packs are full.");
    screen.AddBox({960, 180}, {186, 48}, UiCtlHintProc().WithFlags(UI_CTL_HINT_NOTICE),
                  u"A letter has come.");
    screen.Add({780, 232}, {366, 42}, UiCtlTextStripProc(Literal(u"The Salt Road")), CTLTEXT_STYLE_CENTER);
    for (uint32_t icon = 0; icon < UI_MODE_ICONS; ++icon)
        screen.Add({780 + 66 * static_cast<float>(icon), 280}, {64, 64},
                   UiCtlModeIconProc(EUiModeIcon{icon}));
    screen.AddBox({1066, 282}, {60, 60}, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK), u"");
    FrameSetLayer(screen.Add({1066, 282}, {60, 60}, UiCtlAnimSelectionProc()), 1);

    const Area panels = screen.AddWindow({10, 356}, {1132, 92}, UI_CTL_DLG_SIZE_X, u"Panels");
    float left = 0;
    for (const auto& [name, flags] : {std::pair{u"Sunken", 0u},
                                      {u"Raised", UI_CTL_PANEL_RAISED},
                                      {u"Dark", UI_CTL_PANEL_DARK},
                                      {u"Framed", UI_CTL_PANEL_FRAMED},
                                      {u"Glow", UI_CTL_PANEL_GLOW},
                                      {u"Outline", UI_CTL_PANEL_OUTLINE}})
        panels.AddBox({std::exchange(left, left + 130), 0}, {120, 42}, UiCtlPanelProc().WithFlags(flags),
                      name);
    FrameSetTitle(panels.Add({left, 8}, {160, 24}, UiCtlBagFrameProc()), Literal(u"Backpack"));
    panels.Add({left + 170, 0}, {100, 42}, UiCtlBtnHolderProc(Literal(u"Skip")), UI_CTL_BTN_STYLE_FACE);
}

GalleryScene CreateSheet() {
    SampleFramesStart();
    const Area screen = {{}, GALLERY_UI_SIZE.y};
    const Area options =
        screen.AddWindow({10, 14}, {330, 326}, UI_CTL_DLG_TITLE | UI_CTL_DLG_CLOSE, u"Journey");
    FrameSetHotkeyText(options.frame, Literal(u"J"));
    AddOptions(options);
    AddBars(screen.AddWindow({356, 14}, {400, 326},
                             UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y | UI_CTL_DLG_CLOSE | UI_CTL_DLG_PIN,
                             u"Bars"));
    AddBoxes(screen);
    screen.Add({0, 448}, {GALLERY_UI_SIZE.x, 128}, ArtProc());
    return Play();
}

}  // namespace

GALLERY_FRAMES_SCENE(Skin, 96) { return CreateSheet(); }
GALLERY_FRAMES_SCENE(SkinDense, 168) { return CreateSheet(); }

GALLERY_FRAMES_SCENE(SkinIcons, 96) {
    SampleFramesStart();
    ASSERT(CpsInitialize());
    const Area window =
        Area{{}, GALLERY_UI_SIZE.y}.AddWindow({300, 150}, {480, 260}, UI_CTL_DLG_TITLE, u"Icons");
    const std::pair<uint32_t, uint32_t> skills[] = {{SKILL_REVIVE, 0},
                                                    {SKILL_REVIVE, UI_ICON_GREYED},
                                                    {SKILL_REVIVE, UI_ICON_MARK_HELPFUL},
                                                    {SKILL_FIRST_CONDITION, UI_ICON_MARK_HARMFUL},
                                                    {SKILL_REVIVE, UI_ICON_UNKNOWN},
                                                    {SKILL_EMPTY, 0}};
    const HFrameImageList list = UiIconCreateOverlay(std::size(skills), UI_ICON_LIST_COLOR);
    for (uint32_t i = 0; i < std::size(skills); ++i) {
        const float left = 75 * static_cast<float>(i);
        UiIconBuildOverlayModel(list, i, skills[i].first, skills[i].second);
        window.Add({left + 10, 4}, {56, 56}, CtlImageListProc({list, i}));
        const GuildTabard tabard = {40 * i + 8, 23 * i, 250, i, i, 7 * i, i};
        window.Add({left, 76}, {75, 128},
                   UiTabardProc(i ? UiTabard{.tabard = tabard} : UiTabard{.teamColorId = 1}),
                   i % 2 ? UI_TABARD_STYLE_FOLDS : 0);
    }
    return Play();
}
