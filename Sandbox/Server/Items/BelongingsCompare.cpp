#include <map>

#include "Sandbox/Server/Items/Assets.h"
#include "Sandbox/Server/Items/Belongings.h"
#include "Vq/Item/Assets.h"

namespace {

struct Change {
    int64_t total = 0, stored = 0;

    void Add(int64_t count, bool isStored) {
        total += count;
        if (isStored) stored += count;
    }
};

}  // namespace

CodedWords BelongingsCompare(const Belongings& before, const Belongings& now) {
    std::map<Ware, Change> wares;
    const auto count = [&](const Belongings& belongings, int sign) {
        for (const Bag& bag : belongings.bags) {
            wares[bag.item.ware.Times(1)].Add(bag.item ? sign : 0, false);
            for (const Held& held : bag.slots)
                if (held) wares[held.ware.Times(1)].Add(sign * held.ware.quantity, bag.IsStored());
        }
    };
    count(before, -1);
    count(now, 1);

    // By name: a kit that was used, or a coat that was dyed, is still there.
    std::map<CodedWords, std::pair<Ware, Change>> changes;
    for (const auto& [ware, change] : wares) {
        if (!change.total && !change.stored) continue;
        auto& [named, ofName] = changes[WareGetWords(ware)];
        named = ware;
        ofName.total += change.total;
        ofName.stored += change.stored;
    }
    auto& [gold, ofGold] = changes[Words(TEXT_WARE_GOLD)];
    gold = WareOfGold(1);
    ofGold.Add(int64_t{now.gold} - before.gold, false);
    ofGold.Add(int64_t{now.storedGold} - before.storedGold, true);

    CodedWords list;
    const auto append = [&](TTextId<0, 1> text, int64_t Change::*member, int sign) {
        for (const auto& [name, named] : changes) {
            const auto& [ware, change] = named;
            const int64_t count = sign * change.*member;
            if (count <= 0) continue;
            const auto many = static_cast<uint32_t>(count);
            const std::u16string_view comma = list.empty() ? u"" : u", ";
            const CodedWords words =
                WareGetWords(ware.kind == WARE_GOLD ? WareOfGold(many) : ware.Times(many));
            list = list + Words(TEXT_CHANGE_LISTED, comma, Words(text, words));
        }
    };
    append(TEXT_CHANGE_GAINED, &Change::total, 1);
    append(TEXT_CHANGE_LOST, &Change::total, -1);
    append(TEXT_CHANGE_STORED, &Change::stored, 1);
    append(TEXT_CHANGE_TAKEN_OUT, &Change::stored, -1);
    return list;
}
