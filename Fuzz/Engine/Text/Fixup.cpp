// Tagged texts. The first unit chooses the language and the gender.
#include "Engine/Text/TextFixup.h"
#include "Fuzz/Fuzz.h"

void FuzzInput(std::span<const std::byte> input) {
    static CTextFixup s_fixup;
    std::u16string source = FuzzGetText(input), out;
    if (source.empty()) return;
    const auto language = static_cast<ETextLanguage>(source[0] % TEXT_LANGUAGES);
    const auto gender = static_cast<ETextGender>(source[0] / 256 % 2);
    source.erase(0, 1);
    s_fixup.Run(source, language, gender, out);
}

std::vector<ByteArray> FuzzSeeds() {
    return {
        FuzzSeedText(
            u"\x0100[the] [proper]Name had 1[sep]500[plur] wolf[\"wolves\"] <c=#1>[an] [m]egg</c> \\[x\\]"),
        FuzzSeedText(u"\x0001검[이가] 도끼[을를] 집[으로로]"),
        FuzzSeedText(u"\x0102[le] [pf]armes, [un] [f]arme, cheval[al], prêt[f:\"prête\"][topic-m]"),
        FuzzSeedText(u"\x0003[einem] [n]Schwert, 2[plur] Schild[er][b]"),
        FuzzSeedText(u"\x0104[il] [m]zio, [un] [f]amica, [nosep]2[plur] fuoco[hi]"),
        FuzzSeedText(u"\x0005[el] [u]agua, [un] [pm]libros, 3[plur] flor[es]"),
    };
}
