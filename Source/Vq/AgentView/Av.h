// The agent views: characters, gadgets and items as they are seen and heard, and which of them the player has
// as target. The game-state clients drive them through Link/AvLink.h; this is for the interface. They tell it
// things by the messages of Vq/Ui/Msg/UiMsgAgentView.h.
//
//     AvInit();                                    // for each map, before its first agent
//     AvSetCamera(eye, target);                    // each frame, with projection and view set
//     AvUpdate(seconds);
//     const AvModelRange agents = AvRender(seconds, models);
//     AvShutdown();                                // before the map goes
//
// All on the interactive thread. Any id may be asked about, also between maps: an agent without a view gives
// zeros, unless a function says otherwise. Settings outlast a map.
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/AgentView/AvTypes.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstChar.h"

// Needs the map, and the mission client's word on what kind it is. Views of an earlier map are shut down.
void AvInit();
// Also removes all agents from their world. Does nothing while no views run.
void AvShutdown();

// Each frame

void AvSetCamera(const Coord3f& eye, const Coord3f& target);
Coord2f AvGetCameraDir();
// After AgentUpdate.
void AvUpdate(float seconds);
// Of the models appended, those of the agents themselves: what water mirrors.
struct AvModelRange {
    size_t first = 0, count = 0;
};
AvModelRange AvRender(float seconds, TArray<HGrModel>& models);
// While nobody looks yet: has what fights will show drawn out of sight, over some frames. False when all that
// is there has been.
bool AvPrepareFights();

// Settings

enum EAvPref { AV_PREF_SHADOW_DETAIL };
uint32_t AvPrefGet(EAvPref pref);
void AvPrefSet(EAvPref pref, uint32_t value);
// Whether a floating number shows its skill's name instead of the icon.
void AvSetTextStyle(bool showSkillNames);

// These two last for one map. Those that pass the first filter have a name tag at any distance, those that
// pass the second when they are near.
void AvSetNameTagFilterA(uint32_t filter);
void AvSetNameTagFilterB(uint32_t filter);
// Until the filters are applied to the character again.
void AvCharSetNearNameTagHidden(AgentId agent, bool isHidden);
// Name tags, markers, bars and floating texts. They nest.
void AvHideAll();
void AvShowAll();

// Any view

EAvType AvGetType(AgentId agent);
bool AvFilterTest(AgentId agent, uint32_t filter);
// Both append. The first goes by rising id; the second may find some that are only near the rectangle.
void AvFindAgents(uint32_t filter, TArray<AgentId>& agents);
void AvFindAgentsInRect(const RectF& rect, uint32_t filter, TArray<AgentId>& agents);
Coord2f AvGetDirection(AgentId agent);
Coord3f AvGetVelocity(AgentId agent);
void AvSetOpacity(AgentId agent, uint8_t opacity);

AgentId AvGetControlledAgent();
uint32_t AvGetControlledMarker();
// Where the one or the other is.
Coord3f AvGetReferencePoint();

// Characters. What was reported of one is also known while it has no view.

struct AvStat {
    float fraction = 1;  // from 0 to 1
    uint32_t maximum = 0;
    float rate = 0;     // fraction a second
    float current = 0;  // the limit on the fraction
    uint32_t status = 0;
};
AvStat AvCharGetHealth(AgentId agent);
AvStat AvCharGetEnergy(AgentId agent);
bool AvCharHasData(AgentId agent);
uint32_t AvCharGetFlags(AgentId agent);  // its status
bool AvCharIsDead(AgentId agent);
constexpr uint8_t AV_LEVEL_UNKNOWN = 255;
uint8_t AvCharGetLevel(AgentId agent);
struct AvProfessions {
    ECharProfession primary = CHAR_PROFESSION_NONE, secondary = CHAR_PROFESSION_NONE;
};
AvProfessions AvCharGetProfessions(AgentId agent);

uint32_t AvCharGetPlayerId(AgentId agent);
bool AvCharIsPlayer(AgentId agent);
bool AvCharIsHenchman(AgentId agent);
constexpr uint32_t AV_ALLEGIANCE_UNKNOWN = 7;
uint32_t AvCharGetAllegiance(AgentId agent);
uint8_t AvCharGetTeamColor(AgentId agent);
uint8_t AvCharGetMarker(AgentId agent);  // the state of the combo on it
bool AvCharHasNpcMarker(AgentId agent);
uint32_t AvCharGetColor(AgentId agent, EAvColorVariant variant);  // ARGB

// A second figure like the character, standing at ease. The model lasts as long as the composite.
struct AvPreview {
    HModel model;
    HComposite composite;
};
AvPreview AvCharBuildPreview(AgentId agent);

// Gadgets and items

uint32_t AvGadgetGetKind(AgentId agent);
uint32_t AvItemGetItemId(AgentId agent);

// Targets. AvSetTarget and AvGetManualTarget stand in AvLink.h.

AgentId AvGetTarget();  // the manual one, or else the automatic one
AgentId AvGetAutoTarget();
// A highlight, for panels that point at someone.
AgentId AvGetSelected();
void AvSetSelected(AgentId agent);
void AvClearTargets();

// Each makes whom it finds the target, or nobody.
AgentId AvTargetNearest(uint32_t filter);
AgentId AvTargetNext(uint32_t filter);
AgentId AvTargetPrevious(uint32_t filter);
AgentId AvTargetNextOnScreen(uint32_t filter);
AgentId AvTargetPreviousOnScreen(uint32_t filter);

void AvSetAutoTargetMode(EAvAutoTargetMode mode);
// The two ways of choosing. Both are off when a map begins.
void AvSetAutoTargetFacing(bool isOn);
void AvSetAutoTargetNearest(bool isOn);
// Whether walking chooses one even while the manual target is near.
void AvSetAutoTargetIgnoreManual(bool isOn);
// Who may be chosen: all, at first.
void AvSetAutoTargetMask(uint32_t set, uint32_t clear);
// In each frame in which the player steers.
void AvSetWalkDirection(Coord2f direction);
bool AvIsAutoTargetAimed();

// Who stands under a point of the picture that AvRender last made, from −1 to 1 with y up. All near the point
// show their names, until the next pick or AvClearHover.
AgentId AvPick(uint32_t filter, Coord2f screenPoint);
void AvClearHover();

// Marks on the ground

// Where the player has clicked to walk to.
void AvSetTargetCursor(const AgentPoint& point);
constexpr uint32_t AV_FLAGS = 8;  // the party's, then one for each hero
void AvFlagSet(uint32_t flag, const AgentPoint& point);
void AvFlagClear(uint32_t flag);

// Where the player has walked on this map is told by AvFootprintGetTrail (Fx/AvFootprint.h).

void AvLogSaved();
