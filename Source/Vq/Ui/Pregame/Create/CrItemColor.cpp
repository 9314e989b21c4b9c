// The colours of the new character's armour: a row of swatches for each piece.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlColorPick.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"

namespace {

bool HasHelmColor(const CrContext& context) {
    return context.GetProfession() != CHAR_PROFESSION_WEAVER &&
           context.GetProfession() != CHAR_PROFESSION_CUTLER;
}

class CShowHead final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_BTN_STYLE_CHECK;
        return UiCtlBtnProc(TextEncodeId(TEXT_CREATE_SHOW_HELM));
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(CTL_BTN_MSG_GET_METRICS, [&](CtlBtnMetrics& metrics) {
            metrics = {.markSize = {16, 16}, .markGap = 2};
            Stop();
        });
    }
};
constinit const TFrameProc<> CrShowHeadProc = FrameProcOf<CShowHead>("CrShowHead");

struct PieceParams {
    CrContext* context;
    EItemEquipSlot slot;
};

class CPiece final : public CFrameClass {
    enum : uint32_t { SHOW_HEAD, ICON, COLORS };

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const PieceParams& params) {
        m_context = params.context;
        m_slot = params.slot;
        if (IsHelm()) Create(SHOW_HEAD, CrShowHeadProc(), 0, u"ShowHead");
        FrameIgnoreMouse(Create(ICON, GmCtlItemImageProc({GM_CTL_ITEM_STYLE_NO_BACKGROUND}), 0, u"ItemIcon"));
        Create(COLORS, GmCtlColorPickProc({.colors = m_colors, .rows = 2}), 0, u"Colors");
        FrameRegisterMsg(m_frame, CR_MSG_ITEM_CHANGED, CR_MSG_SEX_CHANGED, CR_MSG_PROFESSION_CHANGED,
                         CR_MSG_FLAGS_CHANGED, UI_MSG_MISSION_GAME_CLOSED);
        Refresh();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SHOW_HEAD, CTL_BTN_NOTIFY_CLICKED, [&] {
            UiPlaySound(SOUND_CARD_SELECT);
            m_context->SetFlags(CREATE_FLAG_SHOW_HELM, CtlBtnIsChecked(Child(SHOW_HEAD)));
        });
        notify.On(COLORS, GM_CTL_COLOR_PICK_NOTIFY_PICKED, [&](uint32_t index) {
            UiPlaySound(SOUND_CARD_SELECT);
            m_context->SetSlotColor(m_slot, m_colors[index]);
            if (IsHelm()) m_context->SetFlags(CREATE_FLAG_SHOW_HELM, true);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CR_MSG_ITEM_CHANGED, [&](EItemEquipSlot slot) {
            if (slot == m_slot) Refresh();
        });
        for (const auto* change : {&CR_MSG_SEX_CHANGED, &CR_MSG_PROFESSION_CHANGED, &CR_MSG_FLAGS_CHANGED})
            msg.On(*change, [&] { Refresh(); });
        msg.On(UI_MSG_MISSION_GAME_CLOSED, [&] { FrameSendMsg(Child(ICON), GM_CTL_ITEM_MSG_SET_ITEM); });
    }

private:
    bool IsHelm() const { return m_slot == ITEM_EQUIP_HELM; }

    void Refresh() const {
        FrameSendMsg(Child(ICON), GM_CTL_ITEM_MSG_SET_ITEM, {m_context->GetSlotEquippedItem(m_slot)});
        for (uint32_t index = 0; index < m_colors.Count(); ++index)
            if (m_colors[index] == m_context->GetSlotColor(m_slot))
                FrameSendMsg(Child(COLORS), GM_CTL_COLOR_PICK_MSG_SELECT, index);
        if (!IsHelm()) return FrameSetForm(m_frame, u"CharCreate-ItemColorPick");
        CtlBtnSetChecked(Child(SHOW_HEAD), m_context->TestFlags(CREATE_FLAG_SHOW_HELM));
        FrameShow(Child(COLORS), HasHelmColor(*m_context));
        FrameSetForm(m_frame, HasHelmColor(*m_context) ? u"CharCreate-ItemColorPickHead"
                                                       : u"CharCreate-ItemColorNoHelmColor");
    }

    CrContext* m_context = nullptr;
    EItemEquipSlot m_slot = {};
    const TArray<uint32_t> m_colors = CrGetStarterColors();
};
constinit const TFrameProc<PieceParams> CrItemColorPieceProc = FrameProcOf<CPiece>("CrItemColorPiece");

// In the order of CREATE_SLOTS.
constexpr struct {
    std::u16string_view name;
    TextId label;
} PIECES[] = {{u"Head", TEXT_CREATE_HEAD},
              {u"Torso", TEXT_CREATE_TORSO},
              {u"Legs", TEXT_CREATE_LEGS},
              {u"Hands", TEXT_CREATE_HANDS},
              {u"Feet", TEXT_CREATE_FEET}};
constexpr uint32_t PIECE_COUNT = std::size(PIECES);

class CrItemColor final : public CFrameClass {
    enum : uint32_t { HEAD, TORSO, FIRST_LABEL = PIECE_COUNT };

public:
    void OnFrameCreate(CrContext* context) {
        m_context = context;
        FrameIgnoreMouse(m_frame);
        for (uint32_t code = 0; code < PIECE_COUNT; ++code) {
            const auto& [name, label] = PIECES[code];
            Create(code, CrItemColorPieceProc({context, CREATE_SLOTS[code]}), 0, name);
            Create(FIRST_LABEL + code, CrLabelProc(TextEncodeId(label)), 0, std::u16string(name) + u"Label");
        }
        FrameRegisterMsg(m_frame, CR_MSG_PROFESSION_CHANGED, FRAME_MSG_MOUSE_FOCUS_CHANGED);
        Reset();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CR_MSG_PROFESSION_CHANGED, [&] { Reset(); });
        msg.On(FRAME_MSG_MOUSE_FOCUS_CHANGED, [&](const FrameMsgMouseFocusChanged& change) {
            if (const auto code = CrFindPointedChild(m_frame, PIECE_COUNT, change)) Highlight(*code);
        });
    }

private:
    void Reset() const {
        FrameSetForm(m_frame, HasHelmColor(*m_context) ? u"CharCreate-ItemColorGroup"
                                                       : u"CharCreate-ItemColorGroupNoHelmColor");
        Highlight(m_context->GetProfession() == CHAR_PROFESSION_WEAVER ? TORSO : HEAD);
    }

    void Highlight(uint32_t lit) const {
        constexpr float FADE_SECONDS = 0.25f;
        for (uint32_t code = 0; code < PIECE_COUNT; ++code)
            FrameFadeOpacity(Child(code), code == lit ? CR_RESTING_OPACITY : 1,
                             code == lit ? 1 : CR_RESTING_OPACITY, FADE_SECONDS);
    }

    CrContext* m_context = nullptr;
};

}  // namespace

constinit const CrPanelProc CrItemColorProc = FrameProcOf<CrItemColor>("CrItemColor");
