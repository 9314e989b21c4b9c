// The page on which the account unlocks upgrades, so that its characters may make equipment with them.
#include "Base/Rtl/Find.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Merchant/VnUnlockPage.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

namespace {

// The types of items that can be upgraded, in the order of their buttons.
struct UpgradedType {
    EItemType type;
    uint32_t picture;
};
constexpr UpgradedType TYPES[] = {{ITEM_TYPE_ANY_ARMOR, 0}, {ITEM_TYPE_SWORD, 2},  {ITEM_TYPE_HAMMER, 4},
                                  {ITEM_TYPE_GLAIVE, 6},    {ITEM_TYPE_BOW, 8},    {ITEM_TYPE_STAFF, 10},
                                  {ITEM_TYPE_KNIVES, 12},   {ITEM_TYPE_FLAIL, 14}, {ITEM_TYPE_JAVELIN, 16},
                                  {ITEM_TYPE_FOCUS, 20},    {ITEM_TYPE_ROD, 22},   {ITEM_TYPE_ANY_HELD, 18}};

// The names of the upgrades that a type of item takes.
CodedView NameUpgrades(EItemType type) {
    TextId prefix = GmApiGetItemTypeText(type, ITEM_FLAG_PREFIX),
           suffix = GmApiGetItemTypeText(type, ITEM_FLAG_SUFFIX);
    // Shields and focus items share a button.
    if (type == ITEM_TYPE_FOCUS) prefix = GmApiGetItemTypeText(ITEM_TYPE_SHIELD, ITEM_FLAG_SUFFIX);
    if (type == ITEM_TYPE_FOCUS || type == ITEM_TYPE_ANY_ARMOR) std::swap(prefix, suffix);
    if (prefix == TEXT_ID_NONE && suffix == TEXT_ID_NONE)
        return TextEncodeId(GmApiGetItemTypeText(type, ITEM_FLAG_INSCRIPTION));
    if (prefix == TEXT_ID_NONE || suffix == TEXT_ID_NONE)
        return TextEncodeId(prefix == TEXT_ID_NONE ? suffix : prefix);
    return TextEncodeId(TEXT_VN_UPGRADE_BOTH, TextEncodeId(prefix), TextEncodeId(suffix));
}

class CTypeButton final : public CFrameClass {
public:
    static FrameRecipe Base(const UpgradedType& upgraded) {
        return GmCtlPictureBtnProc(
            {{.sheet = PICTURE_VN_ITEM_TYPES, .pushed = 1, .checkedPushed = 1, .first = upgraded.picture}});
    }
    void OnFrameCreate(const UpgradedType& upgraded) {
        FrameSetTip(m_frame, 0, UiTipTextProc(NameUpgrades(upgraded.type)));
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP, FRAME_TIP_BOTTOM);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_TOP) && CtlBtnIsChecked(m_frame))
            FrameAddArt(m_frame, update.frameRect, PICTURE_VN_PROFESSION_CHECK, FRAME_CONTENT_TOP);
    }
};
constinit const TFrameProc<UpgradedType> VnUnlockItemTypeBtnProc =
    FrameProcOf<CTypeButton>("VnUnlockItemTypeBtn");

class CUnlockItemElement final : public CVnItem {
    enum : uint32_t { TAG = FIRST_OWN };

    void Build() override {
        AddText(TAG, TEXT_VN_UNLOCKED,
                {.color = UI_COLOR_DISABLED,
                 .styles = CTLTEXT_STYLE_RIGHT | FRAME_STYLE_HIDDEN,
                 .name = u"TxtTag"});
    }
    // Unlocked upgrades have a plain name, without a colour.
    void AdjustNameStyle(uint32_t& style) const override {
        if (!ItemCliGetUnlockCost(GetItem())) style &= ~uint32_t{ITEM_NAME_COLORED};
    }
    FrameRecipe GetTip() const override { return GmTipItemLockedProc(GetItem()); }
    void Update(bool) override {
        const bool isUnlocked = !ItemCliGetUnlockCost(GetItem());
        FrameShow(Child(TAG), isUnlocked);
        SetForm(isUnlocked ? u"VnUnlockItem-Item-Unlocked" : u"VnUnlockItem-Item");
    }
};
constinit const TFrameProc<ItemId> VnUnlockItemElementProc =
    FrameProcOf<CUnlockItemElement>("VnUnlockItemElement");

class CUnlockItem final : public CVnUnlockPage {
    void Build(const VnServiceParam&) override {
        AddHelp(TEXT_VN_UPGRADE_HELP);
        for (const UpgradedType& upgraded : TYPES)
            AddFilter(VnUnlockItemTypeBtnProc(upgraded), &upgraded == TYPES);
        AddList(VnUnlockItemElementProc, 0);
        AddDetail(VnUnlockItemElementProc());
        AddCosts({.detail = 94, .leastList = 60});
        AddCredits();
        AddButtons({TEXT_VN_UNLOCK, u"BtnUnlock", SOUND_BOUGHT});
        FrameRegisterMsg(m_frame, UI_MSG_VENDOR_UNLOCK_ITEMS, UI_MSG_VENDOR_ITEM_UNLOCKED);
    }

    void ChooseFilter(uint32_t filter) override {
        m_items.Clear();
        CtlFrameListClear(Child(LIST));
        CharCliDialogReply(TYPES[filter].type | CHAR_UNLOCK_UPGRADES);
    }

    void OnPageMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_VENDOR_UNLOCK_ITEMS, [&](const UiMerchantItems& list) {
            m_items = VnItemGetKnown(list.items);
            m_items.RemoveIf([](ItemId item) { return GetReward(item) == VN_REWARD_NONE; });
            CtlFrameListClear(Child(LIST));
        });
        // The unlocked item takes the old one's place in the list, and its selection.
        msg.On(UI_MSG_VENDOR_ITEM_UNLOCKED, [&](const UiMerchantItemUnlocked& change) {
            const auto item = std::ranges::find(m_items, change.oldItem);
            if (item == m_items.end()) return;
            const bool isKnown =
                ItemCliValidate(change.newItem) && std::ranges::count(m_items, change.newItem) == 0;
            if (isKnown && GetChosen() == change.oldItem) CtlFrameListSelect(Child(LIST), change.newItem);
            if (isKnown)
                *item = change.newItem;
            else if (change.newItem != change.oldItem)
                m_items.RemoveAt(static_cast<size_t>(item - m_items.begin()));
            GmCtlGroupListRefresh(Child(LIST));
        });
    }

    // Upgrades for armour are grouped by the profession that wears it; the group of the player's own is open
    // at first.
    void List(TArray<GmCtlGroup>& groups) override {
        for (const ItemId item : m_items) {
            if (!ItemCliValidate(item)) continue;
            const bool isForArmor = ItemCliGetUpgradeTargetType(item) == ITEM_TYPE_ANY_ARMOR;
            const ECharProfession profession = ItemCliGetProfession(item);
            const uint32_t code = !isForArmor                     ? CHAR_PROFESSIONS
                                  : profession < CHAR_PROFESSIONS ? uint32_t{profession}
                                                                  : uint32_t{CHAR_PROFESSION_NONE};
            if (!FindBy(groups, &GmCtlGroup::code, code)) groups.Add(MakeGroup(code));
            FindBy(groups, &GmCtlGroup::code, code)->ids.Add(item);
        }
    }
    static GmCtlGroup MakeGroup(uint32_t profession) {
        if (profession == CHAR_PROFESSIONS) return {.code = profession};
        const TextId name =
            profession ? ConstCharGetProfessionName(ECharProfession(profession)) : TextId{TEXT_VN_ANYBODY};
        const bool isOwn = profession == CharCliAgentGetPrimaryProfession(CharCliAgentGetControlled());
        return {.code = profession, .title = CodedString(TextEncodeId(name)), .isOpen = !profession || isOwn};
    }

    static EVnReward GetReward(ItemId item) {
        if (!ItemCliValidate(item) || ItemCliGetData(item).type != ITEM_TYPE_COMPONENT) return VN_REWARD_NONE;
        const EItemType target = ItemCliGetUpgradeTargetType(item);
        if (target == ITEM_TYPE_ANY_ARMOR) return VN_REWARD_ARMOR_UPGRADE;
        const bool isWeapon = target == ITEM_TYPE_SHIELD ||
                              std::ranges::count(TYPES, target, &UpgradedType::type) ||
                              (target >= ITEM_TYPE_ANY_WEAPON && target <= ITEM_TYPE_ANY_CASTER);
        return isWeapon ? VN_REWARD_WEAPON_UPGRADE : VN_REWARD_NONE;
    }
    VnUnlockPrice GetPrice() const override {
        const uint32_t cost = ItemCliValidate(GetChosen()) ? ItemCliGetUnlockCost(GetChosen()) : 0;
        return cost ? VnUnlockPrice{GetReward(GetChosen()), cost} : VnUnlockPrice{};
    }
    bool Act() override {
        const ItemId item = GetChosen();
        constexpr uint8_t one = 1;
        return CharCliTransact(CHAR_TRANSACTION_UNLOCK_ITEM, {},
                               {.items = {&item, 1}, .quantities = {&one, 1}});
    }

    TArray<ItemId> m_items;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnUnlockItemProc = FrameProcOf<CUnlockItem>("VnUnlockItem");
