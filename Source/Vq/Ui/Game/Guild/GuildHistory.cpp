// The guild's history, the latest events first. There may be thousands, so only as many are listed as the
// player has scrolled to.
#include "Base/Os/Calendar.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"

namespace {

class CEvent final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlTextMlProc(); }

    void OnFrameCreate(uint32_t index) {
        const GuildEvent* event = GuildCliGetEvent(index);
        if (!event) return;
        const CodedView date = ConstTimeFormatDateShort(OsTimeFromPackedDate(event->date), false);
        CtlTextMlSetCodedText(m_frame, TextEncodeId(TEXT_GUILD_EVENT, date, event->text));
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 4, 0, 4}; }
};
constinit const TFrameProc<uint32_t> EventProc = FrameProcOf<CEvent>("GuildHistoryEntry");

class CHistory final : public CUiPanel {
    enum { TITLE, EVENTS };

public:
    void OnFrameCreate() {
        AddText(TITLE, TEXT_GUILD_HISTORY, {.textStyle = TEXT_STYLE_HEADER2});
        AddList(EVENTS, FRAME_STYLE_PARENT_LAYOUT);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_HISTORY_ADD, FRAME_MSG_RENDER);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GUILD_HISTORY_ADD, [&](const GuildEvent*) { m_isStale = true; });
    }
    // Lists once for each picture, since many events may arrive at once.
    void OnFrameRender(const FrameMsgRender&) override {
        if (!FrameIsVisible(m_frame)) return;
        if (std::exchange(m_isStale, false)) return List();
        m_isStale = m_listed < CountEvents() && IsNearEnd();
        if (m_isStale) m_listed += EVENTS_AT_ONCE;
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(TITLE));
        margins.Place(Child(EVENTS), FRAME_MARGINS_FILL);
    }

private:
    static constexpr uint32_t EVENTS_AT_ONCE = 50;

    uint32_t CountEvents() {
        while (GuildCliGetEvent(m_eventCount)) ++m_eventCount;
        return m_eventCount;
    }
    bool IsNearEnd() const {
        const CtlViewScrollData scroll = CtlViewGetScrollDataV(Child(EVENTS));
        return scroll.position + 2 * static_cast<int32_t>(scroll.page) >= scroll.range.max;
    }
    void List() {
        TArray<uint32_t> events;
        for (uint32_t event = CountEvents(); event-- > 0 && events.Count() < m_listed;) events.Add(event);
        GmListFollow(Child(EVENTS), events, EventProc);
    }

    bool m_isStale = true;
    uint32_t m_eventCount = 0, m_listed = EVENTS_AT_ONCE;
};

}  // namespace

constinit const TFrameProc<> GuildHistoryProc = FrameProcOf<CHistory>("GuildHistory");
