#include "Net/FileCli/FileLink.h"

#include "Base/Rtl/ByteCursor.h"

namespace {

// If a server owes answers and sends less than this, the client asks the next one. A complete file always
// suffices, however small.
constexpr uint32_t PROGRESS_MS = 30'000;
constexpr uint64_t PROGRESS_BYTES = 4 << 10;

}  // namespace

CFileLink::CFileLink(CNetLoop& loop, TArray<NetHost> hosts, const DhNumber& key, const CFileStore& store,
                     IFileLinkOwner& owner)
    : m_loop(loop), m_hosts(std::move(hosts)), m_key(key), m_store(store), m_owner(owner), m_timer(loop) {
    m_channel.Register(
        MsgHandlers<&CFileLink::OnWelcome, &CFileLink::OnBegin, &CFileLink::OnData, &CFileLink::OnRefused>(),
        *this);
    Connect();
}

void CFileLink::Connect() {
    MsgConnEvents events = {.onMessage = [this](auto stream) { return m_channel.Dispatch(stream); },
                            .onClose = [this](ENetError error) { OnClose(error); }};
    m_conn =
        std::make_unique<CMsgConn>(m_loop, NetConnect(m_loop, m_hosts[m_hostIndex]), std::move(events),
                                   MsgConnLimits{.pingMs = FILE_KEEP_ALIVE_MS, .silenceMs = FILE_SILENCE_MS});
    m_conn->StartClient(MSG_CHANNEL_FILE, m_key);
    m_isPaused = false;
    m_progress = 0;
    m_timer.Start(PROGRESS_MS, [this] { WatchProgress(); });
}

void CFileLink::OnClose(ENetError error) {
    SavePieces(1);
    m_arriving.Clear();
    m_asked.clear();
    m_conn.reset();
    m_hostIndex = (m_hostIndex + 1) % m_hosts.Count();
    m_status.isConnected = false;
    m_status.lastError = error;
    m_timer.Start(NetGetRetryPauseMs(++m_status.failedTries), [this] { Connect(); });
    m_owner.OnLinkChange();
}

void CFileLink::WatchProgress() {
    const bool isOwed = !m_isPaused && (!m_status.isConnected || !m_asked.empty() || !m_arriving.IsEmpty());
    if (isOwed && m_progress < PROGRESS_BYTES)
        return m_conn->Close(NET_ERR_TIMEOUT, "the file server doesn't get on");
    m_status.failedTries = 0;
    // Without open requests, the next check must not fail.
    m_progress = isOwed ? 0 : PROGRESS_BYTES;
    m_timer.Start(PROGRESS_MS, [this] { WatchProgress(); });
}

void CFileLink::Ask(FileId fileId, EFilePriority priority) {
    if (!m_status.isConnected) return;
    m_asked[fileId] = priority;
    const auto offset = static_cast<uint32_t>(m_store.ReadPieces(fileId).Count());
    MsgConnSend(*m_conn, FileMsgRequest{fileId, priority, offset});
}

void CFileLink::Prioritize(FileId fileId, EFilePriority priority) {
    const auto asked = m_asked.find(fileId);
    if (asked == m_asked.end() || std::exchange(asked->second, priority) == priority) return;
    MsgConnSend(*m_conn, FileMsgPrioritize{fileId, priority});
}

void CFileLink::SetPaused(bool isPaused) {
    if (m_status.isConnected && std::exchange(m_isPaused, isPaused) != isPaused) m_conn->SetPaused(isPaused);
}

void CFileLink::Reject(std::string_view reason) {
    if (m_conn) m_conn->Close(NET_ERR_PROTOCOL, reason);
}

void CFileLink::SavePieces(size_t leastBytes) {
    for (Arriving& arriving : m_arriving) {
        const auto fresh = std::span(arriving.file.bytes).subspan(arriving.savedBytes);
        // A stored piece of an index couldn't be assigned to a version.
        if (fresh.size() < leastBytes || arriving.file.fileId == FILE_ID_INDEX) continue;
        if (m_store.WritePiece(arriving.file.fileId, arriving.savedBytes, fresh))
            arriving.savedBytes += fresh.size();
    }
}

void CFileLink::OnWelcome(const FileMsgWelcome& welcome) {
    if (std::exchange(m_status.isConnected, true)) return Reject("a second welcome");
    m_owner.OnWelcome(welcome.indexHash);
}

// Without a valid beginning, the following bytes would have no meaning, so a wrong one ends the connection.
void CFileLink::OnBegin(const FileMsgBegin& begin) {
    const bool isRight = begin.size <= FILE_SIZE_MAX && begin.offset <= begin.size &&
                         m_arriving.Count() < FILE_PRIORITY_HIGH && m_asked.erase(begin.fileId);
    if (!isRight) return Reject(StrPrintf("file %#x can't begin so", begin.fileId));

    FileDelivery file = {begin.fileId, begin.hash, {}, {}};
    if (begin.offset) file.bytes = m_store.ReadPieces(begin.fileId);
    // If a stored piece has been lost, the hash won't match.
    file.bytes.SetCount(begin.offset);
    file.bytes.Reserve(begin.size);
    m_arriving.Add({std::move(file), begin.size, begin.offset});
    const size_t count = begin.dependencies.size() / sizeof(FileId);
    m_owner.OnBegin(begin.fileId, *ByteCursor(begin.dependencies).ReadArray<FileId>(count));
    FinishWhole();
}

void CFileLink::OnData(const FileMsgData& data) {
    if (m_arriving.IsEmpty() ||
        m_arriving.Top().file.bytes.Count() + data.bytes.size() > m_arriving.Top().size)
        return Reject("bytes of no file");
    m_arriving.Top().file.bytes.Append(data.bytes);
    m_status.receivedBytes += data.bytes.size();
    m_progress += data.bytes.size();
    FinishWhole();
    m_owner.OnLinkChange();
}

void CFileLink::FinishWhole() {
    if (m_arriving.Top().file.bytes.Count() < m_arriving.Top().size) return;
    FileDelivery file = m_arriving.Pop().file;
    m_progress += PROGRESS_BYTES;
    // A server with a bad index must not be tried again without a pause.
    if (file.fileId != FILE_ID_INDEX) m_status.failedTries = 0;
    m_owner.OnReceived(std::move(file));
}

void CFileLink::OnRefused(const FileMsgRefused& refused) {
    const auto asked = m_asked.find(refused.fileId);
    if (asked == m_asked.end()) return;
    m_asked.erase(asked);
    m_owner.OnRefused(refused.fileId, refused.wasWithdrawn);
}
