// The places' maps, each described once for all who need it. Any thread; the first to ask waits for it.
#pragma once

#include "Sandbox/Content/Map/MapDesc.h"
#include "Sandbox/Content/Places/Places.h"

const MapDesc& PlaceGetMap(EPlace place);
