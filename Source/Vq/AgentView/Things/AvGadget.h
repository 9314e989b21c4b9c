// The view of a gadget: a chest, a lever, a catapult. Items and projectiles leave it at the right moment of
// its animation.
#pragma once

#include "Vq/AgentView/Anim/AvSeq.h"
#include "Vq/AgentView/Core/AvAgent.h"

class CAvGadget final : public CAvAgent {
public:
    CAvGadget(AvScene& scene, AgentId agent, uint32_t gadget);
    ~CAvGadget() override;

    void Update(float seconds) override;
    void CollectModels(bool isVisible, float seconds, TArray<HGrModel>& models) override;
    void FlushQueues() override;
    std::optional<float> FilterTest(uint32_t filter) const override;

    uint32_t GetKind() const { return m_kind; }

    void On(const Av::GadgetActivate& activate);
    void On(const Av::GadgetReset& reset);
    void On(const Av::GadgetLaunch&);
    void On(const Av::Projectile& shot) { Wait(shot, m_triggers.FindOrAdd(TRIGGER_TYPE_LAUNCH)); }
    void On(const Av::ImpactWait& wait);
    void On(const Av::GadgetSetColor& set);
    void On(const Av::GadgetSetTeam& set);
    void On(const Av::GadgetSetUntargetable& set);

private:
    AvNameTag GetNameTag(bool withDetail) override;
    void OnTrigger(AvTrigger& trigger) override;

    // Creates the model in its present state.
    void BuildModel();
    AvSequence Open(uint32_t flags);
    void Dye(uint32_t color) const;
    void Wait(const AvAction& what, AvTrigger& trigger);
    void Throw(const Av::Projectile& shot);

    uint32_t m_kind;  // EGadgetFlags
    FileId m_modelFile;
    float m_modelScale = 1;
    bool m_isAwaited = false;  // its file is being downloaded
    bool m_isOpen = false;
    uint32_t m_stateFlags = 0;              // EAvGadgetFlags of the last change
    uint32_t m_teamToken = 0, m_color = 0;  // m_color is used only without a team
    bool m_isUntargetable = false;
    AvActionQueue m_waiting;
};
