// What the store's entries say and show. Entries that are one product in several regions share all of it.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Vq/Const/ConstStore.h"

struct WareWords {
    std::u16string name, summary;
    std::u16string body;  // of the description, as markup
};
struct WareLanguage;
// For the first entry of a product.
WareWords WareGetWords(uint32_t index, const WareLanguage& language);

// Costumes, and the sets that hold several. Their pictures and their words both follow from this.
struct WareCostume {
    uint32_t index;
    Wording name, summary;
    uint32_t glaze;                     // RGB, of the niche in which it is shown
    std::string_view wearer = {};       // a cut-out; none for a set
    std::array<uint8_t, 3> parts = {};  // the entries that a set holds; 0 for none
};
const WareCostume* WareFindCostume(uint32_t index);

// Into the top left corner of a picture of 256 × 256.
void WarePaint(CCanvas& canvas, uint32_t index);
// One of the two views of a chapter's lands, and the sign on a skill pack's page.
void WarePaintView(CCanvas& canvas, uint32_t chapter, uint32_t view);
void WarePaintSkills(CCanvas& canvas, uint32_t index);
