// Keeps the figure in the scene up to date with the character's choices. A piece of armour is put on when all
// its files are there; until then an icon stands for it.
#include <unordered_set>

#include "Base/File/File.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Char/CharData.h"
#include "Vq/Composite/Data/CpsData.h"
#include "Vq/Download/Download.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Loading/Assets.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"
#include "Vq/Ui/Pregame/Msg/PregameMsg.h"

namespace {

struct SlotWaiting {
    EItemEquipSlot slot;
    bool isWaiting;
};
constexpr TFrameMsg<SlotWaiting> DOWNLOAD_MSG_SET_WAITING;

class CrDownload final : public CFrameClass {
    static constexpr uint32_t TEXT = 0, FIRST_ICON = 1;
    static constexpr float FADE_SECONDS = 0.5f, ICON_SIZE = 24, GAP = 4;

public:
    struct Shared {
        HFrameImageList icons = UiArtCreateImageList(PICTURE_CREATE_PIECES);  // by equipment slot
    };

    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameSetOpacity(Create(TEXT, CtlTextProc(TextEncodeId(TEXT_LOADING_LOADING)), CTLTEXT_STYLE_VCENTER),
                        0);
        FrameSetPosSize(Child(TEXT), {}, {0, ICON_SIZE});
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
    }

    void OnFramePrepare(float seconds) override {
        for (Icon& icon : m_icons) {
            icon.progress = std::min(icon.progress + seconds, 1.0f);
            FrameSetPosSize(Child(FIRST_ICON + icon.slot), {icon.GetX(), 0}, {ICON_SIZE, ICON_SIZE});
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(DOWNLOAD_MSG_SET_WAITING, [&](const SlotWaiting& change) {
            const bool hasIcon = std::ranges::count(m_icons, change.slot, &Icon::slot);
            if (change.slot < ITEM_EQUIP_CHEST || hasIcon == change.isWaiting) return;
            change.isWaiting ? AddIcon(change.slot) : RemoveIcon(change.slot);
            const bool hasAny = m_icons.Count();
            FrameFadeOpacity(Child(TEXT), !hasAny, hasAny, FADE_SECONDS);
        });
    }

private:
    struct Icon {
        float GetX() const { return from + (to - from) * progress; }

        EItemEquipSlot slot;
        float from, to;
        float progress;
    };

    float GetIconX(size_t place) const {
        return FrameMeasureUnbounded(Child(TEXT)).x + GAP + static_cast<float>(place) * (ICON_SIZE + GAP);
    }

    void AddIcon(EItemEquipSlot slot) {
        FrameDestroy(Child(FIRST_ICON + slot));
        const FrameId image =
            Create(FIRST_ICON + slot, CtlImageListProc({FrameGetShared<Shared>().icons, slot}));
        FrameFadeOpacity(image, 0, 1, FADE_SECONDS, FRAME_FADE_FROM_SOURCE);
        const float x = GetIconX(m_icons.Count());
        m_icons.Add({slot, x, x, 1});
    }

    void RemoveIcon(EItemEquipSlot slot) {
        FrameFadeOpacity(Child(FIRST_ICON + slot), 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
        m_icons.RemoveIf([&](const Icon& icon) { return icon.slot == slot; });
        for (size_t place = 0; place < m_icons.Count(); ++place)
            m_icons[place] = {m_icons[place].slot, m_icons[place].GetX(), GetIconX(place), 0};
    }

    TArray<Icon> m_icons;
};
constinit const TFrameProc<> CrDownloadProc = FrameProcOf<CrDownload>("CrDownload");

class CrAppearanceDoll final : public CFrameClass {
    enum : uint32_t { DOWNLOAD };

public:
    void OnFrameCreate(CrContext* context) {
        m_context = context;
        GrTextureLimitUpdates(false);
        FrameIgnoreMouse(m_frame);
        Create(DOWNLOAD, CrDownloadProc(), 0, u"Download");
        FrameSetForm(m_frame, u"CharCreate-Doll");
        FrameRegisterMsg(m_frame, CR_MSG_APPEARANCE_CHANGED, CR_MSG_SEX_CHANGED, CR_MSG_ITEM_CHANGED,
                         CR_MSG_FLAGS_CHANGED, CR_MSG_STATE_CHANGED, FRAME_MSG_PREPARE);
        ShowAppearance();
    }

    void OnFrameDestroy() override { GrTextureLimitUpdates(true); }
    void OnFrameShow(bool show) override { FrameSendMsg(GetPregame(), UI_PREGAME_MSG_FOCUS_CREATION, show); }

    void OnFramePrepare(float) override {
        // After the character's game has ended, its items are gone, and the figure stays as it is.
        if (FrameBroadcastMsg(UI_MSG_QUERY_STAY)) return;
        for (const EItemEquipSlot slot : CREATE_SLOTS)
            if (m_isStale[slot] && !m_context->IsSlotBusy(slot)) EquipSlot(slot);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(CR_MSG_APPEARANCE_CHANGED, [&] { ShowAppearance(); });
        msg.On(CR_MSG_SEX_CHANGED, [&] { ShowAppearance(); });
        msg.On(CR_MSG_ITEM_CHANGED, [&](EItemEquipSlot slot) { m_isStale[slot] = true; });
        msg.On(CR_MSG_FLAGS_CHANGED, [&] { m_isStale[ITEM_EQUIP_HELM] = true; });
        msg.On(CR_MSG_STATE_CHANGED, [&] { m_isStale.fill(true); });
    }

private:
    FrameId GetPregame() const { return m_context->GetPregameFrame(); }

    void ShowAppearance() {
        const uint32_t word = m_context->GetAppearanceWord();
        if (!word) return;
        const uint32_t before = std::exchange(m_appearance, word);
        const auto differs = [&](ECharAppearance slot) {
            return CharDataAppearanceGet(slot, word) != CharDataAppearanceGet(slot, before);
        };
        // Another body can't wear the present armour.
        if (differs(CHAR_APPEARANCE_SEX) || differs(CHAR_APPEARANCE_PROFESSION) ||
            differs(CHAR_APPEARANCE_RACE)) {
            if (before)
                for (const EItemEquipSlot slot : CREATE_SLOTS)
                    FrameSendMsg(GetPregame(), UI_PREGAME_MSG_EQUIP, {0, slot});
            m_isStale.fill(true);
        }
        FrameSendMsg(GetPregame(), UI_PREGAME_MSG_SET_APPEARANCE, word);
    }

    // Weapons and the helm would hide what the other steps change.
    bool IsShown(EItemEquipSlot slot) const {
        const bool isBodyStep = m_context->GetState() == CREATE_STATE_BODY;
        if (slot == ITEM_EQUIP_HELM) return isBodyStep && m_context->TestFlags(CREATE_FLAG_SHOW_HELM);
        return isBodyStep || slot >= ITEM_EQUIP_CHEST;
    }

    // After a change of profession, the armour for it comes a little later.
    ItemId FindItemThatFits(EItemEquipSlot slot) const {
        const ItemId item = m_context->GetSlotEquippedItem(slot);
        if (!item || !(ItemCliGetData(item).flags & ITEM_FLAG_COMPOSITE)) return item;
        const CpsRecord* armor = CpsDataGetItem(ItemCliGetData(item).fileId);
        return armor && armor->profession != m_context->GetProfession() ? 0 : item;
    }

    void EquipSlot(EItemEquipSlot slot) {
        const ItemId item = FindItemThatFits(slot);
        const bool isWaiting = m_isStale[slot] = item && !IsArtReady(item);
        FrameSendMsg(Child(DOWNLOAD), DOWNLOAD_MSG_SET_WAITING, {slot, isWaiting});
        if (std::exchange(m_isWaiting[slot], isWaiting) && isWaiting) return;
        FrameSendMsg(GetPregame(), UI_PREGAME_MSG_EQUIP, {!isWaiting && IsShown(slot) ? item : 0, slot});
    }

    bool IsArtReady(ItemId item) {
        const ItemData& data = ItemCliGetData(item);
        TArray<FileId> files;
        if (data.flags & ITEM_FLAG_COMPOSITE)
            CpsGetManifest({&data.fileId, 1}, files);
        else
            files.Add(data.fileId);
        files.RemoveIf([](FileId file) { return !file || FileExists(file); });
        for (const FileId file : files)
            if (m_requested.insert(file).second) DownloadRequest(file, DOWNLOAD_FLAG_HIGH_PRIORITY);
        return !files.Count();
    }

    CrContext* m_context = nullptr;
    uint32_t m_appearance = 0;
    std::array<bool, ITEM_EQUIP_SLOTS> m_isStale = {}, m_isWaiting = {};
    std::unordered_set<FileId> m_requested;
};

}  // namespace

constinit const CrPanelProc CrAppearanceDollProc = FrameProcOf<CrAppearanceDoll>("CrAppearanceDoll");
