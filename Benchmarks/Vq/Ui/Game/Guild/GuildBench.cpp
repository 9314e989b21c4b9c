// The windows of a large guild, with 100 members, 10 allies and 1,000 events, and of 120 friends: opening
// them, what they take of a frame, and what it takes when somebody comes or goes.
#include "Benchmarks/Bench.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Allocations.h"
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

double MeasureFrames(CPlayStage& stage, int frames = 20) {
    return BenchSeconds([&] {
               for (int frame = 0; frame < frames; ++frame) stage.ui.Step(16);
           }) /
           frames;
}

// Each change differs from the one before, by its number.
using Change = std::function<void(uint32_t number)>;

double MeasureChange(CPlayStage& stage, const Change& change) {
    double best = 1e9;
    for (uint32_t number = 0; number < 60; ++number)
        best = std::min(best, BenchSecondsOnce([&] {
                            change(number);
                            stage.ui.Step(16);
                        }));
    return best;
}

void MeasureWindow(CPlayStage& stage, const std::string& name, const FrameRecipe& recipe,
                   const Change& change) {
    const auto countAllocations = [&] {
        const size_t before = AllocationsGetCount();
        stage.ui.Step(16);
        return static_cast<double>(AllocationsGetCount() - before);
    };
    const double without = MeasureFrames(stage), changeWithout = MeasureChange(stage, change);
    const double allocationsWithout = countAllocations();
    FrameId window;
    double opening = 1e9;
    for (int run = 0; run < 10; ++run) {
        FrameDestroy(window);
        stage.ui.Step(16);
        opening = std::min(opening, BenchSecondsOnce([&] {
                               window = stage.ui.Open(recipe, {100, 100, 560, 620});
                               stage.ui.Step(16);
                           }));
    }
    stage.Wait(3);
    BenchReport(name + ": open it", (opening - without) * 1e3, "ms");
    BenchReport(name + ": a frame with it", (MeasureFrames(stage) - without) * 1e3, "ms");
    BenchReport(name + ": what that allocates", countAllocations() - allocationsWithout, "times");
    BenchReport(name + ": somebody comes or goes", (MeasureChange(stage, change) - changeWithout) * 1e3,
                "ms");
    FrameDestroy(window);
    stage.Wait(1);
}

}  // namespace

int main() {
    CNoDriver driver;
    CPlayStage stage({.driver = &driver});
    stage.Wait(5);
    JoinGuild();
    MeasureWindow(stage, "A guild of 100", GuildContextProc(), [](uint32_t run) {
        Deliver(GuildMsgMemberPresence{0, {run % 2}});
        Deliver(GuildMsgMemberApply{GetName(50)});
    });

    constexpr uint32_t FRIENDS = 120;
    for (uint32_t index = 0; index < FRIENDS; ++index)
        FriendAdd(GetName(index), GetName(index), index % 2 ? FRIEND_CATEGORY_PARTY : FRIEND_CATEGORY_TRADE);
    MeasureWindow(stage, "120 friends", GmFriendsListProc(), [](uint32_t run) {
        EventPost(NET_EVENT_FRIEND_STATUS,
                  NetFriendStatus{{}, GetName(50), {}, run % 2 ? NET_FRIEND_ONLINE : NET_FRIEND_AWAY});
    });
}
