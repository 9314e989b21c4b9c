// What a dialog of templates works on: a character, who may leave, and a build, which is there or still
// awaited from the server. A member of the dialog.
//
//     CTemplatesSubject m_subject{[this] { Update(); }};
//     m_subject.SetCharacter(param.source);
//     m_subject.FetchBuild(param.type);
#pragma once

#include "Vq/Ui/Game/Templates/TemplatesHelpers.h"

class CTemplatesSubject {
public:
    // `onChange` is called when an awaited build has arrived, and when the character has left.
    explicit CTemplatesSubject(std::function<void()> onChange);

    // 0 for no character.
    void SetCharacter(AgentId agent);
    // Reads the character's build: skills at once, equipment when the server has sent it.
    void FetchBuild(EAccountTemplateType type);
    void SetBuild(std::optional<AccountTemplateData> build);

    AgentId GetAgent() const { return m_agent; }
    bool HasLeft() const { return !m_agent && !m_name.IsEmpty(); }
    // The name stays after the character has left. Empty if there never was one.
    CodedView GetName() const { return m_name; }
    // "Skills of Ada Quill", or empty without a character.
    CodedView GetTitle(EAccountTemplateType type) const;
    // Null while there is no build.
    const AccountTemplateData* GetBuild() const { return m_build ? &*m_build : nullptr; }

private:
    void OnEquipment(uint32_t inventory);
    void OnHeroRemoved(AgentId agent);

    const std::function<void()> m_onChange;
    AgentId m_agent = 0;
    CodedString m_name;
    std::optional<AccountTemplateData> m_build;
    uint32_t m_awaitedInventory = 0;
    FrameSubscription m_onEquipment, m_onHeroRemoved;
};
