import { followersOf, isEndKept, type DateValues, type MovedDates } from "../../form/field-rules";
import { atTimeOf, clockTime, HOUR, toFormClock } from "../../form/wall-clock";
import type { EventWizardValues } from "../wizard-values";

type Times = Pick<EventWizardValues, "startDate" | "endDate" | "startTime" | "endTime" | "days"> & MovedDates;

const DAY = 24 * HOUR;
const onAnyDay = (time: string) => `2000-01-01T${time}:00`;

/** A first day takes the template's hours, else the usual ones; a start that moves takes the end along, and what follows them. */
export function chooseStart(
  times: Times,
  chosen: string,
  { isDayOnly = false, isVlDomain = false } = {},
): Partial<DateValues> {
  if (!chosen) return { startDate: "" };
  const [usualStart, usualEnd] = isVlDomain ? ["21:00", "01:00"] : ["19:00", "22:00"];
  const { startTime = usualStart, endTime = usualEnd, days = 1 } = times;
  const startDate = isDayOnly ? atTimeOf(chosen, times.startDate || onAnyDay(startTime)) : chosen;
  const current = clockTime(times.endDate) - clockTime(times.startDate);
  const hours = (clockTime(onAnyDay(endTime)) - clockTime(onAnyDay(startTime)) + DAY) % DAY;
  const length = current > 0 ? current : hours + (days - 1) * DAY;
  // A weekend that begins late on its Friday still ends on Sunday, not in the night after.
  const from = current > 0 || days === 1 ? startDate : atTimeOf(startDate, onAnyDay(startTime));
  const isKept = isEndKept({ ...times, isEndChosen: times.isEndChosen || !(current > 0) }, startDate);
  const endDate = isKept ? times.endDate : toFormClock(clockTime(from) + length);
  return { startDate, endDate, ...followersOf(times, { startDate, endDate }) };
}
