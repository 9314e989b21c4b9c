#include "Vq/Ui/Pregame/Stage/PreStage.h"

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTouch.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Download/Download.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/UiChSummary.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"
#include "Vq/Ui/Pregame/Stage/Assets.h"

namespace {

enum : uint32_t { TIMER_CLOTHES = 1, TIMER_MUSIC };
constexpr float POLL_SECONDS = 1;

void SetView(const PreCameraView& view) {
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, view.eye, view.target, MODEL_UP);
}

PreCameraView MoveTo(const PreSpot& spot, const PreCameraView& view) {
    return {spot.position + view.eye, spot.position + view.target, view.fovRadians};
}

}  // namespace

void CPreStage::Start() {
    FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_MIDDLE | FRAME_MOUSE_FLAG_RIGHT | FRAME_MOUSE_FLAG_WHEEL, 0);
    FrameSetTouchFlags(m_frame, FRAME_TOUCH_FLAG_TAKES, 0);
    FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
    m_lights.emplace();
    ChooseScene();
    // Loads while the player logs in.
    CpsPreloadSkeletons(CPS_CREATE_ALT_SKELETON);
    DownloadRequest(SOUND_PREGAME_MUSIC, DOWNLOAD_FLAG_CANCELABLE | DOWNLOAD_FLAG_HIGH_PRIORITY);
    SndPlay(SOUND_PREGAME_OPENING, SND_TYPE_EFFECT | SND_FLAG_NO_HANDLE);
    FrameSetTimer(m_frame, TIMER_MUSIC, 0);
}

void CPreStage::OnMessage(FrameMsg& msg) {
    msg.On(FRAME_MSG_PREPARE, [&](float seconds) { Prepare(seconds); });
    msg.On(FRAME_MSG_RENDER_3D, [&](const FrameMsgRender3d& render) { Render(render.seconds); });
    msg.On(FRAME_MSG_LAYOUT, [&] { Reframe(); });
    msg.On(FRAME_MSG_TIMER, [&](const FrameMsgTimer& timer) { OnTimer(timer.code); });
    OnMouse(msg);
}

void CPreStage::OnTimer(uint32_t code) {
    bool waits = false;
    if (code == TIMER_MUSIC) {
        waits = !FileExists(SOUND_PREGAME_MUSIC);
        if (!waits) SndPlay(SOUND_PREGAME_MUSIC, SND_TYPE_MUSIC | SND_FLAG_NO_HANDLE);
    } else if (code == TIMER_CLOTHES) {
        for (PreSlot& slot : m_slots) {
            if (slot.awaitsFiles) slot.Poll();
            waits |= slot.awaitsFiles;
        }
    }
    if (waits) FrameRestartTimer(m_frame, code, POLL_SECONDS);
}

// The slots

void CPreStage::OnSelectionNotify(const FrameNotifyMsg& notify) {
    notify.On(UI_CHAR_SELECT_NOTIFY_CARD_ADDED,
              [&](const UiChCard& card) { AddSlot(card.character, card.model); });
    notify.On(UI_CHAR_SELECT_NOTIFY_CARDS_CLEARED, [&] {
        m_slots.Clear();
        if (!m_creation) SetFocus({});
    });
    notify.On(UI_CHAR_SELECT_NOTIFY_DELETED, [&](std::u16string_view name) {
        const auto slot = FindSlot(name);
        if (slot) m_slots[*slot] = {};
        if (slot == m_focus) SetFocus({});
    });
    notify.On(UI_CHAR_SELECT_NOTIFY_RENAMED, [&](const UiChRenamed& renamed) {
        if (const auto slot = FindSlot(renamed.oldName)) m_slots[*slot].name = renamed.newName;
    });
    notify.On(UI_CHAR_SELECT_NOTIFY_SELECTED, [&](std::u16string_view name) {
        if (!m_creation) SetFocus(FindSlot(name));
    });
}

void CPreStage::AddSlot(const NetCharacterInfo& character, const UiChModelPtr& model) {
    PreSlot slot;
    if (model) {
        const auto summary = UiSlotsReadSummary(character);
        slot = {std::u16string(character.name), model, summary.value_or(UiChSummaryMakeNew())};
        if (!summary)
            LogPrintf(LOG_ERROR,
                      "Character summary invalid for '%s'.  Please log in with this character to correct the "
                      "problem.",
                      slot.name);
        slot.Build();
        PutOnSpot(*model);
        if (slot.awaitsFiles) FrameRestartTimer(m_frame, TIMER_CLOTHES, POLL_SECONDS);
    }
    m_slots.Add(std::move(slot));
}

void CPreStage::ClearSlots() {
    m_slots.Clear();
    EndCreation();
    SetFocus({});
}

std::optional<uint32_t> CPreStage::FindSlot(std::u16string_view name) const {
    for (uint32_t slot = 0; slot < m_slots.size(); ++slot)
        if (m_slots[slot].model && m_slots[slot].name == name) return slot;
    return {};
}

UiChModelPtr CPreStage::GetModel(std::optional<uint32_t> slot) const {
    if (slot == m_creation) return m_newcomer;
    return slot && *slot < m_slots.size() ? m_slots[*slot].model : nullptr;
}

void CPreStage::SetFocus(std::optional<uint32_t> slot) {
    m_focus = slot;
    const UiChModelPtr model = GetModel(slot);
    if (model && !m_creation) model->MakeControlled();
    if (m_scene) m_scene->SetCharacterModel(model);
    Reframe();
}

// Creation

void CPreStage::BeginCreation(uint32_t slot) {
    if (m_creation) return;
    if (GetModel(slot))
        for (slot = 0; GetModel(slot);) ++slot;
    m_creation = slot;
    m_newcomer = std::make_shared<UiChModel>();
    m_newcomer->MakeControlled();
    PutOnSpot(*m_newcomer);
    SetFocus({});
}

void CPreStage::EndCreation() {
    if (!m_creation) return;
    m_creation.reset();
    m_newcomer = nullptr;
    SetFocus({});
}

void CPreStage::SetCreationAppearance(uint32_t appearance) {
    if (!m_newcomer) return;
    m_newcomer->SetComposite(appearance);
    CpsUpdatePending();
    m_newcomer->Update(0);
    if (m_camera.GetMode() != PRE_CAMERA_BODY && m_camera.GetMode() != PRE_CAMERA_CLOSE) Reframe();
}

void CPreStage::SetCreationItem(uint32_t itemId, uint32_t equipSlot) {
    if (m_newcomer && m_newcomer->HasComposite() && equipSlot < ITEM_EQUIP_SLOTS)
        m_newcomer->SetEquipSlot(itemId, equipSlot);
}

float CPreStage::GetCreationHeight() const { return m_newcomer ? m_newcomer->GetHeights().current : 0; }

Coord2f CPreStage::GetCreationScreenRange() const {
    const UiChHeights heights = m_newcomer ? m_newcomer->GetHeights() : UiChHeights{};
    if (!heights.largest) return {};
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), camera(GR_TRANSFORM_VIEW);
    const PreCameraView view = m_camera.GetTargetView();
    SetProjection(view.fovRadians);
    SetView(view);
    const auto project = [](float height) {
        return GrTransformPointToScreen(GrCameraGet(), MODEL_UP * height).y;
    };
    return {project(heights.smallest), project(heights.largest)};
}

// The scene

void CPreStage::ChooseScene() {
    const uint32_t choice = PrefGetValue(PREF_VALUE_PREGAME_SCENE);
    if (std::exchange(m_sceneChoice, choice) == choice) return;
    m_scene = nullptr;
    LoadScene();
}

void CPreStage::LoadScene() {
    const PreChapter* chapter = PreEnvironmentFindChapter(*m_sceneChoice);
    if (!chapter) return;
    SetModulate2x(chapter->wantsModulate2x);
    m_scene = std::make_unique<PreEnvironment>(*chapter);
    for (const PreSlot& slot : m_slots)
        if (slot.model) PutOnSpot(*slot.model);
    if (m_newcomer) PutOnSpot(*m_newcomer);
    SetFocus(m_focus);
}

// The setting affects only new models and lights, so existing ones are made anew.
void CPreStage::SetModulate2x(bool modulates) {
    if (modulates == ModelGetModulate2x()) return;
    m_lights.reset();
    ModelSetModulate2x(modulates);
    m_lights.emplace();
    for (PreSlot& slot : m_slots) {
        if (!slot.model) continue;
        slot.model->Rebuild();
        slot.Build();
    }
}

PreSpot CPreStage::GetSpot() const { return m_scene ? m_scene->GetCharacterPlacement() : PreSpot{}; }

void CPreStage::PutOnSpot(UiChModel& model) const {
    const PreSpot spot = GetSpot();
    model.Place(spot.position, spot.forward);
    model.RequestRestart();
}

// The camera

void CPreStage::SetCameraMode(EPreCameraMode mode) {
    // From a scene's own camera there is no path to the spot, so the camera jumps.
    const bool cuts = m_camera.GetMode() == PRE_CAMERA_LOGIN && mode != PRE_CAMERA_LOGIN && m_scene &&
                      m_scene->GetCamera(0);
    m_camera.SetMode(mode);
    Reframe();
    if (cuts) m_camera.Cut();
}

void CPreStage::SetProjection(float fovRadians) const {
    FrameSetProjection(m_frame, fovRadians, PRE_CAMERA_FAR,
                       ParamGetFlag(PARAM_FLAG_OLDFOV) ? GR_PERSPECTIVE_DIAGONAL : GR_PERSPECTIVE_VERTICAL);
}

void CPreStage::Reframe() {
    const UiChModelPtr model = GetModelInView();
    const UiChHeights heights = model ? model->GetHeights() : UiChHeights{};
    m_framedHeight = heights.current;
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION);
    SetProjection(m_camera.GetTargetView().fovRadians);
    m_camera.Frame(heights, GrTransformGetFovTangents().y);
}

void CPreStage::OnMouse(FrameMsg& msg) {
    constexpr uint32_t zoomButton = 1 << MOUSE_MIDDLE, turnButton = 1 << MOUSE_RIGHT;
    constexpr float zoomPerScreen = 750, zoomPerNotch = 13.75f;
    msg.On(FRAME_MSG_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) {
        const uint32_t held = mouse.buttons & (zoomButton | turnButton);
        if (held == 1u << mouse.button && UiGetState() != UI_STATE_STORE)
            FrameCaptureMouseButton(mouse.button);
    });
    msg.On(FRAME_MSG_MOUSE_DELTA, [&](const FrameMsgMouse& mouse) {
        if (mouse.buttons & turnButton)
            m_camera.Turn(mouse.point);
        else if (mouse.buttons & zoomButton)
            m_camera.Zoom(-zoomPerScreen * FrameNormalizePoint(mouse.point).y);
    });
    msg.On(FRAME_MSG_MOUSE_WHEEL, [&](const FrameMsgWheel& wheel) {
        if (UiGetState() != UI_STATE_STORE) m_camera.Zoom(-zoomPerNotch * wheel.amount / INPUT_WHEEL_NOTCH);
    });
    msg.On(FRAME_MSG_TOUCH_DOWN, [&](const FrameMsgTouch& touch, bool& takes) {
        takes = UiGetState() != UI_STATE_STORE;
        m_finger = touch.point;
    });
    msg.On(FRAME_MSG_TOUCH_MOVE, [&](const FrameMsgTouch& touch) {
        // Touch points go from −1 to 1 over the screen.
        const Coord2f way = touch.point - std::exchange(m_finger, touch.point);
        const Coord2f size = FrameGetClientSize(m_frame);
        m_camera.Turn({way.x * size.x / 2, way.y * size.y / 2});
    });
}

// For each frame

void CPreStage::Prepare(float seconds) {
    if (!m_scene) LoadScene();
    // A figure has no height while a part of it is loading.
    const UiChModelPtr inView = GetModelInView();
    const float height = inView ? inView->GetHeights().current : 0;
    if (height && std::abs(height - m_framedHeight) > 1) SetFocus(m_focus);
    m_camera.Step(seconds);

    CpsUpdatePending();
    for (const PreSlot& slot : m_slots)
        if (slot.model) slot.model->Update(seconds, &m_drawList);
    if (m_newcomer) m_newcomer->Update(seconds, &m_drawList);
    const HGrLightZone zone = m_scene ? m_scene->GetLightZone() : HGrLightZone{};
    zone ? GrModelSetLightZone(m_drawList, zone) : m_lights->Apply(m_drawList);
    m_drawList.Clear();
}

void CPreStage::Render(float seconds) {
    const auto ownView =
        m_scene && m_camera.GetMode() == PRE_CAMERA_LOGIN ? m_scene->GetCamera(seconds) : std::nullopt;
    const PreCameraView view = ownView.value_or(MoveTo(GetSpot(), m_camera.GetView()));
    const Coord3f direction = MathNormalize(view.target - view.eye);
    SndSetListener(view.eye, direction);
    GrDeviceEndSubFrame();
    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), camera(GR_TRANSFORM_VIEW);
    SetProjection(view.fovRadians);
    SetView(view);
    ModelViewSet(view.eye, direction);
    if (m_scene) return m_scene->Render(seconds, view.eye, view.target);

    // Until the scene is loaded, the character stands before a dark background.
    constexpr uint32_t dusk = 0xFF111523;
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, dusk);
    if (const UiChModelPtr model = GetModel(m_focus)) {
        GrModelListSetCamera(model->GetModels());
        GrDeviceRenderModels(model->GetModels());
    }
}
