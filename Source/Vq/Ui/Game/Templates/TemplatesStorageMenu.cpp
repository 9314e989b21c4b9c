#include "Vq/Ui/Game/Templates/TemplatesStorageMenu.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Controls/GmCtlMenuFace.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

// The pictures, and at the same time the values of the menu's entries.
enum EIcon : uint32_t { ICON_MENU, ICON_LOAD, ICON_SAVE, ICON_MANAGE, ICON_CODE };

constexpr GmCtlMenuLook LOOK = {.ground = {.sheet = PICTURE_TEMPLATES_MENU_GROUND, .checked = 1},
                                .signs = {.sheet = PICTURE_TEMPLATES_MENU_SIGNS, .checked = 1},
                                .signStep = 2,
                                .size = {23, 23}};

class CStorageMenu final : public CFrameClass {
    enum { MENU };

public:
    void OnFrameCreate(std::optional<EAccountTemplateType> type) {
        m_type = type;
        Create(MENU, UiCtlDropMenuProc(GmCtlMenuFaceProc({LOOK, ICON_MENU})), FRAME_STYLE_FILL_PARENT);
        FrameRegisterMsg(m_frame, UI_MSG_TEMPLATES_CLOSE_DIALOG, UI_MSG_TEMPLATES_OPEN_LOAD,
                         UI_MSG_TEMPLATES_OPEN_MANAGE, UI_MSG_TEMPLATES_OPEN_SAVE,
                         UI_MSG_TEMPLATES_OPEN_CODE);
    }

    void OnFrameEnable(bool enable) override { FrameEnable(Child(MENU), enable); }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = FrameMeasure(Child(MENU), available);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_FILL, [&] { Fill(); });
        notify.On(MENU, UI_CTL_DROP_MENU_NOTIFY_CHOSEN, [&](uint32_t icon) { Open(EIcon{icon}); });
    }

    // Closes the open menu whenever its entries would be wrong.
    void OnMessage(FrameMsg& msg) override {
        const auto closeIf = [&](bool isStale) {
            if (isStale) FrameDestroy(FrameGetChild(Child(MENU), CTL_LIST_ENTRIES));
        };
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) {
            if (std::exchange(m_agent, agent) == agent) return;
            closeIf(true);
            if (m_type && agent) FrameBroadcastMsg(UI_MSG_TEMPLATES_SUBJECT, {*m_type, agent});
        });
        msg.On(TEMPLATES_STORAGE_MENU_MSG_SET_TYPE, [&](std::optional<EAccountTemplateType> type) {
            closeIf(m_type != type);
            m_type = type;
        });
        msg.On(UI_MSG_TEMPLATES_OPEN_MANAGE, [&] { closeIf(true); });
        msg.On(UI_MSG_TEMPLATES_OPEN_LOAD,
               [&](const TemplatesLoadCreateParam& load) { closeIf(load.type == m_type); });
        msg.On(UI_MSG_TEMPLATES_OPEN_SAVE,
               [&](const TemplatesSaveCreateParam& save) { closeIf(save.type == m_type); });
        msg.On(UI_MSG_TEMPLATES_OPEN_CODE,
               [&](const TemplatesCodeCreateParam& code) { closeIf(code.type == m_type); });
        msg.On(UI_MSG_TEMPLATES_CLOSE_DIALOG, [&](ETemplatesDialog dialog) {
            for (const EIcon icon : {ICON_LOAD, ICON_SAVE, ICON_MANAGE, ICON_CODE})
                closeIf(dialog == GetDialog(icon));
        });
    }

private:
    ETemplatesDialog GetDialog(EIcon icon) const {
        const bool isSkills = m_type == ACCOUNT_TEMPLATE_TYPE_SKILL;
        switch (icon) {
            case ICON_LOAD: return isSkills ? TEMPLATES_DIALOG_LOAD_SKILL : TEMPLATES_DIALOG_LOAD_EQUIP;
            case ICON_SAVE: return isSkills ? TEMPLATES_DIALOG_SAVE_SKILL : TEMPLATES_DIALOG_SAVE_EQUIP;
            case ICON_CODE: return isSkills ? TEMPLATES_DIALOG_CODE_SKILL : TEMPLATES_DIALOG_CODE_EQUIP;
            default: return TEMPLATES_DIALOG_MANAGE;
        }
    }

    void AddEntry(EIcon icon, TextId text, bool isPossible = true) const {
        const UiCtlDropMenuEntry entry = {
            .value = icon, .icon = GmCtlMenuFaceProc({LOOK, icon}), .text = CodedString(TextEncodeId(text))};
        if (isPossible && !FrameBroadcastMsg(UI_MSG_TEMPLATES_IS_DIALOG_OPEN, GetDialog(icon)))
            UiCtlDropMenuAdd(Child(MENU), entry);
        else
            UiCtlDropMenuAddDisabled(Child(MENU), entry);
    }

    void Fill() const {
        if (m_type && m_agent) {
            AddEntry(ICON_LOAD, TEXT_TEMPLATES_MENU_LOAD, !MissionCliIsInGameMap());
            AddEntry(ICON_SAVE, TEXT_TEMPLATES_MENU_SAVE);
        }
        AddEntry(ICON_MANAGE, TEXT_TEMPLATES_MENU_MANAGE);
        if (m_type) AddEntry(ICON_CODE, TEXT_TEMPLATES_SHOW_CODE);
    }

    void Open(EIcon icon) const {
        switch (icon) {
            case ICON_LOAD: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_LOAD, {*m_type, m_agent});
            case ICON_SAVE: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_SAVE, {*m_type, m_agent});
            case ICON_CODE: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_CODE, {m_agent, *m_type});
            default: return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_MANAGE, {m_type});
        }
    }

    std::optional<EAccountTemplateType> m_type;
    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<std::optional<EAccountTemplateType>> TemplatesStorageMenuProc =
    FrameProcOf<CStorageMenu>("TemplatesStorageMenu");
