#include "Engine/Gr/Texture/GrTextureSheet.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Pool.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Texture/GrTextureData.h"

namespace {

// A rectangle that is free, taken, or cut in two.
struct Node {
    Node* parent = nullptr;
    Node* child[2] = {};
    bool isUsed = false;
    TRect<uint32_t> rect;

    bool IsFree() const { return !isUsed && !child[0]; }
};

class Tree {
public:
    explicit Tree(Coord2u dims) : m_totalTexels(dims.x * dims.y), m_freeTexels(m_totalTexels) {
        m_root.rect = {0, 0, dims.x, dims.y};
    }
    ~Tree() { FreeChildren(m_root); }

    uint32_t GetFreeTexels() const { return m_freeTexels; }

    Node* Place(Coord2u dims) {
        Node* node = m_freeTexels < dims.x * dims.y ? nullptr : Find(&m_root, dims);
        if (!node) return nullptr;
        node->isUsed = true;
        m_freeTexels -= dims.x * dims.y;
        return node;
    }

    // Free neighbours become one again.
    void Free(Node* node) {
        if (node->isUsed) m_freeTexels += node->rect.Width() * node->rect.Height();
        node->isUsed = false;
        while (Node* parent = node->parent) {
            if (!parent->child[0]->IsFree() || !parent->child[1]->IsFree()) return;
            FreeChildren(*parent);
            node = parent;
        }
    }

    bool CanFit(Coord2u dims) {
        const uint32_t texels = dims.x * dims.y;
        if (m_freeTexels < texels) return false;
        if (texels >= m_totalTexels / 4) return true;
        Node* node = Find(&m_root, dims);
        if (node) Free(node);
        return node;
    }

private:
    Node* Find(Node* node, Coord2u dims) {
        if (node->child[0]) {
            // Rows of equal height fill up first.
            const int first = dims.y == node->child[0]->rect.Height() ? 0 : 1;
            Node* found = Find(node->child[first], dims);
            return found ? found : Find(node->child[1 - first], dims);
        }
        if (node->isUsed || node->rect.Width() < dims.x || node->rect.Height() < dims.y) return nullptr;
        while (node->rect.Width() != dims.x || node->rect.Height() != dims.y) node = Split(*node, dims);
        return node;
    }

    Node* Split(Node& node, Coord2u dims) {
        const bool isFirstChild = node.parent && node.parent->child[0] == &node;
        const bool byWidth = dims.y == node.rect.Height() || (isFirstChild && dims.x != node.rect.Width());
        for (Node*& child : node.child) {
            child = m_nodes.Alloc();
            child->parent = &node;
            child->rect = node.rect;
        }
        if (byWidth)
            node.child[0]->rect.x1 = node.child[1]->rect.x0 = node.rect.x0 + dims.x;
        else
            node.child[0]->rect.y1 = node.child[1]->rect.y0 = node.rect.y0 + dims.y;
        return node.child[0];
    }

    void FreeChildren(Node& node) {
        for (Node*& child : node.child) {
            if (!child) continue;
            FreeChildren(*child);
            m_nodes.Free(std::exchange(child, nullptr));
        }
    }

    Node m_root;
    CPool<Node> m_nodes;
    const uint32_t m_totalTexels;
    uint32_t m_freeTexels;
};

}  // namespace

class CGrTextureSheet final : public CHandleObject {
public:
    CGrTextureSheet(Coord2u dims, EGrFormat format, uint32_t flags) : m_tree(std::make_shared<Tree>(dims)) {
        m_texture = flags & DDI_TEXTURE_RENDER_TARGET ? GrTextureCreateRenderTarget(dims, format)
                                                      : GrTextureCreateEmpty(format, dims, 0, flags);
    }

    std::optional<GrSheetPlace> Place(Coord2u dims) {
        Node* node = m_tree->Place(dims);
        if (!node) return {};
        // The rectangle may outlive the sheet, so it holds on to the tree.
        const auto release = [tree = m_tree, node] { tree->Free(node); };
        return GrSheetPlace{HandleCreate<CGrTexture>(HandleGetObject(m_texture)->GetDataRef(), release),
                            node->rect};
    }
    Tree& GetTree() { return *m_tree; }
    const HGrTexture& GetTexture() const { return m_texture; }

private:
    const std::shared_ptr<Tree> m_tree;
    HGrTexture m_texture;
};

static CGrTextureSheet& Get(const HGrTextureSheet& sheet) {
    ASSERT(sheet);
    return *HandleGetObject(sheet);
}

HGrTextureSheet GrTextureSheetCreate(Coord2u dims) {
    return GrTextureSheetCreate(dims, GR_FORMAT_ARGB8888, DDI_TEXTURE_RENDER_TARGET);
}

HGrTextureSheet GrTextureSheetCreate(Coord2u dims, EGrFormat format, uint32_t flags) {
    ASSERT(PropIsInteractive());
    return HandleCreate<CGrTextureSheet>(dims, format, flags);
}

std::optional<GrSheetPlace> GrTextureSheetAlloc(const HGrTextureSheet& sheet, Coord2u dims) {
    return Get(sheet).Place(dims);
}

std::optional<GrSheetPlace> GrTextureSheetPlace(const HGrTextureSheet& sheet, Coord2u dims,
                                                const ImgConstView& image) {
    ASSERT(dims.x <= image.dims.x && dims.y <= image.dims.y);
    ASSERT(!HandleGetObject(GrTextureSheetGetTexture(sheet))->GetData().IsRenderTarget());
    auto place = Get(sheet).Place(dims);
    if (place)
        IGrTextureBlt(HandleGetObject(place->texture)->GetData(), {place->rect.x0, place->rect.y0}, image,
                      {0, 0, dims.x, dims.y}, 0);
    return place;
}

bool GrTextureSheetCanFit(const HGrTextureSheet& sheet, Coord2u dims) {
    return Get(sheet).GetTree().CanFit(dims);
}
bool GrTextureSheetIsFull(const HGrTextureSheet& sheet) { return !Get(sheet).GetTree().GetFreeTexels(); }
HGrTexture GrTextureSheetGetTexture(const HGrTextureSheet& sheet) { return Get(sheet).GetTexture(); }
