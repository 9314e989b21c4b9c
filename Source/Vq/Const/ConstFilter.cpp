#include "Vq/Const/ConstFilter.h"

#include "Base/Rtl/Str.h"
#include "Base/Services/WordList.h"

static CWordList MakeList(std::u16string_view words) {
    CWordList list;
    while (const auto word = StrTokenize(words, u" ")) list.Add(*word, WORD_WHOLE);
    return list;
}

void ConstFilterChatApply(std::u16string& text, uint32_t level) {
    static const CWordList LISTS[CONST_FILTER_LEVEL_MAX] = {
        MakeList(u"arsehole asshole bitch cunt fuck fucked fucker fucking shit slut wanker whore "
                 u"arschloch ficken fotze gefickt hurensohn nutte schlampe wichser"),
        MakeList(u"arse ass bastard bollocks bugger bullshit dick piss pissed prick tits twat "
                 u"arsch kacke pisse scheisse scheiße verpiss"),
        MakeList(u"bloody crap damn damned idiot moron stupid sucks "
                 u"blöd blöde blödmann depp dumm trottel verdammt verdammte"),
    };
    for (const CWordList& list : std::span(LISTS).first(std::min(level, CONST_FILTER_LEVEL_MAX)))
        list.Censor(text);
}
