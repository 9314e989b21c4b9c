#include "Vq/Ui/Game/Credits/CreditsCategory.h"

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Vq/Ui/Controls/UiPanel.h"

namespace {

class CName final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlTextProc(); }
    void OnFrameCreate(const std::u16string& name) {
        CtlTextSetFontFlags(m_frame, GR_FONT_FLAG_GLOW);
        CtlTextSetText(m_frame, name);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {4, 4, 4, 4}; }
};
constinit const TFrameProc<std::u16string> NameProc = FrameProcOf<CName>("CreditsName");

class CCreditsCategory final : public CUiPanel {
    enum { HEADING, CATEGORY, NAMES, LEFT_NAMES, RIGHT_NAMES };

public:
    void OnFrameCreate(const CreditsData& credits) {
        m_credits = credits;
        FrameIgnoreMouse(m_frame);
        const auto add = [&](uint32_t code, TextId text, int32_t textStyle) {
            if (text != TEXT_ID_NONE)
                AddText(
                    code, text,
                    {.textStyle = textStyle, .fontFlags = GR_FONT_FLAG_GLOW, .styles = CTLTEXT_STYLE_CENTER});
        };
        add(HEADING, credits.heading, TEXT_STYLE_BANNER_SUB);
        add(CATEGORY, credits.category, TEXT_STYLE_HEADER2);
        for (const uint32_t code : {NAMES, LEFT_NAMES, RIGHT_NAMES})
            FrameIgnoreMouse(Create(code, CtlFrameListProc(), FRAME_STYLE_MEASURED));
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
        if (decoded.code == NAMES) return List(NAMES, names, 0, 1);
        if (m_credits.names == TEXT_ID_NONE) {
            // A single name needs no columns.
            const bool isAlone = names.Count() == 1;
            List(NAMES, isAlone ? names : TArray<std::u16string_view>(), 0, 1);
            if (isAlone) names.Clear();
        }
        List(LEFT_NAMES, names, 0, 2);
        List(RIGHT_NAMES, names, 1, 2);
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
        margins.PlaceRow(Child(NAMES));
        CFrameMargins left = margins, right = margins;
        const float half = margins.GetRect().Width() / 2;
        left.Shrink(half, FRAME_MARGINS_RIGHT);
        right.Shrink(half, FRAME_MARGINS_LEFT);
        left.PlaceRow(Child(LEFT_NAMES));
        right.PlaceRow(Child(RIGHT_NAMES));
        const float free = std::min(left.GetRect().Height(), right.GetRect().Height());
        margins.Shrink(margins.GetRect().Height() - free, FRAME_MARGINS_TOP);
    }

private:
    void DecodeNames() const {
        if (m_credits.names != TEXT_ID_NONE) FrameDecodeText(m_frame, TextEncodeId(m_credits.names), NAMES);
        if (m_credits.columnNames != TEXT_ID_NONE)
            FrameDecodeText(m_frame, TextEncodeId(m_credits.columnNames), LEFT_NAMES);
    }

    void List(uint32_t code, const TArray<std::u16string_view>& names, size_t first, size_t step) const {
        const uint32_t style = code == NAMES        ? CTLTEXT_STYLE_CENTER
                               : code == LEFT_NAMES ? CTLTEXT_STYLE_RIGHT
                                                    : 0;
        CtlFrameListClear(Child(code));
        for (size_t i = first; i < names.Count(); i += step)
            CtlFrameListAddItem(Child(code), style, static_cast<uint32_t>(i),
                                NameProc(std::u16string(names[i])));
    }

    CreditsData m_credits = {};
};

}  // namespace

constinit const TFrameProc<CreditsData> CreditsCategoryProc =
    FrameProcOf<CCreditsCategory>("CreditsCategory");
