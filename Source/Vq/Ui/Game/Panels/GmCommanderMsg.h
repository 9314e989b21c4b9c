// The windows in which the player commands his heroes, and the pets that they and he have.
//
//     FrameBroadcastMsg(UI_MSG_AGENT_COMMANDER_OPENED, hero);
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"

// Broadcast when a hero's place among the player's heroes has changed, which is the number of his commander.
inline constexpr TFrameMsg<AgentId> UI_MSG_HERO_COMMANDER_REINDEX;
inline constexpr TFrameMsg<FrameNothing, AgentId> PET_COMMANDER_MSG_GET_AGENT;

// Broadcasts about the commanders, with the hero's agent or, for the last two, the pet's.
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_COMMANDER_CLOSED;
inline constexpr TFrameMsg<AgentId, bool> UI_MSG_AGENT_COMMANDER_IS_OPEN;
inline constexpr TFrameMsg<AgentId> UI_MSG_AGENT_COMMANDER_OPENED;
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_COMMANDER_CLOSED;
inline constexpr TFrameMsg<AgentId> UI_MSG_PET_COMMANDER_OPENED;

// By the hero's number (GmContext.h), which he keeps while he stays. On the smallest screen all have room but
// the sixth hero's pet, and elsewhere two lines of effects below each hero's. The first two stand beside the
// player's own effects and tasks. They, the third, and that of the player's pet leave the party's window free
// and, but for the smallest screen, its middle.
constexpr uint32_t GM_COMMANDERS = 7;
constexpr uint32_t GM_DIALOG_COMMANDER = GM_DIALOG_FIXED | UI_CTL_DLG_NO_CLOSE_KEYS | UI_CTL_DLG_NO_MARGIN;

// Keys and preferences of the first three heroes aren't next to those of the others.
constexpr uint32_t GmOfHero(uint32_t number, uint32_t first, uint32_t fourth) {
    return number < 3 ? first + number : fourth + number - 3;
}
constexpr GmDialogInfo GmHeroCommanderInfo(uint32_t number, std::u16string_view name,
                                           const GmDialogPlace& place) {
    return {
        .name = name,
        .windowFlags = GM_DIALOG_COMMANDER,
        .place = place,
        .options = DLG_OPTION_REMEMBERED | DLG_OPTION_OWN_KEY,
        .key = GmOfHero(number, CONST_KEY_PANEL_HERO1, CONST_KEY_PANEL_HERO4),
        .pref = EPrefWindow{GmOfHero(number, PREF_WINDOW_AGENT_COMMANDER_0, PREF_WINDOW_AGENT_COMMANDER_3)}};
}
constexpr GmDialogInfo GmHeroPetCommanderInfo(uint32_t number, std::u16string_view name, int32_t x,
                                              int32_t y) {
    return {.name = name,
            .windowFlags = GM_DIALOG_COMMANDER,
            .place = {x, y, 173, 89, FRAME_FORM_LEFT | FRAME_FORM_TOP},
            .options = DLG_OPTION_OWN_KEY,
            .key = GmOfHero(number, CONST_KEY_PANEL_HERO_PET1, CONST_KEY_PANEL_HERO_PET4),
            .pref = EPrefWindow{
                GmOfHero(number, PREF_WINDOW_PET_COMMANDER_HERO_0, PREF_WINDOW_PET_COMMANDER_HERO_3)}};
}
inline constexpr GmDialog<> DLG_HERO_COMMANDERS[GM_COMMANDERS] = {
    GmDialog<>(
        GmHeroCommanderInfo(0, u"AgentCommander0", {252, 90, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_TOP})),
    GmDialog<>(
        GmHeroCommanderInfo(1, u"AgentCommander1", {252, 252, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_TOP})),
    GmDialog<>(GmHeroCommanderInfo(2, u"AgentCommander2",
                                   {0, 156, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_V_CENTER})),
    GmDialog<>(
        GmHeroCommanderInfo(3, u"AgentCommander3", {0, 90, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_TOP})),
    GmDialog<>(
        GmHeroCommanderInfo(4, u"AgentCommander4", {0, 252, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_TOP})),
    GmDialog<>(
        GmHeroCommanderInfo(5, u"AgentCommander5", {504, 90, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_TOP})),
    GmDialog<>(GmHeroCommanderInfo(6, u"AgentCommander6",
                                   {252, 156, 252, 108, FRAME_FORM_LEFT | FRAME_FORM_V_CENTER})),
};
inline constexpr GmDialog<AgentId> DLG_HERO_PET_COMMANDERS[GM_COMMANDERS] = {
    GmDialog<AgentId>(GmHeroPetCommanderInfo(0, u"PetCommanderHero0", 504, 291)),
    GmDialog<AgentId>(GmHeroPetCommanderInfo(1, u"PetCommanderHero1", 504, 200)),
    GmDialog<AgentId>(GmHeroPetCommanderInfo(2, u"PetCommanderHero2", 519, 0)),
    GmDialog<AgentId>(GmHeroPetCommanderInfo(3, u"PetCommanderHero3", 0, 0)),
    GmDialog<AgentId>(GmHeroPetCommanderInfo(4, u"PetCommanderHero4", 173, 0)),
    GmDialog<AgentId>(GmHeroPetCommanderInfo(5, u"PetCommanderHero5", 677, 200)),
    GmDialog<AgentId>(GmHeroPetCommanderInfo(6, u"PetCommanderHero6", 346, 0)),
};
inline constexpr GmDialog<AgentId> DLG_PET_COMMANDER({
    .name = u"PetCommanderPlayer",
    .windowFlags = GM_DIALOG_COMMANDER,
    .place = {383, 236, 173, 89, FRAME_FORM_RIGHT | FRAME_FORM_BOTTOM},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_PANEL_PET,
    .pref = PREF_WINDOW_PET_COMMANDER_PLAYER,
});
