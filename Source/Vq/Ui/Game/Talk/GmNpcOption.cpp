#include "Vq/Ui/Game/Talk/GmNpcOption.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Panels/GmRow.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Talk/Assets.h"

namespace {

// An option's icon. The cell after it has the same icon, lit.
struct Icon {
    enum ESize : uint8_t { NONE, LARGE, SMALL } size = NONE;
    uint32_t cell = 0;
};
constexpr Icon Large(uint32_t cell) { return {Icon::LARGE, cell}; }
constexpr Icon Small(uint32_t cell) { return {Icon::SMALL, cell}; }
constexpr Icon ICONS[CHAR_DIALOG_OPTION_TYPES] = {
    Large(20), Large(12), Large(14), Large(2),  Large(16), Large(8),  Large(10), Large(6),
    Large(22), Large(18), Large(24), Small(0),  {},        Small(10), Small(12), Small(2),
    Large(0),  Large(2),  Small(4),  Small(20), Small(18), Small(6),  Small(8),  Large(4),
    Small(10), Small(12), Small(14), {},        Small(16)};

class COption final : public CUiPanel {
    enum { TEXT, ICON, SKILL };

public:
    void OnFrameCreate(const UiNpcOption& option) {
        m_option = {option.type, {}, option.reply, option.extra};
        if (option.type < std::size(ICONS)) m_icon = ICONS[option.type];
        if (m_icon.size != Icon::NONE)
            Create(ICON,
                   CtlImageListProc({m_icon.size == Icon::LARGE ? UiArtGetImages<PICTURE_REPLIES_LARGE>()
                                                                : UiArtGetImages<PICTURE_REPLIES_SMALL>(),
                                     m_icon.cell}));
        if (option.type == CHAR_DIALOG_OPTION_SKILL) AddSkill(option.extra);
        FrameSetTextStyle(m_frame, TEXT_STYLE_LABEL);
        FrameIgnoreMouse(AddMarkup(TEXT, option.text));
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }

    void OnFrameGetInsets(FrameInsets& insets) override {
        insets = m_isPressed ? FrameInsets{5, 3, 3, 5} : FrameInsets{4, 4, 4, 4};
    }
    // Small icons are centred in the width of a large one, so that all texts begin at the same place.
    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t onLeft = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        const float indent = m_icon.size == Icon::SMALL ? 8 : 0;
        margins.Shrink(indent, FRAME_MARGINS_LEFT);
        margins.Place(Child(ICON), onLeft);
        margins.Place(Child(SKILL), onLeft, {FrameExactly(32), FrameExactly(32)});
        margins.Shrink(indent + 4, FRAME_MARGINS_LEFT);
        margins.Place(Child(TEXT), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArtFrameThirds(m_frame, update.frameRect,
                                   FrameHasMouseFocus(m_frame) ? PICTURE_PANEL_SUNKEN : PICTURE_PANEL_RAISED,
                                   FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameMouseFocus(bool isOver) override {
        FrameSetTextStyle(Child(TEXT), isOver ? TEXT_STYLE_LABEL_BRIGHT : TEXT_STYLE_LABEL);
        GmSend(Child(ICON), CTL_IMAGELIST_MSG_SET_INDEX, m_icon.cell + isOver);
        GmSend(Child(SKILL), GM_CTL_SKILL_IMAGE_MSG_SHOW_HOVER, isOver);
        FrameClearContent(m_frame);
    }
    void OnFrameMouseDown(const FrameMsgMouse&) override { Press(true); }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        Press(false);
        if (mouse.isOver && !(mouse.flags & FRAME_MOUSE_CANCELLED))
            FrameNotify(m_frame, NPC_OPTION_NOTIFY_CHOSEN, m_option);
    }

private:
    void AddSkill(uint32_t skill) const {
        FrameSendMsg(FrameIgnoreMouse(Create(SKILL, GmCtlSkImageProc())), GM_CTL_SKILL_IMAGE_MSG_SET_SKILL,
                     skill);
        FrameSetTip(m_frame, 0, GmTipSkillProc({skill}));
        FrameSetTipPlacement(m_frame, FRAME_TIP_LEFT | FRAME_TIP_TOP, FRAME_TIP_LEFT | FRAME_TIP_BOTTOM);
    }

    void Press(bool isDown) {
        m_isPressed = isDown;
        FrameInvalidateSize(m_frame);
    }

    UiNpcOption m_option = {};
    Icon m_icon;
    bool m_isPressed = false;
};

}  // namespace

constinit const TFrameProc<UiNpcOption> GmNpcOptionProc = FrameProcOf<COption>("GmNpcOption");
