// Who gets which message, in which order. An entry is a class's name and what it got; "+" is its creation and
// "-" its destruction.
#include <map>

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Engine/Frame/Probe.h"

namespace {

constexpr TFrameMsg<> PING;
constexpr TFrameNotify<> OWN_NOTIFY;

struct Trace : FrameFixture {
    std::string Describe(const FrameMsg& msg) const {
        static const std::map<FrameMsgId, std::string> names = {{&FRAME_MSG_DRAW_ELEMENT, "element"},
                                                                {&FRAME_MSG_ACTIVATE, "active"},
                                                                {&FRAME_MSG_CLOSE, "close"},
                                                                {&FRAME_MSG_UPDATE_CONTENT, "content"},
                                                                {&FRAME_MSG_POST_CREATE, "post"},
                                                                {&FRAME_MSG_ENABLE, "enable"},
                                                                {&FRAME_MSG_GET_INSETS, "insets"},
                                                                {&FRAME_MSG_NOTIFY, "child"},
                                                                {&FRAME_MSG_NOTIFY_SELF, "self"},
                                                                {&FRAME_MSG_RECT_CHANGED, "rect"},
                                                                {&FRAME_MSG_SHOW, "show"},
                                                                {&FRAME_MSG_LAYOUT, "layout"},
                                                                {&FRAME_MSG_MEASURE, "measure"},
                                                                {&FRAME_MSG_TIMER, "timer"},
                                                                {&FRAME_MSG_RENDER, "render"},
                                                                {&FRAME_MSG_UPDATE, "update"},
                                                                {&FRAME_MSG_PREPARE, "prepare"},
                                                                {&FRAME_MSG_END_FRAME, "end"},
                                                                {&FRAME_MSG_FOCUS, "focus"},
                                                                {&FRAME_MSG_KEY_DOWN, "key"},
                                                                {&FRAME_MSG_KEY_UP, "keyup"},
                                                                {&FRAME_MSG_CHAR, "char"},
                                                                {&FRAME_MSG_MOUSE_FOCUS, "over"},
                                                                {&FRAME_MSG_MOUSE_MOVE, "move"},
                                                                {&FRAME_MSG_MOUSE_DOWN, "down"},
                                                                {&FRAME_MSG_MOUSE_UP, "up"},
                                                                {&FRAME_MSG_DRAG_MOVE, "drag"},
                                                                {&FRAME_MSG_DRAG_HOVER, "hover"},
                                                                {&FRAME_MSG_DRAG_OVER, "ask"},
                                                                {&FRAME_MSG_DROP, "drop"},
                                                                {&FRAME_MSG_DRAG_END, "dragend"},
                                                                {&FRAME_MSG_NONCLIENT_STATE, "border"},
                                                                {&PING, "ping"}};
        const auto name = names.find(msg.GetId());
        std::string text = name != names.end() ? name->second : "?";
        for (const auto* flag : {&FRAME_MSG_ACTIVATE, &FRAME_MSG_ENABLE, &FRAME_MSG_SHOW, &FRAME_MSG_FOCUS,
                                 &FRAME_MSG_MOUSE_FOCUS, &FRAME_MSG_DRAG_HOVER})
            msg.On(*flag, [&](bool on) { text += on ? "1" : "0"; });
        for (const auto* notify : {&FRAME_MSG_NOTIFY, &FRAME_MSG_NOTIFY_SELF})
            msg.On(*notify, [&](FrameNotifyMsg& it) { text += std::to_string(it.GetId()->engineNumber); });
        msg.On(FRAME_MSG_TIMER, [&](const FrameMsgTimer& timer) { text += std::to_string(timer.code); });
        return text;
    }

    // What a test wants done when an entry is written.
    void Record(const std::string& entry, FrameMsg* msg = nullptr) {
        Note(entry);
        if (auto reaction = reactions.extract(entry)) reaction.mapped()(msg);
    }

    ProbeScript Script(const std::string& name, const FrameRecipe& base = {}) {
        return {.onMessage =
                    [=, this](FrameId, FrameMsg& msg) {
                        if (!msg.Is(FRAME_MSG_HIT_TEST) && !msg.Is(FRAME_MSG_HIT_TEST_CLIENT))
                            Record(name + "." + Describe(msg), &msg);
                    },
                .onCreate = [=, this](FrameId frame) { ids[name] = frame, Record("+" + name); },
                .onDestroy = [=, this](FrameId) { Record("-" + name); },
                .base = base};
    }
    FrameId Add(const std::string& name, FrameId parent = {}, uint32_t styles = 0, uint32_t code = 0) {
        return Make(parent, {10, 10, 110, 110}, ProbeProc(Script(name)), styles, code);
    }
    // p, with the children a and b
    void AddFamily() {
        Add("p");
        Add("a", ids["p"]);
        Add("b", ids["p"]);
        trace.clear();
    }
    void When(const std::string& entry, std::function<void()> function) {
        reactions[entry] = [=](FrameMsg*) { function(); };
    }
    void Destroy(const std::string& name) { FrameDestroy(ids[name]); }

    void Mouse(TInput<InputMouse> input, Coord2f point) {
        const auto [x, y] = FrameNormalizePoint(point);
        InputPost(input, {MOUSE_LEFT, 0, x, y, 0, 0});
        Step();
        Note("|");
    }

    ~Trace() override { FrameShutdown(); }

    std::map<std::string, FrameId> ids;
    std::map<std::string, std::function<void(FrameMsg*)>> reactions;
};

struct Case {
    const char* name;
    void (*run)(Trace& t);
    const char* expected;
};

// Notifications 1 to 3 are closing, creation and destruction, and 5 is a press.
const Case CASES[] = {
    {"CreationWithThreeClasses",
     [](Trace& t) {
         t.AddFamily();
         t.When("+base", [&] { FrameSendMsg(t.ids["base"], PING); });
         const FrameRecipe middle = MiddleProbeProc(t.Script("middle", BaseProbeProc(t.Script("base"))));
         FrameDestroy(FrameCreate(t.ids["p"], 0, 0, ProbeProc(t.Script("top", middle))));
     },
     "+base base.ping +middle +top top.self2 middle.self2 base.self2 p.child2 top.post middle.post base.post "
     "top.self3 middle.self3 base.self3 p.child3 -top -middle -base"},
    {"Destruction", [](Trace& t) { t.AddFamily(), t.Destroy("p"); },
     "p.self3 b.self3 p.child3 -b a.self3 p.child3 -a -p"},
    {"Closing", [](Trace& t) { t.AddFamily(), FrameClose(t.ids["a"]); },
     "a.close a.self1 p.child1 a.self3 p.child3 -a"},
    {"ClosingRefused",
     [](Trace& t) {
         t.AddFamily();
         t.reactions["a.close"] = [](FrameMsg* msg) {
             msg->On(FRAME_MSG_CLOSE, [](bool& no) { no = true; });
         };
         EXPECT_FALSE(FrameClose(t.ids["a"]));
         t.reactions["p.child1"] = [](FrameMsg* msg) {
             msg->On(FRAME_MSG_NOTIFY, [](FrameNotifyMsg& notify) {
                 notify.On(FRAME_NOTIFY_CLOSE, [](bool& no) { no = true; });
             });
         };
         EXPECT_FALSE(FrameClose(t.ids["a"]));
     },
     "a.close a.close a.self1 p.child1"},
    {"HandledNotification",
     [](Trace& t) {
         t.AddFamily();
         t.reactions["a.self0"] = [](FrameMsg* msg) {
             msg->On(FRAME_MSG_NOTIFY_SELF, [](FrameNotifyMsg& notify) { notify.SetHandled(); });
         };
         t.When("b.self0", [&] { t.Destroy("b"); });
         for (const char* name : {"a", "b", "a"}) FrameNotify(t.ids[name], OWN_NOTIFY);
     },
     "a.self0 b.self0 b.self3 p.child3 -b a.self0 p.child0"},
    {"DestructionThatDestroysItself",
     [](Trace& t) { t.AddFamily(), t.When("-a", [&] { t.Destroy("a"); }), t.Destroy("a"); },
     "a.self3 p.child3 -a"},
    {"DestructionThatDestroysTheParent",
     [](Trace& t) { t.AddFamily(), t.When("-a", [&] { t.Destroy("p"); }), t.Destroy("a"); },
     "a.self3 p.child3 -a p.self3 b.self3 p.child3 -b -p"},
    {"DestructionThatMakesAChild",
     [](Trace& t) { t.AddFamily(), t.When("-a", [&] { t.Add("c", t.ids["p"]); }), t.Destroy("p"); },
     "p.self3 b.self3 p.child3 -b a.self3 p.child3 -a -p"},
    {"CreationThatDestroysTheParent",
     [](Trace& t) {
         t.Add("p");
         t.When("+base", [&] { t.Destroy("p"); });
         const FrameRecipe recipe = ProbeProc(t.Script("top", BaseProbeProc(t.Script("base"))));
         EXPECT_FALSE(FrameIsValid(FrameCreate(t.ids["p"], 0, 0, recipe)));
     },
     "+p p.self2 p.post +base p.self3 -base -p"},
    {"ClassesComeAndGo",
     [](Trace& t) {
         t.AddFamily();
         const uint32_t place = FrameAddClass(t.ids["a"], MiddleProbeProc(t.Script("x", ProbeProc())));
         t.When("x.ping", [&] { FrameSetClass(t.ids["a"], place, BaseProbeProc(t.Script("y"))); });
         FrameSendMsg(t.ids["a"], PING);
         FrameSendMsg(t.ids["a"], PING);
         FrameRemoveClass(t.ids["a"], place);
         FrameSendMsg(t.ids["a"], PING);
     },
     "+x x.ping -x +y a.ping y.ping a.ping a.ping"},
    {"Popups",
     [](Trace& t) {
         for (const char* name : {"a", "b", "c"}) t.Add(name, {}, FRAME_STYLE_POPUP);
         t.Add("in", t.ids["a"]);
         t.trace.clear();
         FrameActivate(t.ids["in"]);
         FrameActivate(t.ids["a"]);
         t.Destroy("b");
         FrameDestroyChildren(t.ids["a"]);
         t.Destroy("a");
     },
     "c.active0 a.active1 a.active0 a.active1 b.self3 -b in.self3 a.child3 -in a.self3 a.active0 c.active1 "
     "-a"},
    {"ShowingAndEnabling",
     [](Trace& t) {
         const FrameId frame = t.Add("a", {}, FRAME_STYLE_HIDDEN);
         for (const bool on : {false, true, true}) FrameShow(frame, on), FrameEnable(frame, on);
     },
     "+a a.self2 a.post a.enable0 a.show1 a.enable1"},
    {"AStep",
     [](Trace& t) {
         const FrameId frame = t.Add("a");
         FrameSetHeight(frame, 0);
         FrameSetDefaultSize(frame, {50, 50});
         FrameRegisterMsg(frame, FRAME_MSG_END_FRAME, FRAME_MSG_PREPARE, FRAME_MSG_RENDER, FRAME_MSG_UPDATE);
         FrameRegisterMsg(frame, FRAME_MSG_UPDATE);
         FrameSetTimer(frame, 1, 0);
         t.trace.clear();
         t.Step();
         FrameUnregisterMsg(frame, FRAME_MSG_RENDER, FRAME_MSG_PREPARE);
         t.Step();
     },
     "a.update a.render a.timer1 a.insets a.measure a.insets a.layout a.rect a.prepare a.element a.content "
     "a.end a.update a.end"},
    {"Focus",
     [](Trace& t) {
         t.AddFamily();
         t.Step();
         t.trace.clear();
         FrameSetFocus(t.ids["a"]);
         t.When("a.char", [&] { FrameSetFocus(t.ids["b"]); });
         InputPost(INPUT_KEY_DOWN, {KEY_A, 0, 0});
         InputPost(INPUT_CHAR, {u'a', 0, 0});
         InputPost(INPUT_KEY_UP, {KEY_A, 0, 0});
         t.Step();
         FrameDestroy(t.Add("m", {}, FRAME_STYLE_MODAL));
         FrameShow(t.ids["p"], false);
     },
     "a.focus1 a.key a.char a.focus0 b.focus1 a.keyup b.focus0 +m m.self2 m.post m.self3 -m b.focus1 "
     "b.focus0 "
     "p.show0"},
    {"ADrag",
     [](Trace& t) {
         t.Add("a");
         FrameSetPos(t.Add("b"), {200, 10});
         FrameSetMouseFlags(t.ids["b"], FRAME_MOUSE_FLAG_DROP, 0);
         t.Step();
         t.trace.clear();
         t.When("a.down", [&] { FrameBeginDrag(t.ids["a"], MOUSE_LEFT, 0, 0); });
         t.Mouse(INPUT_MOUSE_MOVE, {50, 50});
         t.Mouse(INPUT_MOUSE_DOWN, {50, 50});
         t.Mouse(INPUT_MOUSE_MOVE, {250, 50});
         t.reactions["b.ask"] = [](FrameMsg* msg) {
             msg->On(FRAME_MSG_DRAG_OVER, [](const FrameMsgDrag&, int32_t& result) { result = 1; });
         };
         t.Mouse(INPUT_MOUSE_UP, {250, 50});
     },
     "a.over1 a.move a.border | a.down a.drag a.self5 | b.hover1 b.ask a.drag | "
     "b.ask b.drop a.dragend b.hover0 a.border a.up a.over0 b.over1 b.move b.border |"},
    {"Timers",
     [](Trace& t) {
         t.AddFamily();
         t.Step();
         t.trace.clear();
         const FrameId a = t.ids["a"], b = t.ids["b"];
         for (const uint32_t code : {1, 1, 2, 2, 3}) FrameSetTimer(a, code, 0.05f);
         FrameKillTimer(a, 2);
         FrameRestartTimer(a, 3, 0.03f);
         for (const uint32_t code : {4, 5}) FrameSetTimer(b, code, 0);
         t.When("b.timer5", [&] { t.Destroy("b"), FrameSetTimer(a, 6, 0); });
         for (int i = 0; i < 3; ++i) t.Step(), t.Note("|");
         EXPECT_FALSE(FrameHasTimers(a));
     },
     "b.timer5 b.self3 p.child3 -b | a.timer6 a.timer3 | a.timer1 a.timer1 |"},
};

struct Traces : Trace, testing::WithParamInterface<Case> {};

}  // namespace

TEST_P(Traces, AreAsExpected) {
    GetParam().run(*this);
    EXPECT_EQ(trace, GetParam().expected);
}
INSTANTIATE_TEST_SUITE_P(, Traces, testing::ValuesIn(CASES),
                         [](const auto& info) { return info.param.name; });
