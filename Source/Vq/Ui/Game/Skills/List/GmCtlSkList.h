// A list of one user's skills, in groups that open and close, with menus for their order and look, and a card
// that describes the selected skill. The owner adds the skills, and says whether they may be dragged out (see
// GmSkListEntry.h). The list takes all the room that there is. On the interactive thread.
//
//     const FrameId list = Create(LIST, GmCtlSkListProc());
//     FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_SET_USER, agent);
//     for (const uint32_t skill : skills) FrameSendMsg(list, GM_CTL_SKILL_LIST_MSG_ADD, {skill});
#pragma once

#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListContext.h"
#include "Vq/Ui/Game/Skills/List/GmSkListEntry.h"

extern const TFrameProc<> GmCtlSkListProc;
constexpr uint32_t GM_CTL_SKILL_LIST_STYLE_NO_CARD = 0x1000;  // the selected skill isn't highlighted either

// An entry of zeros when the selected skill has gone.
inline constexpr TFrameNotify<GmSkListEntry> GM_CTL_SKILL_LIST_NOTIFY_SELECTED;

inline constexpr TFrameMsg<> GM_CTL_SKILL_LIST_MSG_CLEAR;
// Adds one copy of a skill. The first skill in an empty list is selected.
inline constexpr TFrameMsg<GmSkListEntry> GM_CTL_SKILL_LIST_MSG_ADD;
// Removes the last copy of a skill. MSG_REMOVE and MSG_SELECT do nothing for a skill that isn't listed.
inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_LIST_MSG_REMOVE;
inline constexpr TFrameMsg<FrameNothing, bool> GM_CTL_SKILL_LIST_MSG_IS_EMPTY;
inline constexpr TFrameMsg<FrameNothing, GmSkListEntry> GM_CTL_SKILL_LIST_MSG_GET_SELECTION;
inline constexpr TFrameMsg<uint32_t, uint32_t> GM_CTL_SKILL_LIST_MSG_GET_COPY_COUNT;
inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_LIST_MSG_SELECT;
inline constexpr TFrameMsg<AgentId> GM_CTL_SKILL_LIST_MSG_SET_USER;
inline constexpr TFrameMsg<ESkillListPrefType> GM_CTL_SKILL_LIST_MSG_SET_PREF_TYPE;
inline constexpr TFrameMsg<CodedView> GM_CTL_SKILL_LIST_MSG_SET_CAPTION;

// The deck that is dealt in maps with sealed decks. Broadcast when the player has chosen in the list's menu.
struct UiSealedDeckSettings {
    uint32_t seed = 0;  // 0 for no deck
    uint32_t count = 0;
    bool showsAllProfessions = false;
};
inline constexpr TFrameMsg<UiSealedDeckSettings> UI_MSG_SEALED_DECK_SETTINGS;
UiSealedDeckSettings GmSkGetSealedDeckSettings();
