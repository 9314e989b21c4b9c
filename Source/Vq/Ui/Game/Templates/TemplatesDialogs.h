// The floating dialogs of templates, for the table of panels. Each opens on its broadcast (UiMsgGame.h). On
// the interactive thread.
//
//     FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {ACCOUNT_TEMPLATE_TYPE_SKILL, agent});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

// Shows a character's build as a code, or a code that was typed or linked: to load, save or link in the chat.
extern const TFrameProc<TemplatesCodeCreateParam> TemplatesCodeProc;
// The dialogs for loading and saving close after an attempt, and report its outcome in the chat.
extern const TFrameProc<TemplatesLoadCreateParam> TemplatesLoadProc;
extern const TFrameProc<TemplatesSaveCreateParam> TemplatesSaveProc;
// Deletes and renames templates, on a page for each type.
extern const TFrameProc<TemplatesManageCreateParam> TemplatesManageProc;

// Joins the dialogs to a game view (GmFeature.h).
class IGmView;
void TemplatesJoin(IGmView& view);
