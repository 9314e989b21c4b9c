// Renders a scene behind the log-in and the character selection, as PreChapters.h describes it. The
// constructor loads all of it; the destructor removes its lights, haze and bloom. Used by CPreStage. On the
// interactive thread.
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
    // The chapter's files must be there. Keeps the reference.
    explicit PreEnvironment(const PreChapter& chapter);
    ~PreEnvironment();
    PreEnvironment(const PreEnvironment&) = delete;
    PreEnvironment& operator=(const PreEnvironment&) = delete;

    // Draws the scene with the character, whose models must be posed and lit.
    void Render(float seconds, const Coord3f& eye, const Coord3f& target);
    // The character on the spot; null for none.
    void SetCharacterModel(const UiChModelPtr& character) { m_character = character; }
    PreSpot GetCharacterPlacement() const { return m_spot; }
    // The light zone for characters. If null, they get CUiCharLights.
    HGrLightZone GetLightZone() const { return m_lightZone; }
    // The view of the scene's own log-in camera, if it has one, moved on by `seconds`.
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
    TArray<Coord3f> m_headPositions, m_headDirections;  // keep their storage from frame to frame
    HGrTexture m_picture;                               // the scene's picture, which the overlays distort
    double m_windSeconds = 0;
    TArray<HGrModel> m_models, m_overlays;  // empty between frames
};

// The chapter for a value of the preference PregameScene. Null while its files are being downloaded: call
// again later. If a file can't be had, the default chapter.
const PreChapter* PreEnvironmentFindChapter(uint32_t choice);
