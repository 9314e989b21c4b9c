#include "Tests/Vq/Char/Cli/CharGameTest.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Gadget/Cli/GadgetCli.h"

namespace {

using Gadgets = TCharGameTest<>;
constexpr AgentId CHEST = 5, UNSEEN = 6, UNKNOWN = 7;

TEST_F(Gadgets, OnlyThoseWithAViewHearTheirOrders) {
    const CodedString kindName(TextEncodeId(TEXT_ID_LITERAL, u"Chest")),
        ownName(TextEncodeId(TEXT_ID_LITERAL, u"Urn"));
    Tell(GadgetMsgSet{2, 100, GADGET_FLAG_USABLE, 100, kindName.GetWords()}, GadgetMsgSet{2, 101, 0, 100, {}},
         GadgetMsgSetUnseen{10});
    AddAgent(CHEST, VQ_AGENTDEF_GADGET, 2);
    AddAgent(UNSEEN, VQ_AGENTDEF_GADGET, 10);
    AddAgent(UNKNOWN, VQ_AGENTDEF_GADGET, UINT32_MAX);
    AddAgent(8, VQ_AGENTDEF_GADGET_INERT, 0);
    EXPECT_EQ(GadgetCliAgentGetName(CHEST), CodedView(kindName));
    Tell(GadgetMsgName{CHEST, ownName.GetWords()}, GadgetMsgName{CHEST, {}});
    EXPECT_EQ(GadgetCliAgentGetName(CHEST), CodedView(ownName));

    for (const AgentId agent : {CHEST, UNSEEN, UNKNOWN, 8u, 99u}) {
        Tell(GadgetMsgState{agent, GADGET_STATE_OPEN | GADGET_STATE_UNTARGETABLE},
             GadgetMsgState{agent, GADGET_STATE_UNTARGETABLE}, GadgetMsgColor{agent, 0},
             GadgetMsgTeam{agent, 1});
    }
    // There is no map for these.
    Tell(GadgetMsgPropShut{1, 1, 1}, GadgetMsgPropColor{1, 0}, GadgetMsgPropPlay{1, 2, 0},
         GadgetMsgPropTeam{1, 1});
    AgentClear(true);
    const AvReports heard = views.Take();

    AvCreateGadget(CHEST, 2);
    AvGadgetActivate(CHEST, GADGET_STATE_OPEN | GADGET_STATE_UNTARGETABLE);
    AvGadgetSetUntargetable(CHEST, true);
    AvGadgetReset(CHEST, GADGET_STATE_UNTARGETABLE);
    AvDestroyGadget(CHEST);
    EXPECT_EQ(heard, views.Take());
}

TEST_F(Gadgets, TheAgentOfACinematicIsKnownWhileItIsThere) {
    AddAgent(4, VQ_AGENTDEF_CINEMATIC, 0);
    EXPECT_EQ(CinematicCliGetActor(), 4u);
    Tell(AgentMsgRemove{4});
    Play(0);
    EXPECT_EQ(CinematicCliGetActor(), 0u);
}

}  // namespace
