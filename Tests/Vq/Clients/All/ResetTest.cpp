#include <gtest/gtest.h>

#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/AccountMsg.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Protocol/TradeMsg.h"
#include "Vq/Trade/Cli/TradeCli.h"

namespace {

constexpr struct {
    const char* what;
    uint64_t (*read)();
} HELD[] = {
    {"stats", [] { return uint64_t{CharCliGetStat(CHAR_STAT_LEVEL)}; }},
    {"limits", [] { return uint64_t{CharCliGetFactionMax(0)}; }},
    {"visibility", [] { return uint64_t{CharCliGetVisibilityFlags()}; }},
    {"titles", [] { return uint64_t{CharCliTitleGet(CHAR_TITLE_SURVEYOR).progress.value}; }},
    {"quests", [] { return CharCliGetQuests().size(); }},
    {"objectives", [] { return CharCliGetObjectives().size(); }},
    {"blurbs", [] { return CharCliGetBlurbs().size(); }},
    {"heroes", [] { return CharCliGetHeroPool().size(); }},
    {"foes", [] { return uint64_t{CharCliGetFoeCount().left}; }},
    {"features", [] { return uint64_t{AccountCliFeatureGetTotal(1)}; }},
    {"gold", [] { return uint64_t{ItemCliGetGold()}; }},
    {"party", [] { return uint64_t{PartyCliGetPartyId()}; }},
    {"mode", [] { return uint64_t{PartyCliIsHardMode()}; }},
    {"guild", [] { return uint64_t{GuildCliGetPlayerGuildId()}; }},
    {"trade", [] { return uint64_t{TradeCliIsOpen()}; }},
};

}  // namespace

TEST(Clients, ForgetTheGameThatWasLeft) {
    CClientsAlone clients;
    std::vector<uint64_t> fresh;
    for (const auto& [what, read] : HELD) fresh.push_back(read());

    clients.Deliver(
        CharMsgStats{{7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7}}, CharMsgFactionMax0{7}, CharMsgVisibility{1, 0},
        CharMsgTitleSet{CHAR_TITLE_SURVEYOR, {0, 7, {}, 0, 0, {}, 0, 0, {}}, {}, {}},
        CharMsgQuestAdd{7, 0, {}}, CharMsgObjectiveAdd{7, 0, {}}, CharMsgBlurbAdd{{}, 0},
        CharMsgMercenaryAdd{{7, 7, {}, {}, {}, false, false}, {}, u""}, CharMsgFoeCount{7, 7},
        AccountMsgFeature{1, 7, 0}, ItemMsgInventoryCreate{7, 0}, ItemMsgGoldAdd{{7, 7}},
        PartyMsgBuildBegin{7}, PartyMsgBuildEnd{7}, PartyMsgAssign{7, true}, PartyMsgHardMode{true},
        GuildMsgBrief{{7, {}, u"Rooks", u"RR", 0}, {}, {}, 0, 0}, GuildMsgJoin{7, {}, {}}, TradeMsgOpened{7});
    for (size_t i = 0; i < fresh.size(); ++i) EXPECT_NE(HELD[i].read(), fresh[i]) << HELD[i].what;
    ClientsResetGame();
    for (size_t i = 0; i < fresh.size(); ++i) EXPECT_EQ(HELD[i].read(), fresh[i]) << HELD[i].what;
}
