// The player's saved templates: one code in each ".txt" file below Templates/Skills and Templates/Equipment
// in his folder. The state belongs to the current context, on the interactive thread. UiMsgAccount.h has the
// broadcasts of changes.
//
//     AccountCliTemplateLoad(ACCOUNT_TEMPLATE_TYPE_SKILL);
//     for (uint32_t id = 0; AccountCliTemplateFindNext(ACCOUNT_TEMPLATE_TYPE_SKILL, u"Arena\\", id);) AddRow(id);
//     if (const auto build = AccountCliTemplateGetSkill(id)) Apply(*build);
//
// Names may include folders, separated by backslashes, and ignore the case of A–Z. Ids must be live. A
// failure has an EAccountTemplateError as its code, and leaves files and records unchanged.
#pragma once

#include "Base/Rtl/Result.h"
#include "Vq/Account/AcctTemplate.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"

enum EAccountTemplateType : uint8_t {
    ACCOUNT_TEMPLATE_TYPE_SKILL,
    ACCOUNT_TEMPLATE_TYPE_EQUIP,
    ACCOUNT_TEMPLATE_TYPES,
};
enum EAccountTemplateError {
    ACCOUNT_TEMPLATE_ERROR_CODE,
    ACCOUNT_TEMPLATE_ERROR_NAME,
    ACCOUNT_TEMPLATE_ERROR_FILE,
};

// Lists the files, unless that has been done. A file is read when its template is first asked for.
void AccountCliTemplateLoad(EAccountTemplateType type);
bool AccountCliTemplateIsReady(EAccountTemplateType type);
void AccountCliTemplateUnload(EAccountTemplateType type);
std::string AccountCliTemplateGetDirPath(EAccountTemplateType type);

// Iterates over the direct content of a folder, which is empty or ends with a backslash. The id starts at 0,
// and is 0 again at the end.
bool AccountCliTemplateFindNext(EAccountTemplateType type, std::u16string_view folder, uint32_t& id);
bool AccountCliTemplateDirFindNext(EAccountTemplateType type, std::u16string_view folder, uint32_t& dirId);
// The name without its folders.
std::u16string_view AccountCliTemplateGetName(uint32_t id);
// The template's folders, in the form for AccountCliTemplateFindNext.
std::u16string_view AccountCliTemplateGetFolder(uint32_t id);
// The folder's name with its parent folders.
std::u16string_view AccountCliTemplateGetDirName(uint32_t dirId);
EAccountTemplateType AccountCliTemplateGetType(uint32_t id);

Result<AccountTemplateDataSkill> AccountCliTemplateGetSkill(uint32_t id);
Result<AccountTemplateDataEquip> AccountCliTemplateGetEquip(uint32_t id);
// Replaces an existing template of the same name.
Result<void> AccountCliTemplateSave(std::u16string_view name, const AccountTemplateData& data);
// Fails if the new name exists. The template gets a new id, unless only the name's case changes.
Result<void> AccountCliTemplateRename(uint32_t id, std::u16string_view newName);
Result<void> AccountCliTemplateDelete(uint32_t id);

// Removes characters that no file name may have, and parts that would lead out of the folder. Empty when
// nothing is left.
std::u16string AccountCliTemplateCleanName(std::u16string_view name);
