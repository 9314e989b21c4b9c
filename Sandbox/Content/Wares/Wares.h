// The texts and pictures of the store's entries. Entries for the same product in several regions share them.
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Vq/Const/ConstStore.h"

struct WareWords {
    std::u16string name, summary;
    std::u16string body;  // the description, as markup
};
struct WareLanguage;
// `index` is the first entry of a product.
WareWords WareGetWords(uint32_t index, const WareLanguage& language);

// Costumes, and sets of them. Their pictures and their texts are made from this data.
struct WareCostume {
    uint32_t index;
    Wording name, summary;
    uint32_t glaze;                     // RGB colour of the niche
    std::string_view wearer = {};       // name of a cut-out; empty for a set
    std::array<uint8_t, 3> parts = {};  // the entries in a set; 0 for none
};
const WareCostume* WareFindCostume(uint32_t index);

// Paints the top left part of a picture of 256 × 256.
void WarePaint(CCanvas& canvas, uint32_t index);
// One of the two views of a chapter's lands, and the sign on the page of a skill pack.
void WarePaintView(CCanvas& canvas, uint32_t chapter, uint32_t view);
void WarePaintSkills(CCanvas& canvas, uint32_t index);
