#include "Base/Rtl/Random.h"
#include "Benchmarks/Bench.h"
#include "Tests/Vq/Chat/PlainFilter.h"

int main() {
    CRandom random(1);
    TArray<std::u16string> words;
    CWordList list;
    while (words.Count() < 2000) {
        std::u16string word(random.GetRange(3, 9), u' ');
        for (char16_t& letter : word) letter = static_cast<char16_t>(random.GetRange('a', 'z'));
        list.Add(word, EWordMatch(words.Add(word) % 2));
    }
    std::u16string line =
        u"Has anybody seen " + words[7] + u" or " + words[1500] +
        u" on the road past the crossroads today? The wolves are bolder than they were last week.";
    line.resize(120, u'!');

    std::u16string indexed, plain;
    const auto [ours, other] = BenchSecondsOfTwo([&] { list.Censor(indexed = line); },
                                                 [&] {
                                                     plain = line;
                                                     for (size_t i = 0; i < words.Count(); ++i)
                                                         PlainCensor(plain, words[i], EWordMatch(i % 2));
                                                 });
    ASSERT(indexed == plain && plain != line);
    BenchReport("Filter 120 letters by 2,000 words", ours * 1e6, "us", other / ours,
                "times the speed of the plain rule");
}
