// Writes a model-effects file. Its effects and materials must be in the order of their keys and names.
#pragma once

#include "Engine/Model/Hmet/Hmet.h"

ByteArray HmetWrite(const HmetFile& file);
