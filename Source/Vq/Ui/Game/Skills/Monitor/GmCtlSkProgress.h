// A skill in use: its icon, and a bar with its name that fills until the skill takes effect. Only the icon
// takes the mouse. On the interactive thread.
//
//     const FrameId progress = Create(code, GmCtlSkProgressProc({skill, seconds}));
//     FrameSendMsg(progress, SKILL_PROGRESS_MSG_INTERRUPTED);
#pragma once

#include "Engine/Frame/FrameClass.h"

struct GmSkillUse {
    uint32_t skill;
    float seconds = 0;  // 0 for a skill that takes effect at once
};
extern const TFrameProc<GmSkillUse> GmCtlSkProgressProc;
constexpr uint32_t SKILL_PROGRESS_STYLE_NO_ICON = 0x1000;

inline constexpr TFrameMsg<> SKILL_PROGRESS_MSG_TOOK_EFFECT;
inline constexpr TFrameMsg<> SKILL_PROGRESS_MSG_INTERRUPTED;
inline constexpr TFrameNotify<> SKILL_PROGRESS_NOTIFY_FULL;
inline constexpr TFrameNotify<uint32_t> SKILL_PROGRESS_NOTIFY_CLICKED;  // the skill
