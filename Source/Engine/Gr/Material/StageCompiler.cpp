#include "Engine/Gr/Material/StageCompiler.h"

#include <bit>

#include "Base/Rtl/Math.h"

namespace {

constexpr EGrTexOp s_reverse[GR_TEXOP_FIRST_EFFECT] = {
    GR_TEXOP_LOAD,
    GR_TEXOP_ALPHA_TEST_REVERSED,
    GR_TEXOP_ALPHA_TEST_LOW_REVERSED,
    GR_TEXOP_ADD,
    GR_TEXOP_ADD_ALPHA_REVERSED,
    GR_TEXOP_ADD_DEST_ALPHA_REVERSED,
    GR_TEXOP_ADD_SMOOTH,
    GR_TEXOP_BLEND_REVERSED,
    GR_TEXOP_BLEND_INVERSE_REVERSED,
    GR_TEXOP_BLEND_COLOR_INVERSE,
    GR_TEXOP_BLEND_COLOR,
    GR_TEXOP_ADD_INVERSE_ALPHA,
    GR_TEXOP_PREMULTIPLIED,
    GR_TEXOP_MODULATE,
    GR_TEXOP_MODULATE_2X,
    GR_TEXOPS,
};

bool CheckLoadOp(EGrTexOp op) { return op <= GR_TEXOP_ALPHA_TEST_LOW; }
// Layers with one of these may follow each other in one pass.
bool IsGroupOp(EGrTexOp op) {
    return op == GR_TEXOP_ADD || op == GR_TEXOP_ADD_ALPHA || op == GR_TEXOP_ADD_SMOOTH ||
           op == GR_TEXOP_MODULATE;
}
bool IsPlainGroupOp(EGrTexOp op) { return op == GR_TEXOP_ADD || op == GR_TEXOP_MODULATE; }
// A pass that ends with one of these needs its texture's alpha at the end.
bool IsAlphaBound(EGrTexOp op) {
    return GrTexOpReverse(op) >= GR_TEXOP_FIRST_EFFECT || op == GR_TEXOP_PREMULTIPLIED ||
           op == GR_TEXOP_ADD_INVERSE_ALPHA;
}

EGrTexOp ArgumentOp(uint32_t flags) {
    if (flags & GR_TEXFLAG_ADD_ARG) return GR_TEXOP_ADD;
    if (flags & GR_TEXFLAG_DXTL) return GR_TEXOP_BLEND;
    if (flags & GR_TEXFLAG_MODULATE_ARG) return GR_TEXOP_MODULATE;
    if (flags & GR_TEXFLAG_MODULATE_2X_ARG) return GR_TEXOP_MODULATE_2X;
    return GR_TEXOPS;
}

// One bit for each layer of the group that still has to come into a pass.
struct Group {
    size_t length = 0;
    bool isBrokenOff = false;  // by a layer that wants a pass of its own
    uint32_t texture = 0;
    uint32_t identity = 0;
    uint32_t argument = 0;
    uint32_t nonCommutative = 0;  // whose argument must come before all others; at most one

    bool IsEmpty() const { return !(texture | identity | argument); }
    void Remove(uint32_t layer) {
        const uint32_t others = ~(1u << layer);
        texture &= others, identity &= others, argument &= others, nonCommutative &= others;
    }
};

class Compiler {
public:
    Compiler(std::span<const GrStageLayer> layers, std::span<const uint32_t> stageCounts)
        : m_layers(layers), m_stageCounts(stageCounts) {}

    std::optional<GrCompiledPass> Run() {
        while (m_base < m_layers.size()) {
            Group group = FindGroup();
            if (!m_isValid) return {};
            if (!m_stage) m_loadOp = m_layers[m_base].op;
            m_reversedOp = GR_TEXOP_LOAD;
            while (!group.IsEmpty()) {
                const Group before = group;
                if (!m_stage) LoadFirst(group);
                AddLayer(group);
                AddArgument(group);
                if (!m_isValid) return {};
                if (IsPassFull(group)) {
                    if (EndPass(group)) return GrCompiledPass{std::move(m_stages), m_isLast};
                } else if (group.texture == before.texture && group.identity == before.identity &&
                           group.argument == before.argument) {
                    return {};  // nothing fits, and nothing ever will
                }
            }
            m_base += group.length;
        }
        return GrCompiledPass{{}, true};
    }

private:
    const GrStageLayer& Layer(uint32_t index) const { return m_layers[m_base + index]; }
    bool HasRoom() const {
        return m_stage + 1 < m_stageCounts[m_pass];
    }  // for more than the pass's own record

    Group FindGroup() {
        Group group;
        const size_t rest = m_layers.size() - m_base;
        const uint32_t reference = CheckLoadOp(Layer(0).op) ? 1 : 0;
        for (uint32_t i = 0; i < rest; ++i) {
            const GrStageLayer& layer = Layer(i);
            if (i && layer.flags & GR_TEXFLAG_WIREFRAME) {
                group.isBrokenOff = true;
                break;
            }
            const EGrTexOp argument = ArgumentOp(layer.flags);
            const bool commutes =
                argument == GR_TEXOPS ||
                (reference < rest && argument == Layer(reference).op && IsGroupOp(argument));
            if (!commutes && (group.nonCommutative || (i && GrTexOpReverse(layer.op) == GR_TEXOPS))) break;
            if (i > reference) {
                const EGrTexOp op = Layer(reference).op;
                if (layer.op != op || !IsGroupOp(op) || (!reference && !IsPlainGroupOp(op))) break;
            }
            const uint32_t bit = 1u << i;
            if (layer.flags & GR_TEXFLAG_TEXTURE_IDENTITY) {
                m_isValid = m_isValid && argument != GR_TEXOPS;
                group.identity |= bit;
            } else {
                group.texture |= bit;
                if (argument != GR_TEXOPS) group.argument |= bit;
                if (!commutes) group.nonCommutative |= bit;
            }
            group.length = i + 1;
        }
        return group;
    }

    // A layer with an argument of its own comes first, even out of order: then the first layer's op is
    // reversed.
    void LoadFirst(Group& group) {
        const uint32_t withArgument = group.texture & group.argument;
        if (!withArgument) return;
        const uint32_t k = MathLowBitPos(group.nonCommutative ? group.nonCommutative : withArgument);
        EGrTexOp reversed = GR_TEXOP_LOAD;
        if (k && CheckLoadOp(Layer(0).op)) {
            reversed = GrTexOpReverse(Layer(k).op);
            if (reversed == GR_TEXOPS) {
                m_isValid = false;
                return;
            }
            if (reversed >= GR_TEXOP_FIRST_EFFECT && m_stageCounts[m_pass] < 2) return;
            m_reversedOp = reversed;
        }
        const EGrTexOp op = ArgumentOp(Layer(k).flags);
        const bool needsAlpha =
            (reversed != GR_TEXOP_LOAD && IsAlphaBound(reversed)) || IsAlphaBound(m_loadOp);
        Emit(k, op, needsAlpha ? op : GR_TEXOP_KEEP, true);
        group.Remove(k);
    }

    void AddLayer(Group& group) {
        const uint32_t candidates = (group.texture | group.identity) & ~group.nonCommutative;
        if (!HasRoom() || !candidates) return;
        const uint32_t k = MathLowBitPos(candidates);
        const bool hasTexture = group.texture >> k & 1;
        if (!m_stage) {
            Emit(k, GR_TEXOP_LOAD, IsAlphaBound(m_loadOp) ? GR_TEXOP_LOAD : GR_TEXOP_KEEP, hasTexture);
        } else {
            const EGrTexOp op = Layer(k).op;
            Emit(k, op == GR_TEXOP_LOAD ? m_reversedOp : op, GR_TEXOP_KEEP, hasTexture);
        }
        (hasTexture ? group.texture : group.identity) &= ~(1u << k);
    }

    void AddArgument(Group& group) {
        const uint32_t commutative = group.argument & ~group.nonCommutative;
        const bool isTextureLeft = group.texture & ~group.nonCommutative;
        if (!HasRoom() || isTextureLeft || !commutative || (m_reversedOp != GR_TEXOP_LOAD && m_stage == 1))
            return;
        const uint32_t k = MathLowBitPos(commutative);
        const EGrTexOp op = ArgumentOp(Layer(k).flags);
        if (!m_stage) {
            m_loadOp = op;
            Emit(k, GR_TEXOP_LOAD, IsAlphaBound(op) ? GR_TEXOP_LOAD : GR_TEXOP_KEEP, false);
        } else {
            Emit(k, op, GR_TEXOP_KEEP, false);
        }
        group.Remove(k);
    }

    bool IsPassFull(const Group& group) const {
        const uint32_t left = group.argument | group.texture;
        const bool isLastGroup = m_base + group.length == m_layers.size();
        return !HasRoom() || (group.nonCommutative && left == group.nonCommutative) ||
               (!CheckLoadOp(m_loadOp) && (!IsPlainGroupOp(m_loadOp) || !left)) || (isLastGroup && !left) ||
               (group.isBrokenOff && !left) || m_stickyFlags & GR_TEXFLAG_WIREFRAME;
    }

    // True when this was the pass that is wanted.
    bool EndPass(Group& group) {
        Emit(0, m_loadOp, GR_TEXOPS, false);
        group.identity &= ~1u;
        const bool isWanted = m_pass + 1 == m_stageCounts.size();
        m_isLast = !(group.argument | group.texture) && m_base + group.length == m_layers.size();
        m_stage = 0;
        m_reversedOp = GR_TEXOP_LOAD;
        m_stickyFlags &= ~GR_TEXFLAG_WIREFRAME;
        group.isBrokenOff = false;
        m_loadOp = m_layers[m_base + group.length - 1].op;
        if (isWanted) return true;
        if (m_isLast) {
            m_stages.Clear();
            return true;  // there is no such pass
        }
        ++m_pass;
        return false;
    }

    void Emit(uint32_t layer, EGrTexOp colorOp, EGrTexOp alphaOp, bool hasTexture) {
        const bool isEnd = alphaOp == GR_TEXOPS;
        const uint32_t flags = (isEnd ? 0 : Layer(layer).flags) | m_stickyFlags;
        if (m_pass + 1 == m_stageCounts.size())
            m_stages.Add({.colorOp = colorOp,
                          .alphaOp = alphaOp,
                          .texFlags = flags,
                          .texLayer = hasTexture ? static_cast<int32_t>(m_base + layer) : -1});
        ++m_stage;
        m_stickyFlags |= flags & (GR_TEXFLAG_WIREFRAME | GR_TEXFLAG_DEPTH_EQUAL);
    }

    const std::span<const GrStageLayer> m_layers;
    const std::span<const uint32_t> m_stageCounts;
    TArray<DdiStage> m_stages;
    bool m_isLast = false;
    bool m_isValid = true;

    size_t m_base = 0;  // first layer of the group
    size_t m_pass = 0;
    uint32_t m_stage = 0;
    EGrTexOp m_loadOp = GR_TEXOP_LOAD;      // how the pass will meet the frame buffer
    EGrTexOp m_reversedOp = GR_TEXOP_LOAD;  // of the layer that came before the first one
    uint32_t m_stickyFlags = 0;
};

}  // namespace

EGrTexOp GrTexOpReverse(EGrTexOp op) { return op < GR_TEXOP_FIRST_EFFECT ? s_reverse[op] : GR_TEXOPS; }

std::optional<GrCompiledPass> GrStageCompile(std::span<const GrStageLayer> layers,
                                             std::span<const uint32_t> stageCounts) {
    ASSERT(!stageCounts.empty() && stageCounts.back() >= 2);
    if (layers.empty() || layers.size() > GR_STAGE_LAYERS_MAX) return {};
    for (const GrStageLayer& layer : layers)
        if (layer.op >= GR_TEXOP_FIRST_EFFECT) return {};
    return Compiler(layers, stageCounts).Run();
}
