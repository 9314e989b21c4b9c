// What the sandbox's people have to say. Their replies are how a player tries things out.
#pragma once

#include "Sandbox/Server/Char/Talk.h"
#include "Vq/Protocol/CharVendorMsg.h"

// Stories, the tour, other shapes, and emotes.
void SpeakerElder(CTalk& talk);
// Skills, a second profession, and a pet.
void SpeakerTrainer(CTalk& talk);
// One page.
CTalk::Page SpeakerSaying(TextId text);
// A word in passing, over the speaker's head.
void SpeakerPasserBy(CTalk& talk);

// Brings the pet that the trainer gave, and hears where a skill that she offered is to go.
class CTraining final : public CWorldRules {
public:
    explicit CTraining(CGameServer& server);

    void OnPlayerEnter(CPlayer& player) override;

private:
    void OnOfferReply(CPlayer& player, const CharMsgSkillOfferReply& msg);
};
