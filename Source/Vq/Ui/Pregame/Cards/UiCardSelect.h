// The carousel: a row of framed cards on a curved track. The player picks one with the mouse, the arrow keys
// or a gamepad. Cards flip in one after another, and the row scrolls to keep the selected one in view. On the
// interactive thread.
//
//     const FrameId cards = Create(CARDS, UiCardSelectProc({.cardSize = {0.5f, 0.5f}, .visibleCards = 5}));
//     UiCardSelectAdd(cards, {UiCardCreateMaterial(PICTURE_HARBOR)});
//     UiCardSelectSetText(cards, 0, TextEncodeId(TEXT_HARBOR));
//     notify.On(CARDS, UI_CARD_NOTIFY_SELECTED, [&](const UiCardChoice& choice) { Choose(choice.index); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

// Lengths are in units of which the frame is 2 wide at depth 0, unless the frame is too low for the cards.
struct UiCardSelectParams {
    Coord2f cardSize = {};
    float endDepth = 0;  // the track's depth at its ends; the viewer is at −1.3
    float bulge = 0;  // 1 more than `endDepth` makes the track a half circle that bends away from the viewer
    float textScale = 1;
    uint32_t visibleCards = 2;  // including the two at the ends, which are out of sight
};
extern const TFrameProc<UiCardSelectParams> UiCardSelectProc;

struct UiCardHover {
    bool isHovered;
    uint32_t index;
};
struct UiCardChoice {
    bool isActivated;  // by a double click or the gamepad, to go on with the card
    uint32_t index;
};
inline constexpr TFrameNotify<UiCardHover> UI_CARD_NOTIFY_HOVER;
inline constexpr TFrameNotify<UiCardChoice> UI_CARD_NOTIFY_SELECTED;
inline constexpr TFrameNotify<uint32_t> UI_CARD_NOTIFY_GREYED_CLICKED;

struct UiCard {
    HGrMaterial picture;
    bool isEnabled = true;
    RectF texRect = {0, 0, 1, 1};  // y0 is the picture's top
};
struct UiCardPicture {
    uint32_t index;
    HGrMaterial picture;
};
struct UiCardText {
    uint32_t index;
    CodedView text;
    bool isSideways = false;  // along the side of a narrow card
};
// Messages with an index need an existing card.
inline constexpr TFrameMsg<UiCard> UI_CARD_MSG_ADD;
inline constexpr TFrameMsg<> UI_CARD_MSG_CLEAR;
inline constexpr TFrameMsg<uint32_t> UI_CARD_MSG_DISABLE;  // if it was selected, the next one is now
inline constexpr TFrameMsg<uint32_t> UI_CARD_MSG_ENABLE;
inline constexpr TFrameMsg<FrameNothing, std::optional<uint32_t>> UI_CARD_MSG_GET_SELECTION;
inline constexpr TFrameMsg<uint32_t, bool> UI_CARD_MSG_IS_IN_VIEW;
inline constexpr TFrameMsg<> UI_CARD_MSG_RESTART_INTRO;
inline constexpr TFrameMsg<uint32_t> UI_CARD_MSG_SET_SELECTION;  // without a notification
inline constexpr TFrameMsg<UiCardPicture> UI_CARD_MSG_SET_PICTURE;
inline constexpr TFrameMsg<UiCardText> UI_CARD_MSG_SET_TEXT;
// The card's middle, in the frame's coordinates.
inline constexpr TFrameMsg<uint32_t, Coord2f> UI_CARD_MSG_GET_POINT;

inline void UiCardSelectAdd(FrameId cards, const UiCard& card) { FrameSendMsg(cards, UI_CARD_MSG_ADD, card); }
inline void UiCardSelectSetText(FrameId cards, uint32_t index, CodedView text, bool isSideways = false) {
    FrameSendMsg(cards, UI_CARD_MSG_SET_TEXT, {index, text, isSideways});
}
inline void UiCardSelectSetSelection(FrameId cards, uint32_t index) {
    FrameSendMsg(cards, UI_CARD_MSG_SET_SELECTION, index);
}
inline std::optional<uint32_t> UiCardSelectGetSelection(FrameId cards) {
    return FrameSendMsg(cards, UI_CARD_MSG_GET_SELECTION);
}

// The material for an opaque picture.
HGrMaterial UiCardCreateMaterial(const HGrTexture& texture);
HGrMaterial UiCardCreateMaterial(const FilePath& picture);
