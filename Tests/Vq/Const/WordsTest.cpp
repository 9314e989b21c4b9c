#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Text/TextFixture.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstObserve.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstText.h"

class ConstWords : public TextTest {
protected:
    ConstWords() { ConstTextRegisterFiles(); }

    static std::string Read(CodedView coded) { return StrToUtf8(Decode(coded)); }
    // A text that nobody has worded shows its number, and a parameter that wasn't given its name.
    static void ExpectWorded(CodedView coded) {
        const std::string text = Read(coded);
        EXPECT_TRUE(!text.empty() && text.find_first_of("#%") == text.npos && text != "(pending)") << text;
    }
    static void ExpectWorded(std::initializer_list<TextId> texts) {
        for (const TextId text : texts) ExpectWorded(TextEncodeId(text));
    }

private:
    const CContentArchive m_content;
};

TEST_F(ConstWords, EveryRowsTextsAndPicturesAreThere) {
    for (uint32_t id = 0; id < SKILLS; ++id) {
        const SkillData& skill = ConstSkillGetData(id);
        ExpectWorded({skill.name});
        for (const TextId text : {skill.description, skill.conciseDescription})
            ExpectWorded(TextEncodeId(text, u"1", u"2", u"3"));
        EXPECT_TRUE(ContentGetCatalog().Find(skill.icon)) << id;
    }
    for (uint32_t i = 0; i < CHAR_PROFESSIONS; ++i)
        ExpectWorded({ConstCharGetProfessionName(i), ConstCharGetProfessionAbbrev(i),
                      ConstCharGetProfessionDescription(i)});
    for (uint32_t i = 0; i < CHAR_ATTRIBS; ++i)
        ExpectWorded({ConstAttribGetName(i), ConstAttribGetDescription(i)});
    for (uint32_t i = HERO_UNUSED + 1; i < HEROES; ++i) {
        const HeroClientData hero = ConstHeroGetClientData(i);
        ExpectWorded({hero.name, hero.epithet, hero.description});
    }
    for (uint32_t i = 0; i <= MISSIONS; ++i)
        ExpectWorded({ConstMissionGetClientData(i).name, ConstMissionGetClientData(i).description});
    for (uint32_t key = 0; key < KEYS; ++key) ExpectWorded(ConstKeyGetName(key));
    for (uint32_t key = CONST_KEY_FIRST; key < CONST_KEY_TERM; ++key) {
        ExpectWorded(ConstKeyGetName(key));
        ExpectWorded(ConstKeyGetDescription(key));
    }
    for (uint32_t kind = 0; kind < 6; ++kind) ExpectWorded(ConstTournamentFormatMatch({kind, 1, 2}));
    EXPECT_EQ(m_log, "");
}

TEST_F(ConstWords, KeysOfAFamilyCarryTheirNumbers) {
    const std::pair<uint32_t, const char*> cases[] = {
        {KEY_F1 + 1, "F2"},   {KEY_PAD_0 + 7, "Num 7"}, {KEY_SPACE, "Space"},     {200, "Party Member 11"},
        {171, "Use Skill 8"}, {238, "Hero 2, Skill 2"}, {293, "Hero 7, Skill 8"}, {259, "Send Hero 5"},
    };
    for (const auto& [key, name] : cases) EXPECT_EQ(Read(ConstKeyGetName(key)), name);
}
