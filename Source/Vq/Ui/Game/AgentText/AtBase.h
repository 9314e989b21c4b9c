// What all texts over agents share: finding their agent on the screen, staying inside the view, and the
// mouse. Rectangles are in the view's coordinates.
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AgentText/At.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"

enum EAtAnchor : uint8_t { AT_ANCHOR_FEET, AT_ANCHOR_BODY, AT_ANCHOR_HEAD, AT_ANCHOR_ABOVE_NAME };
// The first two stack, each among itself.
enum EAtGroup : uint8_t { AT_GROUP_AVOID, AT_GROUP_EDGE, AT_GROUP_FLOAT, AT_GROUPS };

// As much of a vertex as these texts need.
struct AtVertex {
    Coord3f position;
    Coord2f uv;
};

class CAtText : public CUiPanel {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_HIDDEN;
        return {};
    }

    void OnFrameDestroy() override;
    void OnFrameNotify(FrameNotifyMsg&) override { m_epoch.reset(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override;
    void OnFrameMouseFocus(bool isOver) override;
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override;

    // In each frame: where its main line would like to be. Nothing, and it is hidden, while it has no place.
    virtual std::optional<RectF> Locate(float seconds);
    // Then, where that has come to lie.
    virtual void Place(const RectF& line);

protected:
    // From here on it takes part in AtUpdate.
    void Attach(AgentId agent, EAtAnchor anchor, EAtGroup group);
    // The oldest first. There are gaps where some have just gone.
    static std::span<CAtText* const> GetGroup(EAtGroup group);
    void InvalidateSize();
    // Whether a wall hides the agent.
    bool IsBehindWall();
    // Whether a title or a notice for the player stands there now.
    bool IsUnderCaption() const;

    // The frame's size, and that of its main line, which lies at the top and is all that others avoid.
    struct Sizes {
        Coord2f frame, line;
    };
    virtual Sizes Measure();
    // Of the frame, were it to hold just that.
    static Coord2f Pad(Coord2f size) { return size + Coord2f{3, 3}; }

    AgentId m_agent = 0;
    Coord2f m_anchor = {};  // where the agent was seen last
    Coord2f m_offset = {};  // from there to the middle of the main line

private:
    AgentId FindMeant(Coord2f point) const;

    std::optional<Coord2f> Project() const;

    EAtAnchor m_anchorKind = AT_ANCHOR_FEET;
    EAtGroup m_group = AT_GROUP_AVOID;
    Sizes m_sizes = {};
    std::optional<uint32_t> m_epoch;  // of the layout for which the sizes hold
    RectF m_placed = {};
    std::optional<uint32_t> m_lookedMs;  // when it has looked for a wall
    bool m_isBehindWall = false;
};
