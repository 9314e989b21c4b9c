// Composites: character models that are assembled at run time. A player's consists of a skeleton with face,
// hair, body parts and armour, whose pictures are dyed and painted into shared textures. A monster's is
// determined by its class. Both can hold weapons, which are separate models.
//
//     const HComposite player = CpsCreatePlayer(0, CPS_RESOLUTION_FULL, appearance, position);
//     CpsSetSlotItem(player, ITEM_EQUIP_CHEST, itemId);
//     const HModel model = CpsGetModel(player);
//
//     CpsUpdatePending();                         // once in each frame
//     ModelAnimate(model, seconds, &drawList);
//
// Changes are only recorded: CpsUpdatePending applies them, for a few players in each frame. A composite
// lives as long as a handle to it. Ids, appearances and tabards may come unchecked from a server: what
// doesn't exist is logged and left out. All on the interactive thread. Data/CpsData.h has the available
// parts, CpsUi.h pictures of items.
#pragma once

#include "Engine/Model/Model.h"
#include "Vq/Const/ConstComposite.h"
#include "Vq/Const/ConstTabard.h"

class CIComposite;
using HComposite = THandle<CIComposite>;
// Functions for players' composites do nothing with a monster's.
using HCompositePlayer = HComposite;

enum ECpsResolution : uint32_t { CPS_RESOLUTION_FULL, CPS_RESOLUTION_HALF };

enum ECpsCreateFlags : uint32_t {
    CPS_CREATE_ALT_SKELETON = 0x1,  // for the screens before the game
    CPS_CREATE_FULL_DETAIL = 0x2,
    CPS_CREATE_LOADED_LINKS = 0x4,  // a weapon whose file is missing isn't shown at all
};

// The module

// Reads the composite data file. Call it before the first composite is made. Without the file it informs the
// player, begins to quit the program, and returns false.
bool CpsInitialize();
// Whether anybody can be shown. A damaged data file comes anew after the start: false while it does, and then
// for good if it can't be had, as from CpsInitialize.
bool CpsIsReady();
void CpsUpdatePending();
// Releases the controlled player and all cached textures. Composites may still be created afterwards.
void CpsShutdown();
// Sets the composite of the player's own character, or null. Some functions below use it when they get null.
void CpsSetControlledPlayer(const HComposite& composite);

// Creation. The models have their scales set (ModelGetScale).

HCompositePlayer CpsCreatePlayer(uint32_t flags, ECpsResolution resolution, uint32_t appearance,
                                 const Coord3f& position);
// Lets workers read all skeletons that CpsCreatePlayer may need, so that the first figure doesn't stall a
// frame. False while they are reading.
bool CpsPreloadSkeletons(uint32_t flags);
// Without a geometry file, the skeleton's file is the whole model.
HComposite CpsCreateMonster(FileId skeleton, FileId geometry, const Coord3f& position);
HComposite CpsCreateMonsterAgent(uint32_t agentId, uint32_t classId, const Coord3f& position);
// A single piece of armour, as it lies on the ground. The item must have ITEM_FLAG_COMPOSITE.
HModel CpsCreateItemModel(uint32_t itemId, const Coord3f& position);

// Equipment and appearance

// Item 0 empties the slot. A dye other than 0 replaces the item's own.
void CpsSetSlotItem(const HComposite& composite, uint32_t equipSlot, uint32_t itemId, uint16_t dye = 0);
// Armour without an item, for previews. With a material, `dye` holds dye colours, otherwise a packed
// adjustment. Null stands for the controlled player, also in the next two functions.
void CpsSetItem(const HCompositePlayer& composite, uint32_t compositeId, uint16_t dye, uint32_t material);
void CpsClearItems(const HCompositePlayer& composite);
// False if race, sex or profession differ, for which a new composite is needed.
bool CpsSetAppearance(const HCompositePlayer& composite, uint32_t appearance);
// Call it when the item's data has changed. Updates every composite that wears it.
void CpsRefreshItem(uint32_t itemId);
// Each mask has a bit for each ECompositeComponent. The first two are for the body, the others for items on
// it.
void CpsSetVisibility(const HCompositePlayer& composite, uint32_t showBase, uint32_t hideBase,
                      uint32_t showItem, uint32_t hideItem);

// The cape. With a tabard, the team's colour may be 0.
void CpsSetTeamColor(const HCompositePlayer& composite, uint32_t teamColorId);
void CpsSetTabard(const HCompositePlayer& composite, const GuildTabard& tabard, uint32_t teamColorId);
void CpsClearEmblem(const HCompositePlayer& composite);

// Call it when the visible parts of a monster have changed.
void CpsSetAgentGeometry(const HComposite& composite, uint32_t agentId);

// Questions

HModel CpsGetModel(const HComposite& composite);
// Whether a player is painted with what has come so far. Always true for monsters.
bool CpsIsDressed(const HComposite& composite);
// Whether nothing that it shows is still on its way.
bool CpsIsComplete(const HComposite& composite);
// Null until the model is linked. `second` is for the right-hand weapon of a pair.
HModel CpsGetSlotModel(const HComposite& composite, uint32_t equipSlot, bool second = false);
uint32_t CpsGetSlotItem(const HComposite& composite, uint32_t equipSlot);
// The materials of the item's geometry, as in ModelGetClassFlags.
uint32_t CpsGetSlotClassFlags(const HComposite& composite, uint32_t equipSlot);

// A player's look, for showing it again without the items.
struct CpsSummary {
    struct Piece {
        uint32_t compositeId;
        uint16_t dye;
        uint32_t material;  // as in CpsSetItem

        bool operator==(const Piece&) const = default;
    };
    uint32_t appearance = 0;
    TArray<Piece> pieces;  // the visible ones among helm, chest, gloves, legs and boots
};
// Null stands for the controlled player. Nothing if there is none.
std::optional<CpsSummary> CpsGetSummary(const HCompositePlayer& composite = {});

// The model file of a piece of armour for the controlled player's sex; 0 for none.
FileId CpsGetItemGeometry(uint32_t compositeId);
