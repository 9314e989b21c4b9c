#include "Base/Services/BufTransform.h"

uint32_t BufTransformChain(ByteArray& data, uint32_t fromVersion, uint32_t toVersion,
                           std::span<const BufTransformStep> steps) {
    uint32_t version = fromVersion;
    for (; version < toVersion && version < steps.size() && steps[version]; ++version) {
        ByteArray next;
        if (!steps[version](data, next)) break;
        data = std::move(next);
    }
    return version;
}
