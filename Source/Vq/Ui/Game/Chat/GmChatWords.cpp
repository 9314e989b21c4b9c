#include "Vq/Ui/Game/Chat/GmChatWords.h"

#include "Base/Rtl/Str.h"
#include "Base/Services/TokenTable.h"
#include "Base/Services/Url.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

enum EWord { WIKI, REPORT, HELP, DUMP, EXAMINE, TOGGLE_EXAMINE };

constexpr TokenRow GAME_MASTER_WORDS[] = {
    {u".chatDump", DUMP}, {u".examine", EXAMINE}, {u".toggleexamine", TOGGLE_EXAMINE}};
constexpr TokenRow WORDS[] = {{u"wiki", WIKI},   {u"report", REPORT}, {u"help", HELP},  {u"도움", HELP},
                              {u"도움줘", HELP}, {u"aide", HELP},     {u"hilfe", HELP}, {u"aiuto", HELP},
                              {u"ayuda", HELP},  {u"幫助", HELP},     {u"帮助", HELP},  {u"ヘルプ", HELP},
                              {u"pomoc", HELP}};

}  // namespace

bool GmChatDoWord(std::u16string_view line, std::u16string_view recipient) {
    if (!line.starts_with(COMM_MARK_COMMAND)) return false;
    line.remove_prefix(1);
    const std::u16string token = StrTokenize(line, u" ").value_or(u"");
    const std::u16string_view argument = StrTrim(line);
    std::optional<int> word = TokenTableFind(WORDS, token);
    if (!word && MissionCliIsGameMaster()) word = TokenTableFind(GAME_MASTER_WORDS, token);
    if (!word) return false;

    switch (static_cast<EWord>(*word)) {
        case WIKI: UiOpenUrl(argument.empty() ? UrlGet(URL_ID_WIKI) : UrlGetSearch(argument)); break;
        case REPORT:
            if (!argument.empty() || recipient.empty()) return false;
            FrameBroadcastMsg(UI_MSG_OPEN_REPORT, {false, recipient});
            break;
        case HELP: FrameBroadcastMsg(UI_MSG_OPEN_HELP); break;
        case DUMP: ChatLogDump(); break;
        case EXAMINE:
            if (!argument.empty() || !AvGetManualTarget()) return false;
            FrameBroadcastMsg(UI_MSG_EXAMINE_TARGET);
            break;
        case TOGGLE_EXAMINE: FrameBroadcastMsg(UI_MSG_EXAMINE_TOGGLE); break;
    }
    return true;
}
