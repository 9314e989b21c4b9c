// The world in the game view: the current frame's camera, with the map and the agents as it sees them.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

class CGmViewScene {
public:
    explicit CGmViewScene(FrameId view);

    // To be called in each frame, in this order.
    void MoveCamera(float seconds);
    void Prepare(float seconds);
    void Draw() const;

    // Sets projection and view to the camera's.
    void SetFrustum() const;

private:
    void CheckFrustum();

    const FrameId m_view;
    const bool m_mirrorsAgents;
    UiCameraView m_camera;
    bool m_isFrustumValid = true;
    TArray<HGrModel> m_models, m_overlays;
    std::optional<uint32_t> m_clearColor;
};
