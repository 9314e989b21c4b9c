#include "Vq/Ui/Widgets/UiJourney.h"

#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

UiJourneyWatch UiJourneyOnAbandoned(const std::function<void()>& onAbandoned) {
    const auto listen = [&](FrameMsgId refusal) {
        return FrameSubscribe(refusal, [=](FrameMsg&) { onAbandoned(); });
    };
    return {listen(&UI_MSG_TRAVEL_ABANDONED), listen(&UI_MSG_PARTY_NOTICE), listen(&UI_MSG_MISSION_MESSAGE),
            FrameSubscribe(UI_MSG_PARTY_ENTER_STATE, [=](bool isEntering) {
                if (!isEntering) onAbandoned();
            })};
}
