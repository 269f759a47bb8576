// Moments as people at the event enter them: by the clocks there, wherever they sit themselves.
import { toDayText } from "@/kernel/format/dates";
import { formatZonedDateTime, momentInZone } from "@/kernel/format/zoned-time";
import { parseUtc } from "@/kit/values/parse-utc";
import { SMALL_HOURS } from "@/kit/values/small-hours";

type Zone = string | undefined;

/** What an input for a date and time shows of a moment that the API has written: "2025-03-01T19:30". */
export function toZonedInputValue(moment: string | null | undefined, zone: Zone): string {
  const at = parseUtc(moment ?? "");
  return Number.isNaN(at.getTime())
    ? ""
    : formatZonedDateTime(zone || "UTC", at)
        .slice(0, 16)
        .replace(" ", "T");
}

/** The moment at which clocks in the zone show what was entered, as the API writes it; null for nothing. */
export function fromZonedInputValue(entered: string, zone: Zone): string | null {
  const at = entered ? momentInZone(entered, zone || "UTC") : undefined;
  return at && !Number.isNaN(at.getTime()) ? at.toISOString().slice(0, 19).replace("T", " ") : null;
}

export const isToCome = (moment: string | null | undefined, now = Date.now()): boolean =>
  !!moment && parseUtc(moment).getTime() > now;

/** By the viewer's own clock, where no event's is known. A night belongs to the evening before until five. */
export const dayNow = () => toDayText(new Date(Date.now() - SMALL_HOURS * 60_000));

/** The day to open with: today or the next of them, else the last. */
export const dayToOpen = (days: readonly string[], today = dayNow()): string | undefined =>
  days.find((day) => day >= today) ?? days.at(-1);
