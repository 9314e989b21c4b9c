// The game view's record, and the functions that its files share. For them alone.
#pragma once

#include <optional>
#include <unordered_map>

#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Game/View/GmProximity.h"
#include "Vq/Ui/Game/View/GmViewScene.h"

// The state that is reset when the view builds its children.
struct GmViewState {
    // The pointer, from −1 to 1
    Coord2f mouse = {};
    bool isMouseOverWorld = false;
    bool hasMouseMoved = false;  // since the target changed; until then the target stays highlighted
    bool isDraggingToGadget = false;
    bool isHoverFromPanel = false;
    uint32_t hoverFrames = 0;
    FileId cursor = 0;
    std::optional<uint32_t> swipeContact;

    // Names over heads
    bool showsNamesOfOthers = false, showsNamesOfTargets = false, isHighlightToggled = false;

    bool suppressesActions = false;
    float hastyAttacks = 0;  // each attack is forgotten after a second
    AgentId clickedAgent = 0;
    AgentId npcDialogAgent = 0;

    bool isInCinematic = false;
    bool waitsForCinematic = false;  // the map begins with one, and nothing is drawn before it

    // For game masters
    bool logsSkills = false, examinesTargets = false, isConciseTextFlipped = false;
};

// The functions that listen to messages and notifications, and the features' objects.
struct GmListeners {
    std::unordered_map<FrameMsgId, TArray<std::function<void(FrameMsg&)>>> toMessages;
    std::unordered_map<uint32_t, TArray<std::function<void(const FrameNotifyMsg&)>>> toChildren;
    TArray<std::shared_ptr<void>> features;
    bool areComplete = false;
};

struct GmView final : IGmView, GmViewState {
    explicit GmView(FrameId itsFrame) : IGmView(itsFrame) {}

    using IGmView::On;
    void On(GmChildCode child, std::function<void(const FrameNotifyMsg&)> function) override;
    void Listen(FrameMsgId message, std::function<void(FrameMsg&)> function) override;

    FrameId Open(const GmDialogBase& dialog, const void* record) override;
    void Toggle(const GmDialogBase& dialog, const void* record) override;
    void CloseDialog(const GmDialogBase& dialog) override;
    void EndTalk() override;
    void BeginTalk(AgentId agent) override;
    bool IsInCinematic() const override { return isInCinematic; }

    bool IsCoveredByMap() const { return children.IsHudHiddenBy(SHOW_WORLD_MAP); }

    const GmPanels& panels = GmPanelsGet();
    CGmViewScene scene{frame};
    CGmProximity proximity;
    std::shared_ptr<GmListeners> listeners;
};

inline bool GmViewIsMatch() { return MissionCliGetMissionFlags() & MISSION_FLAG_MATCH; }
constexpr uint32_t GM_FILTER_NO_DEAD_FOE = AV_FILTER_NO_DEAD_FRIEND << 2;

// Each function registers the messages and notifications of one file, whenever the view builds its children.
void GmViewListenToAgents(GmView& view);
void GmViewListenToCamera(GmView& view);
void GmViewListenToDevelopers(GmView& view);
void GmViewListenToDialogs(GmView& view);
void GmViewListenToHud(GmView& view);
void GmViewListenToNotices(GmView& view);
void GmViewListenToPointer(GmView& view);
void GmViewListenToTargets(GmView& view);
void GmViewListenToWindows(GmView& view);

// The HUD
void GmViewBuildHud(GmView& view);
void GmViewApplyCustomize(GmView& view);
// To be called when the HUD has been laid out: parts that the player has moved in a larger window.
void GmViewKeepHudInSight(GmView& view, Coord2f size);
void GmViewCreateStartMenuIcons(GmView& view);
void GmViewUpdateProximity(GmView& view);
void GmViewLayoutTouch(GmView& view, Coord2f size);

// Floating dialogs

// Returns whether a dialog was closed.
bool GmViewCloseDialogs(GmView& view, bool isEscape);
void GmViewReopenDialogs(GmView& view);
void GmViewStartMenuItem(GmView& view, const GmMenuItem& item);

// Agents

// Filters for targets. In an outpost the other players take the foes' place.
uint32_t GmViewGetFoes(const GmView& view);
uint32_t GmViewGetAllies(const GmView& view);
void GmViewApplyOptions(GmView& view);
void GmViewApplyHighlight(const GmView& view);
void GmViewSelectAgent(GmView& view, AgentId agent, bool forceMove, uint32_t selectFlags = 0);
void GmViewSelectPartySlot(uint32_t position);
void GmViewCycleParty(bool isForward);
void GmViewAddPartyTags(GmView& view);

// Input
void GmViewRegisterHotKeys(GmView& view);
void GmViewCommandKey(GmView& view, const FrameMsgKey& key);
void GmViewReleaseKey(GmView& view, uint32_t key);
void GmViewRegisterGmKeys(GmView& view);
bool GmViewGmKey(GmView& view, const FrameMsgKey& key);
bool GmViewGmKeyUp(GmView& view, uint32_t key);
// To be called in each frame after the agents have been drawn.
void GmViewUpdateHover(GmView& view);
void GmViewRestSticks(const GmView& view);

// Posts the chat's notices when the view has been built.
void GmViewPostGreetings(const GmView& view);

// Effects on the whole picture. The server can ask for the first four.
constexpr uint32_t GM_SCREEN_EFFECTS_OF_SERVER = 4, GM_SCREEN_EFFECTS = 9;
void GmViewStartScreenEffect(uint32_t kind, float strength);
