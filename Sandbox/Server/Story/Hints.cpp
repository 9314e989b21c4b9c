#include "Sandbox/Server/Story/Hints.h"

#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Char/HintIds.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Speakers.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

constexpr uint32_t DELAY_MS = 3000;  // so that he sees where he is first
constexpr uint32_t SECONDS = 12;

constexpr struct {
    EHint id;
    uint32_t mission;
    TextId forKeys, forTouch, forGamepad;
} HINTS[] = {
    {HINT_WALK, MISSION_TOWN, TEXT_HINT_WALK, TEXT_HINT_TOUCH_WALK, TEXT_HINT_PAD_WALK},
    {HINT_TALK, MISSION_TOWN, TEXT_HINT_TALK, TEXT_HINT_TOUCH_TALK, TEXT_HINT_PAD_TALK},
    {HINT_LAYOUT, MISSION_TOWN, TEXT_HINT_LAYOUT, 0, 0},
    {HINT_POINTS, MISSION_TOWN, TEXT_HINT_POINTS, TEXT_HINT_MENU_POINTS, TEXT_HINT_MENU_POINTS},
    {HINT_HELP, MISSION_TOWN, TEXT_HINT_HELP, TEXT_HINT_MENU_HELP, TEXT_HINT_MENU_HELP},
    {HINT_FIGHT, MISSION_COUNTRY, TEXT_HINT_FIGHT, TEXT_HINT_TOUCH_FIGHT, TEXT_HINT_PAD_FIGHT},
};

void TellHints(CPlayer& player) {
    const bool isTouch = SpeakerHasTouchControls(player);
    const bool hasPoints = BuildGetPointsLeft(*player.GetActor());
    const bool isNew = !player.profile.isPvp;
    for (const auto& [id, mission, forKeys, forTouch, forGamepad] : HINTS) {
        const TextId text = isTouch ? forTouch : forKeys;
        if (mission == player.game.desc.mission && text && (id == HINT_POINTS ? hasPoints : isNew))
            MsgConnSend(
                player,
                CharMsgHint{
                    id, {Words(text), {}, forGamepad ? Words(forGamepad) : CodedWords{}}, SECONDS, {}, 0});
    }
}

}  // namespace

// Whoever has won a fight needs none. Those who were made for matches are only told of their points.
void CHints::OnPlayerEnter(CPlayer& player) {
    if (!player.GetActor() || (player.profile.experience && !player.profile.isPvp)) return;
    player.game.Later(DELAY_MS, [&game = player.game, id = player.id] {
        // He may have left, and be on his way back.
        if (CPlayer* still = game.FindPlayer(id); still && still->GetActor()) TellHints(*still);
    });
}
