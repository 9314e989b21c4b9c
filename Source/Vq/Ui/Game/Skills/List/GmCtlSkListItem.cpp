#include "Vq/Ui/Game/Skills/List/GmCtlSkListItem.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Game/Controls/GmCtlSelection.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmCtlSkStat.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/List/Assets.h"

namespace {

class CSkListItem final : public CFrameClass {
    static constexpr uint32_t STATS = GmSkStatColumns().size();
    enum { HIGHLIGHT, IMAGE, FIRST_STAT, NAME = FIRST_STAT + STATS, TAG };
    static constexpr uint32_t LABEL = CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER;

public:
    void OnFrameCreate(const GmSkListItem& item) {
        m_isRow = item.viewMode == SKILL_LIST_VIEW_ROWS;
        GmSkListEntryShow(Add(IMAGE, GmCtlSkImageProc()), item.entry);
        if (m_isRow) CreateRow(item.entry);
        FrameSetTip(m_frame, 0, GmTipSkillProc({item.entry.skill, item.user}));
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_ITEM_MSG_SELECT, [&] { ShowSelected(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { ShowSelected(false); });
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION);
    }

    void OnFrameMouseFocus(bool isOver) override {
        if (isOver) PlaceTip();
        Tell(GM_CTL_SELECTION_MSG_SET_HOVER, GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER, isOver);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        if (m_isRow) return PlaceRow(margins);
        margins.Shrink(2, FRAME_MARGINS_EDGES);
        margins.Place(Child(IMAGE), FRAME_MARGINS_FILL);
    }

private:
    FrameId Add(uint32_t code, const FrameRecipe& recipe, uint32_t styles = 0) const {
        const FrameId child = Create(code, recipe, styles);
        FrameIgnoreMouse(child);
        return child;
    }

    // The tag of a dimmed skill takes the place of its costs. Any other tag stands behind the name.
    void CreateRow(const GmSkListEntry& entry) const {
        constexpr uint32_t NOT_IN_MATCHES_COLOR = 0xFFB932E6, ELITE_COLOR = 0xFFE6B932;
        const SkillData& skill = ConstSkillGetData(entry.skill);
        const std::optional<TextId> tag = GmSkListEntryGetTag(entry);
        const bool hasOwnTag = tag && (entry.flags & entry.DIMMED);
        FrameSetLayer(Create(HIGHLIGHT, GmCtlSelectionProc()), -1);

        CodedView text = TextEncodeId(skill.name);
        if (tag && !hasOwnTag) text = TextEncodeId(TEXT_SKILL_TAGGED, text, TextEncodeId(*tag));
        const FrameId name = Add(NAME, CtlTextProc(text), LABEL);
        FrameSetTextStyle(name, TEXT_STYLE_BODY);
        if (skill.flags & (SKILLFLAG_NOT_IN_MATCHES | SKILLFLAG_ELITE))
            CtlTextSetColor(name,
                            skill.flags & SKILLFLAG_NOT_IN_MATCHES ? NOT_IN_MATCHES_COLOR : ELITE_COLOR);

        if (hasOwnTag)
            return FrameSetTextStyle(
                Add(TAG, CtlTextProc(TextEncodeId(*tag)), LABEL | FRAME_STYLE_PARENT_LAYOUT),
                TEXT_STYLE_DEEMPHASIS);
        const GmSkStatColumns stats = GmSkGetStatColumns(entry.skill);
        for (uint32_t column = 0; column < STATS; ++column)
            if (stats[column])
                Add(FIRST_STAT + column, GmCtlSkStatProc({entry.skill, *stats[column]}),
                    FRAME_STYLE_PARENT_LAYOUT);
    }

    void PlaceRow(CFrameMargins& margins) const {
        constexpr uint32_t BESIDE = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        constexpr float STAT_WIDTH = 35;
        margins.Shrink(1, FRAME_MARGINS_BOTTOM);
        margins.Place(Child(HIGHLIGHT), FRAME_MARGINS_FILL);
        margins.Shrink(1, FRAME_MARGINS_LEFT);
        const FrameLength side = FrameExactly(std::max(margins.GetRect().Height() - 2, 0.f));
        margins.Place(Child(IMAGE), FRAME_MARGINS_LEFT | BESIDE, {side, side});
        margins.Shrink(2, FRAME_MARGINS_RIGHT);
        // The last three costs have fixed columns. Where the skill has none, the name takes the columns next
        // to it.
        float unused = 0;
        for (uint32_t column = STATS; !Child(TAG) && column--;) {
            if (const FrameId stat = Child(FIRST_STAT + column)) {
                margins.Shrink(std::exchange(unused, 0.f), FRAME_MARGINS_RIGHT);
                margins.Place(stat, FRAME_MARGINS_RIGHT | BESIDE, {FrameAtLeast(STAT_WIDTH)});
            } else if (column) {
                unused += STAT_WIDTH;
            }
        }
        margins.Shrink(8, FRAME_MARGINS_TOP);
        margins.Place(Child(TAG), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(3, FRAME_MARGINS_LEFT);
        margins.Shrink(5, FRAME_MARGINS_RIGHT);
        margins.Place(Child(NAME), FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X);
    }

    // A row's tip opens on the side with more room.
    void PlaceTip() const {
        constexpr uint32_t TOP_LEFT = FRAME_TIP_TOP | FRAME_TIP_LEFT,
                           TOP_RIGHT = FRAME_TIP_TOP | FRAME_TIP_RIGHT;
        constexpr uint32_t BOTTOM_LEFT = FRAME_TIP_BOTTOM | FRAME_TIP_LEFT;
        if (!m_isRow) return FrameSetTipPlacement(m_frame, TOP_RIGHT, BOTTOM_LEFT);
        const RectF rect = FrameGetScreenRect(m_frame);
        const bool isOnLeft = rect.x0 + rect.x1 < FrameGetScreenSize().x;
        FrameSetTipPlacement(m_frame, isOnLeft ? TOP_RIGHT : TOP_LEFT, isOnLeft ? TOP_LEFT : TOP_RIGHT);
    }

    void ShowSelected(bool isSelected) const {
        Tell(GM_CTL_SELECTION_MSG_SET_SELECTED, GM_CTL_SKILL_IMAGE_MSG_SHOW_SELECTED, isSelected);
    }

    void Tell(const TFrameMsg<bool>& toRow, const TFrameMsg<bool>& toIcon, bool isOn) const {
        FrameSendMsg(Child(m_isRow ? HIGHLIGHT : IMAGE), m_isRow ? toRow : toIcon, isOn);
    }

    bool m_isRow = false;
};

}  // namespace

constinit const TFrameProc<GmSkListItem> GmCtlSkListEntryProc = FrameProcOf<CSkListItem>("GmCtlSkListEntry");
