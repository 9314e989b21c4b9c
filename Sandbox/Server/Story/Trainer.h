// The trainer. Her replies are every way to gain a skill: a lesson, a capture, a tome, a second profession
// and a sealed deck. She also has a hound to give away.
#pragma once

#include "Sandbox/Server/Char/Talk.h"
#include "Vq/Protocol/CharMerchantMsg.h"

CActor& TrainerAdd(CGame& game, const PlaceSpot& spot);

// Brings her hound, and hears the answers to what she has offered.
class CTraining final : public CWorldRules {
public:
    explicit CTraining(CGameServer& server);

    void OnPlayerEnter(CPlayer& player) override;

private:
    void OnOfferReply(CPlayer& player, const CharMsgSkillOfferReply& msg);
    void OnCapture(CPlayer& player, const CharMsgCaptureChoose& msg);
    void OnCaptureCancel(CPlayer& player, const CharMsgCaptureCancel&);
};
