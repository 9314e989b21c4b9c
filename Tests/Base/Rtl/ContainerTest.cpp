#include <gtest/gtest.h>
#include <malloc.h>

#include <memory>
#include <random>
#include <set>

#include "Base/Rtl/BitArray.h"
#include "Base/Rtl/Fifo.h"
#include "Base/Rtl/HashTable.h"
#include "Base/Rtl/IdMgr.h"
#include "Base/Rtl/Pool.h"
#include "Base/Rtl/PriQ.h"

namespace {

struct Item {
    explicit Item(int v = 0) : value(v) {}
    int value;
    TLink<Item> link;
    THashLink<Item> hashLink;
    TPriQEntry<Item> entry;
};
using ItemList = TList<Item, &Item::link>;

std::vector<int> Values(const ItemList& list) {
    std::vector<int> values;
    for (const Item& item : list) values.push_back(item.value);
    return values;
}

}  // namespace

TEST(Array, AppendsItsOwnElements) {
    TArray<int> array{1, 2, 3};
    array.Append(std::span(array).subspan(1));
    EXPECT_EQ(array, (TArray<int>{1, 2, 3, 2, 3}));
    array.RemoveSwap(0);
    array.RemoveAt(1, 2);
    EXPECT_EQ(array, (TArray<int>{3, 2}));
    EXPECT_DEATH(array[2], "index < Count");
}

TEST(Array, NewElementsHoldNothingOld) {
    struct Mixed {
        uint32_t id;
        std::string name;
    };
    // Lets the heap give memory back that is full of something else.
    for (int round = 0; round < 3; ++round) {
        TArray<uint64_t> plain(std::vector<uint64_t>(5, ~0ull));
        plain.RemoveAt(2, 3);
        plain.SetCount(4);
        EXPECT_EQ(plain, (TArray<uint64_t>{~0ull, ~0ull, 0, 0}));
        plain.RemoveAt(1, 3);
        EXPECT_EQ(plain.Emplace(), 0u);
        plain.SetCount(1);
        EXPECT_EQ(plain.Count(), 1u);

        TArray<Mixed> mixed;
        mixed.SetCount(2);
        EXPECT_EQ(mixed[1].id, 0u);
        std::ranges::fill(mixed, Mixed{~0u, std::string(40, 'x')});
    }
}

TEST(Array, CopiesKeepToThemselves) {
    TArray<int> plain{1, 2, 3};
    TArray<int> other = plain;
    other[0] = 9;
    other.Assign(std::span(other).subspan(1));
    EXPECT_EQ(other, (TArray<int>{2, 3}));
    EXPECT_EQ(plain, (TArray<int>{1, 2, 3}));
    const TArray<std::string> texts{"a", std::string(40, 'b')};
    TArray<std::string> copy{"old"};
    copy = texts;
    copy.Append(copy);
    EXPECT_EQ(copy, (TArray<std::string>{"a", texts[1], "a", texts[1]}));
}

TEST(List, KeepsOrderWhileElementsComeAndGo) {
    ItemList list, other;
    Item a(1), b(2), c(3);
    {
        Item gone(9);
        list.LinkTail(a);
        list.LinkTail(gone);
        list.LinkTail(b);
        list.LinkHead(c);
        EXPECT_EQ(Values(list), (std::vector{3, 1, 9, 2}));
    }
    list.LinkAfter(c, a);
    EXPECT_EQ(Values(list), (std::vector{1, 3, 2}));
    list.LinkBefore(c, b);  // where it stands already
    EXPECT_EQ(Values(list), (std::vector{1, 3, 2}));
    for (Item& item : list)
        if (item.value != 3) other.LinkHead(item);
    EXPECT_EQ(Values(list), (std::vector{3}));
    list.TakeAll(other);
    EXPECT_EQ(Values(list), (std::vector{3, 2, 1}));
    EXPECT_EQ(list.Next(a), nullptr);
}

TEST(HashTable, FindsAfterGrowing) {
    THashTable<Item, &Item::hashLink> table;
    std::vector<std::unique_ptr<Item>> items;
    for (int i = 0; i < 5000; ++i) {
        items.push_back(std::make_unique<Item>(i));
        table.Add(*items.back(), static_cast<uint32_t>(i) * 2654435761u);
    }
    for (int i = 0; i < 5000; i += 2) items[size_t(i)].reset();
    auto find = [&](int i) {
        return table.Find(static_cast<uint32_t>(i) * 2654435761u,
                          [i](const Item& item) { return item.value == i; });
    };
    for (int i = 0; i < 5000; ++i) ASSERT_EQ(find(i), items[size_t(i)].get());
    int previous = -1;
    table.ForEach([&](const Item& item) {
        EXPECT_LT(previous, item.value);
        previous = item.value;
    });
}

TEST(HashTable, KnowsWhatWasUsedLeastRecently) {
    THashTable<Item, &Item::hashLink> table;
    EXPECT_EQ(table.Head(), nullptr);
    Item a(1), b(2), c(3);
    for (Item* item : {&a, &b, &c}) table.Add(*item, 7);
    table.MoveToTail(a);
    EXPECT_EQ(table.Head(), &b);
    b.hashLink.Unlink();
    c.hashLink.Unlink();
    EXPECT_EQ(table.Head(), &a);
    EXPECT_EQ(table.Find(7, [](const Item&) { return true; }), &a);
}

TEST(HashTable, StaysSmallWhenHashesAreEqual) {
    THashTable<Item, &Item::hashLink> table;
    std::vector<Item> items(100);
    const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
    for (Item& item : items) table.Add(item, 7);
    EXPECT_LT(mallinfo2().uordblks + mallinfo2().hblkhd, before + 4096);
}

TEST(PriQ, AgreesWithASortedSet) {
    TPriQ<Item, &Item::entry, std::greater<>> queue;
    std::multiset<float> expected;
    std::vector<std::unique_ptr<Item>> items;
    std::mt19937 random(1);
    for (int i = 0; i < 3000; ++i) {
        if (random() % 3) {
            const float priority = static_cast<float>(random() % 100);
            items.push_back(std::make_unique<Item>());
            queue.Add(*items.back(), priority);
            expected.insert(priority);
        } else if (!items.empty()) {
            // Destroying an element takes it out of the middle.
            const size_t victim = random() % items.size();
            expected.erase(expected.find(items[victim]->entry.GetPriority()));
            items.erase(items.begin() + static_cast<ptrdiff_t>(victim));
        }
        ASSERT_EQ(queue.Count(), expected.size());
        if (!expected.empty()) {
            ASSERT_EQ(queue.Top()->entry.GetPriority(), *expected.rbegin());
        }
    }
    while (Item* top = queue.Pop()) {
        EXPECT_EQ(top->entry.GetPriority(), *expected.rbegin());
        expected.erase(std::prev(expected.end()));
    }
}

TEST(Pool, ReusesWhatWasFreed) {
    CPool<Item> pool;
    std::vector<Item*> items;
    for (int i = 0; i < 2000; ++i) items.push_back(pool.Alloc(i));
    for (int i = 0; i < 2000; ++i) ASSERT_EQ(items[size_t(i)]->value, i);
    pool.Free(items[7]);
    EXPECT_EQ(pool.Alloc(1), items[7]);
    for (Item* item : items) pool.Free(item);
}

TEST(Fifo, KeepsOrderWhenTheRingGrowsWrapped) {
    TFifo<int> fifo;
    int in = 0, out = 0;
    for (int round = 1; round < 40; ++round) {
        for (int i = 0; i < round; ++i) fifo.Push(in++);
        for (int i = 0; i < round / 2; ++i) ASSERT_EQ(fifo.Pop(), out++);
    }
    while (!fifo.IsEmpty()) ASSERT_EQ(fifo.Pop(), out++);
    EXPECT_EQ(in, out);
}

TEST(BitArray, TrimsAndFinds) {
    CBitArray bits;
    bits.Set(3);
    bits.Set(200);
    EXPECT_EQ(bits.FindFirstSet(4), 200u);
    EXPECT_EQ(bits.FindFirstSet(201), std::nullopt);
    EXPECT_EQ(bits.FindFirstClear(3), 4u);
    bits.Clear(200);
    EXPECT_EQ(bits.GetWords().size(), 1u);
}

TEST(IdMgr, GivesTheLastFreedIdFirst) {
    TIdMgr<Item> ids;
    Item a, b, c;
    EXPECT_EQ(ids.Add(&a), 1u);
    EXPECT_EQ(ids.Add(&b), 2u);
    ids.Remove(1);
    ids.Remove(2);
    EXPECT_EQ(ids.Find(2), nullptr);
    EXPECT_EQ(ids.Add(&c), 2u);
    EXPECT_EQ(ids.Get(2), &c);
}
