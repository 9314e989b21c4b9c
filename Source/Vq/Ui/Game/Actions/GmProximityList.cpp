#include "Vq/Ui/Game/Actions/GmProximityList.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Actions/Assets.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Panels/GmActionMsg.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"

namespace {

constexpr float ROW_HEIGHT = 28.8f, ICON_SIZE = 24, GLYPH_SIZE = 28;
constexpr TFrameMsg<bool> ENTRY_MSG_HIGHLIGHT;

FrameRecipe MakeIcon(const UiProximity& entry) {
    if (entry.action == WORLD_ACTION_PICK_UP)
        return GmCtlItemImageProc({GM_CTL_ITEM_STYLE_NO_BACKGROUND, {AvItemGetItemId(entry.agent)}});
    return CtlImageListProc({entry.action == WORLD_ACTION_TALK ? UiArtGetImages<PICTURE_NEARBY_TALK>()
                                                               : UiArtGetImages<PICTURE_NEARBY_GADGET>(),
                             0});
}

class CEntry final : public CFrameClass {
    enum { ICON, NAME };

public:
    void OnFrameCreate(const UiProximity& entry) {
        FrameIgnoreMouse(m_frame);
        FrameSetTextStyle(m_frame, TEXT_STYLE_HEADER1);
        Create(ICON, MakeIcon(entry));
        GmSend(GmCreate(m_frame, NAME, GmPanelsGet().agentName()), GM_MSG_SET_AGENT, entry.agent);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {std::max(available.x, ICON_SIZE), ROW_HEIGHT};
    }
    // The first place is left for the button's glyph.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float bottom = (layout.size.y - ICON_SIZE) / 2;
        FrameSetPosSize(Child(ICON), {ICON_SIZE, bottom}, {ICON_SIZE, ICON_SIZE});
        if (Child(NAME))
            FrameSetPosSize(Child(NAME), {2 * ICON_SIZE, bottom},
                            {std::max(layout.size.x - 2 * ICON_SIZE, 1.0f), ICON_SIZE});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, {9.6f, 0, update.size.x + 9.6f, update.size.y}, PICTURE_NEARBY_GROUND,
                        FRAME_CONTENT_BACKGROUND);
        if (!m_isHighlighted || !update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        const float bottom = (update.size.y - ICON_SIZE) / 2;
        if (const auto glyph = UiInputGetCommandGlyph(UI_KEY_NEARBY_ACT))
            FrameAddImage(m_frame, {0, bottom, ICON_SIZE, bottom + ICON_SIZE}, glyph->list, glyph->image,
                          FRAME_CONTENT_IMAGE);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ENTRY_MSG_HIGHLIGHT, [&](bool isOn) {
            m_isHighlighted = isOn;
            FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_IMAGE));
        });
    }

private:
    bool m_isHighlighted = false;
};
constinit const TFrameProc<UiProximity> GmProximityEntryProc = FrameProcOf<CEntry>("GmProximityEntry");

// The codes of the list's items are their agents.
class CList final : public CFrameClass {
    enum { GLYPH, LIST = 2 };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        Create(GLYPH, CtlImageListProc(), FRAME_STYLE_HIDDEN);
        FrameIgnoreMouse(Create(LIST, CtlFrameListProc()));
        FrameRegisterMsg(m_frame, FRAME_MSG_GAMEPAD_USER, UI_MSG_PROXIMITY_JOIN, UI_MSG_PROXIMITY_LEAVE);
        for (const uint32_t command : {UI_KEY_NEARBY_ACT, UI_KEY_NEARBY_NEXT})
            FrameRegisterHotKey(m_frame, command, FRAME_KEY_ANY_MODIFIERS);
    }
    void OnFrameDestroy() override {
        if (!m_entries.IsEmpty()) FrameBroadcastMsg(UI_MSG_PROXIMITY_SELECT);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        FrameSetPosSize(Child(GLYPH), {0, layout.size.y - 2 * ROW_HEIGHT - GLYPH_SIZE / 2},
                        {GLYPH_SIZE, GLYPH_SIZE});
        FrameSetPosSize(Child(LIST), {GLYPH_SIZE, 0},
                        {std::max(layout.size.x - GLYPH_SIZE, 1.0f), layout.size.y});
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (m_entries.IsEmpty()) return;
        if (key.key == UI_KEY_NEARBY_NEXT) Select((m_selected + 1) % m_entries.Count());
        if (const UiProximity entry = m_entries[m_selected];
            key.key == UI_KEY_NEARBY_ACT && AvValidate(entry.agent))
            FrameNotify(m_frame, PROXIMITY_NOTIFY_ACT, entry);
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.On(UI_MSG_PROXIMITY_JOIN, [&](const UiProximity& entry) { Add(entry); }) ||
            msg.On(UI_MSG_PROXIMITY_LEAVE, [&](const UiProximity& entry) { Remove(entry.agent); }) ||
            msg.Is(FRAME_MSG_GAMEPAD_USER))
            UpdateGlyph();
    }

private:
    void Add(const UiProximity& entry) {
        m_entries.Add(entry);
        CtlFrameListAddItem(Child(LIST), 0, entry.agent, GmProximityEntryProc(entry));
        if (m_entries.Count() == 1) Select(0);
    }

    void Remove(AgentId agent) {
        const auto index =
            static_cast<size_t>(std::ranges::find(m_entries, agent, &UiProximity::agent) - m_entries.begin());
        if (index == m_entries.Count()) return;
        CtlFrameListDeleteItem(Child(LIST), agent);
        m_entries.RemoveAt(index);
        if (m_entries.IsEmpty())
            FrameBroadcastMsg(UI_MSG_PROXIMITY_SELECT);
        else if (index < m_selected)
            --m_selected;
        else if (index == m_selected)
            Select(std::min(index, m_entries.Count() - 1));
    }

    void Select(size_t index) {
        m_selected = index;
        for (const UiProximity& entry : m_entries)
            FrameSendMsg(CtlFrameListGetItemFrameId(Child(LIST), entry.agent), ENTRY_MSG_HIGHLIGHT,
                         entry == m_entries[index]);
        FrameBroadcastMsg(UI_MSG_PROXIMITY_SELECT, m_entries[index]);
    }

    void UpdateGlyph() const {
        const auto glyph = FrameIsGamepadActive() && m_entries.Count() > 1
                               ? UiInputGetCommandGlyph(UI_KEY_NEARBY_NEXT)
                               : std::nullopt;
        if (glyph) CtlImageListSetImage(Child(GLYPH), glyph->list, glyph->image);
        FrameShow(Child(GLYPH), glyph.has_value());
    }

    TArray<UiProximity> m_entries;
    size_t m_selected = 0;  // index into m_entries, unless that is empty
};

}  // namespace

constinit const TFrameProc<> GmProximityListProc = FrameProcOf<CList>("GmProximityList");
