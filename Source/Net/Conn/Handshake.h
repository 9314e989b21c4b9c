// How a message connection begins: a Diffie–Hellman exchange in which the client knows the server's public
// value beforehand. The client sends a hello and the server a welcome, which proves that it has the private
// value. From then on each direction is an RC4 stream of its own.
#pragma once

#include "Base/Crypt/Keys.h"
#include "Base/Rtl/Result.h"
#include "Net/Conn/NetError.h"
#include "Net/Msg/Msg.h"

constexpr std::array<char, 4> MSG_HELLO_SIGNATURE = {'T', 's', 'r', '1'};

struct MsgHello {
    std::array<char, 4> signature = MSG_HELLO_SIGNATURE;
    uint32_t channel = 0;  // so that one port can serve all
    uint32_t build = 0;
    DhNumber publicValue = {};
};
static_assert(sizeof(MsgHello) == 76);

struct MsgWelcome {
    ENetError result = NET_SUCCESS;
    TMsgBlob<32> nonce = {};  // so that a recorded connection can't be played to the server again
    Sha256Hash proof = {};
};
static_assert(sizeof(MsgWelcome) == 68);

struct MsgCiphers {
    CCryptKey out;
    CCryptKey in;
};

// The codes of failures are ENetError.
class CClientHandshake {
public:
    CClientHandshake(EMsgChannel channel, uint32_t build, const DhNumber& serverPublic);
    ~CClientHandshake();

    const MsgHello& GetHello() const { return m_hello; }
    Result<MsgCiphers> Finish(const MsgWelcome& welcome) const;

private:
    MsgHello m_hello;
    std::optional<DhNumber> m_shared;
};

struct MsgServerHandshake {
    MsgWelcome welcome;  // also to be sent when it refuses
    MsgCiphers ciphers;
};
Result<MsgServerHandshake> MsgAnswerHello(const MsgHello& hello, const DhNumber& privateValue,
                                          uint32_t oldestBuild);
