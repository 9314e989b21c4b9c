#include "Vq/Ui/ChatLine/UiChatLine.h"

#include "Engine/Frame/Frame.h"
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Common/Assets.h"

void UiChatLineRegister(FrameId frame) {
    FrameRegisterMsg(frame, UI_MSG_CHAT_TEXT, UI_MSG_CHAT_NAMED_TEXT, UI_MSG_CHAT_SUFFIXED_TEXT,
                     UI_MSG_CHAT_PLAYER_TEXT);
}

std::optional<UiChatText> UiChatLineRead(const FrameMsg& msg) {
    std::optional<UiChatText> result;
    msg.On(UI_MSG_CHAT_TEXT, [&](const UiChatText& line) { result = line; });
    msg.On(UI_MSG_CHAT_NAMED_TEXT, [&](const UiChatNamedText& line) {
        result = {line.commType, TextEncodeId(TEXT_CHAT_SPOKEN, line.name, line.text)};
    });
    msg.On(UI_MSG_CHAT_SUFFIXED_TEXT, [&](const UiChatSuffixedText& line) {
        const CodedView name = line.guildTag.empty()
                                   ? TextEncodeId(TEXT_ID_LITERAL, line.name)
                                   : TextEncodeId(TEXT_AV_WITH_TAG, line.name, line.guildTag);
        result = {line.commType, TextEncodeId(TEXT_CHAT_SPOKEN, name, line.text)};
    });
    msg.On(UI_MSG_CHAT_PLAYER_TEXT, [&](const UiChatPlayerText& line) {
        const bool isObserved = line.commType == COMM_TYPE_PARTY && MissionCliIsObserver();
        const auto wording = isObserved                          ? TEXT_CHAT_SPOKEN_OBSERVED
                             : line.commType == COMM_TYPE_ALLIES ? TEXT_CHAT_SPOKEN_BY_ALLY
                                                                 : TEXT_CHAT_SPOKEN;
        result = {line.commType, TextEncodeId(wording, CharCliPlayerGetName(line.player), line.text)};
    });
    return result;
}
