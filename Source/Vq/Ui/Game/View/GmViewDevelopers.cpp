// Tools for game masters and developers: keys with Ctrl and Shift, and reports of events.
#include "Base/Rtl/Find.h"
#include "Base/Rtl/Format.h"
#include "Base/Rtl/Log.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Gr/Effects/GrCloth.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Map.h"
#include "Engine/Model/Model.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Game/Walk/GmWalk.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

constexpr uint32_t HOT_KEY_FLAGS = FRAME_KEY_PRIORITY | FRAME_KEY_CTRL | FRAME_KEY_SHIFT;
constexpr uint32_t CONCISE_TEXT_KEY = 'D';

// Kept from map to map.
size_t s_startPoint = 0;
bool s_animatesFully = false, s_hasCloth = true;
uint32_t s_nextScreenEffect = 0;

void StepStartPoint(bool isForward) {
    constexpr uint32_t type = 1;
    const size_t count = MapGetStartPointCount(type);
    if (!count) return;
    s_startPoint = (s_startPoint + (isForward ? 1 : count - 1)) % count;
    GmWalkSendStartPoint(s_startPoint);
}

void ToggleFullAnimation(GmView&) {
    s_animatesFully = !s_animatesFully;
    ModelForceFullDetail(s_animatesFully);
    ModelDisableImpostors(s_animatesFully);
}

// After the last effect comes none.
void StepScreenEffect(GmView&) {
    GmViewStartScreenEffect(s_nextScreenEffect, s_nextScreenEffect < GM_SCREEN_EFFECTS ? 1 : 0);
    s_nextScreenEffect = (s_nextScreenEffect + 1) % (GM_SCREEN_EFFECTS + 1);
}

void ToggleSoundWindow(GmView& view) {
    if (view.children.Has(CONTROL_DEV_SOUND)) return view.children.Destroy(CONTROL_DEV_SOUND);
    view.children.ReplaceWithWindow(CONTROL_DEV_SOUND, view.panels.devSound(), FRAME_STYLE_POPUP,
                                    UI_CTL_DLG_CLOSE | UI_CTL_DLG_TITLE);
}

void ToggleTextWindow(GmView& view) {
    if (view.children.Has(CONTROL_DEV_TEXT)) return view.children.Destroy(CONTROL_DEV_TEXT);
    view.children.Create(CONTROL_DEV_TEXT, view.panels.devText(), {.name = u"DevText"});
    FrameSetForm(view.frame, u"GmView-Popup");
}

void LogPropUnderMouse(GmView& view) {
    constexpr float reach = 25'000;
    view.scene.SetFrustum();
    const HGrCamera camera = GrCameraGet();
    const Coord3f start = GrTransformUnproject(camera, view.mouse.x, view.mouse.y, false);
    const Coord3f direction = GrTransformGetPickRay(camera, view.mouse.x, view.mouse.y);
    float distance = MapQueryTerrainIntersect(start, direction, reach).value_or(reach);
    const std::optional<uint32_t> prop = MapQueryPropHit(start, direction, distance);
    if (!prop) return LogPrintf(LOG_DEBUG, "No prop intersection found");
    const FilePath model = MapPropGetModelName(*prop);
    if (model.IsArchive())
        return LogPrintf(LOG_DEBUG, "Intersection with prop file 0x%x found", model.GetFileId());
    LogPrintf(LOG_DEBUG, "Intersection with prop file \"%s\" found", model.GetDiskPath());
}

// The release arrives even if the modifiers have been released before.
void FlipConciseText(GmView& view, bool isDown) {
    if (std::exchange(view.isConciseTextFlipped, isDown) == isDown) return;
    LogPrintf(LOG_DEBUG, "%s quick-toggle of concise skill descriptions.",
              isDown ? "Engaging" : "Disengaging");
    PrefSetFlag(PREF_FLAG_CONCISE_SKILL_TEXT, !PrefGetFlag(PREF_FLAG_CONCISE_SKILL_TEXT));
}

void ToggleFlying(GmView& view) {
    GmCamSetMode(CAM_MODE_FLY, !GmCamGetMode(CAM_MODE_FLY));
    GmViewRegisterHotKeys(view);
}

void ToggleVisibilityDebug(GmView&) {
    MapSetPref(MAP_PREF_VIS_DEBUG, !MapGetPref(MAP_PREF_VIS_DEBUG));
    MapOccludersToggleDraw();
}

constexpr uint32_t Function(uint32_t number) { return KEY_F1 + number - 1; }

struct DeveloperKey {
    uint32_t key;
    void (*act)(GmView& view);  // null: the key goes on to its command
};
constexpr DeveloperKey DEVELOPER_KEYS[] = {
    {KEY_PAGE_DOWN, [](GmView&) { StepStartPoint(false); }},
    {KEY_PAGE_UP, [](GmView&) { StepStartPoint(true); }},
    {Function(2), [](GmView&) { MapVisToggleData(); }},
    {Function(3), ToggleFullAnimation},
    {Function(4), [](GmView&) { ModelToggleDebugFlag(); }},
    {Function(5), ToggleSoundWindow},
    {Function(6), ToggleTextWindow},
    {Function(7), StepScreenEffect},
    {Function(8), [](GmView&) { MapPropsCycleVisMode(); }},
    {Function(9), [](GmView&) { GrClothSetDetail(s_hasCloth = !s_hasCloth); }},
    {Function(10), [](GmView&) { CommCliSendText(u"/.write", 0); }},
    {Function(11), LogPropUnderMouse},
    {'A', [](GmView&) { AvLogSaved(); }},
    {CONCISE_TEXT_KEY, [](GmView& view) { FlipConciseText(view, true); }},
    {'E', [](GmView&) {}},  // only kept from others
    {'F', ToggleFlying},
    {'K', [](GmView&) { MapToggleTerrainDebug(); }},
    {'L', [](GmView& view) { view.logsSkills = !view.logsSkills; }},
    {'O', [](GmView&) { MapTogglePathTileOverlay(); }},
    {'P', [](GmView&) { MapPathToggleDebug(0x80FFFFFF); }},
    {'R', nullptr},
    {'S', [](GmView&) { AgentResync(); }},
    {'T', [](GmView& view) { GmWalkSendScreenPoint(view.mouse); }},
    {'V', ToggleVisibilityDebug},
    {'Z', [](GmView&) { CommCliSendText(u"/.hotkey 1 4", 0); }},
};

void LogSkill(const GmView& view, AgentId agent, std::u16string_view verb, uint32_t skill) {
    if (!view.logsSkills || skill >= SKILLS) return;
    const CodedView start = TextConcatId(CharCliAgentGetName(agent), TEXT_ID_LITERAL, verb);
    CommCliPostCodedText(COMM_TYPE_GAME_MASTER, TextConcatId(start, ConstSkillGetData(skill).name));
}

void ToggleExamining(GmView& view) {
    if (!MissionCliIsGameMaster()) return;
    view.examinesTargets = !view.examinesTargets;
    CommCliPostCodedText(COMM_TYPE_NOTICE,
                         TextEncodeId(TEXT_ID_LITERAL, view.examinesTargets ? u"Examine mode enabled."
                                                                            : u"Examine mode disabled."));
}

}  // namespace

void GmViewRegisterGmKeys(GmView& view) {
    for (const DeveloperKey& row : DEVELOPER_KEYS) FrameRegisterHotKey(view.frame, row.key, HOT_KEY_FLAGS);
}

bool GmViewGmKey(GmView& view, const FrameMsgKey& key) {
    ASSERT(MissionCliIsGameMaster());
    const DeveloperKey* row = FindBy(DEVELOPER_KEYS, &DeveloperKey::key, key.key);
    if (!row || !row->act || key.modifiers != (KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT)) return false;
    row->act(view);
    return true;
}

bool GmViewGmKeyUp(GmView& view, uint32_t key) {
    if (key != CONCISE_TEXT_KEY || !view.isConciseTextFlipped) return false;
    FlipConciseText(view, false);
    return true;
}

void GmViewListenToDevelopers(GmView& view) {
    const auto log = [&](const TFrameMsg<UiAgentValue>& message, std::u16string_view verb) {
        view.On(message, [&, verb](const UiAgentValue& use) { LogSkill(view, use.agent, verb, use.value); });
    };
    log(UI_MSG_SKILL_CANCELED, u" canceled ");
    log(UI_MSG_SKILL_WARMUP_DONE, u" executed ");
    log(UI_MSG_SKILL_USED, u" used ");
    log(UI_MSG_SKILL_WARMUP_BREAK, u" was interrupted while using ");
    view.On(UI_MSG_SKILL_WARMUP_START, [&](const UiSkillWarmup& warmup) {
        LogSkill(view, warmup.agent, u" is warming up ", warmup.skill);
    });

    view.On(UI_MSG_EXAMINE_TOGGLE, [&] { ToggleExamining(view); });
    view.On(UI_MSG_EXAMINE_TARGET, [] {
        if (MissionCliIsGameMaster())
            CommCliSendText(StrPrintf(u"/.examine %u", AvGetTarget()), AvGetTarget());
    });
}
