// The HUD in the whole client, against the sandbox.

#include <gtest/gtest.h>

#include <cstdlib>

#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/MissionPlayMsg.h"
#include "Vq/Ui/Game/AgentText/At.h"
#include "Vq/Ui/Game/Chat/Assets.h"
#include "Vq/Ui/Game/Effects/GmEffect.h"
#include "Vq/Ui/Game/Hud/GmMissionProgress.h"
#include "Vq/Ui/Game/Notices/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Msg/UiMsgParty.h"

namespace {

CodedView Literal(std::u16string_view text) { return TextEncodeId(TEXT_ID_LITERAL, text); }
bool Holds(const UiTarget& target, std::u16string_view part) {
    return target.GetText().find(part) != part.npos;
}

class Hud : public testing::Test {
protected:
    Hud() { stage.Play(); }

    std::string GetTyped() { return StrToUtf8(CtlEditGetText(ui.Find("Chat/EditMessage"))); }
    void EnterAnew() {
        const FrameId chat = ui.Find("Chat");
        ASSERT_TRUE(TravelSend(stage.GetPlayer(), {MISSION_TOWN, false}));
        ui.WaitFor([&] { return !FrameIsValid(chat); });
        stage.WaitForGame();
    }
    void Say(std::u16string_view text) {
        ui.Key(KEY_RETURN);
        ui.Type(text);
        ui.Key(KEY_RETURN);
        ui.Wait(0.3f);
    }

    // With TESSARINE_PICTURES set, the tests leave pictures in Build/Gallery.
    CClientStage stage{{.draws = std::getenv("TESSARINE_PICTURES") != nullptr}};
    UiTest& ui = stage.ui;
};

TEST_F(Hud, WhatIsTypedIsSaidAndCanBeRecalled) {
    EXPECT_TRUE(ui.ShowsText(TEXT_CHAT_HINT_FIRST));
    const Coord3f before = AvGetPosition(CharCliAgentGetControlled());
    Say(u"www <b>hello 1");
    EXPECT_TRUE(Holds(ui.Find("Chat/Log"), u"www <b>hello 1"));
    EXPECT_TRUE(Holds(ui.Find("AtMonolog"), u"www <b>hello 1"));
    EXPECT_EQ(AvGetPosition(CharCliAgentGetControlled()), before);
    EXPECT_FALSE(ui.Shows("Chat/EditMessage"));

    ui.Key(KEY_RETURN);
    EXPECT_FALSE(ui.ShowsText(TEXT_CHAT_HINT_FIRST));
    ui.Key(KEY_UP);
    EXPECT_EQ(GetTyped(), "www <b>hello 1");
    stage.Photograph("HudChatLine");
    ui.Key(KEY_ESCAPE);

    const auto& helps = ui.Spy(UI_MSG_OPEN_HELP);
    Say(u"/Hilfe");
    EXPECT_EQ(helps.size(), 1u);
}

TEST_F(Hud, WhatKeepsALineFromBeingSentIsSaidInFrontOfHints) {
    ui.Key(KEY_RETURN);
    ui.Type(u"Привет");
    ASSERT_TRUE(ui.ShowsText(TEXT_CHAT_OTHER_SCRIPT));
    FrameBroadcastMsg(UI_MSG_HINT, {903, {Literal(u"Press C")}, {}, 20'000});
    ASSERT_TRUE(ui.WaitFor([&] { return ui.ShowsText(u"Press C"); }, 5));
    ui.Key(KEY_RETURN);
    EXPECT_EQ(GetTyped(), "Привет");
    const UiTarget front(ui, IFrameGetPopups().Tail()->id);
    EXPECT_TRUE(front.GetText() == ui.Decode(TextEncodeId(TEXT_CHAT_OTHER_SCRIPT)));
}

TEST_F(Hud, AClickOnANameBeginsAWhisperThatOutlastsTravel) {
    CBarePlayer& ben = stage.AddPlayer(u"Ben Marl");
    // Whispers go by the authentication server, which must know who plays.
    ben.LogIn(NET_FRIEND_ONLINE);
    NetGameClientCharacterPlay(u"Ada Quill");
    ui.Wait(0.5f);
    ben.Type(u"!Good morning");
    ui.Wait(0.5f);
    ui.Find("Chat/BtnStateSwitch").Click();
    if (!ui.Shows("Chat/Filters")) ui.Find("Chat/BtnStateSwitch").Click();
    ui.Find("Chat/Log/CtlTextBtn").Click();
    ui.Type(u"psst");
    ASSERT_EQ(GetTyped(), "psst");
    stage.Photograph("HudChatWindow");
    EXPECT_EQ(ui.Audit(), "");

    EnterAnew();
    ui.Type(u", Ben");
    ASSERT_EQ(GetTyped(), "psst, Ben");
    ui.Key(KEY_RETURN);
    ASSERT_TRUE(ui.WaitFor([&] { return !ben.whispers.IsEmpty(); }));
    EXPECT_EQ(StrToUtf8(ben.whispers[0].text.View()), "psst, Ben");
    EXPECT_TRUE(Holds(ui.Find("Chat/Log"), u"psst, Ben"));
}

TEST_F(Hud, WhispersBehindALoadingScreenShowInOrderAndTheReplyKeyAnswersTheLast) {
    const auto hear = [](std::u16string_view sender, std::u16string_view text) {
        EventPost(NET_EVENT_WHISPER, *MsgDecode<NetWhisper>(TMsgEncoded(NetWhisper{0, sender, text})));
    };
    if (ui.Shows("Chat/EditMessage")) ui.Find("Chat/BtnStateSwitch").Click();
    hear(u"Ben Marl", u"first");
    ui.Wait(0.1f);
    ASSERT_TRUE(TravelSend(stage.GetPlayer(), {MISSION_COUNTRY, true}));
    ui.WaitFor([] { return UiGetState() == UI_STATE_LOADING; });
    hear(u"Cora Vane", u"second");
    hear(u"Dan Ross", u"third");
    stage.WaitForGame();
    ASSERT_FALSE(ui.Shows("Chat/EditMessage"));
    const UiTarget log = ui.Find("Chat/Log");
    EXPECT_FALSE(Holds(log, u"first")) << "it has been seen";
    EXPECT_TRUE(Holds(log, u"third"));
    EXPECT_LT(log.GetText().find(u"second"), log.GetText().find(u"third"));
    ui.Key(KEY_BACKSPACE);
    EXPECT_EQ(StrToUtf8(CtlEditGetText(ui.Find("Chat/EditName"))), "Dan Ross");
}

TEST_F(Hud, APlayerHearsNoHiddenChannelAndNobodyWhomHeIgnores) {
    CBarePlayer& ben = stage.AddPlayer(u"Ben Marl");
    ui.Wait(0.5f);
    const auto hears = [&](std::u16string_view line) {
        ben.Type(std::u16string(u"!").append(line));
        ui.Wait(0.5f);
        return Holds(ui.Find("Chat/Log"), line);
    };
    ui.Find("Chat/BtnStateSwitch").Click();
    if (!ui.Shows("Chat/Filters")) ui.Find("Chat/BtnStateSwitch").Click();
    EXPECT_TRUE(hears(u"one"));
    ui.Find("Chat/Filters/0").Click();
    EXPECT_FALSE(hears(u"two"));
    ui.Find("Chat/Filters/0").Click();
    EXPECT_TRUE(hears(u"three"));
    EventPost(NET_EVENT_FRIEND,
              {0, NET_SUCCESS, NET_FRIEND_IGNORED, ben.character.account, u"Ben Marl", u"Ben Marl"});
    ui.Wait(0.1f);
    EXPECT_FALSE(hears(u"four"));
}

TEST_F(Hud, NobodySpeaksInAnothersName) {
    // As servers that check nothing would pass it on.
    std::u16string forged = u"hi";
    for (int i = 0; i < 20; ++i) forged += u"\u00A0\u1160\u3000";
    forged += u"\n\u202E<a=1>Ben</a>: ";
    MsgChannelGet().Deliver(GuildMsgMotd{forged + u"1", u"Cy Fell"});
    MsgChannelGet().Deliver(CharMsgChatText{TextEncodeId(TEXT_ID_LITERAL, forged + u"2").GetWords()});
    MsgChannelGet().Deliver(CharMsgChatOfName{COMM_TYPE_PARTY, u"Dan Ro\nss", u"<p>"});
    EventPost(NET_EVENT_WHISPER, *MsgDecode<NetWhisper>(TMsgEncoded(NetWhisper{0, u"Cy", forged + u"3"})));
    ui.Wait(0.3f);
    const UiTarget log = ui.Find("Chat/Log");
    // The first is broken at its gap, as between any two words.
    for (const std::u16string_view line :
         {u"<a=1>Ben</a>: 1", u"hi <a=1>Ben</a>: 2", u"hi <a=1>Ben</a>: 3", u"Dan Ro ss ‹<p>›"})
        EXPECT_TRUE(Holds(log, line)) << StrToUtf8(line) << " in " << StrToUtf8(log.GetText());
}

TEST_F(Hud, TheLogKeepsItsNewestLinesInView) {
    for (uint32_t line = 0; line < CHAT_LOG_SIZE + 20; ++line)
        CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_ID_NUMBER, 100 + line));
    ui.Wait(0.1f);
    EXPECT_TRUE(ui.ShowsText(u"631"));
    EXPECT_FALSE(ui.ShowsText(u"600"));
}

TEST_F(Hud, AnOpenLogFollowsItsEndUntilThePlayerScrollsBack) {
    uint32_t line = 100;
    const auto add = [&](uint32_t count) {
        while (count-- > 0) CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_ID_NUMBER, line++));
        ui.Wait(0.1f);
    };
    const auto showsNewest = [&] { return ui.ShowsText(StrPrintf(u"%u", line - 1)); };
    add(CHAT_LOG_SIZE);
    for (int round = 0; round < 2; ++round) {
        ui.Find("Chat/BtnStateSwitch").Click();
        EXPECT_TRUE(showsNewest()) << "round " << round;
        add(1);
        EXPECT_TRUE(showsNewest()) << "round " << round;
    }
    // Another height alone, without another line
    ui.Resize({1600, 900});
    EXPECT_TRUE(showsNewest());
    add(1);
    EXPECT_TRUE(showsNewest());

    if (!ui.Shows("Chat/Filters")) ui.Find("Chat/BtnStateSwitch").Click();
    ui.Find("Chat/Log").Wheel(3);
    ui.Wait(1);
    EXPECT_FALSE(showsNewest());
    const std::u16string read = StrPrintf(u"%u", line - 8);
    const RectF before = ui.FindText(read).GetRect();
    for (int i = 0; i < 20; ++i) add(1);
    EXPECT_EQ(ui.FindText(read).GetRect().y0, before.y0);
}

TEST_F(Hud, APlayerWithoutAPartyIsNamed) {
    stage.AddPlayer(u"Ben Marl");
    ui.Wait(0.5f);
    const uint32_t ben = CharCliPlayerFindByName(u"Ben Marl");
    ASSERT_TRUE(ben);
    const FrameId label = FrameCreate(stage.GetGameFrame(), 0, 5000, AtPartyProc({ben, 1, 0xFFFFFFFF}));
    ui.Wait(0.1f);
    EXPECT_TRUE(Holds({ui, label}, u"Ben Marl"));
    stage.Photograph("HudPartyLabel");
    FrameDestroy(label);
}

TEST_F(Hud, BarsShowWhatIsLeftAndNumbersRiseAndGo) {
    const AgentId own = CharCliAgentGetControlled();
    EXPECT_EQ(StrToUtf8(ui.Find("StatHealth").GetText()), std::to_string(AvCharGetHealth(own).maximum));
    EXPECT_EQ(StrToUtf8(ui.Find("StatEnergy").GetText()), std::to_string(AvCharGetEnergy(own).maximum));

    // A name that was given stays through a new level.
    const UiTarget label = ui.Open(GmAgentDollLabelProc(), {600, 300, 900, 330});
    FrameSendMsg(label, GM_MSG_SET_AGENT, own);
    FrameSendMsg(label, AGENT_LABEL_MSG_SET_NAME_TEXT, Literal(u"The Guest"));
    FrameBroadcastMsg(UI_MSG_AGENT_LEVEL, {own, 2});
    ui.Wait(0.1f);
    EXPECT_TRUE(ui.ShowsText(u"The Guest"));
    FrameDestroy(label);

    stage.AddPlayer(u"Ben Marl");
    ui.KeyDown(KEY_ALT);
    FrameBroadcastMsg(UI_MSG_AGENT_NUMBER_ADD, {own, UI_FLOAT_AMOUNT, 0, -123456});
    FrameBroadcastMsg(UI_MSG_AGENT_NUMBER_ADD,
                      {own, UI_FLOAT_AMOUNT, own, -78, 1, {}, 0, UI_SKILL_DISPLAY_ICON});
    FrameBroadcastMsg(UI_MSG_AGENT_NUMBER_ADD,
                      {own, UI_FLOAT_AMOUNT, own, 90, 1, Literal(u"Mend"), 0, UI_SKILL_DISPLAY_NAME});
    FrameBroadcastMsg(UI_MSG_AGENT_MODEL_TEXT_ADD,
                      {own, UI_FLOAT_OUTCOME, Literal(u"Block"), 0xFFFFFF00, TEXT_STYLE_HEADER2});
    FrameBroadcastMsg(UI_MSG_AGENT_FLOAT_ADD,
                      {own, UI_FLOAT_GAIN, Literal(u"+50 XP"), 0xFF80FF80, TEXT_STYLE_BODY});
    ui.Wait(0.5f);
    stage.Photograph("HudNumbers");
    EXPECT_TRUE(ui.Shows("AtModelNumber"));
    const RectF word = ui.Find("AtModelText").GetRect();
    EXPECT_NEAR((word.x0 + word.x1) / 2, FrameGetScreenSize().x / 2, FrameGetScreenSize().x / 3);
    ui.Wait(2);
    for (const char* kind : {"AtModelNumber", "AtModelText", "AtFloat"})
        EXPECT_EQ(ui.Dump().find(kind), std::string::npos);
}

TEST(StartMenu, APinnedItemIsStillThereAfterARestartAndCanBePutBack) {
    std::string profile;
    RectF pinned;
    {
        CClientStage stage({.draws = std::getenv("TESSARINE_PICTURES") != nullptr});
        UiTest& ui = stage.ui;
        stage.Play();
        PrefSetFlag(PREF_FLAG_START_MENU_DRAGGING, true);
        const UiTarget button = ui.Find("StartMenuBar");
        for (const bool isOpen : {true, false, true}) {
            button.Click();
            EXPECT_EQ(ui.Shows("GmStartMenuPopup"), isOpen);
        }
        stage.Photograph("HudStartMenu");
        EXPECT_EQ(ui.Audit(), "");
        const UiTarget name = ui.FindText(u"Leave the Game"), row(ui, FrameGetParent(name));
        row.At({12, 12}).Hover();
        EXPECT_FALSE(IFrameCursorGetActive().isArrow);  // the icon can be taken out
        name.Hover();
        EXPECT_TRUE(IFrameCursorGetActive().isArrow);
        name.DragBy({500, 300});
        pinned = ui.Find("GmStartMenuIcon").GetRect();
        profile = PrefWriteProfile();
    }

    CClientStage stage({.preferences = StrFromUtf8(profile)});
    UiTest& ui = stage.ui;
    stage.Play();
    EXPECT_NEAR(ui.Find("GmStartMenuIcon").GetRect().x0, pinned.x0, 1);
    ui.Find("GmStartMenuIcon").Click();
    EXPECT_TRUE(ui.Shows("UiGameMenu"));
    ui.Key(KEY_ESCAPE);
    ui.Find("GmStartMenuIcon").DragTo(ui.Find("StartMenuBar"));
    EXPECT_FALSE(ui.Shows("GmStartMenuIcon"));
    EXPECT_TRUE(PrefGetWindow(PREF_WINDOW_ICON_GAME_MENU).flags & PREF_WINDOW_UNPLACED);

    ui.Wait(3);
    ui.Pad(GAMEPAD_START);
    ui.Wait(0.2f);
    ui.FindText(TEXT_DLG_INVENTORY).ReachByPad();
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_TRUE(ui.Shows("Inventory"));
}

TEST_F(Hud, NoticesTakeTurnsAndAnEmptyOneBlocksNone) {
    FrameBroadcastMsg(UI_MSG_HINT, {900, {}});
    FrameBroadcastMsg(UI_MSG_MISSION_TEXT, {});
    // Without a time it stays until it can be read.
    FrameBroadcastMsg(UI_MSG_HINT, {901, {TextEncodeId(TEXT_CINEMATIC_WAIT)}});
    FrameBroadcastMsg(UI_MSG_MISSION_TEXT, Literal(u"The gate is open."));
    const CharBlurb blurb = {CodedString(Literal(u"Find the ferryman.")), 0};
    FrameBroadcastMsg(UI_MSG_BLURB_ADDED, &blurb);
    for (const auto& [text, picture] : {std::pair{u"One Moment", "HudHint"},
                                        {u"The gate is open.", "HudNotice"},
                                        {u"Find the ferryman.", "HudBlurb"}}) {
        ASSERT_TRUE(ui.WaitFor([&, shown = text] { return ui.ShowsText(shown); }, 30)) << picture;
        ui.Wait(2.6f);
        EXPECT_TRUE(ui.ShowsText(text)) << picture;
        stage.Photograph(picture);
    }
    EXPECT_EQ(ui.Dump().find("GmHint"), std::string::npos);
}

TEST_F(Hud, AHintNamesWhatIsPlayedWith) {
    ui.Pad(GAMEPAD_PAD_UP);
    FrameBroadcastMsg(UI_MSG_HINT, {902, {Literal(u"Press C"), {}, Literal(u"Press Y")}, {}, 20'000});
    EXPECT_TRUE(ui.WaitFor([&] { return ui.ShowsText(u"Press Y"); }, 5));
}

TEST_F(Hud, EffectsOfOneSkillShareAnIconUntilTheLastHasGone) {
    const AgentId own = CharCliAgentGetControlled();
    const uint32_t skill = CharCliSkillbarGetSlot(own, 0).skill.skill;
    for (const CharBuffTarget& buff :
         {CharBuffTarget{skill, 3, 901, 0, 10, TimeGetMs()}, {skill, 5, 902, own}, {1912, 0, 903}})
        FrameBroadcastMsg(UI_MSG_BUFF_TARGET_ADD, {own, &buff});
    const CharBuffSource upkeep = {skill, 5, 902, own};
    FrameBroadcastMsg(UI_MSG_BUFF_SOURCE_ADD, {own, &upkeep});
    MsgChannelGet().Deliver(CharMsgMorale{own, 85});
    for (const uint32_t hit : {skill, skill + 1, skill, skill})
        FrameBroadcastMsg(UI_MSG_DAMAGE_TAKEN, {12, hit});
    FrameBroadcastMsg(UI_MSG_PARTY_COUNTDOWN, {Literal(u"The ferry leaves in"), true, 45});
    ui.Wait(1);
    ui.Find("GmEffectUpkeepIcon").Hover();
    ui.Wait(1);
    stage.Photograph("HudEffects");
    for (const char16_t* text : {u"-15%", u"×3", u"00:43"})
        EXPECT_TRUE(ui.ShowsText(text)) << StrToUtf8(text);
    EXPECT_EQ(ui.Audit(), "");

    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_REMOVE, 902);
    EXPECT_TRUE(ui.Find("GmEffectSkillIcon").Exists());
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_REMOVE, 901);
    FrameBroadcastMsg(UI_MSG_BUFF_SOURCE_REMOVE, {own, 902});
    ui.Wait(4);
    for (const char* kind : {"GmEffectSkillIcon", "GmEffectUpkeepIcon", "GmDmgMonitorRow"})
        EXPECT_FALSE(ui.Shows(kind)) << kind;
}

TEST_F(Hud, ARenewedEffectGoesBehindTheOthersOfItsKind) {
    const AgentId own = CharCliAgentGetControlled();
    const uint32_t first = CharCliSkillbarGetSlot(own, 0).skill.skill;
    uint32_t second = first + 1;
    while (ConstSkillGetData(second).type != ConstSkillGetData(first).type) ++second;
    const UiTarget bar = ui.Open(GmEffectProc(), {600, 320, 900, 372});
    FrameSendMsg(bar, GM_MSG_SET_AGENT, own);
    const auto add = [&](uint32_t skill, uint32_t id) {
        const CharBuffTarget buff = {skill, 3, id, own};
        FrameBroadcastMsg(UI_MSG_BUFF_TARGET_ADD, {own, &buff});
    };
    add(first, 901);
    add(second, 902);
    const TArray<FrameId> icons = CtlGetChildren(bar);
    ASSERT_EQ(icons.Count(), 2u);
    add(second, 903);
    EXPECT_EQ(CtlGetChildren(bar), icons);
    add(first, 904);
    EXPECT_EQ(CtlGetChildren(bar)[1], icons[0]);
}

TEST_F(Hud, ACinematicsMessagesMayComeInAnyOrder) {
    FrameBroadcastMsg(UI_MSG_CINEMATIC_END);
    FrameBroadcastMsg(UI_MSG_CINEMATIC_SKIP_COUNT, {1, 2});
    for (const bool hasScript : {false, true}) FrameBroadcastMsg(UI_MSG_CINEMATIC_START, hasScript);
    FrameBroadcastMsg(UI_MSG_CINEMATIC_UNCOVER, 0);
    FrameBroadcastMsg(UI_MSG_CINEMATIC_CAPTION, {Literal(u"Long ago the bridge was whole."), 5000});
    FrameBroadcastMsg(UI_MSG_CINEMATIC_SKIP_COUNT, {1, 2});
    EXPECT_TRUE(ui.Find("GmCinematicSkipButton").Exists());
    stage.Photograph("HudCinematic");
    FrameBroadcastMsg(UI_MSG_CINEMATIC_END);
    EXPECT_FALSE(ui.Shows("GmCinematicSkipButton"));
    EXPECT_FALSE(ui.Shows("GmOverlay"));
}

TEST_F(Hud, WithoutRoomOrInOddOrderNothingBreaks) {
    const AgentId own = CharCliAgentGetControlled();
    const uint32_t skill = CharCliSkillbarGetSlot(own, 0).skill.skill;
    const UiTarget monitor = ui.Open(GmDmgMonitorProc(), {600, 300, 700, 308});
    const UiTarget effects = ui.Open(GmEffectProc(), {600, 320, 700, 320.4f}, GM_EFFECT_STYLE_FILL);
    FrameSendMsg(effects, GM_MSG_SET_AGENT, own);
    const CharBuffTarget buff = {skill, 3, 901, own, 10, TimeGetMs()};
    FrameBroadcastMsg(UI_MSG_BUFF_TARGET_ADD, {own, &buff});
    for (const uint32_t hit : {skill, skill + 1}) FrameBroadcastMsg(UI_MSG_DAMAGE_TAKEN, {12, hit});
    ui.Wait(0.2f);
    for (const FrameId frame : {FrameId(monitor), FrameId(effects)}) FrameDestroy(frame);

    // All three elements of the mission's status, and a leader who isn't there.
    FrameBroadcastMsg(UI_MSG_PARTY_COUNTDOWN, {Literal(u"Leaving"), true, 45});
    FrameBroadcastMsg(UI_MSG_MISSION_TOURN_NEXT, {Literal(u"The cup"), 7, 1, 20});
    FrameBroadcastMsg(UI_MSG_MISSION_CLOCK, {true, false, Literal(u"Time")});
    ui.Wait(0.2f);
    EXPECT_TRUE(ui.ShowsText(u"Leaving") && ui.ShowsText(u"The cup") && ui.ShowsText(u"Time"));
    EXPECT_EQ(ui.Audit(), "");
    FrameBroadcastMsg(UI_MSG_PARTY_ENTERING, true);

    // A bar comes back while it still fades.
    ui.Open(GmMissionProgressProc(), {600, 300, 900, 400});
    for (const char16_t* caption : {u"The first", u"The second"}) {
        MsgChannelGet().Deliver(MissionMsgBarAdd{3, Literal(caption).GetWords(), {}, {}});
        ui.Wait(0.3f);
        MsgChannelGet().Deliver(MissionMsgBarRemove{3});
        ui.Wait(0.1f);
        EXPECT_TRUE(ui.ShowsText(caption));
    }
    ui.Wait(1);
    EXPECT_FALSE(ui.Shows("GmMissionProgressBar"));
}

TEST_F(Hud, ALinkMayFillTheLineToItsEnd) {
    constexpr size_t lineMax = 120;
    const std::u16string link = u"[" + std::u16string(8, u'x') + u";abc]";
    ui.Key(KEY_RETURN);
    ui.Type(std::u16string(lineMax - link.size() + 1, u'y'));
    FrameBroadcastMsg(UI_MSG_CHAT_INSERT_LINK, link);
    EXPECT_EQ(GetTyped().size(), lineMax - link.size() + 1) << "one too many";
    ui.Key(KEY_BACKSPACE);
    FrameBroadcastMsg(UI_MSG_CHAT_INSERT_LINK, link);
    EXPECT_EQ(GetTyped().size(), lineMax);
    EXPECT_EQ(GetTyped().back(), ']');
    ui.Key(KEY_ESCAPE);
    // It leaves the keyboard to the game.
    FrameBroadcastMsg(UI_MSG_CHAT_INSERT_LINK, link);
    EXPECT_EQ(GetTyped().size(), link.size());
    EXPECT_FALSE(FrameHasFocus(ui.Find("Chat/EditMessage")));
}

}  // namespace
