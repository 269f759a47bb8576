/**
 * What asks about health, origin, offences, papers, bank accounts or homes, in the languages of the interface.
 * Whole words are in <>.
 */
// prettier-ignore
const SENSITIVE_WORDS = [
  "health(?! (and|&) safety)|medic|allerg[iy]|disab|impair|pregnan|religio|ethnic|gender|sexual|convict|criminal|background check|passport|date of birth|<age>|bank (account|details)|account number|sort code|<iban>|(home|postal|private|full) address|address and postcode",
  "gesundheit|krank|medi[kz]|behinder|schwanger|konfession|ethni|herkunft|geschlecht|sexuell|vorstraf|führungszeugnis|reisepass|personalausweis|geburt|wie alt|<alter>|bankverbindung|bankdaten|bankkonto|kontonummer|<anschrift|(wohn|privat|post)anschrift|(wohn|privat)adresse",
  "santé|maladie|médic|handicap|enceinte|grossesse|<sexe>|casier judiciaire|condamn|passeport|<naissance>|<âge>|compte bancaire|coordonnées bancaires|<rib>|adresse (postale|personnelle|complète)|domicile",
  "salud|enfermedad|al[eé]rgi|discapacidad|embaraz|étnic|género|<sexo>|antecedentes|pasaporte|nacimiento|<edad>|cuenta bancaria|datos bancarios|<clabe>|domicilio|dirección (postal|particular|completa)",
  "helbred|sundhed|sygdom|gravid|etnisk|<køn>|seksuel|straffeattest|fødsel|alder|bankoplysninger|hjemmeadresse|bopæl",
  "helse|sykdom|medisin|funksjonsneds|kjønn|politiattest|bankopplysninger|bostedsadresse",
  "hälsa|sjukdom|funktionsneds|<kön>|belastningsregister|födelse|ålder|bankuppgifter|(hem|bostads)adress",
  "tervey|sairau|lääk|vamma|raskaana|uskonto|sukupuoli|rikos|passinumero|syntymä|<ikä>|<ikäsi>|pankkitili|tilinumero|kotiosoite",
  "kesehatan|penyakit|disabilitas|<hamil>|<agama>|kelamin|kriminal|paspor|<lahir>|<usia>|<umur>|rekening|alamat (rumah|lengkap|tempat tinggal|domisili)",
  "здоров|болезн|медиц|аллерги|инвалид|беремен|религи|национальн|<пол>|судим|паспорт|рождени|возраст|банковск|номер сч[её]та|реквизиты|(домашний|почтовый) адрес|адрес (проживания|прописки|регистрации)",
  "健康|病|医療|薬|アレルギー|障害|障がい|妊娠|宗教|民族|国籍|性別|犯罪|前科|パスポート|生年月日|年齢|何歳|口座|住所",
  // Nothing but "Address".
  "^(your |ihre |deine |votre |din |tu |su |ваш )?(address|(post)?adresse?|dirección|osoite|osoitteesi|alamat( anda)?|адрес)\\P{L}*$",
];
const SENSITIVE = new RegExp(
  SENSITIVE_WORDS.join("|").replaceAll("<", "(?<!\\p{L})").replaceAll(">", "(?!\\p{L})"),
  "iu",
);

/** Whether a question asks, by its words, for what only few may read. */
export const isSensitive = (question: string): boolean => SENSITIVE.test(question.trim());
