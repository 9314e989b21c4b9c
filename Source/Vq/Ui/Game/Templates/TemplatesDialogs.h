// The floating dialogs of templates, for the table of panels. Each opens on its broadcast (UiMsgGame.h). On
// the interactive thread.
//
//     FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {ACCOUNT_TEMPLATE_TYPE_SKILL, agent});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

// The code of a character's build, or one that is typed or was linked: to load, to save or to link in the
// chat.
extern const TFrameProc<TemplatesCodeCreateParam> TemplatesCodeProc;
// These two close after an attempt, and tell in the chat how it went.
extern const TFrameProc<TemplatesLoadCreateParam> TemplatesLoadProc;
extern const TFrameProc<TemplatesSaveCreateParam> TemplatesSaveProc;
// A page for each type, to delete and rename.
extern const TFrameProc<TemplatesManageCreateParam> TemplatesManageProc;

// In each game view.
class IGmView;
void TemplatesJoin(IGmView& view);
