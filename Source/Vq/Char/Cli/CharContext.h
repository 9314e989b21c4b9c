// A context's character client: its parts, and their connection to the rest of the game. For this folder
// alone.
#pragma once

#include "Vq/Char/Cli/CharAccount.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharMerchants.h"
#include "Vq/Char/Cli/CharStores.h"
#include "Vq/Char/Cli/CharTalk.h"
#include "Vq/Char/Cli/World/CharEvents.h"
#include "Vq/Char/Cli/World/CharObserver.h"
#include "Vq/Char/Cli/World/CharRoster.h"
#include "Vq/Char/Cli/World/CharScene.h"
#include "Vq/Char/Cli/World/Character.h"

struct CharContext final : ICharHost {
    CharContext();
    ~CharContext() override;
    void Reset();

    // The player's character. Null while it isn't in the world, and for observers.
    CCharacter* GetControlled() const { return CharFind(m_controlled); }
    CCharacter* GetControlledAlive() const;
    void SetControlled(CCharacter* character);
    void FaceWithControlled(AgentId other) const;
    // Call it when the mission begins or restarts.
    void Restart();

    bool IsInOutpost() const;
    IMsgConn* GetConn() override;
    AgentId GetControlledAgent() const override;
    bool IsInGameMap() const override;

    CMsgChannel channel;
    CharStores stores{*this};
    CCharRoster roster{*this};
    CCharEvents events{*this};
    CCharScene scene{*this};
    CCharObserver observer{*this};
    CCharTalk talk{*this};
    CCharMerchants merchants{*this};
    CCharAccount account;

    uint32_t localPlayer = 0;    // the player whose character was last controlled
    TArray<AgentId> liveAgents;  // agents with a CCharacter of a known class
    IMsgConn* testConn = nullptr;

private:
    bool MayChangeSkills() const override { return IsInOutpost() || account.IsSynthetic(); }
    void AfterViews(std::function<void()> step) override;
    void PreloadSkill(uint32_t skill) override;
    void FloatExperience(uint32_t gain) override;
    void FloatFactionPoints(uint32_t faction, uint32_t gain) override;
    void PostNotice(CodedView text) override;

    void ForEachPart(auto visit);

    AgentId m_controlled = 0;
};

CharContext& CharContextGet();
// Null while the context is being destroyed, since its agents outlive this object.
CharContext* CharContextFind();
