#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Pregame/Select/Assets.h"
#include "Vq/Ui/Pregame/Select/IUiCharSelect.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

CodedView GetProfessions(const CharacterSummary& summary) {
    const uint32_t primary = CharDataAppearanceGet(CHAR_APPEARANCE_PROFESSION, summary.appearance);
    const CodedView name = TextEncodeId(primary ? ConstCharGetProfessionName(primary) : TEXT_ID_UNKNOWN);
    if (!summary.secondaryProfession) return name;
    return TextEncodeId(TEXT_PROFESSIONS, name,
                        TextEncodeId(ConstCharGetProfessionName(summary.secondaryProfession)));
}

CodedView GetLocation(const CharacterSummary& summary) {
    if (summary.guildKey != NetGuid{}) return TextEncodeId(TEXT_INFO_LOCATION, TextEncodeId(TEXT_GUILD_HALL));
    if (!summary.mission || summary.mission >= MISSIONS) return {};
    return TextEncodeId(TEXT_INFO_LOCATION, TextEncodeId(ConstMissionGetClientData(summary.mission).name));
}

class CUiChInfo final : public CUiPanel {
    enum : uint32_t { CHAPTER, LEVEL, LOCATION, NAME, PROFESSIONS, UNUSABLE, PLAY_MODE };
    static constexpr uint32_t FIRST_ICON = PLAY_MODE + 1;
    static constexpr uint32_t LINES[] = {NAME, PROFESSIONS, PLAY_MODE, CHAPTER, LEVEL, LOCATION, UNUSABLE};
    // The badges of the summary's two play modes.
    static constexpr EUiModeIcon ICONS[] = {UI_MODE_ICON_FIRST_RULE, UI_MODE_ICON_SECOND_RULE};
    static constexpr Coord2f LEAST_SIZE = {256, 140};
    static constexpr float INDENT = 15;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        for (const uint32_t line : LINES) AddText(line, CodedView());
        FrameSetTextStyle(Child(NAME), TEXT_STYLE_HEADER2);
        for (const EUiModeIcon icon : ICONS)
            FrameSendMsg(Create(FIRST_ICON + icon, UiCtlModeIconProc(icon), FRAME_STYLE_PARENT_LAYOUT),
                         UI_CTL_MODE_ICON_MSG_ENABLE_TIP, true);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CH_INFO_MSG_GET_SUMMARY,
               [&](std::optional<CharacterSummary>& summary) { summary = m_summary; });
        msg.On(UI_CH_INFO_MSG_SHOW, [&](std::u16string_view name) { Show(name); });
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(INDENT, FRAME_MARGINS_LEFT);
        for (const uint32_t line : LINES) {
            if (!FrameIsShown(Child(line))) continue;
            margins.Shrink(GetGap(), FRAME_MARGINS_TOP);
            margins.Place(Child(line), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y);
        }
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameClass::OnFrameLayout(layout);
        PlaceBadges(layout.size.y, [](FrameId badge, const RectF& rect) {
            FrameSetPosSize(badge, {rect.x0, rect.y0}, rect.Size());
        });
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CFrameClass::OnFrameMeasure(available, desired);
        PlaceBadges(0, [&](FrameId, const RectF& rect) { desired.x = std::max(desired.x, rect.x1); });
        desired = {std::max(desired.x, LEAST_SIZE.x), std::max(desired.y, LEAST_SIZE.y)};
    }

    // The panel's art hangs from the top of the screen.
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr float overhang = 36;
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            FrameAddArt(m_frame, UiRectGrow(update.frameRect, {0, 0, 0, overhang}), PICTURE_SELECT_INFO,
                        FRAME_CONTENT_DECORATION);
    }

private:
    float GetGap() const { return FrameGetFontHeight(m_frame) / 2; }

    // They follow the name, and stand on its line.
    template <class Function>
    void PlaceBadges(float panelHeight, Function&& place) const {
        const Coord2f name = FrameMeasureUnbounded(Child(NAME));
        const float size = GetGap() + name.y, bottom = panelHeight - size;
        float left = INDENT + name.x + GetGap();
        for (const EUiModeIcon icon : ICONS) {
            if (!FrameIsShown(Child(FIRST_ICON + icon))) continue;
            place(Child(FIRST_ICON + icon), {left, bottom, left + size, bottom + size});
            left += size;
        }
    }

    void Show(std::u16string_view name) {
        const auto character = NetGameClientFindCharacter(name);
        m_summary = character ? UiSlotsReadSummary(*character) : std::nullopt;
        const CharacterSummary summary = m_summary.value_or(CharacterSummary{});
        const bool isWoman =
            CharDataAppearanceGet(CHAR_APPEARANCE_SEX, summary.appearance) == CHAR_SEX_FEMALE;
        const auto set = [&](uint32_t line, CodedView text, bool isShown) {
            FrameShow(Child(line), isShown);
            CtlTextSetCodedText(Child(line), TextConcatId(text, isWoman ? TEXT_ID_OF_WOMAN : TEXT_ID_OF_MAN));
        };
        const bool isUsable = m_summary.has_value();
        set(NAME, TextEncodeId(TEXT_ID_LITERAL, name), true);
        set(PROFESSIONS, GetProfessions(summary), isUsable);
        set(PLAY_MODE, TextEncodeId(summary.isPvp ? TEXT_INFO_PVP : TEXT_INFO_ADVENTURER), isUsable);
        set(CHAPTER, summary.chapter ? TextEncodeId(ConstChapterGetText2(summary.chapter)) : CodedView{},
            isUsable && !summary.isPvp);
        set(LEVEL, TextEncodeId(TEXT_INFO_LEVEL, summary.level), isUsable);
        set(LOCATION, GetLocation(summary), isUsable);
        set(UNUSABLE, TextEncodeId(TEXT_INFO_UNUSABLE), !isUsable);
        for (size_t mode = 0; mode < std::size(ICONS); ++mode)
            FrameShow(Child(FIRST_ICON + ICONS[mode]), summary.playModes[mode]);
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    std::optional<CharacterSummary> m_summary;
};

}  // namespace

constinit const TFrameProc<> UiChInfoProc = FrameProcOf<CUiChInfo>("UiChInfo");
