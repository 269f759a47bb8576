import { useMemo } from "react";
import { useFormat, type Format } from "@/kernel/format/useFormat";

/** Outside components. */
export function hubFormatOf(format: Format) {
  // On the event's own clock. What is no date is shown as it is.
  const orAsItIs =
    (write: (value: string, form: { fallback: string }) => string) =>
    (value?: string | null): string =>
      value ? write(value, { fallback: value }) : "";
  return {
    time: orAsItIs(format.clock),
    clock: format.clock,
    clockRange: format.clockRange,
    dayTime: orAsItIs(format.shortVenueTime),
    day: orAsItIs(format.shortDay),
    longDay: orAsItIs((day, form) => format.venueDay(day, { dateStyle: "full", ...form })),
    /** Minor units. */
    money(minor?: number | null, currency?: string | null): string {
      if (minor == null) return "";
      const isKnown = !currency || /^[a-z]{3}$/i.test(currency);
      return isKnown ? format.money(minor, currency) : `${format.money(minor, null)} ${currency}`;
    },
  };
}

/** Times, days and amounts as the hubs and day sheets write them. */
export function useHubFormat() {
  const format = useFormat();
  return useMemo(() => hubFormatOf(format), [format]);
}
