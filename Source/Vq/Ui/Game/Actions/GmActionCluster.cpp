#include "Vq/Ui/Game/Actions/GmActionCluster.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Game/Panels/GmActionMsg.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkSlot.h"
#include "Vq/Ui/Game/Weapons/GmWeaponBar.h"

namespace {

// The cells of the skills, as columns and rows from the lower left.
constexpr Coord2f SLOT_CELLS[] = {{0, 2}, {1, 2}, {0, 1}, {1, 1}, {2, 4}, {3, 4}, {2, 3}, {3, 3}};
constexpr uint32_t COMMANDS[] = {CONST_KEY_TARGET_PREVIOUS, CONST_KEY_TARGET_NEAREST, CONST_KEY_TARGET_NEXT};
constexpr uint32_t ACT_IMAGE = std::size(COMMANDS);

constexpr TFrameNotify<> BUTTON_NOTIFY_LET_GO;  // wherever the finger is lifted

// A round picture button, centred in its frame. The parameter is its image.
class CButton final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlBtnProc(); }

    void OnFrameCreate(uint32_t image) { m_image = image; }
    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (!(mouse.flags & FRAME_MOUSE_CANCELLED)) FrameNotify(m_frame, BUTTON_NOTIFY_LET_GO);
    }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        const float radius = std::min(draw.rect.Width(), draw.rect.Height()) / 2;
        const float x = (draw.rect.x0 + draw.rect.x1) / 2, y = (draw.rect.y0 + draw.rect.y1) / 2;
        model = FrameAddImage(m_frame, UiRectGrow({x, y, x, y}, radius),
                              UiArtGetImages<PICTURE_CLUSTER_BUTTONS>(), m_image, draw.layer);
        Stop();
    }

private:
    uint32_t m_image = 0;
};
constinit const TFrameProc<uint32_t> ButtonProc = FrameProcOf<CButton>("GmMobileActionClusterButton");

class CWeaponSets final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmWeaponBarProc(); }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f slot = {layout.size.x / ITEM_PLAYER_EQUIP_SETS, layout.size.y};
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
            if (Child(set)) FrameSetPosSize(Child(set), {slot.x * static_cast<float>(set), 0}, slot);
        Stop();
    }
};
constinit const TFrameProc<> WeaponSetsProc = FrameProcOf<CWeaponSets>("GmMobileActionClusterWeapons");

class CCluster final : public CFrameClass {
    enum { WEAPON_SETS = 9, ACT = 14, FIRST_COMMAND };  // the codes of the skill slots are their hot keys

public:
    void OnFrameCreate(AgentId agent) {
        FrameIgnoreMouse(m_frame);
        const uint32_t styles = SKILL_SLOT_STYLE_PLAYED | SKILL_SLOT_STYLE_NO_KEY |
                                (MissionCliIsInOutpost() ? SKILL_SLOT_STYLE_DECK_BUILDER_BUTTON : 0);
        for (uint32_t slot = 0; slot < std::size(SLOT_CELLS); ++slot)
            FrameSetTipPlacement(Create(slot, GmSkSlotProc(slot), styles), FRAME_TIP_TOP | FRAME_TIP_LEFT,
                                 FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, {0, 18});
        Create(WEAPON_SETS, WeaponSetsProc());
        FrameIgnoreMouse(FrameCreate(Create(ACT, ButtonProc(ACT_IMAGE)), FRAME_STYLE_FILL_PARENT, 0,
                                     GmWeaponSetViewProc()));
        for (uint32_t i = 0; i < std::size(COMMANDS); ++i) Create(FIRST_COMMAND + i, ButtonProc(i));
        if (agent) SetAgent(agent);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f cell = {layout.size.x / ACTION_CLUSTER_GRID.x, layout.size.y / ACTION_CLUSTER_GRID.y};
        const auto place = [&](uint32_t code, Coord2f at, Coord2f span) {
            FrameSetPosSize(Child(code), {at.x * cell.x, at.y * cell.y}, {span.x * cell.x, span.y * cell.y});
        };
        for (uint32_t slot = 0; slot < std::size(SLOT_CELLS); ++slot) place(slot, SLOT_CELLS[slot], {1, 1});
        place(WEAPON_SETS, {0, 0}, {4, 1});
        place(ACT, {2, 1}, {2, 2});
        constexpr float third = 2.0f / 3;
        for (uint32_t i = 0; i < std::size(COMMANDS); ++i)
            place(FIRST_COMMAND + i, {static_cast<float>(i) * third, 3}, {third, 1});
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ACT, BUTTON_NOTIFY_LET_GO, [&] { FrameNotify(m_frame, ACTION_CLUSTER_NOTIFY_ACT); });
        for (uint32_t i = 0; i < std::size(COMMANDS); ++i)
            notify.On(FIRST_COMMAND + i, CTL_BTN_NOTIFY_CLICKED,
                      [&] { FrameNotify(m_frame, ACTION_CLUSTER_NOTIFY_COMMAND, COMMANDS[i]); });
    }

private:
    void SetAgent(AgentId agent) const {
        for (uint32_t slot = 0; slot < std::size(SLOT_CELLS); ++slot)
            FrameSendMsg(Child(slot), GM_MSG_SET_AGENT, agent);
    }
};

}  // namespace

constinit const TFrameProc<AgentId> GmMobileActionClusterProc =
    FrameProcOf<CCluster>("GmMobileActionCluster");
