// The page about the account: its public name and its record.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribPages.h"

namespace {

class CAccountPage final : public CUiPanel {
    enum { NAME, ABOUT, RECORD, WINS };

public:
    void OnFrameCreate() {
        AddMarkup(NAME, TEXT_ID_EMPTY);
        AddMarkup(ABOUT, TEXT_ATTRIB_ACCOUNT_ABOUT);
        AddText(RECORD, TEXT_ATTRIB_ACCOUNT_RECORD,
                {.textStyle = TEXT_STYLE_HEADER2, .color = UI_COLOR_GOLD, .styles = CTLTEXT_STYLE_CENTER});
        const FrameId wins = Create(WINS, UiCtlStatProc(), FRAME_STYLE_MEASURED);
        UiCtlStatSetName(wins, TextEncodeId(TEXT_ATTRIB_ACCOUNT_WINS));
        FrameSetTip(wins, UI_TIP_STYLE_NARROW, UiTipTextProc(TextEncodeId(TEXT_ATTRIB_ACCOUNT_WINS_TIP)));
        Show();
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_ACCT_DATA, UI_MSG_CHAR_ACCT_NAME, UI_MSG_CHAR_ACCT_VALUES);
    }
    void OnMessage(FrameMsg& msg) override {
        for (const auto* news : {&UI_MSG_CHAR_ACCT_DATA, &UI_MSG_CHAR_ACCT_NAME, &UI_MSG_CHAR_ACCT_VALUES})
            msg.On(*news, [&] { Show(); });
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame);
        for (const uint32_t child : {NAME, ABOUT}) {
            if (!FrameIsShown(Child(child))) continue;
            margins.PlaceRow(Child(child));
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        }
        margins.PlaceRow(Child(RECORD));
        margins.Place(Child(WINS), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y,
                      {.width = FrameAtLeast(120)});
    }

private:
    void Show() const {
        constexpr size_t winsIndex = 5;
        const CharAcctData* account = CharCliGetAcctNameData();
        const bool hasName = account && !account->name.empty();
        FrameShow(Child(NAME), hasName);
        if (hasName)
            CtlTextMlSetCodedText(Child(NAME),
                                  TextEncodeId(TEXT_ATTRIB_ACCOUNT_NAME, std::u16string_view(account->name)));
        UiCtlStatSetNumber(Child(WINS), account ? account->values[winsIndex] : 0);
        FrameInvalidateSize(m_frame);
    }
};

}  // namespace

constinit const TFrameProc<> AttribPageAccountProc = FrameProcOf<CAccountPage>("AttribPageAccount");
