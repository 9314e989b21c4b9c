// The 3D part of the pre-game screen: the scene, a figure for each card, the camera and the music. A member
// of the screen's class, whose frame has FRAME_STYLE_RENDER_3D. On the interactive thread.
//
//     CPreStage m_stage{m_frame};
//     void OnFrameCreate() { m_stage.Start(); }
//     void OnMessage(FrameMsg& msg) override { m_stage.OnMessage(msg); }
//     void OnFrameNotify(FrameNotifyMsg& notify) override {
//         if (notify.childCode == SELECTION) m_stage.OnSelectionNotify(notify);
//     }
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Figure/UiChModel.h"
#include "Vq/Ui/Pregame/Stage/PreCamera.h"
#include "Vq/Ui/Pregame/Stage/PreSlot.h"

class CPreStage {
public:
    explicit CPreStage(FrameId frame) : m_frame(frame) {}

    // Takes the mouse, subscribes the frame, chooses the scene and starts the music.
    void Start();
    // Handles drawing, layout, the mouse, and the frame's timers 1 and 2.
    void OnMessage(FrameMsg& msg);
    // Follows the cards' notifications: added, cleared, deleted, renamed and selected.
    void OnSelectionNotify(const FrameNotifyMsg& notify);

    // Loads the preferred scene, unless it is the present one. The figures stay.
    void ChooseScene();
    // PRE_CAMERA_SELECTION on entering the selection, PRE_CAMERA_LOGIN on leaving it.
    void SetCameraMode(EPreCameraMode mode);

    // The slot whose figure is shown, or none.
    void SetFocus(std::optional<uint32_t> slot);
    std::optional<uint32_t> GetFocus() const { return m_focus; }
    // Call it when the player logs out.
    void ClearSlots();

    // Adds the new character's figure in this slot, or else in a free one, as the controlled player's. It
    // isn't focused. Does nothing if there is one already.
    void BeginCreation(uint32_t slot);
    void EndCreation();
    std::optional<uint32_t> GetCreationSlot() const { return m_creation; }
    // Without a new character, the following do nothing, or return zeros.
    void SetCreationAppearance(uint32_t appearance);
    void SetCreationItem(uint32_t itemId, uint32_t equipSlot);
    float GetCreationHeight() const;
    // The head's top at the smallest and the largest body scale, in normalised device coordinates.
    Coord2f GetCreationScreenRange() const;

private:
    void AddSlot(const NetCharacterInfo& character, const UiChModelPtr& model);
    std::optional<uint32_t> FindSlot(std::u16string_view name) const;
    UiChModelPtr GetModel(std::optional<uint32_t> slot) const;
    UiChModelPtr GetModelInView() const { return GetModel(m_focus ? m_focus : m_creation); }
    PreSpot GetSpot() const;
    void PutOnSpot(UiChModel& model) const;

    void OnTimer(uint32_t code);
    void OnMouse(FrameMsg& msg);
    void LoadScene();
    void SetModulate2x(bool modulates);
    void SetProjection(float fovRadians) const;
    void Reframe();
    void Prepare(float seconds);
    void Render(float seconds);

    const FrameId m_frame;
    TArray<PreSlot> m_slots;  // in the order of the cards
    std::optional<uint32_t> m_focus, m_creation;
    UiChModelPtr m_newcomer;  // not part of `m_slots`, so that it outlasts a new list of cards
    CPreCamera m_camera;
    float m_framedHeight = 0;
    Coord2f m_finger = {};
    std::optional<uint32_t> m_sceneChoice;
    std::unique_ptr<PreEnvironment> m_scene;  // null until the scene's files are there
    std::optional<CUiCharLights> m_lights;
    TArray<HGrModel> m_drawList;
};
