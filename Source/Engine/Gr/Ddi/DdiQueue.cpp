#include "Engine/Gr/Ddi/DdiQueue.h"

constexpr size_t BLOCK_SIZE = 256 * 1024;

// Never destroyed, because objects with ids may go after everything else.
static TArray<CDdiQueue*>& GetQueues() {
    static auto& queues = *new TArray<CDdiQueue*>;
    return queues;
}

CDdiQueue& DdiQueueGet(uint32_t deviceId) {
    CDdiQueue* queue = GetQueues()[deviceId];
    ASSERT(queue);
    return *queue;
}

std::span<CDdiQueue* const> DdiQueueGetAll() { return GetQueues(); }

CDdiQueue::CDdiQueue(uint32_t deviceId, IDdiDriver& driver) : m_deviceId(deviceId), m_driver(driver) {
    TArray<CDdiQueue*>& queues = GetQueues();
    if (deviceId >= queues.Count()) queues.SetCount(deviceId + 1);
    ASSERT(!queues[deviceId]);
    queues[deviceId] = this;
}

CDdiQueue::~CDdiQueue() { GetQueues()[m_deviceId] = nullptr; }

bool CDdiQueue::Flush() {
    ASSERT(!IsFlushing());
    const std::byte* const next = m_next;
    // Drivers make what is missing before they change what is there.
    if (!m_usedTextures.IsEmpty()) m_queues[DDI_QUEUE_TEXTURES].Insert(0, DdiCmdUseTextures{&m_usedTextures});

    bool succeeded = true;
    for (const EDdiQueue running : {DDI_QUEUE_DESTROY, DDI_QUEUE_TEXTURES, DDI_QUEUE_DRAW}) {
        TArray<DdiCommand>& commands = m_queues[running];
        if (commands.IsEmpty()) continue;
        m_running = running;
        succeeded = m_driver.Execute(m_deviceId, commands) == DDI_RESULT_OK;
        commands.Clear();
    }
    m_running = GR_QUEUES;
    m_usedTextures.ClearAll();

    // Commands that were added meanwhile may wait for the next flush, and point to what came with them.
    const bool isEmpty = std::ranges::all_of(m_queues, [](const auto& queue) { return queue.IsEmpty(); });
    if (isEmpty || m_next == next) {
        m_usedBlocks = 0;
        m_next = m_end = nullptr;
    }
    return succeeded;
}

void CDdiQueue::AddBlock(size_t count) {
    // A block that is too small for the request is left out until the memory is used again.
    while (m_usedBlocks < m_blocks.Count() && m_blocks[m_usedBlocks].size < count) ++m_usedBlocks;
    if (m_usedBlocks == m_blocks.Count()) {
        const size_t size = std::max(count, BLOCK_SIZE);
        m_blocks.Add({std::make_unique_for_overwrite<std::byte[]>(size), size});
    }
    const Block& block = m_blocks[m_usedBlocks++];
    m_next = block.bytes.get();
    m_end = m_next + block.size;
}
