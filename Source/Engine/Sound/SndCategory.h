// Categories group sounds: how loud they are, how much the room adds, and how many play at once.
#pragma once

#include <cstdint>

#include "Base/File/FilePath.h"
#include "Base/Services/Profile.h"

struct SndCategory {
    int32_t volume = 0;   // hundredths of decibels
    int32_t effects = 0;  // what goes to the room
    int32_t minSounds = 0;
    int32_t maxSounds = 0;
    int32_t soundType = 0;
    int32_t mode3d = 0;  // of what scripts play: 1 with a place, 2 one that moves, else none
    bool isSolo = false;
    bool isMuted = false;

    int32_t limit = 0;    // between the two, as voices are free
    int32_t playing = 0;  // that count toward it
};

// A category that the file doesn't name is made on first use. With a file, its sounds never play; without
// any, all categories have usual limits. References stay until the module shuts down.
SndCategory& SndCategoryGet(uint32_t key);
void SndCategoriesLoad(const FilePath& path);
void SndCategoriesRead(const CProfile& profile);
// Follows the voices' availability.
void SndCategoriesUpdate(float availability);
void SndCategoriesClear();
