// A scene behind the log-in and the selection, as the stage (Pregame/Stage) uses it: one renderer for the
// rows of Chapters/PreChapters.h. It is whole when it has been made, and takes its lights, haze and bloom
// away when it goes. On the interactive thread.
//
//     const PreChapter* chapter = PreEnvironmentFindChapter(choice);
//     if (!chapter) return;                       // its files are on their way
//     ModelSetModulate2x(chapter->wantsModulate2x);
//     m_scene = std::make_unique<PreEnvironment>(*chapter);
//     m_scene->Render(seconds, eye, target);      // with the projection, the view and the models' view set
#pragma once

#include "Vq/Ui/Figure/UiChModel.h"
#include "Vq/Ui/Pregame/Chapters/PreChapters.h"
#include "Vq/Ui/Pregame/Scene/PreFlock.h"

struct PreSpot {
    Coord3f position = {}, forward = MODEL_FORWARD;
};
struct PreCameraView {
    Coord3f eye, target;
    float fovRadians;
};

class PreEnvironment {
public:
    // Its files are there. Keeps the reference.
    explicit PreEnvironment(const PreChapter& chapter);
    ~PreEnvironment();
    PreEnvironment(const PreEnvironment&) = delete;
    PreEnvironment& operator=(const PreEnvironment&) = delete;

    // The character's models have been posed and lit; the scene gives them its camera and draws them.
    void Render(float seconds, const Coord3f& eye, const Coord3f& target);
    // Who stands on the spot; null for nobody.
    void SetCharacterModel(const UiChModelPtr& character) { m_character = character; }
    PreSpot GetCharacterPlacement() const { return m_spot; }
    // For the characters. Without one they get CUiCharLights.
    HGrLightZone GetLightZone() const { return m_lightZone; }
    // A scene with a camera of its own for the log-in moves it on by so much.
    std::optional<PreCameraView> GetCamera(float seconds);

private:
    enum EPass { PASS_MAIN, PASS_REFLECTION, PASS_AFTER_REFLECTION };
    struct Part {
        EPreRole role;
        HModel model;
    };

    HModel Find(EPreRole role) const;
    PreSpot FindSpot();
    void AddLight(const PreLight& light, const HGrLightZone& zone);
    void FollowCharacter();
    void UpdateOverlays();
    void UpdateWind(float seconds);
    bool IsNear(EPreRole role, EPass pass) const;
    void Collect(EPass pass, float seconds, Coord3f eye, Coord3f target);

    const PreChapter& m_chapter;
    TArray<Part> m_parts;
    std::optional<CPreFlock> m_flock;
    MapWaterPtr m_water;
    HGrLightZone m_lightZone;
    TArray<HGrLight> m_lights;
    PreSpot m_spot;
    UiChModelPtr m_character;
    HGrTexture m_picture;  // that the overlays bend
    double m_windSeconds = 0;
    TArray<HGrModel> m_models, m_overlays;  // empty between frames
};

// What can be shown for a value of the preference PregameScene. Null while its files are on their way, which
// it has asked for: the caller asks again. A chapter whose files can't be had gives way to the default one.
const PreChapter* PreEnvironmentFindChapter(uint32_t choice);
