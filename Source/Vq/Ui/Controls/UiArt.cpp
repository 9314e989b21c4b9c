#include "Vq/Ui/Controls/UiArt.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Ui/ControlArt/Assets.h"
#include "Vq/Ui/Controls/IUiSkin.h"

namespace {

class CPanel final : public CUiSkin {
public:
    void OnFrameGetInsets(FrameInsets& insets) override { Answer(insets, {8, 10, 16, 14}); }
    void OnFrameHitTest(const FrameMsgHitTest&, uint32_t&) override { Stop(); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            AddThirds(update.frameRect, PICTURE_ORNATE_PANEL, FRAME_CONTENT_BACKGROUND);
    }
};

class CBullet final : public CUiSkin {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const float x = update.frameRect.x0, y = update.frameRect.y1;
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, {x - 16, y - 12, x, y + 4}, {PICTURE_BULLET, GR_TEXOP_ADD_ALPHA},
                        FRAME_CONTENT_BACKGROUND);
    }
};

class CImageBtn final : public CUiSkin {
    enum EImage : uint32_t { NORMAL, LIT, DISABLED };

public:
    static FrameRecipe Base() { return CtlBtnProc(); }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { Answer(desired, {32, 16}); }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        const bool isLit = IsHovered() || CtlBtnIsChecked(m_frame) || CtlBtnIsPushed(m_frame);
        const EImage image = !IsEnabled() ? DISABLED : isLit ? LIT : NORMAL;
        Answer(model,
               FrameAddImage(m_frame, draw.rect, UiArtGetImages<PICTURE_IMAGE_BUTTON>(), image, draw.layer));
    }
};

}  // namespace

constinit const TFrameProc<> UiArtPanelProc = FrameProcOf<CPanel>("UiArtPanel");
constinit const TFrameProc<> UiArtBulletProc = FrameProcOf<CBullet>("UiArtBullet");
constinit const TFrameProc<> UiArtImageBtnProc = FrameProcOf<CImageBtn>("UiArtImageBtn");

HFrameImageList UiArtCreateImageList(const PictureAsset& picture) {
    return FrameImageListCreateFromArt({}, picture.cellDims, picture.dims, picture,
                                       picture.cells.x * picture.cells.y);
}

HGrModel UiArtDrawBanner(FrameId frame, float width, uint32_t layer) {
    return FrameAddArt(frame, {0, 0, width, PICTURE_BANNER.dims.y}, PICTURE_BANNER, layer);
}

HGrModel UiArtDrawHighlight(FrameId frame, const RectF& rect, uint32_t layer, bool isSelected,
                            bool isHighlighted) {
    if (!isSelected && !isHighlighted) return nullptr;
    const PictureAsset& art = !isSelected     ? PICTURE_HIGHLIGHT_HOVERED
                              : isHighlighted ? PICTURE_HIGHLIGHT_BOTH
                                              : PICTURE_HIGHLIGHT_SELECTED;
    return FrameAddArtFrameThirds(frame, UiRectGrow(rect, 2), art, layer);
}

HGrModel UiArtDrawStrip(FrameId frame, Coord2f size, uint32_t layer) {
    constexpr float width = PICTURE_STRIP.dims.x, height = PICTURE_STRIP.dims.y, fullCap = 384;
    const float cap = std::min(fullCap, size.x / 2), top = FrameSnapToPixel(size.y);
    // The right cap is the left one mirrored. The column where the caps end is stretched between them.
    const std::pair<float, float> columns[] = {
        {0, 0.5f / width}, {cap, cap / width}, {size.x - cap, cap / width}, {size.x, 0}};
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    // The picture's lowest row is stretched down to the frame's lower edge.
    const std::pair<float, float> rows[] = {{top, 0.5f / height},
                                            {top - height, 1 - 0.5f / height},
                                            {std::min(top - height, 0.0f), 1 - 0.5f / height}};
    TArray<Vertex> vertices;
    for (const auto& [x, u] : columns)
        for (const auto& [y, v] : rows) vertices.Add({{x, y, 0}, {u, v}});
    TArray<uint16_t> indices;
    for (const uint16_t corner : {0, 1, 3, 4, 6, 7})
        for (const uint16_t step : {0, 3, 4, 0, 4, 1}) indices.Add(corner + step);
    const HGrModel model =
        UiArtBuildModel(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices),
                        UiArtCreateMaterial(UiArtLoadTexture(PICTURE_STRIP)));
    FrameAddModels(frame, {&model, 1}, layer);
    return model;
}

HGrGeoset UiArtBuildQuadGeoset(Coord2f size, std::span<const RectF> texRects) {
    TArray<float> vertices;
    for (const bool isTop : {true, false})
        for (const bool isRight : {false, true}) {
            for (const float value : {isRight ? size.x : 0, isTop ? size.y : 0, 0.0f}) vertices.Add(value);
            for (const RectF& tex : texRects) {
                vertices.Add(isRight ? tex.x1 : tex.x0);
                vertices.Add(isTop ? tex.y0 : tex.y1);
            }
        }
    constexpr uint16_t indices[] = {0, 1, 2, 1, 3, 2};
    return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(static_cast<uint32_t>(texRects.size())),
                          std::span<const std::byte>(std::as_bytes(std::span(vertices))), indices);
}

HGrTexture UiArtLoadTexture(const FilePath& file, uint32_t textureFlags) {
    return GrTextureCreateFromFile(file, textureFlags | GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS);
}

HGrMaterial UiArtCreateMaterial(const HGrTexture& texture, uint32_t tintFlag) {
    return GrMaterialCreate({{texture, GR_TEXOP_BLEND, tintFlag | GR_TEXFLAG_CLAMP}}, GR_MATERIAL_INTERFACE);
}

HGrModel UiArtBuildModel(const HGrGeoset& geoset, const HGrMaterial& material) {
    return GrBuildModel(geoset, material, GR_MODEL_LAYER_INTERFACE);
}
