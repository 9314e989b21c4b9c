// Coded strings for messages. The servers have no text context, and need none: they only write.
//
//     MsgConnSend(player, MissionMsgMessageBox{Words(TEXT_MATCH_WON, seconds)});
#pragma once

#include "Engine/Text/CodedWriter.h"

template <uint32_t NUMBERS, uint32_t TEXTS, class... Params>
requires TextParamsFit<NUMBERS, TEXTS, Params...> std::u16string Words(TTextId<NUMBERS, TEXTS> text,
                                                                       const Params&... params) {
    std::u16string words;
    CodedWriteNumber(words, text.id);
    CodedWriteParams(words, std::initializer_list<TextParam>{TextParam(params)...});
    return words;
}
