// Where windows open that players use together, and how they come back.
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Sandbox/Server/Items/Items.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Game/Attributes/AttribFrame.h"
#include "Vq/Ui/Game/Friends/GmFriendsList.h"
#include "Vq/Ui/Game/Guild/GuildContext.h"
#include "Vq/Ui/Game/Panels/GmCommanderMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmMapMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmTalkMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class Places : public testing::Test {
protected:
    void OpenMerchant() {
        stage.TalkTo(FOLK_MERCHANT);
        EXPECT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_MERCHANT)); }, 10));
    }

    // The pairs of which one covers the other, but for known ones.
    std::string ListOverlaps(std::span<const GmChildCode> codes, std::string_view known = {}) {
        std::string list;
        for (size_t i = 0; i < codes.size(); ++i)
            for (size_t j = 0; j < i; ++j) {
                const FrameId one = stage.GetChild(codes[i]), other = stage.GetChild(codes[j]);
                EXPECT_TRUE(one && other) << uint32_t{codes[i]} << " " << uint32_t{codes[j]};
                const RectF shared = MathRectIntersect(FrameGetScreenRect(one), FrameGetScreenRect(other));
                const std::string pair =
                    StrToUtf8(FrameGetName(other)) + "/" + StrToUtf8(FrameGetName(one)) + " ";
                if (shared.Width() > 0.5f && shared.Height() > 0.5f && known.find(pair) == known.npos)
                    list += pair;
            }
        return list;
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(Places, WindowsThatAreUsedTogetherOpenBesideEachOther) {
    CBarePlayer& ben = stage.client.AddPlayer(u"Ben Marl");
    CPlayer& partner = stage.client.GetPlayer(ben);
    const auto press = [&](auto... keys) { (stage.Command(keys), ...); };
    const struct {
        const char* name;
        std::function<void()> open;
        TArray<GmChildCode> codes;
        // What may overlap on the smallest and the middle screen; the large one has room for all.
        std::string withoutRoom = {}, withoutRoomAt1280 = {};
    } cases[] = {
        {"Character",
         [&] { press(CONST_KEY_BACKPACK, CONST_KEY_PANEL_ATTRIBUTES, CONST_KEY_PANEL_SKILLS); },
         {CONTROL_CHAT, DLG_INVENTORY, DLG_ATTRIBUTES, DLG_DECK_BUILDER},
         "Chat/Attributes Inventory/DeckBuilder "},
        {"Quest",
         [&] { press(CONST_KEY_PANEL_QUESTS, CONST_KEY_PANEL_MAP); },
         {CONTROL_CHAT, CONTROL_TASK_TRACKER, CONTROL_COMPASS, CONTROL_PARTY_MAIN, CONTROL_HINT, DLG_QUEST,
          DLG_MAP_WINDOW},
         "Chat/Quest Party/MapWindow "},
        {"Company",
         [&] { press(CONST_KEY_PANEL_FRIENDS, CONST_KEY_PANEL_GUILD, CONST_KEY_PANEL_PARTY); },
         {CONTROL_CHAT, CONTROL_PARTY_MAIN, DLG_FRIENDS, DLG_GUILD, DLG_PARTY_SEARCH},
         "Chat/Guild Chat/PartySearch Friends/PartySearch Guild/PartySearch ",
         "Guild/PartySearch "},
        {"Storage",
         [&] {
             FrameBroadcastMsg(UI_MSG_OPEN_ACCOUNT_INVENTORY, {0, true, false});
             press(CONST_KEY_PANEL_ALL_BAGS, CONST_KEY_PANEL_INVENTORY);
         },
         {CONTROL_CHAT, CONTROL_PARTY_MAIN, DLG_INVENTORY, DLG_INV_AGGREGATE, DLG_INV_ACCOUNT},
         "Chat/InvAccount "},
        {"Heroes",
         [&] {
             for (const uint32_t hero : {1, 2}) CharCliHeroAdd(hero);
             ASSERT_TRUE(stage.WaitFor([] { return CharCliGetHeroes().size() == 2; }, 10));
             press(CONST_KEY_PANEL_HERO1, CONST_KEY_PANEL_HERO1 + 1);
         },
         {CONTROL_EFFECTS, CONTROL_TASK_TRACKER, CONTROL_TARGET, CONTROL_PARTY_MAIN, DLG_HERO_COMMANDERS[0],
          DLG_HERO_COMMANDERS[1]}},
        {"Trade",
         [&] {
             press(CONST_KEY_BACKPACK);
             CharCliRequestTrade(partner.GetActor()->agent);
         },
         {CONTROL_CHAT, CONTROL_PARTY_MAIN, DLG_INVENTORY, DLG_TRADE},
         "Chat/DlgTrade "},
        {"Book",
         [&] {
             press(CONST_KEY_BACKPACK);
             ItemsOpenBook(stage.client.GetPlayer(), SUNDRY_TALE);
         },
         {CONTROL_CHAT, DLG_INVENTORY, CONTROL_BOOK},
         "Chat/Book Inventory/Book "},
        {"Vendor",
         [&] {
             OpenMerchant();
             press(CONST_KEY_BACKPACK);
         },
         {CONTROL_CHAT, CONTROL_PARTY_MAIN, DLG_INVENTORY, DLG_MERCHANT},
         "Chat/Vendor Inventory/Vendor "},
    };
    ASSERT_TRUE(stage.WaitFor([&] { return partner.GetActor(); }));
    stage.Wait(1);
    for (const auto& [name, open, codes, withoutRoom, withoutRoomAt1280] : cases) {
        open();
        for (const auto& [size, known] : {std::pair{Coord2u{800, 600}, withoutRoom},
                                          {Coord2u{1280, 720}, withoutRoomAt1280},
                                          {Coord2u{1920, 1080}, std::string()}}) {
            ui.Resize(size);
            stage.Wait(0.5f);
            EXPECT_EQ(ListOverlaps(codes, known), "") << name << size.x;
            stage.Photograph(StrPrintf("Places%s%u", name, size.x));
        }
        stage.Command(CONST_KEY_CLOSE_PANELS);
        for (const GmChildCode child : {GmChildCode(DLG_TRADE), GmChildCode(CONTROL_BOOK)})
            if (const FrameId window = stage.GetChild(child)) FrameClose(window);
        stage.Wait(0.3f);
    }
}

TEST_F(Places, AConversationLeavesTheSpeakerInSightAndItsPagesStayPut) {
    for (const EFolk folk : {FOLK_TRAINER, FOLK_ELDER, FOLK_HERALD, FOLK_CAPTAIN}) {
        const AgentId speaker = stage.TalkTo(folk).agent;
        const auto getWindow = [&] { return FrameGetScreenRect(stage.GetDialog(DLG_NPC_INTERACT)); };
        ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(DLG_NPC_INTERACT)); }, 10));
        stage.Wait(3);
        const RectF first = getWindow();
        EXPECT_FALSE(MathRectContains(first, stage.GetScreenPoint(speaker))) << folk;

        CharCliTalk(speaker, false);
        stage.Wait(0.5f);
        const Coord2f moved = Coord2f{getWindow().x0, getWindow().y1} - Coord2f{first.x0, first.y1};
        EXPECT_LT(MathLengthSq(moved), 0.01f) << folk;
        stage.Command(CONST_KEY_CLOSE_PANELS);
    }
}

TEST_F(Places, AMovedPartOfTheHudStaysInSightInASmallerWindow) {
    ui.Resize({3840, 2160});
    const FrameId chat = stage.GetChild(CONTROL_CHAT);
    FrameSetPosSizeAnchored(chat, {900, 1000}, {400, 160}, FRAME_PLACE_LEFT);
    PrefSetWindow(PREF_WINDOW_CHAT, UiPrefFromPlacement(FrameGetPlacement(chat), true));
    ui.Step();
    const RectF large = FrameGetScreenRect(chat);
    ui.Resize({800, 600});
    const Coord2f screen = FrameGetPosSize(stage.GetView()).size;
    const RectF small = FrameGetScreenRect(chat);
    EXPECT_EQ(small, MathRectIntersect(small, {0, 0, screen.x, screen.y}));
    EXPECT_EQ(small.Size(), large.Size());
    ui.Resize({3840, 2160});
    EXPECT_EQ(FrameGetScreenRect(chat), large);
}

TEST_F(Places, AMovedWindowComesBackWhereItWasLeft) {
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    ui.Find("Friends").At({100, -14}).DragBy({600, -150});
    const RectF left = ui.Find("Friends").GetRect();
    stage.Command(CONST_KEY_PANEL_FRIENDS);

    // As the next start of the client finds it.
    PrefLoadProfile(StrFromUtf8(PrefWriteProfile()));
    FrameBroadcastMsg(UI_MSG_GAME_VIEW_REBUILD, UI_GAME_VIEW_REBUILD_LAYOUT);
    stage.Command(CONST_KEY_PANEL_FRIENDS);
    EXPECT_EQ(ui.Find("Friends").GetRect(), left);

    ui.Resize({800, 600});
    const Coord2f screen = FrameGetPosSize(stage.GetView()).size;
    const RectF small = ui.Find("Friends").GetRect();
    EXPECT_EQ(small, MathRectIntersect(small, {0, 0, screen.x, screen.y}));
    EXPECT_FLOAT_EQ(small.Width(), left.Width());
    ui.Resize({1280, 720});
    EXPECT_EQ(ui.Find("Friends").GetRect(), left);
}

}  // namespace
