// The file protocol.
//
// The server begins by naming the hash of its index (see FileIndex.h), which is a file like any other and
// holds for the whole connection. The client then asks for as many files as it likes, without waiting, and
// the server answers each request once: with a refusal, or with a beginning and the bytes. It serves the
// highest priority first, and interrupts a file only for one of a higher priority. So the bytes always belong
// to the file that began last and isn't whole yet.
#pragma once

#include "Base/Crypt/Crypt.h"
#include "Base/File/FilePath.h"
#include "Net/Msg/Msg.h"

enum EFilePriority : uint8_t {
    FILE_PRIORITY_NONE,  // not wanted any more
    FILE_PRIORITY_LOW,   // nobody waits for it
    FILE_PRIORITY_NORMAL,
    FILE_PRIORITY_HIGH,
    FILE_PRIORITIES,
};

constexpr uint32_t FILE_SIZE_MAX = 256 << 20;
constexpr size_t FILE_DATA_BYTES = 0xF000;
constexpr size_t FILE_DEPENDENCIES_MAX = 16'000;
constexpr size_t FILE_REQUESTS_MAX = 16'384;  // without an answer
constexpr uint32_t FILE_KEEP_ALIVE_MS = 300'000;
constexpr uint32_t FILE_SILENCE_MS = FILE_KEEP_ALIVE_MS + 30'000;

using FileMsgPriority = TMsgBelow<uint8_t, FILE_PRIORITIES, EFilePriority>;

MSG_TO_SERVER(FILE, 1, FileMsgRequest) {
    FileId fileId;
    FileMsgPriority priority;
    uint32_t offset;  // so many bytes the client has already

    bool IsValid() const { return priority != FILE_PRIORITY_NONE; }
};
// Without effect once the answer has begun. No priority withdraws the request.
MSG_TO_SERVER(FILE, 2, FileMsgPrioritize) {
    FileId fileId;
    FileMsgPriority priority;
};

MSG_TO_CLIENT(FILE, 1, FileMsgWelcome) { Sha256Hash indexHash; };
MSG_TO_CLIENT(FILE, 2, FileMsgBegin) {
    FileId fileId;
    uint32_t size;
    uint32_t offset;  // as asked for, or 0 when the file is shorter
    Sha256Hash hash;  // of all its bytes
    TMsgBytes<FILE_DEPENDENCIES_MAX * sizeof(FileId)> dependencies;  // the ids of the files that it needs
};
MSG_TO_CLIENT(FILE, 3, FileMsgData) { TMsgBytes<FILE_DATA_BYTES> bytes; };
MSG_TO_CLIENT(FILE, 4, FileMsgRefused) {
    FileId fileId;
    bool wasWithdrawn;  // else the server can't deliver it
};
