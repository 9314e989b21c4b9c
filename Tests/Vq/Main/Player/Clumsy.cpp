#include "Tests/Vq/Main/Player/Clumsy.h"

#include "Base/Rtl/Random.h"
#include "Sandbox/Server/Items/Owner.h"
#include "Tests/Vq/Main/Player/Books.h"
#include "Tests/Vq/Main/Player/Deeds.h"
#include "Tests/Vq/Main/Player/Order.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Party/Cli/PartyCli.h"

namespace {

constexpr std::string_view MISTAKE_NAMES[MISTAKES] = {
    "slips", "types for the chat", "presses Escape", "gets answers late", "hears from Cleo",
};
constexpr std::string_view HAND_NAMES[HAND_DEVICES] = {"mouse", "finger"};
// A step is a deed, or behind them all a mistake in the one before it.
uint32_t GetDeedCount() { return static_cast<uint32_t>(DeedsGetAll().size()); }

// With empty bags and without company, whatever came before.
void BeginAnew(CSession& session) {
    const TArray<uint32_t> sent(PartyCliGetInvitesSent()), received(PartyCliGetInvitesReceived());
    for (const uint32_t party : sent) PartyCliInviteCancel(party);
    for (const uint32_t party : received) PartyCliInviteDecline(party);
    // The server takes leaving at once for a slip.
    if (!sent.IsEmpty() || !received.IsEmpty()) session.stage.Wait(0.6f);
    if (PartyCliGetPlayers(PARTY_OWN).size() > 1) PartyCliLeave();
    CharCliHeroKick(HEROES);
    session.stage.Wait(0.5f);
    constexpr uint32_t purse = 1000;
    OwnerChange(session.stage.client.GetPlayer(), [&](Belongings& own) -> Refusal {
        for (Bag& bag : own.bags)
            if (!bag.IsStored() && bag.bagSlot < ITEM_BAG_SLOTS)
                for (Held& held : bag.slots) held = {};
        own.gold = purse;
        return OWNER_DONE;
    });
}

void Calm(CSession& session) {
    session.stage.client.sandbox->game->GetLine().delayMs = 0;
    session.ui.ReleaseAll();
    session.stage.Wait(2);
    OrderReturnToGame(session);
    OrderCloseWindows(session);
}

void Do(CSession& session, const Deed& deed, EHandDevice device, TArray<CHand::Mistake> mistakes) {
    TrialTell("%s by %s", deed.name, HAND_NAMES[device]);
    for (const auto& [kind, act, seed] : mistakes)
        act == CHand::EVERY_ACT ? TrialTell("  but always %s", MISTAKE_NAMES[kind])
                                : TrialTell("  but %s in act %u", MISTAKE_NAMES[kind], act + 1);
    const bool isCareful = mistakes.IsEmpty();
    // What was typed into nothing may have sent her away.
    if (MissionCliGetMissionId() != MISSION_TOWN) session.stage.Travel(MISSION_TOWN);
    BeginAnew(session);
    deed.prepare(session);
    const Books before = BooksRead(session);
    CHand hand(session, device, std::move(mistakes));
    const bool isDone = deed.act(hand);
    Calm(session);
    const Books now = BooksRead(session);
    const std::string change = BooksCompare(before, now, !(deed.traits & DEED_YIELDS));
    if (change == deed.change && (isDone || !isCareful)) return;
    // What went wrong may have put something on.
    if (!isCareful && BooksCompare(BooksForgetPlaces(before), BooksForgetPlaces(now)).empty()) return;
    TrialFail(StrPrintf("She %s%s, and the books say: %s\nIt should be: %s", deed.name,
                        isDone ? "" : " (but gave up)", change.empty() ? "nothing" : change, deed.change));
}

}  // namespace

TrialSteps ClumsyChoose(uint32_t seed, uint32_t deeds) {
    CContextRandom random(seed);
    TrialSteps steps;
    // Each at most once, as some can't be done again.
    TrialSteps order = ClumsyChooseCareful();
    for (size_t i = order.size(); i > 1; --i) std::swap(order[i - 1], order[random.GetUnsigned() % i]);
    order.resize(std::min<size_t>(order.size(), deeds));
    for (const TrialStep& deed : order) {
        steps.push_back({deed.deed, random.GetUnsigned()});
        for (uint32_t mistakes = 1 + random.GetUnsigned() % 4; mistakes; --mistakes) {
            const uint32_t mistake = random.GetUnsigned() % MISTAKES;
            steps.push_back({GetDeedCount() + mistake, random.GetUnsigned()});
        }
    }
    return steps;
}

TrialSteps ClumsyChooseCareful() {
    TrialSteps steps;
    for (uint32_t deed = 0; deed < GetDeedCount(); ++deed) steps.push_back({deed, 0});
    return steps;
}

void ClumsyPlay(std::span<const TrialStep> steps) {
    CSession session;
    for (size_t i = 0; i < steps.size();) {
        const auto [deed, seed] = steps[i++];
        if (deed >= GetDeedCount()) continue;  // its deed has been left out
        TArray<CHand::Mistake> mistakes;
        for (; i < steps.size() && steps[i].deed >= GetDeedCount(); ++i)
            mistakes.Add({EMistake{steps[i].deed - GetDeedCount()}, steps[i].seed % 4, steps[i].seed / 4});
        TrialReach(steps[i - 1]);
        const uint32_t traits = DeedsGetAll()[deed].traits;
        mistakes.RemoveIf([&](const CHand::Mistake& mistake) {
            return (traits & DEED_TYPES && mistake.kind == MISTAKE_CHAT) ||
                   (traits & DEED_PRESET && mistake.kind == MISTAKE_ESCAPE);
        });
        Do(session, DeedsGetAll()[deed], EHandDevice{seed % HAND_DEVICES}, std::move(mistakes));
        session.CheckLog();
    }
}
