#include "Base/Rtl/Random.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnTabardPickers.h"

namespace {

// The patterns of each shape follow those of the shape before: single arrows go through all of them.
class CTabardPattern final : public CUiPanel {
    enum : uint32_t {
        SHAPE_BACK,
        BACK,
        FORTH,
        SHAPE_FORTH,
        ARROWS,
        LABEL = ARROWS
    };  // in the order of their pictures
    static constexpr uint32_t SHAPES = ConstGuildGetTabardShapeCount(),
                              PATTERNS = ConstGuildGetTabardPatternCount(), DESIGNS = SHAPES * PATTERNS;

public:
    void OnFrameCreate() {
        constexpr std::u16string_view names[ARROWS] = {u"BtnLeftLarge", u"BtnLeft", u"BtnRight",
                                                       u"BtnRightLarge"};
        AddText(LABEL, TEXT_VN_TABARD_SHAPE, {.styles = CTLTEXT_STYLE_CENTER, .name = u"TxtPattern"});
        for (uint32_t arrow = 0; arrow < ARROWS; ++arrow)
            Create(arrow,
                   GmCtlPictureBtnProc({{.sheet = PICTURE_VN_ARROWS, .pushed = 1, .first = 2 * arrow}}), 0,
                   names[arrow]);
        FrameSetForm(m_frame, u"VnGuildTabardPattern");
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        constexpr uint32_t steps[ARROWS] = {DESIGNS - PATTERNS, DESIGNS - 1, 1, PATTERNS};
        for (uint32_t arrow = 0; arrow < ARROWS; ++arrow)
            notify.On(arrow, CTL_BTN_NOTIFY_CLICKED, [&] {
                m_design = (m_design + steps[arrow]) % DESIGNS;
                FrameNotify(m_frame, TABARD_PICKER_NOTIFY_CHANGED);
            });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(TABARD_PICKER_MSG_RANDOMIZE, [&] {
            const uint32_t shape = RandomGetUnsigned() % SHAPES;
            m_design = shape * PATTERNS + RandomGetUnsigned() % PATTERNS;
        });
        msg.On(TABARD_PICKER_MSG_APPLY, [&](const GuildTabard& before, GuildTabard& tabard) {
            tabard = before;
            tabard.shape = m_design / PATTERNS;
            tabard.pattern = m_design % PATTERNS;
        });
        msg.On(TABARD_PICKER_MSG_SHOW,
               [&](const GuildTabard& tabard) { m_design = tabard.shape * PATTERNS + tabard.pattern; });
    }

private:
    uint32_t m_design = 0;  // shape * PATTERNS + pattern
};

}  // namespace

constinit const TFrameProc<> VnTabardPatternProc = FrameProcOf<CTabardPattern>("VnGuildTabardPattern");
