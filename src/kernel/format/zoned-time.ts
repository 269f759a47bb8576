import { tzOffset } from "@date-fns/tz";
import { dateFormat } from "@/kit/values/formatters";

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/**
 * The moment at which clocks in the zone show "2025-03-01T18:30". Of a time that comes twice as summer time ends, the
 * first; a time skipped as it starts moves on by the hour that is skipped. An unknown zone gives an invalid date.
 */
export function momentInZone(wallClock: string, zone: string): Date {
  const asUtc = new Date(`${wallClock}Z`).getTime();
  // Asking for offsets is slow, and long lists read thousands of these.
  if (zone === "UTC") return new Date(asUtc);
  const moments = [asUtc - DAY, asUtc + DAY].map((near) => {
    const offset = tzOffset(zone, new Date(near));
    const moment = new Date(asUtc - offset * MINUTE);
    return { moment, fits: tzOffset(zone, moment) === offset };
  });
  return (moments.find((each) => each.fits) ?? moments[0]!).moment;
}

/** What clocks in the zone show at the moment, as "2025-03-01 18:30:00". */
export function formatZonedDateTime(zone = "UTC", moment: Date = new Date()): string {
  const twoDigits = {
    month: "2-digit",
    day: "2-digit",
    hour: "2-digit",
    minute: "2-digit",
    second: "2-digit",
  } as const;
  const format = dateFormat("en-GB", { year: "numeric", ...twoDigits, hourCycle: "h23", timeZone: zone });
  const parts = new Map(format.formatToParts(moment).map((part) => [part.type, part.value]));
  const [year, month, day, hour, minute, second] = (["year", "month", "day", "hour", "minute", "second"] as const).map(
    (type) => parts.get(type) ?? "00",
  );
  return `${year}-${month}-${day} ${hour}:${minute}:${second}`;
}
