#include "Vq/Ui/Game/Looks/StylistPicker.h"

#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Doll/Assets.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Looks/StylistLook.h"

namespace {

constexpr float OPTION_SIZE = 84;

constexpr TFrameMsg<bool> STYLIST_OPTION_MSG_SET_SELECTED{98};

// Is put over the doll.
class COptionFrame final : public CFrameClass {
public:
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_TOP))
            FrameAddArtFrameThirds(m_frame, update.frameRect,
                                   m_isSelected ? PICTURE_DOLL_SELECTED : PICTURE_PANEL_OUTLINE,
                                   FRAME_CONTENT_TOP);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STYLIST_OPTION_MSG_SET_SELECTED, [&](bool isSelected) {
            if (std::exchange(m_isSelected, isSelected) != isSelected) FrameClearContent(m_frame);
        });
    }

private:
    bool m_isSelected = false;
};
constinit const TFrameProc<> GmStylistOptionFrameProc = FrameProcOf<COptionFrame>("GmStylistOptionFrame");

class COption final : public CFrameClass {
    enum { FRAME };
    static constexpr uint32_t GROUND = 0xFF100060, GROUND_SELECTED = 0xFFF0D050;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= DOLL_STYLE_BACKGROUND | DOLL_STYLE_TEXTURE_RES;
        return GmDollProc();
    }

    void OnFrameCreate() {
        SendToBase(DOLL_MSG_SET_INTERACTION, {.isRotatable = false});
        SendToBase(DOLL_MSG_SET_BACKGROUND_COLOR, {GROUND, true});
        SendToBase(DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
        // The wheel scrolls the row.
        FrameSetMouseFlags(m_frame, 0, ~FRAME_MOUSE_FLAGS_DEFAULT);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameSetLayer(FrameIgnoreMouse(Create(FRAME, GmStylistOptionFrameProc(), FRAME_STYLE_FILL_PARENT)),
                      1);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STYLIST_OPTION_MSG_SET_SELECTED, [&](bool isSelected) {
            SendToBase(DOLL_MSG_SET_BACKGROUND_COLOR, {isSelected ? GROUND_SELECTED : GROUND});
            FrameSendMsg(Child(FRAME), STYLIST_OPTION_MSG_SET_SELECTED, isSelected);
        });
    }
};
constinit const TFrameProc<> GmStylistOptionProc = FrameProcOf<COption>("GmStylistOption");

class CPicker final : public CFrameClass {
    enum { ICONS };

public:
    void OnFrameCreate(ECharAppearance slot) {
        m_slot = slot;
        const FrameId icons = Create(ICONS, UiCtlViewProc({0, CtlFrameListProc()}),
                                     CTL_VIEW_STYLE_SCROLL_ON_BOTTOM | FRAME_STYLE_FILL_PARENT, u"Icons");
        CtlFrameListSetLayoutHandler(
            icons, [](std::span<const FrameId> options, const FrameMsgLayout& layout) {
                for (size_t i = 0; i < options.size(); ++i)
                    FrameSetPosSize(options[i],
                                    {static_cast<float>(i) * OPTION_SIZE, layout.size.y - OPTION_SIZE},
                                    {OPTION_SIZE, OPTION_SIZE});
            });
        CtlFrameListSetMeasureHandler(icons, [](std::span<const FrameId> options, Coord2f) {
            return Coord2f{static_cast<float>(options.size()) * OPTION_SIZE, OPTION_SIZE};
        });
        CtlViewSetScrollStep(icons, static_cast<int32_t>(OPTION_SIZE));
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameUpdate(const FrameMsgUpdate&) override {
        if (!FrameIsVisible(m_frame)) return;
        if (std::exchange(m_mustScroll, false)) {
            const float x = static_cast<float>(m_selected) * OPTION_SIZE;
            CtlViewScrollToRect(Child(ICONS), {x, 0, x + OPTION_SIZE, OPTION_SIZE});
        }
        bool hasBuilt = false;
        for (uint32_t i = 0; i < m_shownWords.Count(); ++i) {
            const FrameId option = GetOption(i);
            const RectF seen = FrameGetClientRect(option);
            const uint32_t word = seen.x1 > seen.x0 ? GetWord(i) : 0;
            if (m_shownWords[i] == word || (word && std::exchange(hasBuilt, true))) continue;
            m_shownWords[i] = word;
            if (word)
                FrameSendMsg(option, DOLL_MSG_SET_APPEARANCE, word);
            else
                FrameSendMsg(option, DOLL_MSG_SET_COMPOSITE);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ICONS, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& option) {
            option.On(option.childCode, DOLL_NOTIFY_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) {
                if (mouse.button == MOUSE_LEFT) FrameNotify(m_frame, STYLIST_NOTIFY_CHOSEN, option.childCode);
            });
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STYLIST_PICKER_MSG_SET_BASE, [&](uint32_t word) { SetBase(word); });
        msg.On(STYLIST_PICKER_MSG_SELECT, [&](uint32_t selected) {
            Mark(m_selected, false);
            m_selected = selected;
            Mark(m_selected, true);
            m_mustScroll = true;
        });
    }

private:
    FrameId GetOption(uint32_t option) const { return CtlFrameListGetItemFrameId(Child(ICONS), option); }
    uint32_t GetWord(uint32_t option) const { return StylistChoose(m_base, m_slot, option); }

    void Mark(uint32_t option, bool isSelected) const {
        if (option < m_shownWords.Count())
            FrameSendMsg(GetOption(option), STYLIST_OPTION_MSG_SET_SELECTED, isSelected);
    }

    void SetBase(uint32_t word) {
        m_base = m_slot == CHAR_APPEARANCE_HAIR_COLOR ? StylistShowHairColor(word) : word;
        const uint32_t count = StylistGetCount(word, m_slot);
        for (uint32_t i = count; i < m_shownWords.Count(); ++i) CtlFrameListDeleteItem(Child(ICONS), i);
        for (auto i = static_cast<uint32_t>(m_shownWords.Count()); i < count; ++i)
            CtlFrameListAddItem(Child(ICONS), 0, i, GmStylistOptionProc());
        m_shownWords.SetCount(count);
        Mark(m_selected, true);
    }

    ECharAppearance m_slot = {};
    uint32_t m_base = 0, m_selected = 0;
    TArray<uint32_t> m_shownWords;  // 0 where there is no doll
    bool m_mustScroll = false;
};

}  // namespace

constinit const TFrameProc<ECharAppearance> GmStylistPickerProc = FrameProcOf<CPicker>("GmStylistPicker");
