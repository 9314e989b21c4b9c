#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Engine/Text/TextFixture.h"
#include "Vq/Const/ConstAccount.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstEffect.h"
#include "Vq/Const/ConstFeat.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstObserve.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstTabard.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Const/ConstTime.h"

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
    for (const ConstCommand& command : CONST_COMMANDS) {
        ExpectWorded(ConstKeyGetName(command.code));
        ExpectWorded(ConstKeyGetDescription(command.code));
    }
    for (uint32_t kind = 0; kind < 6; ++kind) ExpectWorded(ConstTournamentFormatMatch({kind, 1, 2}));
    EXPECT_EQ(m_log, "");
}

TEST_F(ConstWords, NoOtherTableNamesATextOrAFileThatIsMissing) {
    const auto texts = [](const char* table, uint32_t first, uint32_t end, const auto& get) {
        for (uint32_t row = first; row < end; ++row) {
            const TextId text = get(row);
            const auto wording = ContentGetCatalog().FindText(text, TEXT_LANGUAGE_ENGLISH);
            EXPECT_TRUE(text == TEXT_ID_NONE || text == TEXT_ID_EMPTY || (wording && !wording->empty()))
                << table << " " << row << ": text " << text;
        }
    };
    const auto files = [](const char* table, uint32_t end, const auto& get) {
        for (uint32_t row = 0; row < end; ++row)
            EXPECT_TRUE(!get(row) || ContentGetCatalog().Find(get(row)))
                << table << " " << row << ": file " << get(row);
    };
    texts("conditions", 0, CHAR_CONDITIONS, ConstCharGetConditionText);
    texts("damages", 0, CHAR_DAMAGES, ConstCharGetDamageText);
    texts("damages in sentences", 0, CHAR_DAMAGES, ConstCharGetDamageText2);
    texts("factions", 0, CHAR_FACTIONS, ConstCharGetFactionText);
    texts("kinds", 0, CHAR_KINDS, ConstCharGetKindText);
    texts("slaying", 0, CHAR_KINDS, ConstCharGetKindSlayingText);
    texts("medals", 1, CHAR_MISSION_MEDALS, ConstCharGetMissionMedalText);
    texts("titles", 0, CHAR_TITLES, [](uint32_t row) { return ConstTitleGetClientData(row).name; });
    texts("countries", 0, CONST_COUNTRIES, ConstCharGetCountryName);
    texts("states", 0, CONST_STATES, ConstCharGetStateName);
    texts("teams", 1, 9, ConstColorGetAgentColorB);
    texts("dyes", 0, ITEM_COLORS, ConstItemGetColorText);
    texts("feats", 0, FEAT_BOARDS, [](uint32_t row) { return ConstFeatGet(row).description; });
    texts("observing", 0, OBSERVE_CATEGORIES, ConstObserveGetCategoryName);
    texts("match types", 0, 256, ConstObserveGetMatchTypeName);
    texts("tickets", 0, TOURNAMENT_TICKETS, ConstTournamentGetTicketName);
    texts("months", 2, 26, [](uint32_t row) { return ConstTimeGetMonthName(row / 2, row % 2); });
    for (const auto get : {ConstChapterGetNameText, ConstChapterGetText2, ConstChapterGetText3})
        texts("chapters", 0, CHAPTERS, get);

    texts("item words", 0, ITEM_ATTRIBUTES, ConstItemGetAttributeText);
    texts("item descriptions", 0, ITEM_DESCRIPTIONS, ConstItemGetDescriptionText);
    texts("elements", 0, ITEM_ELEMENTS, [](uint32_t row) { return ConstItemGetElement(row).name; });
    texts("templates", 0, ITEM_PVP_ITEM_COUNT, [](uint32_t row) { return ConstItemPvpGetItem(row).name; });
    texts("unlocks", 0, ITEM_PVP_UNLOCK_COUNT, [](uint32_t row) { return ConstItemPvpGetUnlock(row).name; });
    files("unlocks", ITEM_PVP_UNLOCK_COUNT, [](uint32_t row) { return ConstItemPvpGetUnlock(row).fileId; });
    files("item models", ITEM_MODELS, ConstItemGetModelFile);
    texts("books", 0, ITEM_BOOKS, [](uint32_t row) { return ConstItemGetBook(row).description; });
    files("books", ITEM_BOOKS, [](uint32_t row) { return ConstItemGetBook(row).picture; });
    for (uint32_t book = 0; book < ITEM_BOOKS; ++book) {
        const std::span<const ItemBookPage> pages = ConstItemGetBook(book).pages;
        files("pages", uint32_t(pages.size()), [&](uint32_t row) { return pages[row].picture; });
    }

    constexpr uint32_t PROMOTION_CODES = 100;
    texts("features", 0, ACCOUNT_FEATURES, ConstAccountGetFeatureText);
    files("promotions", ACCOUNT_PROMOTIONS, ConstAccountGetPromotionPicture);
    files("promotion codes", PROMOTION_CODES, ConstAccountGetPromoFileId);
    for (const auto get :
         {ConstAccountGetPromoLinkText, ConstAccountGetPromoTitleText, ConstAccountGetPromoBodyText})
        texts("promotion codes", 0, PROMOTION_CODES, get);
    for (const auto get : {ConstAccountGetPromotionNameText, ConstAccountGetPromotionDetailText})
        for (uint32_t promotion = 0; promotion < ACCOUNT_PROMOTIONS; ++promotion)
            texts("promotions", 0, PROMOTION_CODES, [&](uint32_t code) { return get(promotion, code); });

    files("large icons", SKILLS, [](uint32_t row) { return ConstSkillGetData(row).largeIcon; });
    files("regional icons", SKILLS, [](uint32_t row) { return ConstSkillGetData(row).regionalIcon; });
    files("missions", MISSIONS, [](uint32_t row) { return ConstMissionGetClientData(row).picture; });
    files("mission maps", MISSIONS, [](uint32_t row) { return ConstMissionGetClientData(row).mapPicture; });
    files("effects", 2 * EFFECTS, [](uint32_t row) { return ConstEffectGet(row / 2).GetFile(row % 2); });
    files("auras", AURAS, [](uint32_t row) { return ConstAuraGet(row).file; });
    files("marks", 3 * NPC_BANGS, [](uint32_t row) { return ConstNpcBangGet(row / 3).files[row % 3]; });
    files("streaks", STREAK_CLASSES, [](uint32_t row) { return ConstStreakGet(row).texture; });
    files("capes", GUILD_TABARD_SHAPES, [](uint32_t row) { return ConstGuildGetTabardShape(row).cloth; });
    files("trims", GUILD_TABARD_SHAPES, [](uint32_t row) { return ConstGuildGetTabardShape(row).trim; });
    files("patterns", GUILD_TABARD_PATTERNS, ConstGuildGetTabardPattern);
    files("emblems", GUILD_EMBLEMS, ConstGuildGetEmblem);
}

// Else the tag is shown, with a line in the log.
TEST_F(ConstWords, EveryTextsTagsBelongToItsLanguage) {
    for (const ETextLanguage language : {TEXT_LANGUAGE_ENGLISH, TEXT_LANGUAGE_GERMAN}) {
        TextSetLanguage(language);
        for (TextId text = 0; text < TEXT_ID_NONE; ++text)
            if (ContentGetCatalog().FindText(text, language))
                Decode(TextEncodeId(text, 2, 2, 2, 2, 2, 2, u"x", u"x", u"x"));
    }
    EXPECT_EQ(m_log, "");
}

TEST_F(ConstWords, KeysOfAFamilyCarryTheirNumbers) {
    const std::pair<uint32_t, const char*> cases[] = {
        {KEY_F1 + 1, "F2"},
        {KEY_PAD_0 + 7, "Num 7"},
        {KEY_SPACE, "Space"},
        {200, "Target: Party Member 11"},
        {171, "Act: Use Skill 8"},
        {238, "Companions: Hero 2, Skill 2"},
        {293, "Companions: Hero 7, Skill 8"},
        {259, "Companions: Send Hero 5"},
    };
    for (const auto& [key, name] : cases) EXPECT_EQ(Read(ConstKeyGetName(key)), name);
}
