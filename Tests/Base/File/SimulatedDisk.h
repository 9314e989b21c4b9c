// A disk in memory that remembers what was written and synced, so that a test can cut its power at any point
// or make it fail.
#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <random>

#include "Base/Os/DiskFile.h"
#include "Base/Rtl/Array.h"

struct SimulatedDisk {
    struct Action {
        uint64_t offset;
        ByteArray bytes;  // none: only the size was raised to the offset
        bool isSync = false;
    };
    ByteArray seen;          // what programs read
    ByteArray start;         // what lay on the disk at first
    TArray<Action> actions;  // since then
    // The actions with these numbers fail. A failed write has written half. A failed sync loses what it
    // should have written, though programs go on seeing it.
    size_t failFrom = SIZE_MAX, failTo = SIZE_MAX;
    bool ignoresSync = false;
    size_t readCount = SIZE_MAX;       // so many reads succeed
    uint64_t capacity = UINT64_MAX;    // no room is made beyond it
    std::function<void()> beforeRead;  // called once

    static void Apply(ByteArray& image, uint64_t offset, std::span<const std::byte> bytes) {
        if (image.Count() < offset + bytes.size()) image.SetCount(offset + bytes.size());
        if (!bytes.empty()) std::memcpy(image.data() + offset, bytes.data(), bytes.size());
    }
    Result<void> Act(Action action) {
        const size_t number = actions.Count();
        const bool fails = number >= failFrom && number < failTo;
        if (fails && action.isSync) {
            // Nothing since the last sync arrives any more.
            for (size_t i = number; i-- > 0 && !actions[i].isSync;) actions[i] = {0, {}};
        }
        if (fails)
            action = {action.offset, ByteArray(std::span(action.bytes).first(action.bytes.Count() / 2))};
        if (ignoresSync && action.isSync) action = {0, {}};
        if (!action.isSync) Apply(seen, action.offset, action.bytes);
        actions.Add(std::move(action));
        return fails ? Fail("the disk is broken") : Result<void>();
    }
};

class CSimulatedDiskFile final : public IDiskFile {
public:
    explicit CSimulatedDiskFile(SimulatedDisk& disk) : m_disk(disk) {}

    uint64_t GetSize() const override { return m_disk.seen.Count(); }
    Result<void> Read(uint64_t offset, std::span<std::byte> bytes) override {
        if (const auto call = std::exchange(m_disk.beforeRead, {})) call();
        if (!m_disk.readCount) return FailCode(DISK_FILE_OTHER_ERROR, "the disk is away");
        --m_disk.readCount;
        if (offset + bytes.size() > GetSize()) return Fail("the file ends too early");
        if (!bytes.empty()) std::memcpy(bytes.data(), m_disk.seen.data() + offset, bytes.size());
        return {};
    }
    Result<void> Write(uint64_t offset, std::span<const std::byte> bytes) override {
        return Act({offset, ByteArray(bytes)});
    }
    Result<void> Sync() override { return Act({0, {}, true}); }
    Result<void> Reserve(uint64_t size) override {
        if (size > m_disk.capacity) return FailCode(DISK_FILE_FULL, "the disk is full");
        return Act({std::max(size, GetSize()), {}});
    }

    // The program that has the file open does no more to it.
    void Kill() { m_isKilled = true; }

private:
    Result<void> Act(SimulatedDisk::Action action) {
        return m_isKilled ? Fail("killed") : m_disk.Act(std::move(action));
    }

    SimulatedDisk& m_disk;
    bool m_isKilled = false;
};

// Calls `visit` with the disk as a power cut could leave it before each action from the first on: synced data
// is there; of each later write all is there, or nothing, or some sectors, or its first bytes.
template <class Visit>
void ForEachPowerCut(const SimulatedDisk& disk, size_t first, std::mt19937& random, Visit&& visit) {
    constexpr size_t SECTOR = 512;
    enum EPowerCut { NOTHING, EVERYTHING, SECTORS, TORN, POWER_CUTS };
    SimulatedDisk left;  // holds what is synced, and between the two loops what else has arrived
    size_t syncedCount = 0;
    for (size_t now = 0; now <= disk.actions.Count(); ++now) {
        for (int kind = NOTHING; now >= first && kind < POWER_CUTS; ++kind) {
            const size_t syncedSize = left.seen.Count();
            TArray<SimulatedDisk::Action> covered;
            const auto arrive = [&](uint64_t offset, std::span<const std::byte> bytes) {
                const size_t end = std::min(syncedSize, offset + bytes.size());
                if (offset < end)
                    covered.Add({offset, ByteArray(std::span(left.seen).subspan(offset, end - offset))});
                SimulatedDisk::Apply(left.seen, offset, bytes);
            };
            for (size_t i = syncedCount; i < now && kind != NOTHING; ++i) {
                const uint64_t offset = disk.actions[i].offset;
                const std::span<const std::byte> bytes = disk.actions[i].bytes;
                if (kind == EVERYTHING) arrive(offset, bytes);
                if (kind == TORN) arrive(offset, bytes.first(random() % (bytes.size() + 1)));
                for (size_t at = 0; kind == SECTORS && at < bytes.size(); at += SECTOR)
                    if (random() % 2)
                        arrive(offset + at, bytes.subspan(at, std::min(SECTOR, bytes.size() - at)));
            }
            visit(now, left);
            while (!covered.IsEmpty()) {
                const auto action = covered.Pop();
                SimulatedDisk::Apply(left.seen, action.offset, action.bytes);
            }
            left.seen.SetCount(syncedSize);
        }
        if (now < disk.actions.Count() && disk.actions[now].isSync)
            for (; syncedCount <= now; ++syncedCount)
                SimulatedDisk::Apply(left.seen, disk.actions[syncedCount].offset,
                                     disk.actions[syncedCount].bytes);
    }
}
