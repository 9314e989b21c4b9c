#include "Sandbox/Server/Story/Officials.h"

#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Recruiting.h"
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
    talk.Offer(TALK_ICON_TRADE, Words(TEXT_QUARTERMASTER_HEROES), RecruitingOffer);
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

}  // namespace

void OfficialsAdd(CGame& game) {
    const auto add = [&](EFolk folk, const char* spot, ENpcBang bang, CTalk::Page greet) -> CActor& {
        return TalkAddSpeaker(game, folk, game.GetPlace().GetSpot(spot), bang, std::move(greet));
    };
    add(FOLK_STOREKEEPER, "storekeeper", NPC_BANG_TRADE, SpeakerStorekeeper);
    add(FOLK_STEWARD, "steward", NPC_BANG_TALK, SpeakerSaying(TEXT_STEWARD_GREETS));
    add(FOLK_QUARTERMASTER, "quartermaster", NPC_BANG_TRADE, SpeakerQuartermaster)
        .GetState<Speaker>()
        .onCode = RecruitingAnswer;
    add(FOLK_SETTER, "setter", NPC_BANG_TALK, SpeakerSaying(TEXT_SETTER_GREETS));
    add(FOLK_PRISER, "priser", NPC_BANG_TALK, SpeakerSaying(TEXT_PRISER_GREETS));
}
