const MONTH =
  "(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sep(?:t|tember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)";
const WEEKDAY = "(?:(?:mon|tues?|wed(?:nes)?|thu(?:rs)?|fri|sat(?:ur)?|sun)(?:day)?)";
const DAY = "(?:\\d\\d?(?:st|nd|rd|th)?(?![\\w.:/]\\w| ?(?:- ?\\d+ ?)?[ap]m))";
const START = "(?<![\\w.,:/£$€¥₹-])";
const DAYS = `(?:${WEEKDAY} )?${DAY}(?:(?:, ?| and | ?& ?| ?- ?| to )(?:${WEEKDAY} )?${DAY})*`;

/** "Friday to Sunday" */
export const WEEKDAYS = new RegExp(`\\b${WEEKDAY}(?: ?[&-] ?| (?:to|and) )${WEEKDAY}\\b`, "i");

/** "Friday 16 to Sunday 18 July 2027", "July 10 to July 12", "31/12", "Tuesday 7" */
const DATES = new RegExp(
  `${START}(?:${DAYS} (?:of )?${MONTH}\\b|${MONTH} ${DAY}(?:(?: ?- ?|(?: to |, ${DAY} and )(?:${WEEKDAY} )?(?:${MONTH} )?)${DAY})?|\\d\\d?/\\d\\d?(?:/\\d+)?(?![\\d/])|${WEEKDAY} ${DAY})(?:,? 20\\d\\d)?`,
  "g",
);
const TIME = "\\d\\d?(?:[.:]\\d\\d)?";
const TIMES = new RegExp(
  `${START}(?:${TIME} ?(?:(?:[ap]m)? ?(?:-|to) ?${TIME} ?)?[ap]m|\\d\\d?:\\d\\d)(?![\\w/])`,
  "g",
);

/** Puts a mark in the place of each date and time of day, so that nothing else is read from their numbers. */
export const hideDates = (text: string): string =>
  [DATES, TIMES].reduce((rest, pattern) => rest.replace(pattern, (date) => "§".padEnd(date.length)), text);

/** The days of one date stay together when the text is split at its commas. */
export const joinDates = (text: string): string =>
  text.replace(DATES, (date) => date.replace(/, (?=\d\d?(?!\d))| and /g, " & "));

/** How many days an event lasts: two at a weekend, three on "16-18 July", one on "Saturday 16 October". */
export function daysIn(clause: string): string | undefined {
  if (/\b(?:from|until|till|by|before|sale|starts?|begins?)\b/.test(clause)) return undefined;
  const dates = clause.match(DATES) ?? [];
  const days = dates.length === 1 ? (dates[0]?.replace(/\/.*/, "").match(/\b\d\d?(?!\d)/g) ?? []).map(Number) : [];
  const length = Number(days.at(-1)) - Number(days[0]) + 1;
  return /\bweekend\b/.test(clause) && !(length > 1) ? "2" : length > 0 ? String(length) : undefined;
}
