// The player's commands by keys and gamepad buttons.
#include "Base/Rtl/Find.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Game/Panels/GmContext.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"

namespace {

struct Press {
    GmView& view;
    uint32_t index;  // the key's place among the command's keys
    uint32_t modifiers;

    bool IsReversed() const { return modifiers & KEY_MODIFIER_SHIFT; }
};

// Targets

constexpr uint32_t THINGS = AV_FILTER_GADGET | AV_FILTER_ITEM | AV_FILTER_NO_RESERVED_ITEM;

void Cycle(uint32_t filter, bool isForward) { isForward ? AvTargetNext(filter) : AvTargetPrevious(filter); }

void TargetSmartly(const Press& press) {
    const uint32_t foes = GmViewGetFoes(press.view);
    if (AvFilterTest(AvGetManualTarget(), foes))
        AvTargetNext(foes);
    else if (AvFilterTest(AvGetAutoTarget(), foes))
        AvSetTarget(AvGetAutoTarget());
    else
        AvTargetNearest(foes);
}

void TargetSelf(const Press&) {
    if (const AgentId own = CharCliAgentGetControlled(); AvValidate(own)) AvSetTarget(own);
}

void TargetCalled(const Press&) {
    if (const PartyPlayer* caller = PartyCliGetCaller(0))
        FrameBroadcastMsg(UI_MSG_GAME_SELECT, {UiMsgGameSelect::FLAG_NO_INTERACT, caller->calledTarget});
}

void WatchTarget(const Press&) {
    if (!AvGetManualTarget()) AvSetTarget(AvGetAutoTarget());
    GmCamSetSubject(AvGetManualTarget());
}

// The key inverts the preference while it is held.
template <bool GmViewState::*SHOWS, EPrefFlag PREF, bool IS_DOWN>
void ShowNames(const Press& press) {
    press.view.*SHOWS = PrefGetFlag(PREF) != IS_DOWN;
    GmViewApplyHighlight(press.view);
}
template <bool IS_DOWN>
constexpr auto ShowOthers = ShowNames<&GmViewState::showsNamesOfOthers, PREF_FLAG_NAMES_OF_OTHERS, IS_DOWN>;
template <bool IS_DOWN>
constexpr auto ShowTargets =
    ShowNames<&GmViewState::showsNamesOfTargets, PREF_FLAG_NAMES_OF_TARGETS, IS_DOWN>;

void ToggleHighlight(const Press& press) {
    GmView& view = press.view;
    view.isHighlightToggled = !view.isHighlightToggled;
    view.showsNamesOfOthers = !view.isHighlightToggled || PrefGetFlag(PREF_FLAG_NAMES_OF_OTHERS);
    view.showsNamesOfTargets = !view.isHighlightToggled || PrefGetFlag(PREF_FLAG_NAMES_OF_TARGETS);
    GmViewApplyHighlight(view);
}

// Actions

void StopActions(const Press& press) {
    if (press.view.isObserver) return;
    CharCliCancelAction();
    CharCliReportPosition();
    GmWalkFlush();
    press.view.children.Send(CONTROL_COMPASS, COMPASS_MSG_AI_COMMAND, COMPASS_AI_COMMAND_NONE);
}

// Ends one thing at a time: a covering window, the target, the bundle, dialogs, or the current action.
void Escape(const Press& press) {
    if (FrameSendMsg(press.view.frame, GM_VIEW_MSG_UNCOVER)) return;
    if (AvGetManualTarget())
        AvSetTarget(0);
    else if (CharCliControlledGetBundle())
        CharCliDropBundle();
    else if (!GmViewCloseDialogs(press.view, true))
        StopActions(press);
}

// Heroes. The keys of the first three aren't next to those of the others.

template <uint32_t FIRST_HERO>
void UseHeroSkill(const Press& press) {
    const uint32_t slot = press.index % CHAR_SKILL_HOTKEYS;
    const auto* commander = FindBy(GmContextGet().heroCommanders, &GmHeroCommander::rosterIndex,
                                   FIRST_HERO + press.index / CHAR_SKILL_HOTKEYS);
    const CharHero* hero = commander ? FindBy(CharCliGetHeroes(), &CharHero::hero, commander->hero) : nullptr;
    if (!hero || !CharCliSkillbarGetSlot(hero->agent, slot).skill.skill) return;
    if (press.view.suppressesActions)
        CharCliHeroToggleSkill(hero->agent, slot);
    else if (press.view.isGameMap && CharCliSkillbarIsSlotActive(hero->agent, slot))
        CharCliHeroReleaseSkill(hero->agent, slot);
    else if (press.view.isGameMap)
        CharCliHeroUseSkill(hero->agent, slot, AvGetTarget());
}

template <uint32_t FIRST_HERO>
void ToggleHeroCommander(const Press& press) {
    if (const GmHeroCommander* commander = GmHeroCommanderGetBySlot(FIRST_HERO + press.index))
        FrameBroadcastMsg(UI_MSG_HERO_COMMANDER_TOGGLE, commander->hero);
}

void TogglePetCommander(AgentId owner) {
    if (const CharPet* pet = FindBy(CharCliGetPets(), &CharPet::owner, owner))
        FrameBroadcastMsg(UI_MSG_COMMANDER_TOGGLE_FOR, pet->agent);
}

template <uint32_t FIRST_HERO>
void ToggleHeroPetCommander(const Press& press) {
    const GmHeroCommander* commander = GmHeroCommanderGetBySlot(FIRST_HERO + press.index);
    if (const CharHero* hero =
            commander ? FindBy(CharCliGetHeroes(), &CharHero::hero, commander->hero) : nullptr)
        TogglePetCommander(hero->agent);
}

template <uint32_t FIRST_FLAG>
void PlaceFlag(const Press& press) {
    press.view.children.Send(CONTROL_COMPASS, COMPASS_MSG_AI_COMMAND, FIRST_FLAG + press.index);
}

// Windows

void TogglePvpItems(const Press& press) {
    if (GmApiCanMakePvpItems()) press.view.ToggleDialog(DLG_PVP_ITEM_CREATE);
}
void ToggleParty(const Press& press) {
    if (press.view.isGameMap) return GmViewStartMenuItem(press.view, START_MENU_PARTY);
    press.view.ToggleDialog(DLG_PARTY_SEARCH);
}
void OpenBag(const Press& press) {
    if (!press.view.children.Get(DLG_INVENTORY) && !MissionCliIsChapter5Mission())
        GmSend(press.view.OpenDialog(DLG_INVENTORY), INV_MSG_SHOW_BAG, press.index);
}

void ActOnPartyTarget(const Press& press) {
    if (!press.view.children.IsHidden(CONTROL_PARTY_MAIN))
        press.view.children.Send(CONTROL_PARTY_MAIN, PARTY_MSG_ACT_ON_TARGET);
}

// The keys are in the order of the dialogs, from TEMPLATES_DIALOG_LOAD_EQUIP on.
void ToggleTemplates(const Press& press) {
    const ETemplatesDialog dialog{TEMPLATES_DIALOG_LOAD_EQUIP + press.index};
    const bool isEquipment = dialog == TEMPLATES_DIALOG_LOAD_EQUIP || dialog == TEMPLATES_DIALOG_SAVE_EQUIP;
    const EAccountTemplateType type = isEquipment ? ACCOUNT_TEMPLATE_TYPE_EQUIP : ACCOUNT_TEMPLATE_TYPE_SKILL;
    const AgentId own = CharCliAgentGetControlled();
    if (isEquipment && !CharCliIsPvpCharacter()) return;
    if (FrameBroadcastMsg(UI_MSG_TEMPLATES_IS_DIALOG_OPEN, dialog))
        FrameBroadcastMsg(UI_MSG_TEMPLATES_CLOSE_DIALOG, dialog);
    else if (dialog == TEMPLATES_DIALOG_MANAGE)
        FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_MANAGE);
    else if (own && dialog < TEMPLATES_DIALOG_MANAGE)
        FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_LOAD, {type, own});
    else if (own)
        FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {type, own});
}

// The chat

void WhisperTo(const GmView& view, std::u16string_view name) {
    view.children.Send(CONTROL_CHAT, CHAT_MSG_OPEN_LINE);
    view.children.Send(CONTROL_CHAT, CHAT_MSG_WHISPER, name);
}

void OpenChat(const Press& press) {
    if (!(press.modifiers & KEY_MODIFIER_CTRL)) {
        press.view.children.Send(CONTROL_CHAT, CHAT_MSG_OPEN_LINE);
        return press.view.children.Send(CONTROL_CHAT, CHAT_MSG_FOCUS);
    }
    const std::u16string_view name = ChatCopyName(CharCliPlayerGetCharName(AvCharGetPlayerId(AvGetTarget())));
    if (!name.empty()) WhisperTo(press.view, name);
}

void ToggleChat(const Press& press) {
    const CGmViewFrames& children = press.view.children;
    children.Send(CONTROL_CHAT,
                  children.Send(CONTROL_CHAT, CHAT_MSG_IS_CLOSED) ? CHAT_MSG_OPEN_WINDOW : CHAT_MSG_CLOSE);
}

struct Command {
    uint32_t key;
    void (*onPress)(const Press& press);
    uint32_t count = 1;  // the number of keys, beginning with that one
    void (*onRelease)(const Press& press) = nullptr;
};

// The commands that an observer doesn't have,
constexpr Command PLAYER_COMMANDS[] = {
    {CONST_KEY_FOLLOW, [](const Press& press) { GmViewSelectAgent(press.view, AvGetTarget(), true); }},
    {CONST_KEY_ACTION_CANCEL, StopActions},
    {CONST_KEY_DROP_BUNDLE, [](const Press&) { CharCliDropBundle(); }},
    {CONST_KEY_SKILL1, [](const Press& press) { GmSkUseByHotkey(CharCliAgentGetControlled(), press.index); },
     CHAR_SKILL_HOTKEYS},
    {CONST_KEY_HERO1_SKILL1, UseHeroSkill<0>, 3 * CHAR_SKILL_HOTKEYS},
    {CONST_KEY_HERO4_SKILL1, UseHeroSkill<3>, 4 * CHAR_SKILL_HOTKEYS},
    {CONST_KEY_WEAPON_SET1,
     [](const Press& press) {
         press.view.children.Send(CONTROL_WEAPON_BAR, WEAPON_BAR_MSG_SELECT, press.index);
     },
     ITEM_PLAYER_EQUIP_SETS},
    {CONST_KEY_WEAPON_SET_NEXT,
     [](const Press& press) {
         press.view.children.Send(CONTROL_WEAPON_BAR, WEAPON_BAR_MSG_STEP, !press.IsReversed());
     }},
    {UI_KEY_WEAPON_SET_NEXT,
     [](const Press& press) {
         press.view.children.Send(CONTROL_WEAPON_BAR, WEAPON_BAR_MSG_STEP, press.index == 0);
     },
     2},
    {CONST_KEY_TARGET_MEMBER_NEXT,
     [](const Press& press) { GmViewCycleParty((press.index == 0) != press.IsReversed()); }, 2},
    {UI_KEY_CAMERA_SUBJECT, WatchTarget},
    {CONST_KEY_BACKPACK, OpenBag, 4},
};

// and those that everybody has.
constexpr Command COMMANDS[] = {
    {CONST_KEY_INTERACT, [](const Press& press) { GmViewSelectAgent(press.view, AvGetTarget(), false); }},
    {UI_KEY_CANCEL, Escape},
    {CONST_KEY_ACTION_SUPPRESS, [](const Press& press) { press.view.suppressesActions = true; }, 1,
     [](const Press& press) { press.view.suppressesActions = false; }},

    {CONST_KEY_FREE_LOOK, [](const Press&) { GmCamSetFreeLook(true); }, 1,
     [](const Press&) { GmCamSetFreeLook(false); }},
    {CONST_KEY_LOOK_BEHIND, [](const Press&) { GmCamSetLookBehind(true); }, 1,
     [](const Press&) { GmCamSetLookBehind(false); }},
    {CONST_KEY_ZOOM_IN, [](const Press& press) { GmCamZoom(press.index == 0 ? 1 : -1); }, 2},
    {CONST_KEY_HIGHLIGHT_OTHERS, ShowOthers<true>, 1, ShowOthers<false>},
    {CONST_KEY_CALL_TARGET, ShowTargets<true>, 1, ShowTargets<false>},
    {UI_KEY_HIGHLIGHT_TOGGLE, ToggleHighlight},
    {UI_KEY_CURSOR_TOGGLE, [](const Press&) { FrameToggleGamepadCursor(); }},

    {CONST_KEY_TARGET_NEAREST, [](const Press& press) { AvTargetNearest(GmViewGetFoes(press.view)); }},
    {CONST_KEY_TARGET_NEXT,
     [](const Press& press) { Cycle(GmViewGetFoes(press.view), !press.IsReversed()); }},
    {CONST_KEY_TARGET_PREVIOUS,
     [](const Press& press) { Cycle(GmViewGetFoes(press.view), press.IsReversed()); }},
    {UI_KEY_TARGET_SMART, TargetSmartly},
    {UI_KEY_TARGET_RIGHT, [](const Press& press) { AvTargetNextOnScreen(GmViewGetFoes(press.view)); }},
    {UI_KEY_TARGET_LEFT, [](const Press& press) { AvTargetPreviousOnScreen(GmViewGetFoes(press.view)); }},
    {CONST_KEY_TARGET_ALLY, [](const Press& press) { AvTargetNearest(GmViewGetAllies(press.view)); }},
    {CONST_KEY_TARGET_ITEM_NEAREST, [](const Press&) { AvTargetNearest(THINGS); }},
    {CONST_KEY_TARGET_ITEM_NEXT,
     [](const Press& press) { Cycle(THINGS, (press.index == 0) != press.IsReversed()); }, 2},
    {CONST_KEY_TARGET_MEMBER1, [](const Press& press) { GmViewSelectPartySlot(press.index); }, 8},
    {CONST_KEY_TARGET_MEMBER9, [](const Press& press) { GmViewSelectPartySlot(8 + press.index); }, 4},
    {CONST_KEY_TARGET_CALLED, TargetCalled},
    {CONST_KEY_TARGET_SELF, TargetSelf},
    {CONST_KEY_TARGET_CLEAR, [](const Press&) { AvSetTarget(0); }},

    {CONST_KEY_COMMAND_HENCHMEN, PlaceFlag<0>, 4},
    {CONST_KEY_COMMAND_HERO4, PlaceFlag<4>, 4},
    {CONST_KEY_COMMAND_PARTY_CANCEL,
     [](const Press& press) { press.view.children.Send(CONTROL_COMPASS, COMPASS_MSG_AI_CLEAR); }},
    {CONST_KEY_PANEL_HERO1, ToggleHeroCommander<0>, 3},
    {CONST_KEY_PANEL_HERO4, ToggleHeroCommander<3>, 4},
    {CONST_KEY_PANEL_PET, [](const Press&) { TogglePetCommander(CharCliAgentGetControlled()); }},
    {CONST_KEY_PANEL_HERO_PET1, ToggleHeroPetCommander<0>, 3},
    {CONST_KEY_PANEL_HERO_PET4, ToggleHeroPetCommander<3>, 4},

    {CONST_KEY_CHAT_OPEN, OpenChat},
    {CONST_KEY_CHAT_TOGGLE, ToggleChat},
    {CONST_KEY_CHAT_REPLY,
     [](const Press& press) { WhisperTo(press.view, std::u16string(ChatEditGetWhisperPartner())); }},

    {CONST_KEY_CLOSE_PANELS, [](const Press& press) { GmViewCloseDialogs(press.view, false); }},
    {UI_KEY_START_MENU,
     [](const Press& press) { press.view.children.Send(CONTROL_START_MENU, START_MENU_MSG_TOGGLE); }},
    {UI_KEY_INVENTORY, [](const Press& press) { press.view.ToggleDialog(DLG_INVENTORY); }},
    {UI_KEY_PARTY_FOCUS, ActOnPartyTarget},
    {CONST_KEY_PANEL_WORLD_MAP,
     [](const Press& press) { GmViewStartMenuItem(press.view, START_MENU_WORLD_MAP); }},
    {CONST_KEY_PANEL_PARTY, ToggleParty},
    {CONST_KEY_PANEL_PVP_EQUIPMENT, TogglePvpItems},
    {CONST_KEY_TEMPLATE_LOAD_EQUIPMENT, ToggleTemplates, 5},
};

void ForEachCommand(const GmView& view, auto&& visit) {
    if (!view.isObserver) std::ranges::for_each(PLAYER_COMMANDS, visit);
    std::ranges::for_each(COMMANDS, visit);
}

void Dispatch(GmView& view, void (*Command::*handler)(const Press&), uint32_t key, uint32_t modifiers) {
    ForEachCommand(view, [&](const Command& command) {
        if (key - command.key < command.count && command.*handler)
            (command.*handler)({view, key - command.key, modifiers});
    });
}

bool IsToggledBy(const GmDialogRow& row, uint32_t key) {
    return row.dialog->key == key && !(row.dialog->options & DLG_OPTION_OWN_KEY);
}

// A key for items of the start menu works only if one of them is available.
bool PassesStartMenu(uint32_t key) {
    const TArray<const GmMenuItem*> items = GmStartMenuFindByKey(key);
    return items.IsEmpty() || std::ranges::any_of(items, [](const GmMenuItem* item) {
               return GmStartMenuIsItemAvailable(*item);
           });
}

// Of several items with one key, such as the party's window and the search for one, one is available.
void ToggleDialog(GmView& view, uint32_t key) {
    for (const GmDialogRow& row : view.panels.dialogs) {
        if (!IsToggledBy(row, key)) continue;
        for (const GmMenuItem* item : GmStartMenuFindByKey(key))
            if (GmStartMenuIsItemAvailable(*item)) return GmViewStartMenuItem(view, *item);
        if (!view.isObserver) return view.ToggleDialog(*row.dialog);
    }
}

}  // namespace

void GmViewRegisterHotKeys(GmView& view) {
    FrameUnregisterHotKeys(view.frame);
    ForEachCommand(view, [&](const Command& command) {
        for (uint32_t i = 0; i < command.count; ++i)
            FrameRegisterHotKey(view.frame, command.key + i, FRAME_KEY_ANY_MODIFIERS);
    });
    for (const GmDialogRow& row : view.panels.dialogs)
        if (row.dialog->key != CONST_KEY_NONE && IsToggledBy(row, row.dialog->key))
            FrameRegisterHotKey(view.frame, row.dialog->key, FRAME_KEY_ANY_MODIFIERS);
    if (!view.isObserver) GmWalkRegisterKeys(view.frame);
    if (MissionCliIsGameMaster()) GmViewRegisterGmKeys(view);
    if (GmCamGetMode(CAM_MODE_FLY)) GmCamFlyRegisterKeys(view.frame);
}

void GmViewCommandKey(GmView& view, const FrameMsgKey& key) {
    const bool isFlying = GmCamGetMode(CAM_MODE_FLY);
    if (MissionCliIsGameMaster() && GmViewGmKey(view, key)) return;
    if (isFlying && GmCamFlyKeyDown(key.key)) return;
    if (view.isInCinematic || !PassesStartMenu(key.key)) return;
    if (view.IsCoveredByMap() && key.key != CONST_KEY_PANEL_WORLD_MAP && key.key != UI_KEY_CANCEL) return;
    if (!view.isObserver && !isFlying && GmWalkKeyDown(key.key)) return view.EndTalk();
    Dispatch(view, &Command::onPress, key.key, key.modifiers);
    ToggleDialog(view, key.key);
}

void GmViewReleaseKey(GmView& view, uint32_t key) {
    if (GmViewGmKeyUp(view, key)) return;
    Dispatch(view, &Command::onRelease, key, 0);
    GmCamFlyKeyUp(key);
    if (!view.isObserver) GmWalkKeyUp(key);
}
