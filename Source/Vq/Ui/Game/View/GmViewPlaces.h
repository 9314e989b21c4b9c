// Places windows that the player hasn't placed: as near to their form's place as possible, without covering
// the HUD, other windows, or the agent whom the player talks to. A window that the player moves is left alone
// from then on.
#pragma once

#include <optional>

#include "Base/Rtl/Array.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Layout/FrameRect.h"

struct GmView;

// An area that a window shouldn't cover, and how important that is.
struct GmObstacle {
    RectF rect;
    float weight;
};

class CGmViewPlaces {
public:
    explicit CGmViewPlaces(const GmView& view) : m_view(view) {}

    // Places a child that has opened. A guest opens by itself and soon closes, so it makes way for other
    // windows.
    void Add(uint32_t code, bool isGuest = false);
    // To be called in each frame, and in each layout of the view.
    void Update();
    void Arrange(Coord2f viewSize);
    // To be called when the view has lost its children. Windows that come back with the next view get their
    // places again.
    void End();

private:
    struct Window {
        RectF GetRect() const;

        uint32_t code;
        FrameId frame;
        bool isGuest;
        uint32_t openedMs;
        std::optional<Coord2f> lastCorner;  // the top left one, with y down
        bool isNextPage = false;            // the next page of a conversation, which stays at that corner
        bool isWaiting = true;              // for a place
        bool isPlacedByPlayer = false;
        FramePlacement placement = {};  // the placement that it was given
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
    uint32_t m_roundsLeft = 0;  // layouts left in this step for windows that have no size yet
    FrameId m_party;
    uint32_t m_partyOpenedMs = 0;
    RectF m_partyRect = {};
};
