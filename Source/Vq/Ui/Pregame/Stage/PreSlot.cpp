#include "Vq/Ui/Pregame/Stage/PreSlot.h"

#include "Base/File/File.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Download/Download.h"

namespace {

TArray<FileId> GetMissingFiles(const CharacterSummary& summary) {
    TArray<uint32_t> compositeIds;
    for (const SummaryItem& item : summary.items) compositeIds.Add(item.compositeId);
    TArray<FileId> files, missing;
    CpsGetManifest(compositeIds, files);
    for (const FileId file : files)
        if (!FileExists(file)) missing.Add(file);
    return missing;
}

void Dress(UiChModel& model, const CharacterSummary& summary) {
    model.ClearItems();
    for (const SummaryItem& item : summary.items) {
        const uint32_t type = CpsGetCompositeType(item.compositeId);
        if (summary.statsFlag || (type != CPS_TYPE_HELM && type != CPS_TYPE_HEADGEAR))
            model.SetItem(item.compositeId, item.color, item.extra);
    }
}

uint32_t GetOutfitChapter(const CharacterSummary& summary) {
    if (summary.chapter) return summary.chapter;
    const uint32_t profession = CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, summary.appearance);
    return std::max(ConstCharGetProfessionChapter(profession), 1u);
}

}  // namespace

void PreSlot::Build() {
    constexpr uint32_t anyColor = 14;
    const bool hasRace =
        CharDataAppearanceGet(CHAR_APPEARANCE_RACE, summary.appearance) < CHAR_APPEARANCE_CHAPTERS;
    model->SetComposite(hasRace ? summary.appearance : 0);
    const TArray<FileId> missing = GetMissingFiles(summary);
    awaitsFiles = !missing.IsEmpty();
    if (!awaitsFiles) return Dress(*model, summary);
    DownloadRequest(missing, DOWNLOAD_FLAG_HIGH_PRIORITY);
    model->DressStarter(GetOutfitChapter(summary), anyColor);
}

void PreSlot::Poll() {
    awaitsFiles = !GetMissingFiles(summary).IsEmpty();
    if (!awaitsFiles) Dress(*model, summary);
}
