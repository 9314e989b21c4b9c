// The open book, for all frames of this folder: its item and its pages. Page 0 is the table of contents. Only
// the window opens another book. On the interactive thread.
//
//     if (const ItemBookPage* page = BkGet().FindPage(number)) ShowPicture(page->picture);
#pragma once

#include <optional>

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

constexpr uint32_t BOOK_PAGE_CONTENTS = 0;

class CBkBook {
public:
    // Reads the item's present content. Returns false if it isn't a book any more.
    bool Open(ItemId item);

    ItemId GetItem() const { return m_item; }
    const ItemBook& GetDef() const { return m_def; }
    uint32_t GetPageCount() const { return static_cast<uint32_t>(m_def.pages.size()) + 1; }
    uint32_t GetPageMask() const { return m_pageMask; }

    // The functions below take any number.
    const ItemBookPage* FindPage(uint32_t page) const;  // null for the table of contents
    bool HasPage(uint32_t page) const;
    ItemId FindCarried(uint32_t page) const;  // the item with that page in the player's bags; 0 for none
    std::optional<uint32_t> FindPageOf(ItemId item) const;

    // Empty until the server has sent the texts.
    CodedView GetName() const;
    CodedView GetTitle(uint32_t page) const;
    CodedView GetText(uint32_t page) const;
    CodedView GetHint(uint32_t page) const;  // for a page that the player has yet to make out

    // Commands
    void AddPage(uint32_t page) const;  // adds the page that the player carries
    void TakePage(uint32_t page) const;
    // Answers for a frame that takes missing pages which are dropped on it.
    void TakeDrop(const FrameMsg& msg) const;

private:
    ItemId m_item = 0;
    ItemBook m_def;
    uint32_t m_pageMask = 0;
};
CBkBook& BkGet();
