// One device's commands on their way to its driver. Any module adds commands for a device by its id; the
// device sends them when it flushes.
//
//     CDdiQueue& queue = DdiQueueGet(deviceId);
//     queue.Add(DdiCmdSetClipPlanes{.planes = queue.Copy(planes), .applyNow = true});
#pragma once

#include <algorithm>
#include <array>
#include <memory>

#include "Engine/Gr/Ddi/DdiDriver.h"

class CDdiQueue {
public:
    // The device's id is in use as long as the queue lives.
    CDdiQueue(uint32_t deviceId, IDdiDriver& driver);
    // What was queued is dropped.
    ~CDdiQueue();
    CDdiQueue(const CDdiQueue&) = delete;
    CDdiQueue& operator=(const CDdiQueue&) = delete;

    // Each kind of command has its queue. While the driver runs a queue, what belongs into it goes into the
    // next one.
    template <class Command>
    void Add(const Command& command) {
        const EDdiQueue queue = DDI_QUEUE_OF<Command>;
        m_queues[queue == m_running ? (queue + 1) % GR_QUEUES : queue].Add(command);
    }

    // Memory for what commands point to. It lives until the driver has run all that is queued now, never
    // moves, and is used again for the next frame.
    template <class T>
    std::span<T> Alloc(size_t count) {
        static_assert(std::is_trivially_destructible_v<T> && alignof(T) <= ALIGNMENT);
        return {static_cast<T*>(AllocBytes(count * sizeof(T))), count};
    }
    template <class Items>
    auto Copy(const Items& items) {
        using T = typename decltype(std::span(items))::value_type;
        const std::span<T> copy = Alloc<T>(std::size(items));
        std::uninitialized_copy(std::begin(items), std::end(items), copy.begin());
        return std::span<const T>(copy);
    }

    // Sends all queues, with the textures that were touched, and returns whether the last one that held
    // anything succeeded. Not while the driver runs.
    bool Flush();
    bool IsFlushing() const { return m_running != GR_QUEUES; }

    // Ids for which the driver has built something, and the textures that the next flush must find ready. The
    // functions of DdiId.h keep them.
    CBitArray& GetResident(EDdiId type) { return m_resident[type]; }
    CBitArray& GetUsedTextures() { return m_usedTextures; }

    uint32_t GetDeviceId() const { return m_deviceId; }
    IDdiDriver& GetDriver() const { return m_driver; }

private:
    static constexpr size_t ALIGNMENT = 16;

    struct Block {
        std::unique_ptr<std::byte[]> bytes;
        size_t size;
    };

    void* AllocBytes(size_t count) {
        count = (count + ALIGNMENT - 1) & ~(ALIGNMENT - 1);
        if (count > static_cast<size_t>(m_end - m_next)) AddBlock(count);
        return std::exchange(m_next, m_next + count);
    }
    void AddBlock(size_t count);

    uint32_t m_deviceId;
    IDdiDriver& m_driver;
    EDdiQueue m_running = GR_QUEUES;
    std::array<TArray<DdiCommand>, GR_QUEUES> m_queues;
    std::array<CBitArray, DDI_IDS> m_resident;
    CBitArray m_usedTextures;

    TArray<Block> m_blocks;
    size_t m_usedBlocks = 0;  // the last of them is being filled
    std::byte* m_next = nullptr;
    std::byte* m_end = nullptr;
};

CDdiQueue& DdiQueueGet(uint32_t deviceId);
// Indexed by device id; null where no device has the id.
std::span<CDdiQueue* const> DdiQueueGetAll();
// Visits the queues of all devices, from the highest id down.
template <class Visit>
void DdiQueueForEach(Visit&& visit) {
    const std::span<CDdiQueue* const> queues = DdiQueueGetAll();
    for (size_t i = queues.size(); i-- > 0;)
        if (queues[i]) visit(*queues[i]);
}
