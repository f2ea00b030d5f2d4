/*
 * Tells from a fixed table what a phone number says about its country. The table is turned once
 * into shared Country objects, which both lookups walk from top to bottom. Each compares calling
 * codes with the start of the number, but they settle several matches differently: the search for
 * a country takes the first row, the display takes the longest code. The search drops a plus and
 * leading zeros itself, while the display needs a number that begins with its calling code. The
 * user's chosen country is kept apart from this, in a slot of its own.
 */
#include "data/CountriesData.h"

#include <QStringList>

namespace {
// Counted once the plus and the zeros are gone: "+004179123" leaves seven digits and is looked up,
// "004179" leaves four and is not.
constexpr int leastDigits = 6;
// Zeros beyond this count stay. No code in the table begins with a zero, so such a number finds no
// country.
constexpr int mostLeadingZeros = 20;

// The rows stand in the order of their titles, and the search by number depends on that order: of
// rows with the same code the first wins, as Australia does for 61 over Christmas Island. A new
// row belongs in its alphabetical place.
constexpr struct {
    // Country derives its lower-case name for searches from this.
    const char* title;
    const char* code2;
    const char* code3;
    // Digits only, as it is compared with the start of a number. It may include an area code, like
    // 1684 for American Samoa, and may repeat, like 39 for Italy and the Holy See. It must not be
    // empty: every number begins with an empty text, so that row would catch each search that
    // reaches it.
    const char* phoneCode;
} table[] = {
    {"Afghanistan", "AF", "AFG", "93"},
    {"Albania", "AL", "ALB", "355"},
    {"Algeria", "DZ", "DZA", "213"},
    {"American Samoa", "AS", "ASM", "1684"},
    {"Andorra", "AD", "AND", "376"},
    {"Angola", "AO", "AGO", "244"},
    {"Anguilla", "AI", "AIA", "1264"},
    {"Antigua and Barbuda", "AG", "ATG", "1268"},
    {"Argentina", "AR", "ARG", "54"},
    {"Armenia", "AM", "ARM", "374"},
    {"Aruba", "AW", "ABW", "297"},
    {"Australia", "AU", "AUS", "61"},
    {"Austria", "AT", "AUT", "43"},
    {"Azerbaijan", "AZ", "AZE", "994"},
    {"Bahamas", "BS", "BHS", "1242"},
    {"Bahrain", "BH", "BHR", "973"},
    {"Bangladesh", "BD", "BGD", "880"},
    {"Barbados", "BB", "BRB", "1246"},
    {"Belarus", "BY", "BLR", "375"},
    {"Belgium", "BE", "BEL", "32"},
    {"Belize", "BZ", "BLZ", "501"},
    {"Benin", "BJ", "BEN", "229"},
    {"Bermuda", "BM", "BMU", "1441"},
    {"Bhutan", "BT", "BTN", "975"},
    {"Bolivia", "BO", "BOL", "591"},
    {"Bosnia and Herzegovina", "BA", "BIH", "387"},
    {"Botswana", "BW", "BWA", "267"},
    {"Brazil", "BR", "BRA", "55"},
    {"British Virgin Islands", "VG", "VGB", "1284"},
    {"Brunei", "BN", "BRN", "673"},
    {"Bulgaria", "BG", "BGR", "359"},
    {"Burkina Faso", "BF", "BFA", "226"},
    {"Burma (Myanmar)", "MM", "MMR", "95"},
    {"Burundi", "BI", "BDI", "257"},
    {"Cambodia", "KH", "KHM", "855"},
    {"Cameroon", "CM", "CMR", "237"},
    {"Canada", "CA", "CAN", "1"},
    {"Cape Verde", "CV", "CPV", "238"},
    {"Cayman Islands", "KY", "CYM", "1345"},
    {"Central African Republic", "CF", "CAF", "236"},
    {"Chad", "TD", "TCD", "235"},
    {"Chile", "CL", "CHL", "56"},
    {"China", "CN", "CHN", "86"},
    {"Christmas Island", "CX", "CXR", "61"},
    {"Cocos (Keeling) Islands", "CC", "CCK", "61"},
    {"Colombia", "CO", "COL", "57"},
    {"Comoros", "KM", "COM", "269"},
    {"Cook Islands", "CK", "COK", "682"},
    {"Costa Rica", "CR", "CRI", "506"},
    {"Croatia", "HR", "HRV", "385"},
    {"Cuba", "CU", "CUB", "53"},
    {"Cyprus", "CY", "CYP", "357"},
    {"Czech Republic", "CZ", "CZE", "420"},
    {"Democratic Republic of the Congo", "CD", "COD", "243"},
    {"Denmark", "DK", "DNK", "45"},
    {"Djibouti", "DJ", "DJI", "253"},
    {"Dominica", "DM", "DMA", "1767"},
    {"Dominican Republic", "DO", "DOM", "1809"},
    {"Ecuador", "EC", "ECU", "593"},
    {"Egypt", "EG", "EGY", "20"},
    {"El Salvador", "SV", "SLV", "503"},
    {"Equatorial Guinea", "GQ", "GNQ", "240"},
    {"Eritrea", "ER", "ERI", "291"},
    {"Estonia", "EE", "EST", "372"},
    {"Ethiopia", "ET", "ETH", "251"},
    {"Falkland Islands", "FK", "FLK", "500"},
    {"Faroe Islands", "FO", "FRO", "298"},
    {"Fiji", "FJ", "FJI", "679"},
    {"Finland", "FI", "FIN", "358"},
    {"France", "FR", "FRA", "33"},
    {"French Polynesia", "PF", "PYF", "689"},
    {"Gabon", "GA", "GAB", "241"},
    {"Gambia", "GM", "GMB", "220"},
    {"Georgia", "GE", "GEO", "995"},
    {"Germany", "DE", "DEU", "49"},
    {"Ghana", "GH", "GHA", "233"},
    {"Gibraltar", "GI", "GIB", "350"},
    {"Greece", "GR", "GRC", "30"},
    {"Greenland", "GL", "GRL", "299"},
    {"Grenada", "GD", "GRD", "1473"},
    {"Guam", "GU", "GUM", "1671"},
    {"Guatemala", "GT", "GTM", "502"},
    {"Guinea", "GN", "GIN", "224"},
    {"Guinea-Bissau", "GW", "GNB", "245"},
    {"Guyana", "GY", "GUY", "592"},
    {"Haiti", "HT", "HTI", "509"},
    {"Holy See (Vatican City)", "VA", "VAT", "39"},
    {"Honduras", "HN", "HND", "504"},
    {"Hong Kong", "HK", "HKG", "852"},
    {"Hungary", "HU", "HUN", "36"},
    {"Iceland", "IS", "ISL", "354"},
    {"India", "IN", "IND", "91"},
    {"Indonesia", "ID", "IDN", "62"},
    {"Iran", "IR", "IRN", "98"},
    {"Iraq", "IQ", "IRQ", "964"},
    {"Ireland", "IE", "IRL", "353"},
    {"Isle of Man", "IM", "IMN", "44"},
    {"Israel", "IL", "ISR", "972"},
    {"Italy", "IT", "ITA", "39"},
    {"Ivory Coast", "CI", "CIV", "225"},
    {"Jamaica", "JM", "JAM", "1876"},
    {"Japan", "JP", "JPN", "81"},
    {"Jordan", "JO", "JOR", "962"},
    {"Kazakhstan", "KZ", "KAZ", "7"},
    {"Kenya", "KE", "KEN", "254"},
    {"Kiribati", "KI", "KIR", "686"},
    {"Kuwait", "KW", "KWT", "965"},
    {"Kyrgyzstan", "KG", "KGZ", "996"},
    {"Laos", "LA", "LAO", "856"},
    {"Latvia", "LV", "LVA", "371"},
    {"Lebanon", "LB", "LBN", "961"},
    {"Lesotho", "LS", "LSO", "266"},
    {"Liberia", "LR", "LBR", "231"},
    {"Libya", "LY", "LBY", "218"},
    {"Liechtenstein", "LI", "LIE", "423"},
    {"Lithuania", "LT", "LTU", "370"},
    {"Luxembourg", "LU", "LUX", "352"},
    {"Macau", "MO", "MAC", "853"},
    {"Macedonia", "MK", "MKD", "389"},
    {"Madagascar", "MG", "MDG", "261"},
    {"Malawi", "MW", "MWI", "265"},
    {"Malaysia", "MY", "MYS", "60"},
    {"Maldives", "MV", "MDV", "960"},
    {"Mali", "ML", "MLI", "223"},
    {"Malta", "MT", "MLT", "356"},
    {"Marshall Islands", "MH", "MHL", "692"},
    {"Mauritania", "MR", "MRT", "222"},
    {"Mauritius", "MU", "MUS", "230"},
    {"Mayotte", "YT", "MYT", "262"},
    {"Mexico", "MX", "MEX", "52"},
    {"Micronesia", "FM", "FSM", "691"},
    {"Moldova", "MD", "MDA", "373"},
    {"Monaco", "MC", "MCO", "377"},
    {"Mongolia", "MN", "MNG", "976"},
    {"Montenegro", "ME", "MNE", "382"},
    {"Montserrat", "MS", "MSR", "1664"},
    {"Morocco", "MA", "MAR", "212"},
    {"Mozambique", "MZ", "MOZ", "258"},
    {"Namibia", "NA", "NAM", "264"},
    {"Nauru", "NR", "NRU", "674"},
    {"Nepal", "NP", "NPL", "977"},
    {"Netherlands", "NL", "NLD", "31"},
    {"Netherlands Antilles", "AN", "ANT", "599"},
    {"New Caledonia", "NC", "NCL", "687"},
    {"New Zealand", "NZ", "NZL", "64"},
    {"Nicaragua", "NI", "NIC", "505"},
    {"Niger", "NE", "NER", "227"},
    {"Nigeria", "NG", "NGA", "234"},
    {"Niue", "NU", "NIU", "683"},
    {"Norfolk Island", "NF", "NFK", "672"},
    {"North Korea", "KP", "PRK", "850"},
    {"Northern Mariana Islands", "MP", "MNP", "1670"},
    {"Norway", "NO", "NOR", "47"},
    {"Oman", "OM", "OMN", "968"},
    {"Pakistan", "PK", "PAK", "92"},
    {"Palau", "PW", "PLW", "680"},
    {"Panama", "PA", "PAN", "507"},
    {"Papua New Guinea", "PG", "PNG", "675"},
    {"Paraguay", "PY", "PRY", "595"},
    {"Peru", "PE", "PER", "51"},
    {"Philippines", "PH", "PHL", "63"},
    {"Pitcairn Islands", "PN", "PCN", "870"},
    {"Poland", "PL", "POL", "48"},
    {"Portugal", "PT", "PRT", "351"},
    {"Puerto Rico", "PR", "PRI", "1"},
    {"Qatar", "QA", "QAT", "974"},
    {"Republic of the Congo", "CG", "COG", "242"},
    {"Romania", "RO", "ROU", "40"},
    {"Russia", "RU", "RUS", "7"},
    {"Rwanda", "RW", "RWA", "250"},
    {"Saint Barthelemy", "BL", "BLM", "590"},
    {"Saint Helena", "SH", "SHN", "290"},
    {"Saint Kitts and Nevis", "KN", "KNA", "1869"},
    {"Saint Lucia", "LC", "LCA", "1758"},
    {"Saint Martin", "MF", "MAF", "1599"},
    {"Saint Pierre and Miquelon", "PM", "SPM", "508"},
    {"Saint Vincent and the Grenadines", "VC", "VCT", "1784"},
    {"Samoa", "WS", "WSM", "685"},
    {"San Marino", "SM", "SMR", "378"},
    {"Sao Tome and Principe", "ST", "STP", "239"},
    {"Saudi Arabia", "SA", "SAU", "966"},
    {"Senegal", "SN", "SEN", "221"},
    {"Serbia", "RS", "SRB", "381"},
    {"Seychelles", "SC", "SYC", "248"},
    {"Sierra Leone", "SL", "SLE", "232"},
    {"Singapore", "SG", "SGP", "65"},
    {"Slovakia", "SK", "SVK", "421"},
    {"Slovenia", "SI", "SVN", "386"},
    {"Solomon Islands", "SB", "SLB", "677"},
    {"Somalia", "SO", "SOM", "252"},
    {"South Africa", "ZA", "ZAF", "27"},
    {"South Korea", "KR", "KOR", "82"},
    {"Spain", "ES", "ESP", "34"},
    {"Sri Lanka", "LK", "LKA", "94"},
    {"Sudan", "SD", "SDN", "249"},
    {"Suriname", "SR", "SUR", "597"},
    {"Swaziland", "SZ", "SWZ", "268"},
    {"Sweden", "SE", "SWE", "46"},
    {"Switzerland", "CH", "CHE", "41"},
    {"Syria", "SY", "SYR", "963"},
    {"Taiwan", "TW", "TWN", "886"},
    {"Tajikistan", "TJ", "TJK", "992"},
    {"Tanzania", "TZ", "TZA", "255"},
    {"Thailand", "TH", "THA", "66"},
    {"Timor-Leste", "TL", "TLS", "670"},
    {"Togo", "TG", "TGO", "228"},
    {"Tokelau", "TK", "TKL", "690"},
    {"Tonga", "TO", "TON", "676"},
    {"Trinidad and Tobago", "TT", "TTO", "1868"},
    {"Tunisia", "TN", "TUN", "216"},
    {"Turkey", "TR", "TUR", "90"},
    {"Turkmenistan", "TM", "TKM", "993"},
    {"Turks and Caicos Islands", "TC", "TCA", "1649"},
    {"Tuvalu", "TV", "TUV", "688"},
    {"Uganda", "UG", "UGA", "256"},
    {"Ukraine", "UA", "UKR", "380"},
    {"United Arab Emirates", "AE", "ARE", "971"},
    {"United Kingdom", "GB", "GBR", "44"},
    {"United States", "US", "USA", "1"},
    {"Uruguay", "UY", "URY", "598"},
    {"US Virgin Islands", "VI", "VIR", "1340"},
    {"Uzbekistan", "UZ", "UZB", "998"},
    {"Vanuatu", "VU", "VUT", "678"},
    {"Venezuela", "VE", "VEN", "58"},
    {"Vietnam", "VN", "VNM", "84"},
    {"Wallis and Futuna", "WF", "WLF", "681"},
    {"Yemen", "YE", "YEM", "967"},
    {"Zambia", "ZM", "ZMB", "260"},
    {"Zimbabwe", "ZW", "ZWE", "263"},
};

// The one slot that setCurrentCountry() and getCurrentCountry() share. It is handed out by
// reference, so assigning to the result changes the slot itself.
std::shared_ptr<Country>& current()
{
    // Made at the first call with a null pointer in it and never deleted, so it stays usable while
    // other static objects are destroyed at exit.
    static auto* country = new std::shared_ptr<Country>;
    return *country;
}
}

// Gives the same list with the same objects at each call, so countries from the lookups can be
// compared by pointer.
const std::vector<std::shared_ptr<Country>>& CountriesData::COUNTRIES()
{
    // The lambda runs once, at the first call; other threads that come meanwhile wait until the
    // list is complete.
    static const auto* countries = [] {
        auto* all = new std::vector<std::shared_ptr<Country>>;
        // Keeps the order of the table, on which getCountryByPhoneNumber() relies.
        for (const auto& row : table)
            all->push_back(make<Country>(row.title, row.code2, row.code3, row.phoneCode));
        return all;
    }();
    return *countries;
}

// Cuts the number down to where its calling code should begin, then tries the rows in turn. With
// "+41791234567" the plus goes, no zeros follow, eleven digits are enough, and Switzerland's 41 is
// the first code that fits.
std::shared_ptr<Country> CountriesData::getCountryByPhoneNumber(const QString& phone)
{
    // A view into the caller's text: each mid() below moves its start and copies nothing.
    QStringView number = phone;
    // The plus has to go before the zeros, which would not be at the start otherwise:
    // "+0041791234567" becomes "0041791234567", then "41791234567".
    if (number.startsWith(u'+'))
        number = number.mid(1);
    for (int i = 0; i < mostLeadingZeros && number.startsWith(u'0'); ++i)
        number = number.mid(1);
    // An empty number ends here as well. Spaces and other signs count like digits, as nothing
    // filters them out.
    if (number.size() < leastDigits)
        return nullptr;
    for (const auto& country : COUNTRIES())
        if (number.startsWith(country->phoneCode))
            return country;
    return nullptr;
}

// Splits the number into calling code and rest, and the rest into small groups. It expects no plus
// in front, since no code would fit then.
QString CountriesData::getDisplayPhoneNumber(const QString& phone)
{
    // Keeps an empty number empty instead of giving it brackets and a code.
    if (phone.isEmpty())
        return phone;
    // The whole list is searched, because a longer code may follow a shorter one: for
    // "13451234567" Canada's 1 fits first, then the 1345 of the Cayman Islands replaces it, which
    // gives "(+1345) 123 45 67". Between equal codes the first stays, with no effect on the text.
    QString code;
    for (const auto& country : COUNTRIES())
        if (phone.startsWith(country->phoneCode) && country->phoneCode.size() > code.size())
            code = country->phoneCode;

    // When no code fits, this is the whole number.
    const QString rest = phone.mid(code.size());
    QStringList groups;
    // An odd count of digits starts with a group of three, so that pairs can follow: nine digits
    // give 3, 2, 2, 2 and eight give four pairs. The start must move by the old size before size
    // becomes 2. A single digit forms its own group, as mid() stops at the end of the text.
    for (int start = 0, size = rest.size() % 2 ? 3 : 2; start < rest.size(); start += size, size = 2)
        groups += rest.mid(start, size);
    // No code fits "9991234", so it reads "(+Earth) 999 12 34".
    return "(+" + (code.isEmpty() ? "Earth" : code) + ") " + groups.join(' ');
}

// Passing null takes the choice back.
void CountriesData::setCurrentCountry(std::shared_ptr<Country> country) { current() = std::move(country); }

// The caller gets a shared pointer of his own, so his country lives on when another is chosen.
std::shared_ptr<Country> CountriesData::getCurrentCountry() { return current(); }
