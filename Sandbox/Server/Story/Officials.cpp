#include "Sandbox/Server/Story/Officials.h"

#include "Sandbox/Server/Social/Stewards.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Quartermaster.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Sandbox/Server/Story/Speakers.h"

namespace {

void SpeakerStorekeeper(CTalk& talk) {
    talk.Say(Words(TEXT_STOREKEEPER_GREETS));
    talk.OfferWindow(TALK_ICON_TRADE, Words(TEXT_STOREKEEPER_OPEN), CHAR_WINDOW_STORAGE,
                     CharMsgOpenWindow::STORAGE_MATERIALS);
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

void SpeakerQuartermaster(CTalk& talk) {
    talk.Say(Words(TEXT_QUARTERMASTER_GREETS));
    talk.Offer(TALK_ICON_TRADE, Words(TEXT_QUARTERMASTER_OPEN), QuartermasterOpen);
    talk.OfferWindow(TALK_ICON_ASK, Words(TEXT_QUARTERMASTER_MERCENARIES), CHAR_WINDOW_MERCENARIES);
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

void SpeakerSteward(CTalk& talk) {
    talk.Say(Words(TEXT_STEWARD_GREETS) + StewardGetFees(talk.player));
    QuestAddReplies(talk);
    talk.Offer(TALK_ICON_TRADE, Words(TEXT_STEWARD_OPEN), StewardOpen);
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

CTalk::Page SpeakerEnvoy(EFaction faction, TextId greeting) {
    return [=](CTalk& talk) {
        talk.Say(Words(greeting));
        QuestAddReplies(talk);
        if (EnvoyMayBeJoined(talk.player, faction))
            talk.Offer(TALK_ICON_ACCEPT, Words(TEXT_ENVOY_JOIN), [=](CTalk& next) {
                if (EnvoyJoin(next, faction)) SpeakerSaying(TEXT_ENVOY_JOINED)(next);
            });
        talk.Offer(TALK_ICON_TRADE, Words(TEXT_ENVOY_GIVE), [=](CTalk& next) { EnvoyOpen(next, faction); });
        talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
    };
}

}  // namespace

void OfficialsAdd(CGame& game) {
    const auto add = [&](EFolk folk, const char* spot, ENpcBang bang, CTalk::Page greet) -> CActor& {
        return TalkAddSpeaker(game, folk, game.GetPlace().GetSpot(spot), bang, std::move(greet));
    };
    add(FOLK_STOREKEEPER, "storekeeper", NPC_BANG_TRADE, SpeakerStorekeeper);
    add(FOLK_STEWARD, "steward", NPC_BANG_TALK, SpeakerSteward);
    add(FOLK_QUARTERMASTER, "quartermaster", NPC_BANG_TRADE, SpeakerQuartermaster)
        .GetState<Speaker>()
        .onCode = QuartermasterAnswer;
    add(FOLK_SETTER, "setter", NPC_BANG_TALK, SpeakerEnvoy(FACTION_SETTERS, TEXT_SETTER_GREETS));
    add(FOLK_PRISER, "priser", NPC_BANG_TALK, SpeakerEnvoy(FACTION_PRISERS, TEXT_PRISER_GREETS));
}
