#include "Vq/Ui/Game/Trade/TradeText.h"

#include "Engine/Text/Assets.h"
#include "Engine/Text/Text.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Trade/Assets.h"

static CodedString Join(CodedView list, TextId separator, CodedView entry) {
    return CodedString(list.IsEmpty() ? entry : TextConcatCoded(TextConcatId(list, separator), entry));
}

CodedString TradeFormatOffer(const TradeOffer& offer) {
    CodedString list;
    for (const auto [item, quantity] : offer.items) {
        if (!ItemCliValidate(item)) continue;
        constexpr uint32_t ofStack = ITEM_NAME_COLORED | ITEM_NAME_WITH_QUANTITY | ITEM_NAME_COUNT_ONE_TOO;
        const bool isStack = ItemCliGetData(item).flags & ITEM_FLAG_STACKABLE;
        list = Join(list, TEXT_ID_SEPARATOR,
                    ItemCliGetName(item, isStack ? ofStack : ITEM_NAME_COLORED, isStack ? quantity : 0));
    }
    return offer.gold ? Join(list, TEXT_ID_SEPARATOR, ItemFormatGold(offer.gold, false)) : list;
}

CodedString TradeFormatWarning(const TradeOffer& offer) {
    CodedString customized, dedicated, warning;
    for (const TradeItem& offered : offer.items) {
        if (!ItemCliValidate(offered.item)) continue;
        const bool isDedicated = ItemCliGetData(offered.item).flags & ITEM_FLAG_DEDICATED;
        if (!isDedicated && !ItemCliHasCustomText(offered.item)) continue;
        CodedString& list = isDedicated ? dedicated : customized;
        list = Join(list, TEXT_ID_LINE_BREAK, ItemCliGetName(offered.item, ITEM_NAME_COLORED));
    }
    const auto add = [&](auto text, const CodedString& list) {
        if (list.IsEmpty()) return;
        TextAppendId(warning, text, list);
        for (int line = 0; line < 2; ++line) TextAppendId(warning, TEXT_ID_LINE_BREAK);
    };
    add(TEXT_TRADE_CUSTOMIZED, customized);
    add(TEXT_TRADE_DEDICATED, dedicated);
    if (!warning.IsEmpty()) TextAppendId(warning, TEXT_TRADE_ACCEPT_ASK);
    return warning;
}
