// Characters' shadows. The nearest characters have silhouettes, rendered from the sun in each frame; the
// others have round blobs. A shadow fades out and in again when it changes from one kind to the other.
//
//     if (!m_shadow) m_shadow = AvShadowCreate(model, position, isControlled);
//     const bool isAnimated = AvShadowUpdate(m_shadow, model, {position, plane, seconds, speed, distance});
#pragma once

#include "Engine/Model/Model.h"

class CShadow;
// Must not outlive AvShadowShutdown.
using HShadow = THandle<CShadow>;

// The map must exist.
void AvShadowInit();
void AvShadowShutdown();

// Can be set at any time. Types 0 and 1 have only blobs; type 2 has one silhouette, type 3 nine. Type 4 has
// thirty-two, which are finer and reach further.
constexpr uint32_t AV_SHADOW_TYPES = 5;
uint32_t AvShadowGetType();
void AvShadowSetType(uint32_t type);
// Turns silhouettes off, but keeps the type's distance.
void AvShadowSetBlobsOnly(bool isOn);
// The distance from the camera at which shadows have faded out.
float AvShadowGetDistanceMax();

// The controlled character's shadow is a silhouette if there are any.
HShadow AvShadowCreate(const HModel& model, const Coord3f& position, bool isControlled);

struct AvShadowStep {
    Coord3f position;
    uint32_t plane;
    float seconds, animationSpeed;
    float cameraDistance;
};
// Returns whether it rendered a silhouette, and so has animated the model by the step's time. Current
// transforms and render target are restored.
bool AvShadowUpdate(const HShadow& shadow, const HModel& model, const AvShadowStep& step);
// Hides the shadow until its next update.
void AvShadowHide(const HShadow& shadow);
// Fades the shadow out within `seconds`. 0 shows it again.
void AvShadowFade(const HShadow& shadow, float seconds);

// Call each once in a frame. AvShadowUpdateProximity fades shadows that must change their kind, since
// silhouettes go to those nearest to the point. AvShadowUpdateAll changes them when they have faded.
void AvShadowUpdateProximity(const Coord3f& reference);
void AvShadowUpdateAll();
