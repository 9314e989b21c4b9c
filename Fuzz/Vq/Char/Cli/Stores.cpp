// A server's messages in any order, between the player's commands, the views' steps and the ends of games.
#include "Fuzz/Fuzz.h"
#include "Tests/Vq/Char/Cli/CharStage.h"

std::vector<ByteArray> FuzzSeeds() { return {}; }

void FuzzInput(std::span<const std::byte> input) {
    CCharStage stage;
    CharStores& stores = stage.stores;
    const TArray<const MsgDef*> defs = stage.channel.GetDefs();
    const auto choose = [&](uint32_t count) {
        return input.empty() ? 0
                             : std::to_integer<uint32_t>(std::exchange(input, input.subspan(1))[0]) % count;
    };
    while (!input.empty()) {
        const AgentId agent = choose(3);
        switch (choose(16)) {
            case 0: stores.attribs.Increase(agent, ECharAttrib(choose(CHAR_ATTRIBS))); break;
            case 1: stores.attribs.Decrease(agent, ECharAttrib(choose(CHAR_ATTRIBS))); break;
            case 2:
                stores.bars.SwapSlots(agent, choose(CHAR_SKILL_HOTKEYS), choose(CHAR_SKILL_HOTKEYS));
                break;
            case 3: stores.quests.SetActive(choose(4)); break;
            case 4: stores.companions.SetLevel(agent, 5); break;
            case 5: choose(8) ? stage.ShowViews() : stores.Reset(); break;
            default:
                ByteArray message;
                MsgGenerate(*defs[choose(static_cast<uint32_t>(defs.Count()))], input, message);
                stage.channel.Dispatch(message);
        }
        for (const CharAttrib& entry : stores.attribs.GetListed(agent)) ASSERT(entry.baseValue >= 0);
        for (const CharHero& hero : stores.companions.GetHeroes())
            ASSERT(stores.companions.FindHeroData(hero.hero)->agent == hero.agent);
    }
}
