#include "Vq/Const/ConstColor.h"
#include "Vq/Ui/Controls/IUiBar.h"

namespace {

using namespace UiBar;

class CStatBar final : public CSkinnedBar {
    static constexpr uint32_t LAYER_FRAME = FRAME_CONTENT_TEXT, LAYER_TEXT = FRAME_CONTENT_SELECTION;

public:
    struct Shared {
        static FillSource Load(const PictureAsset& picture) { return LoadFill(picture, 5, 4); }
        Shared() {
            for (uint32_t team = 0; team <= CONST_COLOR_TEAM_NEUTRAL; ++team) {
                const HGrTexture texture =
                    UiArtLoadTexture(PICTURE_STAT_TEAM, GR_TEXTURE_ENABLE_MODIFICATION);
                GrTextureAdjust(texture, ConstColorGetAgentColorRecord(team));
                teams[team] = limit;
                teams[team].material = UiArtCreateMaterial(texture);
            }
        }

        FillSource skins[UI_CTL_PROGRESS_STAT_SKINS] = {
            Load(PICTURE_STAT_BLEEDING), Load(PICTURE_STAT_HEXED),      Load(PICTURE_STAT_DISABLED),
            Load(PICTURE_STAT_ENERGY),   Load(PICTURE_STAT_EXPERIENCE), Load(PICTURE_STAT_HEALTH),
            Load(PICTURE_STAT_STANDING), Load(PICTURE_STAT_POISONED),   Load(PICTURE_STAT_BLANK)};
        FillSource limit = Load(PICTURE_STAT_LIMIT);
        FillSource teams[CONST_COLOR_TEAM_NEUTRAL + 1];
    };

    CStatBar() { m_textLayers = FrameContentMask(LAYER_TEXT); }

    void OnFrameGetInsets(FrameInsets& insets) override {
        if (!HasStyle(UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME)) Answer(insets, {2, 2, 2, 2});
    }
    void OnMessage(FrameMsg& msg) override {
        CBar::OnMessage(msg);
        const auto onSet = [&](const auto& message, auto& member, uint32_t layer) {
            msg.On(message, [&](const std::decay_t<decltype(member)>& value) {
                if (std::exchange(member, value) != value) Redraw(FrameContentMask(layer));
            });
        };
        onSet(UI_CTL_PROGRESS_STAT_MSG_SET_HOVERED, m_isHovered, FRAME_CONTENT_TOP);
        onSet(UI_CTL_PROGRESS_STAT_MSG_SET_SELECTED, m_isSelected, FRAME_CONTENT_TOP);
        onSet(UI_CTL_PROGRESS_STAT_MSG_SET_LIMIT, m_limit, LAYER_OVERLAY);
        onSet(UI_CTL_PROGRESS_MSG_SET_RATE, m_rate, LAYER_TEXT);
        msg.On(UI_CTL_PROGRESS_STAT_MSG_SET_SKIN, [&](EUiStatSkin skin) { Choose(skin, m_team); });
        msg.On(UI_CTL_PROGRESS_STAT_MSG_SET_TEAM,
               [&](std::optional<uint32_t> team) { Choose(m_skin, team); });
    }

private:
    void Choose(EUiStatSkin skin, std::optional<uint32_t> team) {
        ASSERT(skin <= UI_CTL_PROGRESS_STAT_SKINS);
        m_skin = skin;
        m_team = team;
        const Shared& shared = FrameGetShared<Shared>();
        const FillSource* source = nullptr;
        if (team && skin == UI_STAT_SKIN_HEALTH)
            source = &shared.teams[std::min(*team, CONST_COLOR_TEAM_NEUTRAL)];
        if (!team && skin < UI_CTL_PROGRESS_STAT_SKINS) source = &shared.skins[skin];
        SetSource(source, HasStyle(UI_CTL_PROGRESS_STAT_STYLE_FAINT) ? 0 : 0.2f);
    }

    void Draw(const CtlProgressDraw& draw) override {
        if (draw.HasLayer(LAYER_FILL)) AddFill(m_source, draw.GetFraction(), LAYER_FILL);
        if (draw.HasLayer(LAYER_OVERLAY)) DrawOverlay(draw);
        if (draw.HasLayer(LAYER_FRAME)) DrawFrame();
        if (draw.HasLayer(LAYER_TEXT)) DrawText(draw);
        if (draw.HasLayer(FRAME_CONTENT_TOP) && (m_isHovered || m_isSelected))
            AddFrame(!m_isSelected ? PICTURE_STAT_HOVERED
                     : m_isHovered ? PICTURE_STAT_BOTH
                                   : PICTURE_STAT_SELECTED,
                     {2, 2, 2, 2}, FRAME_CONTENT_TOP);
    }

    void DrawOverlay(const CtlProgressDraw& draw) {
        m_showsLimit = m_limit && *m_limit < draw.max;
        if (m_showsLimit)
            AddFill(&FrameGetShared<Shared>().limit,
                    static_cast<float>(*m_limit) / static_cast<float>(draw.max), LAYER_OVERLAY);
        else if (IsFading())
            AddFill(m_previous, draw.GetFraction(), LAYER_OVERLAY);
    }

    void DrawFrame() {
        if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_THIN_FRAME))
            AddFrame(PICTURE_STAT_FRAME_THIN, {2, 2, 2, 2}, LAYER_FRAME);
        else if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_OPEN_RIGHT))
            AddFrame(PICTURE_STAT_FRAME_OPEN_RIGHT, {7, 2, 0, 2}, LAYER_FRAME);
        else if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_OPEN_LEFT))
            AddFrame(PICTURE_STAT_FRAME_OPEN_LEFT, {0, 2, 7, 2}, LAYER_FRAME);
        else
            AddFrame(PICTURE_STAT_FRAME, {7, 2, 7, 2}, LAYER_FRAME);
    }

    void DrawText(const CtlProgressDraw& draw) {
        constexpr float anyWidth = 5000;
        const bool isForced = HasStyle(UI_CTL_PROGRESS_STAT_STYLE_ALWAYS_TEXT);
        const bool showsText = !draw.text.empty() && (isForced || HasRoomForText());
        // The arrows keep clear of the widest text so far. Otherwise they would jump with every digit.
        if (showsText)
            m_textWidth = std::max(m_textWidth,
                                   AddText(draw, isForced ? anyWidth : 0, GR_FONT_FLAG_SHADOW, LAYER_TEXT));
        AddArrows(m_rate, showsText ? m_textWidth : 0, LAYER_TEXT);
    }

    uint32_t GetColor(uint32_t layer) const override {
        if (HasStyle(UI_CTL_PROGRESS_STAT_STYLE_FAINT)) return 0x3CFFFFFF;
        return layer == LAYER_OVERLAY && !m_showsLimit ? White(GetPreviousOpacity()) : UI_COLOR_WHITE;
    }

    EUiStatSkin m_skin = UI_CTL_PROGRESS_STAT_SKINS;
    std::optional<uint32_t> m_team, m_limit;
    int32_t m_rate = 0;
    float m_textWidth = 0;
    bool m_isHovered = false, m_isSelected = false, m_showsLimit = false;
};

}  // namespace

constinit const TFrameProc<> UiCtlProgressStatProc = FrameProcOf<CStatBar>("UiCtlProgressStat");
