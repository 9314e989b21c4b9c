// Models linked to a character's model, except its equipment. A removed one stays until its particles have
// died.
#pragma once

#include "Vq/AgentView/Anim/AvCharAnim.h"
#include "Vq/AgentView/Core/AvTriggerList.h"

enum EAvLinkType : uint8_t {
    AV_LINK_ARROW,
    AV_LINK_AURA,
    AV_LINK_DANCE_PROP,
    AV_LINK_EMOTE_PROP,
    AV_LINK_REGION_MARK,
    AV_LINK_STATUS_MARK,
    AV_LINK_NPC_MARKER,
    // Instead of the weapons
    AV_LINK_BOTH_HANDS,
    AV_LINK_LEFT_HAND,
    AV_LINK_RIGHT_HAND,
    AV_LINK_SHIELD,
};

class CAvLinks {
public:
    explicit CAvLinks(CAvTriggerList& triggers) : m_triggers(triggers) {}
    ~CAvLinks() { SetBearer({}, nullptr); }

    // Removes everything from the former model at once. `set` is the new model's.
    void SetBearer(const HModel& model, const CAvCharAnim* set);
    // `key` tells several links of one type apart. Does nothing if the link exists. If the file is still
    // being downloaded, AttachArrived completes the link.
    void Attach(EAvLinkType type, FileId file, uint32_t key = 0, float scale = 1);
    void AttachArrived();

    template <class Predicate>
    void DetachIf(Predicate&& predicate) {
        for (Link& link : m_links)
            if (!link.removal && predicate(link.type, link.key)) Retire(link);
        RemoveRetired(AT_ONCE);
        m_awaited.RemoveIf([&](const Awaited& awaited) { return predicate(awaited.type, awaited.key); });
    }
    void Detach(EAvLinkType type) {
        DetachIf([&](EAvLinkType other, uint32_t) { return other == type; });
    }
    // `removal` is the key of a TRIGGER_TYPE_LINK_REMOVE.
    void RemoveRetired(uint32_t removal);

private:
    static constexpr uint32_t AT_ONCE = 1;

    struct Link {
        EAvLinkType type;
        uint32_t key, point;
        HModel model;
        uint32_t removal = 0;
    };

    struct Awaited {
        EAvLinkType type;
        FileId file;
        uint32_t key;
        float scale;
    };

    void Retire(Link& link);

    CAvTriggerList& m_triggers;
    HModel m_bearer;
    const CAvCharAnim* m_set = nullptr;
    TArray<Link> m_links;
    TArray<Awaited> m_awaited;
    uint32_t m_lastRemoval = AT_ONCE;
};
