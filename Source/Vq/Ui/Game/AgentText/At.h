// The texts over agents. Each is a child of the game view, which creates and destroys it; texts that fade
// destroy themselves. A text is hidden while its agent is out of sight. On the interactive thread.
//
//     FrameCreate(view, 0, CONTROL_NAME_FIRST + name.agent, AtNameProc(name));
//     AtUpdate(seconds);                            in each frame, with the view's projection and view set
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/GmAgentTextMsg.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

// Name plates, party labels and speech bubbles are stacked where they would cover each other. A name plate is
// sent UI_MSG_AGENT_NAME_REFRESH, UI_MSG_CHAR_STATUS_CHANGED and UI_MSG_CHAR_BADGES.
extern const TFrameProc<UiAgentName> AtNameProc;
extern const TFrameProc<GmPartyLabel> AtPartyProc;
extern const TFrameProc<GmSpeech> AtMonologProc;
// A button's glyph, which stays at the screen's edge when its agent is beyond it.
extern const TFrameProc<GmAgentGlyph> AtImageProc;
// Texts and numbers that rise and fade.
extern const TFrameProc<UiAgentText> AtFloatProc, AtModelTextProc;
extern const TFrameProc<UiAgentNumber> AtModelNumberProc;

// Moves all texts to their agents.
void AtUpdate(float seconds);
