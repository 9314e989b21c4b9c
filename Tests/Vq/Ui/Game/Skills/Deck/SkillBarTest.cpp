#include <gtest/gtest.h>

#include <cstring>

#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkBar.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlTextureCache.h"

namespace {

UiTarget OpenBar(UiTest& ui, const RectF& rect) {
    const UiTarget bar = ui.Open(GmSkBarProc(), rect,
                                 FRAME_STYLE_POPUP | SKILL_SLOT_STYLE_PLAYED | SKILL_BAR_STYLE_BACKGROUND);
    FrameSendMsg(bar, GM_SKILL_BAR_MSG_SET_AGENT, CharCliAgentGetControlled());
    ui.Step();
    return bar;
}

uint32_t GetSkill(uint32_t hotKey) {
    return CharCliSkillbarGetSlot(CharCliAgentGetControlled(), hotKey).skill.skill;
}

template <class Function>
uint32_t FindSkill(Function isWanted, uint32_t from = 1) {
    uint32_t skill = from;
    while (!ConstSkillGetData(skill).isPlayable || !isWanted(ConstSkillGetData(skill))) ++skill;
    return skill;
}

// The runs of digits outside its tags.
std::multiset<uint32_t> ReadNumbers(const std::string& text) {
    std::multiset<uint32_t> numbers;
    for (const char* at = text.c_str(); *at;) {
        char* end = nullptr;
        if (std::isdigit(static_cast<unsigned char>(*at))) numbers.insert(std::strtoul(at, &end, 10));
        at = end ? end : *at == '<' ? std::strchr(at, '>') : at + 1;
    }
    return numbers;
}

TEST(SkillTexts, EverySkillReadsWellInBothWordings) {
    CClientStage stage;
    const auto read = [&](CodedView text) { return StrToUtf8(stage.ui.Decode(text)); };
    const std::string unknown = read(TextEncodeId(TEXT_ID_UNKNOWN));
    for (uint32_t id = 1; id < SKILLS; ++id) {
        const SkillData& skill = ConstSkillGetData(id);
        ASSERT_NE(read(TextEncodeId(skill.name)), unknown) << id;
        ASSERT_TRUE(!skill.deed || GmSkGetTypeTextId(id, false) > TEXT_ID_UNKNOWN) << id;
        for (const uint32_t rank : {0, 12, 15}) {
            std::multiset<uint32_t> expected;
            for (const auto [low, high] : std::span(skill.values, 2))
                if (high) expected.insert(low + ((high - low) * rank * 2 + 15) / 30);
            for (const bool isConcise : {false, true}) {
                const std::string text = read(GmSkBuildDescription(id, rank, rank, isConcise));
                ASSERT_EQ(text.find('%'), text.npos) << text;
                ASSERT_EQ(text.find(unknown), text.npos) << text;
                ASSERT_EQ(ReadNumbers(text), expected) << id << ": " << text;
            }
        }
        TextBuffersTrim();
    }
    const uint32_t bolt = FindSkill([](const SkillData& skill) { return skill.deed == SKILL_DEED_BOLT; });
    const auto [low, high] = ConstSkillGetData(bolt).values[0];
    EXPECT_NE(StrToUtf8(stage.ui.Decode(GmSkBuildDescription(bolt, 0, 15, false)))
                  .find(StrPrintf("<c=#8FFF8F>%u–%u</c>", low, high)),
              std::string::npos);

    for (const auto& [seconds, text] : {std::pair{0.f, u""}, {0.01f, u"¼"}, {1.25f, u"1¼"}, {2.f, u"2"}})
        EXPECT_EQ(stage.ui.Decode(GmSkFormatQuarters(seconds)), text);
}

TEST(SkillIcons, OnlyThoseThatNobodyHoldsArePurgedAndTheOldestFirst) {
    CClientStage stage;
    GmCtlTextureCache cache;
    const auto icon = [](uint32_t index) {
        return ConstSkillGetData(FindSkill([](auto&) { return true; }, 200 * index)).icon;
    };
    const GmCtlTextureCache::Reference held = cache.Get(icon(1));
    const std::weak_ptr older = cache.Get(icon(2)), newer = cache.Get(icon(3));
    cache.Purge(2);
    EXPECT_TRUE(older.expired());
    EXPECT_FALSE(newer.expired());
    cache.Purge(0);
    EXPECT_EQ(cache.Get(icon(1)), held);
    EXPECT_EQ(cache.GetCount(), 1u);

    // An image holds its own, and all together the empty slot's.
    const UiTarget image = stage.ui.Open(GmCtlSkImageProc(), {300, 300, 350, 350});
    FrameSendMsg(image, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, FindSkill([](auto&) { return true; }));
    stage.ui.Step();
    const auto icons = GmCtlSkImageAcquireCache();
    icons->Purge(0);
    EXPECT_EQ(icons->GetCount(), 2u);
}

TEST(SkillBar, IsRearrangedInTownAndUsedInAFight) {
    CClientStage stage;
    UiTest& ui = stage.ui;
    stage.Play(u"Ada Quill", MISSION_TOWN, CHAR_PROFESSION_KILNWRIGHT);
    const FrameId square = OpenBar(ui, {500, 300, 600, 500});
    EXPECT_EQ(FrameSendMsg(square, GM_SKILL_BAR_MSG_GET_ICON_SIZE), (Coord2f{50, 50}));
    EXPECT_EQ(FrameGetPosSize(FrameGetChild(square, 3)).position, (Coord2f{50, 100}));

    const uint32_t first = GetSkill(0), second = GetSkill(1);
    UiTarget(ui, FrameGetChild(square, 0)).DragTo({ui, FrameGetChild(square, 1)});
    EXPECT_EQ(GetSkill(1), first);
    // The bar has only one of each skill, so this one moves.
    GmSkSlotPlaceSkill(CharCliAgentGetControlled(), 1, second);
    ui.Wait(1);
    EXPECT_EQ(GetSkill(0), SKILL_EMPTY);
    EXPECT_EQ(GetSkill(1), second);
    GmSkSlotPlaceSkill(CharCliAgentGetControlled(), 0,
                       FindSkill([](const SkillData& skill) { return !CharCliSkillGetCopyCount(skill.id); }));
    EXPECT_EQ(GetSkill(0), SKILL_EMPTY);
    FrameDestroy(square);

    ASSERT_TRUE(TravelSend(stage.GetPlayer(), {MISSION_COUNTRY, true}));
    ui.WaitFor([] { return MissionCliIsInGameMap(); });
    stage.WaitForGame();
    uint32_t hotKey = 1;
    while (ConstSkillGetData(GetSkill(hotKey)).targetType != SKILL_TARGET_SELF)
        ASSERT_LT(++hotKey, CHAR_SKILL_HOTKEYS);
    const UiTarget slot(ui, FrameGetChild(OpenBar(ui, {400, 300, 848, 356}), hotKey));
    const auto isRecharging = [&] {
        return CharCliSkillbarGetSlot(CharCliAgentGetControlled(), hotKey).recharge;
    };
    slot.Click();
    ui.WaitFor(isRecharging);
    EXPECT_TRUE(ui.Shows("GmSkWipe"));
    EXPECT_TRUE(ui.Shows("GmTipSkill"));
    EXPECT_EQ(ui.Audit(), "");
    for (int step = 0; step < 240 && isRecharging(); ++step) ui.Step(250);
    EXPECT_FALSE(ui.Shows("GmSkWipe"));
}

TEST(SkillPictures, TheIconInEveryState) {
    CClientStage stage({.draws = true});
    stage.Play(u"Ada Quill", MISSION_TOWN, 1);
    float x = 40, y = 500;
    const auto add = [&](uint32_t skill, uint32_t styles = 0) {
        const FrameId icon =
            stage.ui.Open(GmCtlSkImageProc(), {x, y, x + 72, y + 72}, FRAME_STYLE_POPUP | styles);
        FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_AGENT, CharCliAgentGetControlled());
        FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
        x += 76;
        return icon;
    };
    add(SKILL_EMPTY);
    add(FindSkill([](const SkillData& skill) { return skill.flags & SKILLFLAG_ELITE; }));
    add(FindSkill([](const SkillData& skill) { return skill.attackCompat == SKILL_WEAPON_BOW; }),
        GM_CTL_SKILL_IMAGE_STYLE_WARN_ON_FAILED_REQUIREMENTS);
    add(FindSkill([](const SkillData& skill) { return skill.comboState == 2; }));
    add(FindSkill([](const SkillData& skill) { return skill.needs == SKILL_NEEDS_BURDEN; }));
    const uint32_t burden =
        FindSkill([](const SkillData& skill) { return skill.type == SKILL_TYPE_BURDEN && !skill.needs; });
    FrameSendMsg(add(burden, GM_CTL_SKILL_IMAGE_STYLE_TYPED), GM_CTL_SKILL_IMAGE_MSG_SET_PROGRESS, {20, 30});
    FrameSendMsg(add(GetSkill(0)), GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE, {20, 30});
    FrameSendMsg(add(GetSkill(0)), GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE, {60, 100});
    FrameSendMsg(add(GetSkill(0)), GM_CTL_SKILL_IMAGE_MSG_PLAY_CAPTURE);
    for (const TFrameMsg<bool>* state :
         {&GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED, &GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER,
          &GM_CTL_SKILL_IMAGE_MSG_SHOW_PENDING, &GM_CTL_SKILL_IMAGE_MSG_SHOW_ACTIVE,
          &GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, &GM_CTL_SKILL_IMAGE_MSG_SHOW_SLOT_DISABLED,
          &GM_CTL_SKILL_IMAGE_MSG_SHOW_NOT_ALLOWED, &GM_CTL_SKILL_IMAGE_MSG_SHOW_OVERLAY_5})
        FrameSendMsg(add(GetSkill(0)), *state, true);
    x = 330, y = 400;
    for (float left = 100; left > 0; left -= 12.5f)
        FrameSendMsg(add(GetSkill(1)), GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE, {left - 2, 100});
    for (const RectF edge : {RectF{1200, 40, 1248, 424}, RectF{30, 60, 78, 444}, RectF{400, 640, 848, 696}})
        OpenBar(stage.ui, edge);
    UiTarget(stage.ui, FrameGetChild(OpenBar(stage.ui, {400, 200, 848, 256}), 1)).Hover();
    stage.ui.Step(500);
    EXPECT_EQ(stage.ui.Audit(), "");
    stage.Photograph("SkillStates");
}

}  // namespace
