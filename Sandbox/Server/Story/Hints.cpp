#include "Sandbox/Server/Story/Hints.h"

#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Speakers.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

constexpr uint32_t DELAY_MS = 3000;  // so that he sees where he is first
constexpr uint32_t SECONDS = 12;

constexpr struct {
    uint32_t mission;
    TextId forKeys, forTouch, forGamepad;
} HINTS[] = {
    {MISSION_TOWN, TEXT_HINT_WALK, TEXT_HINT_TOUCH_WALK, TEXT_HINT_PAD_WALK},
    {MISSION_TOWN, TEXT_HINT_TALK, TEXT_HINT_TOUCH_TALK, TEXT_HINT_PAD_TALK},
    {MISSION_TOWN, TEXT_HINT_LAYOUT, 0, 0},
    {MISSION_TOWN, TEXT_HINT_POINTS, TEXT_HINT_MENU_POINTS, TEXT_HINT_MENU_POINTS},
    {MISSION_TOWN, TEXT_HINT_HELP, TEXT_HINT_MENU_HELP, TEXT_HINT_MENU_HELP},
    {MISSION_COUNTRY, TEXT_HINT_FIGHT, TEXT_HINT_TOUCH_FIGHT, TEXT_HINT_PAD_FIGHT},
};

void TellHints(CPlayer& player) {
    const bool isTouch = SpeakerHasTouchControls(player);
    const bool hasPoints = BuildGetPointsLeft(*player.GetActor());
    const bool isNew = !player.profile.isPvp;
    for (uint32_t id = 1; const auto& [mission, forKeys, forTouch, forGamepad] : HINTS) {
        const TextId text = isTouch ? forTouch : forKeys;
        if (mission == player.game.desc.mission && text && (forKeys == TEXT_HINT_POINTS ? hasPoints : isNew))
            MsgConnSend(
                player,
                CharMsgHint{
                    id, {Words(text), {}, forGamepad ? Words(forGamepad) : CodedWords{}}, SECONDS, {}, 0});
        ++id;
    }
}

}  // namespace

// Whoever has won a fight needs none. Those who were made for matches are only told of their points.
void CHints::OnPlayerEnter(CPlayer& player) {
    if (!player.GetActor() || (player.profile.experience && !player.profile.isPvp)) return;
    player.game.Later(DELAY_MS, [&game = player.game, id = player.id] {
        if (CPlayer* still = game.FindPlayer(id)) TellHints(*still);
    });
}
