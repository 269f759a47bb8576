/**
 * What asks about health, origin, offences, papers, personal numbers, birthdays, bank accounts or homes, in the
 * languages of the interface.
 * Whole words are in <>.
 */
// prettier-ignore
const SENSITIVE_WORDS = [
  "health(?! (and|&) safety)|medic|allerg[iy]|disab|impair|pregnan|religio|ethnic|gender|sexual|convict|criminal|background check|passport|<(date|year) of (your )?birth>|when were you born|<birth ?(date|day>(?! part))|<(dob|d\\.o\\.b)>|<age>|how old are you|national insurance|<ni (number|no)>|social security|<ssn>|<tax (number|id)|bank (account|details)|account number|sort code|<iban>|(home|postal|private|full) address|address and postcode",
  "gesundheit|krank|medi[kz]|behinder|schwanger|konfession|ethni|herkunft|geschlecht|sexuell|vorstraf|führungszeugnis|reisepass|personalausweis|geburt|wie alt|((sozial|renten)versicherungs|<sv|<ahv)-?(nummer|nr)|<steuer-?(nummer|nr|id)|<alter>|bankverbindung|bankdaten|bankkonto|kontonummer|<anschrift|(wohn|privat|post)anschrift|(wohn|privat)adresse",
  "santé|maladie|médic|handicap|enceinte|grossesse|<sexe>|casier judiciaire|condamn|passeport|<naissance>|<anniversaire>|sécurité sociale|numéro de sécu>|êtes-vous né|(numéro|identifiant) fiscal|<âge>|compte bancaire|coordonnées bancaires|<rib>|adresse (postale|personnelle|complète)|domicile",
  "salud|enfermedad|al[eé]rgi|discapacidad|embaraz|étnic|género|<sexo>|antecedentes|pasaporte|nacimiento|cumpleaños|cuántos años tienes?\\P{L}*$|segur(o|idad) social|<(curp|rfc|nss|dni|nif)>|<edad>|cuenta bancaria|datos bancarios|<clabe>|domicilio|dirección (postal|particular|completa)",
  "helbred|sundhed|sygdom|gravid|etnisk|<køn>|seksuel|straffeattest|fødsel|<født>|alder|hvor gammel er du|<cpr-?(nummer|nr)|skattenummer|bankoplysninger|hjemmeadresse|bopæl",
  "helse|sykdom|medisin|funksjonsneds|kjønn|politiattest|bursdag|person-?(nummer|nr)|bankopplysninger|bostedsadresse",
  "hälsa|sjukdom|funktionsneds|<kön>|belastningsregister|födelse|<född>|ålder|hur gammal är du|samordningsnummer|bankuppgifter|(hem|bostads)adress",
  "tervey|sairau|lääk|vamma|raskaana|uskonto|sukupuoli|rikos|passinumero|syntymä|<ikä>|kuinka vanha olet|henkilötunnu|<hetu>|veronumero|<ikäsi>|pankkitili|tilinumero|kotiosoite",
  "kesehatan|penyakit|disabilitas|<hamil>|<agama>|kelamin|kriminal|paspor|<lahir>|kelahiran|(hari|tanggal) ulang tahun|<(nik|ktp|npwp)>|<usia>|<umur>|rekening|alamat (rumah|lengkap|tempat tinggal|domisili)",
  "здоров|болезн|медиц|аллерги|инвалид|беремен|религи|национальн|<пол>|судим|паспорт|рождени|возраст|сколько (вам|тебе) лет|когда вы родились|снилс|<инн>|банковск|номер сч[её]та|реквизиты|(домашний|почтовый) адрес|адрес (проживания|прописки|регистрации)",
  "健康|病|医療|薬|アレルギー|障害|障がい|妊娠|宗教|民族|国籍|性別|犯罪|前科|パスポート|生年月日|誕生日|年齢|何歳|マイナンバー|個人番号|社会保険|口座|住所",
  // Nothing but "Address".
  "^(your |ihre |deine |votre |din |tu |su |ваш )?(address|(post)?adresse?|dirección|osoite|osoitteesi|alamat( anda)?|адрес)\\P{L}*$",
];
/**
 * Builds one pattern from the lists above, with each < turned into "no letter before" and each >
 * into "no letter after". Plain \b knows only ASCII letters, so it would misjudge words such as
 * "âge" or "возраст". Thus <age> finds "Your age?" but not "language". The swap touches every <
 * and > in the lists, so an entry can't hold a lookbehind of its own, while lookaheads such as (?!
 * part) pass unharmed. Flag u is needed for \p{L}. Without flag g, test() keeps no position
 * between calls, so one shared pattern can serve every question.
 */
const SENSITIVE = new RegExp(
  SENSITIVE_WORDS.join("|").replaceAll("<", "(?<!\\p{L})").replaceAll(">", "(?!\\p{L})"),
  "iu",
);

/** Whether a question asks, by its words, for what only few may read. */
export const isSensitive = (question: string): boolean => SENSITIVE.test(question.trim());
