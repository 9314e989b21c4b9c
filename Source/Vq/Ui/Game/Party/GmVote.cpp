#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Ui/ControlArt/Assets.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/GmPartyContext.h"

namespace {

constexpr uint32_t DEFAULT_REASON = 2;
struct Reason {
    uint32_t vote;
    TextId name, description;
};
constexpr Reason REASONS[CHAR_VOTES] = {
    {DEFAULT_REASON, TEXT_VOTE_INSULTS, TEXT_VOTE_INSULTS_IS},
    {1, TEXT_VOTE_SPAM, TEXT_VOTE_SPAM_IS},
    {4, TEXT_VOTE_FRAUD, TEXT_VOTE_FRAUD_IS},
    {0, TEXT_VOTE_NAME, TEXT_VOTE_NAME_IS},
    {5, TEXT_VOTE_PROGRAM, TEXT_VOTE_PROGRAM_IS},
    {CHAR_VOTE_LEECH, TEXT_VOTE_IDLE, TEXT_VOTE_IDLE_IS},
};

class CVote final : public CUiPanel {
    enum : uint32_t { FIRST_REASON, CANCEL = CHAR_VOTES, VOTE, SIGN, DESCRIPTION, PROMPT };

public:
    void OnFrameCreate(const UiOpenReport& report) {
        m_name = report.name;
        m_isForLeeching = report.isForLeeching;
        Create(SIGN, CtlImageListProc({UiArtGetImages<PICTURE_MESSAGE_ICONS>(), 1}));
        AddMarkup(PROMPT, TextEncodeId(TEXT_VOTE_PROMPT, m_name));
        for (uint32_t i = 0; i < CHAR_VOTES; ++i)
            Create(FIRST_REASON + i, UiCtlBtnProc(CodedString(TextEncodeId(REASONS[i].name))),
                   CTL_BTN_STYLE_RADIO | FRAME_STYLE_MEASURED | (i ? 0 : CTL_BTN_STYLE_GROUP));
        const FrameId leech = Child(FIRST_REASON + CHAR_VOTES - 1);
        FrameEnable(leech, m_isForLeeching);
        if (!m_isForLeeching) FrameSetTip(leech, 0, UiTipTextProc(TextEncodeId(TEXT_VOTE_IDLE_HERE)));
        FrameSetTipPlacement(leech, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_RIGHT);
        AddMarkup(DESCRIPTION, TEXT_ID_EMPTY, {.color = UI_COLOR_GOLD});
        AddButton(VOTE, TEXT_VOTE_SEND, {.classFlags = UI_CTL_BTN_MIN_WIDTH_100});
        AddButton(CANCEL, TEXT_CANCEL, {CTL_BTN_STYLE_CANCEL, {}, UI_CTL_BTN_MIN_WIDTH_100});
        FrameEnable(Child(VOTE), !m_name.empty());
        Refresh();
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float width = 450, gap = 6;
        const FrameMarginsParams text = {.width =
                                             margins.IsMeasuring() ? FrameExactly(width) : FrameLength()};
        margins.Place(Child(SIGN), FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(56), FrameExactly(56)});
        margins.Shrink(2 * gap, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(PROMPT), text);
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        for (uint32_t i = 0; i < CHAR_VOTES; ++i) {
            margins.Shrink(gap, FRAME_MARGINS_TOP);
            margins.PlaceRow(Child(FIRST_REASON + i));
        }
        margins.Shrink(2 * gap, FRAME_MARGINS_TOP);
        margins.PlaceRow(Child(DESCRIPTION), {text.width, FrameAtLeast(80)});
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(VOTE)}, gap);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (uint32_t i = 0; i < CHAR_VOTES; ++i)
            notify.On(FIRST_REASON + i, CTL_BTN_NOTIFY_CLICKED, [&] {
                PrefSetValue(PREF_VALUE_VOTE_REASON, REASONS[i].vote);
                Refresh();
            });
        notify.On(VOTE, CTL_BTN_NOTIFY_CLICKED, [&] {
            CharCliVote(m_name, GetReason().vote);
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

private:
    // The reason that the player gave last time, if it is offered now.
    const Reason& GetReason() const {
        const uint32_t last = PrefGetValue(PREF_VALUE_VOTE_REASON);
        const auto found = std::ranges::find(REASONS, last, &Reason::vote);
        const bool isOffered = found != std::end(REASONS) && (last != CHAR_VOTE_LEECH || m_isForLeeching);
        return isOffered ? *found : REASONS[0];
    }

    void Refresh() const {
        const Reason& reason = GetReason();
        for (uint32_t i = 0; i < CHAR_VOTES; ++i)
            CtlBtnSetChecked(Child(FIRST_REASON + i), &REASONS[i] == &reason);
        CtlTextMlSetCodedText(Child(DESCRIPTION), TextEncodeId(reason.description));
    }

    std::u16string m_name;
    bool m_isForLeeching = false;
};

}  // namespace

constinit const TFrameProc<UiOpenReport> GmVoteProc = FrameProcOf<CVote>("GmVote");
