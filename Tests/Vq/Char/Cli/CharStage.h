// The stores on a channel of their own, in a game that only takes notes.
#pragma once

#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Vq/Char/Cli/CharStores.h"

class CCharStage : public ICharHost, IClock {
public:
    static constexpr AgentId PLAYER = 7, HERO = 8;

    CCharStage() { stores.Listen(channel); }

    void ShowViews() {
        for (const auto& step : std::exchange(m_waiting, {})) step();
    }

    CMsgChannel channel;
    CMsgRecorder sent;
    CharStores stores{*this};
    uint32_t nowMs = 1000;
    bool isInGameMap = false;
    std::string notes;

private:
    IMsgConn* GetConn() override { return &sent; }
    AgentId GetControlledAgent() const override { return PLAYER; }
    bool IsInGameMap() const override { return isInGameMap; }
    bool MayChangeSkills() const override { return !isInGameMap; }
    void AfterViews(std::function<void()> step) override { m_waiting.Add(std::move(step)); }
    void PreloadSkill(uint32_t) override {}
    void FloatExperience(uint32_t gain) override { notes += StrPrintf("experience %u; ", gain); }
    void FloatFactionPoints(uint32_t faction, uint32_t gain) override {
        notes += StrPrintf("faction %u: %u; ", faction, gain);
    }
    void PostNotice(CodedView) override { notes += "notice; "; }
    uint32_t GetMs() override { return nowMs; }
    uint64_t GetFileTime() override { return 0; }

    PropContext m_context{(TextContextRegister(), true), this};
    const CPropScope m_scope{&m_context};
    TArray<std::function<void()>> m_waiting;
};
