#include "Base/Os/Calendar.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Engine/Frame/FrameForm.h"
#include "Tests/Vq/Ui/Account/LoginStage.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Account/Account.h"
#include "Vq/Ui/Account/ActAnnouncements.h"
#include "Vq/Ui/Account/ActLoginDialogs.h"

namespace {

TEST(Announcements, AreForTheTerritoriesAndLanguagesThatTheyName) {
    UiTest ui;
    CProfile file;
    file.AddText(
        uR"(
[chatfilter]
header = never
[A]
exact = LangGerman LocEurope
header = a
[B]
partial = LocAmerica	LocEurope
header = b
[C]
exact = LangGerman LangEnglish
header = c
)");
    const auto list = [&](ENetTerritory territory, ETextLanguage language) {
        TArray<ActAnnouncement> found;
        ActAnnouncementsAddFromFile(found, file, territory, language);
        std::u16string headers;
        for (const ActAnnouncement& each : found) headers += ui.Decode(each.header);
        return headers;
    };
    EXPECT_EQ(list(TERRITORY_EUROPE, TEXT_LANGUAGE_GERMAN), u"ab");
    EXPECT_EQ(list(TERRITORY_AMERICA, TEXT_LANGUAGE_GERMAN), u"b");
    EXPECT_EQ(list(TERRITORY_KOREA, TEXT_LANGUAGE_ENGLISH), u"");

    file.AddText(u"[D]\npartial = LocEurope LocMoon\nheader = d");
    EXPECT_EQ(list(TERRITORY_EUROPE, TEXT_LANGUAGE_ENGLISH), u"b");
    ui.ExpectError("LocMoon");
}

TEST(Announcements, FeastsLieBetweenTheirHoursAndLastOverTheNewYear) {
    UiTest ui;
    for (const auto& [time, count] :
         std::initializer_list<std::pair<OsTimeDesc, size_t>>{{{2031, 12, 12, 0, 20, 0, 0}, 0},
                                                              {{2031, 12, 12, 0, 20, 0, 1}, 1},
                                                              {{2031, 12, 31, 0, 23, 59, 59}, 1},
                                                              {{2032, 1, 1, 0, 12, 0, 0}, 1},
                                                              {{2032, 1, 2, 0, 20, 0, 0}, 0},
                                                              {{2032, 4, 16, 0, 0, 0, 0}, 2}}) {
        TArray<ActAnnouncement> found;
        ActAnnouncementsAddFeasts(found, OsTimeFromDesc(time));
        EXPECT_EQ(found.Count(), count) << time.month << '/' << time.day;
    }
    TArray<ActAnnouncement> october;
    ActAnnouncementsAddFeasts(october, OsTimeFromDesc({2032, 10, 20, 0, 0, 0, 0}));
    ASSERT_EQ(october.Count(), 2u);
    EXPECT_EQ(ui.Decode(october[0].header), u"Ember Nights");
}

TEST(Announcements, TheScreenFollowsTheServersFileAndOpensItsLinks) {
    CLoginStage stage;
    UiTest& ui = stage.ui;
    const std::string file =
        "[A]\nheader = First\ntext = one\n[B]\nheader = Second\ntext = <a=1>https://example.org/a</a>\n"
        "[C]\nheader = Long\ntext = " +
        std::string(100'000, 'x');
    ASSERT_TRUE(stage.client.sandbox->auth->SetAnnouncements(CptBytes(file)));
    ui.WaitFor([&] { return ui.ShowsText(u"one"); });
    EXPECT_FALSE(ui.ShowsText(u"https://example.org/a"));
    const auto& opened = ui.Spy(UI_MSG_OPEN_URL);
    ui.ClickAt(ui.FindText(u"Second").GetPoint());
    ui.FindText(u"https://example.org/a").Click();
    EXPECT_EQ(opened.size(), 1u);
}

TEST(MatrixCard, TheKeypadTypesUpToTheLimitAndSubmittingEmptiesTheEntry) {
    UiTest ui;
    const auto& answers = ui.Spy(ACT_MATRIX_NOTIFY_ANSWERED);
    ui.Open(ActDlgMatrixCardProc(ActMatrixCells{0, 40, 80}));
    EXPECT_FALSE(FrameIsEnabled(ui.Find("BtnSubmit")));
    for (const char* key : {"ActMatrixKeypad/7", "ActMatrixKeypad/10", "ActMatrixKeypad/4"})
        ui.Find(key).Click();
    for (int i = 0; i < 32; ++i) ui.Find("ActMatrixKeypad/0").Click();
    ui.Find("BtnSubmit").Click();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].View(), u"4" + std::u16string(30, u'0'));
    EXPECT_EQ(CtlEditGetTextLength(ui.Find("Entry")), 0u);
}

// A recording has stand-ins for what is typed into masked boxes, so all that is equally long looks the same.
TEST(HiddenEntries, APlaybackFindsTheSameSlipsInThemAsItsSession) {
    const std::string recording = testing::TempDir() + "slips.evtr";
    const auto play = [](const UiTestDesc& desc) {
        UiTest ui(desc);
        FrameLoadForms(FORM_ACCOUNT);
        PrefSetFlag(PREF_FLAG_HIDE_ACCOUNT_NAME, true);
        const auto fill = [&](auto... texts) {
            for (const std::u16string_view text : {std::u16string_view(texts)...}) {
                ui.Type(text);
                ui.Key(KEY_TAB);
            }
        };
        const FrameId change = ui.Open(ActCtlChangeEmailProc());
        fill(u"new@example.com", u"nwe@example.com", u"password");
        ui.Key(KEY_RETURN);
        const bool isAddressWrong = ui.ShowsText(TEXT_CHANGE_EMAIL_DIFFERS);
        FrameDestroy(change);

        ui.Open(ActCreateProc());
        ui.FindText(TEXT_CREATE_NEW).Click();
        ui.Key(KEY_RETURN);
        fill(u"new@example.com", u"new@example.com", u"password", u"passwrod");
        return isAddressWrong && !FrameIsEnabled(ui.Find("BtnCreate"));
    };
    EXPECT_TRUE(play({.recordTo = recording}));
    EXPECT_TRUE(play({.playFrom = recording}));
}

}  // namespace
