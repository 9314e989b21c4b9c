// The sandbox's file server (see Net/FileCli/FileMsg.h). It reads, or makes, files beside the loop, on all
// cores, a little ahead of what each client takes. It belongs to its port's loop.
//
//     CFileServer server(port, FileServerGetContent(catalog));
//     server.GetLine().delayMs = 50;
#pragma once

#include <map>
#include <set>

#include "Net/Conn/NetJobs.h"
#include "Net/FileCli/FileMsg.h"
#include "Net/FileCli/FileStore.h"
#include "Sandbox/Server/Port/MsgServer.h"

struct FileServerContent {
    TArray<FileIndexEntry> index;  // in the order of their ids
    // Several threads call these at once.
    std::function<Result<ByteArray>(FileId fileId)> read;
    std::function<TArray<FileId>(FileId fileId, std::span<const std::byte> bytes)> findDependencies = {};
    // A text's wordings, one for each language. For the other servers.
    std::function<TArray<std::u16string_view>(uint32_t textId)> findText = {};
};

class CFileServer {
public:
    CFileServer(CServerPort& port, FileServerContent content);

    CBadLine& GetLine() { return m_server.line; }
    void SetOldestBuild(uint32_t build) { m_server.oldestBuild = build; }
    // The bytes of all files that have gone to clients.
    uint64_t GetSentBytes() const { return m_sentBytes; }

private:
    // A request's place: the most urgent first, and of those the oldest.
    struct Turn {
        EFilePriority priority;
        uint64_t number;
        FileId fileId;

        bool operator<(const Turn& other) const {
            return std::tie(other.priority, number) < std::tie(priority, other.number);
        }
    };
    struct Request {
        Turn turn;
        size_t offset;
        std::optional<FileDelivery> file = {};  // once it is read
    };
    struct Peer : CServerPeer {
        uint64_t number = 0;
        std::map<FileId, Request> requests;  // that haven't begun
        std::set<Turn> unread, unsent;       // one that is being read is in neither
        size_t unsentBytes = 0;
        TArray<Request> begun;  // the one that began last on top
    };
    struct Reading {
        Turn turn;
        std::optional<Result<FileDelivery>> file;  // none: its turn didn't come
    };

    void OnRequest(Peer& peer, const FileMsgRequest& request);
    void OnPrioritize(Peer& peer, const FileMsgPrioritize& prioritize);

    void ScheduleStep();
    void Step();
    bool StartReading(Peer& peer);
    Result<FileDelivery> Read(FileId fileId) const;
    void OnRead(Peer& peer, Reading reading);
    void Send(Peer& peer);
    void Begin(Peer& peer);

    const FileServerContent m_content;
    const CFileIndex m_index;
    const Sha256Hash m_indexHash;
    TMsgServer<Peer> m_server;
    uint64_t m_lastNumber = 0;  // of peers and requests
    uint64_t m_sentBytes = 0;
    CNetTimer m_stepTimer;
    CNetJobs m_jobs;
};
