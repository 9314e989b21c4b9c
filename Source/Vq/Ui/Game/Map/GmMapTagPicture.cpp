#include "Vq/Ui/Game/Map/GmMapTagPicture.h"

#include "Base/Rtl/Random.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstTabard.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"

namespace {

constexpr float DIM = 0.2f, BRIGHT = 0.5f, SECONDS_TO_BRIGHTEN = 0.2f, SECONDS_TO_DIM = 1.1f;

// The size of an image, and where its middle is.
GmMapTagArt GetShape(const GmMapTagImage& image) {
    if (image.kind == MAP_TAG_EMBLEM) return {{}, {24, 24}, {}, {12, 12}};
    if (image.kind == MAP_TAG_UNKNOWN) return {{}, {64, 64}, {}, {32, 32}};
    return *image.art;
}

HGrMaterial MakeTagMaterial(const HGrTexture& texture, EGrTexOp op = GR_TEXOP_BLEND,
                            uint32_t flags = GR_TEXFLAG_CLAMP) {
    return GrMaterialCreate({{texture, op, GR_TEXFLAG_FADED | flags}}, GR_MATERIAL_INTERFACE);
}

void ShowCell(FrameId frame, const GmMapTagImage& image, const HGrMaterial& material) {
    const Coord2u cells = image.art->picture.cells;
    const Coord2f size = {1 / float(cells.x), 1 / float(cells.y)},
                  position = {float(image.cell % cells.x) * size.x, float(image.cell / cells.x) * size.y};
    CtlImgSetTexture(frame, {material, image.art->size, size, position});
}

// Shows a guild's emblem, nearly white. Emblems are stored on their side, as capes need them.
void ShowEmblem(FrameId frame, uint32_t emblem, float brightness) {
    const FileId file = ConstGuildGetEmblem(emblem);
    if (!file) return CtlImgSetTexture(frame, {});
    const HGrTexture texture = GrTextureCreateFromFile(file, GR_TEXTURE_ENABLE_MODIFICATION);
    GrTextureUnpack(texture);
    GrTextureAdjust(texture, {.brightness = brightness, .saturation = 0});
    CtlImgSetTexture(frame, {MakeTagMaterial(texture, GR_TEXOP_BLEND, GR_TEXFLAG_TRANSFORM)});
    const CtlImgTexTransform upright = {0, {{0, -1, 0, 0}, {1, 0, 0, 0}, {0, 0, 1, 0}}};
    CtlImgSetTexTransforms(frame, {&upright, 1});
}

class CTagPicture final : public CFrameClass {
    enum { BRIGHTEN, DIM_AGAIN };  // timers

public:
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (uint32_t i = 0; i < m_shown.images.Count(); ++i) {
            const GmMapTagArt shape = GetShape(m_shown.images[i]);
            FrameSetPosSize(Child(i), layout.size * 0.5f - shape.middle, shape.size);
        }
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = GetSize(); }

    // Pulsing images, which mark unfinished missions, brighten quickly and dim slowly.
    void OnFrameTimer(const FrameMsgTimer& timer) override {
        const bool brightens = timer.code == BRIGHTEN;
        const float seconds = brightens ? SECONDS_TO_BRIGHTEN : SECONDS_TO_DIM;
        for (uint32_t i = 0; i < m_shown.images.Count(); ++i)
            if (m_shown.images[i].pulses)
                FrameFadeOpacity(Child(i), brightens ? DIM : BRIGHT, brightens ? BRIGHT : DIM, seconds);
        FrameSetTimer(m_frame, brightens ? DIM_AGAIN : BRIGHTEN, seconds);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MAP_TAG_PICTURE_MSG_SHOW, [&](const GmMapTagPicture& picture) { Show(picture); });
    }

private:
    void Show(const GmMapTagPicture& picture) {
        const Coord2f oldSize = GetSize();
        const bool wasPulsing = Pulses();
        const GmMapTagPicture old = std::exchange(m_shown, picture);
        const size_t count = picture.images.Count(), oldCount = old.images.Count();
        const bool hasOldHolder = picture.faction == old.faction && picture.emblem == old.emblem;
        for (uint32_t i = 0; i < count; ++i) {
            const bool isOld = i < oldCount && picture.images[i] == old.images[i];
            if (isOld && (hasOldHolder || picture.images[i].kind == MAP_TAG_ART)) continue;
            if (i >= oldCount) FrameSetLayer(FrameIgnoreMouse(Create(i, CtlImgProc())), int32_t(i));
            ShowImage(Child(i), picture.images[i]);
        }
        for (size_t i = count; i < oldCount; ++i) FrameDestroy(Child(uint32_t(i)));
        if (Pulses() != wasPulsing) StartPulse();
        if (GetSize() != oldSize) FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    void ShowImage(FrameId frame, const GmMapTagImage& image) const {
        FrameSetOpacity(frame, image.pulses ? DIM : 1);
        switch (image.kind) {
            case MAP_TAG_ART: {
                const HGrTexture texture =
                    GrTextureCreateFromFile(image.art->picture, GR_TEXTURE_FULL_DETAIL);
                const EGrTexOp op = image.art->isGlow ? GR_TEXOP_ADD_ALPHA : GR_TEXOP_BLEND;
                return ShowCell(frame, image, MakeTagMaterial(texture, op));
            }
            case MAP_TAG_HOLDER: {
                const HGrTexture texture =
                    GrTextureCreateFromFile(image.art->picture, GR_TEXTURE_ENABLE_MODIFICATION);
                GrTextureAdjust(texture,
                                ConstColorGetAgentColorRecord(GmMapFactionColorIndex(m_shown.faction)));
                return ShowCell(frame, image, MakeTagMaterial(texture));
            }
            case MAP_TAG_EMBLEM: return ShowEmblem(frame, m_shown.emblem, image.cell ? 0.9f : 0.7f);
            case MAP_TAG_UNKNOWN:
                return CtlImgSetTexture(frame, {GrBuildColorMaterial(image.cell ? 0xFFFF00FF : 0xFFB000B0,
                                                                     GR_MATERIAL_INTERFACE)});
        }
    }

    Coord2f GetSize() const {
        Coord2f size = {};
        for (const GmMapTagImage& image : m_shown.images) {
            const GmMapTagArt shape = GetShape(image);
            size = {std::max(size.x, shape.size.x - shape.empty.left - shape.empty.right),
                    std::max(size.y, shape.size.y - shape.empty.bottom - shape.empty.top)};
        }
        return size;
    }

    bool Pulses() const { return std::ranges::any_of(m_shown.images, &GmMapTagImage::pulses); }
    void StartPulse() {
        FrameKillTimer(m_frame, BRIGHTEN);
        FrameKillTimer(m_frame, DIM_AGAIN);
        // Each tag begins at a random moment, so that they don't all blink in step.
        if (Pulses())
            FrameSetTimer(m_frame, BRIGHTEN, RandomGetFloat() * (SECONDS_TO_BRIGHTEN + SECONDS_TO_DIM));
    }

    GmMapTagPicture m_shown;  // each image is the child with its index
};

}  // namespace

constinit const TFrameProc<> GmMapTagPictureProc = FrameProcOf<CTagPicture>("GmMapTagPicture");
