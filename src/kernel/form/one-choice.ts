// Which fields are one choice, as far as their names tell. What two people have chosen is never mixed.
import { mergeMoments, timeOf, withTime } from "./moment-values";
import { isSame, isSameOnceSaved } from "./same-values";

/** Says how others are meant: "depositMode" those with "deposit" in their names, and a form's only currency all sums. */
const KIND = /^(.*?)_?(currency|kind|mode|unit|unlimited)$/i;
const SUM = /(amount|budget|buyout|cents|cost|cover|deposit|expenses|fee|guarantee|minor|price|production|rate)$/i;
/** Stands beside a sum, whichever way that is meant. */
const DUE = /due|date/i;

/** Tell apart the ends of a period or flight. */
const ENDS = [
  /start|end/i,
  /(first|last)(?!_?name)/i,
  /^(from|until|to)$/i,
  /open|close/i,
  /(?<=check(ed)?_?)(in|out)/i,
  /departure|arrival/i,
];

/** And a person's names, with the ways to reach them. */
const CONTACTS = [
  /(first|last)(?=_?name)/i,
  /^((first|last|full|contact|person)_?name|email|phone)$/i,
  /(?<=^|(agent|contact|driver|supplier)_?)(name|email|phone)$/i,
];
const ADDRESS =
  /(venue_?name|address|street|city|suburb|state|region|zip|post(al)?_?code|country(?!payout)|l(at|ong)itude|place_?id).*$/i;

const wholesWith = <Name extends string>(name: Name, names: Name[], parts: RegExp[]) =>
  parts
    .filter((part) => part.test(name))
    .map((part) => names.filter((each) => part.test(each) && each.replace(part, "") === name.replace(part, "")));

/**
 * The names that go together in these copies. A kind and what belongs to it do where the two people's kinds differ. The
 * parts of one whole do once both have changed the same one, and not one its day and the other its hour: otherwise both
 * people's changes can stand. Ways to reach somebody do only where both have named somebody else. An end that the user
 * leaves open, or has described in words, is by itself.
 */
export function namedAsOne<Values extends object>(
  newer: Values,
  before: Values,
  after: Values,
  undivided: (keyof Values & string)[][] = [],
): (keyof Values & string)[][] {
  const names = Object.keys(before) as (keyof Values & string)[];
  const isOwn = (name: keyof Values) => !isSame(before[name], after[name]);
  const isTheirs = (name: keyof Values) => name in newer && !isSameOnceSaved(newer[name], before[name]);
  const differs = (name: keyof Values) => name in newer && !isSameOnceSaved(newer[name], after[name]);

  const hasOneCurrency = names.filter((name) => /currency$/i.test(name)).length === 1;
  const kinds = names.flatMap((name) => {
    const [, about = "", kind = ""] = KIND.exec(name.toLowerCase()) ?? [];
    const isOfSums = kind === "currency" && (!about || hasOneCurrency);
    if (!(about || isOfSums) || !differs(name)) return [];
    const isMeant = (each: string) =>
      !DUE.test(each) && ((isOfSums && SUM.test(each)) || (!!about && each.toLowerCase().includes(about)));
    return [names.filter((each) => each === name || isMeant(each))];
  });
  const isByItself = (name: keyof Values & string) =>
    ENDS.some((end) => end.test(name)) && !/^\d+([-.:]|$)/.test(String(after[name] ?? ""));
  const isOfTwoPeople = (contact: (keyof Values & string)[]) =>
    contact.some((name) => /name$/i.test(name) && newer[name] && after[name] && differs(name));
  const wholes = names
    .filter((name) => isOwn(name) && isTheirs(name) && differs(name))
    .filter((name) => isSame(mergeMoments(newer[name], before[name], after[name]), after[name]))
    .flatMap((name) => [
      ...wholesWith(name, names, [...ENDS, ADDRESS]),
      ...wholesWith(name, names, CONTACTS).filter(isOfTwoPeople),
    ])
    .map((whole) => whole.filter((name) => !isByItself(name)));
  // The only one that differs, such as a list under the same switch, can be merged.
  const several = [...undivided, ...kinds, ...wholes].filter((whole) => whole.filter(differs).length > 1);
  return [...undivided.filter(({ length }) => length === 1), ...several];
}

const HALF_A_DAY = 12 * 60 * 60_000;
const isMove = (shifts: number[]) => shifts.every((shift) => shift === shifts[0] && Math.abs(shift) >= HALF_A_DAY);
const areHours = (shifts: number[]) => shifts.some(Boolean) && shifts.every((shift) => Math.abs(shift) < HALF_A_DAY);

/**
 * The periods that one person has moved to another day as they were, while the other has changed their hours: what was
 * made half an hour longer is so on its new day, too.
 */
export function movedPeriods<Values extends object>(newer: Values, before: Values, after: Values): Partial<Values> {
  const names = Object.keys(before) as (keyof Values & string)[];
  const moved: Partial<Values> = {};
  for (const ends of names.flatMap((name) => wholesWith(name, names, ENDS)).filter(({ length }) => length > 1)) {
    const shiftsIn = (values: Values) => ends.map((end) => timeOf(values[end]) - timeOf(before[end]));
    const [theirs, own] = [shiftsIn(newer), shiftsIn(after)];
    if (!(isMove(theirs) && areHours(own)) && !(isMove(own) && areHours(theirs))) continue;
    for (const [place, end] of ends.entries())
      moved[end] = withTime(after[end], timeOf(newer[end]) + own[place]!) as Values[typeof end];
  }
  return moved;
}
