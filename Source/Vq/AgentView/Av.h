// The agent views: characters, gadgets and items as the player sees and hears them, and his targets. This
// header is for the interface; the game-state clients use Link/AvLink.h. The views' broadcasts are in
// Vq/Ui/Msg/UiMsgAgentView.h.
//
//     AvInit();                                    // for each map, before its first agent
//     AvSetCamera(eye, target);                    // each frame, with projection and view set
//     AvUpdate(seconds);
//     const AvModelRange agents = AvRender(seconds, models);
//     AvShutdown();                                // before the map goes
//
// All on the interactive thread. Any id may be asked about, even between maps: for an agent without a view,
// functions return zeros unless they say otherwise. Settings outlast a map.
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/AgentView/AvTypes.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstChar.h"

// Needs the map, and its kind from the mission client. Shuts down the views of an earlier map.
void AvInit();
// Also removes all agents from the world. Does nothing if there are no views.
void AvShutdown();

// Each frame

void AvSetCamera(const Coord3f& eye, const Coord3f& target);
Coord2f AvGetCameraDir();
// Call it after AgentUpdate.
void AvUpdate(float seconds);
// The appended models that belong to agents. Water reflects only these.
struct AvModelRange {
    size_t first = 0, count = 0;
};
AvModelRange AvRender(float seconds, TArray<HGrModel>& models);
// Behind a loading screen: draws effects that fights will need out of sight, over several frames. False when
// all available ones have been drawn.
bool AvPrepareFights();

// Settings

enum EAvPref { AV_PREF_SHADOW_DETAIL };
uint32_t AvPrefGet(EAvPref pref);
void AvPrefSet(EAvPref pref, uint32_t value);
// Whether a floating number shows its skill's name instead of the icon.
void AvSetTextStyle(bool showSkillNames);

// Valid for one map. Views that pass filter A have a name tag at any distance, those that pass filter B only
// nearby.
void AvSetNameTagFilterA(uint32_t filter);
void AvSetNameTagFilterB(uint32_t filter);
// Lasts until the filters are applied to the character again.
void AvCharSetNearNameTagHidden(AgentId agent, bool isHidden);
// Hides name tags, markers, bars and floating texts. The calls nest.
void AvHideAll();
void AvShowAll();

// Any view

EAvType AvGetType(AgentId agent);
bool AvFilterTest(AgentId agent, uint32_t filter);
// Both append. AvFindAgents sorts by id; AvFindAgentsInRect may include agents just outside the rectangle.
void AvFindAgents(uint32_t filter, TArray<AgentId>& agents);
void AvFindAgentsInRect(const RectF& rect, uint32_t filter, TArray<AgentId>& agents);
Coord2f AvGetDirection(AgentId agent);
Coord3f AvGetVelocity(AgentId agent);
void AvSetOpacity(AgentId agent, uint8_t opacity);

AgentId AvGetControlledAgent();
uint32_t AvGetControlledMarker();
// The position of the controlled agent or marker.
Coord3f AvGetReferencePoint();

// Characters. What has been reported of a character is known even without a view.

struct AvStat {
    float fraction = 1;  // from 0 to 1
    uint32_t maximum = 0;
    float rate = 0;     // change of the fraction in a second
    float current = 0;  // upper limit of the fraction
    uint32_t status = 0;
};
AvStat AvCharGetHealth(AgentId agent);
AvStat AvCharGetEnergy(AgentId agent);
bool AvCharHasData(AgentId agent);
uint32_t AvCharGetFlags(AgentId agent);  // CHAR_STATUS bits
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
uint32_t AvCharGetAllegiance(AgentId agent);  // CHAR_ALLEGIANCE_NONE until it is known
uint8_t AvCharGetTeamColor(AgentId agent);
uint8_t AvCharGetMarker(AgentId agent);  // the state of the combo on the character
bool AvCharHasNpcMarker(AgentId agent);
uint32_t AvCharGetColor(AgentId agent, EAvColorVariant variant);  // ARGB

// Another figure with the character's look, standing idle. The model lasts as long as the composite.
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
// The highlighted agent, for panels that point at someone.
AgentId AvGetSelected();
void AvSetSelected(AgentId agent);
void AvClearTargets();

// Each function makes the agent that it finds the target, or clears the target.
AgentId AvTargetNearest(uint32_t filter);
AgentId AvTargetNext(uint32_t filter);
AgentId AvTargetPrevious(uint32_t filter);
AgentId AvTargetNextOnScreen(uint32_t filter);
AgentId AvTargetPreviousOnScreen(uint32_t filter);

void AvSetAutoTargetMode(EAvAutoTargetMode mode);
// Two ways of choosing the automatic target. Both are off when a map begins.
void AvSetAutoTargetFacing(bool isOn);
void AvSetAutoTargetNearest(bool isOn);
// Whether walking chooses an automatic target even while the manual target is near.
void AvSetAutoTargetIgnoreManual(bool isOn);
// Which agents can be chosen. At first, all.
void AvSetAutoTargetMask(uint32_t set, uint32_t clear);
// Call it in each frame in which the player steers.
void AvSetWalkDirection(Coord2f direction);
bool AvIsAutoTargetAimed();

// The agent at a point of the picture that AvRender last made; the point goes from −1 to 1 with y up. Agents
// near the point show their names until the next pick or AvClearHover.
AgentId AvPick(uint32_t filter, Coord2f screenPoint);
void AvClearHover();

// Marks on the ground

// Marks the point that the player has clicked to walk to.
void AvSetTargetCursor(const AgentPoint& point);
constexpr uint32_t AV_FLAGS = 8;  // the party's flag, then one for each hero
void AvFlagSet(uint32_t flag, const AgentPoint& point);
void AvFlagClear(uint32_t flag);

// AvFootprintGetTrail (Fx/AvFootprint.h) returns where the player has walked on this map.

void AvLogSaved();
