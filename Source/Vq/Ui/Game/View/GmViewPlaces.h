// Where windows open that the player hasn't placed: as near to their form's place as there is room beside the
// HUD, the windows that are open, and whoever he talks to. He may move one at any time; from then on it is
// left alone.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Layout/FrameRect.h"

struct GmView;

// What a window had better not cover, and how much that would be missed.
struct GmObstacle {
    RectF rect;
    float weight;
};

class CGmViewPlaces {
public:
    explicit CGmViewPlaces(const GmView& view) : m_view(view) {}

    // The child has opened. A guest comes by itself and soon goes, so it makes room for the others.
    void Add(uint32_t code, bool isGuest = false);
    // Once in each frame, and in each layout of the view.
    void Update();
    void Arrange(Coord2f viewSize);
    // When the view has lost its children. Those that come back with the next one find their places again.
    void End();

private:
    struct Window {
        RectF GetRect() const;

        uint32_t code;
        FrameId frame;
        bool isGuest;
        uint32_t openedMs;
        std::optional<Coord2f> lastCorner;  // the top left one, with y down
        bool isNextPage = false;            // of a conversation: it stays at that corner
        bool isWaiting = true;              // for a place
        bool isPlacedByPlayer = false;
        FramePlacement placement = {};  // that it was given
        RectF rect = {};
    };
    struct LastPlaces;

    TArray<GmObstacle> ListObstacles(const Window& window) const;
    RectF GetSpeakerRect() const;
    Coord2f GetWish(const Window& window, Coord2f size) const;
    void Place(Window& window) const;
    void MoveOff(const Window& newcomer);

    const GmView& m_view;
    TArray<Window> m_windows;  // in the order of their opening
    // The last page of a conversation
    struct {
        AgentId speaker = 0;
        Coord2f corner = {};  // as Window::lastCorner
        uint32_t seenMs = 0;
    } m_talk;
    Coord2f m_viewSize = {};
    uint32_t m_roundsLeft = 0;  // of this step's layout, for those that have no size yet
    FrameId m_party;
    uint32_t m_partyOpenedMs = 0;
    RectF m_partyRect = {};
};
