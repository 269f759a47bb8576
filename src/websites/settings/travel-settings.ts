import { apiClient } from "@/kernel/api/api-client";
import { numberOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import {
  amount,
  flag,
  list,
  number,
  oneOf,
  optional,
  record,
  text,
  toSnakeCase,
  type Infer,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Dated } from "@/kernel/events/event-time";
import type { Attempt } from "@/kernel/form/useWrite";

/** What the organiser adds to a price: a share of it, or an amount in the event's currency. */
const Markup = record({ kind: oneOf("percent", "fixed"), percent: number, amount });

/** What travel an event's website offers, and what the organiser earns on it. */
export const TravelSettings = record({
  hotels: flag,
  flights: flag,
  experiences: flag,
  /** Whether the service behind each can be reached at the moment. */
  hotelsAvailable: trueUnlessDenied,
  flightsAvailable: trueUnlessDenied,
  experiencesAvailable: trueUnlessDenied,
  arrivalAirports: list(text),
  hotelMarkup: number,
  hotelRadius: optional(number),
  experiencesRadius: optional(number),
  defaultCheckIn: text,
  defaultCheckOut: text,
  defaultOutboundDate: text,
  defaultReturnDate: text,
  fareMarkup: Markup,
  seatsMarkup: Markup,
  bagsMarkup: Markup,
  /** In minor units. */
  mostFixedMarkup: numberOr(10_000),
  lockVersion: optional(number),
});
export type TravelSettings = Infer<typeof TravelSettings>;

const pathOf = (eventId: string) => `events/${eventId}/travel-settings`;

export const travelSettingsQuery = (eventId: string) => recordQuery({ path: pathOf(eventId), of: TravelSettings });

export const saveTravelSettings = (
  eventId: string,
  changes: Partial<TravelSettings>,
  version: number | null,
  attempt: Attempt,
) => apiClient.patch(pathOf(eventId), { ...toSnakeCase(changes), expected_version: version }, attempt);

/** Whether visitors would leave before the event or come after it, such as once it has moved. */
export function missesEvent(
  dates: Pick<TravelSettings, `default${"CheckIn" | "CheckOut" | "OutboundDate" | "ReturnDate"}`>,
  { startDate = "", endDate }: Pick<Dated, "startDate" | "endDate">,
): boolean {
  const isBefore = (day: string, other: string) => !!day && !!other && day.slice(0, 10) < other.slice(0, 10);
  return (
    [dates.defaultCheckOut, dates.defaultReturnDate].some((day) => isBefore(day, startDate)) ||
    [dates.defaultCheckIn, dates.defaultOutboundDate].some((day) => isBefore(endDate || startDate, day))
  );
}

const MOST_AIRPORTS = 5;

/** The codes in a typed list, or nothing where it holds something else. */
export function readAirportCodes(typed: string): string[] | undefined {
  const codes = typed
    .toUpperCase()
    .split(/[\s,;]+/)
    .filter(Boolean);
  const isRight = codes.length <= MOST_AIRPORTS && codes.every((code) => /^[A-Z]{3}$/.test(code));
  return isRight ? [...new Set(codes)] : undefined;
}
