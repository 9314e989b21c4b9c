#include "Vq/Ui/Game/Controls/GmCtlPersonRow.h"

#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class CPersonRow final : public CFrameClass {
    enum : uint32_t {
        MENU = GM_CTL_PERSON_ROW_MENU,
        NAME = GM_CTL_PERSON_ROW_NAME,
        STATUS = GM_CTL_PERSON_ROW_STATUS,
    };

public:
    void OnFrameCreate(float statusWidth) {
        m_statusWidth = statusWidth;
        for (const uint32_t code : {NAME, STATUS})
            Create(code, CtlTextProc(),
                   CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER | FRAME_STYLE_MEASURED);
        CtlTextSetFontFlags(Child(NAME), GR_FONT_FLAG_SHADOW);
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 1, 0, 1}; }
    // The height comes from the font, without laying out a text: a list may have a thousand rows.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float menu = Child(MENU) ? FrameMeasure(Child(MENU), available).y : 0;
        desired = {available.x, std::max(menu, FrameGetFontHeight(m_frame))};
    }
    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t beside = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        margins.Place(Child(MENU), FRAME_MARGINS_LEFT | beside);
        margins.Shrink(2, FRAME_MARGINS_LEFT);
        if (FrameIsShown(Child(STATUS))) {
            margins.Place(Child(STATUS), FRAME_MARGINS_RIGHT | beside, {FrameAtLeast(m_statusWidth)});
            margins.Shrink(8, FRAME_MARGINS_RIGHT);
        }
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, FRAME_NOTIFY_CREATED, [&] {
            if (FrameHasClass(notify.frame, CtlBtnProc)) FrameAddClass(notify.frame, UiArtImageBtnProc());
        });
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && mouse.flags & FRAME_MOUSE_DOUBLE_CLICK &&
            !m_person.whisperTo.empty())
            FrameBroadcastMsg(UI_MSG_CHAT_WHISPER, m_person.whisperTo);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_PERSON_ROW_MSG_SHOW, [&](const GmPerson& person) {
            // Sets only what has changed: most rows stay the same when a list is refreshed.
            const GmPerson before = std::exchange(m_person, person);
            if (person.name != before.name) CtlTextSetCodedText(Child(NAME), person.name);
            if (person.status != before.status) CtlTextSetCodedText(Child(STATUS), person.status);
            CtlTextSetColor(Child(NAME), person.color);
            CtlTextSetColor(Child(STATUS), person.statusColor);
            FrameShow(Child(STATUS), !person.status.IsEmpty());
        });
    }

private:
    float m_statusWidth = 0;
    GmPerson m_person;
};

}  // namespace

constinit const GmCtlMenuLook GM_CTL_PERSON_ROW_LOOK = {
    .ground = {.sheet = PICTURE_IMAGE_BUTTON, .hovered = 0, .disabled = 2}, .size = {32, 16}};

constinit const TFrameProc<float> GmCtlPersonRowProc = FrameProcOf<CPersonRow>("GmCtlPersonRow");
