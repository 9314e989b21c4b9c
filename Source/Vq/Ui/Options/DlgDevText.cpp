// The developers' window that shows the text styles.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/Options.h"

namespace {

using Name = std::u16string_view;
constexpr Name STYLE_NAMES[] = {u"BODY",       u"BODY_EMPHASIS",    u"BODY_DEEMPHASIS",
                                u"CONTROL",    u"CONTROL_DISABLED", u"CONTROL_HIGHLIGHT",
                                u"TITLEBAR",   u"HEADER_1",         u"HEADER_2",
                                u"BANNER_SUB", u"BANNER",           u"CINECAPTION"};
constexpr Name FONT_NAMES[] = {u"BODY",     u"BODY_EMPHASIS", u"TITLEBAR",   u"HEADER_1",
                               u"HEADER_2", u"CINECAPTION",   u"BANNER_SUB", u"BANNER"};
// Names of the font flags, by bit.
constexpr Name EFFECT_NAMES[] = {u"Bold",           u"Hotkey",      u"Inverse",   u"Outline",  u"Shadow",
                                 u"Shadow Inverse", u"Shadow Soft", u"Strikeout", u"Underline"};
constexpr Name COLOR_NAMES[] = {u"@CinName",   u"@ItemCommon", u"@ItemEnhance", u"@ItemUncommon",
                                u"@ItemRare",  u"@ItemUnique", u"@ItemDull",    u"@ItemBasic",
                                u"@ItemBonus", u"@ItemAssign", u"@ItemCustom",  u"@ItemRestrict",
                                u"@Label",     u"@Quest",      u"@Warning"};
constexpr uint32_t COLOR_DESCRIPTION = 0xFFC7F0FE;

Name GetName(std::span<const Name> names, size_t index) { return index < names.size() ? names[index] : u"?"; }

std::u16string ListEffects(uint32_t flags) {
    std::u16string list;
    for (size_t bit = 0; bit <= std::size(EFFECT_NAMES); ++bit) {
        // One question mark stands for all unknown bits.
        const bool isSet = bit < std::size(EFFECT_NAMES) ? flags >> bit & 1 : flags >> bit;
        if (isSet) list.append(list.empty() ? u" (" : u", ").append(GetName(EFFECT_NAMES, bit));
    }
    return list.empty() ? list : list + u")";
}

class CDevTextWindow final : public CUiPanel {
    enum { LIST };

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE | UI_CTL_DLG_TITLE | UI_CTL_DLG_SIZE_X |
                                        UI_CTL_DLG_SIZE_Y);
    }

    void OnFrameCreate() {
        const auto literal = [](Name text) { return TextEncodeId(TEXT_ID_LITERAL, text); };
        const FrameId list = AddList(LIST, FRAME_STYLE_FILL_PARENT);
        uint32_t code = 0;
        const auto add = [&](const FrameRecipe& item) { return CtlFrameListAddItem(list, 0, code++, item); };
        for (uint32_t index = 0; index < TEXT_STYLES; ++index) {
            const ConstTxtStyle& style = ConstTxtStyleGet(index);
            FrameSetTextStyle(add(CtlTextProc(TextEncodeId(TEXT_STYLE_SAMPLE))), style.id);
            const std::u16string description = DlgDevTextDescribe(style, FrameGetTextStyleHeight(style.id));
            CtlTextSetColor(add(CtlTextProc(literal(description))), COLOR_DESCRIPTION);
        }
        for (const Name name : COLOR_NAMES)
            FrameSetTextStyle(add(CtlTextMlProc(TextEncodeId(
                                  TEXT_ID_LITERAL, TextMarkup(StrPrintf(u"<c=%s>%s</c>", name, name))))),
                              TEXT_STYLE_BANNER_SUB);
        FrameSetTitle(m_frame, literal(u"DlgDevText"));
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(LIST), available);
    }
};

}  // namespace

std::u16string DlgDevTextDescribe(const ConstTxtStyle& style, float height) {
    const auto [r, g, b] = style.color;
    std::u16string text = StrPrintf(u"    * Style: %s (%d)\n    * Font: %s (%d)\n",
                                    GetName(STYLE_NAMES, static_cast<size_t>(style.id)), style.id,
                                    GetName(FONT_NAMES, style.font), style.font);
    StrAppendf(text, u"    * Effects: %#x%s\n", style.flags, ListEffects(style.flags));
    StrAppendf(text, u"    * Color (RGB): 0x%02X%02X%02X (%u, %u, %u)\n", r, g, b, r, g, b);
    StrAppendf(text, u"    * Height: %.1f\n\n", height);
    return text;
}

constinit const TFrameProc<> DlgDevTextProc = FrameProcOf<CDevTextWindow>("DlgDevText");
