#include "Sandbox/Server/File/FileServer.h"

#include <thread>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"

namespace {

constexpr MsgConnLimits LIMITS = {.silenceMs = FILE_SILENCE_MS, .inBytesPerSecond = 4 << 20};
// What the connection holds can't be overtaken by a more urgent file any more.
constexpr size_t CONNECTION_BYTES_MAX = 256 << 10;
constexpr size_t READ_AHEAD_BYTES = 8 << 20;
constexpr size_t BATCH_FILES_MAX = 128;
constexpr uint64_t BATCH_NS = 5'000'000;

size_t GetThreadCount() {
    static const size_t s_count = std::max(std::thread::hardware_concurrency(), 2u);
    return s_count;
}

}  // namespace

CFileServer::CFileServer(CServerPort& port, FileServerContent content)
    : m_content(std::move(content)),
      m_index(*CFileIndex::Read(std::as_bytes(std::span(m_content.index)))),
      m_indexHash(CptSha256(m_index.GetBytes())),
      m_server(port, MSG_CHANNEL_FILE, LIMITS),
      m_stepTimer(port.GetLoop()),
      m_jobs(port.GetLoop()) {
    m_server.channel.Register(MsgHandlers<&CFileServer::OnRequest, &CFileServer::OnPrioritize>(), *this);
    m_server.onOpen = [this](Peer& peer) {
        peer.number = ++m_lastNumber;
        MsgConnSend(peer, FileMsgWelcome{m_indexHash});
    };
    m_server.onDrained = [this](Peer&) { ScheduleStep(); };
}

void CFileServer::OnRequest(Peer& peer, const FileMsgRequest& request) {
    if (peer.requests.size() >= FILE_REQUESTS_MAX) return peer.Close("it asks for too many files");
    const Turn turn = {request.priority, ++m_lastNumber, request.fileId};
    if (peer.requests.try_emplace(request.fileId, Request{turn, request.offset}).second)
        peer.unread.insert(turn);
    ScheduleStep();
}

void CFileServer::OnPrioritize(Peer& peer, const FileMsgPrioritize& prioritize) {
    const auto found = peer.requests.find(prioritize.fileId);
    if (found == peer.requests.end()) return;
    Request& request = found->second;
    std::set<Turn>& line = request.file ? peer.unsent : peer.unread;
    const bool isInLine = line.erase(request.turn);
    request.turn.priority = prioritize.priority;
    if (prioritize.priority == FILE_PRIORITY_NONE) {
        if (request.file) peer.unsentBytes -= request.file->bytes.Count();
        peer.requests.erase(found);
        MsgConnSend(peer, FileMsgRefused{prioritize.fileId, true});
    } else if (isInLine) {
        line.insert(request.turn);
    }
    ScheduleStep();
}

void CFileServer::ScheduleStep() {
    if (!m_stepTimer.IsRunning()) m_stepTimer.Start(0, [this] { Step(); });
}

void CFileServer::Step() {
    std::list<Peer>& peers = m_server.GetPeers();
    for (Peer& peer : peers) Send(peer);
    for (bool hasStarted = true; hasStarted;) {
        hasStarted = false;
        for (Peer& peer : peers) hasStarted |= StartReading(peer);
    }
    // Another client gets the first free thread next time.
    if (!peers.empty()) peers.splice(peers.end(), peers, peers.begin());
}

bool CFileServer::StartReading(Peer& peer) {
    if (peer.unread.empty() || !peer.IsOpen() || m_jobs.GetCount() >= GetThreadCount()) return false;
    // Each step up in priority may read as far ahead again, so that it isn't kept out by those below.
    const EFilePriority priority = peer.unread.begin()->priority;
    if (peer.unsentBytes >= READ_AHEAD_BYTES * priority && peer.unsent.begin()->priority >= priority)
        return false;

    const size_t count = std::min(peer.unread.size() / GetThreadCount() + 1, BATCH_FILES_MAX);
    TArray<Reading> batch;
    while (batch.Count() < count && !peer.unread.empty() && peer.unread.begin()->priority == priority)
        batch.Add({peer.unread.extract(peer.unread.begin()).value(), {}});
    // Files that take long to make don't hold up the rest of their batch.
    auto read = [this, batch = std::move(batch)]() mutable {
        const uint64_t endNs = TimeGetRealNs() + BATCH_NS;
        for (Reading& reading : batch) {
            reading.file = Read(reading.turn.fileId);
            if (TimeGetRealNs() > endNs) break;
        }
        return std::move(batch);
    };
    m_jobs.Run(std::move(read), [this, number = peer.number](TArray<Reading> done) {
        const auto asker = std::ranges::find(m_server.GetPeers(), number, &Peer::number);
        if (asker != m_server.GetPeers().end())
            for (Reading& reading : done) OnRead(*asker, std::move(reading));
        ScheduleStep();
    });
    return true;
}

Result<FileDelivery> CFileServer::Read(FileId fileId) const {
    if (fileId == FILE_ID_INDEX) return FileDelivery{fileId, m_indexHash, {}, ByteArray(m_index.GetBytes())};
    if (!m_index.Find(fileId)) return Fail("the index doesn't name it");
    FileDelivery file = {fileId, {}, {}, TRY(m_content.read(fileId))};
    if (m_content.findDependencies) file.dependencies = m_content.findDependencies(fileId, file.bytes);
    if (file.bytes.Count() > FILE_SIZE_MAX || file.dependencies.Count() > FILE_DEPENDENCIES_MAX)
        return Fail("it is too large");
    file.hash = CptSha256(file.bytes);
    return file;
}

void CFileServer::OnRead(Peer& peer, Reading reading) {
    const FileId fileId = reading.turn.fileId;
    const auto found = peer.requests.find(fileId);
    // The request may have been withdrawn meanwhile, and even asked for again.
    if (found == peer.requests.end() || found->second.turn.number != reading.turn.number) return;
    Request& request = found->second;
    if (!reading.file) {
        peer.unread.insert(request.turn);
    } else if (*reading.file) {
        request.file = *std::move(*reading.file);
        peer.unsentBytes += request.file->bytes.Count();
        peer.unsent.insert(request.turn);
    } else {
        LogPrintfThrottled(LOG_ERROR, "File %#x isn't served: %s", fileId, reading.file->Error());
        peer.requests.erase(found);
        MsgConnSend(peer, FileMsgRefused{fileId, false});
    }
}

void CFileServer::Send(Peer& peer) {
    while (peer.IsOpen() && peer.GetUnsentBytes() < CONNECTION_BYTES_MAX) {
        const EFilePriority running =
            peer.begun.IsEmpty() ? FILE_PRIORITY_NONE : peer.begun.Top().turn.priority;
        if (!peer.unsent.empty() && peer.unsent.begin()->priority > running) Begin(peer);
        if (peer.begun.IsEmpty()) return;

        Request& request = peer.begun.Top();
        const auto rest = std::span<const std::byte>(request.file->bytes).subspan(request.offset);
        const auto part = rest.first(std::min(rest.size(), FILE_DATA_BYTES));
        if (!part.empty()) MsgConnSend(peer, FileMsgData{part});
        request.offset += part.size();
        m_sentBytes += part.size();
        if (part.size() == rest.size()) peer.begun.Pop();
    }
}

void CFileServer::Begin(Peer& peer) {
    const FileId fileId = peer.unsent.extract(peer.unsent.begin()).value().fileId;
    Request& request = peer.begun.Emplace(std::move(peer.requests.extract(fileId).mapped()));
    const FileDelivery& file = *request.file;
    peer.unsentBytes -= file.bytes.Count();
    if (request.offset > file.bytes.Count()) request.offset = 0;
    MsgConnSend(peer, FileMsgBegin{fileId, static_cast<uint32_t>(file.bytes.Count()),
                                   static_cast<uint32_t>(request.offset), file.hash,
                                   std::as_bytes(std::span(file.dependencies))});
}
