#include "Vq/Ui/Game/Templates/TemplatesListEntry.h"

#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Game/Templates/TemplatesSummary.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

// In the list's order.
enum EKind : uint8_t { KIND_WAY_UP, KIND_FOLDER, KIND_TEMPLATE, KIND_UNFIT_TEMPLATE };

struct SortKey {
    EKind kind;
    std::u16string_view name;
};
constexpr TFrameMsg<FrameNothing, SortKey> MSG_GET_KEY{86};

class CEntry final : public CFrameClass {
    enum : uint32_t { IMAGE_FOLDER, IMAGE_WAY_UP, IMAGE_TEMPLATE };
    static constexpr float ICON_SIDE = 16, INDENT = 20, LEAST_HEIGHT = 20;

public:
    struct Shared {
        HFrameImageList icons = UiArtCreateImageList(PICTURE_TEMPLATES_ENTRIES);
    };

    void OnFrameCreate(const TemplatesListEntry& entry) {
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET, 0);
        m_agent = entry.agent;
        m_templateId = entry.what.GetTemplate();
        if (m_templateId) {
            FrameRegisterMsg(m_frame, UI_MSG_TEMPLATE_CHANGED, UI_MSG_CHAR_PROFESSION_MASK);
            return ReadTemplate();
        }
        const std::u16string_view path = entry.what.id ? AccountCliTemplateGetDirName(entry.what.id) : u"..";
        m_name = path.substr(path.rfind(u'\\') + 1);
        m_kind = entry.what.id ? KIND_FOLDER : KIND_WAY_UP;
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {1, 0, 1, 2}; }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Coord2f text =
            FrameMeasureText(m_frame, m_name, {std::min(INDENT, available.x), 0, available.x, available.y});
        desired = {text.x + INDENT, std::max(text.y, LEAST_HEIGHT)};
    }
    // Beside the list's names, but not far from them.
    void OnFrameRect(const FrameMsgRectChanged& rect) override {
        constexpr float farthest = 250;
        if (m_templateId)
            FrameSetTipPlacement(m_frame, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, FRAME_TIP_TOP | FRAME_TIP_LEFT,
                                 {std::min(rect.size.x, farthest), 0});
    }

    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        FrameNotify(m_frame, CTL_ITEM_NOTIFY_WANTS_SELECTION);
        if (mouse.flags & FRAME_MOUSE_DOUBLE_CLICK) FrameNotify(m_frame, TEMPLATES_ENTRY_NOTIFY_ACTIVATED);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& rect = update.clientRect;
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            UiArtDrawHighlight(m_frame, rect, FRAME_CONTENT_BACKGROUND, m_isSelected,
                               FrameHasMouseFocus(m_frame));
        if (update.HasLayer(FRAME_CONTENT_IMAGE)) {
            const Coord2f corner = {rect.x0 + 1, rect.y1 - (LEAST_HEIGHT + ICON_SIDE) / 2};
            FrameAddImage(m_frame, {corner.x, corner.y, corner.x + ICON_SIDE, corner.y + ICON_SIDE},
                          FrameGetShared<Shared>().icons, GetImage(), FRAME_CONTENT_IMAGE);
        }
        if (update.HasLayer(FRAME_CONTENT_TEXT))
            FrameAddText(m_frame, m_name, {std::min(rect.x0 + INDENT, rect.x1), rect.y0, rect.x1, rect.y1},
                         {.layoutFlags = FRAME_TEXT_VCENTER, .color = GetColor()});
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MSG_GET_KEY, [&](SortKey& key) { key = {m_kind, m_name}; });
        msg.On(CTL_ITEM_MSG_SELECT, [&] { SetSelected(true); });
        msg.On(CTL_ITEM_MSG_DESELECT, [&] { SetSelected(false); });
        msg.On(TEMPLATES_LIST_MSG_SET_AGENT, [&](AgentId agent) {
            m_agent = agent;
            if (m_templateId) Update();
        });
        msg.On(UI_MSG_TEMPLATE_CHANGED, [&](uint32_t id) {
            if (id == m_templateId) Update();
        });
        msg.On(UI_MSG_CHAR_PROFESSION_MASK, [&](const UiAgentValue& mask) {
            if (mask.agent == m_agent) Update();
        });
    }

private:
    // Without an agent its file isn't read.
    bool FitsAgent() const {
        if (!m_agent) return true;
        const Result<AccountTemplateData> build = TemplatesRead(m_templateId);
        return build && TemplatesCanApply(m_agent, *build);
    }

    void ReadTemplate() {
        m_name = AccountCliTemplateGetName(m_templateId);
        m_kind = FitsAgent() ? KIND_TEMPLATE : KIND_UNFIT_TEMPLATE;
        FrameSetTip(m_frame, 0, TemplatesTipProc({m_templateId, m_agent}));
    }

    void Update() {
        const auto before = std::pair(m_kind, m_name);
        ReadTemplate();
        if (before == std::pair(m_kind, m_name)) return;
        CtlInvalidate(m_frame);
        FrameNotify(m_frame, TEMPLATES_ENTRY_NOTIFY_ORDER);
    }

    void SetSelected(bool isSelected) {
        m_isSelected = isSelected;
        FrameClearContent(m_frame);
    }

    uint32_t GetImage() const {
        return m_kind == KIND_WAY_UP ? IMAGE_WAY_UP : m_kind == KIND_FOLDER ? IMAGE_FOLDER : IMAGE_TEMPLATE;
    }
    uint32_t GetColor() const {
        constexpr uint32_t selectedGrey = 0xFFB4B4B4;
        if (m_kind == KIND_UNFIT_TEMPLATE) return m_isSelected ? selectedGrey : UI_COLOR_DISABLED;
        return m_isSelected ? UI_COLOR_GOLD : UI_COLOR_TEXT;
    }

    uint32_t m_templateId = 0;
    AgentId m_agent = 0;
    std::u16string m_name;
    EKind m_kind = KIND_TEMPLATE;
    bool m_isSelected = false;
};

}  // namespace

constinit const TFrameProc<TemplatesListEntry> TemplatesListEntryProc =
    FrameProcOf<CEntry>("TemplatesListEntry");

std::u16string_view TemplatesListGetEntryName(FrameId entry) { return FrameSendMsg(entry, MSG_GET_KEY).name; }

bool TemplatesListCompare(FrameId a, FrameId b) {
    const SortKey first = FrameSendMsg(a, MSG_GET_KEY), second = FrameSendMsg(b, MSG_GET_KEY);
    if (first.kind != second.kind) return first.kind > second.kind;
    return CtlTextSelectableCompare(first.name, second.name) > 0;
}
