#include "Vq/Cinematic/Cli/CinematicCli.h"

#include <map>

#include "Base/Rtl/Prop.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Cinematic/Cli/CiClient.h"
#include "Vq/Download/Download.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Protocol/AgentDefs.h"

namespace {

class CViewActor final : public ICineActor {
public:
    explicit CViewActor(AgentId agent) : m_agent(agent) {}

private:
    Coord3f GetPosition() const override { return AvGetPosition(m_agent); }
    float GetHeight() const override { return AvGetHeight(m_agent); }
    void Fade(float opacity, uint32_t ms) override { AvCharFade(m_agent, opacity, ms); }
    void ShowWeapons(bool show) override { AvCharReequip(m_agent, !show); }
    void SetVoice(const HSound& sound) override {
        if (sound)
            AvCharSetLipSync(m_agent, sound);
        else
            AvCharStopLipSync(m_agent);
    }
    void Animate(uint32_t animation, uint32_t offset, bool loops) override {
        AvCharPlaySequence(m_agent, animation, loops, offset);
    }
    void EndAnimationLoop() override { AvCharEndSequence(m_agent); }
    void PlayModelSequence(uint32_t sequence, bool loops) override {
        AvDeformerStart(m_agent, sequence, !loops);
    }
    void StopModelSequence(uint32_t sequence) override { AvDeformerStop(m_agent, sequence); }
    void SetModelSequenceRate(uint32_t sequence, float rate) override {
        AvDeformerSetWeight(m_agent, sequence, rate);
    }

    const AgentId m_agent;
};

// A script may come before there is a map, so each function checks for one.
class CGameHost final : public ICineHost {
    IMsgConn* GetConn() override { return NetGameClientGetGameConn(); }
    ICineActor* FindActor(AgentId agent) override {
        return AvValidate(agent) ? &m_actors.try_emplace(agent, agent).first->second : nullptr;
    }
    void SetCinematicMode(bool isOn) override {
        if (isOn) {
            if (MapIsCreated()) MapCinematicBegin();
            AvCinematicBegin();
        } else {
            // A skipped script never reaches its own CINE_TERRAIN_UPDATES.
            SetTerrainUpdates(true);
            MapCinematicEnd();
            AvCinematicEnd();
        }
        DownloadSetPaused(isOn);
    }
    uint32_t GetMapId() const override { return MapIsCreated() ? MapGetId() : 0; }
    std::optional<float> GetAltitude(Coord2f at) const override {
        return MapIsCreated() ? std::optional(MapGetTerrainAltitude(at)) : std::nullopt;
    }
    void FadeEnvironment(uint32_t fromTag, uint32_t toTag) override {
        if (MapIsCreated()) MapFadeEnvironment(fromTag, toTag);
    }
    void SetTerrainUpdates(bool allow) override {
        if (MapIsCreated()) MapSetTerrainUpdates(allow);
    }

    std::map<AgentId, CViewActor> m_actors;
};

struct CinematicContext {
    CinematicContext();

    CGameHost host;
    CCinematicCli client{host};
    CMsgChannel channel;
    AgentId actor = 0;
};

CinematicContext& GetContext() { return PropContextGet()->Get<CinematicContext>(PROP_SLOT_CINEMATIC); }

class CStageAgent final : public IAgentObject {
    void OnAgentNotify(const AgentNotify& notify) override {
        if (!PropContextGet()->Has(PROP_SLOT_CINEMATIC)) return;
        AgentId& actor = GetContext().actor;
        if (notify.code == NOTIFY_CREATE) actor = notify.targetAgent;
        if (notify.code == NOTIFY_DESTROY && actor == notify.targetAgent) actor = 0;
    }
};

CinematicContext::CinematicContext() {
    client.Listen(channel);
    AgentRegisterDef(VQ_AGENTDEF_CINEMATIC,
                     [](AgentId, uint32_t) { return std::make_unique<CStageAgent>(); });
}

}  // namespace

void CinematicCliRegister() {
    PropRegister<CinematicContext>(PROP_SLOT_CINEMATIC);
    // What one context listens to, each will get.
    static const auto s_defs = PropContext(true).Get<CinematicContext>(PROP_SLOT_CINEMATIC).channel.GetDefs();
    MsgChannelGet().Delegate(s_defs, []() -> const CMsgChannelBase& { return GetContext().channel; });
}

void CinematicCliReset() {
    GetContext().client.Reset();
    GetContext().actor = 0;
}

bool CinematicCliIsRunning() { return GetContext().client.IsRunning(); }
CineFrame CinematicCliGetCamera(float seconds) { return GetContext().client.GetCamera(seconds); }
void CinematicCliSendSkip() { GetContext().client.SendSkip(); }
AgentId CinematicCliGetActor() { return GetContext().actor; }
