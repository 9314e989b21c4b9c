// A context's character client: all its parts, and how they reach the game around them. For the files of this
// folder.
#pragma once

#include "Vq/Char/Cli/CharAccount.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharStores.h"
#include "Vq/Char/Cli/CharTalk.h"
#include "Vq/Char/Cli/CharVendors.h"
#include "Vq/Char/Cli/World/CharEvents.h"
#include "Vq/Char/Cli/World/CharObserver.h"
#include "Vq/Char/Cli/World/CharRoster.h"
#include "Vq/Char/Cli/World/CharScene.h"
#include "Vq/Char/Cli/World/Character.h"

struct CharContext final : ICharHost {
    CharContext();
    ~CharContext() override;
    void Reset();

    // The one that the player moves. There is none while it is out of the world, and none for an observer.
    CCharacter* GetControlled() const { return CharFind(m_controlled); }
    CCharacter* GetControlledAlive() const;
    void SetControlled(CCharacter* character);
    void FaceWithControlled(AgentId other) const;
    // The mission begins, or begins anew.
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
    CCharVendors vendors{*this};
    CCharAccount account;

    uint32_t localPlayer = 0;    // whose character was last controlled
    TArray<AgentId> liveAgents;  // with a CCharacter of a known class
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
// Null while the context ends: its agents outlive this.
CharContext* CharContextFind();
