// The base of all texts over agents: it finds the agent on the screen, keeps the text inside the view, and
// handles the mouse. Rectangles are in the view's coordinates.
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/AgentText/At.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"

enum EAtAnchor : uint8_t { AT_ANCHOR_FEET, AT_ANCHOR_BODY, AT_ANCHOR_HEAD, AT_ANCHOR_ABOVE_NAME };
// Texts of AT_GROUP_AVOID are stacked among each other, and so are those of AT_GROUP_EDGE.
enum EAtGroup : uint8_t { AT_GROUP_AVOID, AT_GROUP_EDGE, AT_GROUP_FLOAT, AT_GROUPS };

// A vertex of these texts.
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

    // Called in each frame: the wanted place of the text's main line. Returns nothing, and hides the text,
    // while it has no place.
    virtual std::optional<RectF> Locate(float seconds);
    // Called after Locate, with the main line's final place.
    virtual void Place(const RectF& line);

protected:
    // Has AtUpdate place the text from now on.
    void Attach(AgentId agent, EAtAnchor anchor, EAtGroup group);
    // The group's texts, the oldest first. Null for one that has just gone.
    static std::span<CAtText* const> GetGroup(EAtGroup group);
    void InvalidateSize();

    // The size of the frame and of its main line, which lies at the top. Other texts avoid only the main
    // line.
    struct Sizes {
        Coord2f frame, line;
        float below = 0;  // the height of what hangs below the main line
    };
    virtual Sizes Measure();
    // The size of a frame that holds only a line of this size.
    static Coord2f Pad(Coord2f size) { return size + Coord2f{3, 3}; }

    AgentId m_agent = 0;
    Coord2f m_anchor = {};  // where the agent was last seen
    Coord2f m_offset = {};  // from m_anchor to the middle of the main line

private:
    std::optional<Coord2f> Project() const;

    EAtAnchor m_anchorKind = AT_ANCHOR_FEET;
    EAtGroup m_group = AT_GROUP_AVOID;
    Sizes m_sizes = {};
    std::optional<uint32_t> m_epoch;  // the layout epoch for which m_sizes holds
    RectF m_placed = {};
};
