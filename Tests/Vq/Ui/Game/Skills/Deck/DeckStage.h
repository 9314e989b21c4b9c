// The whole client, with a Kilnwright in town, and what tests of skills do all the time.
#pragma once

#include "Sandbox/Server/Char/Build.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Game/Skills/List/GmCtlSkListItem.h"
#include "Vq/Ui/Game/Skills/List/GmSkGrouping.h"

class CDeckStage : public testing::Test {
protected:
    using Bar = std::array<uint32_t, CHAR_SKILL_HOTKEYS>;
    static constexpr SkillPools POOLS = ConstSkillGetPools(CHAR_PROFESSION_KILNWRIGHT);

    static AgentId GetOwn() { return CharCliAgentGetControlled(); }
    static Bar GetBar() {
        Bar bar;
        for (uint32_t slot = 0; slot < bar.size(); ++slot)
            bar[slot] = CharCliSkillbarGetSlot(GetOwn(), slot).skill.skill;
        return bar;
    }
    const Bar& GetServersBar() const { return BuildOf(stage.GetOwn()).plan.bar; }

    void Learn(std::initializer_list<uint32_t> skills) {
        for (const uint32_t skill : skills) BuildLearnSkill(stage.client.GetPlayer(), skill);
        stage.Wait(0.5f);
    }

    // With all its skills in sight.
    UiTarget OpenDeckBuilder() {
        PrefSetFlag(PREF_FLAG_DECK_SKILL_LIST, true);
        PrefSetValue(PREF_VALUE_SKILL_LIST_SORT_METHOD, SKILL_LIST_SORT_BY_ELITE);
        PrefSetValue(PREF_VALUE_SKILL_LIST_VIEW_MODE, SKILL_LIST_VIEW_SMALL);
        ui.Find("SkillBar/0").Click();
        return ui.Find("DeckBuilder");
    }
    UiTarget FindSlot(uint32_t slot) { return ui.Find(StrPrintf("DeckBuilder/GmSkBar/%u", slot)); }
    UiTarget FindEntry(uint32_t skill) { return ui.Find(StrPrintf("GmCtlSkListPage/%u", skill)); }

    void AskTrainer(std::u16string_view question) {
        stage.TalkTo(FOLK_TRAINER);
        Reply(question);
    }
    void Reply(std::u16string_view text) {
        ASSERT_TRUE(stage.WaitFor([&] { return ui.ShowsText(text); }, 10)) << StrToUtf8(text);
        ui.FindText(text).Click();
    }
    void WaitForDialog(const GmDialogBase& dialog) {
        ASSERT_TRUE(stage.WaitFor([&] { return bool(stage.GetDialog(dialog)); }, 10));
    }

    void Show(std::string_view name) {
        ui.Wait(0.1f);
        EXPECT_EQ(ui.Audit(), "") << name;
        stage.Photograph(name);
    }

    CPlayStage stage{{.makeCharacter = [](CClientStage& client) {
        return client.MakeCharacter(u"Ada Quill", CHAR_PROFESSION_KILNWRIGHT);
    }}};
    UiTest& ui = stage.ui;
};
