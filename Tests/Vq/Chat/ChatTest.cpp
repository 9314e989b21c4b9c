#include <gtest/gtest.h>

#include <fstream>

#include "Base/File/File.h"
#include "Engine/Text/Text.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Vq/Chat/PlainFilter.h"
#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Chat/ChatDump.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Chat/ChatFilter.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Pref/Pref.h"

namespace fs = std::filesystem;

struct Chat : testing::Test, CClientsAlone {
    Chat() {
        ChatInit();
        FriendInit();
        ChatEditEnableNames();
    }
    ~Chat() {
        ChatEditDisableNames();
        FriendShutdown();
        ChatReset();
        ChatFilterReset();
    }

    std::u16string Filter(std::u16string text, uint32_t level = 0) {
        ChatFilterApply(text, level);
        return text;
    }
};

TEST_F(Chat, TheFilterFollowsThePlayersFile) {
    const std::string path = home + "/ChatFilter.ini";
    EXPECT_EQ(Filter(u"darn"), u"darn");
    std::ofstream(path) << "[ChatFilter]\ndarn=Censor,Word\nspam=suppress\nfine=Allow\nheck=\n";
    EXPECT_EQ(Filter(u"darn"), u"darn") << "the disk is asked at every line";
    Pass(1000);
    EXPECT_EQ(Filter(u"Darn darn, fine, checked"), u"---- darn, fine, c----ed");
    EXPECT_EQ(Filter(u"darnit"), u"darnit");
    EXPECT_EQ(Filter(u"nospamhere"), u"");
    EXPECT_EQ(Filter(u"damn classic", 2), u"damn classic");
    EXPECT_EQ(Filter(u"damn classic", 3), u"---- classic");

    std::ofstream(path) << "[ChatFilter]\n";
    fs::last_write_time(path, fs::last_write_time(path) + std::chrono::seconds(1));
    EXPECT_EQ(Filter(u"spam"), u"");
    Pass(1000);
    EXPECT_EQ(Filter(u"spam"), u"spam");
}

TEST(WordList, AgreesWithThePlainRule) {
    CRandom random(1);
    const auto draw = [&](int most) {
        std::u16string text(random.GetRange(1, most), u' ');
        for (char16_t& unit : text) unit = u"aAbc- "[random.GetRange(0, 5)];
        return text;
    };
    for (int round = 0; round < 2000; ++round) {
        CWordList list;
        std::u16string text = draw(30), expected = text;
        for (int count = 0; count < 8; ++count) {
            const std::u16string word = draw(5);
            list.Add(word, EWordMatch(count % 2));
            PlainCensor(expected, word, EWordMatch(count % 2));
        }
        list.Censor(text);
        ASSERT_EQ(text, expected);
    }
}

TEST_F(Chat, RecallingLines) {
    std::u16string seen;
    const auto recall = [&](std::string_view keys) {
        seen.clear();
        for (const char key : keys)
            seen += (key == '<' ? ChatEditHistoryOlder() : ChatEditHistoryNewer()).value_or(u"_");
        return seen;
    };
    EXPECT_EQ(recall("<"), u"_");
    for (const auto* line : {u"A", u"B", u"C"}) ChatEditHistoryAdd(line);
    EXPECT_EQ(recall("<<<<>>><"), u"CBAABC_B");
    ChatEditHistoryAdd(u"B");
    ChatEditHistoryReset();
    EXPECT_EQ(recall("<>>"), u"BC_");
    for (int count = 0; count < 48; ++count) ChatEditHistoryAdd(u"x");
    EXPECT_EQ(recall("<<"), u"BB");
}

TEST_F(Chat, NamesOfPartnersAndFriends) {
    EXPECT_EQ(ChatCopyName(u"Ada  Quill (the Bold) x"), u"Ada  Quill");
    EXPECT_EQ(ChatCopyName(u"Ada[KILN] "), u"Ada[KILN]");
    for (const char16_t name : std::u16string_view(u"abcdefghai")) ChatEditAddWhisperName({&name, 1});
    EXPECT_EQ(ChatEditGetNameSet().size(), 8u);
    EXPECT_EQ(ChatEditGetNameSet().back().GetWords(), TextEncodeId(TEXT_ID_LITERAL, u"c").GetWords());
    Post(NET_EVENT_FRIEND, {0, NET_SUCCESS, NET_FRIEND_FRIEND, {std::byte(1)}, u"Ben", u"Ben"});
    EXPECT_EQ(ChatEditGetNameSet().size(), 9u);
}

TEST_F(Chat, ARenameOntoAnotherFriendLeavesOne) {
    const NetGuid ben = {std::byte(1)};
    Post(NET_EVENT_FRIEND, {0, NET_SUCCESS, NET_FRIEND_IGNORED, ben, u"Ben Marl", u"Ben"});
    Post(NET_EVENT_FRIEND, {0, NET_SUCCESS, NET_FRIEND_OTHER, {std::byte(2)}, u"Cy", u"Cy"});
    const Friend* met = FriendAdd(u"Ben Marl", u"Ben Marl", FRIEND_CATEGORY_PARTY);
    EXPECT_NE(met->id, FriendFindByName(u"Ben")->id);
    EXPECT_TRUE(FriendIsIgnored(u"Ben Marl"));
    Post(NET_EVENT_FRIEND_RENAME, {0, NET_SUCCESS, ben, u"Ben Marl"});
    EXPECT_EQ(FriendFindByName(u"Ben Marl")->user, ben);
    EXPECT_TRUE(!FriendFindByName(u"Ben") && !FriendGetCategoryCount(FRIEND_CATEGORY_PARTY));
}

TEST_F(Chat, TheLogKeepsItsLastLinesAndDumpsTakeTheNextNumber) {
    for (uint32_t line = 0; line <= CHAT_LOG_SIZE; ++line)
        ChatLogAdd(TextEncodeId(TEXT_ID_NUMBER, line), COMM_TYPE_LOCAL);
    ChatLogAdd(TextEncodeId(TEXT_ID_UNKNOWN), COMM_TYPE_ERROR);
    uint32_t cursor = 0;
    EXPECT_EQ(ChatLogGetNext(cursor)->text.GetWords(), TextEncodeId(TEXT_ID_NUMBER, 1).GetWords());

    const std::string dumps = home + "/ChatDumps/";
    fs::create_directory(dumps);
    for (const char* name : {"vq001.txt", "vq998.txt"}) std::ofstream(dumps + name).put(0);
    ChatDumpWrite(u"first");
    ChatDumpWrite(u"a\n");
    EXPECT_TRUE(fs::exists(dumps + "vq999.txt"));
    EXPECT_TRUE(std::ranges::equal(*FileRead(FilePath::FromDisk(dumps + "vq002.txt")),
                                   std::as_bytes(std::span(u"a\r\n"))));
}

TEST_F(Chat, AFullLogIsDumpedWithoutItsHiddenChannels) {
    const CContentArchive content;
    ConstTextRegisterFiles();
    const std::u16string said(120, u'x');
    for (uint32_t line = 0; line < CHAT_LOG_SIZE; ++line)
        ChatLogAdd(TextEncodeId(TEXT_ID_LITERAL, said), line ? COMM_TYPE_LOCAL : COMM_TYPE_TRADE);
    PrefSetFlag(ChatLogGetChannelPrefId(COMM_TYPE_TRADE), true);
    ChatLogDump();
    PrefSetFlag(ChatLogGetChannelPrefId(COMM_TYPE_TRADE), false);
    while (TextCacheIsLoading()) TextCacheAdvance(1);
    const size_t lineUnits = (said + u"\r\n\r\n").size();
    EXPECT_EQ(fs::file_size(home + "/ChatDumps/vq001.txt"),
              ((CHAT_LOG_SIZE - 1) * lineUnits + 1) * sizeof(char16_t));
}
