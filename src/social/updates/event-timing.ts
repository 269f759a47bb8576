import { getFormat } from "@/kernel/format/useFormat";
import { formatZonedDateTime, momentInZone } from "@/kernel/format/zoned-time";
import { parseUtc } from "@/kit/values/parse-utc";

const DAY_MS = 86_400_000;

/** The zone itself where the platform knows it, else the viewer's. */
function knownZone(zone: string | null | undefined): string {
  const isKnown = !!zone && !Number.isNaN(momentInZone("2000-01-01T00:00", zone).getTime());
  return isKnown ? zone : Intl.DateTimeFormat().resolvedOptions().timeZone;
}

const dayIn = (timeZone: string, moment: Date) => Date.parse(formatZonedDateTime(timeZone, moment).slice(0, 10));

/**
 * When an event starts, on the clocks of its own time zone: "Fri, 5 Feb, 19:00" and "in 9 days". For a moment that comes
 * with a `timezone`; an event's `startDate` is the venue's clock already.
 */
export function describeEventStart(
  startsAt: string | null | undefined,
  timezone: string | null | undefined,
  language: string,
  now = new Date(),
): { startLabel: string; countdownLabel: string } {
  const start = parseUtc(startsAt ?? "");
  if (Number.isNaN(start.getTime())) return { startLabel: "", countdownLabel: "" };
  const timeZone = knownZone(timezone);
  const days = Math.round((dayIn(timeZone, start) - dayIn(timeZone, now)) / DAY_MS);
  return {
    startLabel: getFormat(language).shortMoment(start, { timeZone }),
    countdownLabel: getFormat(language).distance(days, "day"),
  };
}

export function formatEventDay(
  startsAt: string | null | undefined,
  timezone: string | null | undefined,
  language: string,
): string {
  return getFormat(language).shortDay(parseUtc(startsAt ?? ""), { timeZone: knownZone(timezone), fallback: "" });
}
