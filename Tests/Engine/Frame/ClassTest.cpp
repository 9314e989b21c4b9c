// Classes as panels and skins use them, ids, and the tree.
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Tests/Engine/Frame/Probe.h"

namespace {

constexpr TFrameMsg<int, int> GET_DOUBLE;
constexpr TFrameMsg<std::string*> SELF_DESTRUCT;
constexpr uint32_t SKIN_WIDE = 1, SKIN_SILENT = 2;

int s_sharedCount = 0;

class CControl final : public CFrameClass {
    std::string m_caption;
    std::string* m_log = nullptr;

public:
    struct Shared {
        Shared() { ++s_sharedCount; }
        ~Shared() { --s_sharedCount; }
    };
    ~CControl() override {
        if (m_log) *m_log += " freed";
    }
    void OnFrameCreate(const std::string& caption) { m_caption = caption; }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = {static_cast<float>(m_caption.size()), 1};
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GET_DOUBLE, [](int number, int& reply) { reply = 2 * number; });
        msg.On(SELF_DESTRUCT, [&](std::string* log) {
            m_log = log;
            FrameDestroy(m_frame);
            FrameShow(Child(1), false);
            FrameSetPos(Create(2, ProbeProc()), {1, 1});
            FrameSetTimer(FrameGetParent(m_frame), 0, 1);
            *log = m_caption;
        });
    }
};
constinit const TFrameProc<std::string> ControlProc = FrameProcOf<CControl>("Control");

class CSkin final : public CFrameClass {
public:
    static FrameRecipe Base(const std::string& caption, uint32_t& styles) {
        styles |= FRAME_STYLE_DISABLED;
        return ControlProc(caption);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        PassOn();
        if (GetClassFlags() & SKIN_WIDE) desired.x += 10;
    }
    void OnMessage(FrameMsg& msg) override {
        if (msg.Is(GET_DOUBLE) && GetClassFlags() & SKIN_SILENT) Stop();
    }
};
constinit const TFrameProc<std::string> SkinProc = FrameProcOf<CSkin>("Skin");

using Class = FrameFixture;
using Tree = FrameFixture;

}  // namespace

TEST_F(Class, ASkinBuildsOnItsBase) {
    const FrameId frame = FrameCreate({}, 0, 0, SkinProc("abc").WithFlags(SKIN_WIDE));
    EXPECT_FALSE(FrameIsEnabled(frame));
    EXPECT_TRUE(FrameHasClass(frame, ControlProc));
    EXPECT_FALSE(FrameHasClass(frame, ProbeProc));
    EXPECT_EQ(FrameMeasureUnbounded(frame), (Coord2f{13, 1}));
    EXPECT_EQ(FrameSendMsg(frame, GET_DOUBLE, 4), 8);

    FrameSetClassFlags(frame, SkinProc, SKIN_SILENT, SKIN_WIDE);
    EXPECT_EQ(FrameMeasureUnbounded(frame), (Coord2f{3, 1}));
    EXPECT_EQ(FrameSendMsg(frame, GET_DOUBLE, 4), 0);
}

TEST_F(Class, WhatIsSharedLastsUntilTheEngineStops) {
    for (int i = 0; i < 2; ++i) FrameDestroy(FrameCreate({}, 0, 0, ControlProc()));
    EXPECT_EQ(s_sharedCount, 1);
    FrameShutdown();
    EXPECT_EQ(s_sharedCount, 0);
}

TEST_F(Class, ADeadFramesIdIsInertAndThenInvalid) {
    const FrameId frame = FrameCreate({}, 0, 7, ControlProc("still here"));
    FrameSetUserData(frame, 5);
    EXPECT_EQ(FrameGetUserData<int>(frame), 5);
    EXPECT_EQ(FrameGetUserData<float>(frame), 0);
    std::string log;
    FrameSendMsg(frame, SELF_DESTRUCT, &log);
    EXPECT_EQ(log, "still here freed");
    EXPECT_EQ(FrameGetChildCode(frame), 0u);
    EXPECT_FALSE(FrameGetRelative(FrameGetRoot(), FRAME_REL_FIRST_CHILD));
    EXPECT_FALSE(FrameHasTimers(FrameGetRoot()));

    Step();
    const FrameId next = FrameCreate({}, 0, 0, {});
    FrameDestroy(frame);
    EXPECT_TRUE(FrameIsValid(next));
    EXPECT_FALSE(FrameIsValid(frame));
    EXPECT_DEATH(FrameShow(frame, true), "hasExpired");
}

TEST_F(Class, PostedMessagesReachThoseWhoAsked) {
    static constexpr TEventMessage<Coord2i> MOVED{7}, OTHER{8};
    const FrameRecipe listener = ProbeOn(FRAME_MSG_NET, [&](FrameId, const FrameMsgNet& net, auto&) {
        net.On(MOVED, [&](Coord2i to) { Note(std::to_string(to.y)); });
    });
    FrameCreate({}, 0, 0, listener);
    FrameRegisterMsg(FrameCreate({}, 0, 0, listener), FRAME_MSG_NET);
    EventPost(OTHER, {1, 2});
    EventPost(MOVED, {3, 4});
    Step();
    EXPECT_EQ(trace, "4");
}

TEST_F(Tree, ChildrenAreFoundAndOrdered) {
    const FrameId parent = FrameCreate({}, 0, 0, ProbeProc());
    const FrameId a = FrameCreate(parent, 0, 1, {}, u"Name"), b = FrameCreate(parent, 0, 1, {}, u"NAME");
    const FrameId c = FrameCreate(parent, 0, 2, {});
    const auto list = [&](EFrameRelation first, EFrameRelation next) {
        std::vector<FrameId> frames;
        for (FrameId at = FrameGetRelative(parent, first); at; at = FrameGetRelative(parent, next, at))
            frames.push_back(at);
        return frames;
    };
    FrameSetOrder(a, FRAME_ORDER_BEFORE);
    FrameSetOrder(c, FRAME_ORDER_AFTER);
    FrameSetLayer(c, -1);
    FrameSetLayer(a, -1);
    EXPECT_EQ(list(FRAME_REL_FIRST_CHILD, FRAME_REL_NEXT_SIBLING), (std::vector{c, b, a}));
    EXPECT_EQ(list(FRAME_REL_TOP, FRAME_REL_BELOW), (std::vector{b, a, c}));
    EXPECT_EQ(FrameGetPath(c), "Probe/2");

    for (const FrameId oldest : {a, b}) {
        EXPECT_EQ(FrameGetChild(parent, 1), oldest);
        EXPECT_EQ(FrameFindChild(parent, u"name"), oldest);
        FrameDestroy(oldest);
    }
    EXPECT_FALSE(FrameGetChild(parent, 1));
}

TEST_F(Tree, PopupsAreEnabledByThemselvesButHiddenWithTheirParent) {
    const FrameId parent = FrameCreate({}, FRAME_STYLE_DISABLED | FRAME_STYLE_HIDDEN, 0, {});
    const FrameId inPopup = FrameCreate(FrameCreate(parent, FRAME_STYLE_POPUP, 0, {}), 0, 0, {});
    EXPECT_FALSE(FrameIsTreeEnabled(FrameCreate(parent, 0, 0, {})));
    EXPECT_TRUE(FrameIsTreeEnabled(inPopup));
    EXPECT_TRUE(FrameIsShown(inPopup));
    EXPECT_FALSE(FrameIsVisible(inPopup));
}

TEST_F(Tree, TheTipAndWhatIsDraggedStayInFront) {
    const auto popup = [](uint32_t code) { return Make({}, {0, 0, 9, 9}, {}, FRAME_STYLE_POPUP, code); };
    const FrameId first = popup(1), tip = popup(FRAME_CODE_TIP), dragged = popup(FRAME_CODE_DRAG),
                  second = popup(2);
    FrameActivate(first);
    std::vector<FrameId> order;
    for (const Frame& frame : IFrameGetPopups()) order.push_back(frame.id);
    EXPECT_EQ(order, (std::vector{second, first, dragged, tip}));
}
