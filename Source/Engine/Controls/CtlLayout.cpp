#include "Engine/Controls/CtlLayout.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"

namespace {

constexpr uint32_t CONSUME = FRAME_MARGINS_CONSUME_X | FRAME_MARGINS_CONSUME_Y;

struct Axis {
    uint32_t lowEdge, highEdge, fill, consume;
    float Coord2f::*length;
    float RectF::*low;
    float RectF::*high;
    float FrameInsets::*lowSpacing;
    float FrameInsets::*highSpacing;

    uint32_t GetEdge(uint32_t flags) const { return flags & (lowEdge | highEdge); }
    // At the edge that the flags name, if they consume on this axis.
    void Consume(float amount, uint32_t flags, RectF& margins) const {
        if (flags & consume && GetEdge(flags)) FrameMarginsShrink(amount, GetEdge(flags), margins);
    }
};
constexpr Axis X = {FRAME_MARGINS_LEFT, FRAME_MARGINS_RIGHT, FRAME_MARGINS_FILL_X, FRAME_MARGINS_CONSUME_X,
                    &Coord2f::x,        &RectF::x0,          &RectF::x1,           &FrameInsets::left,
                    &FrameInsets::right};
constexpr Axis Y = {FRAME_MARGINS_BOTTOM, FRAME_MARGINS_TOP, FRAME_MARGINS_FILL_Y, FRAME_MARGINS_CONSUME_Y,
                    &Coord2f::y,          &RectF::y0,        &RectF::y1,           &FrameInsets::bottom,
                    &FrameInsets::top};
constexpr Axis AXES[] = {X, Y};

uint32_t MakeMarginFlags(ECtlPlace x, ECtlPlace y, bool consume) {
    constexpr uint32_t horizontal[] = {X.lowEdge | X.consume, FRAME_MARGINS_CENTER, X.highEdge | X.consume,
                                       X.fill | X.consume};
    constexpr uint32_t vertical[] = {Y.highEdge | Y.consume, FRAME_MARGINS_CENTER, Y.lowEdge | Y.consume,
                                     Y.fill | Y.consume};
    ASSERT(x <= PLACE_FILL && y <= PLACE_FILL);
    return (horizontal[x] | vertical[y]) & (consume ? ~0u : ~CONSUME);
}

// A node uses room up only along its parent's axis.
uint32_t Restrict(uint32_t flags, uint32_t along) { return flags & (~CONSUME | along); }

Coord2f Deduct(Coord2f size, Coord2f part) {
    return {std::max(size.x - part.x, 0.0f), std::max(size.y - part.y, 0.0f)};
}

void TakeNearSpacing(const Axis& axis, const FrameInsets& spacing, uint32_t flags, RectF& margins) {
    if (!(flags & axis.highEdge)) FrameMarginsShrink(spacing.*axis.lowSpacing, axis.lowEdge, margins);
    if (!(flags & axis.lowEdge)) FrameMarginsShrink(spacing.*axis.highSpacing, axis.highEdge, margins);
}

// What doesn't consume gives its near spacing back instead.
void TakeFarSpacing(const Axis& axis, const FrameInsets& spacing, uint32_t flags, const RectF& before,
                    RectF& margins) {
    axis.Consume(flags & axis.lowEdge ? spacing.*axis.highSpacing : spacing.*axis.lowSpacing, flags, margins);
    if (flags & axis.consume) return;
    margins.*axis.low = before.*axis.low;
    margins.*axis.high = before.*axis.high;
}

FrameLength GetRule(float dim, EDimsType type, bool fills, float spacing) {
    if (dim == 0) return {};
    if (type == DIMS_EXACT && !fills) return FrameExactly(dim);
    return type == DIMS_AT_LEAST ? FrameAtLeast(dim) : FrameAtMost(std::max(dim - spacing, 0.0f));
}

void FitBox(const Axis& axis, uint32_t flags, float length, RectF& box) {
    if (flags & axis.fill) return;
    float &low = box.*axis.low, &high = box.*axis.high;
    if (!(flags & axis.lowEdge)) low = flags & axis.highEdge ? high - length : (low + high - length) / 2;
    high = low + length;
}

}  // namespace

namespace Ui {

CLayout::SizeNode& CLayout::SizeNode::SetDims(Coord2f dims, EDimsType type) {
    m_dims = dims;
    m_dimsType = type;
    return *this;
}

CLayout::SizeNode& CLayout::SizeNode::SetSpacing(const FrameInsets& spacing) {
    m_spacing = spacing;
    return *this;
}

CLayout::SizeNode& CLayout::SizeNode::SetKeepWhenHidden(bool keep) {
    m_keepsWhenHidden = keep;
    return *this;
}

Coord2f CLayout::SizeNode::Limit(Coord2f size) const {
    if (m_dimsType != DIMS_AT_MOST) return size;
    return {m_dims.x ? std::min(size.x, m_dims.x) : size.x, m_dims.y ? std::min(size.y, m_dims.y) : size.y};
}

CLayout::SizeNode& CLayout::Add(SizeNode::EType type, ECtlPlace x, ECtlPlace y, bool consume) {
    const bool isGroup = type == SizeNode::ROW || type == SizeNode::COLUMN;
    ASSERT(m_openGroups || (isGroup && m_nodes.empty()));
    SizeNode& node = m_nodes.emplace_back();
    node.m_type = type;
    node.m_marginFlags = MakeMarginFlags(x, y, consume);
    node.m_end = m_nodes.size();
    return node;
}

CLayout::SizeNode& CLayout::Fill(SizeNode& group, const std::function<void()>& build) {
    ++m_openGroups;
    build();
    --m_openGroups;
    group.m_end = m_nodes.size();
    return group;
}

CLayout::SizeNode& CLayout::Column(ECtlPlace x, ECtlPlace y, const std::function<void()>& build,
                                   bool consume) {
    return Fill(Add(SizeNode::COLUMN, x, y, consume), build);
}

CLayout::SizeNode& CLayout::Row(ECtlPlace x, ECtlPlace y, const std::function<void()>& build, bool consume) {
    return Fill(Add(SizeNode::ROW, x, y, consume), build);
}

CLayout::SizeNode& CLayout::AddChild(uint32_t childCode, ECtlPlace x, ECtlPlace y, bool consume) {
    SizeNode& node = Add(SizeNode::CHILD, x, y, consume);
    node.m_childCode = childCode;
    return node;
}

void CLayout::AddSpace(float size, ECtlPlace x, ECtlPlace y) {
    ASSERT(x != PLACE_FILL && y != PLACE_FILL);
    Add(SizeNode::SPACE, x, y, true).m_space = size;
}

// None unless it takes part.
FrameId CLayout::FindChild(const SizeNode& node) const {
    if (node.m_type != SizeNode::CHILD) return {};
    const FrameId child = FrameGetChild(m_frame, node.m_childCode);
    return child && (node.m_keepsWhenHidden || FrameIsShown(child)) ? child : FrameId();
}

void CLayout::Place(RectF& margins) const {
    ASSERT(m_frame && MathRectIsValid(margins));
    if (!m_nodes.empty()) PlaceNode(0, margins, Y.consume);
}

void CLayout::PlaceNode(size_t index, RectF& margins, uint32_t along) const {
    const SizeNode& node = m_nodes[index];
    const FrameId child = FindChild(node);
    if (node.m_type == SizeNode::CHILD && !child) return;

    const uint32_t flags = Restrict(node.m_marginFlags, along);
    const RectF before = margins;
    for (const Axis& axis : AXES) TakeNearSpacing(axis, node.m_spacing, flags, margins);
    if (child) {
        const Coord2f spacing = node.GetSpacing();
        FrameMarginsPlace(child, flags, margins,
                          {GetRule(node.m_dims.x, node.m_dimsType, flags & X.fill, spacing.x),
                           GetRule(node.m_dims.y, node.m_dimsType, flags & Y.fill, spacing.y)});
    } else if (node.m_type == SizeNode::SPACE) {
        for (const Axis& axis : AXES) axis.Consume(node.m_space, flags, margins);
    } else {
        PlaceGroup(index, flags, before.Size(), margins);
    }
    for (const Axis& axis : AXES) TakeFarSpacing(axis, node.m_spacing, flags, before, margins);
}

void CLayout::PlaceGroup(size_t index, uint32_t flags, Coord2f available, RectF& margins) const {
    const SizeNode& group = m_nodes[index];
    const uint32_t along = group.m_type == SizeNode::ROW ? X.consume : Y.consume;
    const Coord2f size = Deduct(MeasureNode(index, available, along), group.GetSpacing());

    RectF box = margins;
    for (const Axis& axis : AXES) FitBox(axis, flags, size.*axis.length, box);
    for (size_t i = index + 1; i < group.m_end; i = m_nodes[i].m_end) PlaceNode(i, box, along);
    for (const Axis& axis : AXES) axis.Consume(size.*axis.length, flags, margins);
}

Coord2f CLayout::Measure(Coord2f maximum) const {
    ASSERT(m_frame);
    if (m_nodes.empty()) return {};
    if (maximum.x == 0) maximum.x = FRAME_LENGTH_UNBOUNDED;
    if (maximum.y == 0) maximum.y = FRAME_LENGTH_UNBOUNDED;
    return MeasureNode(0, maximum, Y.consume);
}

Coord2f CLayout::MeasureNode(size_t index, Coord2f maximum, uint32_t along) const {
    const SizeNode& node = m_nodes[index];
    const FrameId child = FindChild(node);
    if (node.m_type == SizeNode::CHILD && !child) return {};

    const Coord2f exact = node.m_dimsType == DIMS_EXACT ? node.m_dims : Coord2f{};
    if (exact.x && exact.y) return exact + node.GetSpacing();
    maximum = node.Limit(maximum);
    Coord2f room = Deduct({exact.x ? exact.x : maximum.x, exact.y ? exact.y : maximum.y}, node.GetSpacing());

    Coord2f size = {};
    if (child) {
        size = FrameMeasure(child, room);
    } else if (node.m_type == SizeNode::SPACE) {
        const Axis& axis = along == X.consume ? X : Y;
        if (axis.GetEdge(node.m_marginFlags)) size.*axis.length = node.m_space;
    } else {
        size = MeasureGroup(index, room);
    }

    for (const Axis& axis : AXES) {
        float& length = size.*axis.length;
        if (exact.*axis.length) length = exact.*axis.length;
        if (node.m_dimsType == DIMS_AT_LEAST) length = std::max(length, node.m_dims.*axis.length);
        length += node.GetSpacing().*axis.length;
        if (room.*axis.length == 0 && !(exact.*axis.length)) length = maximum.*axis.length;
    }
    return size;
}

Coord2f CLayout::MeasureGroup(size_t index, Coord2f& room) const {
    const SizeNode& group = m_nodes[index];
    const Axis& along = group.m_type == SizeNode::ROW ? X : Y;
    const Axis& across = group.m_type == SizeNode::ROW ? Y : X;
    Coord2f size = {};
    for (size_t i = index + 1; i < group.m_end; i = m_nodes[i].m_end) {
        const Coord2f wanted = MeasureNode(i, room, along.consume);
        const Coord2f granted = {std::min(wanted.x, room.x), std::min(wanted.y, room.y)};
        size.*across.length = std::max(size.*across.length, granted.*across.length);
        if (!(m_nodes[i].m_marginFlags & CONSUME)) continue;
        size.*along.length += granted.*along.length;
        room.*along.length -= granted.*along.length;
    }
    return size;
}

}  // namespace Ui

std::shared_ptr<const Ui::CLayout> CtlInstance::GetLayout() {
    if (!m_layout) {
        auto layout = std::make_shared<Ui::CLayout>(m_frame);
        BuildLayout(*layout);
        m_layout = std::move(layout);
    }
    return m_layout;
}

void CtlInstance::RebuildLayout() {
    m_layout.reset();
    FrameInvalidateSize(m_frame);
    FrameInvalidateLayout(m_frame);
}

void CtlInstance::OnFrameLayout(const FrameMsgLayout& layout) {
    RectF margins = {0, 0, layout.size.x, layout.size.y};
    GetLayout()->Place(margins);
    CFrameClass::OnFrameLayout(layout);
}

void CtlInstance::OnFrameMeasure(Coord2f available, Coord2f& desired) {
    if (GetLayout()->IsEmpty()) return CFrameClass::OnFrameMeasure(available, desired);
    PassOn();
    CFrameClass::OnFrameMeasure(available, desired);
    if (const Coord2f size = GetLayout()->Measure(available); size != Coord2f{}) desired = size;
}
