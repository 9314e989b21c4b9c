#include "Tests/Vq/Char/Cli/CharGameTest.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

namespace {

using Talk = TCharGameTest<>;

std::string ToHex(std::span<const std::byte> bytes) {
    std::string hex;
    for (const std::byte byte : bytes) hex += StrPrintf("%02x", std::to_integer<unsigned>(byte));
    return hex;
}

// Client and sandbox share one declaration, so nothing else would notice a field out of place.
TEST_F(Talk, TheWireFormIsPinned) {
    const auto encode = [](const auto& message) { return ToHex(TMsgEncoded(message)); };
    EXPECT_EQ(encode(CharMsgEventWith{CHAR_EVENT_SKILL, 2, 3, 4}), "a0003c000000020000000300000004000000");
    EXPECT_EQ(encode(CharMsgPlayerSet{1, 2, 3, CHAR_PROFESSION_GLAZIER, 5, 6, u"A"}),
              "5900010000000200000003000000030500000006000000"
              "01004100");
    EXPECT_EQ(encode(CharMsgUseAttackSkill{{{7, 1}, 2, true}}), "270007000000010000000200000001");
    EXPECT_EQ(encode(CharMsgCompassDraw{9, {{1, -1}}}), "2b000900000001000100ffff");
    EXPECT_EQ(encode(CharMsgTransact{CHAR_TRANSACTION_SELL, {{0, {5}}, {2}}, {{8, {}}, {}}}),
              "4d000b"
              "00000000010005000000010002"
              "0800000000000000");
}

TEST_F(Talk, PiecesMakeOneTextAndABadOneSpoilsOnlyItself) {
    std::vector<std::u16string> lines;
    On(UI_MSG_CHAT_PLAYER_TEXT,
       [&](const UiChatPlayerText& line) { lines.emplace_back(line.text.GetWords()); });
    On(UI_MSG_NPC_INTERACT_OPEN,
       [&](const UiNpcInteract& dialog) { lines.emplace_back(dialog.text.GetWords()); });
    const std::u16string words(TextEncodeId(TEXT_ID_LITERAL, u"Mind the kiln.").GetWords());
    const CharMsgChatOfPlayer end = {PLAYER, COMM_TYPE_LOCAL};

    Tell(CharMsgChatText{words.substr(0, 5)}, end);
    Tell(CharMsgChatText{words.substr(0, 5)}, CharMsgDialogText{words}, CharMsgChatText{words.substr(5)},
         end);
    Tell(CharMsgDialogOpen{5}, CharMsgDialogOpen{5});
    EXPECT_EQ(lines, (std::vector<std::u16string>{words, words, u""}));

    for (int i = 0; i < 2000; ++i) Tell(CharMsgChatText{words});
    Tell(end);
    EXPECT_EQ(lines.size(), 3u);
}

TEST_F(Talk, EachServiceGetsTheListsThatCameBeforeIt) {
    std::string notes;
    On(UI_MSG_VENDOR_SERVICE, [&](const VnServiceParam& page) {
        notes += StrPrintf("%u of %u%s: %u items, %u skills, trophy %u; ", uint32_t{page.service},
                           page.merchant, page.isNewMerchant ? " (new)" : "", page.items.size(),
                           page.skills.size(), page.trophyItem);
    });
    On(UI_MSG_VENDOR_PRICES,
       [&](const UiMerchantItems& list) { notes += StrPrintf("%u prices; ", list.prices.size()); });

    // Neither a collector without a trophy nor a trainer of unknown skills opens the window.
    Tell(CharMsgMerchant{6}, CharMsgServiceCollect{CHAR_TRANSACTION_COLLECT, {}});
    for (const uint32_t unknown : {uint32_t{SKILL_EMPTY}, SKILLS})
        Tell(CharMsgListItems{{unknown}}, CharMsgServiceSkills{CHAR_TRANSACTION_LEARN_SKILL});
    Tell(CharMsgListItems{{1, 2}}, CharMsgListItems{{3}},
         CharMsgServiceCollect{CHAR_TRANSACTION_COLLECT, {}});
    Tell(CharMsgListItems{{CharMsgServiceSkills::SKILL_FLAG | 9}},
         CharMsgServiceSkills{CHAR_TRANSACTION_LEARN_SKILL});
    Tell(CharMsgListItems{{1, 2}}, CharMsgListPrices{{5}}, CharMsgPrices{CHAR_TRANSACTION_TRADE_BUY});
    Tell(CharMsgListItems{{1}}, CharMsgListPrices{{5}}, CharMsgPrices{CHAR_TRANSACTION_TRADE_BUY});
    EXPECT_EQ(notes,
              "2 of 6 (new): 2 items, 0 skills, trophy 1; 10 of 6: 0 items, 1 skills, trophy 0; 1 prices; ");
}

}  // namespace
