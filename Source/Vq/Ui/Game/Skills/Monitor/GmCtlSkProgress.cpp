#include "Vq/Ui/Game/Skills/Monitor/GmCtlSkProgress.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Monitor/Assets.h"

namespace {

struct Flash {
    const PictureAsset* picture;
    int32_t layer;
    float inSeconds, peak, outSeconds;
};
constexpr Flash FLASH_DONE = {&PICTURE_SKILL_FLASH_DONE, 4, 0.2f, 0.8f, 1.1f};
constexpr Flash FLASH_BROKEN = {&PICTURE_SKILL_FLASH_BROKEN, 3, 0.2f, 1, 0.7f};
constexpr Flash GLOW_BROKEN = {&PICTURE_SKILL_GLOW_BROKEN, 2, 1.3f, 0.7f, 2.5f};

// A glow that flares up, fades, and destroys itself.
class CFlash final : public CFrameClass {
public:
    void OnFrameCreate(const Flash& flash) {
        m_flash = flash;
        FrameSetLayer(m_frame, flash.layer);
        FrameIgnoreMouse(m_frame);
        FrameFadeOpacity(m_frame, 0, flash.peak, flash.inSeconds, FRAME_FADE_FROM_SOURCE);
        FrameSetTimer(m_frame, 0, flash.inSeconds);
    }
    void OnFrameTimer(const FrameMsgTimer&) override {
        FrameFadeOpacity(m_frame, m_flash.peak, 0, m_flash.outSeconds, FRAME_FADE_DESTROY);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr FrameInsets BORDER = {8, 4, 8, 4};
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddArtFrame(m_frame, update.frameRect, BORDER, {*m_flash.picture, GR_TEXOP_ADD_ALPHA},
                             FRAME_CONTENT_IMAGE);
    }

private:
    Flash m_flash = {};
};
constinit const TFrameProc<Flash> GmSkFlashProc = FrameProcOf<CFlash>("GmSkFlash");

class CSkProgress final : public CFrameClass {
    enum { ICON, BAR };

public:
    void OnFrameCreate(const GmSkillUse& use) {
        constexpr float MS_PER_SECOND = 1000;
        m_skill = use.skill;
        FrameIgnoreMouse(m_frame);
        if (!HasStyle(SKILL_PROGRESS_STYLE_NO_ICON)) {
            const FrameId icon = Create(ICON, GmCtlSkImageProc());
            FrameSetLayer(icon, 1);
            FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, use.skill);
            FrameSetTip(icon, 0, GmTipSkillProc({use.skill}));
        }
        const FrameId bar = Create(BAR, UiCtlProgressActionProc(), FRAME_STYLE_PARENT_LAYOUT);
        CtlProgressSetCodedText(bar, TextEncodeId(ConstSkillGetData(use.skill).name));
        UiCtlProgressActionSetSkin(bar, UI_ACTION_SKIN_VIOLET);
        if (use.seconds > 0) {
            CtlProgressSetMax(bar, MathCeilToUnsigned(use.seconds * MS_PER_SECOND));
            CtlProgressSetSpeed(bar, MS_PER_SECOND);
        } else {
            CtlProgressSetPercent(bar, 100);
            TakeEffect();
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(SKILL_PROGRESS_MSG_TOOK_EFFECT, [&] { TakeEffect(); });
        msg.On(SKILL_PROGRESS_MSG_INTERRUPTED, [&] {
            CtlProgressSetSpeed(Child(BAR), 0);
            UiCtlProgressActionSetSkin(Child(BAR), UI_ACTION_SKIN_RED);
            FrameSendMsg(Child(BAR), UI_CTL_PROGRESS_ACTION_MSG_FLASH_FAILED);
            Light(FLASH_BROKEN);
            Light(GLOW_BROKEN);
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(BAR, CTL_PROGRESS_NOTIFY_STOPPED,
                  [&] { FrameNotify(m_frame, SKILL_PROGRESS_NOTIFY_FULL); });
        notify.On(ICON, FRAME_NOTIFY_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) {
            if (mouse.button == MOUSE_LEFT) FrameNotify(m_frame, SKILL_PROGRESS_NOTIFY_CLICKED, m_skill);
        });
    }

    void OnFrameRect(const FrameMsgRectChanged&) override {
        const RectF rect = FrameGetScreenRect(m_frame);
        const bool isLow = rect.y0 + rect.y1 < FrameGetScreenRect(FrameGetRoot()).Height();
        if (std::exchange(m_isLow, isLow) != isLow) FrameInvalidateLayout(m_frame);
    }

    // The bar stands beside the icon. In a frame that is about square it stands above or below, towards the
    // middle of the screen.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float LEAST_ASPECT_BESIDE = 1.2f;
        const auto [width, height] = layout.size;
        const float side = Child(ICON) ? std::min(width, height) : 0;
        const float barHeight = std::min(FrameMeasure(Child(BAR), layout.size).y, height);
        const bool isBeside = !Child(ICON) || width >= LEAST_ASPECT_BESIDE * height;
        const Coord2f barAt = isBeside ? Coord2f{side, (height - barHeight) / 2}
                                       : Coord2f{0, m_isLow ? height : height - side - barHeight};
        FrameSetPosSize(Child(BAR), barAt, {isBeside ? width - side : side, barHeight});
        if (!Child(ICON)) return;

        FrameSetPosSize(Child(ICON), {0, height - side}, {side, side});
        const Coord2f tipOffset = barAt - Coord2f{0, height - side - (m_isLow ? barHeight : 0)};
        FrameSetTipPlacement(Child(ICON), FRAME_TIP_LEFT | FRAME_TIP_BOTTOM,
                             FRAME_TIP_LEFT | (m_isLow ? FRAME_TIP_BOTTOM : FRAME_TIP_TOP), tipOffset);
    }

private:
    void TakeEffect() const {
        UiCtlProgressActionSetSkin(Child(BAR), UI_ACTION_SKIN_AMBER);
        FrameSendMsg(Child(BAR), UI_CTL_PROGRESS_ACTION_MSG_FLASH_DONE);
        Light(FLASH_DONE);
    }

    // Lays a flash over all parts of the icon.
    void Light(Flash flash) const {
        constexpr uint32_t FREE_CODE = 0x100;
        constexpr int32_t FREE_LAYER = 0x100;
        flash.layer += FREE_LAYER;
        if (Child(ICON)) FrameCreate(Child(ICON), FRAME_STYLE_FILL_PARENT, FREE_CODE, GmSkFlashProc(flash));
    }

    uint32_t m_skill = 0;
    bool m_isLow = false;
};

}  // namespace

constinit const TFrameProc<GmSkillUse> GmCtlSkProgressProc = FrameProcOf<CSkProgress>("GmCtlSkProgress");
