// A ticket whose price is a deposit: its holder gets it back by checking in before the deadline.
import type { DepositDeadlineMode } from "../ticket-type";
import { readAmount, type Translate } from "./figures";
import type { TicketFormContext } from "./ticket-form-context";
import type { TicketTypeFormValues } from "./ticket-values";
import { wallClockTime } from "./time-slots";

const PRESET_MINUTES = [1, 2, 3, 4, 6, 12].map((hours) => hours * 60);

export const isOffsetMode = (mode: string): mode is "after_start" | "before_end" =>
  mode === "after_start" || mode === "before_end";

/** 0 while the event has no dates. */
export function eventMinutes(context: Pick<TicketFormContext, "eventStartDate" | "eventEndDate">): number {
  return Math.floor((wallClockTime(context.eventEndDate) - wallClockTime(context.eventStartDate)) / 60_000) || 0;
}

/** Deadlines counted from the event's start or end: "after_start:60", and "after_start:" for minutes of one's own. */
export function refundDepositTimingOptions(
  lengthInMinutes: number,
  mode: DepositDeadlineMode,
  offset: number | null,
  t: Translate,
): { value: string; label: string }[] {
  if (lengthInMinutes <= 0) return [];
  const offered = PRESET_MINUTES.filter((minutes) => minutes <= lengthInMinutes);
  if (isOffsetMode(mode) && offset && Number.isFinite(offset) && offset > 0 && !offered.includes(offset))
    offered.push(offset);
  const optionsOf = (side: DepositDeadlineMode, name: string) => [
    ...offered.map((minutes) => ({
      value: `${side}:${minutes}`,
      label: t(`events:tickets.refundDepositHours${name}`, { count: Number((minutes / 60).toFixed(2)) }),
    })),
    { value: `${side}:`, label: t(`events:tickets.refundDepositCustom${name}`) },
  ];
  return [...optionsOf("after_start", "AfterStart"), ...optionsOf("before_end", "BeforeEnd")];
}

/** Stands for the terms that an organiser confirms: the deposit in every currency and the deadline. */
export function depositTermsHash(values: TicketTypeFormValues): string {
  const mode = values.flagRefundedUponCheckInDeadlineMode;
  const prices = [{ currency: values.selectedCurrency, faceValue: values.faceValue }, ...values.currencies];
  return [
    ...prices.map(({ currency, faceValue }) => `${currency}:${readAmount(faceValue, currency)}`),
    mode,
    isOffsetMode(mode) ? Number(values.flagRefundedUponCheckInDeadlineOffsetMinutes) : "",
    mode === "specific_time" ? values.flagRefundedUponCheckInDeadline : "",
  ].join("|");
}

/** A confirmation holds only for the terms that it was given for. */
export const areDepositTermsConfirmed = (values: TicketTypeFormValues): boolean =>
  values.fundlarkConfirmed && values.fundlarkConfigurationHash === depositTermsHash(values);
