#include "Sandbox/Server/World/Words.h"

#include "Engine/Text/CodedWriter.h"
#include "Vq/Protocol/CharTalkMsg.h"

CodedWords CodedWords::operator+(const CodedWords& after) const {
    CodedWords both = *this;
    if (!empty() && !after.empty()) both += CODED_SEGMENT;
    both += after;
    return both;
}

CodedWords WordsEncode(TextId text, std::initializer_list<TextParam> params) {
    CodedWords words;
    CodedWriteNumber(words, text);
    CodedWriteParams(words, {params.begin(), params.size()});
    return words;
}

TextParam WordsToParam(const CodedWords& words) { return CodedTrust(words); }

void PlayerNotify(IMsgConn& to, const CodedWords& text, ECommType type) {
    WordsSendPieces<CharMsgChatText>(to, text);
    MsgConnSend(to, CharMsgChatNotice{0, type});
}
