// The running scene, for the files of the public interface and for tests.
#pragma once

#include "Vq/AgentView/Core/AvScene.h"

AvSettings& AvGetSettings();
// Null between maps.
AvScene* AvGetScene();
