// Links to web pages. A link only asks for a page: the root frame warns the player and opens the browser. On
// the interactive thread.
//
//     Create(SUPPORT, UiCtlUrlProc(UI_URL_SUPPORT));
//     FrameSendMsg(Create(WIKI, UiCtlWebLinkProc()), UI_CTL_WEB_LINK_MSG_SET_SKILL, skillId);
#pragma once

#include "Engine/Controls/Ctl.h"

// A text button (CtlTextBtn.h) that sounds like the other buttons.
extern const TFrameProc<CodedString> UiCtlLinkProc;

// Text buttons for the pages that the game's screens point to

enum EUiUrl : uint32_t {
    // Each of the first two regions has five legal pages.
    UI_URL_LEGAL_FIRST,
    UI_URL_LEGAL_SECOND_REGION_FIRST = 5,
    UI_URL_LEGAL_THIRD_REGION = 10,
    UI_URL_WEBSITE,
    UI_URL_ACCOUNT,
    UI_URL_SUPPORT,
    UI_URL_STORE_FIRST,
    UI_URLS = 26,
};
extern const TFrameProc<EUiUrl> UiCtlUrlProc;
inline constexpr TFrameMsg<EUiUrl> UI_CTL_URL_MSG_SET_URL;

// A text button for any address of Url.h or a page of the wiki. Its tip is the address.

extern const TFrameProc<> UiCtlWebLinkProc;
constexpr uint32_t UI_CTL_WEB_LINK_STYLE_ROOMY = 0x1000;

inline constexpr TFrameNotify<> UI_CTL_WEB_LINK_NOTIFY_DECODED;

struct UiCtlWebLinkMission {
    uint32_t missionId;
    bool isOutpost;
};
inline constexpr TFrameMsg<uint32_t> UI_CTL_WEB_LINK_MSG_SET_URL;
inline constexpr TFrameMsg<uint32_t> UI_CTL_WEB_LINK_MSG_SET_QUEST;
inline constexpr TFrameMsg<std::u16string_view> UI_CTL_WEB_LINK_MSG_SET_GUILD;
inline constexpr TFrameMsg<UiCtlWebLinkMission> UI_CTL_WEB_LINK_MSG_SET_MISSION;
inline constexpr TFrameMsg<uint32_t> UI_CTL_WEB_LINK_MSG_SET_SKILL;
inline constexpr TFrameMsg<uint32_t> UI_CTL_WEB_LINK_MSG_SET_PROFESSION;
inline constexpr TFrameMsg<FrameNothing, std::u16string> UI_CTL_WEB_LINK_MSG_GET_TEXT;
inline constexpr TFrameMsg<FrameNothing, bool> UI_CTL_WEB_LINK_MSG_HAS_PAGE;
inline constexpr TFrameMsg<CodedView> UI_CTL_WEB_LINK_MSG_SET_TEXT;
