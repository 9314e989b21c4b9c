// Lays a frame's children out in rows and columns. The layout names them by their codes, so it is built once
// and children may come, go and hide afterwards. Most classes get one by deriving from CtlInstance:
//
//     void BuildLayout(Ui::CLayout& layout) override {
//         layout.Column(PLACE_CENTER, PLACE_TOP, [&] {
//             layout.AddChild(QUESTION).SetSpacing({10, 10, 10, 10});
//             layout.AddChild(YES, PLACE_FILL).SetDims({150, 0}, DIMS_AT_LEAST);
//         });
//     }
#pragma once

#include <deque>

#include "Engine/Frame/FrameClass.h"

// Where a node goes on one axis. What is centred uses no room up on that axis.
enum ECtlPlace : uint8_t {
    PLACE_LEFT = 0,
    PLACE_TOP = 0,
    PLACE_CENTER = 1,
    PLACE_RIGHT = 2,
    PLACE_BOTTOM = 2,
    PLACE_FILL = 3,
};
enum EDimsType : uint8_t { DIMS_AT_MOST, DIMS_AT_LEAST, DIMS_EXACT };

namespace Ui {

class CLayout {
public:
    // A node of the layout, valid until the layout is cleared.
    class SizeNode {
    public:
        // A length of 0 sets no limit.
        SizeNode& SetDims(Coord2f dims, EDimsType type);
        SizeNode& SetSpacing(const FrameInsets& spacing);
        // Otherwise a hidden child takes no room, and neither does its spacing.
        SizeNode& SetKeepWhenHidden(bool keep = true);

    private:
        friend class CLayout;
        enum EType : uint8_t { COLUMN, CHILD, SPACE, ROW };

        Coord2f Limit(Coord2f size) const;
        Coord2f GetSpacing() const {
            return {m_spacing.left + m_spacing.right, m_spacing.bottom + m_spacing.top};
        }

        EType m_type = CHILD;
        EDimsType m_dimsType = DIMS_AT_MOST;
        bool m_keepsWhenHidden = false;
        uint32_t m_marginFlags = 0;
        uint32_t m_childCode = 0;
        float m_space = 0;
        size_t m_end = 0;  // the index after its last descendant
        Coord2f m_dims = {};
        FrameInsets m_spacing = {};
    };

    explicit CLayout(FrameId frame = {}) : m_frame(frame) {}
    void SetFrame(FrameId frame) { m_frame = frame; }

    // One row or column holds all other nodes. Those that `build` adds are its own. A node that doesn't
    // consume leaves its room to the next one too.
    SizeNode& Column(ECtlPlace x, ECtlPlace y, const std::function<void()>& build, bool consume = true);
    SizeNode& Row(ECtlPlace x, ECtlPlace y, const std::function<void()>& build, bool consume = true);
    SizeNode& AddChild(uint32_t childCode, ECtlPlace x = PLACE_LEFT, ECtlPlace y = PLACE_TOP,
                       bool consume = true);
    void AddSpace(float size, ECtlPlace x = PLACE_LEFT, ECtlPlace y = PLACE_TOP);
    void Clear() { m_nodes.clear(); }
    bool IsEmpty() const { return m_nodes.empty(); }

    // The margins come back used up.
    void Place(RectF& margins) const;
    // A length of 0 is no limit.
    Coord2f Measure(Coord2f maximum) const;

private:
    SizeNode& Add(SizeNode::EType type, ECtlPlace x, ECtlPlace y, bool consume);
    SizeNode& Fill(SizeNode& group, const std::function<void()>& build);
    FrameId FindChild(const SizeNode& node) const;

    // `along` is the consume flag for the axis of the node's parent.
    void PlaceNode(size_t index, RectF& margins, uint32_t along) const;
    void PlaceGroup(size_t index, uint32_t flags, Coord2f available, RectF& margins) const;
    Coord2f MeasureNode(size_t index, Coord2f maximum, uint32_t along) const;
    Coord2f MeasureGroup(size_t index, Coord2f& room) const;

    FrameId m_frame;
    std::deque<SizeNode> m_nodes;  // each before its descendants
    uint32_t m_openGroups = 0;
};

}  // namespace Ui

// A class with a layout. That is built when the frame is first measured or laid out.
class CtlInstance : public CFrameClass {
public:
    virtual void BuildLayout(Ui::CLayout&) {}

    void OnFrameLayout(const FrameMsgLayout& layout) override;
    // Where the layout needs no room, the answer of the classes below stands.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override;

protected:
    // Has it built anew.
    void RebuildLayout();

private:
    std::shared_ptr<const Ui::CLayout> GetLayout();

    // Shared with the calls that walk it, since a child's handler may ask for a new one.
    std::shared_ptr<Ui::CLayout> m_layout;
};
