#include "Vq/Char/Cli/CharStores.h"

void CharStores::ForEach(auto visit) {
    [&](auto&... stores) { (visit(stores), ...); }(attribs, buffs, bars, ownedSkills, companions, quests,
                                                   maps, stats, scores);
}

void CharStores::Listen(CMsgChannel& channel) {
    ForEach([&](auto& store) { store.Listen(channel); });
    channel.Register(MsgHandlers<&CharStores::OnForget>(), *this);
}

void CharStores::Reset() {
    ForEach([](auto& store) { store.Reset(); });
}

void CharStores::OnForget(const CharMsgForget& message) {
    attribs.Forget(message.agent);
    buffs.Forget(message.agent);
    bars.Forget(message.agent);
    companions.Forget(message.agent);
}
