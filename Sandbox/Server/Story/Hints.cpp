#include "Sandbox/Server/Story/Hints.h"

#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Protocol/CharTalkMsg.h"

namespace {

constexpr uint32_t DELAY_MS = 3000;  // so that he sees where he is first
constexpr uint32_t SECONDS = 12;

constexpr struct {
    uint32_t mission;
    TextId text;
} HINTS[] = {
    {MISSION_TOWN, TEXT_HINT_WALK},
    {MISSION_TOWN, TEXT_HINT_TALK},
    {MISSION_TOWN, TEXT_HINT_HELP},
    {MISSION_COUNTRY, TEXT_HINT_FIGHT},
};

void TellHints(CPlayer& player) {
    for (uint32_t id = 1; const auto& [mission, text] : HINTS) {
        if (mission == player.game.desc.mission)
            MsgConnSend(player, CharMsgHint{id, {Words(text)}, SECONDS, {}, 0});
        ++id;
    }
}

}  // namespace

// Whoever has won a fight needs none.
void CHints::OnPlayerEnter(CPlayer& player) {
    if (!player.GetActor() || player.profile.experience) return;
    player.game.Later(DELAY_MS, [&game = player.game, id = player.id] {
        if (CPlayer* still = game.FindPlayer(id)) TellHints(*still);
    });
}
