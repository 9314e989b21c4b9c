// The store's texts in one language. Link 1 of a description leads to the terms of sale; links 2 and 3 lead
// to pages about the entry, if it has any.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"

struct WareEntry {
    uint32_t index;
    const char16_t *name, *summary, *body;
};

struct WareLanguage {
    std::u16string_view Wording::*wording;  // for the costumes' names
    std::span<const WareEntry> entries;     // all entries except the costumes
    const char16_t *ofSet, *ofCostume, *ofRetiredCostume, *needsChapter, *terms;
};
extern const WareLanguage WARE_ENGLISH, WARE_GERMAN;
