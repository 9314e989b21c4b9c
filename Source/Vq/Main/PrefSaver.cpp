#include "Vq/Main/PrefSaver.h"

#include "Base/File/Archive.h"
#include "Base/Os/DiskFile.h"
#include "Base/Os/Window/Window.h"
#include "Base/Os/Worker.h"
#include "Base/Rtl/Log.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Pref/PrefStore.h"

namespace {

constexpr float SAVE_SECONDS = 5;

Result<void> SaveNow() {
    TRY(PrefFlush());
    return ArchiveCommit({});
}

// If the disk is full, the player can make room before the second try.
Result<void> SaveAtEnd() {
    const Result<void> first = SaveNow();
    if (first || first.ErrorCode() != DISK_FILE_FULL) return first;
    AlertShow("The disk is full. Make some room, and press OK to save your options.", MESSAGE_BOX_WARNING);
    if (const Result<void> second = SaveNow(); !second)
        return Fail("Your last changes to the options aren't saved.\n\n%s", second.Error());
    return {};
}

// A worker commits the archive, as the disk may be slow.
void SaveSoon() {
    const auto written = PrefFlush();
    if (!written) return LogPrintf(LOG_PLAYER, "The preferences can't be saved: %s", written.Error());
    if (!*written) return;
    WorkerPost([] {
        if (const auto committed = ArchiveCommit({}); !committed)
            LogPrintf(LOG_PLAYER, "The data archive can't be saved: %s", committed.Error());
    });
}

}  // namespace

PrefSaver::PrefSaver() {
    Wait();
    // Runs after all other handlers, but before the connections to the servers are closed.
    m_onQuit = EventRegister(
        EVENT_QUIT, [this] { m_result = SaveAtEnd(); }, INT_MIN);
    WindowSetLostHandler([] {
        const auto saved = SaveNow();
        LogPrintf(LOG_FATAL, "The desktop has ended. %s",
                  saved ? "The preferences are saved." : saved.Error());
    });
}

PrefSaver::~PrefSaver() { WindowSetLostHandler({}); }

void PrefSaver::Wait() {
    m_timer = EventTimerAdd(SAVE_SECONDS, [this] {
        SaveSoon();
        Wait();
    });
}
