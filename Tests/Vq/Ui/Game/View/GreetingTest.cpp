#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Game/View/Assets.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

TEST(Greeting, InvitationsAreToldOnceAndNotAtEachArrival) {
    CPlayStage stage;
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    stage.WaitFor([&] { return stage.client.GetWorld().FindPlayer(ben.character.info.id); });
    ItemsGive(stage.client.GetPlayer(ben), {}, 1000);
    CSandboxServers& sandbox = *stage.client.sandbox;
    ASSERT_TRUE(GuildFound({sandbox.game->FindRules<CGuilds>()->book, *sandbox.accounts, ben.character},
                           {.name = u"Marl", .tag = u"M"}));
    MsgConnSend(ben, GuildMsgInvite{1, u"Ada Quill", GUILD_INVITE_MEMBER});
    stage.Wait(0.5f);

    const std::u16string greeting = stage.ui.Decode(TextEncodeId(TEXT_INVITATIONS_AS_MEMBER, 1));
    size_t count = 0;
    const FrameSubscription onLine = FrameSubscribe(
        UI_MSG_CHAT_TEXT, [&](const UiChatText& line) { count += stage.ui.Decode(line.text) == greeting; });
    for (const uint32_t mission : {MISSION_COUNTRY, MISSION_TOWN, MISSION_COUNTRY, MISSION_TOWN})
        stage.Travel(mission);
    EXPECT_EQ(count, 1u);
}

}  // namespace
