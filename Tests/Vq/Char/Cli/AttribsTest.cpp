#include <deque>

#include "Base/Rtl/Random.h"
#include "Tests/Vq/Char/Cli/CharTest.h"
#include "Vq/Char/CharData.h"

class CharAttribs : public CharTest {
protected:
    CharAttribs() {
        Tell(CharMsgAttribCreate{PLAYER, 200, 200},
             CharMsgProfessions{PLAYER, CHAR_PROFESSION_MASON, CHAR_PROFESSION_DROVER, false});
    }

    CCharAttribs& attribs = stores.attribs;
};

// A server that answers late, and refuses some.
TEST_F(CharAttribs, QuickChangesEndAsTheServerHasThem) {
    std::array<uint8_t, CHAR_ATTRIBS> ranks = {};
    uint32_t points = 200;
    std::deque<CMsgRecorder::Sent> asked;
    CRandom random(5);
    const auto answer = [&](const auto& change, int delta) {
        uint8_t& rank = ranks[change.attribute];
        const uint32_t cost =
            delta > 0 ? CharDataAttribGetNextRankCost(rank).value_or(999) : CharDataAttribGetRankCost(rank);
        if (random.GetUnsigned() % 5 && (delta > 0 ? cost <= points : rank > 0)) {
            rank = static_cast<uint8_t>(rank + delta);
            points -= cost * static_cast<uint32_t>(delta);
        }
        Tell(CharMsgAttribConfirm{PLAYER, change.sequence}, CharMsgAttribPointsAvail{PLAYER, uint8_t(points)},
             CharMsgAttribSet{PLAYER, *change.attribute, rank, rank});
    };
    const TArray<CharAttrib> listed = attribs.GetListed(PLAYER);
    for (int step = 0; step < 2000 || !asked.empty(); ++step) {
        const ECharAttrib attribute = listed[random.GetUnsigned() % 3].attribute;
        if (step < 2000)
            random.GetUnsigned() % 3 ? attribs.Increase(PLAYER, attribute)
                                     : attribs.Decrease(PLAYER, attribute);
        for (const auto& message : sent.Take()) asked.push_back(message);
        if (asked.empty() || random.GetUnsigned() % 3 == 0) continue;
        if (const auto increase = MsgDecode<CharMsgAttribIncrease>(asked[0].bytes))
            answer(*increase, 1);
        else
            answer(MsgDecode<CharMsgAttribDecrease>(asked[0].bytes).value(), -1);
        asked.pop_front();
    }
    EXPECT_LT(points, 100u);
    EXPECT_EQ(attribs.GetPointsAvail(PLAYER), points);
    for (const CharAttrib& entry : attribs.GetListed(PLAYER))
        EXPECT_EQ(entry.baseValue, ranks[entry.attribute]);
    EXPECT_EQ(log.Take(), "");
}

TEST_F(CharAttribs, APendingRaiseLiesOverWhatTheServerSays) {
    attribs.Increase(PLAYER, ATTRIB_MORTAR);
    attribs.Increase(PLAYER, ATTRIB_MORTAR);
    EXPECT_EQ(attribs.GetPointsAvail(PLAYER), 197u);
    Tell(CharMsgAttribSet{PLAYER, ATTRIB_MORTAR, 12, 13});
    const CharAttrib beyond = attribs.Get(PLAYER, ATTRIB_MORTAR);
    EXPECT_EQ(std::pair(beyond.baseValue, beyond.value), std::pair(14, 15));
    EXPECT_FALSE(beyond.costIncrease);

    Tell(CharMsgAttribConfirm{PLAYER, 1});
    EXPECT_NE(log.Take(), "");
    Tell(CharMsgAttribList{PLAYER, {ATTRIB_MORTAR, 3, -2, 99}});
    EXPECT_EQ(attribs.Get(PLAYER, ATTRIB_MORTAR).value, -2);
    EXPECT_EQ(attribs.GetPointsAvail(PLAYER), 200u);
    attribs.Decrease(PLAYER, ATTRIB_MORTAR);
    EXPECT_EQ(sent.Find<CharMsgAttribDecrease>()[0].sequence, 1u);
    EXPECT_EQ(channel.Deliver(CharMsgAttribList{PLAYER, {CHAR_ATTRIBS, 1, 1}}), MSG_REFUSED);
}

TEST_F(CharAttribs, AChangeOfProfessionKeepsOnlyWhatHasPoints) {
    EXPECT_EQ(attribs.GetListed(PLAYER).Count(), 8u);
    attribs.Increase(PLAYER, ATTRIB_LONG_ROAD);
    EXPECT_EQ(sent.TakeDump(), "");

    Tell(CharMsgAttribSet{PLAYER, ATTRIB_HEDGE_LORE, 2, 2});
    Note(UI_MSG_ATTRIB_REMOVED, [](const auto& removed) { return StrPrintf("-%u", removed.value); });
    Note(UI_MSG_ATTRIB_CHANGED,
         [](const auto& changed) { return StrPrintf("+%u", changed.value->attribute); });
    Tell(CharMsgProfessions{PLAYER, CHAR_PROFESSION_MASON, CHAR_PROFESSION_GLAZIER, false});
    EXPECT_EQ(TakeNotes(), "-24; -22; +15; +13; +14; ");
    EXPECT_FALSE(attribs.Get(PLAYER, ATTRIB_HEDGE_LORE).costIncrease);
    Tell(CharMsgAttribList{PLAYER, {ATTRIB_MORTAR, 0, 0}});
    EXPECT_NE(TakeNotes().find(StrPrintf("-%u; ", ATTRIB_HEDGE_LORE)), std::string::npos);

    Tell(CharMsgForget{PLAYER});
    attribs.Decrease(PLAYER, ATTRIB_HEDGE_LORE);
    EXPECT_EQ(sent.TakeDump(), "");
}
