#include "Base/Rtl/Str.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Learn/Assets.h"
#include "Vq/Ui/Game/Skills/Learn/GmSkLearn.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkCard.h"

namespace {

// The skill in one slot of the bar. It grows under the pointer.
class CSlotIcon final : public CFrameClass {
public:
    static constexpr uint32_t IMAGE = 0;

    void OnFrameCreate(uint32_t hotKey) {
        m_hotKey = hotKey;
        FrameIgnoreMouse(Create(IMAGE, GmCtlSkImageProc()));
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP | FRAME_TIP_RIGHT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT,
                             {-4, -4});
        Refresh();
        FrameRegisterMsg(m_frame, UI_MSG_SKILLBAR_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_SKILLBAR_CHANGED, [&] { Refresh(); });
    }

    void OnFrameMouseFocus(bool isOver) override {
        FrameSetLayer(m_frame, isOver ? 2 : 1);
        FrameInvalidateLayout(m_frame);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f swell = layout.size * (FrameHasMouseFocus(m_frame) ? 0.1f : 0);
        FrameSetPosSize(Child(IMAGE), swell * -1, layout.size + swell * 2);
    }

private:
    void Refresh() const {
        const AgentId own = CharCliAgentGetControlled();
        const uint32_t skill = CharCliSkillbarGetSlot(own, m_hotKey).skill.skill;
        FrameSendMsg(Child(IMAGE), GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
        skill ? FrameSetTip(m_frame, 0, GmTipSkillProc({skill, own})) : FrameClearTip(m_frame);
    }

    uint32_t m_hotKey = 0;
};
constinit const TFrameProc<uint32_t> GmSkPlaceIconProc = FrameProcOf<CSlotIcon>("GmSkPlaceIcon");

class CSkPlace final : public CUiPanel {
    enum : uint32_t { TITLE, LEARNED, CARD, NO_ROOM, LATER, EQUIP, CANCEL, BORDER, NEW_SKILL, FIRST_SLOT };

public:
    void OnFrameCreate(const UiSkillOffer& offer) {
        const bool isOwned = offer.isOwned;
        AddText(TITLE, TEXT_PLACE_TITLE, {.textStyle = TEXT_STYLE_HEADER2, .name = u"TxtTitle"});
        AddText(LEARNED, isOwned ? TEXT_PLACE_LEARNED : TEXT_PLACE_LENT, {.name = u"TxtLearned"});
        AddText(NO_ROOM, isOwned ? TEXT_PLACE_CHOOSE : TEXT_PLACE_CHOOSE_LENT, {.name = u"TxtNoRoom"});
        if (isOwned) AddText(LATER, TEXT_PLACE_LATER, {.name = u"TxtLater"});

        const FrameId card = Create(CARD, GmCtlSkCardProc(), 0, u"SkillInfo");
        FrameSendMsg(card, GM_CTL_SKILL_CARD_MSG_SET_USER, CharCliAgentGetControlled());
        FrameSendMsg(card, GM_CTL_SKILL_CARD_MSG_SET_ENTRY, {offer.skill});
        CreateSlots(offer.skill);

        AddButton(EQUIP, isOwned ? TEXT_PLACE_EQUIP : TEXT_PLACE_ACCEPT,
                  {.styles = CTL_BTN_STYLE_DEFAULT | FRAME_STYLE_DISABLED, .name = u"BtnEquip"});
        AddButton(CANCEL, isOwned ? TEXT_PLACE_NOT_NOW : TEXT_CANCEL, {.name = u"BtnCancel"});
        FrameSetForm(m_frame, isOwned ? u"GmSkillPlace" : u"GmSkillPlace-NotOwned");
    }

    void OnFrameClose(bool&) override { CharCliSkillPlace(std::nullopt); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
        notify.On(EQUIP, CTL_BTN_NOTIFY_CLICKED, [&] {
            CharCliSkillPlace(m_chosen);
            FrameDestroy(m_frame);
        });
        if (notify.childCode >= FIRST_SLOT)
            notify.On(notify.childCode, FRAME_NOTIFY_MOUSE_DOWN,
                      [&] { Choose(notify.childCode - FIRST_SLOT); });
    }

private:
    void CreateSlots(uint32_t newSkill) const {
        Create(BORDER, UiCtlPanelProc(), 0, u"IconBorder");
        for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot)
            FrameSetLayer(
                Create(FIRST_SLOT + slot, GmSkPlaceIconProc(slot), 0, StrPrintf(u"SkillIcon%u", slot + 1)),
                1);
        const FrameId image = Create(NEW_SKILL, GmCtlSkImageProc(), FRAME_STYLE_HIDDEN);
        FrameSetLayer(image, 1);
        FrameSendMsg(image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, newSkill);
    }

    void Choose(uint32_t chosen) {
        m_chosen = chosen;
        for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot)
            FrameSendMsg(FrameGetChild(Child(FIRST_SLOT + slot), CSlotIcon::IMAGE),
                         GM_CTL_SKILL_IMAGE_MSG_SHOW_OVERLAY_5, slot == chosen);
        const FramePosSize icon = FrameGetPosSize(Child(FIRST_SLOT + chosen));
        FrameSetPosSize(Child(NEW_SKILL), icon.position + Coord2f{0, icon.size.y + 2}, icon.size);
        FrameShow(Child(NEW_SKILL), true);
        FrameEnable(Child(EQUIP), true);
    }

    std::optional<uint32_t> m_chosen;
};

}  // namespace

constinit const TFrameProc<UiSkillOffer> GmSkPlaceProc = FrameProcOf<CSkPlace>("GmSkPlace");
