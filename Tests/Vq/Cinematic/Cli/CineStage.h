// The cinematic client in a game with one character, on flat ground, that only takes notes.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Vq/Cinematic/Cli/CiClient.h"

class CCineStage : ICineHost, ICineActor {
public:
    static constexpr AgentId ACTOR = 7;
    static constexpr uint32_t TOKEN = 3;

    CCineStage() { cinematic.Listen(channel); }
    ~CCineStage() override { cinematic.Reset(); }

    // Sends it, binds the character and starts it.
    void Load(std::span<const std::byte> bytes) {
        for (bool isLast = false; !isLast;) {
            const auto chunk = bytes.first(std::min(bytes.size(), CINE_CHUNK_BYTES));
            channel.Deliver(CineMsgData{chunk});
            bytes = bytes.subspan(chunk.size());
            isLast = chunk.empty();
        }
        channel.Deliver(CineMsgBindCharacter{TOKEN, ACTOR, u"Ada"});
        channel.Deliver(CineMsgStart{});
    }

private:
    PropContext m_context{(TextContextRegister(), true)};
    const CPropScope m_scope{&m_context};

public:
    CMsgChannel channel;
    CMsgRecorder sent;
    std::string notes;
    UiCameraView gameCamera = {{100, 0, 0}, {0, 0, 0}, 1};
    Coord3f actorPosition = {500, 600, 0};
    CCinematicCli cinematic{*this};

private:
    IMsgConn* GetConn() override { return &sent; }
    ICineActor* FindActor(AgentId agent) override { return agent == ACTOR ? this : nullptr; }
    void SetCinematicMode(bool isOn) override { notes += isOn ? "on; " : "off; "; }
    uint32_t GetMapId() const override { return 12; }
    std::optional<float> GetAltitude(Coord2f at) const override {
        return at.x >= 0 ? std::optional(-40.0f) : std::nullopt;
    }
    void FadeEnvironment(uint32_t, uint32_t) override {}
    void SetTerrainUpdates(bool) override {}

    Coord3f GetPosition() const override { return actorPosition; }
    float GetHeight() const override { return 100; }
    void Fade(float opacity, uint32_t) override { notes += StrPrintf("opacity %g; ", opacity); }
    void ShowWeapons(bool) override {}
    void SetVoice(const HSound&) override {}
    void Animate(uint32_t animation, uint32_t, bool) override {
        notes += StrPrintf("animation %u; ", animation);
    }
    void EndAnimationLoop() override {}
    void PlayModelSequence(uint32_t, bool) override {}
    void StopModelSequence(uint32_t) override {}
    void SetModelSequenceRate(uint32_t, float) override {}

    const FrameSubscription m_view = FrameSubscribe(
        UI_MSG_CAMERA_GET_VIEW, [this](const FrameNothing&, UiCameraView& view) { view = gameCamera; });
};
