#include "Base/Os/Seal.h"

#include <filesystem>
#include <optional>

#include "Base/Rtl/Assert.h"

static std::optional<TArray<std::string>> s_places;

static std::string Resolve(const std::string& path) {
    std::error_code error;
    const std::filesystem::path full = std::filesystem::absolute(path, error);
    return std::filesystem::weakly_canonical(full, error);
}

COsSeal::COsSeal(const TArray<std::string>& places) {
    ASSERT(!s_places);
    s_places.emplace();
    for (const std::string& place : places)
        if (std::string resolved = Resolve(place); !resolved.empty()) s_places->Add(std::move(resolved));
}

COsSeal::~COsSeal() { s_places.reset(); }

bool OsIsSealed() { return s_places.has_value(); }

Result<void> OsCheckChange(const std::string& path) {
    if (!s_places) return {};
    const std::string resolved = Resolve(path);
    for (const std::string& place : *s_places)
        if (resolved == place || (!resolved.empty() && resolved.starts_with(place + '/'))) return {};
    return Fail("a playback may not change %s", path);
}
