#include "Vq/Item/Cli/ItemFiles.h"

#include "Vq/Download/Download.h"
#include "Vq/Item/Cli/ItemContext.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

static constexpr size_t FILES_MAX = 1 << 16;

void CItemFiles::Request(ItemId item, std::span<const FileId> files) {
    if (m_requested.size() >= FILES_MAX) return ItemRefuse("Items name too many files");
    const size_t countBefore = m_requested.size();
    m_requested.insert(files.begin(), files.end());
    if (m_requested.size() == countBefore) return;

    DownloadRequest(files, DOWNLOAD_FLAG_HIGH_PRIORITY | DOWNLOAD_FLAG_FOR_ITEM);
    if (!m_notifies) return;
    // Before DownloadRunWhenComplete, which calls OnArrived at once if the files are there already.
    m_waiting.Add(item);
    DownloadRunWhenComplete(OnArrived, DOWNLOAD_LIST_AWAITED);
}

void CItemFiles::OnArrived() {
    for (const ItemId item : std::exchange(ItemContextGet().files.m_waiting, {}))
        if (ItemCliValidate(item)) FrameBroadcastMsg(UI_MSG_ITEM_FILES_ARRIVED, item);
}

void CItemFiles::Reset() {
    if (!m_waiting.IsEmpty()) DownloadCancelCallback(OnArrived);
    m_waiting.Clear();
    m_requested.clear();
    m_notifies = false;
}
