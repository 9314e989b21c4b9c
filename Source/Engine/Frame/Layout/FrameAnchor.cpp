#include "Engine/Frame/Layout/FrameAnchor.h"

#include <array>

#include "Base/Rtl/Math.h"
#include "Engine/Frame/IFrame.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Frame/Text/FrameTextStyle.h"

namespace {

// The area has three lanes on each axis, and so nine cells.
enum ELane { LANE_LOW, LANE_MIDDLE, LANE_HIGH };
constexpr ELane LANES[] = {LANE_LOW, LANE_MIDDLE, LANE_HIGH};

// The rules are the same across and upwards; only the flags' names differ.
struct AnchorAxis {
    uint32_t after, before, alignLow, alignHigh, fill, ignore;
    uint32_t alongside;  // the sibling is beside it on the other axis
    float Coord2f::*length;
    float RectF::*low;
    float RectF::*high;

    ELane GetLane(uint32_t flags) const {
        return flags & alignLow ? LANE_LOW : flags & alignHigh ? LANE_HIGH : LANE_MIDDLE;
    }
    float GetLength(const RectF& rect) const { return rect.*high - rect.*low; }
};
constexpr AnchorAxis ANCHOR_X = {FRAME_ANCHOR_RIGHT_OF,
                                 FRAME_ANCHOR_LEFT_OF,
                                 FRAME_ANCHOR_LEFT,
                                 FRAME_ANCHOR_RIGHT,
                                 FRAME_ANCHOR_FILL_X,
                                 FRAME_ANCHOR_IGNORE_WIDTH,
                                 FRAME_ANCHOR_ABOVE | FRAME_ANCHOR_BELOW,
                                 &Coord2f::x,
                                 &RectF::x0,
                                 &RectF::x1};
constexpr AnchorAxis ANCHOR_Y = {FRAME_ANCHOR_ABOVE,
                                 FRAME_ANCHOR_BELOW,
                                 FRAME_ANCHOR_BOTTOM,
                                 FRAME_ANCHOR_TOP,
                                 FRAME_ANCHOR_FILL_Y,
                                 FRAME_ANCHOR_IGNORE_HEIGHT,
                                 FRAME_ANCHOR_RIGHT_OF | FRAME_ANCHOR_LEFT_OF,
                                 &Coord2f::y,
                                 &RectF::y0,
                                 &RectF::y1};
constexpr const AnchorAxis* AXES[] = {&ANCHOR_X, &ANCHOR_Y};

// Where something starts that stands in the lane, when that much room is left over.
float Align(ELane lane, float spare) { return lane == LANE_LOW ? 0 : lane == LANE_HIGH ? spare : spare / 2; }

// One run over a frame's anchors.
class CAnchorRun {
public:
    CAnchorRun(Frame& frame, Coord2f area, bool isPlacing)
        : m_frame(frame),
          m_area(area),
          m_isPlacing(isPlacing),
          m_spacing(IFrameFontGet(IFrameTextStyleGet(0).fontIndex, FrameGetPixelSize()).height) {
        for (const ELane row : LANES)
            for (const ELane column : LANES)
                m_cells[row][column] = RectF::At({Align(column, area.x), Align(row, area.y)}, {});
    }

    void Run() {
        // Children's handlers may add anchors.
        for (size_t i = 0, count = m_frame.anchors.Count(); i < count && !m_frame.isDead; ++i)
            Follow(m_frame.anchors[i]);
    }

    float GetNeeded(const AnchorAxis& axis) const {
        float needed = 0;
        for (const ELane across : LANES) needed = std::max(needed, GetLineLength(axis, across));
        for (const FrameLayoutAnchor& anchor : m_frame.anchors)
            if (anchor.flags & FRAME_ANCHOR_AREA && anchor.flags & (axis.after | axis.before))
                needed = std::max(needed, GetPairLength(axis, anchor));
        return needed;
    }

private:
    struct Item {
        uint32_t childCode = 0;
        RectF rect = {};
        uint32_t cellFlags = 0;
    };

    // One anchor, and what it leans on.
    struct Step {
        uint32_t flags;
        Item sibling;
        float spacing;
    };

    // The cell of a lane, in a line that runs along the axis.
    const RectF& GetCell(const AnchorAxis& axis, ELane lane, ELane across) const {
        const bool isRow = &axis == &ANCHOR_X;
        const ELane row = isRow ? across : lane, column = isRow ? lane : across;
        return m_cells[row][column];
    }

    const Item* FindSibling(uint32_t code, size_t previousFromEnd) const {
        if (code == FRAME_ANCHOR_PREVIOUS)
            return m_items.Count() >= previousFromEnd ? &m_items[m_items.Count() - previousFromEnd] : nullptr;
        for (size_t i = m_items.Count(); i-- > 0;)
            if (m_items[i].childCode == code) return &m_items[i];
        return nullptr;
    }

    void WidenToLane(const AnchorAxis& axis, uint32_t flags, Item& sibling) const {
        const ELane lane = axis.GetLane(sibling.cellFlags);
        float low = GetCell(axis, lane, LANE_LOW).*axis.low, high = GetCell(axis, lane, LANE_LOW).*axis.high;
        for (const ELane across : LANES) {
            low = std::min(low, GetCell(axis, lane, across).*axis.low);
            high = std::max(high, GetCell(axis, lane, across).*axis.high);
        }
        if (flags & axis.after)
            sibling.rect.*axis.high = lane == LANE_HIGH ? m_area.*axis.length : high;
        else if (flags & axis.before)
            sibling.rect.*axis.low = lane == LANE_LOW ? 0 : low;
    }

    float GetRoom(const AnchorAxis& axis, const Step& step) const {
        const float area = m_area.*axis.length;
        const float low = step.sibling.rect.*axis.low, high = step.sibling.rect.*axis.high;
        if (step.flags & FRAME_ANCHOR_AREA) return area;
        if (step.flags & axis.after) return area - high - step.spacing;
        if (step.flags & axis.before) return low - step.spacing;
        if (step.flags & axis.alignLow) return area - low;
        if (step.flags & FRAME_ANCHOR_CENTER) return std::min(2 * area - (low + high), low + high);
        return step.flags & axis.alignHigh ? high : area;
    }

    Coord2f GetSize(Frame& child, const Step& step) const {
        Coord2f size = {}, available = {};
        for (const AnchorAxis* axis : AXES) {
            float &length = size.*axis->length, &room = available.*axis->length;
            room = std::min(child.IsFloating() ? 1 : GetRoom(*axis, step), m_area.*axis->length);
            if (m_isPlacing && step.flags & axis->fill) length = room;
            if (!(step.flags & axis->alongside)) continue;
            const float sibling = axis->GetLength(step.sibling.rect);
            if (step.flags & FRAME_ANCHOR_LIMIT_SIBLING) room = std::min(room, sibling);
            if (step.flags & FRAME_ANCHOR_AT_LEAST_SIBLING) room = std::max(room, sibling);
            if (step.flags & FRAME_ANCHOR_MATCH_SIBLING) length = sibling;
        }
        if (IFrameSizeHasGap(size)) {
            Coord2f offered = size;
            IFrameSizeFill(offered, available);
            IFrameSizeFill(size, IFrameMeasure(child, offered));
            child.styles |= FRAME_STYLE_MEASURED;
        }
        for (const AnchorAxis* axis : AXES) {
            float& length = size.*axis->length;
            if (step.flags & FRAME_ANCHOR_AT_LEAST_SIBLING && step.flags & axis->alongside)
                length = std::max(length, axis->GetLength(step.sibling.rect));
            if (length < 0 || (!m_isPlacing && step.flags & axis->ignore)) length = 0;
        }
        return size;
    }

    float GetPosition(const AnchorAxis& axis, const Step& step, float length) const {
        const float spare = m_area.*axis.length - length;
        const float low = step.sibling.rect.*axis.low, high = step.sibling.rect.*axis.high;
        if (step.flags & FRAME_ANCHOR_AREA) return Align(axis.GetLane(step.flags), spare);
        if (step.flags & axis.after) return high + step.spacing;
        if (step.flags & axis.before) return low - length - step.spacing;
        if (step.flags & axis.alignLow) return low;
        if (step.flags & FRAME_ANCHOR_CENTER) return (low + high - length) / 2;
        if (step.flags & axis.alignHigh) return high - length;
        return Align(axis.GetLane(step.sibling.cellFlags), spare);
    }

    void Follow(FrameLayoutAnchor anchor) {
        Frame* child = IFrameFindChild(m_frame, anchor.childCode);
        if (child && child->IsFloating() && !m_isPlacing) return;
        Step step = {anchor.flags, {}, anchor.flags & FRAME_ANCHOR_SPACING ? m_spacing : 0};
        if (const Item* sibling = FindSibling(anchor.siblingCode, 1)) {
            step.sibling = *sibling;
            if (step.flags & FRAME_ANCHOR_CELL_EDGES)
                for (const AnchorAxis* axis : AXES) WidenToLane(*axis, step.flags, step.sibling);
        }

        const bool takesRoom =
            child && !(step.flags & FRAME_ANCHOR_SKIP_HIDDEN && child->HasState(FRAME_STATE_HIDING_MASK));
        const Coord2f size = takesRoom ? GetSize(*child, step) : Coord2f{};
        Coord2f position = {GetPosition(ANCHOR_X, step, size.x), GetPosition(ANCHOR_Y, step, size.y)};
        if (child && !child->HasStyle(FRAME_STYLE_POPUP))
            position = {std::max(std::min(position.x, m_area.x - size.x), 0.0f),
                        std::max(std::min(position.y, m_area.y - size.y), 0.0f)};

        const uint32_t cellFlags = step.flags & FRAME_ANCHOR_AREA ? step.flags : step.sibling.cellFlags;
        const RectF rect = RectF::At(position, size);
        RectF& cell = m_cells[ANCHOR_Y.GetLane(cellFlags)][ANCHOR_X.GetLane(cellFlags)];
        cell = MathRectUnion(cell, rect);
        m_items.Add({anchor.childCode, rect, cellFlags});
        if (child && m_isPlacing) FrameSetPosSize(child->id, position, size);
    }

    // What stands in the middle stays there, so it needs its farther reach on both sides.
    float GetCellLength(const AnchorAxis& axis, ELane lane, const RectF& cell) const {
        if (lane != LANE_MIDDLE) return axis.GetLength(cell);
        const float center = m_area.*axis.length / 2;
        return 2 * std::max(cell.*axis.high - center, center - cell.*axis.low);
    }

    float GetLineLength(const AnchorAxis& axis, ELane across) const {
        std::array<float, 3> lengths;
        int count = 0;
        for (const ELane lane : LANES) {
            const RectF& cell = GetCell(axis, lane, across);
            lengths[lane] = GetCellLength(axis, lane, cell);
            count += !MathRectIsEmpty(cell);
        }
        if (!count) return 0;
        const auto [low, middle, high] = lengths;
        const bool hasMiddle = !MathRectIsEmpty(GetCell(axis, LANE_MIDDLE, across));
        return (hasMiddle ? middle + 2 * std::max(low, high) : low + high) +
               static_cast<float>(count - 1) * m_spacing;
    }

    // What a child in the area needs to stay clear of its sibling, whichever line that is in.
    float GetPairLength(const AnchorAxis& axis, const FrameLayoutAnchor& anchor) const {
        const Item* sibling = FindSibling(anchor.siblingCode, 2);
        if (!sibling) return 0;
        const auto getLength = [&](uint32_t flags) {
            return GetCellLength(axis, axis.GetLane(flags),
                                 m_cells[ANCHOR_Y.GetLane(flags)][ANCHOR_X.GetLane(flags)]);
        };
        const float own = getLength(anchor.flags), other = getLength(sibling->cellFlags);
        const float spacing = anchor.flags & FRAME_ANCHOR_SPACING ? m_spacing : 0;
        if (axis.GetLane(anchor.flags) == LANE_MIDDLE) return own + 2 * (spacing + other);
        if (axis.GetLane(sibling->cellFlags) == LANE_MIDDLE) return other + 2 * (spacing + own);
        return own + spacing + other;
    }

    Frame& m_frame;
    const Coord2f m_area;
    const bool m_isPlacing;
    const float m_spacing;
    RectF m_cells[3][3];  // by row and column; each grows from its point to hold what stands in it
    TArray<Item> m_items;
};

}  // namespace

Coord2f IFrameAnchorsMeasure(Frame& frame, Coord2f available) {
    CAnchorRun run(frame, available, false);
    run.Run();
    return {run.GetNeeded(ANCHOR_X), run.GetNeeded(ANCHOR_Y)};
}

void IFrameAnchorsPlace(Frame& frame) { CAnchorRun(frame, frame.rects.client.Size(), true).Run(); }

void FrameAddLayoutAnchor(FrameId frameId, uint32_t childCode, uint32_t flags, uint32_t siblingCode) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->anchors.Add(
        {childCode, frame->anchors.IsEmpty() ? flags | FRAME_ANCHOR_AREA : flags, siblingCode});
    FrameInvalidateSize(frameId);
    IFrameLayoutQueue(*frame);
}
