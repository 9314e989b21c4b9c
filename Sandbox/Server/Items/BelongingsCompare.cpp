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
    std::map<TextId, Change> changes;
    for (const auto& [ware, change] : wares) {
        if (!change.total && !change.stored) continue;
        Change& ofName = changes[WareGetFacts(ware).name];
        ofName.total += change.total;
        ofName.stored += change.stored;
    }
    changes[TEXT_WARE_GOLD].Add(int64_t{now.gold} - before.gold, false);
    changes[TEXT_WARE_GOLD].Add(int64_t{now.storedGold} - before.storedGold, true);

    CodedWords list;
    const auto append = [&](TTextId<0, 1> text, TextId name, int64_t count) {
        if (count <= 0) return;
        const std::u16string_view comma = list.empty() ? u"" : u", ";
        const CodedWords words = count > 1 ? Words(TEXT_ITEM_NAMES, count, Words(name)) : Words(name);
        list = list + Words(TEXT_CHANGE_LISTED, comma, Words(text, words));
    };
    for (const auto& [name, change] : changes) append(TEXT_CHANGE_GAINED, name, change.total);
    for (const auto& [name, change] : changes) append(TEXT_CHANGE_LOST, name, -change.total);
    for (const auto& [name, change] : changes) append(TEXT_CHANGE_STORED, name, change.stored);
    for (const auto& [name, change] : changes) append(TEXT_CHANGE_TAKEN_OUT, name, -change.stored);
    return list;
}
