// The server's orders for the scene: equipment, projectiles, effects, sounds, statues, and drawings on the
// compass. Most are only passed on to the agent views or the interface.
#pragma once

#include <unordered_set>

#include "Engine/Sound/Snd.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Protocol/CharSceneMsg.h"

struct CharContext;

class CCharScene {
public:
    explicit CCharScene(CharContext& chars) : m_chars(chars) {}
    void Listen(CMsgChannel& channel);
    // Fades out the sounds.
    void Reset();

private:
    void OnTransform(const CharMsgTransform& message);
    void OnComboState(const CharMsgComboState& message);
    void OnRebuild(const CharMsgRebuild& message);
    void OnSoundAt(const CharMsgSoundAt& message);
    void OnPrefetch(const CharMsgPrefetch& message);

    CharContext& m_chars;
    TArray<HSound> m_sounds;
    std::unordered_set<FileId> m_prefetched;
};
