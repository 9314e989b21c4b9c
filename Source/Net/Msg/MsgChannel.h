// Receiving messages. A channel has a handler for each code: a function or member function that takes the
// message, and on a server also its sender. Used on one thread.
//
//     void OnQuestAdd(const QuestMsgAdd& add);
//     constexpr auto HANDLERS = MsgHandlers<OnQuestAdd, OnQuestRemove>();
//     static_assert(MsgHandlesAll<0x49, 0x54>(HANDLERS));
//     MsgChannelRegister(HANDLERS);                                            // the client, at start-up
//     MsgChannelGet().Deliver(QuestMsgAdd{.quest = 7});                        // a test
//
//     TMsgChannel<Player> channel;                                             // a server
//     channel.Register(MsgHandlers<&Walking::OnMove, &Walking::OnStop>(), walking);
//     channel.On([](Player& player, const ChatMsgSay& say) { ... });
#pragma once

#include <memory>

#include "Net/Msg/MsgCodec.h"

struct MsgHandler {
    const MsgDef* def = nullptr;
    // Decodes fields that MsgMeasure has checked, and handles them. Returns false if a value is refused.
    bool (*call)(void* object, void* sender, const std::byte* fields) = nullptr;
};

// The object or sender of handlers that have none.
struct MsgNobody {};

// Gets the object, sender and message from a handler's type.
template <class HandlerObject, class... Parameters>
struct TMsgHandlerParts;
template <class HandlerObject, class HandlerSender, class HandlerMessage>
struct TMsgHandlerParts<HandlerObject, HandlerSender&, const HandlerMessage&> {
    using Object = HandlerObject;
    using Sender = HandlerSender;
    using Message = HandlerMessage;
};
template <class Object, class Message>
struct TMsgHandlerParts<Object, const Message&> : TMsgHandlerParts<Object, MsgNobody&, const Message&> {};

template <class... Parameters>
TMsgHandlerParts<MsgNobody, Parameters...> MsgGetHandlerParts(void (*)(Parameters...));
template <class Object, class... Parameters>
TMsgHandlerParts<Object, Parameters...> MsgGetHandlerParts(void (Object::*)(Parameters...));
template <class Object, class... Parameters>
TMsgHandlerParts<Object, Parameters...> MsgGetHandlerParts(void (Object::*)(Parameters...) const);

template <auto FUNCTION>
struct TMsgCall : decltype(MsgGetHandlerParts(FUNCTION)) {
    using typename decltype(MsgGetHandlerParts(FUNCTION))::Object;
    using typename decltype(MsgGetHandlerParts(FUNCTION))::Sender;
    using typename decltype(MsgGetHandlerParts(FUNCTION))::Message;

    static bool Call([[maybe_unused]] void* object, [[maybe_unused]] void* sender, const std::byte* fields) {
        Message message;
        if (!TMsgCodec<Message>::Read(fields, message)) return false;
        constexpr bool isMember = !std::is_same_v<Object, MsgNobody>;
        constexpr bool hasSender = !std::is_same_v<Sender, MsgNobody>;
        if constexpr (isMember && hasSender)
            (static_cast<Object*>(object)->*FUNCTION)(*static_cast<Sender*>(sender), message);
        else if constexpr (isMember)
            (static_cast<Object*>(object)->*FUNCTION)(message);
        else if constexpr (hasSender)
            FUNCTION(*static_cast<Sender*>(sender), message);
        else
            FUNCTION(message);
        return true;
    }
};

// A table of handlers with the same object and kind of sender.
template <class Object, class Sender, size_t COUNT>
struct TMsgHandlers {
    MsgHandler handlers[COUNT];
};

template <auto FIRST, auto... OTHERS>
constexpr auto MsgHandlers() {
    using Object = typename TMsgCall<FIRST>::Object;
    using Sender = typename TMsgCall<FIRST>::Sender;
    static_assert((std::is_same_v<Object, typename TMsgCall<OTHERS>::Object> && ...) &&
                      (std::is_same_v<Sender, typename TMsgCall<OTHERS>::Sender> && ...),
                  "the handlers of one table have the same object and sender");
    return TMsgHandlers<Object, Sender, 1 + sizeof...(OTHERS)>{
        {{&MSG_DEF<typename TMsgCall<FIRST>::Message>, TMsgCall<FIRST>::Call},
         {&MSG_DEF<typename TMsgCall<OTHERS>::Message>, TMsgCall<OTHERS>::Call}...}};
}

// Whether each declared message with a code from FIRST to LAST has exactly one handler in the tables.
template <uint16_t FIRST, uint16_t LAST, EMsgChannel CHANNEL = MSG_CHANNEL_GAME,
          EMsgDirection DIRECTION = MSG_DIRECTION_TO_CLIENT>
consteval bool MsgHandlesAll(const auto&... tables) {
    uint8_t handlerCounts[LAST + 1] = {};
    for (const std::span<const MsgHandler> table : {std::span<const MsgHandler>(tables.handlers)...})
        for (const MsgHandler& handler : table)
            if (handler.def->id.code <= LAST) ++handlerCounts[handler.def->id.code];
    for (const MsgDef* def : MsgListDefs<CHANNEL, DIRECTION, FIRST, LAST>())
        if (handlerCounts[def->id.code] != 1) return false;
    return true;
}

// The part of a channel that doesn't depend on the type of the sender.
class CMsgChannelBase {
public:
    // Null for a code without a handler.
    const MsgDef* FindDef(uint16_t code) const {
        return code < m_entries.Count() ? m_entries[code].def : nullptr;
    }
    // Sorted by code.
    TArray<const MsgDef*> GetDefs() const;
    // Accepts and ignores messages that have no handler yet, for example a MsgListDefs.
    void Ignore(std::span<const MsgDef* const> defs);
    // For handlers whose objects belong to a context: each of these messages is passed to the channel that
    // `find` returns at that time, which must have a handler for it.
    void Delegate(std::span<const MsgDef* const> defs, const CMsgChannelBase& (*find)());

protected:
    void Add(std::span<const MsgHandler> handlers, void* object);
    MsgExtent Dispatch(std::span<const std::byte> stream, void* sender) const;

    TArray<std::shared_ptr<void>> m_functions;

private:
    struct Entry : MsgHandler {
        void* object = nullptr;
        const CMsgChannelBase& (*findDelegate)() = nullptr;
    };
    TArray<Entry> m_entries;
};

template <class Sender>
class TMsgChannel : public CMsgChannelBase {
public:
    // Each code has one handler; registering the same one again has no effect. The object must outlive the
    // use of the channel.
    template <size_t COUNT>
    void Register(const TMsgHandlers<MsgNobody, Sender, COUNT>& table) {
        Add(table.handlers, nullptr);
    }
    template <class Object, size_t COUNT>
    void Register(const TMsgHandlers<Object, Sender, COUNT>& table, std::type_identity_t<Object>& object) {
        Add(table.handlers, &object);
    }
    // Registers a lambda as a handler.
    template <class Function>
    void On(Function function) {
        const auto kept = std::make_shared<Function>(std::move(function));
        m_functions.Add(kept);
        Register(MsgHandlers<&Function::operator()>(), *kept);
    }

    // Handles the message at the start of the stream. Logs what is wrong with it.
    MsgExtent Dispatch(Sender& sender, std::span<const std::byte> stream) const {
        return CMsgChannelBase::Dispatch(stream, &sender);
    }
    MsgExtent Dispatch(std::span<const std::byte> stream) const requires std::is_same_v<Sender, MsgNobody> {
        return CMsgChannelBase::Dispatch(stream, nullptr);
    }
    // Handles a message as if it had been received.
    template <class Message>
    EMsgStatus Deliver(Sender& sender, const Message& message) const {
        return Dispatch(sender, TMsgEncoded(message)).status;
    }
    template <class Message>
    EMsgStatus Deliver(const Message& message) const {
        return Dispatch(TMsgEncoded(message)).status;
    }
};
using CMsgChannel = TMsgChannel<MsgNobody>;

// The channel for the game server's messages on the interactive thread of the client.
CMsgChannel& MsgChannelGet();

template <size_t COUNT>
void MsgChannelRegister(const TMsgHandlers<MsgNobody, MsgNobody, COUNT>& table) {
    MsgChannelGet().Register(table);
}
