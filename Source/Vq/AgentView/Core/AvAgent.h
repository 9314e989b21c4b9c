// The base of all views. A view connects an agent with a model: it follows the agent over the ground, turns
// with it, fades with distance, and decides on its name tag and marker. CAvManager owns it.
#pragma once

#include "Base/Spatial/Partition.h"
#include "Engine/Map/MapOverlay.h"
#include "Vq/AgentView/AvTypes.h"
#include "Vq/AgentView/Core/AvTriggerList.h"
#include "Vq/AgentView/Core/AvUtil.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

struct AvScene;

constexpr float AV_VIEW_DISTANCE = 5000;

// What decides whether a view has a name tag.
enum EAvViewFlags : uint32_t {
    AV_VIEW_HOVERED = 0x1,
    AV_VIEW_SELECTED = 0x2,
    AV_VIEW_TARGETED = 0x4,
    AV_VIEW_AUTO_TARGETED = 0x8,
    AV_VIEW_NAMED = 0x10,          // passes name-tag filter A
    AV_VIEW_NAMED_IF_NEAR = 0x20,  // passes name-tag filter B, so it needs AV_VIEW_NEAR too
    AV_VIEW_NEAR = 0x40,
    AV_VIEW_VETOED = 0x80,  // AV_VIEW_NEAR isn't enough
    AV_VIEW_SUPPRESSED = 0x100,

    AV_VIEW_MARKED = AV_VIEW_SELECTED | AV_VIEW_TARGETED | AV_VIEW_AUTO_TARGETED,
};

enum EAvMarkerArt { SELECT_ART_DASHED, SELECT_ART_PULSING };
struct AvMarkerStyle {
    uint32_t color;
    EAvMarkerArt art;
};

struct AvNameTag {
    CodedView text = {};  // empty for no tag
    bool isAlwaysFull = false;
    uint32_t color = 0, nearColor = 0;
    CodedView detail = {};
    uint32_t detailColor = 0;
};

class CAvAgent : protected IAvTriggerOwner {
public:
    CAvAgent(AvScene& scene, AgentId agent, EAvType type);
    virtual ~CAvAgent();

    virtual void Update(float seconds);
    // Appends the models to be drawn.
    virtual void CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) = 0;
    // Shows everything that is still queued, at once.
    virtual void FlushQueues() {}
    // Nothing if the view fails the filter; otherwise a weight that lets it count as further away.
    virtual std::optional<float> FilterTest(uint32_t filter) const = 0;

    // For picking. NearRay: whether the ray passes the view within a cone. HitTest: whether it hits the body.
    bool NearRay(const AvRay& ray, float reach, float spread) const;
    bool HitTest(const AvRay& ray, float& distance) const;
    bool IsShown() const { return m_opacity != 0; }

    AgentId GetAgent() const { return m_agent; }
    EAvType GetType() const { return m_type; }
    const HModel& GetModel() const { return m_model; }
    // Whether the model has been posed, so that its attachment points are valid.
    bool IsAnimated() const { return m_isAnimated; }
    const Coord3f& GetPosition() const { return m_position; }
    AgentPoint GetPoint() const { return {m_position.x, m_position.y, m_plane}; }
    Coord2f GetDirection() const { return m_direction; }
    Coord3f GetVelocity() const { return {m_velocity.x, m_velocity.y, 0}; }
    float GetRadius() const { return m_bounds.radius * m_scale; }
    float GetHeight() const { return (m_bounds.upper - m_bounds.lower) * m_scale; }
    float GetCameraDistance() const;
    // The model's point with this key, or else the middle of the body.
    Coord3f GetActionPoint(uint32_t key) const;

    void SetOpacity(uint8_t opacity) { m_targetOpacity = opacity; }

    bool HasFlag(uint32_t flags) const { return m_flags & flags; }
    // Broadcasts the effect on the name tag.
    void SetFlag(uint32_t flags, bool isOn);
    void SetSelected(bool isOn);
    void SetTargeted(bool isOn);
    void SetAutoTargeted(bool isOn) { SetFlag(AV_VIEW_AUTO_TARGETED, isOn); }

    // For CAvManager alone.
    PartitionEntry partitionEntry;
    uint32_t visibleFrame = 0;
    size_t firstModel = 0, modelCount = 0;  // among the last frame's models

protected:
    enum ETurning { TURNING_NOT, TURNING_LEFT, TURNING_RIGHT };

    virtual AvMarkerStyle GetMarkerStyle(bool isTargeted) const;
    virtual AvNameTag GetNameTag(bool withDetail) = 0;
    virtual AvCylinder GetPickCylinder() const;

    // The model must already have its scale.
    void SetModel(const HModel& model);
    // Whether the model follows the ground's slope in every direction.
    void SetFreeOrientation(bool isOn);
    void UpdateFade();
    // Call it after the tag's text or colour has changed.
    void RefreshNameTag();

    void ShowText(CodedView text, uint32_t color, uint32_t textStyle) const;
    void ShowModelText(CodedView text, uint32_t color, uint32_t textStyle) const;
    // With the skill that caused the number, if any.
    void ShowNumber(int32_t value, AgentId source, EUiFloatKind kind, uint32_t skill = 0) const;

    AvScene& m_scene;
    const AgentId m_agent;
    CAvTriggerList m_triggers;
    HModel m_model;
    Coord3f m_position{};
    Coord2f m_velocity{};
    ETurning m_turning = TURNING_NOT;
    bool m_isAnimated = false;
    bool m_keepsOpacity = false;  // in a cinematic

private:
    bool Turn(float seconds);
    bool Follow();
    void QueryGround();
    void PlaceModel();
    void ShowMarker();
    void AnnounceNameTag(bool isNew);
    bool ShowsFloatingTexts() const;

    const EAvType m_type;
    uint32_t m_flags = 0;
    uint32_t m_plane = AGENT_PLANE_GROUND;
    float m_headingRadians = 0;
    Coord2f m_direction = {1, 0};
    Coord3f m_groundNormal = MODEL_UP;
    AgentPoint m_groundPoint = AGENT_INVALID_POSITION;  // where the ground was last found
    bool m_isFreelyOriented = false;
    ModelBounds m_bounds{};
    float m_scale = 1;
    uint8_t m_opacity = 255, m_targetOpacity = 255;
    HMapOverlay m_marker;
};
