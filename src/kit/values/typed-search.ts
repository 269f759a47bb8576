import { plainLetters } from "./slug";

/** A text as searches compare it: "O’Neill, Zoë" as "oneill zoe". Other signs stay, since codes and emails need them. */
export const plain = (text: string): string =>
  plainLetters(text.replace(/[’‘ʼ`´',]|\p{Cf}/gu, "").replace(/\p{Pd}/gu, "-"));

const LETTER = String.raw`[\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{scx=Hang}]`;
// Only from a word's beginning: a long text without blanks would else be read anew from each of its letters.
const EASTERN_NAME = new RegExp(`(?<!${LETTER})(${LETTER}+) (${LETTER}+)`, "gu");

/**
 * What is searched, with its lines in other spellings: Müller and Nygård may have given their names as Mueller and
 * Nygaard, Anna-Lena hers as Annalena, and 小明 王 is 王小明 at home.
 */
export const searchable = (text: string): string =>
  plain(
    text
      .replace(/^.*(?:[äöøüå]|[aou]e|aa).*$/gim, (line) => {
        const long = line.replace(/[äöøü]/gi, "$&e").replace(/å/gi, "aa");
        const short = line.replace(/(?<![aeq])([aou])e|(a)a/gi, "$1$2");
        return `${line} ${long} ${short}`;
      })
      .replace(/^.*\p{L}-\p{L}.*$/gmu, (line) => `${line} ${line.replace(/(?<=\p{L})-(?=\p{L})/gu, "")}`)
      .replace(EASTERN_NAME, "$& $2$1"),
  );

/**
 * The typed words: "Anna-Lena" is two, "Sound and Light" finds "Sound & Light", and an address copied from an email
 * comes without its brackets.
 */
export const searchWords = (typed: string): string[] =>
  plain(typed)
    .replace(/mailto:|[#&<>;"]|\.(?![^\s"])| (?:and|und|et|og|och)(?!\S)/g, " ")
    .split(/\s+|(?<=\p{L})-(?=\p{L})/u)
    .filter(Boolean);

/** Whether a text begins as typed, as "India" does for "ind", and "British Indian Ocean Territory" doesn't. */
export function beginsWith(typed: string) {
  const start = plain(typed.trim());
  return (text: string): boolean => searchable(text).startsWith(start);
}

/** On a line of its own. */
const PHONE_NUMBER = /^\+?(?:[ ()/.-]*\d){9,}$/gm;

/**
 * Whether a record's texts have every typed word, in any order and way of writing: "Kit sound" finds the sound engineer
 * Kit Adeyemi. Nothing typed finds everything.
 */
export function searchFor(typed: string) {
  const words = searchWords(typed);
  const isPhone = searchForPhone(typed);
  return (...texts: readonly (string | null | undefined)[]): boolean => {
    const searched = searchable(texts.join("\n"));
    // "Stage 2" isn't everybody on stage 1 whose phone number has a 2.
    const has = (word: string) =>
      (/^\d{1,3}$/.test(word) ? searched.replaceAll(PHONE_NUMBER, "") : searched).includes(word);
    return words.every(has) || texts.some((text) => !/\p{L}/u.test(text ?? "") && isPhone(text ?? ""));
  };
}

/** A code or number plate, however it is spaced: "R-012" as "r012". */
export const plainCode = (text: string): string => plain(text).replaceAll(/[\s-]/g, "");

/** Whether one of the codes or number plates is the typed one, however either is spaced: "BK21ABC" finds "BK21 ABC". */
export function searchForCode(typed: string) {
  const wanted = plainCode(typed);
  return (...codes: readonly (string | null | undefined)[]): boolean =>
    codes.some((code) => plainCode(code ?? "").includes(wanted));
}

/** Without the nought that abroad is left out: "+44 (0)7700 900123" as "447700900123". */
const phoneDigits = (text: string): string =>
  text.normalize("NFKC").replace("(0)", "").replaceAll(/\D/g, "").replace(/^0+/, "");

/** Whether a number has the typed digits, however either is written: "+44 7700 900123" finds "07700 900123". */
export function searchForPhone(typed: string) {
  const digits = /\p{L}/u.test(typed) ? "" : phoneDigits(typed);
  return (number: string): boolean => {
    const own = phoneDigits(number);
    return digits.length > 4 && (own.includes(digits) || (own.length > 6 && digits.endsWith(own)));
  };
}
