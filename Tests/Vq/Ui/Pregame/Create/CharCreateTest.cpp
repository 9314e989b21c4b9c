#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharAttribMsg.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Create/CrContext.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"
#include "Vq/Ui/Pregame/Msg/PregameMsg.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"

namespace {

class CCreationPlay {
public:
    // At the choice of the play mode, with an account that has one character.
    explicit CCreationPlay(const ClientStageDesc& desc = {}) : stage(desc) {
        stage.Choose(stage.MakeCharacter(u"Ben Marl"));
        ui.Wait(0.5f);
        FrameNotify(FrameGetChild(ui.Find("UiPregame"), 1), UI_CHAR_SELECT_NOTIFY_CREATE, 1);
    }

    void Begin(bool isPvp = false) {
        Card("CharCreate-PvpPvm/UiCardSelect", isPvp).DoubleClick();
        ui.WaitFor([] { return UiGetState() == UI_STATE_CHAR_CREATE; });
    }
    UiTarget Card(std::string_view path, uint32_t index) {
        Pass(1.2f);
        const UiTarget cards = ui.Find(path);
        return cards.At(FrameSendMsg(cards, UI_CARD_MSG_GET_POINT, index));
    }
    void Next() { ui.Find("StateNext").Click(); }
    void GoTo(ECreateState state) { ui.Find(StrPrintf("CrState/%u", state)).Click(); }
    // In few steps, since each may be drawn.
    void Pass(float seconds) {
        for (; seconds > 0; seconds -= 0.1f) ui.Step(100);
    }
    void Finish(std::u16string_view name) {
        ui.Type(name);
        ui.WaitFor([&] { return FrameIsEnabled(ui.Find("StateCreate")); });
        ui.Find("StateCreate").Click();
    }

    CClientStage stage;
    UiTest& ui = stage.ui;
};

uint32_t GetDye(EItemEquipSlot slot) {
    return ItemCliGetData(ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot).item).dye;
}

TEST(CharCreate, WhatIsChosenInEachStepEntersTheWorld) {
    CCreationPlay creation;
    UiTest& ui = creation.ui;
    creation.Begin();
    creation.Card("Chapter/Cards", 1).DoubleClick();
    creation.Card("Profession/Cards", 6).DoubleClick();
    creation.Card("Sex/Cards", CHAR_SEX_FEMALE).DoubleClick();

    ui.Find("FaceType").Hover();
    creation.Pass(0.3f);
    ui.Find("FaceType/5").Click();
    ui.Key(KEY_RIGHT);
    creation.Next();

    creation.Pass(1.2f);
    ui.Find("ScaleSlider").At({-20, -2}).Hover();
    ui.MouseDown();
    creation.Pass(1.5f);
    ui.MouseUp();
    // Faster than they may be sent.
    ui.Find("Torso/Colors/3").Click();
    ui.Find("Torso/Colors/4").Click();
    ui.Find("Feet/Colors/0").Click();
    ui.Find("Feet/Colors/1").Click();
    creation.Next();

    ui.Find("Modes/0").Click();
    EXPECT_TRUE(ui.Shows("CameraHelp"));
    creation.GoTo(CREATE_STATE_PROFESSION);
    EXPECT_FALSE(ui.Shows("CameraHelp")) << "it would lie over the cards";
    EXPECT_EQ(UiCardSelectGetSelection(ui.Find("Profession/Cards")), 6u);
    creation.GoTo(CREATE_STATE_NAME);
    EXPECT_FALSE(FrameIsEnabled(ui.Find("StateCreate")));
    creation.Finish(u"Ada Quill");
    creation.stage.WaitForGame();

    const PlayerProfile& profile = creation.stage.GetPlayer().profile;
    const auto get = [&](ECharAppearance slot) { return CharDataAppearanceGet(slot, profile.appearance); };
    EXPECT_EQ(get(CHAR_APPEARANCE_RACE), 1u);
    EXPECT_EQ(get(CHAR_APPEARANCE_PROFESSION), CHAR_PROFESSION_FOWLER);
    EXPECT_EQ(get(CHAR_APPEARANCE_SEX), CHAR_SEX_FEMALE);
    EXPECT_EQ(get(CHAR_APPEARANCE_FACE), CrAppearanceGetOptions(profile.appearance, CHAR_APPEARANCE_FACE)[3]);
    EXPECT_EQ(CrAppearanceGetBodyScale(profile.appearance), CR_BODY_SCALE_MAX);
    EXPECT_EQ(GetDye(ITEM_EQUIP_CHEST), CrGetStarterColors()[4]);
    EXPECT_EQ(GetDye(ITEM_EQUIP_BOOTS), CrGetStarterColors()[1]);
    EXPECT_EQ(profile.playModes, 1) << "the badge of the first rule";
}

TEST(CharCreate, ARefusedNameChangesNothingAndAnotherCanBeGiven) {
    CCreationPlay creation;
    UiTest& ui = creation.ui;
    creation.Begin(true);
    creation.GoTo(CREATE_STATE_NAME);
    EXPECT_FALSE(ui.Shows("Modes/0"));
    const std::u16string order = PrefGetString(PREF_STRING_SLOT_ORDER);
    creation.Finish(u"Ben Marl");
    creation.Pass(0.5f);
    EXPECT_EQ(PrefGetString(PREF_STRING_SLOT_ORDER), order);
    ui.Key(KEY_RETURN);
    creation.Finish(u"Ben Marlowe");
    creation.stage.WaitForGame();
    EXPECT_EQ(creation.stage.GetPlayer().GetName(), u"Ben Marlowe");
    EXPECT_TRUE(CharCliIsPvpCharacter());
}

TEST(CharCreate, ItCanBeLeftAndBegunAgainAndSurvivesAMonkey) {
    CCreationPlay creation;
    UiTest& ui = creation.ui;
    creation.Begin();
    ui.Key(KEY_ESCAPE);
    ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_CREATE_PREPARE; });
    creation.Begin();
    for (uint32_t state = CREATE_STATES - 1; state && ui.Shows("CrState"); --state) {
        FrameNotify(ui.Find(StrPrintf("CrState/%u", state)), CR_NOTIFY_STEP_DONE);
        ui.Monkey(state, 120);
    }
    EXPECT_NE(UiGetState(), UI_STATE_NONE);
}

TEST(CharCreate, TheGamepadLeadsFromTheChapterToTheName) {
    CCreationPlay creation;
    UiTest& ui = creation.ui;
    PrefSetFlag(PREF_FLAG_ENABLE_GAMEPAD, true);
    creation.Begin();
    const UiTarget cards = creation.Card("Chapter/Cards", 0);
    cards.ReachByPad();
    for (int jump = 0; jump < 3; ++jump) {
        ui.Pad(GAMEPAD_PAD_LEFT);
        ui.Wait(0.4f);
    }
    EXPECT_EQ(UiCardSelectGetSelection(cards), 0u);
    ui.Pad(GAMEPAD_BOTTOM);
    for (const char* step : {"Profession/Cards", "Sex/Cards"}) {
        creation.Card(step, 0).ReachByPad();
        ui.Pad(GAMEPAD_BOTTOM);
    }
    creation.Pass(1.2f);
    for (const char* goal : {"HairStyle/4", "StateNext", "Torso/Colors/3", "StateNext"}) {
        ui.Find(goal).ReachByPad();
        ui.Pad(GAMEPAD_BOTTOM);
        creation.Pass(0.5f);
    }
    EXPECT_TRUE(ui.Shows("CrName"));
}

TEST(CharCreate, AFingerBesideTheControlsTurnsTheFigure) {
    CCreationPlay creation;
    UiTest& ui = creation.ui;
    creation.Begin();
    for (const ECreateState step : {CREATE_STATE_APPEARANCE, CREATE_STATE_BODY, CREATE_STATE_NAME}) {
        creation.GoTo(step);
        ui.MouseLeave();
        ui.TouchDown(ui.Find("UiPregame").GetPoint());
        EXPECT_FALSE(FrameGetMouseFocus()) << step << ": it acts as a mouse, which doesn't turn";
        ui.TouchUp();
    }
}

TEST(CharCreate, ACutConnectionLeavesAScreenToGoOnFrom) {
    for (const bool isWaiting : {false, true}) {
        CCreationPlay creation;
        creation.Begin();
        creation.GoTo(isWaiting ? CREATE_STATE_NAME : CREATE_STATE_BODY);
        if (isWaiting) {
            creation.ui.Type(u"Ada Quill");
            FrameNotify(creation.ui.Find("StateCreate"), CTL_BTN_NOTIFY_CLICKED);
        }
        creation.stage.sandbox->game->GetLine().Cut();
        creation.Pass(5);
        EXPECT_NE(UiGetState(), UI_STATE_CHAR_CREATE) << creation.ui.Dump();
        EXPECT_NE(UiGetState(), UI_STATE_NONE);
    }
}

TEST(CharCreate, TheCardsShowTheProfessionThatTheServerGives) {
    CCreationPlay creation;
    creation.Begin();
    creation.GoTo(CREATE_STATE_PROFESSION);
    creation.stage.sandbox->game->GetLine().Lie(
        [](CharMsgProfessions& answer) { answer.primary = CHAR_PROFESSION_WEAVER; });
    creation.Card("Profession/Cards", 2).Click();
    creation.Pass(1);
    EXPECT_EQ(UiCardSelectGetSelection(creation.ui.Find("Profession/Cards")), 5u);
}

TEST(CharCreate, AServerThatDoesntAnswerLeavesTheScreenUsable) {
    CCreationPlay creation;
    UiTest& ui = creation.ui;
    creation.Begin();
    CBadLine& line = creation.stage.sandbox->game->GetLine();
    const auto loseAnswers = [&](bool isOn) {
        line.lie = isOn ? [](const MsgDef&, ByteArray& bytes) { bytes.Clear(); } : decltype(line.lie)();
    };

    // The server is asked for the profession again.
    loseAnswers(true);
    creation.GoTo(CREATE_STATE_PROFESSION);
    creation.Card("Profession/Cards", 2).Click();
    creation.GoTo(CREATE_STATE_NAME);
    ui.Type(u"Ada Quill");
    creation.Pass(3);
    EXPECT_FALSE(FrameIsEnabled(ui.Find("StateCreate")));
    loseAnswers(false);
    ui.WaitFor([&] { return FrameIsEnabled(ui.Find("StateCreate")); }, 15);

    loseAnswers(true);
    ui.Find("StateCreate").Click();
    creation.Pass(3.5f);
    ui.Key(KEY_ESCAPE);
    creation.Pass(0.5f);
    EXPECT_TRUE(FrameIsEnabled(ui.Find("StateCreate")));
    ui.Find("StatePrev").Click();
    EXPECT_TRUE(ui.Shows("ItemColor"));
    creation.GoTo(CREATE_STATE_CHAPTER);
    // The character may still come, but nobody must wait for him.
    ui.Find("StateCancel").Click();
    creation.Pass(3.5f);
    ui.Key(KEY_ESCAPE);
    ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_CREATE_PREPARE; });
    ui.ExpectError("is unknown");  // the items of which it hasn't heard
}

TEST(CharCreate, WhoIsMadeAfterHeWasGivenUpIsAmongTheCharacters) {
    for (const bool leaves : {false, true}) {
        CCreationPlay creation;
        UiTest& ui = creation.ui;
        creation.Begin();
        creation.GoTo(CREATE_STATE_NAME);
        creation.stage.sandbox->game->GetLine().delayMs = 3000;  // there and back
        creation.Finish(u"Ada Quill");
        creation.Pass(3.5f);
        ui.Key(KEY_ESCAPE);
        if (leaves) {
            creation.GoTo(CREATE_STATE_CHAPTER);
            ui.Find("StateCancel").Click();
        } else {
            ui.Type(u"s");
            ui.Find("StateCreate").Click();
        }
        ASSERT_TRUE(ui.WaitFor([] { return UiGetState() == UI_STATE_PREGAME_CHAR_SELECT; })) << leaves;
        creation.Pass(1);
        EXPECT_TRUE(NetGameClientFindCharacter(u"Ada Quill")) << leaves;
        EXPECT_FALSE(NetGameClientFindCharacter(u"Ada Quills")) << leaves;
    }
}

TEST(CharCreate, EveryKindOfCharacterHasLooksToChooseFrom) {
    const CClientStage stage;
    for (uint32_t race = 0; race < CHAR_APPEARANCE_CHAPTERS; ++race)
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
            for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
                const uint32_t word = CrRandomAppearance(race, profession, sex);
                const uint32_t chapter = ConstCharGetProfessionChapter(profession);
                ASSERT_EQ(word != 0, !chapter || chapter == race + 1) << race << " " << profession;
                for (const ECharAppearance slot : {CHAR_APPEARANCE_FACE, CHAR_APPEARANCE_HAIR,
                                                   CHAR_APPEARANCE_HAIR_COLOR, CHAR_APPEARANCE_SKIN_COLOR})
                    EXPECT_EQ(std::ranges::count(CrAppearanceGetOptions(word, slot),
                                                 CharDataAppearanceGet(slot, word)),
                              word != 0);
            }
}

// With TESSARINE_PICTURES set it also writes each step to Build/Gallery.
TEST(CharCreate, AllStepsPassTheAudit) {
    for (const Coord2u size : {Coord2u{1280, 720}, {800, 600}, {2520, 1080}}) {
        CCreationPlay creation({.size = size, .draws = std::getenv("TESSARINE_PICTURES") != nullptr});
        const auto look = [&](std::string_view step) {
            creation.Pass(1.8f);
            creation.stage.Photograph(StrPrintf("Create%s%u", step, size.x));
            EXPECT_EQ(creation.ui.Audit(), "") << step << " at " << size.x;
        };
        look("PlayMode");
        creation.Begin();
        for (const char* step : {"Chapter", "Profession", "Sex", "Appearance", "Body"}) {
            look(step);
            if (creation.ui.Shows("FaceType"))
                for (const char* picker : {"HairColor", "FaceType", "SkinColor"}) {
                    creation.ui.Find(picker).Hover();
                    look(picker);
                }
            creation.Next();
        }
        look("Name");
    }
}

}  // namespace
