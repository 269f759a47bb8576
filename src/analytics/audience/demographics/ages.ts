/*
 * Counts buyers by age in two ways: in six wide bands with their shares, and in single years with
 * a bar at either end for the rest. Both count through countOf, which cuts ages and numbers to
 * whole ones, and both colour by band, so a year's bar matches the band it belongs to.
 */
import { chartColors } from "@/kit/charts/chart-colors";
import { sum } from "@/kit/charts/figures";
import { shareOf } from "../groups";

export interface AgeRecord {
  age: number;
  /**
   * How many buyers have this age, so one record can stand for many.
   */
  number: number;
}

/**
 * Must run from young to old, since bandOf takes the first band whose oldest age isn't exceeded.
 */
const AGE_BANDS = [
  { label: "< 18", oldest: 17, color: chartColors.salmon.to, legend: "under18" },
  { label: "18-20", oldest: 20, color: chartColors.violet.to, legend: "aged18to20" },
  { label: "21-25", oldest: 25, color: chartColors.yellow.to, legend: "aged21to25" },
  { label: "26-30", oldest: 30, color: chartColors.red.to, legend: "aged26to30" },
  { label: "31-40", oldest: 40, color: chartColors.green.to, legend: "aged31to40" },
  { label: "41+", oldest: Infinity, color: chartColors.purple.to, legend: "aged41Plus" },
];

/**
 * The age is cut first, so 25.9 counts as 25 and falls in 21-25. Infinity in the last band gives
 * every real number a match, which the ! relies on.
 */
const bandOf = (age: number) => AGE_BANDS.find(({ oldest }) => Math.trunc(age) <= oldest)!;

const countOf = (records: readonly AgeRecord[], fits: (age: number) => boolean) =>
  sum(records.map(({ age, number }) => (fits(Math.trunc(age)) ? Math.trunc(number) : 0)));

/** One bar for each year from 18 to 50, and one at either end for all the others. */
export const ageBarsOf = (records: readonly AgeRecord[]) =>
  Array.from({ length: 35 }, (_, place) => 17 + place).map((year) => ({
    age: year < 18 ? "<18" : year > 50 ? "50+" : String(year),
    count: countOf(records, (age) => Math.min(51, Math.max(17, age)) === year),
    color: bandOf(year).color,
  }));

/** Of bands with the same count, the younger is the highest or the lowest. */
export function ageRangesOf(records: readonly AgeRecord[]) {
  const total = countOf(records, () => true);
  const bands = AGE_BANDS.map((band) => {
    // Bands are compared by identity, so bandOf has to return the object from AGE_BANDS and not a
    // copy.
    const count = countOf(records, (age) => bandOf(age) === band);
    // Each share is rounded on its own, so together they may come to slightly more or less than
    // the whole.
    return { ...band, count, share: Math.round(shareOf(count, total)) };
  });
  const highest = bands.reduce((most, band) => (band.count > most.count ? band : most));
  // Empty bands compete too: with counts of 0, 4, 9, 4, 0 and 1 the highest is 21-25 and the
  // lowest is < 18.
  const lowest = bands.reduce((least, band) => (band.count < least.count ? band : least));
  // For a total of 0, spreading false adds nothing, so both names are absent and the caller's
  // defaults apply.
  return { total, bands, ...(total > 0 && { highest: highest.label, lowest: lowest.label }) };
}
