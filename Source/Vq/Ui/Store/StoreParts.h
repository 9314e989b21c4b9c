// Small controls that the store's pages share. On the interactive thread.
//
//     FrameAddClass(Create(LIST, StoreCartListProc()), StorePanelFrameProc());
//     Create(PRICE, StorePriceProc(cart.GetLinePrice(item)), FRAME_STYLE_MEASURED);
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Store/StoreMsg.h"

constexpr float STORE_FADE_SECONDS = 0.25f;
constexpr float STORE_TOP_BAR_HEIGHT = 105;

// Flags for CFrameMargins::Place.
constexpr uint32_t STORE_TOP_LEFT = FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y;
constexpr uint32_t STORE_BOTTOM_LEFT = FRAME_MARGINS_BOTTOM | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y;
constexpr uint32_t STORE_BOTTOM_RIGHT = FRAME_MARGINS_BOTTOM | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_Y;
constexpr uint32_t STORE_FROM_RIGHT = FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;

// The base of the store's classes.
class CStorePanel : public CUiPanel {
protected:
    float GetHalfLine() const { return FrameGetFontHeight(m_frame) / 2; }
    // Lets the gamepad's cursor reach a frame that handles presses itself.
    void MakeGamepadTarget() const;
};

void StorePlayClick();
// Whether the art that pages draw without waiting has been downloaded. Requests what is missing.
bool StoreRequestArt();

// The upper left `share` of a picture, stretched over the frame. Empty until the picture's file is there.
struct StorePicture {
    FileId file = 0;
    Coord2f size = {};  // desired by the frame
    Coord2f share = {1, 1};
};
extern const TFrameProc<StorePicture> StorePictureProc;
inline constexpr TFrameMsg<StorePicture> STORE_PICTURE_MSG_SET;
FrameRecipe StoreDivider();

// Classes to be put on top of a frame: a page's border, and a border that is visible only under the pointer.
extern const TFrameProc<> StorePanelFrameProc, StoreHoverFrameProc;
constexpr uint32_t STORE_PANEL_SOLID = 0x1;  // class flag for a panel that covers others

constexpr uint32_t STORE_BAND_HEIGHT = 24;
void StoreDrawBand(FrameId frame, const RectF& rect, uint32_t layer);

// A price in the player's currency, or in both possible ones while his is unknown.
extern const TFrameProc<std::optional<StorePrice>> StorePriceProc;
inline constexpr TFrameMsg<StorePrice> STORE_PRICE_MSG_SET;
CodedView StoreEncodeAmount(float amount, uint32_t currency);

// A button with an emblem beside its caption. It notifies on the press, not on the release.
enum EStoreEmblem : uint8_t {
    STORE_EMBLEM_CHAPTERS,  // categories' emblems stand before the caption, and show only when selected
    STORE_EMBLEM_LEAVE,
    STORE_EMBLEM_CART,
    STORE_EMBLEM_CHECKOUT,
    STORE_EMBLEM_EXTRAS,
    STORE_EMBLEMS,
};
struct StoreTabButton {
    TextId caption;
    EStoreEmblem emblem;
};
extern const TFrameProc<StoreTabButton> StoreTabButtonProc;
inline constexpr TFrameNotify<> STORE_BUTTON_NOTIFY_PRESSED;
inline constexpr TFrameMsg<> STORE_BUTTON_MSG_PRESS;
inline constexpr TFrameMsg<bool> STORE_BUTTON_MSG_GLOW;
inline constexpr TFrameMsg<bool> STORE_BUTTON_MSG_SELECT;

// A spring between 0 and 1 that comes to rest, so that the page needs no more layouts.
class CStoreSlide {
public:
    explicit CStoreSlide(float smoothSeconds) : m_spring{smoothSeconds, 0, 0, 0} {}

    float Get() const { return m_spring.value; }
    bool IsOpening() const { return m_spring.target != 0; }
    void Open(bool open) { m_spring.target = open; }
    // Returns whether the value has changed.
    bool Step(float seconds);

private:
    TSpringDamp<float> m_spring;
};
