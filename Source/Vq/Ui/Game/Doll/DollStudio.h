// The surroundings of a doll: lights that turn with the camera, and a backdrop of drifting mist. They draw a
// CDollFigure as its CDollCamera sees it, into a frame or a texture. On the interactive thread.
//
//     m_backdrop.Render(seconds);
//     const CGrTransformScope projection(GR_TRANSFORM_PROJECTION);
//     FrameSetProjection(m_frame, m_camera.GetFovRadians(), CDollStudio::FAR_DISTANCE);
//     m_studio.Render(m_figure, m_camera, seconds);
#pragma once

#include "Engine/Gr/Scene/GrLight.h"
#include "Vq/Ui/Game/Doll/DollCamera.h"

class CDollBackdrop {
public:
    CDollBackdrop();

    void SetColor(const DollBackgroundColor& change);
    // Fills the viewport.
    void Render(float seconds, uint8_t alpha = 255);

private:
    HGrModel m_model;
    TSpringDamp<Coord3f> m_color{0.25f, {}, {}, {}};
    float m_phase = 0;
};

class CDollStudio {
public:
    static constexpr float FAR_DISTANCE = 250;

    CDollStudio();

    // Uses the current projection. The figure must have a model.
    void Render(const CDollFigure& figure, const CDollCamera& camera, float seconds);

private:
    void Light(const Coord3f& heading) const;

    HGrLightZone m_zone;
    HGrLight m_lights[2];
    TArray<HGrModel> m_drawList;
};
