// What the game asks of the current map's environment and water.

#include "Engine/Map/MapRecord.h"

void MapFadeEnvironment(uint32_t fromTag, uint32_t toTag) { IMapGet().environment->Fade(fromTag, toTag); }

bool MapFireworksStart(const EnvFireworksDesc& desc) { return IMapGet().environment->StartFireworks(desc); }

void MapFireworksStop() { IMapGet().environment->StopFireworks(); }

const EnvLight& MapGetSunParams(EMapSun type) {
    switch (type) {
        case MAP_SUN_HERE: return IMapGet().environment->GetCurrent().light;
        case MAP_SUN_GLOBAL: return IMapGet().environment->GetGlobal().light;
        default: ASSERT_NO_CASE(type);
    }
}

void MapSetLightZone(EEnvLightZone zone) { GrLightZoneSetDefault(IMapGet().environment->GetLightZone(zone)); }

float MapGetWaterLevel() { return MapWaterGetLevel(*IMapGet().water); }

uint32_t MapGetWaterType() { return IMapGet().environment->GetCurrent().water.kind; }
