#include "Engine/Map/Sight/SightBloat.h"

#include <deque>
#include <map>

#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr uint32_t UNWRITTEN = ~0u;
constexpr size_t LEAF_SIZE = 5;

struct Model {
    StModel solids;
    TArray<Coord3f> corners;  // empty when it can't be used
    uint32_t byteOffset = UNWRITTEN;
};

struct Placement {
    Model* model;
    StTransform worldToModel;
    uint32_t key;
    RectF bounds;
    uint32_t index = UNWRITTEN;
};

struct Node {
    RectF rect;
    uint32_t depth;
    std::array<Node*, 2> children{};
    TArray<Placement*> placements{};
    uint32_t byteOffset = 0;

    bool SplitsX() const { return depth % 2 == 0; }
    float GetSplit() const { return SplitsX() ? (rect.x0 + rect.x1) / 2 : (rect.y0 + rect.y1) / 2; }
};

float GetArea(const RectF& rect) { return rect.Width() * rect.Height(); }

// None for one that squashes the model flat, or mirrors it.
std::optional<StTransform> Invert(const StTransform& transform) {
    constexpr float LEAST_VOLUME = 1e-8f;
    const auto& [a, b, c] = transform.rows;
    const Coord3f bc = MathCross(b.normal, c.normal), ca = MathCross(c.normal, a.normal),
                  ab = MathCross(a.normal, b.normal);
    const float volume = MathDot(a.normal, bc);
    if (!(volume > LEAST_VOLUME)) return {};
    StTransform inverse = {{{{{bc.x, ca.x, ab.x}, 0}, {{bc.y, ca.y, ab.y}, 0}, {{bc.z, ca.z, ab.z}, 0}}}};
    for (Plane& row : inverse.rows) {
        row.normal *= 1 / volume;
        row.d = -MathDot(row.normal, {a.d, b.d, c.d});
        if (!StIsFinite(row)) return {};
    }
    return inverse;
}

Model MakeModel(StModel solids) {
    Model model = {std::move(solids), {}};
    for (StSolid& solid : model.solids) {
        solid.flags &= ST_SOLID_FLAGS;
        if (solid.planes.Count() > ST_MAX_PLANES || !std::ranges::all_of(solid.planes, StIsFinite)) return {};
        const TArray<StCorner> corners = StFindCorners(solid);
        if (corners.IsEmpty()) return {};
        for (const StCorner& corner : corners) model.corners.Add(corner.position);
    }
    return model;
}

class CBuilder {
public:
    explicit CBuilder(const StBloatInputs& inputs) : m_inputs(inputs), m_nodes{{inputs.mapRect, 0}} {}

    void Add(const StBuildPlacement& source);
    void Write(ByteWriter& writer);

private:
    Model& GetModel(const FilePath& path);
    void Insert(Node& node, Placement& placement);
    void Split(Node& node);
    void HandDown(Node& node, Placement& placement);
    TArray<Node*> LayOutNodes();
    static void WriteModel(Model& model, ByteWriter& block);

    const StBloatInputs& m_inputs;
    std::map<FilePath, Model> m_models;
    std::deque<Placement> m_placements;
    std::deque<Node> m_nodes;
};

Model& CBuilder::GetModel(const FilePath& path) {
    const auto [entry, isNew] = m_models.try_emplace(path.ToLower());
    if (isNew) entry->second = MakeModel(m_inputs.readSolids(path));
    return entry->second;
}

void CBuilder::Add(const StBuildPlacement& source) {
    if (source.propFlags & ST_PROP_FLAG_NO_SIGHT) return;
    Model& model = GetModel(source.model);
    const StTransform modelToWorld = source.GetModelToWorld();
    const std::optional<StTransform> worldToModel = Invert(modelToWorld);
    if (model.corners.IsEmpty() || !worldToModel) return;

    RectF bounds = MATH_RECT_NONE;
    for (const Coord3f& corner : model.corners) {
        const Coord3f p = modelToWorld.Apply(corner);
        bounds = MathRectUnion(bounds, Coord2f{p.x, p.y});
    }
    m_placements.push_back({&model, *worldToModel, source.key, bounds});
    Insert(m_nodes[0], m_placements.back());
}

void CBuilder::Insert(Node& node, Placement& placement) {
    const bool isCrowded =
        node.children[0] || (node.placements.Count() >= LEAF_SIZE && node.depth < ST_MAX_DEPTH);
    if (!isCrowded || !(GetArea(placement.bounds) <= GetArea(node.rect) / 4)) {
        node.placements.Add(&placement);
        return;
    }
    if (!node.children[0]) Split(node);
    HandDown(node, placement);
}

void CBuilder::Split(Node& node) {
    RectF low = node.rect, high = node.rect;
    (node.SplitsX() ? low.x1 : low.y1) = (node.SplitsX() ? high.x0 : high.y0) = node.GetSplit();
    node.children[0] = &m_nodes.emplace_back(Node{low, node.depth + 1});
    node.children[1] = &m_nodes.emplace_back(Node{high, node.depth + 1});
    for (Placement* placement : std::exchange(node.placements, {})) HandDown(node, *placement);
}

void CBuilder::HandDown(Node& node, Placement& placement) {
    const RectF& bounds = placement.bounds;
    const bool isLow = (node.SplitsX() ? bounds.x0 : bounds.y0) < node.GetSplit();
    const bool isHigh = !isLow || (node.SplitsX() ? bounds.x1 : bounds.y1) > node.GetSplit();
    if (isLow) Insert(*node.children[0], placement);
    if (isHigh) Insert(*node.children[1], placement);
}

// Depth first, the high side before the low one.
TArray<Node*> CBuilder::LayOutNodes() {
    TArray<Node*> order;
    uint32_t byteOffset = 0;
    for (TArray<Node*> stack = {&m_nodes[0]}; !stack.IsEmpty();) {
        Node* node = stack.Pop();
        order.Add(node);
        node->byteOffset = byteOffset;
        byteOffset += uint32_t(sizeof(StNodeRecord) + node->placements.Count() * sizeof(uint32_t));
        if (node->children[0]) stack.Append(node->children);
    }
    return order;
}

void CBuilder::WriteModel(Model& model, ByteWriter& block) {
    model.byteOffset = uint32_t(block.Position());
    TArray<uint32_t> offsets;
    offsets.SetCount(model.solids.Count());
    MsWriteList<uint32_t>(block, offsets);
    for (size_t i = 0; i < model.solids.Count(); ++i) {
        block.Patch(model.byteOffset + (1 + i) * sizeof(uint32_t), uint32_t(block.Position()));
        block.Write(model.solids[i].flags);
        MsWriteList<uint32_t>(block, model.solids[i].planes);
    }
}

// Placements and models stand in the order in which the nodes first name them.
void CBuilder::Write(ByteWriter& writer) {
    ByteWriter nodes, placements, models;
    for (const Node* node : LayOutNodes()) {
        const auto getOffset = [](const Node* child) { return child ? child->byteOffset : 0; };
        nodes.Write(StNodeRecord{{getOffset(node->children[0]), getOffset(node->children[1])},
                                 node->GetSplit(),
                                 uint32_t(node->placements.Count())});
        for (Placement* placement : node->placements) {
            if (placement->model->byteOffset == UNWRITTEN) WriteModel(*placement->model, models);
            if (placement->index == UNWRITTEN) {
                placement->index = uint32_t(placements.Position() / sizeof(StPlacement));
                placements.Write(
                    StPlacement{placement->model->byteOffset, placement->worldToModel, placement->key});
            }
            nodes.Write(placement->index);
        }
    }
    MsChunkWrite(MAP_STAGE_BLOAT, writer, ST_TAG_NODES, nodes.Bytes());
    MsChunkWrite(MAP_STAGE_BLOAT, writer, ST_TAG_PLACEMENTS, placements.Bytes());
    MsChunkWrite(MAP_STAGE_BLOAT, writer, ST_TAG_MODELS, models.Bytes());
}

}  // namespace

StTransform StBuildPlacement::GetModelToWorld() const {
    const auto makeRow = [&](const Coord3f& v, float offset) {
        return Plane{Coord3f{-v.x, v.y, -v.z} * scale, offset};
    };
    return {
        {makeRow(MathCross(forward, up), position.x), makeRow(forward, position.y), makeRow(up, position.z)}};
}

Result<void> StBloat(const StBloatInputs& inputs, std::span<const std::byte> stripped, ByteWriter& bloated) {
    ByteCursor cursor(stripped);
    TRY(MsReadSignature<uint32_t>(cursor, ST_CHUNK_MAGIC, ST_CHUNK_VERSION));
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, MS_TAG_END));
    CBuilder builder(inputs);
    for (const StBuildPlacement& placement : inputs.placements) builder.Add(placement);
    MsWriteSignature<uint32_t>(bloated, ST_CHUNK_MAGIC, ST_CHUNK_VERSION);
    builder.Write(bloated);
    MsChunkWrite(MAP_STAGE_BLOAT, bloated, MS_TAG_END);
    return {};
}
