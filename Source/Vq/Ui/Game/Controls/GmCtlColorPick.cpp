#include "Vq/Ui/Game/Controls/GmCtlColorPick.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Game/Controls/Assets.h"

namespace {

constexpr TFrameMsg<HGrMaterial> SWATCH_MSG_SET_COLOR;  // null for none

class CSwatch final : public CFrameClass {
    enum : uint32_t { LIGHTS };
    enum : uint32_t { IMAGE_FRAME, IMAGE_FRAME_LIT };
    static constexpr float RESTING_SCALE = 0.85f, AT_REST = 0.002f;

public:
    struct Shared {
        HFrameImageList frames = UiArtCreateImageList(PICTURE_SWATCH_FRAMES);
    };

    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_PUSH_LIKE | CTL_BTN_STYLE_CLICK_ON_PRESS;
        return CtlBtnProc();
    }

    void OnFrameCreate() {
        Create(LIGHTS, UiCtlAnimSelectionProc(), FRAME_STYLE_FILL_PARENT | FRAME_STYLE_HIDDEN);
        FrameIgnoreMouse(Child(LIGHTS));
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) override { Stop(); }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        const bool isChosen = CtlBtnIsChecked(m_frame) || CtlBtnIsPushed(m_frame);
        const bool isLit = isChosen || FrameHasMouseFocus(m_frame) || FrameHasFocus(m_frame);
        if (isChosen != FrameIsShown(Child(LIGHTS))) FrameShow(Child(LIGHTS), isChosen);
        if (std::exchange(m_isLit, isLit) != isLit) FrameSetLayer(m_frame, isLit);
        m_scale.target = isLit ? 1 : RESTING_SCALE;
        if (m_scale.value == m_scale.target) return;
        m_scale.Step(update.seconds);
        if (std::abs(m_scale.value - m_scale.target) < AT_REST) m_scale.value = m_scale.target;
        FrameClearContent(m_frame);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF rect = UiRectGrow(update.frameRect, update.frameRect.Width() * (m_scale.value - 1) / 2);
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && m_color)
            FrameAddMaterial(m_frame, rect, m_color, {1, 1}, {}, FRAME_CONTENT_BACKGROUND);
        if (update.HasLayer(FRAME_CONTENT_DECORATION))
            FrameAddImage(m_frame, rect, FrameGetShared<Shared>().frames,
                          m_isLit ? IMAGE_FRAME_LIT : IMAGE_FRAME, FRAME_CONTENT_DECORATION);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(SWATCH_MSG_SET_COLOR, [&](const HGrMaterial& color) {
            m_color = color;
            FrameClearContent(m_frame);
        });
    }

private:
    HGrMaterial m_color;
    TSpringDamp<float> m_scale{0.075f, RESTING_SCALE, RESTING_SCALE, 0};
    bool m_isLit = false;
};
constinit const TFrameProc<> GmCtlColorSwatchProc = FrameProcOf<CSwatch>("GmCtlColorSwatch");

class CColorPick final : public CFrameClass {
public:
    void OnFrameCreate(const GmCtlColorPickParams& params) {
        ASSERT(params.rows);
        m_params = params;
        for (uint32_t index = 0; index < GetCount(); ++index) Create(index, GmCtlColorSwatchProc());
        SetColors({params.colors, params.selection});
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const uint32_t columns = (GetCount() + m_params.rows - 1) / m_params.rows;
        if (!columns || layout.size.x <= 0 || layout.size.y <= 0) return;
        const float cell = std::min(layout.size.x / static_cast<float>(columns),
                                    layout.size.y / static_cast<float>(m_params.rows));
        for (uint32_t index = 0; index < GetCount(); ++index) {
            const auto column = static_cast<float>(index % columns),
                       row = static_cast<float>(index / columns);
            FrameSetPosSize(Child(index), {column * cell, layout.size.y - (row + 1) * cell}, {cell, cell});
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED, [&] {
            Select(notify.childCode);
            FrameNotify(m_frame, GM_CTL_COLOR_PICK_NOTIFY_PICKED, notify.childCode);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_COLOR_PICK_MSG_GET_SELECTION,
               [&](std::optional<uint32_t>& index) { index = m_params.selection; });
        msg.On(GM_CTL_COLOR_PICK_MSG_SELECT, [&](uint32_t index) { Select(index); });
        msg.On(GM_CTL_COLOR_PICK_MSG_SET_COLORS, [&](const GmCtlColors& colors) { SetColors(colors); });
    }

private:
    uint32_t GetCount() const { return static_cast<uint32_t>(m_params.colors.Count()); }

    void Select(std::optional<uint32_t> selection) {
        ASSERT(!selection || *selection < GetCount());
        m_params.selection = selection;
        for (uint32_t index = 0; index < GetCount(); ++index)
            CtlBtnSetChecked(Child(index), selection == index);
    }

    void SetColors(const GmCtlColors& change) {
        ASSERT(change.colors.size() == GetCount());
        for (uint32_t index = m_params.isFirstNone; index < GetCount(); ++index) {
            const uint32_t color = change.colors[index];
            const HGrTexture swatch = UiArtLoadTexture(PICTURE_SWATCH, GR_TEXTURE_ENABLE_MODIFICATION);
            GrTextureAdjust(swatch, m_params.isGuildPalette
                                        ? ConstColorGuildPackedToAdjust(color)
                                        : ConstItemColorToHsv(static_cast<uint16_t>(color), 0));
            FrameSendMsg(Child(index), SWATCH_MSG_SET_COLOR, UiArtCreateMaterial(swatch, GR_TEXFLAG_FADED));
        }
        Select(change.selection);
    }

    GmCtlColorPickParams m_params;
};

}  // namespace

constinit const TFrameProc<GmCtlColorPickParams> GmCtlColorPickProc =
    FrameProcOf<CColorPick>("GmCtlColorPick");
