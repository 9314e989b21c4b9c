// The server's orders for the scene: what characters wear and shoot, effects, sounds, statues and drawings on
// the compass. Nearly all only pass through, to the agent views or the interface.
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
    // Its sounds fade out.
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
