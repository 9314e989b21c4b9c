#include "Sandbox/Content/Tables/Words.h"

namespace {

constexpr std::u16string_view COUNTRIES =
    u"Afghanistan|Albania|Algeria|Andorra|Argentina|Australia|Austria|Belarus|Belgium|"
    u"Bosnia and Herzegovina|Brazil|Bulgaria|Canada|Chile|China|Colombia|Costa Rica|Croatia|Cyprus|"
    u"Czechia|Denmark|Ecuador|Egypt|El Salvador|Estonia|Faroe Islands|Finland|France|Germany|Gibraltar|"
    u"Greece|Greenland|Hong Kong|Hungary|Iceland|India|Indonesia|Ireland|Israel|Italy|Japan|Jordan|"
    u"North Korea|South Korea|Latvia|Lebanon|Liechtenstein|Lithuania|Luxembourg|North Macedonia|"
    u"Malaysia|Malta|Mexico|Moldova|Monaco|Morocco|Netherlands|New Zealand|Norway|Pakistan|Peru|"
    u"Philippines|Poland|Portugal|Puerto Rico|Romania|Russia|San Marino|Saudi Arabia|Serbia|Singapore|"
    u"Slovakia|Slovenia|South Africa|Spain|Sweden|Switzerland|Taiwan|Thailand|Türkiye|"
    u"U.S. Minor Outlying Islands|Ukraine|United Arab Emirates|United Kingdom|United States|"
    u"Vatican City|Venezuela|Montenegro|Angola|Antigua and Barbuda|Armenia|Aruba|Azerbaijan|Bahamas|"
    u"Bahrain|Bangladesh|Barbados|Belize|Benin|Bermuda|Bolivia|Botswana|Brunei|Burkina Faso|Burundi|"
    u"Cambodia|Cameroon|Cabo Verde|Cayman Islands|Chad|Congo|Cuba|Djibouti|Dominica|Dominican Republic|"
    u"Ethiopia|Falkland Islands|Fiji|French Guiana|French Polynesia|Gabon|Gambia|Ghana|Grenada|"
    u"Guadeloupe|Guatemala|Guinea|Guyana|Haiti|Netherlands Antilles|Honduras|Iran|Iraq|Côte d'Ivoire|"
    u"Jamaica|Kazakhstan|Kenya|Kuwait|Kyrgyzstan|Laos|Lesotho|Libya|Macao|Madagascar|Malawi|Maldives|"
    u"Martinique|Mauritania|Mauritius|Mayotte|Mongolia|Mozambique|Myanmar|Namibia|Nepal|"
    u"Netherlands Antilles|New Caledonia|Nicaragua|Niger|Nigeria|Oman|Panama|Papua New Guinea|Paraguay|"
    u"Qatar|Rwanda|Saint Lucia|El Salvador|Senegal|Seychelles|Slovakia|Somalia|Sri Lanka|"
    u"Saint Kitts and Nevis|Saint Lucia|Saint Vincent and the Grenadines|Sudan|Suriname|"
    u"French Polynesia|Tajikistan|Tanzania|Australia|Togo|Tonga|Trinidad and Tobago|Tunisia|"
    u"Turkmenistan|Tuvalu|Uganda|Uruguay|Uzbekistan|Vanuatu|Vietnam|Yemen|Zambia|Zimbabwe";

constexpr std::u16string_view STATES =
    u"Alabama|Alaska|American Samoa|Arizona|Arkansas|California|Canal Zone|Colorado|Connecticut|"
    u"Delaware|District of Columbia|Florida|Georgia|Guam|Hawaii|Idaho|Illinois|Indiana|Iowa|Kansas|"
    u"Kentucky|Louisiana|Maine|Northern Mariana Islands|Maryland|Massachusetts|Michigan|Minnesota|"
    u"Mississippi|Missouri|Montana|Nebraska|Nevada|New Hampshire|New Jersey|New Mexico|New York|"
    u"North Carolina|North Dakota|Ohio|Oklahoma|Oregon|Pennsylvania|Puerto Rico|Rhode Island|"
    u"South Carolina|South Dakota|Tennessee|Texas|Utah|Vermont|Virgin Islands|Virginia|Washington|"
    u"West Virginia|Wisconsin|Wyoming|Armed Forces Europe|Armed Forces Americas|Armed Forces Pacific|"
    u"Other";

constexpr std::u16string_view GERMAN_COUNTRIES =
    u"Afghanistan|Albanien|Algerien|Andorra|Argentinien|Australien|Österreich|Belarus|Belgien|"
    u"Bosnien und Herzegowina|Brasilien|Bulgarien|Kanada|Chile|China|Kolumbien|Costa Rica|Kroatien|"
    u"Zypern|Tschechien|Dänemark|Ecuador|Ägypten|El Salvador|Estland|Färöer|Finnland|Frankreich|"
    u"Deutschland|Gibraltar|Griechenland|Grönland|Hongkong|Ungarn|Island|Indien|Indonesien|Irland|"
    u"Israel|Italien|Japan|Jordanien|Nordkorea|Südkorea|Lettland|Libanon|Liechtenstein|Litauen|"
    u"Luxemburg|Nordmazedonien|Malaysia|Malta|Mexiko|Moldau|Monaco|Marokko|Niederlande|Neuseeland|"
    u"Norwegen|Pakistan|Peru|Philippinen|Polen|Portugal|Puerto Rico|Rumänien|Russland|San Marino|"
    u"Saudi-Arabien|Serbien|Singapur|Slowakei|Slowenien|Südafrika|Spanien|Schweden|Schweiz|Taiwan|"
    u"Thailand|Türkei|Kleinere Amerikanische Überseeinseln|Ukraine|Vereinigte Arabische Emirate|"
    u"Vereinigtes Königreich|Vereinigte Staaten|Vatikanstadt|Venezuela|Montenegro|Angola|"
    u"Antigua und Barbuda|Armenien|Aruba|Aserbaidschan|Bahamas|Bahrain|Bangladesch|Barbados|Belize|"
    u"Benin|Bermuda|Bolivien|Botsuana|Brunei|Burkina Faso|Burundi|Kambodscha|Kamerun|Cabo Verde|"
    u"Kaimaninseln|Tschad|Kongo|Kuba|Dschibuti|Dominica|Dominikanische Republik|Äthiopien|"
    u"Falklandinseln|Fidschi|Französisch-Guayana|Französisch-Polynesien|Gabun|Gambia|Ghana|Grenada|"
    u"Guadeloupe|Guatemala|Guinea|Guyana|Haiti|Niederländische Antillen|Honduras|Iran|Irak|"
    u"Côte d'Ivoire|Jamaika|Kasachstan|Kenia|Kuwait|Kirgisistan|Laos|Lesotho|Libyen|Macau|Madagaskar|"
    u"Malawi|Malediven|Martinique|Mauretanien|Mauritius|Mayotte|Mongolei|Mosambik|Myanmar|Namibia|Nepal|"
    u"Niederländische Antillen|Neukaledonien|Nicaragua|Niger|Nigeria|Oman|Panama|Papua-Neuguinea|"
    u"Paraguay|Katar|Ruanda|St. Lucia|El Salvador|Senegal|Seychellen|Slowakei|Somalia|Sri Lanka|"
    u"St. Kitts und Nevis|St. Lucia|St. Vincent und die Grenadinen|Sudan|Suriname|"
    u"Französisch-Polynesien|Tadschikistan|Tansania|Australien|Togo|Tonga|Trinidad und Tobago|Tunesien|"
    u"Turkmenistan|Tuvalu|Uganda|Uruguay|Usbekistan|Vanuatu|Vietnam|Jemen|Sambia|Simbabwe";

constexpr std::u16string_view GERMAN_STATES =
    u"Alabama|Alaska|Amerikanisch-Samoa|Arizona|Arkansas|Kalifornien|Panamakanalzone|Colorado|"
    u"Connecticut|Delaware|District of Columbia|Florida|Georgia|Guam|Hawaii|Idaho|Illinois|Indiana|Iowa|"
    u"Kansas|Kentucky|Louisiana|Maine|Nördliche Marianen|Maryland|Massachusetts|Michigan|Minnesota|"
    u"Mississippi|Missouri|Montana|Nebraska|Nevada|New Hampshire|New Jersey|New Mexico|New York|"
    u"North Carolina|North Dakota|Ohio|Oklahoma|Oregon|Pennsylvania|Puerto Rico|Rhode Island|"
    u"South Carolina|South Dakota|Tennessee|Texas|Utah|Vermont|Jungferninseln|Virginia|Washington|"
    u"West Virginia|Wisconsin|Wyoming|Streitkräfte in Europa|Streitkräfte in Amerika|"
    u"Streitkräfte im Pazifik|Andere";

}  // namespace

void WordCountries(CCatalog& catalog) {
    WordRun(catalog, CONST_TEXTS_COUNTRY, {COUNTRIES, GERMAN_COUNTRIES});
    WordRun(catalog, CONST_TEXTS_STATE, {STATES, GERMAN_STATES});
}
