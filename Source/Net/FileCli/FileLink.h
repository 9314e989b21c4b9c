// The client's side of the file protocol: a connection to one of the file servers, which is reconnected
// automatically, and the files that are arriving on it. If the connection or the link ends, the received part
// of a file stays in the store, and only the rest is requested later. Used on its loop's thread.
#pragma once

#include <unordered_map>

#include "Net/Conn/Conn.h"
#include "Net/FileCli/FileMsg.h"
#include "Net/FileCli/FileStore.h"
#include "Net/Msg/MsgChannel.h"

// Each request is answered by OnReceived or OnRefused, unless the connection is lost. No function is called
// from inside one of the link's functions.
class IFileLinkOwner {
public:
    // Connected. The server has no requests yet.
    virtual void OnWelcome(const Sha256Hash& indexHash) = 0;
    virtual void OnBegin(FileId fileId, std::span<const FileId> dependencies) = 0;
    virtual void OnReceived(FileDelivery file) = 0;
    virtual void OnRefused(FileId fileId, bool wasWithdrawn) = 0;
    // The status has changed.
    virtual void OnLinkChange() = 0;

protected:
    ~IFileLinkOwner() = default;
};

struct FileLinkStatus {
    uint64_t receivedBytes = 0;
    uint32_t failedTries = 0;  // connections in a row without a received file
    ENetError lastError = NET_SUCCESS;
    bool isConnected = false;

    bool operator==(const FileLinkStatus&) const = default;
};

class CFileLink {
public:
    // The hosts are tried in turn. The store and the owner must outlive the link.
    CFileLink(CNetLoop& loop, TArray<NetHost> hosts, const DhNumber& key, const CFileStore& store,
              IFileLinkOwner& owner);
    ~CFileLink() { SavePieces(1); }

    // Both do nothing without a connection.
    void Ask(FileId fileId, EFilePriority priority);
    void Prioritize(FileId fileId, EFilePriority priority);
    // For an owner that can't keep up.
    void SetPaused(bool isPaused);
    // Ends the connection, and tries the next server.
    void Reject(std::string_view reason);

    // Stores the new bytes of arriving files, if there are at least this many.
    void SavePieces(size_t leastBytes);
    const FileLinkStatus& GetStatus() const { return m_status; }

private:
    struct Arriving {
        FileDelivery file;
        size_t size;
        size_t savedBytes;
    };

    void Connect();
    void OnClose(ENetError error);
    void WatchProgress();

    void OnWelcome(const FileMsgWelcome& welcome);
    void OnBegin(const FileMsgBegin& begin);
    void OnData(const FileMsgData& data);
    void OnRefused(const FileMsgRefused& refused);
    void FinishWhole();

    CNetLoop& m_loop;
    const TArray<NetHost> m_hosts;
    const DhNumber m_key;
    const CFileStore& m_store;
    IFileLinkOwner& m_owner;
    CMsgChannel m_channel;

    std::unique_ptr<CMsgConn> m_conn;
    size_t m_hostIndex = 0;
    CNetTimer m_timer;  // for the next attempt, or the next check of the progress
    FileLinkStatus m_status;
    uint64_t m_progress = 0;  // bytes since the last check
    bool m_isPaused = false;

    std::unordered_map<FileId, EFilePriority> m_asked;  // not begun; with the priority sent to the server
    TArray<Arriving> m_arriving;                        // the one that began last is at the end
};
