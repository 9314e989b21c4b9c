// Everybody on the map, for observers: a click on somebody has the camera follow him.
#include "Engine/Gr/Scene/GrRender.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Chart/GmMapDots.h"
#include "Vq/Ui/Game/Map/GmMapLayers.h"
#include "Vq/Ui/Game/Map/GmMapWindowView.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class CPeopleLayer final : public IGmMapLayer {
    static constexpr float HALF_DOT = 7;

public:
    explicit CPeopleLayer(CGmMapWindowView& view) : m_view(view) {}

    void Update(float) override {
        m_points.Clear();
        m_agents.Clear();
        for (GmMapDot& dot : m_dots.Find()) {
            m_points.Add(m_view.ToMap(dot.point));
            m_agents.Add(dot.agent);
            const auto [x, y, z] = GmMapToModel(m_points[m_points.Count() - 1]);
            dot.point = {x, y};
        }
        m_dots.Draw(HALF_DOT / m_view.GetChart().scale, AvGetControlledAgent());
    }
    void Render(const RectF&) override {
        GrModelListSetCamera(m_dots.GetModels());
        GrDeviceRenderModels(m_dots.GetModels());
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_WATCHED_AGENT_CHANGED, [&](AgentId agent) {
            // An agent that the observer has clicked is visible already, so the view stays.
            if (std::exchange(m_clicked, 0) != agent) m_view.GlideTo(m_view.GetFollowedPoint());
        });
    }

    bool Click(Coord2f point, const FrameMsgMouse& mouse) override {
        const AgentId agent = Find(point);
        if (!agent) return false;
        m_clicked = agent;
        const uint32_t how = mouse.flags & FRAME_MOUSE_DOUBLE_CLICK ? UiMsgGameSelect::FLAG_DBL_CLICK
                                                                    : UiMsgGameSelect::FLAG_NO_INTERACT;
        FrameBroadcastMsg(UI_MSG_GAME_SELECT, {UiMsgGameSelect::FLAG_DUE_TO_CLICK | how, agent});
        return true;
    }
    GmMapTip FindTip(Coord2f point) const override {
        const AgentId agent = Find(point);
        return agent ? GmMapTip{agent, CharCliAgentGetName(agent)} : GmMapTip();
    }

private:
    AgentId Find(Coord2f point) const {
        const std::optional<size_t> index =
            GmMapFindNearest(m_points, point, HALF_DOT / m_view.GetChart().scale);
        return index && AvValidate(m_agents[*index]) ? m_agents[*index] : 0;
    }

    CGmMapWindowView& m_view;
    CGmMapDots m_dots;
    TArray<Coord2f> m_points;
    TArray<AgentId> m_agents;  // the agent at each point
    AgentId m_clicked = 0;
};

}  // namespace

std::unique_ptr<IGmMapLayer> GmMapCreatePeopleLayer(CGmMapWindowView& view) {
    return std::make_unique<CPeopleLayer>(view);
}
