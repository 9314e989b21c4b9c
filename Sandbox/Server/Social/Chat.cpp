#include "Sandbox/Server/Social/Chat.h"

#include "Base/Rtl/Find.h"
#include "Engine/Sound/Snd.h"
#include "Sandbox/Server/Char/Body.h"
#include "Sandbox/Server/Social/Assets.h"
#include "Sandbox/Server/Social/Party.h"
#include "Sandbox/Server/Social/Reach.h"
#include "Sandbox/Server/Social/Unlocks.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/MissionPlayMsg.h"

namespace {

constexpr uint32_t DANCE = SndKeyFromName("edance");
constexpr uint32_t PROMOTION_SECONDS = 360;

struct Gesture {
    std::u16string_view command;
    uint32_t sequence;
    TTextId<0, 1> words;
    TTextId<0, 2> wordsAtOther;
};
constexpr Gesture GESTURES[] = {
    {u"wave", SndKeyFromName("ewave"), TEXT_CHAT_WAVES, TEXT_CHAT_WAVES_AT},
    {u"bow", SndKeyFromName("ebow"), TEXT_CHAT_BOWS, TEXT_CHAT_BOWS_AT},
    {u"cheer", SndKeyFromName("echeer"), TEXT_CHAT_CHEERS, TEXT_CHAT_CHEERS_AT},
};

// The same commands in German.
constexpr std::pair<std::u16string_view, std::u16string_view> TRANSLATIONS[] = {
    {u"winken", u"wave"}, {u"verbeugen", u"bow"},   {u"jubeln", u"cheer"}, {u"hinsetzen", u"sit"},
    {u"sitzen", u"sit"},  {u"aufstehen", u"stand"}, {u"tanzen", u"dance"},
};

// Kept for a connection: where in its ring the client has kept the next line.
struct Ring {
    uint32_t slot = 0;
};

// Sitting and dancing end when he does anything else.
class CSitting final : public IActivity {
public:
    explicit CSitting(CActor& actor) : m_actor(actor) { BodySetStatus(actor, CHAR_STATUS_SITTING, true); }
    ~CSitting() { BodySetStatus(m_actor, CHAR_STATUS_SITTING, false); }
    bool IsPastime() const override { return true; }

private:
    CActor& m_actor;
};
class CDancing final : public IActivity {
    bool IsPastime() const override { return true; }
};

void Tell(const CPlayer& speaker, std::span<CPlayer* const> listeners, const auto& getWords,
          const auto& attribution) {
    for (CPlayer* listener : ReachFilter(speaker, listeners)) {
        if (!listener->HasEntered()) continue;
        WordsSendPieces<CharMsgChatText>(*listener, getWords(*listener));
        MsgConnSend(*listener, attribution);
    }
}

void TellSaid(const CPlayer& speaker, std::span<CPlayer* const> listeners, std::u16string_view text,
              const auto& attribution) {
    const auto translate = [&](const CPlayer& to) { return Words(TEXT_ID_LITERAL, to.Translate(text)); };
    Tell(speaker, listeners, translate, attribution);
}

void Say(CPlayer& speaker, std::span<CPlayer* const> listeners, ECommType type, std::u16string_view text) {
    TellSaid(speaker, listeners, text, CharMsgChatOfPlayer{static_cast<uint16_t>(speaker.id), type});
}

void Narrate(CPlayer& player, const CodedWords& words) {
    Tell(
        player, player.game.GetPlayers(), [&](const CPlayer&) { return words; },
        CharMsgChatNotice{static_cast<uint16_t>(player.id), COMM_TYPE_EMOTE});
}

// Returns whether the command is a gesture or a pastime.
bool Emote(CPlayer& player, std::u16string_view command, const CActor* target) {
    const Gesture* gesture = FindBy(GESTURES, &Gesture::command, command);
    if (!gesture && command != u"sit" && command != u"stand" && command != u"dance") return false;
    CActor& actor = *player.GetActor();
    if (actor.isDead) return true;
    actor.Interrupt();
    if (player.game.GetMoves().IsWalking(actor.agent)) player.game.GetMoves().Stop(actor.agent);

    if (command == u"sit") {
        actor.Begin(std::make_unique<CSitting>(actor));
    } else if (command == u"dance") {
        actor.Begin(std::make_unique<CDancing>());
        BodyTell(actor, CHAR_EVENT_EMOTE_LOOPED, DANCE);
    } else if (gesture) {
        const CPlayer* other = target && target != &actor ? target->player : nullptr;
        if (other) player.game.GetMoves().TurnTowards(actor.agent, target->GetPoint().Xy());
        BodyTell(actor, CHAR_EVENT_EMOTE, gesture->sequence);
        Narrate(player, other ? Words(gesture->wordsAtOther, player.GetName(), other->GetName())
                              : Words(gesture->words, player.GetName()));
    }
    return true;
}

// Returns whether it was understood.
bool ChangeAccount(CPlayer& player, std::u16string_view command, std::u16string_view arguments) {
    if (command == u"promotion") {
        UnlockStartPromotion(player, 0, PROMOTION_SECONDS);
        return true;
    }
    const size_t blank = arguments.rfind(u' ');
    if (blank == arguments.npos) return false;
    const std::u16string_view name = arguments.substr(0, blank);
    std::u16string_view digits = arguments.substr(blank + 1);
    const std::optional<uint32_t> number = StrToUnsigned(digits);
    if (number && command == u"feature") {
        MsgConnSend(player, MissionMsgConfigValue{name, *number});
        return true;
    }
    return number && command == u"unlock" && (name == u"skill" || name == u"upgrade") &&
           UnlockGrant(player, name == u"skill" ? UNLOCK_SKILL : UNLOCK_UPGRADE, *number);
}

void Command(CPlayer& player, std::u16string_view text, AgentId target) {
    const std::u16string typed = StrLower(StrTokenize(text, u" ").value_or(u""));
    const auto* translation =
        FindBy(TRANSLATIONS, &std::pair<std::u16string_view, std::u16string_view>::first, typed);
    const std::u16string_view command = translation ? translation->second : typed;
    if (command == u"idler") return MsgConnSend(player, CharMsgOpenReport{StrTrim(text), true});
    if (!Emote(player, command, player.game.FindActor(target)) &&
        !ChangeAccount(player, command, StrTrim(text)))
        PlayerNotify(player, Words(TEXT_CHAT_NO_SUCH_COMMAND), COMM_TYPE_ERROR);
}

}  // namespace

CChat::CChat(CGameServer& server) : CWorldRules(server), m_guilds(*server.FindRules<CGuilds>()) {
    server.GetChannel().Register(MsgHandlers<&CChat::OnText>(), *this);
    Listen(&CChat::OnVote);
}

void CChat::OnVote(CPlayer& player, const CharMsgVote& message) {
    PlayerNotify(player, Words(TEXT_CHAT_REPORTED, message.name.View()), COMM_TYPE_NOTICE);
}

void CChat::OnActorShow(CActor& actor, CPlayer& viewer) {
    if (dynamic_cast<CDancing*>(actor.GetActivity()))
        MsgConnSend(viewer, CharMsgEvent{CHAR_EVENT_EMOTE_LOOPED, actor.agent, DANCE});
}

void CChat::SayToGuild(CPlayer& speaker, ECommType type, std::u16string_view text) {
    const GuildRecord* guild = m_guilds.book.FindOf(speaker.character.account);
    if (!guild) return PlayerNotify(speaker, Words(TEXT_CHAT_NO_GUILD), COMM_TYPE_ERROR);
    const bool isToAlliance = type == COMM_TYPE_ALLIANCE;
    TellSaid(speaker, m_guilds.GetPlayers(*guild, isToAlliance), text,
             CharMsgChatOfName{type, speaker.GetName(), isToAlliance ? guild->tag : GuildMsgTag()});
}

void CChat::OnText(CGamePlayer& connection, const CommMsgText& message) {
    const uint32_t slot = connection.GetState<Ring>().slot++ % COMM_RELAY_SLOTS;
    CPlayer* player = PlayerOfConnection(connection);
    const std::u16string_view line = message.text;
    const std::u16string_view text = StrTrim(line.substr(!line.empty()));
    if (!player || text.empty()) return;

    switch (line[0]) {
        case COMM_MARK_WHISPER: return MsgConnSend(connection, CommMsgRelay{slot});
        case COMM_MARK_GUILD: return SayToGuild(*player, COMM_TYPE_GUILD, text);
        case COMM_MARK_ALLIANCE: return SayToGuild(*player, COMM_TYPE_ALLIANCE, text);
    }
    TArray<CPlayer*> present = player->game.GetPlayers();
    if (!player->GetActor()) {
        // Those who watch a game are heard only by each other.
        present.RemoveIf([](const CPlayer* other) { return other->GetActor(); });
        return TellSaid(*player, present, text,
                        CharMsgChatOfName{COMM_TYPE_OBSERVERS, player->GetName(), {}});
    }
    switch (line[0]) {
        case COMM_MARK_LOCAL: return Say(*player, present, COMM_TYPE_LOCAL, text);
        case COMM_MARK_PARTY: return Say(*player, PartyOf(*player).players, COMM_TYPE_PARTY, text);
        case COMM_MARK_COMMAND: return Command(*player, text, message.target);
        case COMM_MARK_TRADE:
            if (player->game.desc.isOutpost) return Say(*player, present, COMM_TYPE_TRADE, text);
            return PlayerNotify(*player, Words(TEXT_CHAT_TRADE_IN_OUTPOSTS), COMM_TYPE_ERROR);
    }
}
