#include "Vq/Ui/Game/Party/PtObservedParties.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Party/PtRoster.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

// The rosters are children with their party as code. A roster that isn't needed is only hidden, for the next
// time.
class CObservedParties final : public CFrameClass {
    static constexpr float WIDTH = 280, WIDTH_MIN = 220, GAP = 4;

public:
    static FrameRecipe Base() {
        return UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK | UI_CTL_PANEL_HALF_OPACITY);
    }

    void OnFrameCreate() {
        FrameShow(m_frame, false);
        FrameRegisterMsg(m_frame, UI_MSG_OBSERVER_TEAMS);
        CharCliObserverNotify();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_OBSERVER_TEAMS, [&](std::span<const uint32_t> keys) {
            // Nothing changes while the pointer is over the rosters.
            const FrameId focus = FrameGetMouseFocus();
            if (focus && FrameContains(m_frame, focus)) return;
            TArray<uint32_t> parties;
            for (const uint32_t key : keys)
                if (const uint32_t party = MissionCliFindTeam(key)) parties.Add(party);
            FrameShow(m_frame, !parties.IsEmpty());
            if (parties == m_parties) return;
            m_parties = std::move(parties);
            CtlInvalidate(m_frame);
        });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired.x = std::min(static_cast<float>(m_parties.Count()) * WIDTH, available.x);
        Follow(desired.x);
        for (const uint32_t party : m_places)
            desired.y = std::max(desired.y, FrameMeasure(Child(party), {GetRosterWidth(desired.x), 0}).y);
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        Follow(layout.size.x);
        const float width = GetRosterWidth(layout.size.x);
        float x = 0;
        for (const uint32_t party : m_places) {
            const float height = FrameMeasure(Child(party), {width, 0}).y;
            FrameSetPosSize(Child(party), {x, layout.size.y - height}, {width, height});
            x += width + GAP;
        }
    }

private:
    float GetRosterWidth(float width) const {
        const auto count = static_cast<float>(m_places.Count());
        return std::max(0.0f, (width - GAP * (count - 1)) / count);
    }

    // Shown teams keep their places, and new ones take the places of those that go.
    void Follow(float width) {
        const size_t count = std::min(m_parties.Count(), static_cast<size_t>(std::ceil(width / WIDTH_MIN)));
        const std::span<const uint32_t> wanted = std::span<const uint32_t>(m_parties).first(count);
        const TArray<uint32_t> before = std::exchange(m_places, {});
        const auto has = [](std::span<const uint32_t> parties, uint32_t party) {
            return std::ranges::count(parties, party) != 0;
        };
        TArray<uint32_t> fresh(wanted);
        fresh.RemoveIf([&](uint32_t party) { return has(before, party); });
        size_t next = 0;
        for (const uint32_t party : before)
            if (has(wanted, party))
                m_places.Add(party);
            else if (next < fresh.Count())
                m_places.Add(fresh[next++]);
        m_places.Append(std::span<const uint32_t>(fresh).subspan(next));
        if (m_places == before) return;

        for (const uint32_t party : before)
            if (!has(wanted, party)) FrameShow(Child(party), false);
        for (const uint32_t party : fresh)
            if (Child(party))
                FrameShow(Child(party), true);
            else
                Create(party, PtRosterProc({party, true}), FRAME_STYLE_MEASURED);
    }

    TArray<uint32_t> m_parties;  // the most important first
    TArray<uint32_t> m_places;   // the shown parties, from the left
};
constinit const TFrameProc<> PtObservedPartiesProc = FrameProcOf<CObservedParties>("PtObservedParties");

// Keeps the rosters in the corner of the HUD's area that is nearest to a corner of the screen.
class CObservedPartiesHud final : public CFrameClass {
    enum { PARTIES };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_LIST_COMPLETE);
        // The list may have been complete before there was a HUD.
        if (PartyCliIsListComplete()) Begin();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_PARTY_LIST_COMPLETE, [&] { Begin(); });
    }
    void OnFrameRect(const FrameMsgRectChanged&) override {
        const GmCorner corner = GmCornerOf(m_frame);
        if (std::exchange(m_corner, corner) != corner) FrameInvalidateLayout(m_frame);
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(PARTIES),
                      m_corner.GetOuterEdge() | (m_corner.isLow ? FRAME_MARGINS_BOTTOM : FRAME_MARGINS_TOP));
    }

private:
    void Begin() const {
        if (!Child(PARTIES)) Create(PARTIES, PtObservedPartiesProc(), FRAME_STYLE_MEASURED);
    }

    GmCorner m_corner;
};

}  // namespace

constinit const TFrameProc<> PtObservedPartiesHudProc =
    FrameProcOf<CObservedPartiesHud>("PtObservedPartiesHud");
