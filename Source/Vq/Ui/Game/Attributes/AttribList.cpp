#include "Vq/Ui/Game/Attributes/AttribList.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribTip.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"

namespace {

enum EStep : uint32_t { LOWER, RAISE };
// The buttons and the level stand in columns, and the name behind them.
constexpr float BUTTON_SIDE = 28, PICTURE_MARGIN = 2, COLUMN = 33, LEVEL_WIDTH = 32;

// A button that raises or lowers a rank, with the points that this costs or returns.
class CStepButton final : public CFrameClass {
public:
    static FrameRecipe Base(EStep step) {
        constexpr uint32_t states = 4;
        return GmCtlPictureBtnProc(
            {.cells = {.sheet = PICTURE_ATTRIB_STEPS,
                       .hovered = 1,
                       .pushed = 2,
                       .disabled = 3,
                       .first = states * step},
             .size = {BUTTON_SIDE, BUTTON_SIDE},
             .margin = {PICTURE_MARGIN, PICTURE_MARGIN, PICTURE_MARGIN, PICTURE_MARGIN}});
    }

    void OnFrameCreate(EStep step) { m_step = step; }
    // The number stands in the broad part of the arrow.
    void OnFrameGetInsets(FrameInsets& insets) override {
        Stop();
        const float sunk = CtlBtnIsPushed(m_frame) ? 1 : 0;
        insets = {0, -sunk, 0, sunk};
        (m_step == RAISE ? insets.top : insets.bottom) += 3;
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_DRAW_CAPTION, [&](const CtlBtnCaption& caption) {
            Stop();
            const bool isHovered = FrameHasMouseFocus(m_frame) || FrameHasFocus(m_frame);
            CtlAddText(m_frame, caption,
                       !FrameIsEnabled(m_frame) ? UI_COLOR_DISABLED
                       : isHovered              ? UI_COLOR_HOVERED
                                                : UI_COLOR_TEXT);
        });
    }

private:
    EStep m_step = LOWER;
};
constinit const TFrameProc<EStep> StepButtonProc = FrameProcOf<CStepButton>("AttribBtn");

struct AttribRow {
    AgentId agent;
    ECharAttrib attribute;
};

class CAttribRow final : public CUiPanel {
    enum { LEVEL = RAISE + 1, NAME };

public:
    void OnFrameCreate(const AttribRow& row) {
        m_row = row;
        Create(LOWER, StepButtonProc(LOWER), 0, u"BtnDec");
        Create(RAISE, StepButtonProc(RAISE), 0, u"BtnInc");
        FrameAddClass(AddText(LEVEL, CodedView(),
                              {.fontFlags = GR_FONT_FLAG_GLOW,
                               .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER,
                               .name = u"Level"}),
                      UiCtlPanelProc());
        AddText(NAME, ConstAttribGetName(row.attribute),
                {.color = UI_COLOR_GOLD,
                 .fontFlags = GR_FONT_FLAG_GLOW,
                 .styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE,
                 .name = u"Name"});
        for (const uint32_t label : {LEVEL, NAME})
            FrameSetMouseFlags(Child(label), FRAME_MOUSE_FLAG_HOVER, 0);
        SetTip(NAME, ATTRIB_TIP_MEANING, FRAME_TIP_LEFT, 0);
        // These open beside the list, which they leave in sight.
        SetTip(LOWER, ATTRIB_TIP_LOWER, FRAME_TIP_RIGHT, -13);
        SetTip(RAISE, ATTRIB_TIP_RAISE, FRAME_TIP_RIGHT, -13 - COLUMN);
        SetTip(LEVEL, ATTRIB_TIP_RANK, FRAME_TIP_RIGHT, -13 - 2 * COLUMN);
        Update();
        FrameRegisterMsg(m_frame, UI_MSG_ATTRIB_POINTS, UI_MSG_ATTRIB_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_ATTRIB_POINTS, [&](const UiAgentValue& points) {
            if (points.agent == m_row.agent) Update();
        });
        msg.On(UI_MSG_ATTRIB_CHANGED, [&](const TUiOfAgent<const CharAttrib*>& change) {
            if (change.agent == m_row.agent && change.value->attribute == m_row.attribute) Update();
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LOWER, CTL_BTN_NOTIFY_CLICKED,
                  [&] { CharCliAttribDecrease(m_row.agent, m_row.attribute); });
        notify.On(RAISE, CTL_BTN_NOTIFY_CLICKED,
                  [&] { CharCliAttribIncrease(m_row.agent, m_row.attribute); });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, BUTTON_SIDE};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float levelMargin = 3, nameLeft = 2 * COLUMN + LEVEL_WIDTH + 6;
        const auto [width, height] = layout.size;
        FrameSetPosSize(Child(LOWER), {}, {BUTTON_SIDE, height});
        FrameSetPosSize(Child(RAISE), {COLUMN, 0}, {BUTTON_SIDE, height});
        FrameSetPosSize(Child(LEVEL), {2 * COLUMN, levelMargin}, {LEVEL_WIDTH, height - 2 * levelMargin});
        FrameSetPosSize(Child(NAME), {nameLeft, 0}, {std::max(width - nameLeft, 0.f), height});
    }

private:
    void SetTip(uint32_t child, EAttribTip about, uint32_t side, float offset) const {
        FrameSetTip(Child(child), 0, AttribMakeTip({m_row.agent, m_row.attribute, about}));
        FrameSetTipPlacement(Child(child), FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | side,
                             {offset, 0});
    }

    void Update() const {
        const CharAttrib attrib = CharCliAttribGet(m_row.agent, m_row.attribute);
        const bool isOutpost = MissionCliIsInOutpost();

        FrameShow(Child(LOWER), attrib.baseValue != 0);
        FrameEnable(Child(LOWER), isOutpost || MissionCliIsMapLoaded());
        CtlBtnSetText(Child(LOWER), StrPrintf(u"%u", attrib.cost));

        const uint32_t cost = attrib.costIncrease.value_or(0);
        const bool isMatch = !isOutpost && MissionCliGetMissionFlags() & MISSION_FLAG_MATCH;
        FrameShow(Child(RAISE), attrib.costIncrease.has_value());
        FrameEnable(Child(RAISE), cost <= CharCliAttribGetPointsAvail(m_row.agent) && !isMatch);
        CtlBtnSetText(Child(RAISE), StrPrintf(u"%u", cost));

        constexpr uint32_t weakened = 0xFFE65046, strengthened = 0xFF4BB3F6;
        const int32_t level = std::max(attrib.value, 0);
        CtlTextSetText(Child(LEVEL), StrPrintf(u"%d", level));
        CtlTextSetColor(Child(LEVEL), attrib.baseValue > level   ? weakened
                                      : attrib.baseValue < level ? strengthened
                                                                 : UI_COLOR_TEXT);
    }

    AttribRow m_row{};
};
constinit const TFrameProc<AttribRow> AttribListItemProc = FrameProcOf<CAttribRow>("AttribListItem");

class CAttribList final : public CUiPanel {
    enum { VIEW };

public:
    void OnFrameCreate() {
        const FrameId view = AddList(VIEW, FRAME_STYLE_FILL_PARENT);
        if (!HasStyle(ATTRIB_LIST_STYLE_NO_GROUND)) FrameAddClass(view, UiCtlPanelProc());
        FrameRegisterMsg(m_frame, UI_MSG_ATTRIB_REMOVED, UI_MSG_ATTRIB_CHANGED, UI_MSG_PROFESSIONS_CHANGED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(VIEW), available);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) {
            if (std::exchange(m_agent, agent) == agent) return;
            CtlFrameListClear(Child(VIEW));
            List();
        });
        msg.On(UI_MSG_PROFESSIONS_CHANGED, [&](const UiProfessions& change) {
            if (change.agent == m_agent) List();
        });
        msg.On(UI_MSG_ATTRIB_REMOVED, [&](const TUiOfAgent<ECharAttrib>& removed) {
            if (removed.agent == m_agent) List();
        });
        // Existing rows follow their attributes by themselves.
        msg.On(UI_MSG_ATTRIB_CHANGED, [&](const TUiOfAgent<const CharAttrib*>& change) {
            if (change.agent == m_agent && !CtlFrameListGetItemFrameId(Child(VIEW), change.value->attribute))
                List();
        });
    }

private:
    void List() const {
        TArray<uint32_t> attributes;
        if (m_agent)
            for (const CharAttrib& attrib : CharCliAttribGetListed(m_agent)) attributes.Add(attrib.attribute);
        GmListFollow(Child(VIEW), attributes, [agent = m_agent](uint32_t attribute) {
            return AttribListItemProc({agent, static_cast<ECharAttrib>(attribute)});
        });
    }

    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<> AttribListProc = FrameProcOf<CAttribList>("AttribList");
