// The table of panels: all that the game view shows or calls without knowing it. A panel joins by filling its
// row in Vq/Main/Panels.cpp, and tests fill the table with their own.
//
//     panels.chat = &GmChatProc;
//     panels.upkeep = {&GmEffectProc, GM_EFFECT_STYLE_UPKEEP};
//     panels.skillBar = [] { return GmChild(GmSkBarProc(), GetBarStyles()); };
//     panels.dialogs[DLG_SKILL_TOME] = &GmSkTomeProc;
//
//     GmCreate(m_frame, ICON, GmPanelsGet().skillImage(skill));          in a panel that embeds another
//
// An empty row is a child that doesn't exist: asking the view for it changes nothing. The view gives each
// child its code, name, layer, title and place. What it says to them and hears from them stands by area in
// GmInventoryMsg.h, GmPartyMsg.h and so on, as do records that rows take.
// Records that lend their texts are good until the frame has been made. On the interactive thread.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"
#include "Vq/Ui/Game/Panels/GmRow.h"

class CodedView;
struct GmAgentGlyph;
struct GmItemTip;
struct GmPartyLabel;
struct GmPersonNotice;
struct GmPromotion;
struct GmSpeech;
struct GmSplit;
struct GmUnlock;
struct UiAgentName;
struct UiAgentNumber;
struct UiAgentText;
struct UiMsgHint;
struct UiScoreSummary;
struct UiSpokenLine;

struct GmPanels {
    // The HUD. The first four get GM_MSG_SET_AGENT with the controlled character, and the bar its own
    // message.
    TGmRow<> health, energy, effects, upkeep, skillBar;
    TGmRow<> skillMonitor, skillWarmup, damageMonitor, levelProgress, target;
    TGmRow<> chat, startMenu, compass, weaponBar, bundle, taskTracker, missionProgress, proximity;
    TGmRow<> missionStatus;  // inside a placement container
    TGmRow<> observeAuto, observedParties, perf;
    TGmRow<bool> cinematicEffects;  // whether the map begins with a cinematic

    // Touch
    TGmRow<> swipeZone;
    TGmRow<AgentId> actionCluster;
    TGmRow<EMobilePage> mobileMenu;

    // Pop-ups that wait their turn in a queue
    TGmRow<> blurbs;
    TGmRow<UiMsgHint> hint;
    TGmRow<CodedView> notifyText;
    TGmRow<GmUnlock> unlockBlurb;
    TGmRow<UiSpokenLine> spokenLine;

    // Over agents. A name plate also gets UI_MSG_AGENT_NAME_REFRESH, UI_MSG_CHAR_STATUS_CHANGED and
    // UI_MSG_CHAR_BADGES.
    TGmRow<UiAgentName> namePlate;
    TGmRow<GmPartyLabel> partyLabel;
    TGmRow<GmSpeech> speechBubble;
    TGmRow<GmAgentGlyph> agentGlyph;
    TGmRow<UiAgentText> floatingText, modelText;
    TGmRow<UiAgentNumber> floatingNumber;

    // Windows
    std::array<GmDialogRow, DLGS> dialogs;
    TGmRow<> party, partyRedirect, book, devSound, devText;
    TGmRow<> reward, animMonitor;  // each is then sent the broadcast that it was made for
    TGmRow<bool> credits;          // whether in a window
    TGmRow<uint32_t> worldMap;     // of that world
    TGmRow<uint32_t> screenFlash;  // ARGB
    TGmRow<GmPromotion> promotion;
    TGmRow<UiScoreSummary> scoreSummary;
    TGmRow<GmSplit> split;

    // Controls that other panels embed. The first three follow GM_MSG_SET_AGENT.
    TGmRow<> targetStatus;
    TGmRow<> agentName;
    TGmRow<uint32_t> touchSkillSlot;  // by its hot key
    TGmRow<> skillImage;              // gets GM_CTL_SKILL_IMAGE_MSG_SET_SKILL
    TGmRow<uint32_t> skillTip;
    TGmRow<ItemId> itemImage;
    TGmRow<GmItemTip> itemTip;
    TGmRow<AgentId> portrait;  // it fades with its parent
    TGmRow<> touchWeaponSets, activeWeaponSlot;
    TGmRow<> heroRoster, attribList, scoreBox;
    TGmRow<> templatesMenu;  // for skills; it follows GM_MSG_SET_AGENT

    // What panels keep beside their frames. Each function makes an object, which is dropped when the account
    // changes, or when the view and its children have gone.
    TArray<std::function<std::shared_ptr<void>()>> whileLoggedIn;
    TArray<GmFeatureRow> whileInView;
    // In each frame, when the camera has moved and the view's projection is set.
    TArray<std::function<void(float seconds)>> onRender;

    // Calls that the view only passes on. A frame is the view.

    TGmHook<void, AgentId, uint32_t> useSkill;  // by its hot key
    TGmHook<float> getEffectIconSize;
    TGmHook<void, const GmPersonNotice&> queuePersonNotice;

    // Without a start menu all its items are available, and none is pinned.
    struct StartMenu {
        TGmHook<bool, EStartMenuItem> isAvailable;
        TGmHook<bool, EStartMenuItem> hasIcon;  // visible in this mode, and pinned
        TGmHook<TArray<EStartMenuItem>, uint32_t> findByKey;
        // With the icon's child code.
        TGmHook<void, EStartMenuItem, FrameId, uint32_t> createIcon, unpinIcon;
        TGmHook<void, EStartMenuItem, FrameId, uint32_t, Coord2f> placeIcon;
    } startMenuItems;
};

// That of the context (GmContext.h); without one, an empty table.
const GmPanels& GmPanelsGet();

// Whether the window behind it exists in this client.
bool GmPanelsHas(EStartMenuItem item);
bool GmPanelsHas(EMobilePage page);
