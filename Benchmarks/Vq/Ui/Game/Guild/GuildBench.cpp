// The windows of a large guild, with 100 members, 10 allies and 1,000 events, and of 120 friends: opening
// them, what they take of a frame, and what it takes when somebody comes or goes.
#include "Benchmarks/BenchFrames.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/NoDriver.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Net/Cli/NetEvents.h"
#include "Vq/Ui/Game/Friends/GmFriendsList.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildContext.h"

namespace {

template <class Message>
void Deliver(const Message& message) {
    MsgChannelGet().Deliver(message);
}

std::u16string GetName(uint32_t index) { return StrPrintf(u"Tessa Number %u", index); }

void JoinGuild() {
    constexpr uint32_t MEMBERS = 100, ALLIES = 10, EVENTS = 1000;
    const auto getKey = [](uint32_t guild) { return GuildKey{std::byte(guild & 0xFF), std::byte{1}}; };
    for (uint32_t guild = 500; guild <= 500 + ALLIES; ++guild) {
        GuildMsgFull message = {};
        message.guild = {{guild}, getKey(guild), GetName(guild), u"TAG", GUILD_STATUS_HALL};
        Deliver(message);
    }
    Deliver(GuildMsgJoin{{500}, getKey(500), {GUILD_RANK_LEADER}});
    for (uint32_t guild = 500; guild <= 500 + ALLIES; ++guild)
        Deliver(GuildMsgAllyAdd{
            {guild}, getKey(guild), {guild > 500 ? GUILD_ALLIANCE_MEMBER : GUILD_ALLIANCE_LEADER}, 46'000});
    for (uint32_t member = 0; member < MEMBERS; ++member) {
        const EGuildRank rank =
            member ? member < 12 ? GUILD_RANK_OFFICER : GUILD_RANK_MEMBER : GUILD_RANK_LEADER;
        Deliver(GuildMsgMemberAdd{GetName(member),
                                  GetName(member),
                                  u"Ada Quill",
                                  {},
                                  0,
                                  member * 500,
                                  46'000,
                                  {member % 4 == 0},
                                  {rank}});
    }
    for (uint32_t event = 0; event < EVENTS; ++event)
        Deliver(GuildMsgEvent{46'000, TextEncodeId(TEXT_ID_LITERAL, GetName(event)).GetWords()});
    Deliver(GuildMsgReady{});
}

// Each change differs from the one before, by its number.
using Change = void (*)(int number);

void MeasureWindow(CPlayStage& stage, const std::string& name, const FrameRecipe& recipe, Change change) {
    UiTest& ui = stage.ui;
    const BenchFrame without = BenchFrames(ui), changeWithout = BenchFrames(ui, change);
    FrameId window;
    const double opening = BenchOpening(ui, window, [&] { return ui.Open(recipe, {100, 100, 560, 620}); });
    stage.Wait(3);
    const BenchFrame more = BenchFrames(ui) - without;
    BenchReport(name + ": open it", opening - without.ms, "ms");
    BenchReport(name + ": a frame with it", more.ms, "ms");
    BenchReport(name + ": what that allocates", more.allocations, "times");
    BenchReport(name + ": somebody comes or goes", (BenchFrames(ui, change) - changeWithout).ms, "ms");
    FrameDestroy(window);
    stage.Wait(1);
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    stage.Wait(5);
    JoinGuild();
    MeasureWindow(stage, "A guild of 100", GuildContextProc(), [](int run) {
        Deliver(GuildMsgMemberPresence{0, {uint32_t(run) % 2}});
        Deliver(GuildMsgMemberApply{GetName(50)});
    });

    constexpr uint32_t FRIENDS = 120;
    for (uint32_t index = 0; index < FRIENDS; ++index)
        FriendAdd(GetName(index), GetName(index), index % 2 ? FRIEND_CATEGORY_PARTY : FRIEND_CATEGORY_TRADE);
    MeasureWindow(stage, "120 friends", GmFriendsListProc(), [](int run) {
        EventPost(NET_EVENT_FRIEND_STATUS,
                  NetFriendStatus{{}, GetName(50), {}, run % 2 ? NET_FRIEND_ONLINE : NET_FRIEND_AWAY});
    });
}
