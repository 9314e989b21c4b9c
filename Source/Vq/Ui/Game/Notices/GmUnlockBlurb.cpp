#include "Vq/Ui/Game/Notices/GmUnlockBlurb.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Game/Doll/GmPortrait.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Notices/Assets.h"
#include "Vq/Ui/Game/Notices/GmQueuedMessage.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Widgets/UiMissionImage.h"

namespace {

class CUnlockBlurb final : public CGmQueuedMessage {
    enum { PICTURE, TITLE, NAME, DESCRIPTION };
    static constexpr float SECONDS_MIN = 6, GAP = 8, DESCRIPTION_WIDTH_MIN = 200;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return UiCtlTipProc();
    }

    void OnFrameCreate(const GmUnlock& unlock) {
        GmTakeMouse(m_frame, true);
        std::visit([&](const auto& unlocked) { Show(unlocked); }, unlock);
        FrameIgnoreMouse(Child(PICTURE));
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) FrameDestroy(m_frame);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DESCRIPTION, CTL_TEXTML_NOTIFY_DECODED, [&] {
            SetSeconds(FADE_SECONDS + std::max(SECONDS_MIN, GmApiEstimateReadingTime(
                                                                CtlTextMlGetDecodedText(notify.frame))));
        });
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(PICTURE), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(m_pictureSize.x), FrameExactly(m_pictureSize.y)});
        margins.Shrink(GAP, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(TITLE));
        margins.Shrink(2, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(NAME));
        if (!Child(DESCRIPTION)) return;
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(DESCRIPTION));
    }
    // The notice is as narrow as the name allows.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float beside = m_pictureSize.x + GAP;
        float width = Child(DESCRIPTION) ? DESCRIPTION_WIDTH_MIN : 0;
        for (const uint32_t code : {TITLE, NAME})
            width = std::max(width, FrameMeasure(Child(code), {available.x - beside, 0}).x);
        CFrameMargins margins = CFrameMargins::ForMeasuring({beside + width, FRAME_LENGTH_UNBOUNDED});
        Arrange(margins);
        desired = {beside + width, std::max(m_pictureSize.y, margins.GetOccupied().y)};
    }

private:
    void OnShown() override {
        CommCliPostCodedText(COMM_TYPE_NOTICE, m_chatText);
        FrameActivate(m_frame);
    }

    void Show(const UiHeroUnlocked& unlocked) {
        const HeroClientData hero = ConstHeroGetClientData(unlocked.hero);
        Say(TEXT_UNLOCKED_HERO, TEXT_UNLOCKED_HERO_CHAT, TextEncodeId(hero.name),
            TextEncodeId(hero.description));
        const FrameId doll =
            Create(PICTURE, GmFadingDollProc(), DOLL_STYLE_BACKGROUND | DOLL_STYLE_NORMALIZE_HEIGHT);
        FrameAddClass(doll, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE));
        const auto [skeleton, geometry] = unlocked.composites;
        if (skeleton) FrameSendMsg(doll, DOLL_MSG_SET_COMPOSITE, CpsCreateMonster(skeleton, geometry, {}));
        FrameSendMsg(doll, DOLL_MSG_SET_BACKGROUND_COLOR, {UI_COLOR_WHITE, true});
        FrameSendMsg(doll, DOLL_MSG_SET_INTERACTION, {.isRotatable = false});
        FrameSendMsg(doll, DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
    }

    void Show(const UiUpgradeUnlocked& upgrade) {
        m_pictureSize = {52, 64};
        Say(TEXT_UNLOCKED_UPGRADE, TEXT_UNLOCKED_UPGRADE_CHAT, upgrade.name, upgrade.detail);
        Create(PICTURE,
               CtlImgProc({UiArtCreateMaterial(CpsLoadFileUiTexture(upgrade.picture), GR_TEXFLAG_FADED),
                           m_pictureSize}),
               CTL_IMG_STYLE_FIT);
    }

    void Show(const UiMissionUnlock& unlocked) {
        const MissionClientData& mission = ConstMissionGetClientData(unlocked.mission);
        Say(TEXT_UNLOCKED_PLACE, TEXT_UNLOCKED_PLACE_CHAT, TextEncodeId(mission.name),
            TextEncodeId(mission.description));
        Create(PICTURE, UiMissionImageProc(unlocked.mission), UI_MISSION_IMAGE_STYLE_NO_CAPTION);
    }

    void Show(uint32_t skill) {
        Say(TEXT_UNLOCKED_SKILL, TEXT_UNLOCKED_SKILL_CHAT, TextEncodeId(ConstSkillGetData(skill).name),
            GmSkGetDescription(skill));
        FrameSendMsg(Create(PICTURE, GmCtlSkImageProc()), GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
    }

    void Say(TextId title, TTextId<0, 1> chatText, CodedView name, CodedView description) {
        m_chatText = TextEncodeId(chatText, name);
        FrameIgnoreMouse(AddMarkup(TITLE, title, {.textStyle = TEXT_STYLE_BANNER_SUB}));
        FrameIgnoreMouse(AddMarkup(NAME, name, {.textStyle = TEXT_STYLE_HEADER2, .color = UI_COLOR_GOLD}));
        if (description.IsEmpty()) return SetSeconds(SECONDS_MIN + FADE_SECONDS);
        FrameIgnoreMouse(AddMarkup(DESCRIPTION, description));
    }

    Coord2f m_pictureSize = {64, 64};
    CodedString m_chatText;
};

}  // namespace

constinit const TFrameProc<GmUnlock> GmUnlockBlurbProc = FrameProcOf<CUnlockBlurb>("GmUnlockBlurb");
