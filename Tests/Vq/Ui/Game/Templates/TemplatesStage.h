// The whole client in the town, played by the sandbox's character for matches, for the tests of templates.
// With TESSARINE_PICTURES set, they leave pictures in Build/Gallery.
#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>

#include "Base/Rtl/Str.h"
#include "Engine/Controls/Edit/CtlEdit.h"
#include "Sandbox/Server/Char/Build.h"
#include "Sandbox/Server/Welcome/Welcome.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

constexpr EAccountTemplateType SKILL = ACCOUNT_TEMPLATE_TYPE_SKILL, EQUIP = ACCOUNT_TEMPLATE_TYPE_EQUIP;

class Templates : public testing::Test {
protected:
    static Character Prepare(CClientStage& client) {
        ASSERT(WelcomePrepare(*client.sandbox->auth, CSecret(NET_STAGE_PASSWORD)));
        return *client.sandbox->accounts->FindCharacter(u"Vesna Spar");
    }

    // A profession's first skills, with ranks in their attributes.
    static AccountTemplateDataSkill MakeBuild(uint32_t primary, uint32_t secondary, uint32_t firstSkill = 0) {
        AccountTemplateDataSkill build = {primary, secondary, {}};
        std::map<uint32_t, uint32_t> ranks;
        for (uint32_t slot = 0; slot < build.skills.size(); ++slot) {
            const uint32_t profession = secondary && slot >= 5 ? secondary : primary;
            const SkillData& skill =
                ConstSkillGetData(ConstSkillGetPools(profession).fixed.first + firstSkill + slot);
            build.skills[slot] = skill.id;
            if (skill.attribute != ATTRIB_NONE && !ConstAttribIsPrimary(skill.attribute))
                ranks[skill.attribute] = 3 + slot / 2;
        }
        for (const auto& [attrib, rank] : ranks) build.attribs.Add({attrib, rank});
        return build;
    }
    uint32_t GetOther(uint32_t steps) const { return (primary + steps - 1) % (CHAR_PROFESSIONS - 1) + 1; }

    static std::string GetFile(EAccountTemplateType type, std::string_view name) {
        return StrPrintf("%s/%s.txt", AccountCliTemplateGetDirPath(type), name);
    }
    static void WriteFile(EAccountTemplateType type, std::string_view name, std::string_view text) {
        std::filesystem::create_directories(std::filesystem::path(GetFile(type, name)).parent_path());
        std::ofstream(GetFile(type, name)) << text;
    }
    static void WriteFile(std::string_view name, const AccountTemplateData& build) {
        WriteFile(TemplatesGetType(build), name, StrToUtf8(*TemplatesEncode(build)));
    }

    // The client has what the server has.
    void ExpectAgreement(CActor& actor) {
        const Build& build = BuildOf(actor);
        EXPECT_EQ(CharCliAgentGetSecondaryProfession(actor.agent), build.secondary);
        for (uint32_t slot = 0; slot < CHAR_SKILL_HOTKEYS; ++slot)
            EXPECT_EQ(CharCliSkillbarGetSlot(actor.agent, slot).skill.skill, build.plan.bar[slot]) << slot;
        for (uint8_t attrib = 0; attrib < CHAR_ATTRIBS; ++attrib)
            EXPECT_EQ(CharCliAttribGet(actor.agent, ECharAttrib(attrib)).baseValue, build.plan.ranks[attrib])
                << +attrib;
    }
    void Apply(AgentId agent, const AccountTemplateData& build) {
        ASSERT_TRUE(TemplatesLoad(agent, build));
        WaitForAnswer();
    }

    void WaitForAnswer() { stage.Wait(0.3f + 2 * static_cast<float>(line.delayMs) / 1000); }

    void TypeName(std::string_view dialog, std::u16string_view name) {
        ui.Find(StrPrintf("%s/UiCtlEdit", dialog)).Click();
        ui.Type(name);
    }
    std::string GetText(std::string_view path) { return StrToUtf8(ui.Find(path).GetText()); }
    std::string GetEntries(std::string_view dialog) {
        std::string names = GetText(StrPrintf("%s/TemplatesList/CtlFrameListSelect", dialog));
        std::ranges::replace(names, '\n', ' ');
        return names;
    }
    std::string GetLastLine() {
        CodedString last;
        for (uint32_t cursor = 0; const ChatLine* line = ChatLogGetNext(cursor);) last = line->text;
        return StrToUtf8(ui.Decode(last));
    }
    bool IsEnabled(TextId button) { return FrameIsEnabled(ui.FindText(button)); }
    void Look(std::string_view picture) {
        ui.Wait(0.4f);
        // The chat has its own tests.
        std::istringstream faults(ui.Audit());
        for (std::string fault; std::getline(faults, fault);)
            EXPECT_TRUE(fault.starts_with("Root/Game/6/Chat/")) << picture << ": " << fault;
        stage.Photograph(picture);
    }

    CPlayStage stage{{.makeCharacter = Prepare}};
    UiTest& ui = stage.ui;
    CBadLine& line = stage.client.sandbox->game->GetLine();
    const AgentId own = CharCliAgentGetControlled();
    const uint32_t primary = CharCliAgentGetPrimaryProfession(own);
};
