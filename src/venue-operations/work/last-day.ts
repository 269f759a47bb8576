import { dayText } from "@/kit/calendar/calendar";

/** The last day of a show or a hold whose first day changes: it takes as long as before. */
export const lastDayAfterMove = (last: string, from: string, to: string): string =>
  last && from && to ? dayText(Date.parse(last) + Date.parse(to) - Date.parse(from)) : last;
