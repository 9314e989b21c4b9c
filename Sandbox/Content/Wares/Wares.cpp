#include "Sandbox/Content/Wares/Wares.h"

#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Photos/Photos.h"
#include "Sandbox/Content/Wares/Words.h"

namespace {

// The store passes the entry's first three pictures as numbers 1 to 3, and its summary as the first text.
std::u16string Describe(const StoreEntry& entry, const WareWords& words, const char16_t* terms) {
    const auto [width, height] = entry.pictureDims;
    std::u16string text = StrPrintf(
        u"<img fileId=[nosep]%%num1%% size=(%u,%u) artSize=(256,256) viewPos=(0,0) viewSize=(%u,%u) "
        u"textFlow=0>"
        u"<font=$Header2>%s</font><br><c=#9FD8D0>%%str1%%</c><brx>%s<brx><a=1>%s</a>",
        std::min(width + 12, 256u), height, std::min(width + 12, 256u), height, words.name, words.body,
        terms);
    // Puts each list item on its own line.
    for (size_t at; (at = text.find(u"</li><li>")) != text.npos;)
        text.insert(at + std::size(u"</li>") - 1, u"<br>");
    if (entry.pictures[1])
        text +=
            u"<brx><img fileId=[nosep]%num2% size=(208,104) consumeV=1>"
            u"<img fileId=[nosep]%num3% size=(208,104)>";
    return text;
}

void AddPicture(CCatalog& catalog, FileId file, std::string name, Coord2u dims,
                std::function<void(CCanvas&)> paint) {
    const auto make = [dims, paint] {
        CCanvas canvas(dims);
        paint(canvas);
        return TextureFileMake(canvas.Finish(), GR_FORMAT_ARGB8888);
    };
    catalog.Add(file, "Wares/" + name, make, 0, PhotosGetDigest());
}

}  // namespace

void WaresListFiles(CCatalog& catalog) {
    for (uint32_t index = 0; index < STORE_ENTRIES; ++index) {
        const StoreEntry& entry = ConstStoreGet(index);
        if (entry.variant > 1) continue;
        const WareWords english = WareGetWords(index, WARE_ENGLISH),
                        german = WareGetWords(index, WARE_GERMAN);
        catalog.AddText(entry.name, {english.name, german.name});
        catalog.AddText(entry.summary, {english.summary, german.summary});
        catalog.AddText(entry.description, {Describe(entry, english, WARE_ENGLISH.terms),
                                            Describe(entry, german, WARE_GERMAN.terms)});
        AddPicture(catalog, entry.pictures[0], StrPrintf("Ware%02u", index), {256, 256},
                   [index](CCanvas& canvas) { WarePaint(canvas, index); });
        if (entry.pictures[3])
            AddPicture(catalog, entry.pictures[3], StrPrintf("Skills%u", index), {128, 128},
                       [index](CCanvas& canvas) { WarePaintSkills(canvas, index); });
    }
    for (uint32_t chapter = 1; chapter <= STORE_CHAPTERS; ++chapter)
        for (const uint32_t view : {0, 1})
            AddPicture(catalog, ConstStoreGetViewFile(chapter, view),
                       StrPrintf("View%u%c", chapter, char('A' + view)), {256, 128},
                       [=](CCanvas& canvas) { WarePaintView(canvas, chapter, view); });
}
