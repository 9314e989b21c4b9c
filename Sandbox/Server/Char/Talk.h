// Conversations. A speaker's greeting says a page and offers replies, and each reply does the same again.
//
//     TalkAddSpeaker(game, FOLK_SMITH, spot, NPC_BANG_TRADE, [](CTalk& talk) {
//         talk.Say(Words(TEXT_SMITH_GREETS));
//         talk.Offer(TALK_ICON_ASK, Words(TEXT_ASK_FOR_A_SWORD), GiveSword);
//     });
#pragma once

#include "Sandbox/Server/Char/Folk.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/CharMerchantMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"

// The options' types, by what the sandbox paints for them.
enum ETalkIcon : uint8_t {
    TALK_ICON_ASK = 11,
    TALK_ICON_LEAVE = 15,
    TALK_ICON_ACCEPT = 3,
    TALK_ICON_QUEST = 16,
    TALK_ICON_REWARD = 23,
    TALK_ICON_TRADE = 5,
    TALK_ICON_TRAVEL = 6,
    TALK_ICON_SKILL = CHAR_DIALOG_OPTION_SKILL,
};

class CTalk {
public:
    using Page = std::function<void(CTalk&)>;

    CTalk(CPlayer& itsPlayer, CActor& itsSpeaker) : player(itsPlayer), speaker(itsSpeaker) {}

    CPlayer& player;
    CActor& speaker;

    // A page that says nothing closes the window.
    void Say(const CodedWords& text);
    // Adds a reply to what Say has said. Without a page it ends the conversation.
    void Offer(ETalkIcon icon, const CodedWords& text, Page page = {}, uint32_t skill = 0);
    // Adds a reply that opens one of the client's windows.
    void OfferWindow(ETalkIcon icon, const CodedWords& text, ECharWindow window, uint32_t value = 0);

private:
    friend class CTalks;
    bool m_hasSaid = false;
};

constexpr uint32_t TALK_FIRST_CODE = 0x0A00'0000;

// Kept for an actor who can be talked to.
struct Speaker {
    CTalk::Page greet;
    // What floats over its head for each player; NPC_BANGS for nothing.
    std::function<ENpcBang(CPlayer&)> getBang;
    // Gets the replies of windows that the speaker has opened. They have meanings of their own, from
    // TALK_FIRST_CODE up.
    std::function<void(CPlayer&, uint32_t code)> onCode = {};
};

// The answer to what a player has asked for in such a window: an ECharTransactError, or that it is done.
void TalkAnswer(CPlayer& player, ECharTransaction service, const std::optional<uint32_t>& error);

CActor& TalkAddSpeaker(CGame& game, EFolk folk, const PlaceSpot& spot, ENpcBang bang, CTalk::Page greet);
// What some speaker has for him has changed.
void TalkRefreshBangs(CPlayer& player);
// What this one has for everybody has changed.
void TalkRefreshBang(CActor& speaker);

class CTalks final : public CWorldRules {
public:
    explicit CTalks(CGameServer& server);

    void OnActorShow(CActor& actor, CPlayer& viewer) override;

private:
    static void Turn(CPlayer& player, CActor& speaker, const CTalk::Page& page);

    void OnTalk(CPlayer& player, const CharMsgTalk& msg);
    void OnReply(CPlayer& player, const CharMsgDialogReply& msg);
};
