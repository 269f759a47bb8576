// Reads a rota that was kept in a spreadsheet.
import { timeOnDay, workDayOf } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { fromApiTime, toApiDay, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { shiftFields } from "../shifts.ts";

/** The fields of a shift, by what people head their columns with. */
const HEADINGS = {
  day: /^(day|date|shift date)$/i,
  starts_at: /^(start|starts|from|start time|begins?|in)$/i,
  ends_at: /^(end|ends|to|until|end time|finish|out)$/i,
  department: /^(team|department|dept|area)$/i,
  role: /^(role|job|position|title)$/i,
  headcount_needed: /^(people|headcount|places|needed|number|qty|how many)/i,
  zone: /^(zone|location|place|where|post)$/i,
  stage_name: /^stage$/i,
  min_age: /^(min(imum)? age|age)$/i,
  skill: /^(skills?|qualification)$/i,
  notes: /^(notes?|comments?)$/i,
};
export type SheetField = keyof typeof HEADINGS;
export const SHEET_FIELDS = Object.keys(HEADINGS) as SheetField[];

/** Which field each column holds; null for one that is left out. */
export function guessColumns([headings = []]: string[][]): (SheetField | null)[] {
  const guessed = headings.map((heading) => SHEET_FIELDS.find((field) => HEADINGS[field].test(heading.trim())) ?? null);
  return guessed.map((field, at) => (guessed.indexOf(field) === at ? field : null));
}

const MONTHS = "jan feb mar apr may jun jul aug sep oct nov dec".split(" ");

/** "2027-06-12", "12/06/2027", "Sat 12 June 2027", or the number that a workbook keeps for a day. */
function readDay(text: string, isMonthFirst: boolean): string | undefined {
  const serial = /^\d{5}(\.\d+)?$/.test(text) && toApiDay(Date.UTC(1899, 11, 30) + Math.floor(Number(text)) * DAY);
  if (serial) return serial;
  const iso = /(\d{4})-(\d\d?)-(\d\d?)/.exec(text)?.slice(1);
  const [, first = "", second = "", year] = /(\d\d?)[/.](\d\d?)[/.](\d{4})/.exec(text) ?? [];
  const numbers = year ? [year, ...(isMonthFirst ? [first, second] : [second, first])] : undefined;
  const [, date, word = "", ofYear] = /(\d\d?)(?:st|nd|rd|th)?\s+([a-z]{3})[a-z]*\.?,?\s+(\d{4})/i.exec(text) ?? [];
  const month = MONTHS.indexOf(word.toLowerCase()) + 1;
  const parts = iso ?? numbers ?? (month ? [ofYear!, String(month), date!] : undefined);
  const day = parts?.map((part) => part.padStart(2, "0")).join("-");
  // The 31st of June is no day.
  return day && !Number.isNaN(Date.parse(day)) && toApiDay(Date.parse(day)) === day ? day : undefined;
}

/** "18:00", "18.30", "6pm", "6:30 pm", or the part of a day that a workbook keeps for a time. */
function readClock(text: string): string | undefined {
  if (/^(\d{5})?(0?\.\d+|0)$/.test(text))
    return toApiTime(Math.round((Number(text) % 1) * 1440) * 60_000).slice(11, 16);
  const [, hours, minutes = "00", half] = /(?:^|[\sT])(\d\d?)(?:[:.](\d\d))?(?::\d\d)?\s*([ap]m)?$/i.exec(text) ?? [];
  if (!hours || (text.length <= 2 && !half && Number(hours) > 24)) return undefined;
  const hour = half ? (Number(hours) % 12) + (/p/i.test(half) ? 12 : 0) : Number(hours) % 24;
  return Number(hours) <= 24 && Number(minutes) < 60 ? `${String(hour).padStart(2, "0")}:${minutes}` : undefined;
}

/** Each row below the headings: the shift that it makes, or what is wrong with it. */
export function readSheet(world: World, eventId: string, rows: string[][], columns: (SheetField | null)[]) {
  const stageNamed = (name: string) =>
    stages(world).all((stage) => stage.eventId === eventId && stage.name.toLowerCase() === name.toLowerCase())[0];

  const cellIn = (cells: string[], field: SheetField) => cells[columns.indexOf(field)]?.trim() ?? "";
  const dayIn = (cells: string[], isMonthFirst: boolean) =>
    readDay(cellIn(cells, "day") || cellIn(cells, "starts_at"), isMonthFirst);
  // Read in another country's order, days lie far from the event.
  const show = Date.parse(world.events.find(eventId)?.startDate ?? "");
  const distance = (isMonthFirst: boolean) =>
    sum(rows.slice(1), (cells) => Math.abs(Date.parse(dayIn(cells, isMonthFirst) ?? "1970-01-01") - show));
  const isMonthFirst = distance(true) < distance(false);

  const shiftRows = rows.slice(1).map((cells) => {
    const cell = (field: SheetField) => cellIn(cells, field);
    const day = dayIn(cells, isMonthFirst);
    const [from, to] = [readClock(cell("starts_at")), readClock(cell("ends_at"))];
    return { cell, day: day ?? "", from: from ?? "", to, isDated: !cell("day") };
  });
  /** Whether a sheet that keeps what is after midnight under its evening would list this row as it does. */
  const isAfterItsEvening = ({ day, from, isDated }: (typeof shiftRows)[number]) => {
    if (!day || !from || isDated) return false;
    const [dayBefore, dayAfter] = [-1, 1].map((days) => toApiDay(Date.parse(day) + days * DAY));
    if (workDayOf(world, eventId, `${dayAfter} ${from}:00`) !== day) return false;
    // By the calendar it would begin before the event, or in a night that the sheet leaves out.
    const hasEvening = shiftRows.some((row) => row.day === day && row.from > "12");
    const isOtherNight = hasEvening && !shiftRows.some((row) => row.day === dayBefore);
    return isOtherNight || workDayOf(world, eventId, `${day} ${from}:00`) === day;
  };
  const isByNight = shiftRows.some(isAfterItsEvening);

  return shiftRows.map(({ cell, day, from, to, isDated }, index) => {
    const people = cell("headcount_needed") || "1";
    const age = cell("min_age").replace(/\D+$/, "");
    const stage = cell("stage_name") ? stageNamed(cell("stage_name")) : undefined;
    const problems = [
      !day && "no_day",
      !from && "no_start",
      !to && "no_end",
      from && from === to && "no_length",
      !/^\d{1,4}$/.test(people) && "no_number",
      age && !/^\d{1,2}$/.test(age) && "no_age",
      cell("stage_name") && !stage && "unknown_stage",
    ].flatMap((code) => (code ? [{ code }] : []));
    const isNextDay = /(^|[\sT])24[:.]/.test(cell("starts_at"));
    const isInNight = isByNight && !isDated && !isNextDay && !problems.length;
    const begins = isInNight ? timeOnDay(world, eventId, day, from) : `${day} ${from}:00`;
    const start = fromApiTime(begins) + (isNextDay ? DAY : 0);
    const end = start + ((fromApiTime(`${day} ${to}:00`) - fromApiTime(`${day} ${from}:00`) + DAY) % DAY);
    const shift = problems.length
      ? null
      : {
          ...shiftFields,
          department: cell("department") || null,
          role: cell("role") || null,
          zone: cell("zone") || null,
          skill: cell("skill") || null,
          notes: cell("notes") || null,
          starts_at: toApiTime(start),
          ends_at: toApiTime(end),
          headcount_needed: Number(people),
          min_age: age ? Number(age) : null,
          stage_id: stage ? Number(stage.id) : null,
          stage_name: stage?.name ?? null,
        };
    // As the sheet itself counts them: the headings are the first.
    return { line: index + 2, problems, shift };
  });
}
