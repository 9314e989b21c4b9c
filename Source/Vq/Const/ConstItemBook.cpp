#include "Vq/Const/Books/Assets.h"
#include "Vq/Const/ConstItem.h"

namespace {

constexpr uint32_t PAGE_DEFS_FIRST = 900, PAGE_DEFS_OF_BOOK = 20;

// `pagesOfItem` pages in a row belong to the same item.
template <size_t COUNT>
constexpr auto MakePages(EItemBook book, uint32_t flags, const std::array<FileId, COUNT>& pictures,
                         uint32_t pagesOfItem = 1) {
    std::array<ItemBookPage, COUNT> pages;
    for (uint32_t page = 0; page < COUNT; ++page)
        pages[page] = {PAGE_DEFS_FIRST + PAGE_DEFS_OF_BOOK * book + page / pagesOfItem, page, flags,
                       pictures[page]};
    return pages;
}
template <class... Models>
constexpr std::array<FileId, sizeof...(Models)> ListIcons(Models... models) {
    return {ConstItemGetModelFile(models)...};
}
constexpr uint32_t ICON = ITEM_PAGE_PICTURE_OF_MODEL | ITEM_PAGE_PICTURE_SMALL | ITEM_PAGE_REMOVABLE;

constexpr auto ALMANAC =
    MakePages(ITEM_BOOK_ALMANAC, ICON,
              ListIcons(ITEM_MODEL_SATCHEL, ITEM_MODEL_DYE, ITEM_MODEL_PRY_BAR, ITEM_MODEL_FITTING));
constexpr auto TALE =
    MakePages(ITEM_BOOK_TALE, ITEM_PAGE_REMOVABLE,
              std::array{PICTURE_TALE_KILNS.fileId, PICTURE_TALE_RIVER.fileId, PICTURE_TALE_BRIDGE.fileId,
                         PICTURE_TALE_HAMLET.fileId, PICTURE_TALE_CROSSROADS.fileId, PICTURE_TALE_MILL.fileId,
                         PICTURE_TALE_WOOD.fileId, PICTURE_TALE_RING.fileId, PICTURE_TALE_LAKE.fileId,
                         PICTURE_TALE_JETTY.fileId, PICTURE_TALE_HARBOUR.fileId, PICTURE_TALE_DUSK.fileId});
constexpr auto CIPHER =
    MakePages(ITEM_BOOK_CIPHER, ICON,
              ListIcons(ITEM_MODEL_PLAQUE, ITEM_MODEL_PLAQUE, ITEM_MODEL_PLAQUE, ITEM_MODEL_SEAL,
                        ITEM_MODEL_SEAL, ITEM_MODEL_SEAL, ITEM_MODEL_LENS, ITEM_MODEL_LENS, ITEM_MODEL_LENS),
              3);
constexpr auto CABINET = MakePages(ITEM_BOOK_CABINET, ICON,
                                   ListIcons(ITEM_MODEL_KEY, ITEM_MODEL_TUSK, ITEM_MODEL_JUG, ITEM_MODEL_LOAF,
                                             ITEM_MODEL_SOAP, ITEM_MODEL_COINS, ITEM_MODEL_LANTERN));
constexpr std::array<ItemBookPage, 1> LETTER = {{{ITEM_PAGE_NO_ITEM, 0, 0, 0}}};

constexpr struct {
    EItemBookType type;
    uint32_t flags;
    std::span<const ItemBookPage> pages;
} BOOKS[ITEM_BOOKS_WRITTEN] = {{ITEM_BOOK_TYPE_STORY, ITEM_BOOK_FLAG_ACTION, ALMANAC},
                               {ITEM_BOOK_TYPE_STORY, 0, TALE},
                               {ITEM_BOOK_TYPE_CIPHER, 0, CIPHER},
                               {ITEM_BOOK_TYPE_COLLECTION, 0, CABINET},
                               {ITEM_BOOK_TYPE_LETTER, 0, LETTER}};

}  // namespace

ItemBook ConstItemGetBook(uint32_t book) {
    ASSERT(book < ITEM_BOOKS);
    if (book >= ITEM_BOOKS_WRITTEN) return {};
    const auto& [type, flags, pages] = BOOKS[book];
    return {book, type, flags, ConstItemGetDescriptionText(ITEM_DESCRIPTION_BOOK), 0, pages};
}
