// How long a full log takes to open: 200 quests in 20 groups.
#include "Benchmarks/Bench.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/World/Words.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Protocol/CharQuestMsg.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Game/Quest/QuestLog.h"

int main() {
    constexpr uint32_t QUESTS = 200, GROUPS = 20;
    CPlayStage stage;
    for (uint32_t id = 0; id < QUESTS; ++id)
        MsgConnSend(stage.client.GetPlayer(), CharMsgQuestAdd{id,
                                                              0,
                                                              {Words(TEXT_QUEST_GROUP_TOWN + id % GROUPS),
                                                               Words(TEXT_TOUR_TITLE + id % 5),
                                                               {},
                                                               MISSION_TOWN}});
    stage.Wait(1);
    double best = 1e9;
    for (int run = 0; run < 10; ++run) {
        const double before = ClientStageGetThreadSeconds();
        GmViewGet().OpenDialog(DLG_QUEST);
        stage.ui.Step(16);
        const double with = ClientStageGetThreadSeconds() - before;
        ASSERT(FrameGetChild(stage.ui.Find("QuestLog/GmCtlGroupList"), QUESTS - 1));
        stage.ui.Step(16);
        const double afterwards = ClientStageGetThreadSeconds();
        stage.ui.Step(16);
        best = std::min(best, with - (ClientStageGetThreadSeconds() - afterwards));
        FrameClose(stage.GetDialog(DLG_QUEST));
        stage.Wait(0.2f);
    }
    BenchReport("A log of 200 quests in 20 groups opens", best * 1e3, "ms");
}
