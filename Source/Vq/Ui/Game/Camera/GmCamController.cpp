#include "Vq/Ui/Game/Camera/GmCamController.h"

#include "Vq/Char/Cli/CharCommands.h"

void CCameraController::Rotate(const CamDrag& drag) {
    if (drag.sourceFlags & CAM_ROTATE_ANGLES)
        m_state.Turn(drag.delta, true);
    else if (drag.sourceFlags & CAM_ROTATE_ZOOM)
        m_state.DragZoom(drag.delta.y / drag.viewHeight);
}

void CCameraController::TurnCharacter() const {
    if (m_state.targetYaw) CharCliSetHeading(MathFromHeading(*m_state.targetYaw));
}

void CCameraController::RotateWithCharacter(const CamDrag& drag) {
    CCameraController::Rotate(drag);
    if (!m_state.isFreeLook) TurnCharacter();
}
