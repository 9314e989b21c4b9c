#include "Engine/Controls/Model/Ctl3dModel.h"

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrLight.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Model/Model.h"

namespace {

constexpr float FIELD_OF_VIEW_RADIANS = MATH_PI / 6;
constexpr float FAR_DISTANCE = 1000;
constexpr uint32_t CREATE_FLAGS =
    MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_FULL_DETAIL | MODEL_CREATE_NO_TEXTURE_WAIT;

class CCtl3dModel final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_RENDER_3D;
        return {};
    }

    void OnFrameCreate() { FrameSetManualOpacity(m_frame, true); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_OPACITY, [&](float opacity) { m_opacity = opacity; });
        msg.On(CTL_3DMODEL_MSG_SET_EYE, [&](const Coord3f& eye) { m_eye = eye; });
        msg.On(CTL_3DMODEL_MSG_SET_TARGET, [&](const Coord3f& target) { m_target = target; });
        msg.On(CTL_3DMODEL_MSG_SET_LIGHT, [&](const Ctl3dModelLight& light) { SetLight(light); });
        msg.On(CTL_3DMODEL_MSG_SET_MODEL, [&](const FilePath& file) {
            m_model = nullptr;
            m_sequence.reset();
            m_awaited = file;
            CatchUp();
        });
        msg.On(CTL_3DMODEL_MSG_PLAY_SEQUENCE, [&](const Ctl3dModelSequence& sequence) {
            m_sequence = sequence;
            CatchUp();
        });
    }

    void OnFrameRender3d(const FrameMsgRender3d& render) override {
        CatchUp();
        if (!m_model || !m_light || m_eye == m_target) return;
        const Coord3f direction = MathNormalize(m_target - m_eye);
        const bool isPlumb = m_eye.x == m_target.x && m_eye.y == m_target.y;
        const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        GrTransformLookAt(GR_TRANSFORM_VIEW, m_eye, m_target, isPlumb ? MODEL_FORWARD : MODEL_UP);
        FrameSetProjection(m_frame, FIELD_OF_VIEW_RADIANS, FAR_DISTANCE);

        ModelViewPush();
        ModelViewSet(m_eye, direction);
        ModelSetAlpha(m_model, static_cast<uint8_t>(m_opacity * UINT8_MAX));
        ModelAnimate(m_model, render.seconds, &m_drawList);
        ModelViewPop();
        GrModelListSetCamera(m_drawList);
        GrModelSetLightZone(m_drawList, m_zone);

        const CGrHazeScope haze;
        GrDeviceSetHaze(0, 0, 0);
        GrDeviceSetHazeRange(0, 0);
        GrDeviceClear(GR_CLEAR_DEPTH);
        GrDeviceRenderModels(m_drawList);
        m_drawList.Clear();
    }

private:
    // With what was asked for, as far as the model's file has come.
    void CatchUp() {
        if (m_awaited && ModelPreload(*m_awaited)) {
            m_model = ModelCreate(*std::exchange(m_awaited, {}), {}, CREATE_FLAGS);
            if (!ModelIsLoaded(m_model)) m_model = nullptr;
        }
        if (!m_model || !m_sequence) return;
        ModelPlaySequence(m_model, m_sequence->id, m_sequence->flags);
        m_sequence.reset();
    }

    void SetLight(const Ctl3dModelLight& light) {
        m_light = nullptr;
        m_zone = nullptr;
        if (light.intensity == 0 && light.ambientIntensity == 0) return;
        // The zone keeps this light and those of the world apart.
        m_zone = GrLightZoneCreate(true);
        m_light = GrLightCreate(GR_LIGHT_DIRECTIONAL, light.color, light.intensity, m_zone);
        if (light.direction != Coord3f{}) GrLightSetDirection(m_light, MathNormalize(light.direction));
        GrLightSetAmbientColor(m_light, light.ambientColor, light.ambientIntensity);
    }

    Coord3f m_eye = {}, m_target = {};
    float m_opacity = 1;
    HGrLightZone m_zone;
    HGrLight m_light;
    HModel m_model;
    std::optional<FilePath> m_awaited;
    std::optional<Ctl3dModelSequence> m_sequence;  // that is yet to be started
    TArray<HGrModel> m_drawList;
};

class CCtlDragModel final : public CFrameClass {
public:
    void OnFrameCreate(const HGrModel& model) {
        m_model = model;
        FrameIgnoreMouse(m_frame);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_DRAGMODEL_MSG_SET_MODEL, [&](const HGrModel& model) {
            m_model = model;
            FrameClearContent(m_frame);
        });
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (m_model && update.HasLayer(FRAME_CONTENT_CLIENT))
            FrameAddModels(m_frame, {&m_model, 1}, FRAME_CONTENT_CLIENT);
    }

private:
    HGrModel m_model;
};

}  // namespace

constinit const TFrameProc<> Ctl3dModelProc = FrameProcOf<CCtl3dModel>("Ctl3dModel");
constinit const TFrameProc<HGrModel> CtlDragModelProc = FrameProcOf<CCtlDragModel>("CtlDragModel");
