#include "Vq/Ui/Widgets/UiJourney.h"

#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Msg/UiMsgParty.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

UiJourneyWatch UiJourneyOnAbandoned(const std::function<void()>& onAbandoned) {
    const auto listen = [&](uint32_t refusal) {
        return FrameSubscribe(refusal, [=](FrameMsg&) { onAbandoned(); });
    };
    return {listen(UI_MSG_TRAVEL_ABANDONED.id), listen(UI_MSG_PARTY_NOTICE.id),
            listen(UI_MSG_MISSION_MESSAGE.id), FrameSubscribe(UI_MSG_PARTY_ENTER_STATE, [=](bool isEntering) {
                if (!isEntering) onAbandoned();
            })};
}
