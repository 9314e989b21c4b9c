#include "Vq/Ui/Game/Credits/CreditsCategory.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Vq/Ui/Controls/UiPanel.h"

namespace {

class CCreditsCategory final : public CUiPanel {
    enum { HEADING, CATEGORY, NAMES, LEFT_NAMES, RIGHT_NAMES };
    static constexpr float GAP = 4;

public:
    void OnFrameCreate(const CreditsData& credits) {
        m_credits = credits;
        FrameIgnoreMouse(m_frame);
        const auto add = [&](uint32_t code, TextId text, int32_t textStyle, uint32_t styles) {
            AddText(code, text, {.textStyle = textStyle, .fontFlags = GR_FONT_FLAG_GLOW, .styles = styles});
        };
        if (credits.heading != TEXT_ID_NONE)
            add(HEADING, credits.heading, TEXT_STYLE_BANNER, CTLTEXT_STYLE_CENTER);
        if (credits.category != TEXT_ID_NONE)
            add(CATEGORY, credits.category, TEXT_STYLE_HEADER2, CTLTEXT_STYLE_CENTER);
        add(NAMES, TEXT_ID_EMPTY, TEXT_STYLE_BODY, CTLTEXT_STYLE_CENTER);
        add(LEFT_NAMES, TEXT_ID_EMPTY, TEXT_STYLE_BODY, CTLTEXT_STYLE_RIGHT);
        add(RIGHT_NAMES, TEXT_ID_EMPTY, TEXT_STYLE_BODY, 0);
        DecodeNames();
        FrameRegisterMsg(m_frame, FRAME_MSG_LANGUAGE);
    }
    void OnFrameLanguage(const FrameMsgLanguage&) override { DecodeNames(); }

    void OnFrameTextDecoded(const FrameMsgTextDecoded& decoded) override {
        TArray<std::u16string_view> names;
        for (std::u16string_view rest = decoded.text; !rest.empty();) {
            const size_t end = std::min(rest.find(u';'), rest.size());
            names.Add(rest.substr(0, end));
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
        // A single name needs no columns.
        if (decoded.code == NAMES || (names.Count() == 1 && m_credits.names == TEXT_ID_NONE)) {
            SetLines(NAMES, names, 0, 1);
            if (decoded.code == NAMES) return;
            names.Clear();
        }
        SetLines(LEFT_NAMES, names, 0, 2);
        SetLines(RIGHT_NAMES, names, 1, 2);
    }

    void Arrange(CFrameMargins& margins) override {
        const auto place = [&](uint32_t code, float above, float below) {
            if (!Child(code)) return;
            margins.Shrink(above, FRAME_MARGINS_TOP);
            margins.PlaceRow(Child(code));
            margins.Shrink(below, FRAME_MARGINS_TOP);
        };
        place(HEADING, 64, 16);
        place(CATEGORY, 32, 8);
        if (FrameIsShown(Child(NAMES))) place(NAMES, GAP, GAP);
        if (!FrameIsShown(Child(LEFT_NAMES))) return;
        margins.Shrink(GAP, FRAME_MARGINS_TOP);
        CFrameMargins left = margins, right = margins;
        const float half = margins.GetRect().Width() / 2;
        left.Shrink(half + 2 * GAP, FRAME_MARGINS_RIGHT);
        right.Shrink(half + 2 * GAP, FRAME_MARGINS_LEFT);
        left.PlaceRow(Child(LEFT_NAMES));
        right.PlaceRow(Child(RIGHT_NAMES));
        const float free = std::min(left.GetRect().Height(), right.GetRect().Height());
        margins.Shrink(margins.GetRect().Height() - free + GAP, FRAME_MARGINS_TOP);
    }

private:
    void DecodeNames() const {
        for (const uint32_t code : {NAMES, LEFT_NAMES, RIGHT_NAMES}) FrameShow(Child(code), false);
        if (m_credits.names != TEXT_ID_NONE) FrameDecodeText(m_frame, TextEncodeId(m_credits.names), NAMES);
        if (m_credits.columnNames != TEXT_ID_NONE)
            FrameDecodeText(m_frame, TextEncodeId(m_credits.columnNames), LEFT_NAMES);
    }

    void SetLines(uint32_t code, const TArray<std::u16string_view>& names, size_t first, size_t step) const {
        std::u16string lines;
        for (size_t i = first; i < names.Count(); i += step) (lines += i == first ? u"" : u"\n") += names[i];
        CtlTextSetText(Child(code), lines);
        FrameShow(Child(code), !lines.empty());
    }

    CreditsData m_credits = {};
};

}  // namespace

constinit const TFrameProc<CreditsData> CreditsCategoryProc =
    FrameProcOf<CCreditsCategory>("CreditsCategory");
