#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Ui/Game/AutoTourn/AtnMain.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

TEST(Features, ShareTheirMessagesAndStayWholeWhileOneOfTheirFunctionsRuns) {
    std::string heard;
    std::weak_ptr<void> last;
    GmPanels panels = ModulesGetPanels();
    for (const char name : {'a', 'b'})
        panels.whileInView.Add([&, name](IGmView& view) {
            view.On(UI_MSG_AUTO_TOURN_TOGGLE, [&, name] { heard += name; });
            view.On(UI_MSG_OPEN_HELP, [&, name] {
                const std::weak_ptr<void> own = last;
                FrameBroadcastMsg(UI_MSG_GAME_VIEW_REBUILD, UI_GAME_VIEW_REBUILD_LAYOUT);
                heard += own.expired() ? 'x' : name;
            });
            const auto object = std::make_shared<char>(name);
            last = object;
            return object;
        });
    CPlayStage stage({.panels = panels});
    FrameBroadcastMsg(UI_MSG_AUTO_TOURN_TOGGLE);
    EXPECT_TRUE(stage.GetDialog(DLG_AUTO_TOURN)) << "the view itself hears it too";
    EXPECT_EQ(std::exchange(heard, {}), "ab");

    // The second has ended by then.
    const std::weak_ptr<void> before = last;
    FrameBroadcastMsg(UI_MSG_OPEN_HELP);
    EXPECT_EQ(std::exchange(heard, {}), "a");
    EXPECT_TRUE(before.expired() && !last.expired());
    FrameBroadcastMsg(UI_MSG_AUTO_TOURN_TOGGLE);
    EXPECT_EQ(heard, "ab");

    GmViewGet().OpenDialog(DLG_QUEST);
    EXPECT_TRUE(stage.GetDialog(DLG_QUEST));
}

}  // namespace
