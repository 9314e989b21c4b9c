#include "Base/Rtl/Random.h"
#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnTabardPickers.h"

namespace {

constexpr uint32_t EMBLEMS = ConstGuildGetValidEmblemCount();
constexpr float CELL = 64;

class CEmblem final : public CFrameClass {
    enum : uint32_t { IMAGE_RIM, IMAGE_CHOSEN, IMAGE_GROUND };

public:
    static FrameRecipe Base(uint32_t, uint32_t& styles) {
        styles |= CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_PUSH_LIKE | CTL_BTN_STYLE_CLICK_ON_PRESS;
        return CtlBtnProc();
    }

    void OnFrameCreate(uint32_t emblem) { m_emblem = emblem; }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) override { Stop(); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const auto add = [&](uint32_t image, uint32_t layer) {
            if (update.HasLayer(layer))
                FrameAddImage(m_frame, update.frameRect, UiArtGetImages<PICTURE_VN_EMBLEM_CELL>(), image,
                              layer);
        };
        add(IMAGE_GROUND, FRAME_CONTENT_BACKGROUND);
        if (CtlBtnIsChecked(m_frame)) add(IMAGE_CHOSEN, FRAME_CONTENT_IMAGE);
        add(IMAGE_RIM, FRAME_CONTENT_TOP);
        const FileId file = ConstGuildGetEmblem(m_emblem);
        if (!file || !update.HasLayer(FRAME_CONTENT_CLIENT)) return;
        if (!m_material) m_material = CreateMaterial(file);
        // A cape's textures lie on their side.
        const HGrModel model = FrameAddMaterial(m_frame, CtlProgressRotateRect(update.frameRect), m_material,
                                                {1, 1}, {}, FRAME_CONTENT_CLIENT);
        CtlProgressRotateModels({&model, 1});
    }

private:
    static HGrMaterial CreateMaterial(FileId file) {
        const HGrTexture texture = GrTextureCreateFromFile(file, GR_TEXTURE_ENABLE_MODIFICATION);
        GrTextureUnpack(texture);
        GrTextureAdjust(texture,
                        ConstColorGuildUnpack({COLOR_COUNT_GUILD - 1, COLOR_COUNT_GUILD_BRIGHTNESS - 1}));
        return GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP}},
                                GR_MATERIAL_INTERFACE);
    }

    uint32_t m_emblem = 0;
    HGrMaterial m_material;  // made when it is first seen
};
constinit const TFrameProc<uint32_t> VnTabardEmblemItemProc = FrameProcOf<CEmblem>("VnTabardEmblemItem");

// All emblems in two rows. Their numbers are their child codes.
class CEmblems final : public CFrameClass {
    static constexpr uint32_t COLUMNS = EMBLEMS / 2;
    static_assert(EMBLEMS % 2 == 0);

public:
    static float GetLeft(uint32_t emblem) { return CELL * static_cast<float>(emblem % COLUMNS); }

    void OnFrameCreate() {
        for (uint32_t emblem = 0; emblem < EMBLEMS; ++emblem)
            Create(emblem, VnTabardEmblemItemProc(emblem), emblem ? 0 : CTL_BTN_STYLE_GROUP);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {CELL * COLUMNS, 2 * CELL}; }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (uint32_t emblem = 0; emblem < EMBLEMS; ++emblem) {
            const float fromTop = emblem < COLUMNS ? CELL : 2 * CELL;
            FrameSetPosSize(Child(emblem), {GetLeft(emblem), layout.size.y - fromTop}, {CELL, CELL});
        }
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, EMBLEMS_NOTIFY_PICKED, notify.childCode); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(EMBLEMS_MSG_SELECT, [&](uint32_t selected) {
            for (uint32_t emblem = 0; emblem < EMBLEMS; ++emblem)
                CtlBtnSetChecked(Child(emblem), emblem == selected);
        });
    }

    static constexpr TFrameNotify<uint32_t> EMBLEMS_NOTIFY_PICKED{};
    static constexpr TFrameMsg<uint32_t> EMBLEMS_MSG_SELECT{};
};
constinit const TFrameProc<> VnTabardEmblemsProc = FrameProcOf<CEmblems>("VnTabardEmblems");

class CTabardEmblem final : public CUiPanel {
    enum { VIEW };

public:
    void OnFrameCreate() {
        Create(VIEW, UiCtlViewProc({0, VnTabardEmblemsProc()}), CTL_VIEW_STYLE_SCROLL_ON_BOTTOM, u"Emblems");
        FrameSetForm(m_frame, u"VnGuildTabardEmblem");
        Select(0);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(VIEW, CEmblems::EMBLEMS_NOTIFY_PICKED, [&](uint32_t emblem) {
            m_emblem = emblem;
            FrameNotify(m_frame, TABARD_PICKER_NOTIFY_CHANGED);
        });
        // How far the view can scroll is known only now.
        notify.On(VIEW, CTL_VIEW_NOTIFY_PAGE_SIZE, [&](const CtlViewPageSize&) { ShowSelected(); });
    }

    void OnMessage(FrameMsg& msg) override {
        // Never picks the same emblem again.
        msg.On(TABARD_PICKER_MSG_RANDOMIZE, [&] {
            const uint32_t emblem = RandomGetUnsigned() % EMBLEMS;
            Select(emblem == m_emblem ? (emblem + 1) % EMBLEMS : emblem);
        });
        msg.On(TABARD_PICKER_MSG_APPLY, [&](const GuildTabard& before, GuildTabard& tabard) {
            tabard = before;
            tabard.emblem = m_emblem;
        });
        msg.On(TABARD_PICKER_MSG_SHOW, [&](const GuildTabard& tabard) { Select(tabard.emblem); });
    }

private:
    // A guild may keep an emblem that isn't offered. None is marked then.
    void Select(uint32_t emblem) {
        m_emblem = emblem;
        FrameSendMsg(Child(VIEW), CEmblems::EMBLEMS_MSG_SELECT, emblem);
        ShowSelected();
    }
    void ShowSelected() const {
        if (m_emblem < EMBLEMS)
            FrameSendMsg(Child(VIEW), CTL_VIEW_MSG_SET_SCROLL_POS_H,
                         static_cast<int32_t>(CEmblems::GetLeft(m_emblem)));
    }

    uint32_t m_emblem = 0;
};

}  // namespace

constinit const TFrameProc<> VnTabardEmblemProc = FrameProcOf<CTabardEmblem>("VnGuildTabardEmblem");
