// The damage monitor: the skills that have hurt the player lately.

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Effects/Assets.h"
#include "Vq/Ui/Game/Effects/GmEffect.h"
#include "Vq/Ui/Game/Effects/GmEffectFloater.h"
#include "Vq/Ui/Game/Help/GmHelpRecent.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

namespace {

constexpr float ICON_EDGE = 32;

struct Hits {
    uint32_t skill, count;
};

// A row of the monitor. It is created anew for each hit.
class CRow final : public CUiPanel {
    enum { ICON, NAME, COUNT };

public:
    void OnFrameCreate(const Hits& hits) {
        static constexpr GmCurveKey opaque[] = {{0, 1}};
        static constexpr GmCurveKey pop[] = {{0, 0.25f}, {0.05f, 1.5f, GM_EASE_IN}, {0.15f, 1, GM_EASE_IN}};
        FrameIgnoreMouse(m_frame);
        UiIconBuildOverlayModel(m_image, 0, hits.skill, 0);
        const FrameId icon = Create(ICON, GmEffectFloaterProc({GmEffectBuildModel(m_image, 0), opaque, pop}));
        FrameSetMouseFlags(icon, FRAME_MOUSE_FLAG_HOVER, 0);
        FrameSetTip(icon, 0, GmTipSkillProc({.skill = hits.skill}));
        constexpr UiPanelText look = {TEXT_STYLE_HEADER1, 0xFFFF8080, GR_FONT_FLAG_SHADOW};
        AddText(NAME, ConstSkillGetData(hits.skill).name, look);
        UiPanelText right = look;
        right.styles = CTLTEXT_STYLE_RIGHT;
        FrameShow(AddText(COUNT, TextEncodeId(TEXT_DAMAGE_HITS, hits.count), right), hits.count > 1);
    }

    // On the right side of the screen the row is mirrored.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float countWidth = 25, nameWidthMin = 100;
        const float fontHeight = FrameGetFontHeight(m_frame);
        const bool isRight = FrameGetScreenRect(m_frame).x1 > 0.75f * FrameGetScreenSize().x;
        const uint32_t outer = isRight ? FRAME_MARGINS_RIGHT : FRAME_MARGINS_LEFT;
        const uint32_t beside = outer | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.Shrink(fontHeight / 2, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(ICON), beside, {FrameExactly(ICON_EDGE), FrameExactly(ICON_EDGE)});
        margins.Shrink(fontHeight / 2, outer);
        margins.Place(Child(COUNT), beside, {FrameAtLeast(countWidth)});
        margins.Shrink(fontHeight, outer);
        FrameShow(Child(NAME), margins.GetRect().Width() >= nameWidthMin);
        margins.Place(Child(NAME), beside);
        const uint32_t corner = FRAME_TIP_TOP | (isRight ? FRAME_TIP_RIGHT : FRAME_TIP_LEFT);
        FrameSetTipPlacement(Child(ICON), corner, corner, {isRight ? -ICON_EDGE : ICON_EDGE, 0});
    }

private:
    HFrameImageList m_image = UiIconCreateOverlay(1, UI_ICON_LIST_COLOR);
};
constinit const TFrameProc<Hits> RowProc = FrameProcOf<CRow>("GmDmgMonitorRow");

class CMonitor final : public CFrameClass {
    static constexpr float SHOWN_SECONDS = 4.75f, FADE_SECONDS = 0.25f;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_DAMAGE_TAKEN, FRAME_MSG_UPDATE);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        while (m_rows.Count() > layout.size.y / GetRowHeight() + 1) FrameDestroy(m_rows.Pop().frame);
        for (float y = layout.size.y; const Row& row : m_rows) {
            y -= GetRowHeight();
            if (row.frame) FrameSetPosSize(row.frame, {0, y}, {layout.size.x, GetRowHeight()});
        }
    }

    // Rows don't fade while the player's character is dead, or while the pointer is over them.
    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        const bool isDead = !MissionCliIsObserver() && AvCharIsDead(CharCliAgentGetControlled());
        for (Row& row : m_rows) {
            if (!row.frame) continue;
            row.age += update.seconds;
            if (isDead || (FrameGetMouseFocus() && FrameContains(row.frame, FrameGetMouseFocus())))
                row.age = std::min(row.age, SHOWN_SECONDS);
            FrameSetOpacity(row.frame, std::clamp(1 - (row.age - SHOWN_SECONDS) / FADE_SECONDS, 0.0f, 1.0f));
            if (row.age >= SHOWN_SECONDS + FADE_SECONDS) FrameDestroy(std::exchange(row, {}).frame);
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_DAMAGE_TAKEN, [&](const UiDamageTaken& damage) {
            if (!damage.skill || damage.skill >= SKILLS) return;
            GmHelpAddSkill(damage.skill);
            Row& row = ChooseRow(damage.skill);
            const Hits hits = {damage.skill, row.hits.skill == damage.skill ? row.hits.count + 1 : 1};
            FrameDestroy(row.frame);
            row = {Create(damage.skill, RowProc(hits), FRAME_STYLE_PARENT_LAYOUT), hits};
        });
    }

private:
    // A free row has no frame, and keeps its place.
    struct Row {
        FrameId frame = {};
        Hits hits = {};
        float age = 0;
    };

    float GetRowHeight() const { return ICON_EDGE + FrameGetFontHeight(m_frame) / 2; }
    size_t GetCapacity() const {
        return static_cast<size_t>(std::max(1.0f, FrameGetClientSize(m_frame).y / GetRowHeight()));
    }

    Row& ChooseRow(uint32_t skill) {
        for (const uint32_t wanted : {skill, 0u})
            for (Row& row : m_rows)
                if (row.hits.skill == wanted) return row;
        return m_rows.Count() < GetCapacity() ? m_rows.Emplace()
                                              : *std::ranges::max_element(m_rows, {}, &Row::age);
    }

    TArray<Row> m_rows;
};

}  // namespace

constinit const TFrameProc<> GmDmgMonitorProc = FrameProcOf<CMonitor>("GmDmgMonitor");
