// Messages to skill bars, pictures of skills and the deck builder.
//
//     GmSend(m_image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

constexpr uint32_t DECK_BUILDER_PART_ROSTER = 0x1;
constexpr uint32_t DECK_BUILDER_PART_SKILLS = 0x2;
constexpr uint32_t DECK_BUILDER_PART_ATTRIBUTES = 0x8;
constexpr uint32_t DECK_BUILDER_PART_PROFESSIONS = 0x10;  // with the menu of templates

struct GmDeckBuilderParams {
    AgentId agent = 0;
    uint32_t parts = 0;  // the flags above; 0 for all parts
};
inline constexpr TFrameMsg<AgentId> GM_SKILL_BAR_MSG_SET_AGENT;
inline constexpr TFrameMsg<bool> GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER;
inline constexpr TFrameMsg<uint32_t> GM_CTL_SKILL_IMAGE_MSG_SET_SKILL;

inline constexpr GmDialog<> DLG_ATTRIBUTES({
    .name = u"Attributes",
    .title = TEXT_DLG_ATTRIBUTES,
    .place = {4, 50, 384, 424, FRAME_FORM_LEFT | FRAME_FORM_TOP, {300, 230}},
    .options = DLG_OPTION_REMEMBERED | DLG_OPTION_PAGE,
    .key = CONST_KEY_PANEL_ATTRIBUTES,
    .menu = {.place = 45,
             .name = TEXT_START_ATTRIBUTES,
             .icon = 0,
             .pref = PREF_WINDOW_ICON_ATTRIBUTES,
             .rules = GM_MENU_NEEDS_CHARACTER | GM_MENU_NEEDS_OWN_GEAR},
    .pref = PREF_WINDOW_ATTRIBUTES,
});
// Its parts stand in the character's window in the touch layout.
inline constexpr GmDialog<GmDeckBuilderParams> DLG_DECK_BUILDER({
    .name = u"DeckBuilder",
    .place = {396, 56, 500, 316, FRAME_FORM_LEFT | FRAME_FORM_TOP | FRAME_FORM_BOTTOM},
    .options = DLG_OPTION_REMEMBERED,
    .key = CONST_KEY_PANEL_SKILLS,
    .menu = {.place = 42,
             .name = TEXT_START_SKILLS,
             .icon = 3,
             .pref = PREF_WINDOW_ICON_DECK_BUILDER,
             .rules = GM_MENU_NEEDS_CHARACTER},
    .pref = PREF_WINDOW_DECK_BUILDER,
});
