// Coded texts as a server makes them: without a text context, and ready for a message's field.
//
//     MsgConnSend(player, CharMsgMonolog{guard, Words(TEXT_HALT, player.GetName())});
//     PlayerNotify(player, Words(TEXT_FOUND, Words(item.name), count));
#pragma once

#include "Engine/Text/CodedString.h"
#include "Net/Msg/MsgConn.h"
#include "Vq/Protocol/CommType.h"

// The words of a coded string. As a parameter it counts as one, and any other string as a literal.
struct CodedWords : std::u16string {
    // The one shown after the other.
    CodedWords operator+(const CodedWords& after) const;
};

CodedWords WordsEncode(TextId text, std::initializer_list<TextParam> params);
TextParam WordsToParam(const CodedWords& words);
template <class Param>
TextParam WordsToParam(const Param& param) {
    return param;
}

template <class... Params>
CodedWords Words(TextId text, const Params&... params) {
    return WordsEncode(text, {WordsToParam(params)...});
}
template <uint32_t NUMBERS, uint32_t TEXTS, class... Params>
requires TextParamsFit<NUMBERS, TEXTS, Params...> CodedWords Words(TTextId<NUMBERS, TEXTS> text,
                                                                   const Params&... params) {
    return Words(text.id, params...);
}

// Sends the words in as many messages of that type as it takes.
template <class PieceMessage>
void WordsSendPieces(IMsgConn& to, std::u16string_view words) {
    while (!words.empty()) {
        const PieceMessage message = {words};
        MsgConnSend(to, message);
        words.remove_prefix(message.piece.View().size());
    }
}

// Writes a line in the chat, from the game itself.
void PlayerNotify(IMsgConn& to, const CodedWords& text, ECommType type = COMM_TYPE_NOTICE);
