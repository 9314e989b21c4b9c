// The table of panels: all that the game view shows without knowing it, and what folders show of those above
// them. A panel joins by filling its row in Vq/Main/Panels.cpp, and tests fill rows with their own.
//
//     panels.chat = &GmChatProc;
//     panels.upkeep = {&GmEffectProc, GM_EFFECT_STYLE_UPKEEP};
//     panels.skillBar = [] { return GmChild(GmSkBarProc(), GetBarStyles()); };
//     panels.dialogs.Add({DLG_SKILL_TOME, &GmSkTomeProc});
//
//     GmCreate(m_frame, STATUS, GmPanelsGet().targetStatus());           in a panel that embeds another
//
// A row that tests leave out shows nothing; a dialog's must be there before it is opened. The view gives
// each child its code, name, layer, title and place. What it says to them and hears from them stands by area
// in GmInventoryMsg.h, GmPartyMsg.h and so on, as do records that rows take. Records that lend their texts
// are good until the frame has been made. On the interactive thread.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Find.h"
#include "Vq/Ui/Game/Panels/GmRow.h"

class CodedView;
struct GmAgentGlyph;
struct GmItemTip;
struct GmPartyLabel;
struct GmSpeech;
struct GmUnlock;
struct UiAgentName;
struct UiAgentNumber;
struct UiAgentText;
struct UiMsgHint;
struct UiSpokenLine;

struct GmPanels {
    // The HUD. The first four get GM_MSG_SET_AGENT with the controlled character, and the bar its own
    // message.
    TGmRow<> health, energy, effects, upkeep, skillBar;
    TGmRow<> skillMonitor, skillWarmup, damageMonitor, levelProgress;
    TGmRow<> chat, compass, weaponBar, bundle, taskTracker, missionProgress;
    TGmRow<> missionStatus;  // inside a placement container
    TGmRow<> observeAuto, observedParties, perf;
    TGmRow<bool> cinematicEffects;  // whether the map begins with a cinematic
    TGmRow<> swipeZone;             // by touch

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
    TArray<GmDialogRow> dialogs;  // those that were open come back in this order
    TGmRow<> book, devSound, devText;
    TGmRow<uint32_t> screenFlash;  // ARGB

    TArray<const GmMenuItem*> menu;  // the start menu's items that aren't a dialog's

    // Controls that others embed, from folders above them. The first two follow GM_MSG_SET_AGENT.
    TGmRow<> targetStatus, agentName;
    TGmRow<GmItemTip> itemTip;

    // What panels keep beside their frames. Each function makes an object, which is dropped when the account
    // changes, or when the view and its children have gone.
    TArray<std::function<std::shared_ptr<void>()>> whileLoggedIn;
    TArray<GmFeatureRow> whileInView;
    // In each frame, when the camera has moved and the view's projection is set.
    TArray<std::function<void(float seconds)>> onRender;
};

// That of the context (GmContext.h); without one, an empty table.
const GmPanels& GmPanelsGet();

// A dialog's panel inside another window.
template <class Record>
GmChild GmPanelsEmbed(const GmDialog<Record>& dialog, const std::type_identity_t<Record>& record = {}) {
    const GmDialogRow* row = FindBy(GmPanelsGet().dialogs, &GmDialogRow::dialog, &dialog);
    return row ? row->make(&record) : GmChild();
}
