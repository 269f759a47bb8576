import { isSameDay } from "date-fns";
import { formatZonedDateTime } from "@/kernel/format/zoned-time";
import { parseDateValue, type DateLimits } from "@/kit/date-picker/date-values";

/** A minute more than the platform asks for, so that choosing may take a moment. */
const LEAD_MS = 16 * 60_000;

/** The earliest moment of publishing, as the clocks at the venue show it: "2025-03-01T18:30:00". */
export function earliestPublishTime(timezone: string | undefined, now = Date.now()): string {
  const clock = formatZonedDateTime(timezone || "UTC", new Date(now + LEAD_MS));
  return `${clock.slice(0, 10)}T${clock.slice(11, 16)}:00`;
}

/** What the picker offers: no day before the earliest moment's, and on that day no time before it. */
export function scheduleLimits(earliest: string): DateLimits {
  const first = parseDateValue(earliest);
  return { minDate: first, filterTime: (moment) => !first || !isSameDay(moment, first) || moment >= first };
}
