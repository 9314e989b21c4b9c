// Files come only when they have been asked for, and the test lets them. Made while the whole client runs.
#pragma once

#include <gtest/gtest.h>

#include <mutex>
#include <set>

#include "Base/File/Archive.h"
#include "Base/File/PendingFile.h"
#include "Sandbox/Content/Content.h"

class CSlowDownloads final : public IFileSupplier {
public:
    CSlowDownloads() { FileSetSupplier(this); }
    ~CSlowDownloads() { FileSetSupplier(nullptr); }

    void Deliver() {
        const std::lock_guard lock(m_mutex);
        for (const FileId file : std::exchange(m_wanted, {})) EXPECT_TRUE(Write(file));
    }

private:
    // What a client has from its start, and the words, for which the stage would wait.
    bool SupplyAtOnce(FileId fileId) override {
        const CatalogFile* file = ContentGetCatalog().Find(fileId);
        return file &&
               (file->flags & CATALOG_AT_START || file->name.starts_with("Text") ||
                file->name.starts_with("Font")) &&
               Write(fileId);
    }
    static bool Write(FileId file) {
        return bool(FileWrite(ArchiveGetDefault(), file, *ContentGetCatalog().Read(file)));
    }

    bool Request(FileId file) override {
        const std::lock_guard lock(m_mutex);
        m_wanted.insert(file);
        return true;
    }

    std::mutex m_mutex;
    std::set<FileId> m_wanted;
};
