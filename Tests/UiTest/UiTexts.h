// Knows which text each model shows, and so what frames really draw.
#pragma once

#include <unordered_map>

#include "Engine/Frame/IFrame.h"

template <class Function>
void ForEachDescendant(const Frame& frame, const Function& function) {
    for (const Frame& child : frame.children) {
        function(child);
        ForEachDescendant(child, function);
    }
}

class CUiTexts {
public:
    struct Run {
        HGrModel model;  // of its first line
        std::u16string text;
        bool isCut;
        RectF bounds;  // in its frame's coordinates
    };

    CUiTexts();
    ~CUiTexts();

    // Forgets the models that nobody else has.
    void Purge();
    TArray<const Run*> GetRuns(const Frame& frame) const;
    // The frame's own runs, one behind the other.
    std::u16string GetText(const Frame& frame) const;

private:
    std::unordered_map<const void*, Run> m_runs;  // by their models
};
