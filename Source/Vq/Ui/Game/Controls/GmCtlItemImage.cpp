#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"

#include "Base/File/PendingFile.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstItemPvp.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Controls/Assets.h"
#include "Vq/Ui/Game/Panels/GmPanels.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

enum : uint32_t { LAYER_BACKGROUND = 1, LAYER_ICON, LAYER_FRAME = 4, LAYER_MARKS, LAYER_COUNT };

// A picture of equal cells, in rows.
struct Sheet {
    const PictureAsset& picture;
    Coord2u cell;
    uint32_t columns;
};
constexpr Sheet BACKGROUNDS = {PICTURE_ITEM_BACKGROUNDS, {52, 64}, 2},
                FRAMES = {PICTURE_ITEM_FRAMES, {52, 64}, 2}, KEYS_SHEET = {PICTURE_ITEM_KEYS, {24, 24}, 5},
                DIGITS = {PICTURE_ITEM_DIGITS, {20, 20}, 6}, MARK_A = {PICTURE_ITEM_MARK, {32, 32}, 1};
constexpr uint32_t DIGITS_MARK_B = 11;

// The parts' places, in units of the art's height. The slot leaves the top tenth of that free.
constexpr float ART_SCALE = 10.0f / 9, DIGIT_PITCH = 0.1875f;
constexpr float ICON_SHARE = 0.8125f;  // of an item's picture has the item, from the left
constexpr RectF SLOT_RECT = {0, 0, 0.734375f, 1}, ICON_RECT = {0, 0, ICON_SHARE, 1},
                KEY_RECT = {0.34375f, -0.03125f, 0.84375f, 0.46875f},
                MARK_A_RECT = {0.3125f, 0, 0.8125f, 0.5f}, MARK_B_RECT = {0.4375f, 0.0625f, 0.75f, 0.375f},
                DIGIT_RECT = {0, 0.625f, 0.3125f, 0.9375f};

struct Look {
    FileId fileId = 0;
    uint32_t flags = 0;
};
// No file for an item that doesn't exist.
Look GetLook(const GmCtlItem& item) {
    const auto of = [](const auto& row) {
        return Look{row.flags & ITEM_FLAG_COMPOSITE ? CpsGetItemGeometry(row.fileId) : row.fileId, row.flags};
    };
    switch (item.type) {
        case GM_CTL_ITEM_TYPE_ITEM: return ItemCliValidate(item.id) ? of(ItemCliGetData(item.id)) : Look();
        case GM_CTL_ITEM_TYPE_PVP:
            return item.id < ITEM_PVP_ITEM_COUNT ? of(ConstItemPvpGetItem(item.id)) : Look();
        default:
            return item.id < ITEM_PVP_UNLOCK_COUNT ? Look{of(ConstItemPvpGetUnlock(item.id)).fileId} : Look();
    }
}

bool Exists(const GmCtlItem& item) {
    if (!item.id) return false;
    return item.type == GM_CTL_ITEM_TYPE_ITEM ? ItemCliValidate(item.id) : GetLook(item).fileId != 0;
}

bool IsWaitingForFile(const GmCtlItem& item) {
    const FileId fileId = GetLook(item).fileId;
    return fileId && !FileExists(fileId) && FileRequest(fileId) != FILE_MISSING;
}

HGrTexture GetIcon(const GmCtlItem& item) {
    if (item.type == GM_CTL_ITEM_TYPE_PVP) return UiIconGetPvpItemImage(item.id, item.dye);
    return item.type == GM_CTL_ITEM_TYPE_ITEM ? UiIconGetItemImage(item.id) : UiIconGetUnlockImage(item.id);
}

uint32_t GetRarityColor(uint32_t itemFlags) {
    constexpr uint32_t RED = 0xFFED1C24, GREEN = 0xFF00FF00, VIOLET = 0xFFAF78FF, GOLD = 0xFFFFD232;
    if (itemFlags & ITEM_FLAG_UNIQUE) return itemFlags & ITEM_FLAG_PVP ? RED : GREEN;
    if (itemFlags & ITEM_FLAG_UNCOMMON) return VIOLET;
    return itemFlags & ITEM_FLAG_RARE ? GOLD : UI_COLOR_WHITE;
}

// A key's cell in the sheet of labels: 1 to 9, 0, then F1 to F12.
std::optional<uint32_t> GetKeyCell(uint32_t key) {
    constexpr uint32_t KEYPAD_0 = 0x5F, DIGIT_KEYS = 10, FUNCTION_KEYS = 12;
    for (const uint32_t zero : {uint32_t{'0'}, KEYPAD_0})
        if (key - zero < DIGIT_KEYS) return (key - zero + DIGIT_KEYS - 1) % DIGIT_KEYS;
    if (key - KEY_F1 < FUNCTION_KEYS) return DIGIT_KEYS + key - KEY_F1;
    return {};
}

constexpr TFrameNotify<> LOADING_NOTIFY_ARRIVED;

class CLoading final : public CFrameClass {
    static constexpr float POLL_SECONDS = 0.1f, FADE_SECONDS = 0.75f;

public:
    void OnFrameCreate(const GmCtlItem& item) {
        m_item = item;
        FrameIgnoreMouse(m_frame);
        FrameSetTimer(m_frame, 0, POLL_SECONDS);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddArt(m_frame, update.clientRect, PICTURE_ITEM_LOADING, FRAME_CONTENT_IMAGE);
    }
    void OnFrameTimer(const FrameMsgTimer&) override {
        if (IsWaitingForFile(m_item)) return FrameSetTimer(m_frame, 0, POLL_SECONDS);
        FrameFadeOpacity(m_frame, 1, 0, FADE_SECONDS, FRAME_FADE_DESTROY);
        FrameNotify(m_frame, LOADING_NOTIFY_ARRIVED);
    }

private:
    GmCtlItem m_item;
};
constinit const TFrameProc<GmCtlItem> GmCtlItemImageLoadingProc =
    FrameProcOf<CLoading>("GmCtlItemImageLoading");

class CItemImage final : public CFrameClass {
    enum : uint32_t { LOADING };

public:
    void OnFrameCreate(const GmCtlItemImageParams& params) {
        m_style = params.style;
        SetItem(params.item);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_ICON_CHANGED, UI_MSG_PREF_CHANGED);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = m_size; }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(LOADING, LOADING_NOTIFY_ARRIVED, [&] {
            if (m_item.type == GM_CTL_ITEM_TYPE_ITEM) UiIconDropItem(m_item.id);
            FrameClearContent(m_frame);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        const auto change = [&](auto& member, const auto& value) {
            member = value;
            UpdateTip();
            FrameClearContent(m_frame);
        };
        msg.On(GM_CTL_ITEM_MSG_GET_ID, [&](uint32_t& id) { id = m_item.id; });
        msg.On(GM_CTL_ITEM_MSG_GET_COUNT, [&](uint32_t& count) { count = GetCount(); });
        msg.On(GM_CTL_ITEM_MSG_SET_COUNT, [&](std::optional<uint32_t> count) { change(m_count, count); });
        msg.On(GM_CTL_ITEM_MSG_SET_STYLE, [&](uint32_t style) { change(m_style, style); });
        msg.On(GM_CTL_ITEM_MSG_SET_LABEL, [&](uint32_t key) { change(m_labelKey, key); });
        msg.On(GM_CTL_ITEM_MSG_SET_ITEM, [&](const GmCtlItem& item) { SetItem(item); });
        msg.On(GM_CTL_ITEM_MSG_SET_SIZE, [&](Coord2f size) {
            m_size = size;
            FrameInvalidateSize(m_frame);
        });
        msg.On(UI_MSG_ITEM_ICON_CHANGED, [&](uint32_t itemId) {
            if (itemId == m_item.id) FrameClearContent(m_frame);
        });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_INVENTORY_RARITY) FrameClearContent(m_frame);
        });
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const bool hasItem = Exists(m_item);
        if (update.HasLayer(LAYER_BACKGROUND) && !Has(GM_CTL_ITEM_STYLE_NO_BACKGROUND))
            AddBackground(hasItem);
        if (update.HasLayer(LAYER_FRAME)) AddCell(FRAMES, GetFrameCell(), SLOT_RECT, LAYER_FRAME);
        if (!hasItem) return;
        if (update.HasLayer(LAYER_ICON)) AddIcon();
        if (update.HasLayer(LAYER_MARKS)) AddMarks();
        if (update.HasLayer(LAYER_COUNT) && Has(GM_CTL_ITEM_STYLE_COUNT)) AddCount();
    }

private:
    bool Has(uint32_t style) const { return m_style & style; }

    uint32_t GetCount() const {
        const bool hasQuantity = m_item.type == GM_CTL_ITEM_TYPE_ITEM && Exists(m_item);
        return m_count.value_or(hasQuantity ? ItemCliGetQuantity(m_item.id) : 0);
    }

    void SetItem(const GmCtlItem& item) {
        m_item = item.type == GM_CTL_ITEM_TYPE_ITEM || Exists(item) ? item : GmCtlItem();
        FrameDestroy(Child(LOADING));
        if (m_item.id && IsWaitingForFile(m_item))
            Create(LOADING, GmCtlItemImageLoadingProc(m_item), FRAME_STYLE_FILL_PARENT);
        UpdateTip();
        FrameClearContent(m_frame);
    }

    void UpdateTip() const {
        const bool hasTip = Exists(m_item) && !Has(GM_CTL_ITEM_STYLE_DIMMED | GM_CTL_ITEM_STYLE_NO_TIP);
        const GmChild tip = hasTip ? GmPanelsGet().itemTip({m_item, m_count}) : GmChild();
        if (!tip) return FrameClearTip(m_frame);
        FrameSetTip(m_frame, tip.styles, tip.recipe);
        if (Has(GM_CTL_ITEM_STYLE_TIP_SIDE))
            FrameSetTipPlacement(m_frame, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_RIGHT);
        else
            FrameSetTipPlacement(m_frame, FRAME_TIP_TOP | FRAME_TIP_RIGHT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT);
    }

    RectF Scale(const RectF& rect) const {
        const float by = FrameGetClientSize(m_frame).y * ART_SCALE;
        return {rect.x0 * by, rect.y0 * by, rect.x1 * by, rect.y1 * by};
    }

    HGrModel AddCell(const Sheet& sheet, uint32_t index, const RectF& rect, uint32_t layer) const {
        const Coord2u corner = {index % sheet.columns * sheet.cell.x, index / sheet.columns * sheet.cell.y};
        return FrameAddArt(m_frame, Scale(rect), {sheet.picture, GR_TEXOP_BLEND, GR_TEXFLAG_TINTED}, corner,
                           sheet.cell, layer);
    }

    uint32_t GetFrameCell() const {
        if (Has(GM_CTL_ITEM_STYLE_ALT_BACKGROUND)) return 3;
        return Has(GM_CTL_ITEM_STYLE_DIMMED) ? 2 : Has(GM_CTL_ITEM_STYLE_FRAME_1);
    }

    void AddBackground(bool hasItem) const {
        constexpr uint32_t PALE_CELL = 1;  // is tinted
        const uint32_t cell = Has(GM_CTL_ITEM_STYLE_BACKGROUND_2)     ? 2
                              : Has(GM_CTL_ITEM_STYLE_ALT_BACKGROUND) ? 3
                                                                      : 0;
        const bool showsRarity = hasItem && !cell && PrefGetFlag(PREF_FLAG_INVENTORY_RARITY);
        const uint32_t color = showsRarity ? GetRarityColor(GetLook(m_item).flags) : UI_COLOR_WHITE;
        const HGrModel model =
            AddCell(BACKGROUNDS, color == UI_COLOR_WHITE ? cell : PALE_CELL, SLOT_RECT, LAYER_BACKGROUND);
        if (model) GrModelSetColor(model, color);
    }

    void AddIcon() const {
        // The cache would keep the picture that stands in for a missing one.
        if (IsWaitingForFile(m_item)) return;
        // Dims by colour alone, since the model's alpha is the frame's opacity.
        constexpr uint32_t DIMMED = 0xFF909090;
        const HGrTexture icon =
            Has(GM_CTL_ITEM_STYLE_PLACEHOLDER_ICON) ? UiArtLoadTexture(PICTURE_ITEM_HIDDEN) : GetIcon(m_item);
        const HGrModel model = FrameAddMaterial(m_frame, Scale(ICON_RECT), UiArtCreateMaterial(icon),
                                                {ICON_SHARE, 1}, {}, LAYER_ICON);
        if (model && Has(GM_CTL_ITEM_STYLE_DIMMED)) GrModelSetColor(model, DIMMED);
    }

    void AddMarks() const {
        if (Has(GM_CTL_ITEM_STYLE_MARK_A))
            AddCell(MARK_A, 0, MARK_A_RECT, LAYER_MARKS);
        else if (Has(GM_CTL_ITEM_STYLE_MARK_B))
            AddCell(DIGITS, DIGITS_MARK_B, MARK_B_RECT, LAYER_MARKS);
        if (const auto cell = GetKeyCell(m_labelKey)) AddCell(KEYS_SHEET, *cell, KEY_RECT, LAYER_MARKS);
    }

    void AddCount() const {
        constexpr uint32_t LARGEST_SHOWN = 9999;
        if (GetCount() < 2) return;
        RectF rect = DIGIT_RECT;
        for (const char digit : std::to_string(std::min(GetCount(), LARGEST_SHOWN))) {
            AddCell(DIGITS, static_cast<uint32_t>(digit - '0'), rect, LAYER_COUNT);
            rect.x0 += DIGIT_PITCH;
            rect.x1 += DIGIT_PITCH;
        }
    }

    GmCtlItem m_item;
    uint32_t m_style = 0, m_labelKey = 0;
    std::optional<uint32_t> m_count;
    Coord2f m_size = {1, 1};
};

}  // namespace

constinit const TFrameProc<GmCtlItemImageParams> GmCtlItemImageProc =
    FrameProcOf<CItemImage>("GmCtlItemImage");
