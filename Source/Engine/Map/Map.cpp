// The current map's life, and the settings of all maps.

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Agent/Path/AgentPathMap.h"
#include "Engine/Event/Event.h"
#include "Engine/Map/MapFile.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Sound/Snd.h"

namespace {

constexpr uint32_t SOUND_FADE_MS = 500;
constexpr uint32_t SOUND_SIGHT_FLAGS = ST_FLAG_CAMERA | ST_FLAG_SIGHT | ST_FLAG_TERRAIN;
constexpr uint32_t HIGH_DETAIL_SCALE = 2;
constexpr float HIGH_DETAIL_LOD_SCALE = 10;
constexpr float HIGH_DETAIL_VIEW_SCALE = 1.55f;

struct {
    uint32_t visDebug = 0;
    uint32_t reflections = 2;
    bool isHighDetail = false;
    bool usesVisData = true;
} s_prefs;

// What hangs in the context's slot. While it lives, those below the map who ask about it get their answers.
class CCurrentMap {
public:
    explicit CCurrentMap(MapPtr loaded) : map(std::move(loaded)), m_agentMap(*map->path, map->mesh) {
        ModelSetModulate2x(map->params.WantsModulate2x());
        SndSetSightTest([](const Coord3f& from, const Coord3f& to) {
            return MapIsCreated() ? MapQuerySight(from, to, SOUND_SIGHT_FLAGS).value_or(1) : 1;
        });
        GiveAgents(&m_agentMap);
    }
    ~CCurrentMap() {
        GiveAgents(nullptr);
        SndSetSightTest({});
        ModelSetModulate2x(false);
    }

    const MapPtr map;

private:
    static void GiveAgents(IAgentMap* agentMap) {
        if (PropContextGet()->Has(PROP_SLOT_AGENT)) AgentSetMap(agentMap);
    }

    CAgentPathMap m_agentMap;
};

void SetHighDetail(bool isOn) {
    if (std::exchange(s_prefs.isHighDetail, isOn) == isOn) return;
    const uint32_t scale = isOn ? HIGH_DETAIL_SCALE : 1;
    EnvSetDetailScale(isOn ? HIGH_DETAIL_VIEW_SCALE : 1);
    PrSetDetail(scale);
    ZnSetDetailScale(scale);
    TrnSetDetailScale(scale);
    TrnSetLodScale(MapIsCreated() ? IMapGet().terrain.get() : nullptr, isOn ? HIGH_DETAIL_LOD_SCALE : 1);
    ModelDisableImpostors(isOn);
    ModelForceFullDetail(isOn);
}

void SetCinematic(MapRecord& map, bool isOn) {
    map.isCinematic = isOn;
    TrnSetBudget(*map.terrain, isOn ? MAP_TERRAIN_BUDGET_CINEMATIC : MAP_TERRAIN_BUDGET_NORMAL);
    if (!isOn) TrnSetUpdatesAllowed(*map.terrain, true);
    PrSetFadeEnabled(*map.props, !isOn);
    ZnSetEnabled(*map.zones, !isOn);
    map.sound.SetEnabled(!isOn, true);
}

}  // namespace

MapRecord& IMapGet() {
    ASSERT(MapIsCreated());
    return *PropContextGet()->Get<CCurrentMap>(PROP_SLOT_MAP).map;
}

void MapCreate(const FilePath& filename, MsProgressCallback onProgress) {
    ASSERT(!filename.IsEmpty());
    MsProgress progress(std::move(onProgress));
    MapPtr map = MapOpen(filename, progress);
    if (!map) {
        if (!EventIsPlayback()) LogWrite(LOG_ERROR, "Creating default map");
        progress.Report();
        map = MapDataCreateDefault(progress);
    }
    map->path->isQuiet = EventIsPlayback();
    // The old one has lived until now, so that what both use wasn't read again. It must have taken back its
    // answers before the new one gives its own.
    PropContextGet()->Set(PROP_SLOT_MAP, nullptr);
    PropContextGet()->Set(PROP_SLOT_MAP, std::make_shared<CCurrentMap>(std::move(map)));
}

void MapDestroy() {
    SndStopAll(SOUND_FADE_MS);
    PropContextGet()->Set(PROP_SLOT_MAP, nullptr);
}

bool MapIsCreated() { return PropContextGet() && PropContextGet()->Has(PROP_SLOT_MAP); }

uint32_t MapGetId() { return IMapGet().path->mapId; }
void MapSetId(uint32_t id) { IMapGet().path->mapId = id; }

void MapCinematicBegin() { SetCinematic(IMapGet(), true); }

void MapCinematicEnd() {
    if (MapIsCreated()) SetCinematic(IMapGet(), false);
}

void MapSetTerrainBudget(EMapTerrainBudget budget) { TrnSetBudget(*IMapGet().terrain, budget); }
void MapSetTerrainUpdates(bool allow) { TrnSetUpdatesAllowed(*IMapGet().terrain, allow); }

uint32_t MapGetPref(EMapPref pref) {
    switch (pref) {
        case MAP_PREF_VIS_DEBUG: return s_prefs.visDebug;
        case MAP_PREF_REFLECTIONS: return s_prefs.reflections;
        case MAP_PREF_TEX_QUALITY: return TrnPrefsGet(TRN_PREF_TEX_QUALITY);
        default: ASSERT_NO_CASE(pref);
    }
}

void MapSetPref(EMapPref pref, uint32_t value) {
    switch (pref) {
        case MAP_PREF_VIS_DEBUG: s_prefs.visDebug = value; break;
        case MAP_PREF_REFLECTIONS: TrnPrefsSet(TRN_PREF_REFLECTIONS, s_prefs.reflections = value); break;
        case MAP_PREF_TEX_QUALITY: TrnPrefsSet(TRN_PREF_TEX_QUALITY, value); break;
        case MAP_PREF_HIGH_DETAIL: SetHighDetail(value != 0); break;
    }
}

void MapApplyPrefs() {
    if (MapIsCreated()) TrnPrefsApply(*IMapGet().terrain);
}

bool IMapUsesVisData() { return s_prefs.usesVisData; }
void MapVisToggleData() { s_prefs.usesVisData = !s_prefs.usesVisData; }
