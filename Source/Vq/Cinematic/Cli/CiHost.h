// The interface through which cinematics reach the rest of the game. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Sound/Snd.h"
#include "Net/Msg/MsgConn.h"

// The view of a character.
class ICineActor {
public:
    virtual ~ICineActor() = default;

    virtual Coord3f GetPosition() const = 0;  // of the feet
    virtual float GetHeight() const = 0;

    virtual void Fade(float opacity, uint32_t ms) = 0;
    virtual void ShowWeapons(bool show) = 0;
    virtual void SetVoice(const HSound& sound) = 0;  // moves the lips; null for none
    // Offset 0 picks a random variant of the animation.
    virtual void Animate(uint32_t animation, uint32_t offset, bool loops) = 0;
    virtual void EndAnimationLoop() = 0;
    virtual void PlayModelSequence(uint32_t sequence, bool loops) = 0;
    virtual void StopModelSequence(uint32_t sequence) = 0;
    virtual void SetModelSequenceRate(uint32_t sequence, float rate) = 0;
};

class ICineHost {
public:
    virtual ~ICineHost() = default;

    virtual IMsgConn* GetConn() = 0;
    virtual ICineActor* FindActor(AgentId agent) = 0;

    // Informs the map and the agent views, and pauses downloads.
    virtual void SetCinematicMode(bool isOn) = 0;
    virtual uint32_t GetMapId() const = 0;
    virtual std::optional<float> GetAltitude(Coord2f at) const = 0;
    virtual void FadeEnvironment(uint32_t fromTag, uint32_t toTag) = 0;
    virtual void SetTerrainUpdates(bool allow) = 0;
};
