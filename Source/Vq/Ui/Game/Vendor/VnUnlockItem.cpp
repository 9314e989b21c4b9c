// Upgrades that the account can unlock, so that its characters may make equipment with them.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Vendor/Assets.h"
#include "Vq/Ui/Game/Vendor/VnItem.h"
#include "Vq/Ui/Game/Vendor/VnPages.h"
#include "Vq/Ui/Game/Vendor/VnReward.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"

namespace {

// In the order of their pictures.
constexpr EItemType TYPES[] = {ITEM_TYPE_ANY_ARMOR, ITEM_TYPE_SWORD,    ITEM_TYPE_HAMMER, ITEM_TYPE_GLAIVE,
                               ITEM_TYPE_BOW,       ITEM_TYPE_STAFF,    ITEM_TYPE_KNIVES, ITEM_TYPE_FLAIL,
                               ITEM_TYPE_JAVELIN,   ITEM_TYPE_ANY_HELD, ITEM_TYPE_FOCUS,  ITEM_TYPE_ROD};

// What players are told that it takes.
CodedView NameUpgrades(EItemType type) {
    TextId prefix = GmApiGetItemTypeText(type, ITEM_FLAG_PREFIX),
           suffix = GmApiGetItemTypeText(type, ITEM_FLAG_SUFFIX);
    // All that is held in the other hand shares a button.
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
    static FrameRecipe Base(const uint32_t& type) {
        return GmCtlPictureBtnProc(
            {{.sheet = PICTURE_VN_ITEM_TYPES, .pushed = 1, .checkedPushed = 1, .first = 2 * type}});
    }
    void OnFrameCreate(uint32_t type) {
        FrameSetTip(m_frame, 0, UiTipTextProc(NameUpgrades(TYPES[type])));
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP, FRAME_TIP_BOTTOM);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_TOP) && CtlBtnIsChecked(m_frame))
            FrameAddArt(m_frame, update.frameRect, PICTURE_VN_PROFESSION_CHECK, FRAME_CONTENT_TOP);
    }
};
constinit const TFrameProc<uint32_t> VnUnlockItemTypeBtnProc =
    FrameProcOf<CTypeButton>("VnUnlockItemTypeBtn");

class CUnlockItemElement final : public CVnItem {
    enum : uint32_t { TAG = FIRST_OWN };

    void Build() override {
        AddText(TAG, TEXT_ID_EMPTY,
                {.color = UI_COLOR_DISABLED, .styles = CTLTEXT_STYLE_RIGHT, .name = u"TxtTag"});
        SetForm(u"VnUnlockItem-Item");
    }
    void Update(bool) override {
        const bool isUnlocked = !ItemCliGetUnlockCost(GetItem());
        CtlTextSetCodedText(Child(TAG), TextEncodeId(isUnlocked ? TextId{TEXT_VN_UNLOCKED} : TEXT_ID_EMPTY));
    }
};
constinit const TFrameProc<ItemId> VnUnlockItemElementProc =
    FrameProcOf<CUnlockItemElement>("VnUnlockItemElement");

class CUnlockItem final : public CVnPage {
    static constexpr uint32_t ASK = 0x0F00'0000;
    enum : uint32_t { POINTS = FIRST_OWN, COST, CREDITS, FIRST_TYPE };

    void Build(const VnServiceParam&) override {
        AddHelp(TEXT_VN_UPGRADE_HELP);
        AddText(POINTS, TEXT_ID_EMPTY, {.color = UI_COLOR_GOLD, .name = u"TxtPoints"});
        AddText(COST, TEXT_ID_EMPTY, {.styles = CTLTEXT_STYLE_VCENTER, .name = u"TxtCost"});
        AddMarkup(CREDITS, TEXT_ID_EMPTY, {.name = u"TxtCredits"});
        for (uint32_t type = 0; type < std::size(TYPES); ++type)
            Create(FIRST_TYPE + type, VnUnlockItemTypeBtnProc(type),
                   CTL_BTN_STYLE_RADIO | (type ? 0 : CTL_BTN_STYLE_GROUP), StrPrintf(u"typeBtn%u", type));
        CtlBtnSetChecked(Child(FIRST_TYPE), true);
        AddList(VnUnlockItemElementProc);
        AddDetail(VnUnlockItemElementProc());
        AddButtons({TEXT_VN_UNLOCK, u"BtnUnlock", SOUND_BOUGHT});
        FrameSetForm(m_frame, u"VnUnlockItem");
        FrameRegisterMsg(m_frame, UI_MSG_ACCOUNT_FEATURE_ADDED, UI_MSG_CHAR_STAT_CHANGED,
                         UI_MSG_VENDOR_UNLOCK_ITEMS, UI_MSG_VENDOR_ITEM_UNLOCKED);
    }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        const uint32_t type = notify.childCode - FIRST_TYPE;
        if (type >= std::size(TYPES)) return;
        notify.On(notify.childCode, CTL_BTN_NOTIFY_CHECKED, [&] {
            m_items.Clear();
            GmCtlGroupListRefresh(Child(LIST));
            CharCliDialogReply(TYPES[type] | ASK);
        });
    }

    void OnPageMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_VENDOR_UNLOCK_ITEMS, [&](const UiVendorItems& list) {
            m_items = VnItemGetKnown(list.items);
            m_items.RemoveIf([](ItemId item) { return GetReward(item) == VN_REWARD_NONE; });
            GmCtlGroupListRefresh(Child(LIST));
        });
        // Its place and the selection go to what it has become.
        msg.On(UI_MSG_VENDOR_ITEM_UNLOCKED, [&](const UiVendorItemUnlocked& change) {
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

    // Those for armour are grouped by who wears it; his own are open at first.
    void List(TArray<GmCtlGroup>& groups) override {
        const ECharProfession own = CharCliAgentGetPrimaryProfession(CharCliAgentGetControlled());
        GmCtlGroup others = {.code = CHAR_PROFESSIONS};
        for (uint32_t profession = 0; profession < CHAR_PROFESSIONS; ++profession)
            groups.Add({.code = profession,
                        .title = CodedString(
                            TextEncodeId(profession ? ConstCharGetProfessionName(ECharProfession(profession))
                                                    : TextId{TEXT_VN_ANYBODY})),
                        .isOpen = !profession || profession == own});
        for (const ItemId item : m_items) {
            if (!ItemCliValidate(item)) continue;
            const ECharProfession profession = ItemCliGetProfession(item);
            if (ItemCliGetUpgradeTargetType(item) != ITEM_TYPE_ANY_ARMOR)
                others.ids.Add(item);
            else
                groups[profession < CHAR_PROFESSIONS ? profession : 0].ids.Add(item);
        }
        groups.Add(std::move(others));
    }

    static EVnReward GetReward(ItemId item) {
        if (!ItemCliValidate(item) || ItemCliGetData(item).type != ITEM_TYPE_COMPONENT) return VN_REWARD_NONE;
        const EItemType target = ItemCliGetUpgradeTargetType(item);
        if (target == ITEM_TYPE_ANY_ARMOR) return VN_REWARD_ARMOR_UPGRADE;
        const bool isWeapon = target == ITEM_TYPE_SHIELD || std::ranges::count(TYPES, target) ||
                              (target >= ITEM_TYPE_ANY_WEAPON && target <= ITEM_TYPE_ANY_CASTER);
        return isWeapon ? VN_REWARD_WEAPON_UPGRADE : VN_REWARD_NONE;
    }
    // 0 for none, and for one that is unlocked.
    uint32_t GetCost() const { return ItemCliValidate(GetChosen()) ? ItemCliGetUnlockCost(GetChosen()) : 0; }

    bool CanAct() const override { return GetCost() && VnRewardCanPay(GetReward(GetChosen()), GetCost()); }
    bool Act() override {
        const ItemId item = GetChosen();
        constexpr uint8_t one = 1;
        return CharCliTransact(CHAR_TRANSACTION_UNLOCK_ITEM, {},
                               {.items = {&item, 1}, .quantities = {&one, 1}});
    }

    void ShowState() override {
        const EVnReward reward = GetCost() ? GetReward(GetChosen()) : VN_REWARD_NONE;
        CtlTextSetCodedText(Child(POINTS), VnRewardFormatPoints());
        CtlTextMlSetCodedText(Child(CREDITS), VnRewardFormatCredits(reward));
        FrameShow(Child(COST), reward != VN_REWARD_NONE);
        if (reward == VN_REWARD_NONE) return;
        CtlTextSetCodedText(Child(COST), VnRewardFormatCost(reward, GetCost()));
        CtlTextSetColor(Child(COST), VnRewardCanPay(reward, GetCost()) ? UI_COLOR_GOLD : UI_COLOR_ERROR);
    }

    TArray<ItemId> m_items;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnUnlockItemProc = FrameProcOf<CUnlockItem>("VnUnlockItem");
