#include "Net/Auth/Scram.h"

#include "Base/Rtl/Format.h"

namespace {

// The RFC's AuthMessage. "biws" stands for no channel binding.
std::string Describe(const ScramExchange& exchange) {
    std::string name;
    for (const char c : exchange.name) name += c == ',' ? "=2C" : c == '=' ? "=3D" : std::string(1, c);
    const std::string nonces = exchange.clientNonce + exchange.serverNonce;
    return StrPrintf("n=%s,r=%s,r=%s,s=%s,i=%u,c=biws,r=%s", name, exchange.clientNonce, nonces,
                     CptToBase64(exchange.salt), exchange.iterations, nonces);
}

struct Keys {
    Keys(const CSecret& password, const ScramSalt& salt, uint32_t iterations) {
        Sha256Hash salted = CptPbkdf2(CptBytes(password.Utf8()), salt, iterations);
        client = CptHmac(salted, CptBytes("Client Key"));
        server = CptHmac(salted, CptBytes("Server Key"));
        MemWipe(salted);
    }
    ~Keys() { MemWipe(client); }

    Sha256Hash client;
    Sha256Hash server;
};

// Turns the client's key into its proof, and the proof into the key.
Sha256Hash Mask(Sha256Hash bytes, const Sha256Hash& storedKey, const std::string& said) {
    const Sha256Hash signature = CptHmac(storedKey, CptBytes(said));
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] ^= signature[i];
    return bytes;
}

}  // namespace

ScramVerifier ScramMakeVerifier(const CSecret& password, const ScramSalt& salt, uint32_t iterations) {
    const Keys keys(password, salt, iterations);
    return {salt, iterations, {CptSha256(keys.client)}, {keys.server}};
}

ScramProof ScramProve(const CSecret& password, const ScramExchange& exchange) {
    const Keys keys(password, exchange.salt, exchange.iterations);
    const std::string said = Describe(exchange);
    return {Mask(keys.client, CptSha256(keys.client), said), CptHmac(keys.server, CptBytes(said))};
}

std::optional<Sha256Hash> ScramVerify(const ScramVerifier& verifier, const ScramExchange& exchange,
                                      Sha256Hash proof) {
    const std::string said = Describe(exchange);
    const Sha256Hash& storedKey = verifier.storedKey.bytes;
    if (!CptIsEqual(CptSha256(Mask(proof, storedKey, said)), storedKey)) return {};
    return CptHmac(verifier.serverKey.bytes, CptBytes(said));
}
