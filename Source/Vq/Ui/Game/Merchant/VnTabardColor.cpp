#include "Base/Rtl/Random.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlColorPick.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnTabardPickers.h"

namespace {

class CTabardColor final : public CUiPanel {
    enum : uint32_t { BACKGROUND, EMBLEM, PATTERN, PARTS, BRIGHTNESS = PARTS, PALETTE };
    static constexpr GuildColor FIRST = {0, COLOR_COUNT_GUILD_BRIGHTNESS / 2};

public:
    void OnFrameCreate() {
        const auto addPart = [&](uint32_t part, TextId text, std::u16string_view name, uint32_t style = 0) {
            return Create(part, UiCtlBtnProc(TextEncodeId(text)), CTL_BTN_STYLE_RADIO | style, name);
        };
        CtlBtnSetChecked(addPart(EMBLEM, TEXT_VN_TABARD_EMBLEM, u"BtnEmblem", CTL_BTN_STYLE_GROUP), true);
        addPart(BACKGROUND, TEXT_VN_TABARD_BACKGROUND, u"BtnBackground");
        addPart(PATTERN, TEXT_VN_TABARD_PATTERN, u"BtnPattern");
        Create(PALETTE, GmCtlColorPickProc({.colors = GetPalette(), .isGuildPalette = true, .rows = 4}), 0,
               u"ColorPick");
        Create(BRIGHTNESS, UiCtlSliderProc({0, COLOR_COUNT_GUILD_BRIGHTNESS - 1}), 0, u"Brightness");
        FrameSetForm(m_frame, u"VnGuildTabardColor");
        ShowPart();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t part : {BACKGROUND, EMBLEM, PATTERN})
            notify.On(part, CTL_BTN_NOTIFY_CLICKED, [&] {
                m_part = part;
                ShowPart();
            });
        notify.On(PALETTE, GM_CTL_COLOR_PICK_NOTIFY_PICKED, [&](uint32_t color) {
            m_colors[m_part].colorId = color;
            FrameNotify(m_frame, TABARD_PICKER_NOTIFY_CHANGED);
        });
        for (const auto* change : {&CTL_SLIDER_NOTIFY_CHANGED, &CTL_SLIDER_NOTIFY_RELEASED})
            notify.On(BRIGHTNESS, *change, [&](int32_t brightness) {
                if (std::exchange(m_colors[m_part].brightness, uint32_t(brightness)) == uint32_t(brightness))
                    return;
                ShowPalette();
                FrameNotify(m_frame, TABARD_PICKER_NOTIFY_CHANGED);
            });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(TABARD_PICKER_MSG_RANDOMIZE, [&] {
            for (GuildColor& color : m_colors) {
                color.brightness = RandomGetUnsigned() % COLOR_COUNT_GUILD_BRIGHTNESS;
                color.colorId = RandomGetUnsigned() % COLOR_COUNT_GUILD;
            }
            ShowPart();
        });
        msg.On(TABARD_PICKER_MSG_APPLY, [&](const GuildTabard& before, GuildTabard& tabard) {
            tabard = before;
            tabard.backgroundColor = ConstColorGuildPack(m_colors[BACKGROUND]);
            tabard.emblemColor = ConstColorGuildPack(m_colors[EMBLEM]);
            tabard.patternColor = ConstColorGuildPack(m_colors[PATTERN]);
        });
        msg.On(TABARD_PICKER_MSG_SHOW, [&](const GuildTabard& tabard) {
            m_colors[BACKGROUND] = ConstColorGuildUnpackByte(tabard.backgroundColor);
            m_colors[EMBLEM] = ConstColorGuildUnpackByte(tabard.emblemColor);
            m_colors[PATTERN] = ConstColorGuildUnpackByte(tabard.patternColor);
            ShowPart();
        });
    }

private:
    void ShowPart() const {
        CtlSliderSetValue(Child(BRIGHTNESS), static_cast<int32_t>(m_colors[m_part].brightness));
        ShowPalette();
    }
    void ShowPalette() const {
        FrameSendMsg(Child(PALETTE), GM_CTL_COLOR_PICK_MSG_SET_COLORS,
                     {GetPalette(), m_colors[m_part].colorId});
    }
    // All colours, as bright as the one that is being changed.
    TArray<uint32_t> GetPalette() const {
        TArray<uint32_t> colors;
        for (uint32_t color = 0; color < COLOR_COUNT_GUILD; ++color)
            colors.Add(ConstColorGuildPack({color, m_colors[m_part].brightness}));
        return colors;
    }

    std::array<GuildColor, PARTS> m_colors = {FIRST, FIRST, FIRST};
    uint32_t m_part = EMBLEM;
};

}  // namespace

constinit const TFrameProc<> VnTabardColorProc = FrameProcOf<CTabardColor>("VnGuildTabardColor");
