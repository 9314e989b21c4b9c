#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

class CDragPicture final : public CFrameClass {};
constinit const TFrameProc<> DragPictureProc = FrameProcOf<CDragPicture>("DragPicture");

class CDragSource final : public CFrameClass {
public:
    struct Shared {
        CGmDrag* drag = nullptr;
        std::vector<int32_t> ends, clicks;
    };
    void OnFrameCreate() { m_shared.drag = &m_drag; }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override { m_drag.Press(mouse); }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (m_drag.IsPulled(mouse))
            m_drag.Begin({MOUSE_OP_DRAG_ITEM, ItemId{7}, DragPictureProc(), {20, 20}});
    }
    void OnFrameMouseUp(const FrameMsgMouse&) override {
        if (!m_drag.HasBegun()) m_shared.clicks.push_back(0);
    }
    void OnMessage(FrameMsg& msg) override {
        m_drag.OnMessage(msg, [&](const FrameMsgDrag& drag) { m_shared.ends.push_back(drag.result); });
    }

private:
    Shared& m_shared = FrameGetShared<Shared>();
    CGmDrag m_drag{m_frame};
};
constinit const TFrameProc<> DragSourceProc = FrameProcOf<CDragSource>("DragSource");

class CDragTarget final : public CFrameClass {
public:
    void OnFrameCreate() { FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0); }
    void OnMessage(FrameMsg& msg) override {
        for (const auto* offer : {&FRAME_MSG_DRAG_OVER, &FRAME_MSG_DROP})
            msg.On(*offer, [](const FrameMsgDrag& drag, int32_t& answer) {
                const ItemId* item = drag.data.Get<ItemId>();
                answer = drag.kind == MOUSE_OP_DRAG_ITEM && item && *item == 7 ? 3 : 0;
            });
    }
};
constinit const TFrameProc<> DragTargetProc = FrameProcOf<CDragTarget>("DragTarget");

}  // namespace

TEST(Drag, BeginsAfterSomeWayAndEndsWhateverHappens) {
    UiTest ui;
    const UiTarget source = ui.Open(DragSourceProc(), {100, 100, 200, 200});
    const UiTarget target = ui.Open(DragTargetProc(), {400, 100, 500, 200});
    const CDragSource::Shared& seen = FrameGetShared<CDragSource::Shared>();

    source.DragBy({2, 0});
    EXPECT_EQ(seen.clicks.size(), 1u);
    source.DragTo(target);
    source.DragBy({0, 300});
    EXPECT_EQ(seen.ends, (std::vector{3, 0}));
    EXPECT_EQ(seen.clicks.size(), 1u);

    // The thing goes, and then its source.
    seen.drag->Begin(
        {MOUSE_OP_DRAG_ITEM, ItemId{7}, DragPictureProc(), {20, 20}, {}, FRAME_DRAG_UNTIL_PRESS});
    target.Hover();
    EXPECT_TRUE(ui.Shows("DragPicture"));
    seen.drag->Cancel();
    EXPECT_FALSE(ui.Shows("DragPicture") || seen.drag->IsRunning());
    EXPECT_EQ(seen.ends, (std::vector{3, 0, 0}));
    seen.drag->Begin(
        {MOUSE_OP_DRAG_ITEM, ItemId{7}, DragPictureProc(), {20, 20}, {}, FRAME_DRAG_UNTIL_PRESS});
    FrameDestroy(source);
    target.Click();
    EXPECT_FALSE(ui.Shows("DragPicture"));
}

TEST(Request, WaitsForAnAnswerButNotForEver) {
    UiTest ui;
    std::vector<bool> changes;
    CGmRequest* shown = nullptr;
    CGmRequest request([&] { changes.push_back(shown->IsWaiting()); });
    shown = &request;

    request.Refuse(TextEncodeId(TEXT_ID_LITERAL, u"of another"));
    EXPECT_TRUE(changes.empty());
    const std::pair<std::function<void()>, std::u16string> ways[] = {
        {[&] { request.End(); }, u""},
        {[&] { request.Refuse(TextEncodeId(TEXT_ID_LITERAL, u"Too dear.")); }, u"Too dear."},
        {[&] { FrameBroadcastMsg(UI_MSG_MISSION_GAME_CLOSED, NET_ERR_CONNECTION_LOST); }, u""},
        {[&] { ui.Wait(20); }, u"The server has not answered. Please try again."},
    };
    for (const auto& [end, refusal] : ways) {
        request.Begin();
        EXPECT_TRUE(request.IsWaiting() && ui.Decode(request.GetRefusal()).empty());
        end();
        EXPECT_FALSE(request.IsWaiting());
        EXPECT_EQ(ui.Decode(request.GetRefusal()), refusal);
    }
    EXPECT_EQ(changes, (std::vector{true, false, true, false, true, false, true, false}));
}
