// Writes a file of model effects. The effects must be sorted by key, and the materials by name.
#pragma once

#include "Engine/Model/Hmet/Hmet.h"

ByteArray HmetWrite(const HmetFile& file);
