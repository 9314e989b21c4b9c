// Templates are saved builds. Players exchange them as codes: short lines of text. A code uses Base64's
// letters, but with the least significant bits first. Stateless: any thread may call.
//
//     if (const auto build = AccountTemplateDecodeSkill(pasted)) Show(*build);
#pragma once

#include <array>
#include <optional>
#include <string>
#include <variant>

#include "Base/Rtl/Array.h"

struct AccountTemplateAttrib {
    uint32_t attrib, rank;

    bool operator==(const AccountTemplateAttrib&) const = default;
};
struct AccountTemplateDataSkill {
    uint32_t profPrimary = 0, profSecondary = 0;
    TArray<AccountTemplateAttrib> attribs;
    std::array<uint32_t, 8> skills = {};  // 0 for an empty slot

    bool operator==(const AccountTemplateDataSkill&) const = default;
};

struct AccountTemplateItem {
    uint32_t slot = 0, pvpItemIndex = 0, color = 0;
    TArray<uint32_t> unlocks;

    bool operator==(const AccountTemplateItem&) const = default;
};
struct AccountTemplateDataEquip {
    TArray<AccountTemplateItem> items;

    bool operator==(const AccountTemplateDataEquip&) const = default;
};

// Nothing for a record that can't be encoded.
std::optional<std::u16string> AccountTemplateEncode(const AccountTemplateDataSkill& data);
std::optional<std::u16string> AccountTemplateEncode(const AccountTemplateDataEquip& data);

// A code ends at the first character outside its alphabet. The result is valid in the game's tables.
std::optional<AccountTemplateDataSkill> AccountTemplateDecodeSkill(std::u16string_view code);
std::optional<AccountTemplateDataEquip> AccountTemplateDecodeEquip(std::u16string_view code);
using AccountTemplateData = std::variant<AccountTemplateDataSkill, AccountTemplateDataEquip>;
std::optional<AccountTemplateData> AccountTemplateDecodeAny(std::u16string_view code);

// Whether any attribute or skill belongs to the secondary profession.
bool AccountTemplateUsesSecondary(const AccountTemplateDataSkill& data);
// Removes a secondary profession that isn't used.
void AccountTemplateNormalizeSkill(AccountTemplateDataSkill& data);
