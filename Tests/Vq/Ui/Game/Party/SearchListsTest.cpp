// Whom the player could take along: his heroes, and the henchmen of the place. With TESSARINE_PICTURES set,
// a picture is left in Build/Gallery.
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Net/Msg/MsgChannel.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtSearchLists.h"

namespace {

class SearchLists : public testing::Test {
protected:
    std::vector<uint32_t> List(const UiTarget& page) {
        ui.Step();
        const FrameId list = FrameGetChild(page, 0);
        std::vector<uint32_t> codes;
        for (FrameId row = CtlFrameListGetRelativeItem(list, CTL_FRAMELIST_FIRST); row;
             row = CtlGetNextSibling(row))
            codes.push_back(FrameGetChildCode(row));
        return codes;
    }
    bool IsMarked(const UiTarget& page, uint32_t code) {
        ui.Step();
        return UiTarget(ui, CtlFrameListGetItemFrameId(FrameGetChild(page, 0), code))
                   .GetText()
                   .find(ui.Decode(TextEncodeId(TEXT_PT_IN_PARTY))) != std::u16string::npos;
    }
    UiTarget FindRow(const UiTarget& page, uint32_t code) {
        return {ui, CtlFrameListGetItemFrameId(FrameGetChild(page, 0), code)};
    }

    CPlayStage stage;
    UiTest& ui = stage.ui;
};

TEST_F(SearchLists, HeroesStandByTheirProfessions) {
    const UiTarget page = ui.Open(PtSearchHeroListProc(), {100, 200, 400, 600});
    EXPECT_EQ(List(page), (std::vector<uint32_t>{1, 2, 3, 4, 5, 6, 7, 8}));
    // A hero who comes later stands last, and one without a profession isn't listed.
    for (const auto& [hero, profession] :
         {std::pair{20u, CHAR_PROFESSION_MASON}, {21u, CHAR_PROFESSION_NONE}})
        MsgChannelGet().Deliver(
            CharMsgHeroAdd{{hero, 20, profession, CHAR_PROFESSION_NONE, {}, false, false}});
    EXPECT_EQ(List(page), (std::vector<uint32_t>{1, 2, 3, 4, 5, 6, 7, 8, 20}));

    const auto& selected = ui.Spy(PT_SEARCH_LIST_NOTIFY_SELECTED);
    const auto& activated = ui.Spy(PT_SEARCH_LIST_NOTIFY_ACTIVATED);
    FindRow(page, 2).DoubleClick();
    EXPECT_EQ(selected.back(), 2u);
    EXPECT_EQ(activated.size(), 1u);
    EXPECT_EQ(FrameSendMsg(page, PT_SEARCH_LIST_MSG_GET_SELECTION), 2u);
    CharCliHeroAdd(2);
    EXPECT_TRUE(stage.WaitFor([&] { return IsMarked(page, 2); }));
    EXPECT_FALSE(IsMarked(page, 3));
    CharCliHeroKick(2);
    EXPECT_TRUE(stage.WaitFor([&] { return !IsMarked(page, 2); }));
    EXPECT_EQ(ui.Audit(), "");
    stage.Photograph("SearchHeroes");
}

TEST_F(SearchLists, HenchmenAreThoseOfThePlace) {
    const UiTarget page = ui.Open(PtSearchHenchmanListProc(), {100, 200, 400, 600});
    const std::vector<uint32_t> listed = List(page);
    ASSERT_EQ(listed.size(), std::size(FOLK_HENCHMEN));
    PartyCliInviteAgent(listed[0]);
    EXPECT_TRUE(stage.WaitFor([&] { return IsMarked(page, listed[0]); }));
    // A henchman of another party, and one who isn't from here.
    MsgChannelGet().Deliver(PartyMsgBuildBegin{900});
    MsgChannelGet().Deliver(PartyMsgBuildEnd{900});
    MsgChannelGet().Deliver(PartyMsgHenchmanAdd{900, listed[1], {}, CHAR_PROFESSION_MASON, 1});
    MsgChannelGet().Deliver(PartyMsgHenchmanAdd{PartyCliGetPartyId(), 4001, {}, CHAR_PROFESSION_MASON, 1});
    EXPECT_EQ(List(page), listed);
    EXPECT_FALSE(IsMarked(page, listed[1]));
}

}  // namespace
