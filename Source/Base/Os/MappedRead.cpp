#include "Base/Os/MappedRead.h"

#include <sys/mman.h>

#include <csetjmp>
#include <csignal>
#include <cstring>

namespace {

constexpr uint64_t PAGE = 4096;
// Mapping the pages of a longer read costs more than it saves.
constexpr size_t READ_SIZE_MAX = 256 << 10;

// Set while a thread copies: where to go on when the bytes turn out to be unreadable, which is a signal.
thread_local sigjmp_buf* t_wayOut;
struct sigaction s_previousAction;

void HandleBusError(int signal, siginfo_t* info, void* context) {
    if (t_wayOut && info->si_code > 0) {
        // The jump leaves blocked what is blocked in here, and the next such fault would end the process.
        pthread_sigmask(SIG_SETMASK, &static_cast<ucontext_t*>(context)->uc_sigmask, nullptr);
        siglongjmp(*t_wayOut, 1);
    }
    // Not ours. Going back repeats the fault for whoever handled it before; a signal that was sent is sent
    // again.
    sigaction(signal, &s_previousAction, nullptr);
    if (info->si_code <= 0) raise(signal);
}

void InstallHandler() {
    [[maybe_unused]] static const int s_installed = [] {
        struct sigaction action {};
        action.sa_sigaction = HandleBusError;
        action.sa_flags = SA_SIGINFO | SA_ONSTACK;
        return sigaction(SIGBUS, &action, &s_previousAction);
    }();
}

bool CopyIfReadable(std::byte* to, const std::byte* from, size_t size) {
    sigjmp_buf wayOut;
    if (sigsetjmp(wayOut, 0)) {
        t_wayOut = nullptr;
        return false;
    }
    t_wayOut = &wayOut;
    std::atomic_signal_fence(std::memory_order_seq_cst);
    if (size) std::memcpy(to, from, size);
    std::atomic_signal_fence(std::memory_order_seq_cst);
    t_wayOut = nullptr;
    return true;
}

}  // namespace

CMappedRead::CMappedRead(int file, uint64_t size) : m_bytes(nullptr), m_size(0) {
    InstallHandler();
    void* bytes = size ? mmap(nullptr, size, PROT_READ, MAP_SHARED, file, 0) : MAP_FAILED;
    if (bytes == MAP_FAILED) return;
    m_bytes = static_cast<const std::byte*>(bytes);
    m_size = size;
    m_readPages = std::make_unique<std::atomic<uint32_t>[]>(size / PAGE / 32 + 1);
}

CMappedRead::~CMappedRead() {
    if (m_bytes) munmap(const_cast<std::byte*>(m_bytes), m_size);
}

bool CMappedRead::Read(uint64_t offset, std::span<std::byte> bytes) {
    if (bytes.size() > READ_SIZE_MAX || offset > m_size || bytes.size() > m_size - offset) return false;
    const uint64_t page = offset / PAGE;
    std::atomic<uint32_t>& pages = m_readPages[page / 32];
    const uint32_t bit = 1u << (page % 32);
    if (!(pages.load(std::memory_order_relaxed) & bit)) {
        pages.fetch_or(bit, std::memory_order_relaxed);
        return false;
    }
    return CopyIfReadable(bytes.data(), m_bytes + offset, bytes.size());
}
