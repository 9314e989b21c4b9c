// The maps of the places. Each is made once, when first needed. Any thread may call, and waits until it is
// ready.
#pragma once

#include "Sandbox/Content/Map/MapDesc.h"
#include "Sandbox/Content/Places/Places.h"

const MapDesc& PlaceGetMap(EPlace place);
