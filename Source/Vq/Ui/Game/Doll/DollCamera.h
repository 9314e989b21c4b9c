// A doll's camera. It circles a point of the model at a fixed distance, and zooms by its field of view.
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Game/Doll/DollFigure.h"

class CDollCamera {
public:
    static constexpr float BODY_FOV_RADIANS = 0.90757126f;

    explicit CDollCamera(uint32_t dollStyles = 0);

    void SetZoomPreset(EDollPreset preset) { m_zoomPreset = preset; }
    bool CanZoom() const { return m_zoomPreset != DOLL_PRESET_NONE; }
    // Without a model the framing is applied by Step, once there is one.
    void SetFraming(const CDollFigure& figure, const DollFraming& request);
    // Zooms without delay. 1 is all the way to the zoom preset.
    void Zoom(float amount);
    void Turn(float radians) { m_yaw.value = m_yaw.target = m_yaw.value + radians; }
    void Step(const CDollFigure& figure, float seconds);

    Coord3f GetEye() const;
    const Coord3f& GetTarget() const { return m_target.value; }
    float GetFovRadians() const { return m_fov.value; }
    // The direction of view without its tilt.
    Coord3f GetHeading() const { return {-std::cos(m_yaw.value), -std::sin(m_yaw.value), 0}; }

private:
    struct Framing {
        Coord3f target;
        float fovRadians;
        std::optional<float> yawRadians = {};
    };
    std::optional<Framing> GetFraming(const CDollFigure& figure, EDollPreset preset);
    void UpdateZoomFraming(const CDollFigure& figure);

    Coord3f m_bodyTarget;
    TSpringDamp<Coord3f> m_target;
    TSpringDamp<float> m_fov{0.25f, BODY_FOV_RADIANS, BODY_FOV_RADIANS, 0};
    TSpringDamp<float> m_yaw{0.25f, MATH_PI / 2, MATH_PI / 2, 0};
    TSpringDamp<float> m_zoom{0.5f, 0, 0, 0};
    float m_eyeOffset = 0;  // in z, for the zoom preset
    EDollPreset m_zoomPreset = DOLL_PRESET_NONE, m_preset = DOLL_PRESET_NONE;
    std::optional<DollFraming> m_pending;
    // Members only to reuse their memory.
    TArray<Coord3f> m_points, m_directions;
    TArray<HGrModel> m_posed;
};
