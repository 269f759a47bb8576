/*
 * Gives the examples dates that move with today, in the viewer's time zone.
 */
import { addDays, format } from "date-fns";

/** So many days from today. */
export const day = (days: number): string => format(addDays(new Date(), days), "yyyy-MM-dd");
/**
 * A time without an offset is read as local; the result is in UTC, so its date may differ.
 */
export const moment = (days: number, time: string): string => new Date(`${day(days)}T${time}`).toISOString();
