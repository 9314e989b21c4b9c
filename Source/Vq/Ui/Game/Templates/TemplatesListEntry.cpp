#include "Vq/Ui/Game/Templates/TemplatesListEntry.h"

#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Basic/CtlTextSelectable.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Game/Templates/TemplatesSummary.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

// The kinds of entries in the order of the list.
enum EKind : uint8_t { KIND_WAY_UP, KIND_FOLDER, KIND_TEMPLATE, KIND_UNFIT_TEMPLATE };

struct SortKey {
    EKind kind;
    std::u16string_view name;
};
constexpr TFrameMsg<FrameNothing, SortKey> MSG_GET_KEY;

class CEntry final : public CFrameClass {
    enum { NAME };
    enum : uint32_t { IMAGE_FOLDER, IMAGE_WAY_UP, IMAGE_TEMPLATE };
    static constexpr float ICON_SIDE = 16, ICON_TOP = 4, INDENT = 20, LEAST_HEIGHT = 20;

public:
    struct Shared {
        HFrameImageList icons = UiArtCreateImageList(PICTURE_TEMPLATES_ENTRIES);
    };
    static FrameRecipe Base() { return GmCtlRowProc(); }

    void OnFrameCreate(const TemplatesListEntry& entry) {
        GmCtlRowSetTitle(m_frame, Create(NAME, CtlTextProc(), CTLTEXT_STYLE_VCENTER | FRAME_STYLE_MEASURED));
        m_agent = entry.agent;
        m_templateId = entry.what.GetTemplate();
        if (m_templateId) {
            FrameRegisterMsg(m_frame, UI_MSG_TEMPLATE_CHANGED, UI_MSG_CHAR_PROFESSION_MASK);
            return ReadTemplate();
        }
        const std::u16string_view path = entry.what.id ? AccountCliTemplateGetDirName(entry.what.id) : u"..";
        Show(entry.what.id ? KIND_FOLDER : KIND_WAY_UP, path.substr(path.rfind(u'\\') + 1));
    }

    void OnFrameGetInsets(FrameInsets& insets) override { insets = {1, 0, 1, 2}; }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(INDENT, FRAME_MARGINS_LEFT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL, {.height = FrameAtLeast(LEAST_HEIGHT)});
    }
    // The tip opens beside the names, but not too far to the right.
    void OnFrameRect(const FrameMsgRectChanged& rect) override {
        constexpr float farthest = 250;
        if (m_templateId)
            FrameSetTipPlacement(m_frame, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, FRAME_TIP_TOP | FRAME_TIP_LEFT,
                                 {std::min(rect.size.x, farthest), 0});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& rect = update.clientRect;
        if (update.HasLayer(FRAME_CONTENT_IMAGE)) {
            const Coord2f corner = {rect.x0 + 1, rect.y1 - ICON_TOP - ICON_SIDE};
            FrameAddImage(m_frame, {corner.x, corner.y, corner.x + ICON_SIDE, corner.y + ICON_SIDE},
                          FrameGetShared<Shared>().icons, GetImage(), FRAME_CONTENT_IMAGE);
        }
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(MSG_GET_KEY, [&](SortKey& key) { key = {m_kind, m_name}; });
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
    // Reads the template's file, unless there is no agent.
    bool FitsAgent() const {
        if (!m_agent) return true;
        const Result<AccountTemplateData> build = TemplatesRead(m_templateId);
        return build && TemplatesCanApply(m_agent, *build);
    }

    void ReadTemplate() {
        Show(FitsAgent() ? KIND_TEMPLATE : KIND_UNFIT_TEMPLATE, AccountCliTemplateGetName(m_templateId));
        FrameSetTip(m_frame, 0, TemplatesTipProc({m_templateId, m_agent}));
    }
    void Show(EKind kind, std::u16string_view name) {
        m_kind = kind;
        m_name = name;
        CtlTextSetText(Child(NAME), name);
        GmCtlRowSetGrey(m_frame, kind == KIND_UNFIT_TEMPLATE);
    }

    void Update() {
        const auto before = std::pair(m_kind, m_name);
        ReadTemplate();
        if (before != std::pair(m_kind, m_name)) FrameNotify(m_frame, TEMPLATES_ENTRY_NOTIFY_ORDER);
    }

    uint32_t GetImage() const {
        return m_kind == KIND_WAY_UP ? IMAGE_WAY_UP : m_kind == KIND_FOLDER ? IMAGE_FOLDER : IMAGE_TEMPLATE;
    }

    uint32_t m_templateId = 0;
    AgentId m_agent = 0;
    std::u16string m_name;
    EKind m_kind = KIND_TEMPLATE;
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
