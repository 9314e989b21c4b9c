// Contexts. Each holds the state of every module that keeps any: one record in the module's fixed slot,
// made and destroyed with the context. The thread's current context answers time and random numbers too, so
// that whole sessions repeat.
//
//     PropRegister<CTextContext>(PROP_SLOT_TEXT);                       // once, at start-up
//     CTextContext& text = PropContextGet()->Get<CTextContext>(PROP_SLOT_TEXT);
#pragma once

#include <array>
#include <functional>
#include <memory>

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Random.h"
#include "Base/Rtl/Time.h"

enum EPropSlot : uint8_t {
    PROP_SLOT_AGENT = 2,
    PROP_SLOT_MAP = 5,
    PROP_SLOT_TEXT = 6,
    PROP_SLOT_ACCOUNT = 10,
    PROP_SLOT_CHAR = 11,
    PROP_SLOT_CINEMATIC = 12,
    PROP_SLOT_GADGET = 14,
    PROP_SLOT_GUILD = 15,
    PROP_SLOT_ITEM = 16,
    PROP_SLOT_MISSION = 17,
    PROP_SLOT_PARTY = 19,
    PROP_SLOT_TRADE = 22,
    PROP_SLOTS = 24,
};

// A slot's record; the deleter knows its type.
using PropRecord = std::shared_ptr<void>;
void PropRegisterCreate(EPropSlot slot, std::function<PropRecord()> create);
template <class T>
void PropRegister(EPropSlot slot) {
    PropRegisterCreate(slot, [] { return std::make_shared<T>(); });
}

class PropContext {
public:
    // Runs the create routines from slot 0 up, with this context current. The clock is borrowed; without
    // one the context has the machine's time.
    explicit PropContext(bool interactive, IClock* clock = nullptr, uint64_t randomSeed = TimeGetRealNs());
    // Destroys the records from slot 23 down, with this context current.
    ~PropContext();
    PropContext(const PropContext&) = delete;
    PropContext& operator=(const PropContext&) = delete;

    template <class T>
    T& Get(EPropSlot slot) const {
        const PropRecord& record = m_records[slot];
        ASSERT(record && "the module registers its state before the context is made");
        return *static_cast<T*>(record.get());
    }
    // For slots whose record comes and goes; null empties the slot.
    void Set(EPropSlot slot, PropRecord record) { m_records[slot] = std::move(record); }
    bool Has(EPropSlot slot) const { return m_records[slot] != nullptr; }

    bool IsInteractive() const { return m_interactive; }
    IClock* GetClock() const { return m_clock; }
    CContextRandom& GetRandom() { return m_random; }

private:
    std::array<PropRecord, PROP_SLOTS> m_records;
    CContextRandom m_random;
    IClock* m_clock;
    bool m_interactive;
};

// The thread's current context, else the default one, else null.
PropContext* PropContextGet();
void PropContextSetDefault(PropContext* context);
bool PropIsInteractive();

// Makes a context the thread's current one for a scope.
class CPropScope {
public:
    explicit CPropScope(PropContext* context);
    ~CPropScope();
    CPropScope(const CPropScope&) = delete;
    CPropScope& operator=(const CPropScope&) = delete;

private:
    PropContext* m_previous;
};
