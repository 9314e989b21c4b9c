// The file protocol.
//
// The server first sends the hash of its index (see FileIndex.h). The index is an ordinary file, and stays
// the same during a connection. The client then requests any number of files without waiting. The server
// answers each request once: with a refusal, or with FileMsgBegin and the bytes. Higher priorities come
// first, and interrupt files of a lower priority. So bytes always belong to the file that began last and
// isn't complete.
#pragma once

#include "Base/Crypt/Crypt.h"
#include "Base/File/FilePath.h"
#include "Net/Msg/Msg.h"

enum EFilePriority : uint8_t {
    FILE_PRIORITY_NONE,  // not wanted any more
    FILE_PRIORITY_LOW,   // nobody waits for the file
    FILE_PRIORITY_NORMAL,
    FILE_PRIORITY_HIGH,
    FILE_PRIORITIES,
};

constexpr uint32_t FILE_SIZE_MAX = 256 << 20;
constexpr size_t FILE_DATA_BYTES = 0xF000;
constexpr size_t FILE_DEPENDENCIES_MAX = 16'000;
constexpr size_t FILE_REQUESTS_MAX = 16'384;  // unanswered
constexpr uint32_t FILE_KEEP_ALIVE_MS = 300'000;
constexpr uint32_t FILE_SILENCE_MS = FILE_KEEP_ALIVE_MS + 30'000;

using FileMsgPriority = TMsgBelow<uint8_t, FILE_PRIORITIES, EFilePriority>;

MSG_TO_SERVER(FILE, 1, FileMsgRequest) {
    FileId fileId;
    FileMsgPriority priority;
    uint32_t offset;  // the number of bytes that the client already has

    bool IsValid() const { return priority != FILE_PRIORITY_NONE; }
};
// Has no effect once the answer has begun. FILE_PRIORITY_NONE withdraws the request.
MSG_TO_SERVER(FILE, 2, FileMsgPrioritize) {
    FileId fileId;
    FileMsgPriority priority;
};

MSG_TO_CLIENT(FILE, 1, FileMsgWelcome) { Sha256Hash indexHash; };
MSG_TO_CLIENT(FILE, 2, FileMsgBegin) {
    FileId fileId;
    uint32_t size;
    uint32_t offset;  // the requested one, or 0 if the file is shorter
    Sha256Hash hash;  // of all its bytes
    TMsgBytes<FILE_DEPENDENCIES_MAX * sizeof(FileId)> dependencies;  // ids of the files that it needs
};
MSG_TO_CLIENT(FILE, 3, FileMsgData) { TMsgBytes<FILE_DATA_BYTES> bytes; };
MSG_TO_CLIENT(FILE, 4, FileMsgRefused) {
    FileId fileId;
    bool wasWithdrawn;  // otherwise the server can't deliver the file
};
