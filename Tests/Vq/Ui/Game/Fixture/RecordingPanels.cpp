#include "Tests/Vq/Ui/Game/Fixture/RecordingPanels.h"

#include "Base/Rtl/Format.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Tests/UiTest/UiTest.h"
#include "Vq/Main/Panels.h"

namespace {

std::string s_notes;

void Note(std::string_view note) { (s_notes += s_notes.empty() ? "" : " ") += note; }

class CRecorder final : public CFrameClass {
public:
    void OnFrameCreate() { FrameIgnoreMouse(m_frame); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {100, 60}; }
    void OnMessage(FrameMsg& msg) override {
        if (!msg.IsOfEngine()) Note(StrToUtf8(FrameGetName(m_frame)) + ":" + UiNameOf(msg.GetId()));
    }
};
constinit const TFrameProc<> RecorderProc = FrameProcOf<CRecorder>("Recorder");

void Fill(auto&... rows) {
    ((rows = [](const auto&...) { return RecorderProc(); }), ...);
}

}  // namespace

GmPanels RecordingPanelsCreate() {
    GmPanels panels = ModulesGetPanels();
    auto& p = panels;
    Fill(p.health, p.energy, p.effects, p.upkeep, p.skillBar, p.skillMonitor, p.skillWarmup, p.damageMonitor,
         p.levelProgress, p.chat, p.compass, p.weaponBar, p.bundle, p.taskTracker, p.missionProgress,
         p.missionStatus, p.observeAuto, p.observedParties, p.perf, p.cinematicEffects, p.swipeZone, p.blurbs,
         p.hint, p.notifyText, p.unlockBlurb, p.spokenLine, p.namePlate, p.partyLabel, p.speechBubble,
         p.agentGlyph, p.book, p.devSound, p.devText, p.screenFlash, p.floatingText, p.modelText,
         p.floatingNumber);
    for (GmDialogRow& row : panels.dialogs) row.make = [](const void*) { return RecorderProc(); };
    return panels;
}

std::string RecordingPanelsTake() { return std::exchange(s_notes, {}); }
