// A skill's icon in every state, and its tip.
#include "Tests/Gallery/ControlSheet.h"
#include "Tests/Gallery/SampleFrames.h"
#include "Vq/Const/ConstSkillPlan.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"

namespace {

// Icons in rows, from the top left.
class CRows {
    static constexpr float SIDE = 84, PITCH = 93;

public:
    FrameId Add(uint32_t skill, uint32_t styles = 0) {
        const FrameId icon = Put({}, GALLERY_UI_SIZE.y, m_corner, {SIDE, SIDE}, GmCtlSkImageProc(),
                                 FRAME_STYLE_POPUP | styles);
        FrameSendMsg(icon, GM_CTL_SKILL_IMAGE_MSG_SET_SKILL, skill);
        m_corner.x += PITCH;
        return icon;
    }
    void EndRow() { m_corner = {LEFT, m_corner.y + PITCH}; }

private:
    static constexpr float LEFT = 20;
    Coord2f m_corner = {LEFT, 14};
};

uint32_t FindSkill(ESkillType type, bool isElite, uint32_t profession = CHAR_PROFESSION_ANY) {
    uint32_t skill = 0;
    const auto suits = [&](const SkillData& row) {
        return row.type == type && bool(row.flags & SKILLFLAG_ELITE) == isElite &&
               (profession == CHAR_PROFESSION_ANY || row.profession == profession);
    };
    while (!suits(ConstSkillGetData(skill))) ++skill;
    return skill;
}

void AddBorders(CRows& rows, uint32_t plain, uint32_t elite) {
    constexpr uint32_t GOLDEN_BOON_PROFESSION = 10;
    for (const uint32_t skill : {uint32_t{SKILL_EMPTY}, plain, elite}) rows.Add(skill);
    const auto addTyped = [&](uint32_t skill) { rows.Add(skill, GM_CTL_SKILL_IMAGE_STYLE_TYPED); };
    addTyped(SKILL_FIRST_CONDITION);
    for (const bool isElite : {false, true}) {
        for (const ESkillType type : {SKILL_TYPE_CRAFT, SKILL_TYPE_BURDEN, SKILL_TYPE_BOON})
            addTyped(FindSkill(type, isElite));
        addTyped(FindSkill(SKILL_TYPE_BOON, isElite, GOLDEN_BOON_PROFESSION));
    }
}

}  // namespace

GALLERY_FRAMES_SCENE(SkillImages, 96) {
    SampleFramesStart();
    const SkillPools pools = ConstSkillGetPools(CHAR_PROFESSION_KILNWRIGHT);
    const uint32_t plain = pools.fixed.first, elite = pools.elite.first;
    CRows rows;
    AddBorders(rows, plain, elite);
    rows.EndRow();

    for (const TFrameMsg<bool>* state :
         {&GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED, &GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER,
          &GM_CTL_SKILL_IMAGE_MSG_SHOW_PENDING, &GM_CTL_SKILL_IMAGE_MSG_SHOW_ACTIVE,
          &GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, &GM_CTL_SKILL_IMAGE_MSG_SHOW_SLOT_DISABLED,
          &GM_CTL_SKILL_IMAGE_MSG_SHOW_NOT_ALLOWED, &GM_CTL_SKILL_IMAGE_MSG_SHOW_OVERLAY_5,
          &GM_CTL_SKILL_IMAGE_MSG_SET_IDLE_OVERLAY})
        FrameSendMsg(rows.Add(plain), *state, true);
    FrameSendMsg(rows.Add(elite), GM_CTL_SKILL_IMAGE_MSG_SET_DESATURATED, true);
    FrameSendMsg(rows.Add(plain), GM_CTL_SKILL_IMAGE_MSG_PLAY_CAPTURE);
    FrameSendMsg(rows.Add(plain), GM_CTL_SKILL_IMAGE_MSG_SET_PROGRESS, {600, 1000});
    rows.EndRow();

    for (float left = 950; left > 0; left -= 125)
        FrameSendMsg(rows.Add(plain), GM_CTL_SKILL_IMAGE_MSG_SET_RECHARGE, {left, 1000});
    for (const uint32_t held : {0, 30, 60, 90})
        FrameSendMsg(rows.Add(plain), GM_CTL_SKILL_IMAGE_MSG_SET_ADRENALINE, {held, 100});

    TArray<FrameId> tips;
    for (const uint32_t skill :
         {elite, uint32_t{SKILL_TENDED_FLAME}, uint32_t{SKILL_BORROWED_FIRE}, uint32_t{SKILL_GIFT}})
        tips.Add(FrameCreate({}, FRAME_STYLE_POPUP, 0, GmTipSkillProc({skill})));
    const auto placeTips = [=] {
        Coord2f corner = {20, GALLERY_UI_SIZE.y - 310};
        for (const FrameId tip : tips) {
            const Coord2f size = FrameMeasureUnbounded(tip);
            FrameSetPosSize(tip, {corner.x, corner.y - size.y}, size);
            corner.x += size.x + 10;
        }
    };
    // Until the burst is at its brightest.
    GalleryScene scene = Play({placeTips});
    scene.frames += 40;
    return scene;
}
