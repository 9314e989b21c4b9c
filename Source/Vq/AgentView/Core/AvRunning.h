// For the files that make up the public interface, and for tests.
#pragma once

#include "Vq/AgentView/Core/AvScene.h"

AvSettings& AvGetSettings();
// Null between maps.
AvScene* AvGetScene();
