// What the store says in one language. Link 1 of a description leads to the terms of sale; 2 and 3 lead to
// pages about the entry, where it has any.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"

struct WareEntry {
    uint32_t index;
    const char16_t *name, *summary, *body;
};

struct WareLanguage {
    std::u16string_view Wording::*wording;  // of the costumes' names
    std::span<const WareEntry> entries;     // all but the costumes
    const char16_t *ofSet, *ofCostume, *ofRetiredCostume, *needsChapter, *terms;
};
extern const WareLanguage WARE_ENGLISH, WARE_GERMAN;
