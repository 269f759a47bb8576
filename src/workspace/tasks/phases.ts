import { differenceInCalendarDays, isValid, parseISO } from "date-fns";
import { PLANNING_PHASES } from "../days";

type PhaseKey = (typeof PLANNING_PHASES)[number]["key"];

interface EventDates {
  /** Days: "2027-06-12". */
  first: string;
  last: string;
}

/** How many days a day lies before (negative) or after the event; 0 for one of its own. */
export function daysFromEvent(day: string, { first, last }: EventDates): number | undefined {
  const [at, from, to] = [day, first, last].map((text) => parseISO(text.slice(0, 10)));
  if (!at || !from || !to || ![at, from, to].every(isValid)) return undefined;
  return at < from ? differenceInCalendarDays(at, from) : Math.max(0, differenceInCalendarDays(at, to));
}

/** The phase of the preparation that a day belongs to. Whatever is earlier or later counts to the first or last one. */
export function phaseOf(day: string, dates: EventDates): PhaseKey | undefined {
  const days = daysFromEvent(day, dates);
  if (days === undefined) return undefined;
  // The show days also close the phase before them.
  if (days === 0) return "event_days";
  return PLANNING_PHASES.find(({ to }) => days <= to)?.key ?? "post_event";
}
