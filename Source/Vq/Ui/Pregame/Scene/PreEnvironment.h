// A scene behind the log-in and the selection, as the stage (Pregame/Stage) uses it. It is whole when it has
// been made, and takes its lights away when it goes. On the interactive thread.
//
//     ModelSetModulate2x(PreEnvironmentWantsModulate2x(choice));
//     m_scene = PreEnvironmentCreate(choice);
//     m_scene->Render(seconds, eye, target);      // with the projection, the view and the models' view set
#pragma once

#include "Vq/Ui/Pregame/Figure/UiChModel.h"

struct PreSpot {
    Coord3f position = {}, forward = {};
};
struct PreCameraView {
    Coord3f eye, target;
    float fovRadians;
};

class PreEnvironment {
public:
    virtual ~PreEnvironment() = default;

    // The character's models have been posed and lit; the scene gives them its camera and draws them.
    virtual void Render(float seconds, const Coord3f& eye, const Coord3f& target) = 0;
    // Who stands on the spot; null for nobody. Told again when his height changes.
    virtual void SetCharacterModel(const UiChModelPtr& character) = 0;
    virtual PreSpot GetCharacterPlacement() const = 0;
    // For the characters. Without one they get CUiCharLights.
    virtual HGrLightZone GetLightZone() const { return {}; }
    // A scene with a camera of its own for the log-in moves it on by so much.
    virtual std::optional<PreCameraView> GetCamera(float /*seconds*/) { return {}; }
};

// The choice is the value of the preference PregameScene.
bool PreEnvironmentWantsModulate2x(uint32_t choice);
// Loaded and active. Null while its files are on their way, which it has asked for: the caller asks again.
std::unique_ptr<PreEnvironment> PreEnvironmentCreate(uint32_t choice);
