// Receives the clients' reports (AvLink.h) for the object's lifetime, and passes them to the views.
#pragma once

#include "Vq/AgentView/Core/AvScene.h"

class CAvRelay final : private IAvLink {
public:
    explicit CAvRelay(AvScene& scene) : m_scene(scene) { AvSetLink(this); }
    ~CAvRelay();

private:
    void Report(AgentId agent, const Av::Event& event) override;
    void Defer(std::function<void()> call) override { m_scene.sequencer.Defer(std::move(call)); }
    std::optional<AvBody> FindBody(AgentId agent) const override;
    AgentId GetManualTarget() const override { return m_scene.selection.GetManual(); }
    bool IsCinematic() const override { return m_scene.manager.IsCinematic(); }

    template <class Event>
    void Dispatch(AgentId agent, const Event& event);
    void QueueEffect(AgentId agent, const AvEffect& effect);
    bool MakeRoom(AgentId agent, std::string_view kind);
    // Changes the reported data of a character, and then informs its view.
    template <class Event, class Change>
    void SetData(AgentId agent, const Event& event, Change&& change);
    void Retint(AgentId agent);

    // Reports that need more than a call to one view.
    void On(AgentId agent, const Av::CreateChar& create);
    void On(AgentId agent, const Av::DestroyChar&);
    void On(AgentId agent, const Av::DataReset&);
    void On(AgentId agent, const Av::SetStatFraction& set);
    void On(AgentId agent, const Av::SetLevel& set);
    void On(AgentId agent, const Av::SetProfessions& set);
    void On(AgentId agent, const Av::SetGuild& set);
    void On(AgentId agent, const Av::SetTeamColor& set);
    void On(AgentId agent, const Av::SetPose& set);

    void On(AgentId agent, const Av::CreateGadget& create);
    void On(AgentId agent, const Av::DestroyGadget&);
    void On(AgentId agent, const Av::CreateItem& create);
    void On(AgentId agent, const Av::ItemRemove&);
    void On(AgentId agent, const Av::ItemPickUp& pickUp);
    void On(AgentId agent, const Av::ItemRebuild&);
    void On(AgentId agent, const Av::ItemDropFrom& drop);
    void On(AgentId agent, const Av::ItemSetOwner& set);

    void On(AgentId agent, const Av::SetControlledAgent&);
    void On(AgentId agent, const Av::SetTarget&);
    void On(AgentId, const Av::SetControlledMarker& set);
    void On(AgentId, const Av::SetCinematic& set);
    void On(AgentId, const Av::RefreshPartyAll&);
    void On(AgentId, const Av::GroundEffect& effect);
    void On(AgentId, const Av::PreloadSkill& preload);
    void On(AgentId, const Av::MusicPlay& play);

    AvScene& m_scene;
};
