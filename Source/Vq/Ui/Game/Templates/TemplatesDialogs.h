// The floating dialogs of templates, for the table of panels. Each opens on its broadcast (UiMsgGame.h). On
// the interactive thread.
//
//     FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {ACCOUNT_TEMPLATE_TYPE_SKILL, agent});
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

// Shows a character's build as a code, or a code that was typed or linked: to load, save or link in the chat.
extern const TFrameProc<TemplatesCodeCreateParam> TemplatesCodeProc;
inline constexpr GmDialog<TemplatesCodeCreateParam> DLG_TEMPLATES_CODE_EQUIP({
    .name = u"TempltCodeEquip",
    .title = TEXT_DLG_EQUIP_TEMPLATE,
    .windowFlags = GM_DIALOG_FIXED,
    .place = {0, -30},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_LOAD_EQUIPMENT,
});
inline constexpr GmDialog<TemplatesCodeCreateParam> DLG_TEMPLATES_CODE_SKILL({
    .name = u"TempltCodeSkill",
    .title = TEXT_DLG_SKILL_TEMPLATE,
    .windowFlags = GM_DIALOG_FIXED,
    .place = {0, -30},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_LOAD_SKILLS,
});
// The dialogs for loading and saving close after an attempt, and report its outcome in the chat.
extern const TFrameProc<TemplatesLoadCreateParam> TemplatesLoadProc;
inline constexpr GmDialog<TemplatesLoadCreateParam> DLG_TEMPLATES_LOAD_EQUIP({
    .name = u"TempltLoadEquip",
    .title = TEXT_DLG_EQUIP_TEMPLATE,
    .place = {0, -20, 440, 480},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_LOAD_EQUIPMENT,
    .pref = PREF_WINDOW_TEMPLATE_LOAD,
});
inline constexpr GmDialog<TemplatesLoadCreateParam> DLG_TEMPLATES_LOAD_SKILL({
    .name = u"TempltLoadSkill",
    .title = TEXT_DLG_SKILL_TEMPLATE,
    .place = {0, -20, 440, 480},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_LOAD_SKILLS,
    .pref = PREF_WINDOW_TEMPLATE_LOAD,
});
extern const TFrameProc<TemplatesSaveCreateParam> TemplatesSaveProc;
inline constexpr GmDialog<TemplatesSaveCreateParam> DLG_TEMPLATES_SAVE_EQUIP({
    .name = u"TempltSaveEquip",
    .title = TEXT_DLG_SAVE_EQUIPMENT,
    .place = {0, -20, 440, 480},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_SAVE_EQUIPMENT,
    .pref = PREF_WINDOW_TEMPLATE_SAVE_EQUIP,
});
inline constexpr GmDialog<TemplatesSaveCreateParam> DLG_TEMPLATES_SAVE_SKILL({
    .name = u"TempltSaveSkill",
    .title = TEXT_DLG_SAVE_SKILLS,
    .place = {0, -20, 440, 480},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_SAVE_SKILLS,
    .pref = PREF_WINDOW_TEMPLATE_SAVE_SKILL,
});
// Deletes and renames templates, on a page for each type.
extern const TFrameProc<TemplatesManageCreateParam> TemplatesManageProc;
inline constexpr GmDialog<TemplatesManageCreateParam> DLG_TEMPLATES_MANAGE({
    .name = u"TempltManage",
    .title = TEXT_DLG_TEMPLATES,
    .place = {0, -20, 560, 460},
    .options = DLG_OPTION_OWN_KEY,
    .key = CONST_KEY_TEMPLATE_MANAGE,
    .pref = PREF_WINDOW_TEMPLATE_MANAGE,
});

// Joins the dialogs to a game view (GmFeature.h).
class IGmView;
void TemplatesJoin(IGmView& view);
