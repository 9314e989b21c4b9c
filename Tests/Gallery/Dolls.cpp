// The doll's framings, items' slots and swatches.
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Ui/Game/Controls/GmCtlColorPick.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

namespace {

FrameId Put(const FrameRecipe& recipe, Coord2f position, Coord2f size, uint32_t styles = 0) {
    const FrameId frame = FrameCreate({}, styles, 0, recipe);
    FrameSetPosSize(frame, position, size);
    return frame;
}

void PutDoll(const DresserLook& look, uint32_t height, EDollPreset preset, Coord2f position, Coord2f size) {
    const FrameId doll = Put(GmDollProc(), position, size, DOLL_STYLE_BACKGROUND);
    FrameSendMsg(doll, DOLL_MSG_SET_BACKGROUND_COLOR, {look.sex ? 0xFF40A0A0 : 0xFF6070C0, true});
    FrameSendMsg(doll, DOLL_MSG_SET_APPEARANCE,
                 look.GetAppearance() | CharDataAppearanceSet(CHAR_APPEARANCE_HEIGHT, height));
    for (const EOutfitPiece piece : {OUTFIT_FEET, OUTFIT_LEGS, OUTFIT_HANDS, OUTFIT_CHEST}) {
        const ItemStarter item = ConstItemGetStarterItems(1, look.profession, piece);
        FrameSendMsg(doll, DOLL_MSG_SET_COMPOSITE_ITEM, {item.compositeId, item.material, look.dye});
    }
    FrameSendMsg(doll, DOLL_MSG_SET_FRAMING, {preset, true});
}

}  // namespace

// From the top: all framings of the shortest woman and of the tallest man; dyes, and armour in them; slots.
GALLERY_FRAMES_SCENE(DollsAndItems, 96) {
    constexpr uint32_t SHORTEST = 8, TALLEST = 7;
    DresserMake({});  // reads the composites' data
    for (uint32_t preset = 0; preset < DOLL_PRESET_NONE; ++preset) {
        const float x = 4 + 82 * float(preset);
        PutDoll({CHAR_SEX_FEMALE, CHAR_PROFESSION_DROVER, {}, 5}, SHORTEST, EDollPreset(preset), {x, 472},
                {80, 100});
        PutDoll({.dye = 2}, TALLEST, EDollPreset(preset), {x, 368}, {80, 100});
    }

    const TArray<uint32_t> dyes = {9, 2, 3, 4, 5, 6, 7, 8};
    Put(GmCtlColorPickProc({.colors = dyes, .selection = 2}), {4, 296}, {512, 64});
    for (float x = 4; const uint32_t dye : dyes)
        PutDoll({.dye = uint16_t(dye)}, 0, DOLL_PRESET_CHEST, {std::exchange(x, x + 64), 196}, {62, 96});
    TArray<uint32_t> guildColors;
    for (uint32_t color = 0; color < COLOR_COUNT_GUILD; ++color)
        guildColors.Add(ConstColorGuildPack({color, 8}));
    Put(GmCtlColorPickProc({guildColors, true, true, 4}), {560, 196}, {300, 160});

    float x = 4;
    for (uint32_t row = 1;
         const uint32_t style : std::initializer_list<uint32_t>{
             0, GM_CTL_ITEM_STYLE_NO_BACKGROUND, GM_CTL_ITEM_STYLE_ALT_BACKGROUND, GM_CTL_ITEM_STYLE_DIMMED,
             GM_CTL_ITEM_STYLE_MARK_A, GM_CTL_ITEM_STYLE_MARK_B, GM_CTL_ITEM_STYLE_PLACEHOLDER_ICON,
             GM_CTL_ITEM_STYLE_FRAME_1, GM_CTL_ITEM_STYLE_BACKGROUND_2}) {
        while (!ConstItemPvpGetItem(row).fileId) ++row;
        Put(GmCtlItemImageProc({style, {std::exchange(row, row + 5), GM_CTL_ITEM_TYPE_PVP}}),
            {std::exchange(x, x + 70), 100}, {62, 76});
    }
    x = 4;
    for (const auto& [count, key] :
         {std::pair<uint32_t, uint32_t>{1, '1'}, {7, '0'}, {10, KEY_F1}, {250, KEY_F1 + 11}, {12345, 0}}) {
        const FrameId slot = Put(GmCtlItemImageProc({GM_CTL_ITEM_STYLE_COUNT, {1, GM_CTL_ITEM_TYPE_UNLOCK}}),
                                 {std::exchange(x, x + 70), 10}, {62, 76});
        FrameSendMsg(slot, GM_CTL_ITEM_MSG_SET_COUNT, count);
        FrameSendMsg(slot, GM_CTL_ITEM_MSG_SET_LABEL, key);
    }
    Put(GmCtlItemImageProc(), {x, 10}, {62, 76});
    constexpr uint32_t UNTIL_ALL_HAVE_APPEARED = 90;
    return {UNTIL_ALL_HAVE_APPEARED, [] {
                ModelUpdate(GALLERY_FRAME_MS / 1000.0f);
                CpsUpdatePending();
                GrTextureFinishLoads();
            }};
}
