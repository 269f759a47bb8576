import { useMemo } from "react";
import { useFormat, type Format } from "@/kernel/format/useFormat";

const CLOCK = { hour: "2-digit", minute: "2-digit" } as const;
const SHORT_DAY = { weekday: "short", day: "numeric", month: "short" } as const;
const LONG_DAY = { dateStyle: "full" } as const;

/** Outside components. */
export function hubFormatOf(format: Format) {
  // On the event's own clock. What is no date is shown as it is.
  const writer = (fields: Intl.DateTimeFormatOptions) => (value?: string | null) =>
    value ? format.venueTime(value, { ...fields, fallback: value }) : "";
  return {
    time: writer(CLOCK),
    clock: format.clock,
    dayTime: writer({ ...SHORT_DAY, ...CLOCK }),
    day: writer(SHORT_DAY),
    longDay: writer(LONG_DAY),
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
