// Composites: character models that are put together while the game runs. A player's is a skeleton with a
// face, hair, body parts and armour, whose pictures are dyed and painted into shared textures; a monster's
// comes from its class. Both hold weapons, which are models of their own.
//
//     const HComposite player = CpsCreatePlayer(0, CPS_RESOLUTION_FULL, appearance, position);
//     CpsSetSlotItem(player, ITEM_EQUIP_CHEST, itemId);
//     const HModel model = CpsGetModel(player);
//
//     CpsUpdatePending();                         // once in each frame
//     ModelAnimate(model, seconds, &drawList);
//
// Changes only take note: CpsUpdatePending does the work, for a few players in each frame. A composite lives
// as long as a handle to it. Ids, appearances and tabards may be whatever a server sent: what doesn't exist
// is logged and left out. All on the interactive thread. Data/CpsData.h tells which parts there are, and
// CpsUi.h makes pictures of items.
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Const/ConstTabard.h"

class CIComposite;
using HComposite = THandle<CIComposite>;
// What only a player's composite can do is ignored by a monster's.
using HCompositePlayer = HComposite;

enum ECpsResolution : uint32_t { CPS_RESOLUTION_FULL, CPS_RESOLUTION_HALF };

enum ECpsCreateFlags : uint32_t {
    CPS_CREATE_ALT_SKELETON = 0x1,  // the one for the screens before the game
    CPS_CREATE_FULL_DETAIL = 0x2,
    CPS_CREATE_LOADED_LINKS = 0x4,  // a weapon whose file is missing isn't shown at all
};

// The module

// Reads the composite data file, before the first composite is made. Without it the player is told, the
// program begins to quit, and the answer is false.
bool CpsInitialize();
void CpsUpdatePending();
// Lets go of the controlled player and of all cached textures. Composites may still be made afterwards.
void CpsShutdown();
// The composite of the player's own character, or null. Functions that say so take it in place of null.
void CpsSetControlledPlayer(const HComposite& composite);

// Making composites. Their models have their scales set: ask ModelGetScale.

HCompositePlayer CpsCreatePlayer(uint32_t flags, ECpsResolution resolution, uint32_t appearance,
                                 const Coord3f& position);
// Has workers read all skeletons that CpsCreatePlayer may need, so that the first figure holds no frame up.
// False as long as they do.
bool CpsPreloadSkeletons(uint32_t flags);
// Without a geometry file the skeleton's file is the whole model.
HComposite CpsCreateMonster(FileId skeleton, FileId geometry, const Coord3f& position);
HComposite CpsCreateMonsterAgent(uint32_t agentId, uint32_t classId, const Coord3f& position);
// A piece of armour alone, as it lies on the ground. The item has ITEM_FLAG_COMPOSITE.
HModel CpsCreateItemModel(uint32_t itemId, const Coord3f& position);

// Equipment and appearance

// Item 0 empties the slot. A dye other than 0 is shown in place of the item's own.
void CpsSetSlotItem(const HComposite& composite, uint32_t equipSlot, uint32_t itemId, uint16_t dye = 0);
// Armour without an item, for previews. With a material `dye` holds dye colours, else a packed adjustment.
// Null is the controlled player, here and in the next two.
void CpsSetItem(const HCompositePlayer& composite, uint32_t compositeId, uint16_t dye, uint32_t material);
void CpsClearItems(const HCompositePlayer& composite);
// False when race, sex or profession differ: that takes a new composite.
bool CpsSetAppearance(const HCompositePlayer& composite, uint32_t appearance);
// The item's data has changed, wherever it is worn.
void CpsRefreshItem(uint32_t itemId);
// Each mask has a bit for each ECompositeComponent: of the body, and of what is worn on it.
void CpsSetVisibility(const HCompositePlayer& composite, uint32_t showBase, uint32_t hideBase,
                      uint32_t showItem, uint32_t hideItem);

// The cape. With a tabard, the team's colour may be 0.
void CpsSetTeamColor(const HCompositePlayer& composite, uint32_t teamColorId);
void CpsSetTabard(const HCompositePlayer& composite, const GuildTabard& tabard, uint32_t teamColorId);
void CpsClearEmblem(const HCompositePlayer& composite);

// After the parts that a monster shows have changed.
void CpsSetAgentGeometry(const HComposite& composite, uint32_t agentId);

// Questions

HModel CpsGetModel(const HComposite& composite);
// Whether all that a player wears has arrived and is painted. A monster is made whole.
bool CpsIsDressed(const HComposite& composite);
// The same of the player whom this client controls. False while it has none.
bool CpsIsControlledDressed();
// Null until it is linked. Of a pair of weapons, `second` is that in the right hand.
HModel CpsGetSlotModel(const HComposite& composite, uint32_t equipSlot, bool second = false);
uint32_t CpsGetSlotItem(const HComposite& composite, uint32_t equipSlot);
// What the item's geometry is made of, as ModelGetClassFlags says it.
uint32_t CpsGetSlotClassFlags(const HComposite& composite, uint32_t equipSlot);

// How a player looks, for showing him again without his items.
struct CpsSummary {
    struct Piece {
        uint32_t compositeId;
        uint16_t dye;
        uint32_t material;  // as CpsSetItem takes it

        bool operator==(const Piece&) const = default;
    };
    uint32_t appearance = 0;
    TArray<Piece> pieces;  // of helm, chest, gloves, legs and boots, those that are worn
};
// Null is the controlled player. None when there is none.
std::optional<CpsSummary> CpsGetSummary(const HCompositePlayer& composite = {});

// The model file that shows a piece of armour for the controlled player's sex; 0 for none.
FileId CpsGetItemGeometry(uint32_t compositeId);
