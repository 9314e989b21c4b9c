// The messages of characters, gadgets and cinematics in any order, between agents that come and go, the
// player's commands, a panel's questions and the ends of games.
#include "Fuzz/Fuzz.h"
#include "Tests/Vq/Char/Cli/CharGame.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Gadget/Cli/GadgetCli.h"

namespace {

void Ask(AgentId agent) {
    ASSERT(TextValidateCoded(CharCliAgentGetName(agent).GetWords()));
    ASSERT(CharCliCharacterGetClassData(agent).primary < CHAR_PROFESSIONS);
    ASSERT(CharCliAgentGetDisplayKind(agent) <= CHAR_ALLEGIANCE_NONE);
    ASSERT(std::isfinite(CharCliAgentGetVitals(agent).health.Peek(AgentGetTime())));
    CharCliCharacterGetComposites(agent);
    CharCliCharacterGetModelId(agent);
    CharCliPlayerGetPartySize(agent);
    GadgetCliAgentGetName(agent);
    for (uint8_t type = 0; type < SKILL_TARGETS; ++type) CharCliSkillTargetIsValid(ESkillTarget(type), agent);
}

}  // namespace

std::vector<ByteArray> FuzzSeeds() { return {}; }

void FuzzInput(std::span<const std::byte> input) {
    TCharGame game;
    game.Enter(MISSION_MAP_GAME);
    TArray<const MsgDef*> defs = MsgChannelGet().GetDefs();
    // Preferences belong to the process, and the next input would feel them.
    defs.RemoveIf([](const MsgDef* def) {
        return def->id.code < 0x30 || def->id.code > 0x115 || def == &MSG_DEF<CharMsgPrefData> ||
               def == &MSG_DEF<CharMsgSealedDeck>;
    });
    const auto choose = [&](uint32_t count) {
        return input.empty() ? 0
                             : std::to_integer<uint32_t>(std::exchange(input, input.subspan(1))[0]) % count;
    };
    while (!input.empty()) {
        const AgentId agent = 1 + choose(4);
        switch (choose(24)) {
            case 0:
                game.AddMonster(agent, choose(3), choose(256) << 4, {static_cast<float>(choose(256)), 0});
                break;
            case 1: game.AddPlayer(agent, choose(5), choose(3)); break;
            case 2: game.AddAgent(agent, 1 + choose(VQ_AGENTDEF_CINEMATIC), choose(4)); break;
            case 3: game.Deliver(AgentMsgRemove{agent}); break;
            case 4: game.Deliver(AgentMsgValue{agent, choose(4)}); break;
            case 5:
                game.Deliver(CharMsgEventWith{ECharEvent(choose(70)), agent, choose(6), choose(50)});
                break;
            case 6: game.Deliver(CharMsgStatus{agent, choose(32) << 4}); break;
            case 7: game.Play(choose(256) * 4); break;
            case 8: CharCliRotate(static_cast<float>(choose(5)) / 2 - 1); break;
            case 9:
                CharCliSetCameraInside(true), CharCliSetHeading({0, 1}), CharCliAttack(agent, false);
                break;
            case 10: CharCliSkillUseOnTarget(agent, choose(CHAR_SKILL_HOTKEYS), agent, false); break;
            case 11: CharCliHeroSetMercenary(1 + choose(HEROES - 1), 0); break;
            case 12: choose(8) ? CharCliObserverNotify() : ClientsResetGame(); break;
            default:
                ByteArray message;
                MsgGenerate(*defs[choose(static_cast<uint32_t>(defs.Count()))], input, message);
                MsgChannelGet().Dispatch(message);
        }
        if (CinematicCliIsRunning()) CinematicCliGetCamera(0.1f);
        Ask(agent);
    }
    ClientsResetGame();
}
