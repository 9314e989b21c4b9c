// The controllers, each of which places the camera in one of its modes. Only one exists at a time. Its
// constructor sets the state up, and its destructor resets what the next controller mustn't inherit.
#pragma once

#include <memory>

#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Camera/GmCamState.h"

// Whom the camera shows. If this changes, a new controller is made.
struct CamCast {
    AgentId agent = 0;
    AgentId subject = 0;
    uint32_t marker = 0;
};

struct CamDrag {
    uint32_t sourceFlags;
    Coord2f delta;
    float viewHeight = 1;
};

class CCameraController {
public:
    CCameraController(CCameraState& state, const CamCast& cast) : m_state(state), m_cast(cast) {}
    virtual ~CCameraController() = default;

    // Returns whether it has placed the camera.
    virtual bool Update(float seconds) = 0;
    // Whether the controller's mode is to be switched off.
    virtual bool HasEnded() const { return false; }

    virtual void Steer(Coord2f /*stick*/) {}
    virtual void Rotate(const CamDrag& drag);
    virtual void Zoom(int32_t notches) { m_state.Zoom(notches); }

protected:
    // Turns the player's character to where the camera will look.
    void TurnCharacter() const;
    void RotateWithCharacter(const CamDrag& drag);

    CCameraState& m_state;
    const CamCast m_cast;
};

using CamControllerMaker = std::unique_ptr<CCameraController>(CCameraState& state, const CamCast& cast);
// Behind the player's character
CamControllerMaker GmCamMakeFollow, GmCamMakeStickWalk, GmCamMakeKeyWalk, GmCamMakeCursorWalk, GmCamMakePair;
// Looking on
CamControllerMaker GmCamMakeCinematic, GmCamMakeOrbit, GmCamMakeWatch, GmCamMakeDirector;
CamControllerMaker GmCamMakeFly;

// The share of a character's height at which its eyes are.
constexpr float CAM_EYE_LEVEL = 0.92f;
