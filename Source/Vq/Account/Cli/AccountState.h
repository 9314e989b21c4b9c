// The account client's state. For its own files.
#pragma once

#include <map>

#include "Base/Rtl/IdTable.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/SortedArray.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

struct AccountPromotion {
    uint32_t promotion = 0;
    uint32_t countdownSeconds = 0;
    uint32_t dueTime = 0, endTime = 0;  // as TimeGetSeconds counts
    uint32_t noticesPassed = 0;
};

// A template, or a folder of them.
struct AccountTemplateRecord {
    uint32_t id = 0;
    EAccountTemplateType type;
    std::u16string key;  // type and name, in lower case
    std::u16string name;
    std::string path;  // the file's path with the disk's case
    std::optional<AccountTemplateData> data = {};
};
using AccountTemplateTable = TIdTable<AccountTemplateRecord, &AccountTemplateRecord::key>;

using AccountUpgrades = std::map<uint32_t, TArray<ItemCode>>;

struct AccountState {
    TSortedArray<AccountFeature, &AccountFeature::feature, ACCOUNT_FEATURES> features;
    TArray<AccountPromotion> promotions;  // the current one first

    CBitArray skillBits, upgradeBits;
    AccountUpgrades upgrades, stagedUpgrades;
    bool hasUpgrades = false;

    bool isLoaded[ACCOUNT_TEMPLATE_TYPES] = {};
    AccountTemplateTable templates, folders;
};

inline AccountState& AccountGetState() { return PropContextGet()->Get<AccountState>(PROP_SLOT_ACCOUNT); }

void AccountUnlocksRegister();
