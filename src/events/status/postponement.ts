import type { TFunction } from "i18next";
import type { Event } from "@/kernel/events/event";
import { isDayUnknown } from "@/kernel/events/event-time";
import { clockTime, toApiClock, toFormClock } from "../form/wall-clock";

export interface PostponementValues {
  /** The day that doesn't hold any more. */
  startDate: string;
  postponedStart: string;
  postponedEnd: string;
  /** Until when the event's page shows the postponement banner. */
  postponedUntil: string;
  /** What was chosen before stays so until something else is, also where the server doesn't tell it. */
  dateVisibility?: "show" | "hide";
  refundPolicy?: string;
  refundPolicyText?: string;
}

export type PostponePayload = Pick<
  Event,
  | "flagPostponed"
  | "postponedStart"
  | "postponedEnd"
  | "postponedUntil"
  | "postponedRefundPolicy"
  | "postponedRefundPolicyText"
> & { flagPostponedDateHidden?: boolean };

type Dates = PostponePayload & Pick<Event, "startDate">;

/** What buyers are told of their money. Nobody is paid back by that alone. */
export const REFUND_POLICIES = [
  { value: "all", label: "refundPolicyAll", isPromise: true },
  { value: "beforePostponed", label: "refundPolicyBeforePostponed", isPromise: true },
  { value: "disabled", label: "refundPolicyDisabled", isPromise: false },
];

export const REMOVE_POSTPONEMENT: PostponePayload = { flagPostponed: false };

/** A date that buyers may see once it is disclosed; "hidden" alone can also mean that there is none yet. */
export const hidesNewDate = (event: Dates): boolean => !!event.postponedStart && isDayUnknown(event);

export function postponementOf(event: Dates): PostponementValues {
  const none = { postponedRefundPolicy: "disabled", postponedRefundPolicyText: "" };
  const known: PostponePayload = event.flagPostponed ? event : none;
  return {
    startDate: toFormClock(event.startDate),
    postponedStart: toFormClock(known.postponedStart),
    postponedEnd: toFormClock(known.postponedEnd),
    postponedUntil: toFormClock(known.postponedUntil),
    dateVisibility: hidesNewDate(event) ? "hide" : isDayUnknown(event) ? undefined : "show",
    refundPolicy: known.postponedRefundPolicy,
    refundPolicyText: known.postponedRefundPolicyText,
  };
}

export const toPostponePayload = (values: PostponementValues): PostponePayload => ({
  flagPostponed: true,
  postponedStart: toApiClock(values.postponedStart),
  postponedEnd: toApiClock(values.postponedEnd),
  postponedUntil: toApiClock(values.postponedUntil),
  flagPostponedDateHidden: values.dateVisibility && values.dateVisibility === "hide",
  postponedRefundPolicy: values.refundPolicy,
  postponedRefundPolicyText: values.refundPolicyText?.trim(),
});

export function validatePostponement(values: PostponementValues, t: TFunction) {
  const say = (key: string) => t(`events:statusActions.validation.${key}`);
  const errors: Partial<Record<keyof PostponementValues, string>> = {};
  if (!values.postponedUntil) errors.postponedUntil = say("postponementBannerDateRequired");
  else if (Number.isNaN(clockTime(values.postponedUntil))) errors.postponedUntil = say("validPostponementDate");
  if (clockTime(values.postponedEnd) < clockTime(values.postponedStart)) errors.postponedEnd = say("endDateAfterStart");
  return errors;
}
