#include "Engine/Text/TextFixup.h"

#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

std::string Fixup(ETextLanguage language, std::u16string_view source, ETextGender gender) {
    CTextFixup fixup;
    std::u16string out;
    fixup.Run(source, language, gender, out);
    return StrToUtf8(out);
}

}  // namespace

// Every tag of every language, in sentences as a player would want to read them.
TEST(TextFixup, WritesGrammar) {
    struct Case {
        ETextLanguage language;
        const char16_t* source;
        const char* text;
        ETextGender gender = TEXT_GENDER_MASCULINE;
    };
    constexpr ETextLanguage EN = TEXT_LANGUAGE_ENGLISH, KO = TEXT_LANGUAGE_KOREAN, FR = TEXT_LANGUAGE_FRENCH,
                            DE = TEXT_LANGUAGE_GERMAN, IT = TEXT_LANGUAGE_ITALIAN, ES = TEXT_LANGUAGE_SPANISH;
    constexpr ETextGender FEMININE = TEXT_GENDER_FEMININE;
    const Case cases[] = {
        {EN, u"You find [an] sword and [an] [m]apple.", "You find a sword and an apple."},
        {EN, u"You win [an] [m]8-ball.", "You win an 8-ball."},
        {EN, u"You need [an]", "You need a(n)"},
        {EN, u"You leave [the] village for [the] [proper]Brightwater.",
         "You leave the village for Brightwater."},
        {EN, u"You wear [an] [u]armor made by [an] [proper]Olaf.", "You wear armor made by Olaf."},
        {EN, u"You have 1[sing] bow[s] and 3[plur] arrow[s].", "You have 1 bow and 3 arrows."},
        {EN, u"3[plur] wolf[\"wolves\"] hunt 1[sing] mouse[pl:\"mice\"].", "3 wolves hunt 1 mouse."},
        {EN, u"5[plur] arrow[s] [b]per quiver[s]", "5 arrows per quiver"},
        {EN, u"1[sep]234[sep]567[plur] gold coin[s]", "1,234,567 gold coins"},
        {EN, u"Since [nosep]1[sep]999[plur]", "Since 1999"},
        {EN, u"[lbracket]Guild[rbracket] \\[Tag\\][null]", "[Guild] [Tag]"},
        {EN, u"<c=#ffffff>[The] sword</c> of [p]knight[S]", "<c=#ffffff>the sword</c> of knights"},

        {KO, u"검[이가] 부러지고 도끼[이가] 남았습니다.", "검이 부러지고 도끼가 남았습니다."},
        {KO, u"이 검[은는] 무겁고 저 도끼[은는] 가볍습니다.", "이 검은 무겁고 저 도끼는 가볍습니다."},
        {KO, u"검[과와] 도끼[과와] 활[을를] 찾고 방패[을를] 버렸습니다.",
         "검과 도끼와 활을 찾고 방패를 버렸습니다."},
        {KO, u"집[으로로] 갔다가 바다[으로로], 다시 서울[으로로] 갔습니다.",
         "집으로 갔다가 바다로, 다시 서울로 갔습니다."},
        {KO, u"채널 3[으로로], 2[으로로], 1[으로로] 이동", "채널 3으로, 2로, 1로 이동"},
        {KO, u"Anna[이가] 왔습니다.", "Anna이(가) 왔습니다."},

        {FR, u"Vous prenez [le] [m]bouclier, [le] [f]hache et [le] [f]arme.",
         "Vous prenez le bouclier, la hache et l'arme."},
        {FR, u"Vous trouvez [un] [m]arc, [un] [f]épée et [un] [pf]flèches.",
         "Vous trouvez un arc, une épée et des flèches."},
        {FR, u"Vous lâchez [le] [pf]armes.", "Vous lâchez les armes."},
        {FR, u"Vous battez [un] [proper][m]Roi des loups.", "Vous battez le Roi des loups."},
        {FR, u"Vous parlez avec [le] [u]Gaston, [un] [u]druide.", "Vous parlez avec Gaston, druide."},
        {FR, u"2[plur] flèche[s], 3[plur] joyau[x] et 4[plur] cheval[al]",
         "2 flèches, 3 joyaux et 4 chevaux"},
        {FR, u"Vous êtes prêt[f:\"prête\"].", "Vous êtes prête.", FEMININE},
        {FR, u"[topic-f]Anne est prêt[f:\"prête\"].", "Anne est prête."},
        {FR, u"[topic-m]Jean est prêt[f:\"prête\"].", "Jean est prêt.", FEMININE},

        {DE, u"Hier liegen [der] [m]Schild, [der] [f]Axt und [der] [n]Schwert.",
         "Hier liegen der Schild, die Axt und das Schwert."},
        {DE, u"Ihr nehmt [den] [m]Schild und [den] [pm]Pfeile.", "Ihr nehmt den Schild und die Pfeile."},
        {DE, u"Ihr kämpft mit [dem] [n]Schwert, [dem] [f]Axt und [dem] [pm]Pfeilen.",
         "Ihr kämpft mit dem Schwert, der Axt und den Pfeilen."},
        {DE, u"der Griff [des] [n]Schwertes, die Farbe [des] [f]Klinge",
         "der Griff des Schwertes, die Farbe der Klinge"},
        {DE, u"Dort steht [ein] [f]Frau.", "Dort steht eine Frau."},
        {DE, u"Ihr trefft [einen] [m]Jäger und [einen] [pm]Händler.", "Ihr trefft einen Jäger und Händler."},
        {DE, u"Ihr sprecht mit [einem] [f]Frau.", "Ihr sprecht mit einer Frau."},
        {DE, u"am Ende [eines] [m]Tages", "am Ende eines Tages"},
        {DE, u"Ihr trefft [einen] [proper][m]Winterkönig.", "Ihr trefft den Winterkönig."},
        {DE, u"Ihr findet [einen] [u]Gold.", "Ihr findet Gold."},
        {DE, u"2[plur] Pfeil[e], 3[plur] Frau[en], 4[plur] Bild[er], 5[plur] Münze[n], 6[plur] Ork[s]",
         "2 Pfeile, 3 Frauen, 4 Bilder, 5 Münzen, 6 Orks"},
        {DE, u"1[sep]000[plur] Münze[n]", "1.000 Münzen"},

        {IT, u"Prendi [il] [m]libro, [il] [f]spada, [il] [m]arco e [il] [m]sgabello.",
         "Prendi il libro, la spada, l'arco e lo sgabello."},
        {IT, u"Prendi [il] [pm]libri, [il] [pf]frecce e [il] [pm]gnocchi.",
         "Prendi i libri, le frecce e gli gnocchi."},
        {IT, u"Incontri [un] [f]amica, [un] [m]amico, [un] [m]zio e [un] [m]drago.",
         "Incontri un'amica, un amico, uno zio e un drago."},
        {IT, u"Trovi [un] [pm]stivali, [un] [pm]libri e [un] [pf]frecce.",
         "Trovi degli stivali, dei libri e delle frecce."},
        {IT, u"Incontri [un] [proper][m]Re d'inverno.", "Incontri il Re d'inverno."},
        {IT, u"2[plur] libro[i], 3[plur] moneta[e], 4[plur] uovo[a], 5[plur] fuoco[hi], 6[plur] occhio[_]",
         "2 libri, 3 monete, 4 uova, 5 fuochi, 6 occhi"},

        {ES, u"Tomas [el] [m]escudo, [el] [f]espada, [el] [pm]libros y [el] [pf]flechas.",
         "Tomas el escudo, la espada, los libros y las flechas."},
        {ES, u"Encuentras [un] [m]arco, [un] [f]espada, [un] [pm]libros y [un] [pf]flechas.",
         "Encuentras un arco, una espada, unos libros y unas flechas."},
        {ES, u"Ves a [un] [proper][f]Reina del Invierno.", "Ves a la Reina del Invierno."},
        {ES, u"2[plur] flecha[s] y 3[plur] flor[es]", "2 flechas y 3 flores"},

        {TEXT_LANGUAGE_CHINESE_TRADITIONAL, u"你有1[sep]234[plur]枚金幣。", "你有1,234枚金幣。"},
        {TEXT_LANGUAGE_CHINESE_SIMPLIFIED, u"你有1[sep]234[plur]枚金币。", "你有1,234枚金币。"},
        {TEXT_LANGUAGE_JAPANESE, u"金貨を1[sep]234[plur]枚持っています。", "金貨を1,234枚持っています。"},
        {TEXT_LANGUAGE_POLISH, u"Zdobyłeś[f:\"Zdobyłaś\"] 2[plur] miecz[\"miecze\"].", "Zdobyłaś 2 miecze.",
         FEMININE},
        {TEXT_LANGUAGE_RUSSIAN, u"Ты получил[f:\"получила\"] 2[plur] меч[\"меча\"].", "Ты получила 2 меча.",
         FEMININE},
        // Texts that nobody has translated yet keep their English grammar.
        {TEXT_LANGUAGE_POLISH, u"You find [an] apple.", "You find an apple."},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Fixup(c.language, c.source, c.gender), c.text) << StrToUtf8(c.source);
}

TEST(TextFixup, ShowsWhatIsNoTag) {
    std::string log;
    const int sink =
        LogAddSink([&](ELogSeverity, std::string_view line) { log += std::string(line) + '\n'; });
    for (const char16_t* source : {u"[wrong] sword", u"sword[m]", u"[", u"a []", u"[the", u"x[\"", u"[\"]"})
        EXPECT_EQ(Fixup(TEXT_LANGUAGE_ENGLISH, source, TEXT_GENDER_MASCULINE), StrToUtf8(source));
    LogRemoveSink(sink);
    EXPECT_NE(log.find("Invalid text fixup [wrong] hash "), log.npos);
    EXPECT_NE(log.find("in text string \"[wrong] sword\""), log.npos);
}
