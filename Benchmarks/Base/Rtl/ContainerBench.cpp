#include <unordered_map>
#include <vector>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/HashTable.h"
#include "Benchmarks/Bench.h"

namespace {

constexpr uint32_t ENTRIES = 2000;

struct Entry {
    uint32_t id;
    THashLink<Entry> link;
};
struct IdHash {
    size_t operator()(uint32_t id) const { return HashValue(id); }
};

void BenchArray() {
    const std::vector<std::byte> plain(4 << 20);
    const ByteArray bytes(plain);
    const auto [ours, other] = BenchSecondsOfTwo([&] { BenchKeep(*ByteArray(bytes).data()); },
                                                 [&] { BenchKeep(*std::vector(plain).data()); });
    BenchReport("Copy an array of 4 MiB", ours * 1e3, "ms", other / ours, "times the speed of std::vector");
}

void BenchHashTable() {
    std::vector<Entry> entries(ENTRIES);
    THashTable<Entry, &Entry::link> table;
    std::unordered_map<uint32_t, Entry*, IdHash> map;
    for (uint32_t i = 0; i < ENTRIES; ++i) {
        entries[i].id = i * 7;
        table.Add(entries[i], HashValue(entries[i].id));
        map[entries[i].id] = &entries[i];
    }
    const auto findAll = [&](auto&& find) {
        for (uint32_t i = 0; i < ENTRIES; ++i) BenchKeep(find(i * 7919 % ENTRIES * 7)->link);
    };
    const auto findInTable = [&](uint32_t id) {
        return table.Find(HashValue(id), [id](const Entry& entry) { return entry.id == id; });
    };
    const auto findInMap = [&](uint32_t id) { return map.find(id)->second; };
    const auto [ours, other] =
        BenchSecondsOfTwo([&] { findAll(findInTable); }, [&] { findAll(findInMap); }, 500);
    BenchReport("Find one of 2,000 entries by its id", ours / ENTRIES * 1e9, "ns", other / ours,
                "times the speed of std::unordered_map");
}

}  // namespace

int main() {
    BenchArray();
    BenchHashTable();
}
