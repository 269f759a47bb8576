/*
 * Translates an event's ticket settings into form values and back, and validates them.
 * toTicketOptions turns missing settings into texts, flags and lists that inputs can hold;
 * changedOptions converts two such sets back to attributes and keeps the differences.
 * validateTicketOptions collects one finding per field and adds the Fundlark checks only while
 * that option is on. The important settings at the top are a separate set of flags with a rule of
 * their own.
 */
import { changesOf } from "@/kernel/form/form-values";
import type { Event } from "@/kernel/events/event";
import { isDayUnknown } from "@/kernel/events/event-time";
import { asClock } from "@/kernel/format/wall-clock";
import { checkCount, onlyErrors, type FieldErrors, type Findings } from "../../form/checks";
import { eventMinutes, isOffsetMode } from "../../form/deposit";
import { countText, readCount, type Translate } from "../../form/figures";
import { wallClockTime } from "../../form/time-slots";

/**
 * The constant assertion keeps the literal names, from which the types below are derived, so a
 * name added here must also be added to importantSettingsOf to compile.
 */
export const IMPORTANT_SETTINGS = [
  "flagCollectNames",
  "flagNameChecks",
  "flagIDRequired",
  "flagResaleEnabled",
  "flagEnableAddOnResale",
] as const;

export type ImportantSetting = (typeof IMPORTANT_SETTINGS)[number];
export type ImportantSettings = Record<ImportantSetting, boolean>;

/**
 * A setting that the event lacks reads as off.
 */
export const importantSettingsOf = (event: Partial<Event>): ImportantSettings => ({
  flagCollectNames: !!event.flagCollectNames,
  flagNameChecks: !!event.flagNameChecks,
  flagIDRequired: !!event.flagIDRequired,
  flagResaleEnabled: !!event.flagResaleEnabled,
  flagEnableAddOnResale: !!event.flagEnableAddOnResale,
});

/** Names can only be checked where they are collected. */
export function processImportantSetting(settings: ImportantSettings, name: ImportantSetting, value: boolean) {
  // The rule is applied after the change, so it works both ways: switching flagCollectNames off
  // also switches flagNameChecks off, and switching flagNameChecks on without flagCollectNames
  // leaves it off.
  const next = { ...settings, [name]: value };
  return { ...next, flagNameChecks: next.flagNameChecks && next.flagCollectNames };
}

/**
 * A zero order limit is treated as not set, while a zero tier figure is passed on as it is. An
 * empty outside address becomes null, because in the form an empty text means switched on but not
 * filled in.
 */
export function toTicketOptions(event: Partial<Event>) {
  return {
    salesStartDate: event.salesStartDate ?? "",
    salesEndDate: event.salesEndDate ?? "",
    minOrder: countText(event.minOrder || null),
    maxTicketsPerOrder: countText(event.maxTicketsPerOrder || null),
    /** Null while tickets are sold here. */
    externalUrl: event.externalUrl || null,
    flagDisableReferral: !!event.flagDisableReferral,
    referralTier1Sales: countText(event.referralTier1Sales),
    referralTier1Percentage: countText(event.referralTier1Percentage),
    referralTier2Sales: countText(event.referralTier2Sales),
    referralTier2Percentage: countText(event.referralTier2Percentage),
    referralTier3Sales: countText(event.referralTier3Sales),
    flagFundlarkEnabled: !!event.flagFundlarkEnabled,
    fundlarkDeadlineMode: event.fundlarkDeadlineMode ?? "none",
    fundlarkDeadline: event.fundlarkDeadline ?? "",
    fundlarkDeadlineOffsetMinutes: countText(event.fundlarkDeadlineOffsetMinutes),
    fundlarkConfirmed: !!event.fundlarkConfirmed,
    attendeeTags: event.attendeeTags ?? [],
  };
}

/**
 * Derived from the function, so a setting added there becomes a form field without a second
 * declaration.
 */
export type TicketOptions = ReturnType<typeof toTicketOptions>;

/** A deadline and its kind are one choice. */
export const UNDIVIDED: (keyof TicketOptions)[][] = [
  ["fundlarkDeadlineMode", "fundlarkDeadline", "fundlarkDeadlineOffsetMinutes"],
];

/**
 * The way back from form texts to attributes. Deadline values that don't belong to the chosen mode
 * become null: after a switch from "specific_time" to an offset mode, the old date stays in the
 * form but is cleared by the save. A null address becomes an empty text.
 */
function toAttributes(values: TicketOptions) {
  const mode = values.fundlarkDeadlineMode;
  return {
    ...values,
    salesStartDate: asClock(values.salesStartDate),
    salesEndDate: asClock(values.salesEndDate),
    minOrder: readCount(values.minOrder),
    maxTicketsPerOrder: readCount(values.maxTicketsPerOrder),
    externalUrl: values.externalUrl?.trim() ?? "",
    referralTier1Sales: readCount(values.referralTier1Sales),
    referralTier1Percentage: readCount(values.referralTier1Percentage),
    referralTier2Sales: readCount(values.referralTier2Sales),
    referralTier2Percentage: readCount(values.referralTier2Percentage),
    referralTier3Sales: readCount(values.referralTier3Sales),
    fundlarkDeadline: mode === "specific_time" ? asClock(values.fundlarkDeadline) : null,
    fundlarkDeadlineOffsetMinutes: isOffsetMode(mode) ? readCount(values.fundlarkDeadlineOffsetMinutes) : null,
  } satisfies Partial<Event>;
}

/** Only what the user changed, so that a save never takes back a colleague's change to another setting. */
export const changedOptions = (values: TicketOptions, initial: TicketOptions): Partial<Event> =>
  changesOf(toAttributes(initial), toAttributes(values));

type OptionsContext = Pick<Event, "startDate" | "endDate" | "flagFundlarkPaymentsReady"> &
  Parameters<typeof isDayUnknown>[0];

/**
 * A negative length counts as 0, so that an event ending before it starts leaves no room for a
 * positive offset.
 */
export const lengthInMinutes = ({ startDate = "", endDate = "" }: OptionsContext): number =>
  Math.max(0, eventMinutes({ eventStartDate: startDate, eventEndDate: endDate }));

// An empty figure or date reads as NaN, which takes part in no comparison.
const figure = (text: string) => Number.parseInt(text, 10);
/**
 * A missing date is read like an empty one.
 */
const time = (text = "") => wallClockTime(text);
/**
 * Equal counts as not above: "10" over "10" is reported, "11" over "10" is not. An upper figure of
 * 0 is exempt, and an empty one on either side makes the comparison false.
 */
const isNotAbove = (upper: string, lower: string) => figure(upper) !== 0 && figure(upper) <= figure(lower);

/**
 * Findings may be false or empty, and onlyErrors reduces them to real errors. Comparisons read
 * "1.5" as 1, so rejecting such a text is left to checkCount.
 */
export function validateTicketOptions(values: TicketOptions, t: Translate, context: OptionsContext): FieldErrors {
  const say = (key: string, more?: Record<string, unknown>) => t(`events:ticketOptions.${key}`, more);
  // The upper bound is looked at only if checkCount finds nothing: "100" passes and "101" gets the
  // percentage message.
  const percentage = (text: string) => checkCount(text, 0, t) ?? (figure(text) > 100 && say("errorPercentage"));
  const { minOrder, maxTicketsPerOrder, salesStartDate, salesEndDate, externalUrl } = values;
  const { referralTier1Sales: tier1, referralTier2Sales: tier2, referralTier3Sales: tier3 } = values;

  // Each field reports its first finding, so order sets priority. A maximum of "9" with a minimum
  // of "10" names the minimum, while an empty maximum fails the comparison and goes on to
  // checkCount. An address of blanks isn't the empty text, so it is reported as invalid and not as
  // missing. When Fundlark is off, spreading false adds no fields.
  return onlyErrors({
    salesStartDate: time(salesStartDate) > time(context.startDate) && say("errorSalesStartBeforeEventStart"),
    salesEndDate:
      (!salesEndDate && say("errorRequired")) ||
      (time(salesEndDate) <= time(salesStartDate) && say("errorSalesEndAfterSalesStart")) ||
      (time(salesEndDate) > time(context.endDate) && !isDayUnknown(context) && say("errorSalesEndBeforeEventEnd")),
    minOrder: checkCount(minOrder, 1, t),
    maxTicketsPerOrder:
      figure(maxTicketsPerOrder) < figure(minOrder)
        ? say("errorMaxGreaterThanMin", { min: minOrder })
        : checkCount(maxTicketsPerOrder, 1, t),
    externalUrl:
      externalUrl === ""
        ? say("errorRequired")
        : externalUrl !== null && !/^https?:\/\//i.test(externalUrl.trim()) && say("errorInvalidUrl"),
    referralTier1Sales: checkCount(tier1, 0, t),
    referralTier1Percentage: percentage(values.referralTier1Percentage),
    referralTier2Sales: isNotAbove(tier2, tier1) ? say("errorTier2TargetGtTier1") : checkCount(tier2, 0, t),
    referralTier2Percentage: isNotAbove(values.referralTier2Percentage, values.referralTier1Percentage)
      ? say("errorTier2PctGtTier1")
      : percentage(values.referralTier2Percentage),
    referralTier3Sales:
      (isNotAbove(tier3, tier1) && say("errorTier3TargetGtTier1")) ||
      (isNotAbove(tier3, tier2) && say("errorTier3TargetGtTier2")) ||
      checkCount(tier3, 0, t),
    ...(values.flagFundlarkEnabled && checkFundlark(values, t, context)),
  });
}

function checkFundlark(values: TicketOptions, t: Translate, context: OptionsContext): Findings {
  const { fundlarkDeadlineMode: mode, fundlarkDeadline: deadline, fundlarkDeadlineOffsetMinutes: offset } = values;
  // Both ends belong to the event: for 240 minutes an offset of 240 is inside and 241 outside. An
  // empty offset or deadline isn't outside, since its comparisons are false, and so it reaches the
  // later checks for a required value. A mode without a time is never outside.
  const isOutside = isOffsetMode(mode)
    ? figure(offset) > lengthInMinutes(context)
    : mode === "specific_time" && (time(deadline) < time(context.startDate) || time(deadline) > time(context.endDate));
  // Findings about the offset are also filed under fundlarkDeadline, the form field that wraps the
  // select, the date and the minutes. Unless card payments are known to be ready, the confirmation
  // has an error even when it is ticked.
  return {
    fundlarkDeadline:
      (isOutside && t("events:tickets.validation.fundlarkDeadlineOutsideEvent")) ||
      (mode === "specific_time" && !deadline && t("events:ticketOptions.errorRequired")) ||
      (isOffsetMode(mode) && checkCount(offset, 0, t, { isRequired: true })),
    fundlarkConfirmed:
      context.flagFundlarkPaymentsReady === true
        ? !values.fundlarkConfirmed && t("events:wizard.validation.fundlarkConfirmationRequired")
        : t("events:tickets.fundlarkCardUnavailable"),
  };
}
