// Ada, with the real clients and a chat, in the town.
#pragma once

#include <gtest/gtest.h>

#include "Tests/Vq/GameStage/GameStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatFilter.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

struct SocialStage : testing::Test, CGameStage {
    SocialStage() {
        ChatInit();
        FriendInit();
        ada = Play();
        NetGameClientCharacterPlay(ada.info.name);
        FriendSetMyStatus(FRIEND_STATUS_ONLINE);
        ChatLogSetReady();
        Settle();
    }
    ~SocialStage() {
        EXPECT_TRUE(errors.IsEmpty());
        FriendShutdown();
        ChatReset();
        ChatFilterReset();
    }

    void Type(std::u16string_view line) {
        CommCliSendText(line, 0);
        Settle();
    }
    void Tell(IMsgConn& from, const auto& message) {
        MsgConnSend(from, message);
        Settle();
    }
    // His client has no list of friends.
    void IgnoreAda(const CBarePlayer& player, bool isOn) {
        CDatabase& database = sandbox->accounts->GetDatabase();
        const NetGuid &his = player.character.account, &hers = ada.account;
        ASSERT_TRUE(isOn ? database.Run("INSERT INTO Friends VALUES (?, ?, ?, '', 'Ada')",
                                        {his, hers, NET_FRIEND_IGNORED})
                         : database.Run("DELETE FROM Friends WHERE account = ?", {his}));
    }
    // How many of the lines that the game has posted hold that.
    size_t CountLines(std::u16string_view part) const {
        return std::ranges::count_if(
            lines, [&](const std::u16string& line) { return line.find(part) != line.npos; });
    }

    Character ada;
    IMsgConn& own = *NetGameClientGetGameConn();
    TArray<std::u16string> lines;
    FrameSubscription onLine =
        FrameSubscribe(UI_MSG_CHAT_TEXT, [this](const auto& line) { lines.Emplace(line.text.GetWords()); });
};
