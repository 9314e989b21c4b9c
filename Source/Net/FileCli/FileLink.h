// The client's end of the file protocol: a connection to one of the file servers that comes back by itself,
// and the files that are arriving on it. What has arrived of a file is kept in the store when the connection
// or the link ends, and asked for only from there on. It belongs to its loop's thread.
#pragma once

#include <unordered_map>

#include "Net/Conn/Conn.h"
#include "Net/FileCli/FileMsg.h"
#include "Net/FileCli/FileStore.h"
#include "Net/Msg/MsgChannel.h"

// Each request is answered by OnReceived or OnRefused, unless the connection is lost. None is called from
// inside one of the link's functions.
class IFileLinkOwner {
public:
    // A new connection is up, and knows of no request.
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
    uint32_t failedTries = 0;  // connections in a row that brought no file
    ENetError lastError = NET_SUCCESS;
    bool isConnected = false;

    bool operator==(const FileLinkStatus&) const = default;
};

class CFileLink {
public:
    // The hosts are tried in turn. The store and the owner outlive it.
    CFileLink(CNetLoop& loop, TArray<NetHost> hosts, const DhNumber& key, const CFileStore& store,
              IFileLinkOwner& owner);
    ~CFileLink() { SavePieces(1); }

    // Both do nothing without a connection.
    void Ask(FileId fileId, EFilePriority priority);
    void Prioritize(FileId fileId, EFilePriority priority);
    // For an owner that falls behind.
    void SetPaused(bool isPaused);
    // Gives the server up, and tries the next.
    void Reject(std::string_view reason);

    // Of the files that are arriving, where so much has come since the last time.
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
    CNetTimer m_timer;  // to the next try, or the next look at the progress
    FileLinkStatus m_status;
    uint64_t m_progress = 0;  // since the last look
    bool m_isPaused = false;

    std::unordered_map<FileId, EFilePriority> m_asked;  // and not begun, with what the server was told
    TArray<Arriving> m_arriving;                        // the one that began last on top
};
