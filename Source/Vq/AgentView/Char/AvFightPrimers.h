// Loads what fights show and draws it once out of sight, so that the first use doesn't stall a frame.
//
//     primers.Prepare(skill);             // effects that every fight shows are prepared without this
//     primers.Update();                   // each frame
//     while (primers.PrepareAll()) ...    // behind the loading screen
#pragma once

#include "Engine/Map/Props/PrPrimers.h"

class CAvManager;

class CAvFightPrimers {
public:
    explicit CAvFightPrimers(const CAvManager& manager);

    void Prepare(uint32_t skill);
    // Prepares one more effect.
    void Update() { PrepareNext(); }
    // Prepares all effects whose files are there at once, and draws them in the next frame, which the player
    // must not see. That also shows everybody as a fight lights them up, one way at a time. False when there
    // is nothing left.
    bool PrepareAll();
    void Render(const Coord3f& inView, TArray<HGrModel>& models);

private:
    struct Prepared {
        FileId file;
        bool isMade = false, isDrawn = false;
        HModel model = {};  // keeps its shaders
    };

    void PrepareFile(FileId file);
    bool PrepareNext();  // false when there is nothing left to prepare

    const CAvManager& m_manager;
    TArray<Prepared> m_prepared;
    CPrPrimers m_primers;
    bool m_isUnseen = false;
    size_t m_nextLight = 0;
    TArray<HModel> m_lit;  // in the frame that isn't seen
};
