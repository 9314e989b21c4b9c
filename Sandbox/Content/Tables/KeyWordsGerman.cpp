// The keys and commands of KeyWords.cpp in German, by their English names.
#include "Sandbox/Content/Tables/KeyWordsGerman.h"

#include <algorithm>

#include "Base/Rtl/Assert.h"

namespace {

// The others are called alike in both languages.
constexpr std::pair<std::u16string_view, std::u16string_view> KEYS[] = {
    {u"Ctrl", u"Strg"},
    {u"Shift", u"Umschalt"},
    {u"Apostrophe", u"Apostroph"},
    {u"Caps Lock", u"Feststelltaste"},
    {u"Comma", u"Komma"},
    {u"Equals", u"Gleich"},
    {u"Left Bracket", u"Linke Klammer"},
    {u"Right Bracket", u"Rechte Klammer"},
    {u"Full Stop", u"Punkt"},
    {u"Semicolon", u"Semikolon"},
    {u"Slash", u"Schrägstrich"},
    {u"Print Screen", u"Druck"},
    {u"Grave", u"Gravis"},
    {u"Backspace", u"Rücktaste"},
    {u"Delete", u"Entf"},
    {u"Enter", u"Eingabe"},
    {u"Space", u"Leertaste"},
    {u"End", u"Ende"},
    {u"Home", u"Pos1"},
    {u"Insert", u"Einfg"},
    {u"Page Down", u"Bild ab"},
    {u"Page Up", u"Bild auf"},
    {u"Down Arrow", u"Pfeil ab"},
    {u"Left Arrow", u"Pfeil links"},
    {u"Right Arrow", u"Pfeil rechts"},
    {u"Up Arrow", u"Pfeil auf"},
    {u"Scroll Lock", u"Rollen"},
    {u"Num Enter", u"Num Eingabe"},
    {u"Mouse %num1%", u"Maus %num1%"},
    {u"Extra Key", u"Zusatztaste"},
    {u"Right Ctrl", u"Strg rechts"},
    {u"Menu", u"Menü"},
    {u"None", u"Keine"},
};

constexpr GermanCommand COMMANDS[] = {
    {u"Act on Target", u"Ziel angehen", u"Greife dein Ziel an, sprich es an oder hebe es auf."},
    {u"Follow Target", u"Ziel folgen", u"Gehe deinem Ziel nach."},
    {u"Stop", u"Aufhören", u"Brich ab, was du gerade tust."},
    {u"Hold Back", u"Zurückhalten", u"Solange gehalten, wählen Klicks nur aus."},
    {u"Put Down", u"Absetzen", u"Setze ab, was du in den Armen trägst."},
    {u"Use Skill %num1%", u"Fertigkeit %num1%", u"Setze die Fertigkeit auf Platz %num1% deiner Leiste ein."},
    {u"Weapon Set %num1%", u"Waffensatz %num1%", u"Nimm Waffensatz %num1% zur Hand."},
    {u"Next Weapon Set", u"Nächster Waffensatz", u"Nimm den nächsten Waffensatz, mit Umschalt den vorigen."},
    {u"Walk Forward", u"Vorwärts gehen", u"Gehe in Blickrichtung."},
    {u"Walk Backward", u"Rückwärts gehen", u"Weiche zurück, ohne dich umzudrehen."},
    {u"Step Left", u"Schritt nach links", u"Gehe nach links, ohne dich zu drehen."},
    {u"Step Right", u"Schritt nach rechts", u"Gehe nach rechts, ohne dich zu drehen."},
    {u"Turn Left", u"Nach links drehen", u"Drehe dich nach links."},
    {u"Turn Right", u"Nach rechts drehen", u"Drehe dich nach rechts."},
    {u"Turn Around", u"Umdrehen", u"Blicke in die andere Richtung."},
    {u"Keep Walking", u"Weiterlaufen", u"Laufe, bis du die Taste wieder drückst."},
    {u"Look Behind", u"Zurückblicken", u"Solange gehalten, siehst du hinter dich."},
    {u"Look Around", u"Umsehen", u"Solange gehalten, dreht sich die Kamera ohne dich."},
    {u"Camera Closer", u"Kamera näher", u"Hole die Kamera heran."},
    {u"Camera Farther", u"Kamera ferner", u"Rücke die Kamera weg."},
    {u"Screenshot", u"Bildschirmfoto", u"Speichere ein Bild, mit Umschalt ohne die Fenster."},
    {u"Show Names", u"Namen zeigen", u"Solange gehalten, siehst du die Namen ringsum."},
    {u"Other Language", u"Andere Sprache", u"Zeige die Texte des Spiels in der anderen Sprache."},
    {u"Call Out", u"Ausrufen", u"Solange gehalten, erfährt deine Gruppe, was du tust."},
    {u"Nearest Foe", u"Nächstgelegener Gegner", u"Wähle den Gegner, der am nächsten ist."},
    {u"Next Foe", u"Folgender Gegner", u"Wähle den folgenden Gegner."},
    {u"Previous Foe", u"Voriger Gegner", u"Wähle den vorigen Gegner."},
    {u"Called Target", u"Ausgerufenes Ziel", u"Wähle das Ziel, das deine Gruppe ausgerufen hat."},
    {u"Yourself", u"Du selbst", u"Wähle dich selbst."},
    {u"Nearest Ally", u"Nächstgelegener Verbündeter", u"Wähle den Verbündeten, der am nächsten ist."},
    {u"Nearest Item", u"Nächstgelegener Gegenstand", u"Wähle das nächstgelegene Ding am Boden."},
    {u"Next Item", u"Folgender Gegenstand", u"Wähle das folgende Ding am Boden."},
    {u"Previous Item", u"Voriger Gegenstand", u"Wähle das vorige Ding."},
    {u"Party Member %num1%", u"Gruppenmitglied %num1%", u"Wähle Mitglied %num1% deiner Gruppe."},
    {u"Next Party Member", u"Folgendes Gruppenmitglied", u"Wähle das folgende Mitglied deiner Gruppe."},
    {u"Previous Party Member", u"Voriges Gruppenmitglied", u"Wähle das vorige Mitglied."},
    {u"No Target", u"Kein Ziel", u"Wähle nichts."},
    {u"Say Something", u"Etwas sagen", u"Beginne eine Zeile im Chat."},
    {u"Chat Command", u"Chatbefehl", u"Beginne einen Befehl im Chat."},
    {u"Reply", u"Antworten", u"Beantworte das letzte Flüstern."},
    {u"Chat", u"Chat", u"Öffne oder schließe den Chat."},
    {u"Close Panels", u"Fenster schließen", u"Schließe alle offenen Fenster."},
    {u"Game Menu", u"Spielmenü", u"Melde dich ab, wechsle den Charakter oder beende das Spiel."},
    {u"Options", u"Optionen", u"Öffne die Optionen."},
    {u"Arrange Panels", u"Fenster anordnen", u"Wähle, welche Fenster zu sehen sind, und wo."},
    {u"Help", u"Hilfe", u"Öffne oder schließe den Leitfaden."},
    {u"Character", u"Charakter", u"Öffne oder schließe deine Titel und dein Ansehen."},
    {u"Skills", u"Fertigkeiten", u"Öffne oder schließe deine Fertigkeiten und Attribute."},
    {u"Quests", u"Aufträge", u"Öffne oder schließe deine Aufträge."},
    {u"Belongings", u"Habe", u"Öffne oder schließe, was du anhast und bei dir trägst."},
    {u"All Bags", u"Alle Taschen", u"Öffne oder schließe alle Taschen auf einmal."},
    {u"Pack", u"Rucksack", u"Öffne deinen Rucksack."},
    {u"Pouch", u"Beutel", u"Öffne deinen Beutel."},
    {u"Bag %num1%", u"Tasche %num1%", u"Öffne Tasche %num1%."},
    {u"World Map", u"Weltkarte", u"Öffne oder schließe die Karte der Welt."},
    {u"Local Map", u"Ortskarte", u"Öffne oder schließe die Karte dieses Ortes."},
    {u"Friends", u"Freunde", u"Öffne oder schließe die Liste deiner Freunde."},
    {u"Guild", u"Gilde", u"Öffne oder schließe deine Gilde."},
    {u"Party", u"Gruppe", u"Sieh deine Gruppe oder suche in der Stadt eine."},
    {u"Followers", u"Gefolge", u"Öffne oder schließe die Liste deines Gefolges."},
    {u"Scores", u"Punktestand", u"Öffne oder schließe den Punktestand des Wettkampfs."},
    {u"Watch Matches", u"Wettkämpfe ansehen", u"Wähle einen Wettkampf zum Zuschauen."},
    {u"Match Equipment", u"Wettkampfausrüstung", u"Stelle Ausrüstung für Wettkämpfe her."},
    {u"Templates", u"Vorlagen", u"Ordne deine Vorlagen."},
    {u"Load Skills", u"Fertigkeiten laden", u"Übernimm Fertigkeiten aus einer Vorlage."},
    {u"Save Skills", u"Fertigkeiten speichern", u"Bewahre deine Fertigkeiten als Vorlage auf."},
    {u"Load Equipment", u"Ausrüstung laden", u"Übernimm Ausrüstung aus einer Vorlage."},
    {u"Save Equipment", u"Ausrüstung speichern", u"Bewahre deine Ausrüstung als Vorlage auf."},
    {u"Send All", u"Alle schicken", u"Zeige allen deinen Gefährten, wohin sie gehen sollen."},
    {u"Send Hero #", u"Held # schicken", u"Zeige Held #, wohin er gehen soll."},
    {u"Call All Back", u"Alle zurückrufen", u"Lass alle deine Gefährten dir wieder folgen."},
    {u"Hero #", u"Held #", u"Öffne oder schließe die Befehle für Held #."},
    {u"Your Animal", u"Dein Tier", u"Öffne oder schließe die Befehle für dein Tier."},
    {u"Animal of Hero #", u"Tier von Held #", u"Öffne oder schließe die Befehle für das Tier von Held #."},
    {u"Hero %num2%, Skill %num1%", u"Held %num2%, Fertigkeit %num1%",
     u"Lass Held %num2% Fertigkeit %num1% einsetzen."},
};

}  // namespace

std::u16string_view KeyWordsGetGermanKey(std::u16string_view english) {
    for (const auto& [name, german] : KEYS)
        if (name == english) return german;
    return english;
}

const GermanCommand& KeyWordsGetGermanCommand(std::u16string_view english) {
    const GermanCommand* found = std::ranges::find(COMMANDS, english, &GermanCommand::english);
    ASSERT(found != std::end(COMMANDS));
    return *found;
}
