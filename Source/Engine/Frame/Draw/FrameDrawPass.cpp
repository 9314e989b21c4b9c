// Frames of one level that share a viewport make a batch. It is drawn slot by slot: first each frame's lowest
// layer that has models, then each one's next. So a hundred rows of a list take a few render calls.
//
// The commands hold ids and own their models, so handlers that run between them may destroy what they like.
#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrRender.h"

namespace {

// A frame is drawn in three parts, which are clipped differently.
struct Part {
    uint32_t firstLayer, endLayer;
};
constexpr Part PARTS[] = {{FRAME_CONTENT_BACKGROUND, FRAME_CONTENT_CLIENT},
                          {FRAME_CONTENT_CLIENT, FRAME_CONTENT_TOP},
                          {FRAME_CONTENT_TOP, FRAME_CONTENT_LAYERS}};

struct Member {
    Frame* frame;  // batches are filled only while the order stands
    Part layers;
};

struct Batch {
    TArray<Member> members;
    std::array<TArray<HGrModel>, FRAME_CONTENT_LAYERS> slots;
    uint32_t slotCount = 0;
    bool isStale = false;
};

struct Command {
    enum EKind : uint8_t { BATCH, DIM, RENDER_3D };
    EKind kind;
    RectF viewport;  // fractions of the screen
    uint32_t batch;
    FrameId frame;
};

struct Cache {
    bool isValid = false;
    TArray<Command> commands;
    TArray<Batch> batches;  // those from batchCount on are kept for their memory
    uint32_t batchCount = 0;
    TArray<uint32_t> staleBatches;
} s_cache;
uint32_t s_commandsNumber = 0;

RectF ToViewport(const RectF& area) {
    const Coord2f low = FrameNormalizePoint({area.x0, area.y0}),
                  high = FrameNormalizePoint({area.x1, area.y1});
    return {low.x, low.y, high.x, high.y};
}

// A frame that has never had a model for a part leaves the viewport alone.
bool HasPart(const Frame& frame, const Part& part) {
    const size_t layerCount = frame.content.layers.Count();
    return layerCount >= part.firstLayer ||
           (part.firstLayer == FRAME_CONTENT_CLIENT && frame.HasStyle(FRAME_STYLE_RENDER_3D));
}

uint32_t GetSlot(const FrameContent& content, uint32_t layer) {
    uint32_t slot = 0;
    for (uint32_t below = 0; below < layer; ++below) slot += !content.layers[below].models.IsEmpty();
    return slot;
}

void Empty(Batch& batch) {
    for (uint32_t slot = 0; slot < batch.slotCount; ++slot) batch.slots[slot].Clear();
    batch.slotCount = 0;
    batch.isStale = false;
}

void Fill(uint32_t index) {
    Batch& batch = s_cache.batches[index];
    Empty(batch);
    for (const auto& [frame, layers] : batch.members) {
        FrameContent& content = frame->content;
        for (uint32_t i = layers.firstLayer; i < std::min<size_t>(layers.endLayer, content.layers.Count());
             ++i) {
            FrameLayer& layer = content.layers[i];
            layer.count = static_cast<uint32_t>(layer.models.Count());
            if (!layer.count) continue;
            layer.slot = GetSlot(content, i);
            layer.offset = static_cast<uint32_t>(batch.slots[layer.slot].Count());
            batch.slots[layer.slot].Append(layer.models);
            batch.slotCount = std::max(batch.slotCount, layer.slot + 1);
        }
    }
}

void MarkStale(uint32_t batch) {
    if (batch != FrameContent::NOT_DRAWN && !std::exchange(s_cache.batches[batch].isStale, true))
        s_cache.staleBatches.Add(batch);
}

class CBuilder {
public:
    void Add(Frame& frame) {
        FrameContent& content = frame.content;
        if (content.drawLevel != m_level) Flush();
        m_level = content.drawLevel;
        content.commandsNumber = s_commandsNumber;
        content.batches.fill(FrameContent::NOT_DRAWN);

        const RectF visibleArea = IFrameRectVisibleArea(frame), clip = IFrameClipRectSnapped(frame);
        for (size_t i = 0; i < std::size(PARTS); ++i) {
            const Part& part = PARTS[i];
            const bool isClient = IFrameContentIsClientLayer(part.firstLayer);
            const RectF& area = isClient ? clip : visibleArea;
            if (MathRectIsEmpty(area) || (area != m_area && !HasPart(frame, part))) continue;
            if (area != m_area) Flush();
            m_area = area;
            if (i == 0 && frame.HasStyle(FRAME_STYLE_MODAL)) AddCommand(Command::DIM, frame.id);
            if (isClient && frame.HasStyle(FRAME_STYLE_RENDER_3D)) AddCommand(Command::RENDER_3D, frame.id);
            AddMember(frame, part);
            content.batches[i] = s_cache.batchCount;
        }
    }

    void Flush() {
        if (!std::exchange(m_isOpen, false)) return;
        AddCommand(Command::BATCH, {});
        Fill(s_cache.batchCount++);
    }

private:
    void AddCommand(Command::EKind kind, FrameId frame) const {
        s_cache.commands.Add({kind, ToViewport(m_area), s_cache.batchCount, frame});
    }

    void AddMember(Frame& frame, const Part& part) {
        if (s_cache.batchCount == s_cache.batches.Count()) s_cache.batches.Emplace();
        TArray<Member>& members = s_cache.batches[s_cache.batchCount].members;
        if (!std::exchange(m_isOpen, true)) members.Clear();
        if (!members.IsEmpty() && members.Top().frame == &frame &&
            members.Top().layers.endLayer == part.firstLayer)
            members.Top().layers.endLayer = part.endLayer;
        else
            members.Add({&frame, part});
    }

    uint32_t m_level = 0;
    RectF m_area = {};
    bool m_isOpen = false;
};

void Update() {
    if (std::exchange(s_cache.isValid, true)) {
        for (const uint32_t batch : s_cache.staleBatches) Fill(batch);
    } else {
        ++s_commandsNumber;
        s_cache.commands.Clear();
        const uint32_t usedBefore = std::exchange(s_cache.batchCount, 0);
        CBuilder builder;
        for (Frame* frame : IFrameDrawGetOrder()) builder.Add(*frame);
        builder.Flush();
        for (uint32_t i = s_cache.batchCount; i < usedBefore; ++i) Empty(s_cache.batches[i]);
    }
    s_cache.staleBatches.Clear();
}

uint32_t GetBatch(const FrameContent& content, uint32_t layer) {
    return content.batches[(layer >= PARTS[1].firstLayer) + (layer >= PARTS[2].firstLayer)];
}

// Whether each layer has as many models as its batch has of it.
bool HasSameShape(const FrameContent& content) {
    return std::ranges::all_of(content.layers,
                               [](const FrameLayer& it) { return it.models.Count() == it.count; });
}

}  // namespace

void IFrameDrawInvalidateCommands() { s_cache.isValid = false; }

void IFrameDrawOnModelsChange(Frame& frame) {
    const FrameContent& content = frame.content;
    if (!s_cache.isValid || frame.isDead || content.commandsNumber != s_commandsNumber) return;
    for (uint32_t i = 0; i < content.layers.Count(); ++i)
        if (!content.layers[i].models.IsEmpty() && GetBatch(content, i) == FrameContent::NOT_DRAWN)
            return IFrameDrawInvalidateCommands();

    if (!HasSameShape(content)) {
        for (const uint32_t batch : content.batches) MarkStale(batch);
        return;
    }
    for (uint32_t i = 0; i < content.layers.Count(); ++i)
        if (const FrameLayer& layer = content.layers[i]; layer.count)
            std::ranges::copy(layer.models,
                              &s_cache.batches[GetBatch(content, i)].slots[layer.slot][layer.offset]);
}

void IFrameDrawPass(float seconds) {
    Update();
    constexpr RectF ALL = {0, 0, 1, 1};
    std::optional<RectF> current;
    for (const Command& command : s_cache.commands) {
        const auto setViewport = [&] {
            if (std::exchange(current, command.viewport) != command.viewport)
                GrDeviceSetViewport(command.viewport);
        };
        const auto render = [&](std::span<const HGrModel> models) {
            if (models.empty()) return;
            setViewport();
            GrDeviceRenderModels(models, GR_RENDER_ANY_ORDER);
        };
        Frame* frame = IFrameFind(command.frame);
        if (command.kind == Command::BATCH) {
            const Batch& batch = s_cache.batches[command.batch];
            for (uint32_t slot = 0; slot < batch.slotCount; ++slot) render(batch.slots[slot]);
        } else if (command.kind == Command::DIM) {
            if (frame && frame->content.dim) render({&frame->content.dim, 1});
        } else if (frame && !frame->HasState(FRAME_STATE_NO_RENDER_3D)) {
            setViewport();
            IFrameSend(*frame, FRAME_MSG_RENDER_3D, {seconds, command.viewport});
            current.reset();
        }
    }
    GrDeviceSetViewport(ALL);
}

void IFrameDrawFreeCommands() { s_cache = {}; }
