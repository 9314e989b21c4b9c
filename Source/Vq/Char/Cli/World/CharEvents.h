// Events of characters. An event changes health and energy at once, and is passed to the agent views, which
// show it in its turn. Allocates nothing during a fight.
#pragma once

#include "Net/Msg/MsgChannel.h"
#include "Vq/Char/Cli/CharCli.h"

struct CharContext;

class CCharEvents {
public:
    explicit CCharEvents(CharContext& chars) : m_chars(chars) {}
    void Listen(CMsgChannel& channel);
    void Reset();

    const CharVitals& GetVitals(AgentId agent) const;
    AgentId GetMarkedAgent() const { return m_markedAgent; }

private:
    // Parameters that have been sent for the next emote.
    struct Emote {
        uint32_t flags, variant, strength, gesture, trophy;
    };

    void OnEvent(const CharMsgEvent& event) { OnEventWith({event.type, event.agent, 0, event.value}); }
    void OnEventWith(const CharMsgEventWith& event);
    void OnChange(const CharMsgChange& change) { OnChangeBy({change.kind, change.agent, 0, change.value}); }
    void OnChangeBy(const CharMsgChangeBy& change);
    void OnEnergyLimit(const CharMsgEnergyLimit& message);
    void OnStatusInit(const CharMsgStatusInit& message);
    void OnStatus(const CharMsgStatus& message);

    CharVitals& EditVitals(AgentId agent);
    void Apply(const CharMsgEventWith& event);
    void Apply(const CharMsgChangeBy& change);
    void SetStatus(AgentId agent, uint32_t status, void (*show)(AgentId agent, uint32_t status));
    void ChangeTraits(const CharMsgEventWith& event);
    void ShowEmote(const CharMsgEventWith& event);
    void Show(const CharMsgChangeBy& change);

    CharContext& m_chars;
    TArray<CharVitals> m_vitals;  // indexed by agent
    Emote m_emote = {};
    uint32_t m_cause = 0;  // the skill that causes the next change of health
    AgentId m_markedAgent = 0;
};
