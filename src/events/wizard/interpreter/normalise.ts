export const CURRENCY_CODES = "kr|usd|gbp|eur|aud|cad|nzd|sgd|chf|sek|nok|dkk|pln|czk|zar|aed|jpy|inr";

const UNITS = "one,two,three,four,five,six,seven,eight,nine,ten,eleven,twelve".split(",");
const TENS = "twenty,thirty,forty,fifty,sixty,seventy,eighty,ninety".split(",");
const COUNTED =
  "hundred|thousand|people|adults|children|kids|guests|seats|places|tickets?|tables?|booths?|days?|pounds|dollars|euros|quid";
const NUMBER_WORD = `\\b(${[...UNITS.slice(1), ...TENS].join("|")})\\b`;
/** The "three" of "three guests", "for three" and "three hundred"; but "The Three Tenors". */
const WRITTEN_NUMBER = new RegExp(
  `${NUMBER_WORD}(?=[ -](?:[a-z]+ )?(?:${COUNTED})\\b)|(?<=\\b(?:of|for) )${NUMBER_WORD}`,
  "g",
);
const inDigits = (word: string) => String(UNITS.indexOf(word) + 1 || (TENS.indexOf(word) + 2) * 10);

/** "1.250", "£1'250" */
const MARKED_THOUSANDS = /(?<![\w.,'])[1-9]\d{0,2}(?:[.']\d{3})+(?![\d'])/g;
/** "1 250"; but "£20 200 people" are two numbers. */
const SPACED_THOUSANDS = /(?<![\w$£€¥₹.,]|[$£€¥₹] )[1-9]\d{0,2}(?: \d{3})+(?!\d|[.,]\d)/g;

const AT_THE_DOOR = "\\b(?:(?:on|at) the night|door|gate)\\b";
/** "£10 online, £12 on the door": bought beforehand, and not watched at home. */
const SOLD_ONLINE = new RegExp(`\\bonline\\b(?=[^\\n]*${AT_THE_DOOR})|(?<=${AT_THE_DOOR}[^\\n]*)\\bonline\\b`, "g");

/** Lower case, straight quotes, plain dashes, plain digits for numbers and the currency sign before its amount. */
export function normalise(text: string): string {
  return text
    .normalize("NFC")
    .toLowerCase()
    .replace(/[“”„«»]/g, '"')
    .replace(/[‘’]/g, "'")
    .replace(/(^|\s)'([^'\n]+)'(?=$|[\s,.!?])/g, '$1"$2"')
    .replace(/[–—−]/g, "-")
    .replace(/^\s*[-*•]\s+/gm, "")
    .replace(/[^\S\n]+/g, " ")
    .replace(MARKED_THOUSANDS, (number) => number.replaceAll(/[.']/g, ""))
    .replace(SPACED_THOUSANDS, (number) => number.replaceAll(" ", ""))
    .replace(new RegExp(`\\b(${CURRENCY_CODES}) ?(\\d[\\d.,]*)(?<![.,])`, "g"), "$2 $1")
    .replace(SOLD_ONLINE, "advance")
    .replace(/ @ (?=[$£€¥₹\d])/g, " at ")
    .replace(/\b(incl|max|min|approx)\. (?=[a-z\d])/g, "$1 ")
    .replace(WRITTEN_NUMBER, inDigits)
    .replace(
      /\b(?:an?|one|(\d+)) (?:hundred|(thousand))\b/g,
      (_, count = "1", thousand) => `${count}00${thousand ? 0 : ""}`,
    )
    .replace(/(?<![\w$£€¥₹.,])(\d[\d.,]*) ?([$£€¥₹])(?! ?\d)/g, "$2$1")
    .trim();
}
