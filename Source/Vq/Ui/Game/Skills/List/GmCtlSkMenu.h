// The small buttons above lists of skills. Each opens a menu, and shows the sign of the chosen value. On the
// interactive thread.
//
//     FrameSendMsg(Create(VIEW, GmCtlSkMenuProc(SKILL_MENU_VIEW_MODE)), GM_CTL_SKILL_MENU_MSG_SET_VALUE, mode);
//     notify.On(VIEW, GM_CTL_SKILL_MENU_NOTIFY_CHOSEN, [&](uint32_t mode) { SetViewMode(mode); });
#pragma once

#include "Engine/Frame/FrameClass.h"

// The menus with their values, which begin at 0.
enum ESkillMenu : uint8_t {
    SKILL_MENU_RARITY,       // all, plain, elite
    SKILL_MENU_KNOWN,        // whether known skills are shown too
    SKILL_MENU_SORT_METHOD,  // an ESkillListSort
    SKILL_MENU_VIEW_MODE,    // an ESkillListView
    SKILL_MENU_SEALED_DECK,  // whether the decks of all professions are shown
};
extern const TFrameProc<ESkillMenu> GmCtlSkMenuProc;

inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_MENU_MSG_SET_VALUE;
inline constexpr TFrameNotify<uint32_t> GM_CTL_SKILL_MENU_NOTIFY_CHOSEN;
