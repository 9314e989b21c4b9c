// Requests the files that items need, each once per game.
#pragma once

#include <unordered_set>

#include "Base/Rtl/Array.h"
#include "Vq/Item/ItemData.h"

class CItemFiles {
public:
    ~CItemFiles() { Reset(); }

    void Request(ItemId item, std::span<const FileId> files);
    void SetNotify() { m_notifies = true; }
    void Reset();

private:
    static void OnArrived();

    std::unordered_set<FileId> m_requested;
    bool m_notifies = false;
    TArray<ItemId> m_waiting;
};
