// A player's hands on the options window.
#pragma once

#include <gtest/gtest.h>

#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Options/Assets.h"

class COptionsHands {
public:
    explicit COptionsHands(UiTest& ui) : m_ui(ui) {}

    bool IsOpen() const { return m_ui.Shows("Options"); }
    void Toggle() const {
        FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS);
        m_ui.Step();
    }
    void ShowPage(uint32_t page) const {
        if (!IsOpen()) Toggle();
        UiTarget(m_ui, FrameGetChild(m_ui.Find("Options/1"), CtlPageGetBtnCode(page))).Click();
        m_ui.Step();
    }

    // Scrolls the page until the control can be seen.
    UiTarget Reach(std::string_view name) const;
    // Picks an item by its place in the list.
    void Pick(std::string_view list, size_t item) const;
    // Brings the thumb so far along the track.
    void Slide(std::string_view slider, float fraction) const;

private:
    UiTest& m_ui;
};

// Drawing a scene is most of a test's time.
UiScreens OptionsAlone();
void HideWorld(CClientStage& stage);

enum EOptionsPage : uint32_t { GENERAL, GRAPHICS, SOUND, KEY_BINDINGS, LAYOUT, GAMEPAD, OPTIONS_PAGES };
