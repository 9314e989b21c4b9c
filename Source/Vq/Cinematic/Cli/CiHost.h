// What a cinematic needs of the game around it. On the interactive thread.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Sound/Snd.h"
#include "Net/Msg/MsgConn.h"

// A character's view.
class ICineActor {
public:
    virtual ~ICineActor() = default;

    virtual Coord3f GetPosition() const = 0;  // of its feet
    virtual float GetHeight() const = 0;

    virtual void Fade(float opacity, uint32_t ms) = 0;
    virtual void ShowWeapons(bool show) = 0;
    virtual void SetVoice(const HSound& sound) = 0;  // its lips move with it; null for none
    // An offset of 0 chooses among the animation's variants at random.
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

    // For the map and the agent views; downloads rest meanwhile.
    virtual void SetCinematicMode(bool isOn) = 0;
    virtual uint32_t GetMapId() const = 0;
    virtual std::optional<float> GetAltitude(Coord2f at) const = 0;
    virtual void FadeEnvironment(uint32_t fromTag, uint32_t toTag) = 0;
    virtual void SetTerrainUpdates(bool allow) = 0;
};
