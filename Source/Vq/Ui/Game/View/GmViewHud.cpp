// The parts of the HUD: when each exists, and where the player has placed it.
#include "Base/Rtl/Find.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Param/Param.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Game/Actions/GmActionCluster.h"
#include "Vq/Ui/Game/Actions/GmAgentSelection.h"
#include "Vq/Ui/Game/Actions/GmProximityList.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmHudMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/Panels/GmTouchMsg.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenu.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuIcon.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/View/GmViewTouch.h"
#include "Vq/Ui/Game/Walk/GmCtlVirtualJoystick.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Pref/UiPref.h"
#include "Vq/Ui/Widgets/UiCtlDistrict.h"
#include "Vq/Ui/Widgets/UiInputGuide.h"
#include "Vq/Ui/Widgets/UiPlacementContainer.h"
#include "Vq/Ui/Widgets/UiStatus.h"

namespace {

// Conditions for a part to exist.
enum EWhen : uint32_t {
    PLAYING = 0x1,
    OBSERVING = 0x2,
    ALWAYS = PLAYING | OBSERVING,
    TOUCH_ONLY = 0x4,
    NO_TOUCH = 0x8,
    TOUCH_PLACES = 0x10,  // has no name in the touch layout, so that no form places it
};

struct HudPart {
    uint32_t code;
    uint32_t when;
    std::u16string_view name;
    GmChild (*make)(const GmPanels&);
    TextId title = TEXT_ID_NONE;
    int32_t layer = 0;
    uint32_t styles = 0;
};

template <auto ROW>
GmChild Panel(const GmPanels& panels) {
    return (panels.*ROW)();
}

template <uint32_t ORDER, bool IS_PRIVATE = false>
GmChild Queue(const GmPanels&) {
    return UiFrameQueueProc({ORDER, IS_PRIVATE});
}

template <const auto& PROC>
GmChild Own(const GmPanels&) {
    return PROC();
}

GmChild MakeTarget(const GmPanels&) {
    return {GmAgentSelectionProc(), GmViewIsTouchLayout() ? AGENT_SELECTION_STYLE_COMPACT : 0};
}
GmChild MakeCluster(const GmPanels&) { return GmMobileActionClusterProc(CharCliAgentGetControlled()); }
GmChild MakePerf(const GmPanels& panels) { return ParamGetFlag(PARAM_FLAG_PERF) ? panels.perf() : GmChild(); }

GmChild MakeTradeButton(const GmPanels&) {
    return {UiCtlBtnHolderProc(TextEncodeId(TEXT_TRADE)), UI_CTL_BTN_STYLE_FACE};
}

GmChild MakeWeaponBar(const GmPanels& panels) {
    return MissionCliIsInGameMap() && MissionCliIsChapter5Mission() ? GmChild() : panels.weaponBar();
}

GmChild MakeInputGuide(const GmPanels&) {
    return UiInputGuideProc(MissionCliIsInOutpost() ? INPUT_GUIDE_OUTPOST : INPUT_GUIDE_COUNTRY);
}

GmChild MakeDistrict(const GmPanels&) {
    if (!MissionCliIsInOutpost() || MissionCliGetDistrict() <= 0) return {};
    return {UiCtlDistrictProc(), UI_CTL_DISTRICT_STYLE_TRAVEL};
}

// The parts in the order of their creation.
constexpr HudPart HUD[] = {
    {CONTROL_OBSERVE_AUTO, OBSERVING, u"ObserveAuto", Panel<&GmPanels::observeAuto>, TEXT_HUD_OBSERVE_AUTO},
    {CONTROL_OBSERVED_PARTIES, OBSERVING, u"ObservedPartiesHud", Panel<&GmPanels::observedParties>,
     TEXT_HUD_OBSERVED_PARTIES, -4},
    {CONTROL_NPC_DIALOGUE_1, PLAYING, u"NpcDialogue1", Queue<3>, TEXT_HUD_SPEAKER_1},
    {CONTROL_NPC_DIALOGUE_2, PLAYING, u"NpcDialogue2", Queue<3>, TEXT_HUD_SPEAKER_2},
    {CONTROL_BUNDLE, PLAYING, u"Bundle", Panel<&GmPanels::bundle>, TEXT_HUD_BUNDLE, 2},
    {CONTROL_JOYSTICK, PLAYING | TOUCH_ONLY, u"JoystickRegion", Own<GmCtlVirtualJoystickProc>, TEXT_ID_NONE,
     -1},
    {CONTROL_CAMERA_SWIPE_ZONE, PLAYING | TOUCH_ONLY, u"CameraSwipeZone", Panel<&GmPanels::swipeZone>,
     TEXT_ID_NONE, -1},
    {CONTROL_ACTION_CLUSTER, PLAYING | TOUCH_ONLY, u"MobileActionCluster", MakeCluster},
    {CONTROL_TOUCH_BUTTON, PLAYING | TOUCH_ONLY, {}, Own<UiCtlBtnProc>, TEXT_ID_NONE, 8},
    {CONTROL_TOUCH_PAD, PLAYING | TOUCH_ONLY, {}, Own<GmViewPadProc>, TEXT_ID_NONE, 8},
    {CONTROL_COMPASS, PLAYING | TOUCH_PLACES, u"Compass", Panel<&GmPanels::compass>, TEXT_HUD_COMPASS, -1},
    {CONTROL_EFFECTS, PLAYING | TOUCH_PLACES, u"Effects", Panel<&GmPanels::effects>, TEXT_HUD_EFFECTS, -3},
    {CONTROL_HINT, PLAYING, u"Hint", Queue<2, true>, TEXT_HUD_HINTS},
    {CONTROL_LEVEL_PROGRESS, PLAYING | TOUCH_PLACES, u"LevelProgress", Panel<&GmPanels::levelProgress>,
     TEXT_HUD_EXPERIENCE},
    {CONTROL_MISSION_PROGRESS, PLAYING | TOUCH_PLACES, u"MissionProgress", Panel<&GmPanels::missionProgress>,
     TEXT_HUD_MISSION_PROGRESS},
    {CONTROL_SKILL_BAR, PLAYING | NO_TOUCH, u"SkillBar", Panel<&GmPanels::skillBar>, TEXT_HUD_SKILL_BAR},
    {CONTROL_SKILL_WARMUP, PLAYING, u"SkillWarmup", Panel<&GmPanels::skillWarmup>, TEXT_HUD_SKILL_WARMUP, 1},
    {CONTROL_SKILL_UPKEEP, PLAYING | TOUCH_PLACES, u"SkillUpkeep", Panel<&GmPanels::upkeep>, TEXT_HUD_UPKEEP},
    {CONTROL_ENERGY, PLAYING | TOUCH_PLACES, u"StatEnergy", Panel<&GmPanels::energy>, TEXT_HUD_ENERGY, 1},
    {CONTROL_HEALTH, PLAYING | TOUCH_PLACES, u"StatHealth", Panel<&GmPanels::health>, TEXT_HUD_HEALTH, 1},
    {CONTROL_TRADE_BUTTON, PLAYING, u"BtnTrade", MakeTradeButton, TEXT_HUD_TRADE_BUTTON},
    {CONTROL_WEAPON_BAR, PLAYING | NO_TOUCH, u"WeaponBar", MakeWeaponBar, TEXT_HUD_WEAPON_BAR},
    {CONTROL_TASK_TRACKER, PLAYING, u"TaskTracker", Panel<&GmPanels::taskTracker>, TEXT_HUD_TASKS, -1},
    {CONTROL_INPUT_GUIDE, PLAYING | TOUCH_PLACES, u"InputGuide", MakeInputGuide, TEXT_HUD_INPUT_GUIDE},
    {CONTROL_BLURB, ALWAYS, u"Blurb", Queue<0>, TEXT_HUD_BLURBS},
    {CONTROL_CHAT, ALWAYS | TOUCH_PLACES, u"Chat", Panel<&GmPanels::chat>, TEXT_HUD_CHAT},
    {CONTROL_DAMAGE_MONITOR, ALWAYS | TOUCH_PLACES, u"DamageMonitor", Panel<&GmPanels::damageMonitor>,
     TEXT_HUD_DAMAGE_MONITOR, 1},
    {CONTROL_DISTRICT, ALWAYS, u"District", MakeDistrict, TEXT_HUD_DISTRICT},
    {CONTROL_DOWNLOAD_STATUS, ALWAYS, u"DnStat", Own<DnStatProc>, TEXT_HUD_CONNECTION},
    {CONTROL_CLOCK, ALWAYS, u"StClock", Own<StClockProc>, TEXT_HUD_CLOCK, 10, UI_STYLE_NEVER_CENTERED},
    {CONTROL_MISSION_STATUS, ALWAYS, u"MissionStatus", Own<UiPlacementContainerProc>, TEXT_HUD_MISSION_STATUS,
     4},
    {CONTROL_NOTIFY_TEXT, ALWAYS, u"NotifyText", Queue<0>, TEXT_HUD_NOTICES},
    {CONTROL_PERF, ALWAYS, u"Perf", MakePerf, TEXT_ID_NONE, 9},
    {CONTROL_SKILL_MONITOR, ALWAYS | TOUCH_PLACES, u"SkillMonitor", Panel<&GmPanels::skillMonitor>,
     TEXT_HUD_SKILL_MONITOR, 1},
    {CONTROL_START_MENU, ALWAYS | TOUCH_PLACES, u"StartMenuBar", Own<GmStartMenuProc>, TEXT_HUD_START_MENU, 8,
     FRAME_STYLE_POPUP},
    {CONTROL_TARGET, ALWAYS | TOUCH_PLACES, u"Target", MakeTarget, TEXT_HUD_TARGET},
};
// The list of near things exists only while a gamepad is used.
constexpr HudPart PROXIMITY = {CONTROL_PROXIMITY, PLAYING | TOUCH_PLACES, u"ProximityInteractions",
                               Own<GmProximityListProc>, TEXT_HUD_NEARBY};

constexpr uint32_t FIXED = UiHudElement::ALWAYS_SHOWN;
constexpr UiHudElement ELEMENTS_PLAYING[] = {
    {CONTROL_BUNDLE, FIXED, PREF_WINDOW_BUNDLE},
    {CONTROL_CHAT, 0, PREF_WINDOW_CHAT},
    {CONTROL_COMPASS, 0, PREF_WINDOW_COMPASS},
    {CONTROL_DAMAGE_MONITOR, 0, PREF_WINDOW_DAMAGE_MONITOR},
    {CONTROL_CLOCK, 0, PREF_WINDOW_CLOCK},
    {CONTROL_DISTRICT, 0, PREF_WINDOW_DISTRICT},
    {CONTROL_DOWNLOAD_STATUS, 0, PREF_WINDOW_DOWNLOAD_STATUS},
    {CONTROL_EFFECTS, 0, PREF_WINDOW_EFFECTS},
    {CONTROL_LEVEL_PROGRESS, 0, PREF_WINDOW_LEVEL_PROGRESS},
    {CONTROL_MISSION_PROGRESS, 0, PREF_WINDOW_MISSION_PROGRESS},
    {CONTROL_MISSION_STATUS, FIXED, PREF_WINDOW_MISSION_STATUS},
    {CONTROL_PROXIMITY, FIXED, PREF_WINDOW_PROXIMITY_INTERACTIONS},
    {CONTROL_NPC_DIALOGUE_1, 0, PREF_WINDOW_NPC_DIALOGUE_1},
    {CONTROL_NPC_DIALOGUE_2, 0, PREF_WINDOW_NPC_DIALOGUE_2},
    {CONTROL_BLURB, 0, PREF_WINDOW_BLURB},
    {CONTROL_HINT, 0, PREF_WINDOW_HINT},
    {CONTROL_NOTIFY_TEXT, 0, PREF_WINDOW_NOTIFY_TEXT},
    {CONTROL_SKILL_BAR, 0, PREF_WINDOW_SKILL_BAR},
    {CONTROL_SKILL_MONITOR, 0, PREF_WINDOW_SKILL_MONITOR},
    {CONTROL_SKILL_UPKEEP, 0, PREF_WINDOW_SKILL_UPKEEP},
    {CONTROL_SKILL_WARMUP, 0, PREF_WINDOW_SKILL_WARMUP},
    {CONTROL_START_MENU, FIXED, PREF_WINDOW_START_MENU},
    {CONTROL_ENERGY, 0, PREF_WINDOW_STAT_ENERGY},
    {CONTROL_HEALTH, 0, PREF_WINDOW_STAT_HEALTH},
    {CONTROL_TARGET, 0, PREF_WINDOW_TARGET},
    {CONTROL_TRADE_BUTTON, 0, PREF_WINDOW_TRADE_BUTTON},
    {CONTROL_WEAPON_BAR, 0, PREF_WINDOW_WEAPON_BAR},
    {CONTROL_TASK_TRACKER, 0, PREF_WINDOW_TASK_TRACKER},
    {CONTROL_INPUT_GUIDE, UiHudElement::GAMEPAD_ONLY, PREF_WINDOW_INPUT_GUIDE},
};
constexpr UiHudElement ELEMENTS_OBSERVING[] = {
    {CONTROL_CHAT, 0, PREF_WINDOW_CHAT_OBSERVING},
    {CONTROL_DAMAGE_MONITOR, 0, PREF_WINDOW_DAMAGE_MONITOR_OBSERVING},
    {CONTROL_MISSION_STATUS, 0, PREF_WINDOW_MISSION_STATUS_OBSERVING},
    {CONTROL_OBSERVE_AUTO, 0, PREF_WINDOW_OBSERVE_AUTO},
    {CONTROL_OBSERVED_PARTIES, 0, PREF_WINDOW_OBSERVED_PARTIES},
    {CONTROL_SKILL_MONITOR, 0, PREF_WINDOW_SKILL_MONITOR_OBSERVING},
    {CONTROL_SKILL_WARMUP, 0, PREF_WINDOW_SKILL_WARMUP_OBSERVING},
    {CONTROL_START_MENU, FIXED, PREF_WINDOW_START_MENU_OBSERVING},
    {CONTROL_TARGET, 0, PREF_WINDOW_TARGET_OBSERVING},
};

std::span<const UiHudElement> GetElements(const GmView& view) {
    if (view.isObserver) return ELEMENTS_OBSERVING;
    return ELEMENTS_PLAYING;
}

void CreatePart(GmView& view, const HudPart& part) {
    const bool isTouch = GmViewIsTouchLayout();
    if (!(part.when & (view.isObserver ? OBSERVING : PLAYING)) ||
        part.when & (isTouch ? NO_TOUCH : TOUCH_ONLY))
        return;
    const GmChild child = part.make(view.panels);
    if (!child) return;
    GmChildDesc desc = {part.styles, part.layer, part.name};
    // Many of these are as large as their content, which changes.
    if (isTouch && part.when & TOUCH_PLACES) desc = {part.styles | FRAME_STYLE_PARENT_LAYOUT, part.layer};
    const FrameId frame = view.children.Create(part.code, child, desc);
    if (part.title != TEXT_ID_NONE) FrameSetTitle(frame, TextEncodeId(part.title));
}

void ApplyElement(GmView& view, const UiHudElement& element) {
    const FrameId frame = view.children.Get(element.childCode);
    if (!frame) return;
    const PrefWindow& window = PrefGetWindow(EPrefWindow{element.windowPref});
    FrameSetPlacement(frame, UiPrefToPlacement(window));
    const bool isShown = element.flags & FIXED || window.flags & PREF_WINDOW_VISIBLE;
    view.children.SetShown(element.childCode, SHOW_CUSTOMIZE, isShown);
    FrameInvalidateLayout(view.frame);
}

void ShowDistrict(const GmView& view, int32_t number) {
    if (const FrameId picker = view.children.Get(CONTROL_DISTRICT); picker && number > 0)
        UiCtlDistrictSet(picker, {MissionCliGetMissionId(), NetGameClientGetDistrictTerritory(),
                                  MissionCliGetDistrictLanguage(), static_cast<uint32_t>(number)});
}

void ListenToStartMenu(GmView& view) {
    view.On(CONTROL_START_MENU, START_MENU_NOTIFY_CHOSEN,
            [&](const GmMenuItem* item) { GmViewStartMenuItem(view, *item); });
    view.On(CONTROL_START_MENU, START_MENU_NOTIFY_PIN,
            [&](const StartMenuPin& pin) { GmStartMenuPlaceIcon(*pin.item, view.frame, pin.point); });
    for (const GmMenuItem* item : GmStartMenuGetItems()) {
        const uint32_t code = GmStartMenuGetIconCode(*item);
        view.On(code, CTL_BTN_NOTIFY_CLICKED, [&, item] { GmViewStartMenuItem(view, *item); });
        view.On(code, START_MENU_ICON_NOTIFY_UNPIN, [&, item] { GmStartMenuUnpinIcon(*item, view.frame); });
        view.On(code, START_MENU_ICON_NOTIFY_MOVED,
                [&, item](Coord2f point) { GmStartMenuPlaceIcon(*item, view.frame, point); });
    }
}

}  // namespace

void GmViewBuildHud(GmView& view) {
    const CGmViewFrames& children = view.children;
    for (const HudPart& part : HUD) CreatePart(view, part);

    const AgentId own = CharCliAgentGetControlled();
    for (const uint32_t code : {CONTROL_EFFECTS, CONTROL_SKILL_UPKEEP, CONTROL_ENERGY, CONTROL_HEALTH})
        children.Send(code, GM_MSG_SET_AGENT, own);
    children.Send(CONTROL_SKILL_BAR, GM_SKILL_BAR_MSG_SET_AGENT, own);
    children.Send(CONTROL_JOYSTICK, CTL_JOYSTICK_MSG_SET, true);
    // The button has neither a picture nor a command, and lies over others.
    if (const FrameId button = children.Get(CONTROL_TOUCH_BUTTON)) FrameIgnoreMouse(button);
    children.Send(CONTROL_CAMERA_SWIPE_ZONE, SWIPE_ZONE_MSG_SET_SCALE_AND_RANGE,
                  {{1000, 500}, 3, 0.75f, 6, 1.5f});
    ShowDistrict(view, MissionCliGetDistrict());
    if (const FrameId queue = children.Get(CONTROL_BLURB)) {
        const GmChild blurbs = view.panels.blurbs();
        UiFrameQueueAdd(queue, {blurbs.recipe, 0, blurbs.styles});
    }
    if (const FrameId container = children.Get(CONTROL_MISSION_STATUS)) {
        const GmChild status = view.panels.missionStatus();
        UiPlacementContainerAdd(container, {status.recipe, 0, status.styles});
    }

    if (!view.isGameMap && ItemCliBagGetItemCount(ITEM_BAG_SLOT_AUX)) view.OpenDialog(DLG_INV_AUXILIARY);
    GmViewUpdateProximity(view);
    GmViewCreateStartMenuIcons(view);
}

void GmViewApplyCustomize(GmView& view) {
    for (const UiHudElement& element : GetElements(view)) ApplyElement(view, element);
}

void GmViewKeepHudInSight(GmView& view, Coord2f size) {
    for (const UiHudElement& element : GetElements(view)) {
        const FrameId part = view.children.Get(element.childCode);
        if (!part || FrameGetPlacement(part).flags & FRAME_PLACE_FORM) continue;
        const auto [position, partSize, parentSize, flags] = FrameGetPosSize(part);
        const Coord2f seen = {std::max(std::min(position.x, size.x - partSize.x), 0.0f),
                              std::max(std::min(position.y, size.y - partSize.y), 0.0f)};
        if (seen != position) FrameSetPosSizeAnchored(part, seen, partSize, flags);
    }
}

void GmViewCreateStartMenuIcons(GmView& view) {
    for (const GmMenuItem* item : GmStartMenuGetItems())
        if (GmStartMenuIsItemVisible(*item) && GmStartMenuIsItemPinned(*item) &&
            !view.children.Has(GmStartMenuGetIconCode(*item)))
            GmStartMenuCreateIcon(*item, view.frame);
}

void GmViewUpdateProximity(GmView& view) {
    const bool isWanted =
        FeatureEnabled(FEATURE_GAMEPAD) && !view.isObserver && FrameIsGamepadActive() && !view.isInCinematic;
    if (isWanted == view.children.Has(CONTROL_PROXIMITY)) return;

    // Things in the list are no longer chosen as the automatic target.
    uint32_t listed = AV_FILTER_HENCHMAN | AV_FILTER_NPC | AV_FILTER_GADGET | AV_FILTER_ITEM;
    if (view.isGameMap) listed |= AV_FILTER_FRIEND | AV_FILTER_COMPANION | AV_FILTER_MINION;
    if (!isWanted) {
        view.children.Destroy(CONTROL_PROXIMITY);
        AvSetAutoTargetMask(listed, 0);
        return view.proximity.Clear();
    }
    CreatePart(view, PROXIMITY);
    AvSetAutoTargetMask(0, listed);
    FrameSetForm(view.frame, u"GmView");
    ApplyElement(view, *FindBy(ELEMENTS_PLAYING, &UiHudElement::childCode, CONTROL_PROXIMITY));
}

void GmViewListenToHud(GmView& view) {
    view.On(UI_MSG_WINDOW_PREF_CHANGED, [&](const UiPrefWindow& change) {
        if (const UiHudElement* element = FindBy(GetElements(view), &UiHudElement::windowPref, change.pref))
            ApplyElement(view, *element);
    });
    view.On(UI_MSG_CUSTOMIZE_QUERY, [&](UiHudCustomize& reply) {
        reply = {view.frame, GetElements(view), CONTROL_CUSTOMIZE_FIRST};
    });
    view.On(UI_MSG_MISSION_DISTRICT, [&](int32_t number) { ShowDistrict(view, number); });
    view.On(UI_MSG_MISSION_PLAYER_FLAGS, [&] {
        GmViewRegisterHotKeys(view);
        GmViewCreateStartMenuIcons(view);
        view.examinesTargets &= MissionCliIsGameMaster();
    });
    view.On(FRAME_MSG_GAMEPAD_USER, [&] {
        AvSetAutoTargetMode(FrameIsGamepadActive() ? AV_AUTO_TARGET_WALKING : AV_AUTO_TARGET_FACING);
        GmViewUpdateProximity(view);
    });

    view.On(CONTROL_LEVEL_PROGRESS, LEVEL_PROGRESS_NOTIFY_SPEND, [&] { view.OpenDialog(DLG_DECK_BUILDER); });
    view.On(CONTROL_TOUCH_PAD, CTL_BTN_NOTIFY_CLICKED, [&] { view.ToggleDialog(DLG_INVENTORY); });
    ListenToStartMenu(view);
}
