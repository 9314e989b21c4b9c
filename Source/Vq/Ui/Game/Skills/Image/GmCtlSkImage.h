// A skill's icon in its border, as all windows show it, with overlays for recharge, adrenaline, its key, its
// requirements and other states. It fills the size that it is given. On the interactive thread.
//
//     const FrameId icon = Create(ICON, GmCtlSkImageProc(), GM_CTL_SKILL_IMAGE_STYLE_TYPED);
//     FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
//     FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_PROGRESS, {secondsLeft, seconds});
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Panels/GmRow.h"

// An empty slot, until it is sent a skill. GmSkillMsg.h has two more of its messages.
extern const TFrameProc<> GmCtlSkImageProc;
constexpr uint32_t GM_CTL_SKILL_IMAGE_STYLE_TYPED = 0x1000;  // coloured by the skill's type
// Marks requirements only while the agent fails them.
constexpr uint32_t GM_CTL_SKILL_IMAGE_STYLE_WARN_ON_FAILED_REQUIREMENTS = 0x2000;

struct GmSkillCharge {
    uint32_t held = 0, needed = 0;
};
// In seconds; infinite for something that never ends.
struct GmSkillTime {
    float left = 0, total = 0;
};

inline constexpr TFrameMsg<> GM_CTL_SKILL_IMAGE_MSG_PLAY_CAPTURE;
// A copy of the icon's model, over the unit square. It isn't drawn until the icon has been loaded.
inline constexpr TFrameMsg<FrameNothing, HGrModel> GM_CTL_SKILL_IMAGE_MSG_GET_ICON_MODEL;
inline constexpr TFrameMsg<AgentId> GM_CTL_SKILL_IMAGE_MSG_SET_AGENT;
inline constexpr TFrameMsg<GmSkillCharge> GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE;
// The seconds until the adrenaline is lost. It blinks in the last ones.
inline constexpr TFrameMsg<float> GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE_TIMER;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_SLOT_DISABLED;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED;
// Shows a thin bar that runs out.
inline constexpr TFrameMsg<GmSkillTime> GM_CTL_SKILL_IMAGE_MSG_SET_PROGRESS;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_NOT_ALLOWED;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_OVERLAY_5;      // a tick on a chosen skill
inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_IMAGE_MSG_SET_ACTION_KEY;  // a command, or 0
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_PENDING;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_ACTIVE;
inline constexpr TFrameMsg<GmSkillTime> GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED;
// Shows a sheen whenever nothing keeps the skill from being used.
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SET_IDLE_OVERLAY;
inline constexpr TFrameMsg<FrameNothing, uint32_t> GM_CTL_SKILL_IMAGE_MSG_GET_SKILL;

// Begins the drag. Returns the frame with the skill's icon at the pointer.
FrameId GmCtlSkImageBeginDrag(CGmDrag& drag, const GmSkillDrag& skill, Coord2f size);

// A quad for FrameAddModels. `texOrigin` is its upper left corner in the texture.
HGrModel GmCtlSkImageBuildModel(const RectF& rect, const HGrMaterial& material, Coord2f texOrigin,
                                Coord2f texSize);
