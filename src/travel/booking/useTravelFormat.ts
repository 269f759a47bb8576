import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import type { TravelMoney } from "./hotels";

const LONG_DAY = { weekday: "short", day: "numeric", month: "short", year: "numeric" } as const;

/** Writes what the travel provider sends: sums in main units, times of local clocks, durations in minutes. */
export function useTravelFormat() {
  const format = useFormat();
  const money = (amount: number, currency: string) => format.money(decimalToMinor(amount, currency), currency);
  const unit = (value: number, name: string) =>
    format.number(value, { style: "unit", unit: name, unitDisplay: "narrow" });
  return {
    ...format,
    money,
    /** Null where the sum or its currency is missing. */
    sum: (value: TravelMoney | null | undefined) =>
      value && value.amount !== null && value.currency ? money(value.amount, value.currency) : null,
    /** A sum that is sent as text, with every digit of it. */
    sentSum: ({ amount, currency }: { amount: string; currency: string }) =>
      /^-?\d+(\.\d+)?$/.test(amount) && /^[A-Z]{3}$/.test(currency)
        ? format.number(Number(amount), { style: "currency", currency, maximumFractionDigits: 8 })
        : amount && `${amount} ${currency}`,
    duration: (minutes: number) =>
      [minutes >= 60 && unit(Math.floor(minutes / 60), "hour"), minutes % 60 > 0 && unit(minutes % 60, "minute")]
        .filter(Boolean)
        .join(" "),
    longDay: (time: string) => format.venueDay(time, LONG_DAY),
  };
}
