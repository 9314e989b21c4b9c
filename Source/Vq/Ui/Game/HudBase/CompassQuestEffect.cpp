#include "Vq/Ui/Game/HudBase/CompassQuestEffect.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/HudBase/Assets.h"

namespace {

struct Vertex {
    Coord3f position;
    Coord2f texture;
};
constexpr uint16_t INDICES[] = {0, 2, 1, 0, 3, 2, 4, 6, 5, 4, 7, 6};

class CQuestEffect final : public CFrameClass {
    struct Shared {
        HGrMaterial material = GrMaterialCreate({{GrTextureCreateFromFile(PICTURE_QUEST_RINGS, 0),
                                                  GR_TEXOP_ADD_ALPHA, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}},
                                                GR_MATERIAL_INTERFACE);
    };

public:
    void OnFrameCreate(float size) {
        m_size = size;
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
        GrDynasetSetIndices(m_rings, INDICES);
        m_model = GrBuildModel(m_rings, FrameGetShared<Shared>().material, GR_MODEL_LAYER_INTERFACE);
        Step(0);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_CLIENT))
            FrameAddModels(m_frame, {&m_model, 1}, FRAME_CONTENT_CLIENT);
    }

    void OnFramePrepare(float seconds) override {
        constexpr float DURATION = 1;
        m_elapsed += seconds;
        if (m_elapsed > DURATION) return FrameDestroy(m_frame);
        Step(seconds);
    }

private:
    void Step(float seconds) {
        constexpr float SMALLEST = 0.0001f, EDGE = 0.1f;
        m_scale.target = m_elapsed < 0.5f ? 1 : SMALLEST;
        m_scale.Step(seconds);
        const float opacity = std::min({m_elapsed / EDGE, 1.0f, (1 - m_elapsed) / EDGE});
        constexpr uint32_t ORANGE = 0x00FF8019, FULL_ALPHA = 216;
        GrModelSetColor(m_model, static_cast<uint32_t>(opacity * FULL_ALPHA) << 24 | ORANGE);

        const Coord2f middle = FrameGetPosSize(m_frame).size * 0.5f;
        const std::span vertices = GrDynasetLockVertices<Vertex>(m_rings, 8);
        PlaceRing(vertices.first(4), middle, m_size * m_scale.value, 0.9f * MATH_PI * m_elapsed);
        PlaceRing(vertices.last(4), middle, m_size * m_scale.value * 1.65f, -1.5f * MATH_PI * m_elapsed);
        const float reach = m_size * 2.5f;
        GrDynasetUnlockVertices(m_rings, {middle.x - reach, middle.y - reach, 0},
                                {middle.x + reach, middle.y + reach, 0});
    }
    static void PlaceRing(std::span<Vertex> ring, Coord2f middle, float radius, float clockwise) {
        constexpr Coord2f CORNERS[] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
        const float sine = std::sin(clockwise), cosine = std::cos(clockwise);
        for (size_t i = 0; i < ring.size(); ++i) {
            const Coord2f corner = CORNERS[i];
            const Coord2f turned = {corner.x * cosine + corner.y * sine, corner.y * cosine - corner.x * sine};
            const Coord2f at = middle + turned * radius;
            ring[i] = {{at.x, at.y, 0}, {(corner.x + 1) / 2, (corner.y + 1) / 2}};
        }
    }

    const HGrDynaset m_rings = GrDynasetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1));
    HGrModel m_model;
    float m_size = 0, m_elapsed = 0;
    TSpringDamp<float> m_scale{0.5f, 0.0001f, 0, 0};
};

}  // namespace

constinit const TFrameProc<float> CompassQuestEffectProc = FrameProcOf<CQuestEffect>("CompassQuestEffect");
