// The load dialog over a large folder, from the broadcast to its first frame. Each file is read and tested.
#include <filesystem>
#include <fstream>

#include "Benchmarks/Bench.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

int main() {
    constexpr EAccountTemplateType TYPE = ACCOUNT_TEMPLATE_TYPE_SKILL;
    CPlayStage stage;
    const AgentId own = CharCliAgentGetControlled();
    const std::string folder = AccountCliTemplateGetDirPath(TYPE);
    std::filesystem::create_directories(folder);
    for (int index = 0; index < 1000; ++index)
        std::ofstream(StrPrintf("%s/Build %d.txt", folder, index * 7919 % 1000))
            << StrToUtf8(*TemplatesEncode(TemplatesSkillDataFromAgent(own)));

    const auto open = [&] {
        FrameBroadcastMsg(UI_MSG_TEMPLATES_CLOSE_DIALOG, TEMPLATES_DIALOG_LOAD_SKILL);
        FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_LOAD, {TYPE, own});
        stage.ui.Step();
    };
    const auto read = [&] {
        for (const auto& file : std::filesystem::directory_iterator(folder))
            BenchKeep(std::ifstream(file.path()).get());
    };
    const auto [ours, bare] = BenchSecondsOfTwo(open, read, 10);
    BenchReport("Open a folder of 1,000 templates", ours * 1e3, "ms", ours / bare, "times reading its files");

    stage.ui.Find("TempltLoadSkill/TemplatesList").Hover();
    int step = 0;
    const auto scroll = [&] { stage.ui.MouseWheel(step++ / 100 % 2 ? 1 : -1); };
    BenchReport("A frame of scrolling it", BenchSeconds(scroll, 100) * 1e3, "ms");
}
