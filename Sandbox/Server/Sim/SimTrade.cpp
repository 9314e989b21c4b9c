// Simulated players buy anything, at one price, and take gifts.
#include "Sandbox/Server/Items/Owner.h"
#include "Sandbox/Server/Sim/SimPlayer.h"
#include "Sandbox/Server/Social/Trades.h"

namespace {

constexpr uint32_t POCKET_MONEY = 500, PRICE_OF_ANYTHING = 15;

struct Offered {
    uint32_t stacks = 0;
};

void OnAsked(CSimPlayer& player, const TradeMsgAsked& asked) {
    MsgConnSend(player, TradeMsgAcknowledge{asked.partner});
}

void OnItem(CSimPlayer& player, const TradeMsgPartnerItem&) { ++player.GetState<Offered>().stacks; }

// The gold is told after the items, so the offer is complete.
void OnGold(CSimPlayer& player, const TradeMsgPartnerGold&) {
    CPlayer* self = player.FindSelf();
    if (!self) return;
    if (ItemsGetGold(*self) < POCKET_MONEY) ItemsGive(*self, {}, POCKET_MONEY);
    // What he bought before has gone to others.
    OwnerChange(*self, [](Belongings& mine) {
        for (Bag& bag : mine.bags)
            if (bag.type == ITEM_BAG_TYPE_BASIC) std::ranges::fill(bag.slots, Held());
        return OWNER_DONE;
    });
    MsgConnSend(player, TradeMsgCancelAccept{});
    MsgConnSend(player,
                TradeMsgSubmit{std::exchange(player.GetState<Offered>().stacks, 0) * PRICE_OF_ANYTHING});
    player.React(TradeMsgAccept{});
}

}  // namespace

void SimAnswerTrades(SimAnswers& answers) { answers.Register(MsgHandlers<OnAsked, OnItem, OnGold>()); }
