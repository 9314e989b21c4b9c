// The game view's record, and what its files call of each other. For them alone.
#pragma once

#include <unordered_map>

#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/View/GmProximity.h"
#include "Vq/Ui/Game/View/GmViewFrames.h"
#include "Vq/Ui/Game/View/GmViewScene.h"

enum : uint32_t { GM_TIMER_ERROR_TEXT, GM_TIMER_WORLD_MAP };

// All that begins anew when the view builds its children.
struct GmViewState {
    // The pointer, from −1 to 1
    Coord2f mouse = {};
    bool isMouseOverWorld = false;
    bool hasMouseMoved = false;  // since the target changed; until then that stays highlighted
    bool isDraggingToGadget = false;
    bool isHoverFromPanel = false;
    uint32_t hoverFrames = 0;
    FileId cursor = 0;
    std::optional<uint32_t> swipeContact;

    // Names over heads
    bool showsNamesOfOthers = false, showsNamesOfTargets = false, isHighlightToggled = false;

    bool suppressesActions = false;
    float hastyAttacks = 0;  // each counts for a second
    AgentId npcDialogAgent = 0;

    bool isInCinematic = false;
    bool waitsForCinematic = false;  // with which the map begins: nothing is drawn before it
    bool isWorldMapOpaque = false;
    bool hasMatchPanel = false;
    bool labelWaitsForCinematic = false, labelWaitsForGuild = false;
    uint32_t spawnedPartyCount = 0;

    std::optional<uint32_t> lastTradeMs;
    UiSalvageTarget salvage;
    GmUpgrade upgrade = {};

    // A game master's
    bool logsSkills = false, examinesTargets = false, isConciseTextFlipped = false;
};

struct GmView : GmViewState {
    explicit GmView(FrameId itsFrame) : frame(itsFrame) {}

    // Says what the view does with a message, as FrameMsg::On takes it; the second subscribes too.
    template <class Data, class Reply, class Function>
    void Handle(TFrameMsg<Data, Reply> message, Function function) {
        ASSERT(!handlers.contains(message.id));
        handlers[message.id] = [=](FrameMsg& msg) { msg.On(message, function); };
    }
    template <class Data, class Reply, class Function>
    void On(TFrameMsg<Data, Reply> message, Function function) {
        Handle(message, std::move(function));
        FrameRegisterMsg(frame, message);
    }
    // The same for a child's notification.
    template <class Data, class Reply, class Function>
    void On(uint32_t code, TFrameNotify<Data, Reply> notification, Function function) {
        answers[code].Add([=](FrameNotifyMsg& notify) { notify.On(code, notification, function); });
    }

    const FrameId frame;
    const GmPanels& panels = GmPanelsGet();
    const bool isObserver = MissionCliIsObserver();
    const bool isGameMap = MissionCliGetMap() == MISSION_MAP_GAME;
    CGmViewFrames children{frame};
    CGmViewScene scene{frame};
    CGmProximity proximity;

    std::unordered_map<uint32_t, std::function<void(FrameMsg&)>> handlers;
    std::unordered_map<uint32_t, TArray<std::function<void(FrameNotifyMsg&)>>> answers;
};

inline bool GmViewIsMatch() { return MissionCliGetMissionFlags() & MISSION_FLAG_MATCH; }
constexpr uint32_t GM_FILTER_NO_DEAD_FOE = AV_FILTER_NO_DEAD_FRIEND << 2;

// Each file enters its messages and notifications, once.
void GmViewListenToAgents(GmView& view);
void GmViewListenToCamera(GmView& view);
void GmViewListenToDevelopers(GmView& view);
void GmViewListenToDialogs(GmView& view);
void GmViewListenToHud(GmView& view);
void GmViewListenToItems(GmView& view);
void GmViewListenToNotices(GmView& view);
void GmViewListenToParty(GmView& view);
void GmViewListenToPointer(GmView& view);
void GmViewListenToTargets(GmView& view);
void GmViewListenToWindows(GmView& view);

// The HUD
void GmViewBuildHud(GmView& view);
void GmViewApplyCustomize(GmView& view);
void GmViewCreateStartMenuIcons(GmView& view);
void GmViewUpdateProximity(GmView& view);
void GmViewLayoutTouch(GmView& view, Coord2f size);
void GmViewShowLocationWhenDue(GmView& view);

// Floating dialogs
constexpr uint32_t DialogGetCode(EGmDialog dialog) { return uint32_t{CONTROL_DIALOG_FIRST} + dialog; }
inline FrameId DialogGetFrame(const GmView& view, EGmDialog dialog) {
    return view.children.Get(DialogGetCode(dialog));
}
// False for an empty row, which is logged once.
bool GmViewHasDialog(GmView& view, EGmDialog dialog);
// One that is open comes to the front or, with a parameter, is made anew. No frame for an empty row.
FrameId GmViewOpenDialog(GmView& view, EGmDialog dialog, const std::any& parameter = {});
void GmViewCloseDialog(GmView& view, EGmDialog dialog);
// In the touch layout, the menu's page where the dialog has one.
void GmViewToggleDialog(GmView& view, EGmDialog dialog, const std::any& parameter = {});
// Whether there was one to close.
bool GmViewCloseDialogs(GmView& view, bool isEscape);
void GmViewCloseNpcDialogs(GmView& view);
void GmViewReopenDialogs(GmView& view);
void GmViewApplyWindowPref(FrameId frame, bool keepsWidth, bool keepsHeight, EPrefWindow pref);
void GmViewOpenMobileMenu(GmView& view, EMobilePage page);
bool GmViewIsAvailable(const GmView& view, EStartMenuItem item);
void GmViewStartMenuItem(GmView& view, EStartMenuItem item);

// Other windows
bool GmViewIsWorldMapOpen(const GmView& view);  // also while it fades in
void GmViewToggleWorldMap(GmView& view);
void GmViewOnWorldMapOpaque(GmView& view);
void GmViewShowPartyWindow(GmView& view, bool show);
void GmViewTogglePartyWindow(GmView& view);
void GmViewConfirmLeaveObserver(GmView& view);
void GmViewTogglePvpItems(GmView& view);
// Yes or no.
FrameId GmViewAsk(GmView& view, uint32_t code, CodedView question, uint32_t iconStyle);

// Agents
void GmViewApplyOptions(GmView& view);
void GmViewApplyHighlight(const GmView& view);
void GmViewSelectAgent(GmView& view, AgentId agent, bool forceMove, uint32_t selectFlags = 0);
void GmViewSelectPartySlot(uint32_t position);
void GmViewCycleParty(bool isForward);
void GmViewUpdateTradeButton(GmView& view);
void GmViewAddPartyTags(GmView& view);
void GmViewAddRecentPlayer(uint32_t player, bool hasTraded);

// Input
void GmViewRegisterHotKeys(GmView& view);
void GmViewCommandKey(GmView& view, const FrameMsgKey& key);
void GmViewReleaseKey(GmView& view, uint32_t key);
void GmViewRegisterGmKeys(GmView& view);
bool GmViewGmKey(GmView& view, const FrameMsgKey& key);
bool GmViewGmKeyUp(GmView& view, uint32_t key);
// Once in each frame, when the agents have been drawn.
void GmViewUpdateHover(GmView& view);
void GmViewRestSticks(const GmView& view);

// The chat's notices on entering a map.
void GmViewPostGreetings(const GmView& view);

// Looks of the whole picture. The first four are those that a server can ask for.
constexpr uint32_t GM_SCREEN_EFFECTS_OF_SERVER = 4, GM_SCREEN_EFFECTS = 9;
void GmViewStartScreenEffect(uint32_t kind, float strength);
