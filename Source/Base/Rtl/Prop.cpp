#include "Base/Rtl/Prop.h"

#include <atomic>

namespace {

std::array<std::function<PropRecord()>, PROP_SLOTS> s_create;
std::atomic<PropContext*> s_default;
thread_local PropContext* s_current;

}  // namespace

void PropRegisterCreate(EPropSlot slot, std::function<PropRecord()> create) {
    ASSERT(slot < PROP_SLOTS);
    s_create[slot] = std::move(create);
}

PropContext::PropContext(bool interactive, IClock* clock, uint64_t randomSeed)
    : m_random(randomSeed), m_clock(clock), m_interactive(interactive) {
    const CPropScope scope(this);
    for (size_t slot = 0; slot < PROP_SLOTS; ++slot)
        if (s_create[slot]) m_records[slot] = s_create[slot]();
}

PropContext::~PropContext() {
    {
        const CPropScope scope(this);
        for (size_t slot = PROP_SLOTS; slot-- > 0;) m_records[slot].reset();
    }
    PropContext* self = this;
    s_default.compare_exchange_strong(self, nullptr);
}

PropContext* PropContextGet() { return s_current ? s_current : s_default.load(); }

void PropContextSetDefault(PropContext* context) { s_default = context; }

bool PropIsInteractive() {
    const PropContext* context = PropContextGet();
    return context && context->IsInteractive();
}

CPropScope::CPropScope(PropContext* context) : m_previous(s_current) { s_current = context; }

CPropScope::~CPropScope() { s_current = m_previous; }
