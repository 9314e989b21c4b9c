// The templates that the player has saved: one code in each ".txt" file below Templates/Skills and
// Templates/Equipment in his folder. They belong to the current context, on the interactive thread;
// UiMsgAccount.h tells of changes.
//
//     AccountCliTemplateLoad(ACCOUNT_TEMPLATE_TYPE_SKILL);
//     for (uint32_t id = 0; AccountCliTemplateFindNext(ACCOUNT_TEMPLATE_TYPE_SKILL, u"Arena\\", id);) AddRow(id);
//     if (const auto build = AccountCliTemplateGetSkill(id)) Apply(*build);
//
// A name has a backslash between its folders, and the case of A–Z in it doesn't matter. Ids must be live. A
// failure's code is an EAccountTemplateError, and what fails leaves files and records as they were.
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

// Lists the files, unless that has been done. Each is read when it is first asked for.
void AccountCliTemplateLoad(EAccountTemplateType type);
bool AccountCliTemplateIsReady(EAccountTemplateType type);
void AccountCliTemplateUnload(EAccountTemplateType type);
std::string AccountCliTemplateGetDirPath(EAccountTemplateType type);

// What lies directly in a folder, which is empty or ends with a backslash. The id starts at 0, and ends
// there.
bool AccountCliTemplateFindNext(EAccountTemplateType type, std::u16string_view folder, uint32_t& id);
bool AccountCliTemplateDirFindNext(EAccountTemplateType type, std::u16string_view folder, uint32_t& dirId);
// Without its folders.
std::u16string_view AccountCliTemplateGetName(uint32_t id);
// Those, as AccountCliTemplateFindNext takes them.
std::u16string_view AccountCliTemplateGetFolder(uint32_t id);
// With its folders.
std::u16string_view AccountCliTemplateGetDirName(uint32_t dirId);
EAccountTemplateType AccountCliTemplateGetType(uint32_t id);

Result<AccountTemplateDataSkill> AccountCliTemplateGetSkill(uint32_t id);
Result<AccountTemplateDataEquip> AccountCliTemplateGetEquip(uint32_t id);
// In place of one of that name.
Result<void> AccountCliTemplateSave(std::u16string_view name, const AccountTemplateData& data);
// Not onto another. It gets a new id, unless only the name's case changes.
Result<void> AccountCliTemplateRename(uint32_t id, std::u16string_view newName);
Result<void> AccountCliTemplateDelete(uint32_t id);

// Without what no file's name may hold, or what would lead out of the folder. Empty when nothing is left.
std::u16string AccountCliTemplateCleanName(std::u16string_view name);
