// A class that does what a test tells it, and a fixture that fails on what is logged.
#pragma once

#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Tests/Engine/Frame/FrameStage.h"

struct ProbeScript {
    std::function<void(FrameId frame, FrameMsg& msg)> onMessage = nullptr;
    std::function<void(FrameId frame)> onCreate = nullptr;
    std::function<void(FrameId frame)> onDestroy = nullptr;
    FrameRecipe base = {};
};

class CProbe : public CFrameClass {
public:
    static FrameRecipe Base(const ProbeScript& script) { return script.base; }
    void OnFrameCreate(const ProbeScript& script) {
        m_script = script;
        if (m_script.onCreate) m_script.onCreate(m_frame);
    }
    void OnFrameDestroy() override {
        if (m_script.onDestroy) m_script.onDestroy(m_frame);
    }
    void OnMessage(FrameMsg& msg) override {
        if (m_script.onMessage) m_script.onMessage(m_frame, msg);
    }

private:
    ProbeScript m_script;
};
// A class is never its own base, so a chain needs several.
inline constinit const TFrameProc<ProbeScript> ProbeProc = FrameProcOf<CProbe>("Probe");
inline constinit const TFrameProc<ProbeScript> MiddleProbeProc = FrameProcOf<CProbe>("MiddleProbe");
inline constinit const TFrameProc<ProbeScript> BaseProbeProc = FrameProcOf<CProbe>("BaseProbe");

// A probe that handles a single message.
template <class Message, class Function>
FrameRecipe ProbeOn(const Message& message, Function function) {
    return ProbeProc({.onMessage = [&message, function](FrameId frame, FrameMsg& msg) {
        msg.On(message, [&](const typename Message::Data& data, typename Message::Reply& reply) {
            function(frame, data, reply);
        });
    }});
}

inline FrameRecipe ProbeOfSize(Coord2f size) {
    return ProbeOn(FRAME_MSG_MEASURE, [=](FrameId, Coord2f, Coord2f& desired) { desired = size; });
}

template <class T>
void PrintTo(const TRect<T>& rect, std::ostream* out) {
    *out << rect.x0 << ' ' << rect.y0 << ' ' << rect.x1 << ' ' << rect.y1;
}
template <class T>
void PrintTo(const TCoord2<T>& point, std::ostream* out) {
    *out << point.x << ' ' << point.y;
}

struct FrameFixture : testing::Test, CFrameStage {
    ~FrameFixture() override {
        FrameShutdown();
        LogRemoveSink(sink);
        EXPECT_EQ(errors, "");
    }

    static FrameId Make(FrameId parent, const RectF& rect, const FrameRecipe& recipe = {},
                        uint32_t styles = 0, uint32_t code = 0) {
        const FrameId frame = FrameCreate(parent, styles, code, recipe);
        FrameSetPosSize(frame, {rect.x0, rect.y0}, rect.Size());
        return frame;
    }
    void Note(std::string_view what) { trace += (trace.empty() ? "" : " ") + std::string(what); }
    std::string TakeTrace() { return std::exchange(trace, {}); }
    bool TakeError(std::string_view part) {
        return std::exchange(errors, {}).find(part) != std::string::npos;
    }

    std::string trace, errors;
    const int sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= LOG_ERROR) errors += line;
    });
};
