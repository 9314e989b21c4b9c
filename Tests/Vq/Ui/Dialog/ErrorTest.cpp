#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Text/Assets.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Dialog/UiRequest.h"

namespace {

std::string Describe(UiTest& ui, const UiFailure& failure) {
    return StrToUtf8(ui.Decode(UiErrorGetText(failure).text));
}

bool Has(const std::string& text, std::string_view words) { return text.find(words) != text.npos; }

// A dialog that deletes a character.
struct Outcomes {
    int successes = 0;
    std::vector<uint32_t> givenUp;
};
class CDeleter final : public CFrameClass {
public:
    void OnFrameCreate(Outcomes* outcomes) { m_outcomes = outcomes; }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(0, UI_REQUEST_NOTIFY_SUCCEEDED<NetCharacterDeleteResult>, [&] { ++m_outcomes->successes; });
        notify.On(0, UI_REQUEST_NOTIFY_GAVE_UP, [&](uint32_t code) { m_outcomes->givenUp.push_back(code); });
    }

private:
    Outcomes* m_outcomes = nullptr;
};
constinit const TFrameProc<Outcomes*> DeleterProc = FrameProcOf<CDeleter>("Deleter");

}  // namespace

TEST(Errors, EveryCodeOfEveryOperationHasASentence) {
    CClientStage stage({.screens = {}});
    const auto check = [&](const UiFailure& failure) {
        const std::string text = Describe(stage.ui, failure);
        EXPECT_TRUE(text.size() > 20 && !Has(text, "%") && text[0] != '#' && !Has(text, " #"))
            << failure.operation << " " << failure.code << " " << failure.detail << ": " << text;
    };
    for (uint32_t operation = 0; operation < 256; ++operation)
        for (uint32_t code = 1; code < 260; ++code) check({operation, code, u"Ada"});
    for (uint32_t subCode = 1000; subCode < 1350; ++subCode)
        check({.operation = 59, .code = 175, .detail = subCode});
    for (uint32_t reason = 0; reason < 32; ++reason)
        for (const uint32_t minutes : {1u, UINT32_MAX})
            check({.operation = 14, .code = 45, .suspensionMinutes = minutes, .suspensionReason = reason});
}

TEST(Errors, TextsSayWhatIsKnown) {
    CClientStage stage({.screens = {}});
    UiTest& ui = stage.ui;
    const NetAddress server = *NetAddressParse({"127.0.0.1", 7480});
    const std::string territory = Describe(
        ui,
        {.operation = 14, .code = NET_ERR_WRONG_TERRITORY, .server = server, .territory = TERRITORY_EUROPE});
    EXPECT_TRUE(Has(territory, "Europe")) << territory;
    EXPECT_EQ(territory.find("127.0.0.1"), territory.rfind("127.0.0.1:7480"));
    EXPECT_TRUE(Has(Describe(ui, {.operation = 14, .code = 45, .suspensionMinutes = 61}), "2 hours"));
    EXPECT_TRUE(Has(Describe(ui, {.operation = 14, .code = 3, .diagnostic = {-1, 2, 3, 4}}), "[-1:2:3:4]"));
    EXPECT_EQ(UiErrorGetText({.operation = 55, .code = 175, .detail = 1050}).code, 1'751'050u);

    PrefSetFlag(PREF_FLAG_HIDE_ACCOUNT_NAME, true);
    EXPECT_FALSE(Has(Describe(ui, {14, NET_ERR_NO_SUCH_ACCOUNT, u"ada@example.com"}), "ada"));

    UiScreenShowCreateError(stage.GetGameFrame(), 99, NET_ERR_CHARACTER_NAME_TAKEN, u"<a=1>Ada");
    EXPECT_TRUE(Has(StrToUtf8(ui.Find("UiMsgBox").GetText()), "“<a=1>Ada”")) << ui.Dump();
}

TEST(Errors, BoxesHoldTheirTextsOnTheSmallestScreen) {
    CClientStage stage({.size = {800, 600}, .screens = {}});
    stage.ui.LongTexts();
    // Most operations and codes share their sentences, each of which needs to be seen only once.
    std::set<std::u16string> seen;
    const auto check = [&](const UiFailure& failure) {
        std::u16string text = stage.ui.Decode(UiErrorGetText(failure).text);
        std::erase_if(text, [](char16_t ch) { return ch >= u'0' && ch <= u'9'; });
        if (!seen.insert(text).second) return;
        UiErrorShow(stage.GetGameFrame(), 99, failure);
        EXPECT_EQ(stage.ui.Audit(), "") << failure.operation << " " << failure.code;
    };
    const NetAddress server = *NetAddressParse({"127.0.0.1", 7480});
    for (uint32_t operation = 0; operation < 256; ++operation)
        for (uint32_t code = 1; code < 260; ++code) check({operation, code, u"Ada", server});
    for (uint32_t subCode = 1000; subCode < 1350; ++subCode)
        check({.operation = 59, .code = 175, .detail = subCode});
    for (uint32_t reason = 0; reason < 32; ++reason)
        for (const uint32_t minutes : {1u, UINT32_MAX})
            check({.operation = 14, .code = 45, .suspensionMinutes = minutes, .suspensionReason = reason});
    EXPECT_GT(seen.size(), 40u);
}

TEST(Request, EndsInSuccessOrGivingUpAndGivesTheDialogBack) {
    CClientStage stage({.screens = {}});
    UiTest& ui = stage.ui;
    stage.Choose(stage.MakeCharacter(u"Ada Quill"));
    Outcomes outcomes;
    const FrameId dialog = ui.Open(DeleterProc(&outcomes), {0, 0, 100, 100});
    const auto request = [&](std::function<void()> send) {
        UiRequestStart(dialog, 0, NET_EVENT_CHARACTER_DELETE, NET_TRANSACTION_CHARACTER_DELETE,
                       std::move(send));
        EXPECT_FALSE(FrameIsEnabled(dialog));
        stage.Settle();
    };

    request([] { NetGameClientCharacterDelete(u"Nobody Here"); });
    EXPECT_FALSE(FrameIsEnabled(dialog));
    ui.FindText(TEXT_OK).ReachByPad();
    ui.Pad(GAMEPAD_BOTTOM);
    EXPECT_EQ(outcomes.givenUp, std::vector<uint32_t>{NET_ERR_NO_SUCH_CHARACTER});
    EXPECT_TRUE(FrameIsEnabled(dialog));

    constexpr auto tryAgain = ENetError{104};
    bool isFirst = true;
    request([&] {
        std::exchange(isFirst, false) ? EventPost(NET_EVENT_CHARACTER_DELETE, {.result = tryAgain})
                                      : NetGameClientCharacterDelete(u"Ada Quill");
    });
    ui.FindText(TEXT_OK).ReachByPad();
    ui.Pad(GAMEPAD_BOTTOM);
    stage.Settle();
    EXPECT_EQ(outcomes.successes, 1);
    EXPECT_TRUE(FrameIsEnabled(dialog));

    UiRequestStart(dialog, 0, {.send = [] {}});
    ui.Wait(2.5f);
    EXPECT_FALSE(ui.Shows("DlgNetCancel"));
    ui.Wait(1);
    EXPECT_EQ(ui.Audit(), "");
    ui.FindText(TEXT_CANCEL).Click();
    EXPECT_EQ(outcomes.givenUp.back(), NET_ERR_CANCELED);
    EXPECT_TRUE(FrameIsEnabled(dialog));
}
