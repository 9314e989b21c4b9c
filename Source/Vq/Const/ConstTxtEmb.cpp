#include "Vq/Const/ConstTxtEmb.h"

#include <algorithm>

#include "Base/Os/Locale.h"
#include "Engine/Text/Text.h"

namespace {

// The splash's font has only ASCII. So its texts are worded without accents, and languages with other scripts
// get English.
constexpr ETextLanguage LANGUAGES[] = {TEXT_LANGUAGE_ENGLISH, TEXT_LANGUAGE_FRENCH, TEXT_LANGUAGE_GERMAN,
                                       TEXT_LANGUAGE_ITALIAN, TEXT_LANGUAGE_SPANISH};

struct Wordings {
    ETextEmb text;
    const char* byLanguage[std::size(LANGUAGES)];
};
constexpr Wordings TEXTS[] = {
    {TEXTEMB_UNABLE_TO_CONNECT,
     {"Unable To Connect\n\nTessarine is unable to connect to the Halvorn network. Please verify that your "
      "Internet connection is working, or try again in a few minutes.",
      "Connexion impossible\n\nTessarine ne parvient pas à joindre le réseau Halvorn. Vérifiez votre "
      "connexion Internet, ou réessayez dans quelques minutes.",
      "Keine Verbindung\n\nTessarine erreicht das Halvorn-Netzwerk nicht. Bitte prüft Eure "
      "Internetverbindung, oder versucht es in einigen Minuten noch einmal.",
      "Connessione impossibile\n\nTessarine non riesce a raggiungere la rete Halvorn. Controlla la "
      "connessione a Internet o riprova tra qualche minuto.",
      "No se puede conectar\n\nTessarine no puede acceder a la red de Halvorn. Comprueba tu conexión a "
      "Internet o inténtalo de nuevo en unos minutos."}},
    {TEXTEMB_CONNECTING,
     {"Connecting to Halvorn...", "Connexion au serveur Halvorn...", "Verbinde mit Halvorn...",
      "Connessione a Halvorn...", "Conectando con Halvorn..."}},
    {TEXTEMB_DOWNLOADING,
     {"Downloading...", "Transfert...", "Lade herunter...", "Scaricamento...", "Descargando..."}},
    {TEXTEMB_DOWNLOADING_MB,
     {"Downloading %u.%uMB (%uKB/sec)", "Transfert : %u,%u Mo (%u Ko/s)", "Lade %u,%u MB herunter (%u KB/s)",
      "Scaricamento: %u,%u MB (%u KB/s)", "Descargando %u,%u MB (%u KB/s)"}},
    {TEXTEMB_DOWNLOADING_KB,
     {"Downloading %uKB (%uKB/sec)", "Transfert : %u Ko (%u Ko/s)", "Lade %u KB herunter (%u KB/s)",
      "Scaricamento: %u KB (%u KB/s)", "Descargando %u KB (%u KB/s)"}},
    {TEXTEMB_DECOMPRESSING, {"Decompressing", "Extraction", "Entpacke", "Decompressione", "Descomprimiendo"}},
    {TEXTEMB_LOADING, {"Loading", "Chargement", "Lade", "Caricamento", "Cargando"}},
    {TEXTEMB_DOWNLOAD_FAILED,
     {"Download failed!", "Le transfert est interrompu !", "Das Herunterladen ist fehlgeschlagen!",
      "Scaricamento non riuscito!", "La descarga ha fallado."}},
    {TEXTEMB_FILE_REMAINING,
     {"%u file remaining", "%u fichier restant", "Noch %u Datei", "%u file rimanente", "Queda %u archivo"}},
    {TEXTEMB_FILES_REMAINING,
     {"%u files remaining", "%u fichiers restants", "Noch %u Dateien", "%u file rimanenti",
      "Quedan %u archivos"}},
    {TEXTEMB_DISK_FULL,
     {"The disk is full. The download goes on when you free some space.",
      "Le disque est plein. Le transfert reprendra lorsqu'il y aura de la place.",
      "Die Festplatte ist voll. Es geht weiter, sobald Ihr Platz schafft.",
      "Disco pieno. Libera spazio per far riprendere lo scaricamento.",
      "Disco lleno. Libera espacio para seguir con la descarga."}},
    {TEXTEMB_ALERT_CAPTION, {"Tessarine"}},
    {TEXTEMB_ALERT_YES, {"Yes", "Oui", "Ja", "Sì", "Sí"}},
    {TEXTEMB_ALERT_NO, {"No", "Non", "Nein", "No", "No"}},
    {TEXTEMB_ALERT_OK, {"OK", "OK", "OK", "OK", "Aceptar"}},
    {TEXTEMB_ALERT_CONTINUE,
     {"Do you want to continue?", "Voulez-vous continuer ?", "Wollt Ihr fortfahren?", "Vuoi continuare?",
      "¿Quieres continuar?"}},
    {TEXTEMB_VIDEO_UNSUPPORTED,
     {"Tessarine has detected that your video card is an unsupported hardware device. Please be certain that "
      "it meets the minimum system requirements to play Tessarine as intended.",
      "Tessarine ne prend pas en charge votre carte graphique. Vérifiez qu'elle répond à la configuration "
      "minimale.",
      "Tessarine unterstützt Eure Grafikkarte nicht. Bitte prüft, ob sie die Mindestanforderungen erfüllt.",
      "Tessarine non supporta la tua scheda video. Controlla che soddisfi i requisiti minimi.",
      "Tessarine no admite tu tarjeta gráfica. Comprueba que cumple los requisitos mínimos."}},
    {TEXTEMB_VIDEO_DRIVER_ERROR,
     {"Tessarine has encountered an unrecoverable graphics driver error and must terminate.",
      "Tessarine doit se fermer à la suite d'une erreur du pilote graphique.",
      "Tessarine muss wegen eines Fehlers des Grafiktreibers beendet werden.",
      "Tessarine deve chiudersi a causa di un errore del driver video.",
      "Tessarine debe cerrarse por un error del controlador gráfico."}},
    {TEXTEMB_VIDEO_START_FAILED,
     {"Unable to initialize 3D output. Please verify that you have installed an updated video driver with "
      "OpenGL ES 3.",
      "Impossible de démarrer l'affichage 3D. Installez un pilote graphique récent avec OpenGL ES 3.",
      "Die 3D-Ausgabe lässt sich nicht starten. Bitte installiert einen aktuellen Grafiktreiber mit OpenGL "
      "ES 3.",
      "Impossibile avviare la grafica 3D. Installa un driver video aggiornato con OpenGL ES 3.",
      "No se pueden iniciar los gráficos 3D. Instala un controlador actualizado con OpenGL ES 3."}},
    {TEXTEMB_VIDEO_REVERT_FAILED,
     {"Unable to revert to previous video settings. Please verify that you have installed an updated video "
      "driver with OpenGL ES 3.",
      "Impossible de rétablir les réglages vidéo précédents. Installez un pilote graphique récent avec "
      "OpenGL ES 3.",
      "Die vorigen Grafikeinstellungen lassen sich nicht wiederherstellen. Bitte installiert einen aktuellen "
      "Grafiktreiber mit OpenGL ES 3.",
      "Impossibile ripristinare le impostazioni video precedenti. Installa un driver video aggiornato con "
      "OpenGL ES 3.",
      "No se puede volver a la configuración de vídeo anterior. Instala un controlador actualizado con "
      "OpenGL ES 3."}},
    {TEXTEMB_CHECKING_SERVERS,
     {"Checking server connectivity", "Vérification de la connexion aux serveurs",
      "Prüfe die Verbindung zu den Servern", "Verifica della connessione ai server",
      "Comprobando la conexión con los servidores"}},
};

}  // namespace

const char* ConstTxtEmbGet(ETextEmb text) {
    return ConstTxtEmbGet(text, static_cast<uint32_t>(OsGetUserLanguage()));
}

const char* ConstTxtEmbGet(ETextEmb text, uint32_t language) {
    const auto row = std::ranges::find(TEXTS, text, &Wordings::text);
    ASSERT(row != std::end(TEXTS));
    const auto column = std::ranges::find(LANGUAGES, language);
    const char* wording = column == std::end(LANGUAGES) ? nullptr : row->byLanguage[column - LANGUAGES];
    return wording ? wording : row->byLanguage[0];
}
