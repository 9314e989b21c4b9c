#include "Vq/Ui/Game/Book/BkBook.h"

#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Input/FrameInputMsg.h"
#include "Engine/Text/Text.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Book/BkArt.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"

namespace {

const ItemBookPageTexts* GetTexts(ItemId item, uint32_t page) {
    return page && ItemCliValidate(item) ? ItemCliGetBookPageTexts(item, page - 1) : nullptr;
}

}  // namespace

CBkBook& BkGet() { return FrameGetShared<CBkBook>(); }

bool CBkBook::Open(ItemId item) {
    const uint32_t book = ItemCliValidate(item) ? ItemCliGetBook(item) : ITEM_BOOKS;
    if (book == ITEM_BOOKS) return false;
    m_item = item;
    m_def = ConstItemGetBook(book);
    m_pageMask = ItemCliGetBookPageMask(item);
    return true;
}

const ItemBookPage* CBkBook::FindPage(uint32_t page) const {
    return page - 1 < m_def.pages.size() ? &m_def.pages[page - 1] : nullptr;
}

bool CBkBook::HasPage(uint32_t page) const {
    return !page || (FindPage(page) && m_pageMask >> (page - 1) & 1);
}

ItemId CBkBook::FindCarried(uint32_t page) const {
    const ItemBookPage* def = FindPage(page);
    return def && def->itemDef != ITEM_PAGE_NO_ITEM ? ItemCliFindNextByDef(def->itemDef, 0) : 0;
}

std::optional<uint32_t> CBkBook::FindPageOf(ItemId item) const {
    const std::optional<uint32_t> itemDef = ItemCliGetItemDef(item);
    for (const ItemBookPage& page : m_def.pages)
        if (page.itemDef == itemDef) return page.page + 1;
    return {};
}

CodedView CBkBook::GetName() const {
    return ItemCliValidate(m_item) ? ItemCliGetName(m_item, 0) : CodedView();
}

CodedView CBkBook::GetTitle(uint32_t page) const {
    if (page == BOOK_PAGE_CONTENTS) return TextEncodeId(TEXT_BOOK_CONTENTS);
    const ItemBookPageTexts* texts = GetTexts(m_item, page);
    if (!texts) return {};
    return HasPage(page) || texts->titleWhileMissing.IsEmpty() ? texts->title : texts->titleWhileMissing;
}
CodedView CBkBook::GetText(uint32_t page) const {
    const ItemBookPageTexts* texts = GetTexts(m_item, page);
    return texts ? CodedView(texts->body) : CodedView();
}
CodedView CBkBook::GetHint(uint32_t page) const {
    const ItemBookPageTexts* texts = GetTexts(m_item, page);
    return texts ? CodedView(texts->cipher) : CodedView();
}

void CBkBook::AddPage(uint32_t page) const {
    if (const ItemId carried = FindCarried(page); carried && ItemCliValidate(m_item))
        ItemCliBookAddPage(m_item, carried, page - 1);
}
void CBkBook::TakePage(uint32_t page) const {
    if (FindPage(page) && ItemCliValidate(m_item))
        ItemCliBookTakePage(m_item, page - 1, ITEM_BAG_SLOT_ANY, ITEM_SLOT_ANY);
}

void CBkBook::TakeDrop(const FrameMsg& msg) const {
    // Returns the missing page that is dragged, or 0.
    const auto answer = [&](const FrameMsgDrag& drag, int32_t& result) {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        const uint32_t page = item ? FindPageOf(*item).value_or(0) : 0;
        const bool isMissing = page && !HasPage(page);
        result = isMissing ? BOOK_DROP_TAKEN : 0;
        return isMissing ? page : 0;
    };
    msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) { answer(drag, result); });
    msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
        if (const uint32_t page = answer(drag, result)) AddPage(page);
    });
}
