// The camera that circles the character's spot before the game. Only computes. Positions are relative to the
// spot.
//
//     camera.SetMode(PRE_CAMERA_SELECTION);
//     camera.Frame(heights, tangent);
//     camera.Step(seconds);
//     const PreCameraView view = camera.GetView();
#pragma once

#include "Base/Rtl/Math.h"
#include "Vq/Ui/Pregame/Scene/PreEnvironment.h"

enum EPreCameraMode : uint32_t {
    PRE_CAMERA_LOGIN,  // turns slowly by itself
    PRE_CAMERA_BODY,   // has room for the tallest body; the player can turn it
    PRE_CAMERA_CLOSE,  // for the face; the player can also tilt and zoom, as in the selection
    PRE_CAMERA_SELECTION,
    PRE_CAMERA_MODES,
};

constexpr float PRE_CAMERA_FAR = 48'000;

class CPreCamera {
public:
    CPreCamera();

    EPreCameraMode GetMode() const { return m_mode; }
    void SetMode(EPreCameraMode mode);
    // Aims at a figure of these heights. `tangent` is that of half the vertical field of view at the end of
    // the camera's glide.
    void Frame(const UiChHeights& heights, float tangent);
    // Ends the glide at once.
    void Cut();
    void Step(float seconds);

    // The player's input, as far as the mode allows it. `delta` is in UI units, `distance` in world units.
    void Turn(Coord2f delta);
    void Zoom(float distance);

    PreCameraView GetView() const;
    // The view at the end of the glide.
    PreCameraView GetTargetView() const;

private:
    EPreCameraMode m_mode = PRE_CAMERA_LOGIN;
    TSpringDamp<float> m_pitch, m_yaw, m_distance, m_fov;
    TSpringDamp<Coord2f> m_lookAt;  // x towards the eye, y upwards
};
