// Answers that no event brings, such as whether a file has come or a sound still plays. Whoever asks may do
// so at any moment, and acts on what he hears. So a session's recording keeps each answer in its turn, and
// the playback gives them again:
//
//     return Recall(m_voice->IsPlaying());
//
// On threads where nobody records or plays back, the answer stays what it is.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <type_traits>

class IRecall {
public:
    // Keeps the answer, or puts the recorded one in its place.
    virtual void Recall(std::span<std::byte> answer) = 0;
    // What the recorded answer promises isn't there, so the playback can't go on.
    virtual void Fail(std::string reason) = 0;

protected:
    ~IRecall() = default;
};

// Who hears the calling thread's answers for as long as this lives; with null nobody does, for what another
// machine may ask for at other times.
class CRecallScope {
public:
    explicit CRecallScope(IRecall* recall);
    ~CRecallScope();
    CRecallScope(const CRecallScope&) = delete;
    CRecallScope& operator=(const CRecallScope&) = delete;

private:
    IRecall* m_previous;
};

void RecallBytes(std::span<std::byte> answer);
void RecallFail(std::string reason);

template <class T>
requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) T Recall(T answer) {
    // A damaged recording may hold anything, which makes no bool, and of an enumeration perhaps no member.
    if constexpr (std::is_same_v<T, bool>)
        return Recall<unsigned char>(answer) != 0;
    else
        RecallBytes(std::as_writable_bytes(std::span(&answer, 1)));
    return answer;
}
