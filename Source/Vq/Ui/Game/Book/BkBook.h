// The book that is open, for all frames of this folder: which item it is, and what its pages are. Page 0 is
// the table of contents. Only the window opens another. On the interactive thread.
//
//     if (const ItemBookPage* page = BkGet().FindPage(number)) ShowPicture(page->picture);
#pragma once

#include <optional>

#include "Vq/Const/ConstItem.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

constexpr uint32_t BOOK_PAGE_CONTENTS = 0;

class CBkBook {
public:
    // Reads what the item holds now. False when it isn't a book any more.
    bool Open(ItemId item);

    ItemId GetItem() const { return m_item; }
    const ItemBook& GetDef() const { return m_def; }
    uint32_t GetPageCount() const { return static_cast<uint32_t>(m_def.pages.size()) + 1; }
    uint32_t GetPageMask() const { return m_pageMask; }

    // These take any number.
    const ItemBookPage* FindPage(uint32_t page) const;  // null for the contents
    bool HasPage(uint32_t page) const;
    ItemId FindCarried(uint32_t page) const;  // the player has it in his bags; 0 for none
    std::optional<uint32_t> FindPageOf(ItemId item) const;

    // Empty while the server hasn't told them.
    CodedView GetName() const;
    CodedView GetTitle(uint32_t page) const;
    CodedView GetText(uint32_t page) const;
    CodedView GetHint(uint32_t page) const;  // for who has yet to make out what it is

    // Commands
    void AddPage(uint32_t page) const;  // the one that he carries
    void TakePage(uint32_t page) const;

private:
    ItemId m_item = 0;
    ItemBook m_def;
    uint32_t m_pageMask = 0;
};
CBkBook& BkGet();
