// Replaces the agent views in tests for the object's lifetime, and records the reports to them.
//
//     CAvRecording views;
//     ...
//     EXPECT_EQ(views.Take(), (AvReports{{wolf, Av::Attack{player, 0}}, {wolf, Av::WaitStrike{}}}));
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "Vq/AgentView/Link/AvLink.h"

using AvReports = std::vector<std::pair<AgentId, Av::Event>>;

class CAvRecording final : public IAvLink {
public:
    CAvRecording() { AvSetLink(this); }
    ~CAvRecording() override { AvSetLink(nullptr); }

    // The reports since the last call.
    AvReports Take() { return std::exchange(m_reports, {}); }

    void Report(AgentId agent, const Av::Event& event) override {
        m_reports.emplace_back(agent, event);
        if (std::holds_alternative<Av::CreateChar>(event)) bodies[agent] = {{}, USUAL_HEIGHT, true};
        if (std::holds_alternative<Av::DestroyChar>(event)) bodies.erase(agent);
        if (std::holds_alternative<Av::SetTarget>(event)) m_target = agent;
        if (const auto* cinematic = std::get_if<Av::SetCinematic>(&event)) m_isCinematic = cinematic->isOn;
    }
    void Defer(std::function<void()> call) override { call(); }
    std::optional<AvBody> FindBody(AgentId agent) const override {
        const auto found = bodies.find(agent);
        return found == bodies.end() ? std::nullopt : std::optional(found->second);
    }
    AgentId GetManualTarget() const override { return m_target; }
    bool IsCinematic() const override { return m_isCinematic; }

    std::map<AgentId, AvBody> bodies;

private:
    static constexpr float USUAL_HEIGHT = 72;

    AvReports m_reports;
    AgentId m_target = 0;
    bool m_isCinematic = false;
};
