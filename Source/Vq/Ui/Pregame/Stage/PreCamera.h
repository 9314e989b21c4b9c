// The camera that circles the characters' spot before the game. It only computes: the stage tells it what
// happens, and draws with what it answers. Positions are relative to the spot.
//
//     camera.SetMode(PRE_CAMERA_SELECTION);
//     camera.Frame(heights, tangent);
//     camera.Step(seconds);
//     const PreCameraView view = camera.GetView();
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Pregame/Scene/PreEnvironment.h"

enum EPreCameraMode : uint32_t {
    PRE_CAMERA_LOGIN,  // drifts round by itself
    PRE_CAMERA_BODY,   // has room for the tallest body; the player may turn it
    PRE_CAMERA_CLOSE,  // for the face; he may also tilt and zoom, as in the next
    PRE_CAMERA_SELECTION,
    PRE_CAMERA_MODES,
};

constexpr float PRE_CAMERA_FAR = 48'000;

class CPreCamera {
public:
    CPreCamera();

    EPreCameraMode GetMode() const { return m_mode; }
    void SetMode(EPreCameraMode mode);
    // Aims at a figure of these heights. The tangent is that of half the vertical field of view at the end of
    // the glide.
    void Frame(const UiChHeights& heights, float tangent);
    // Ends the glide at once.
    void Cut();
    void Step(float seconds);

    // What the player does, as far as the mode allows it: by UI units, and by world units.
    void Turn(Coord2f delta);
    void Zoom(float distance);

    PreCameraView GetView() const;
    // Where the glide ends.
    PreCameraView GetTargetView() const;

private:
    EPreCameraMode m_mode = PRE_CAMERA_LOGIN;
    TSpringDamp<float> m_pitch, m_yaw, m_distance, m_fov;
    TSpringDamp<Coord2f> m_lookAt;  // towards the eye, and upwards
};
