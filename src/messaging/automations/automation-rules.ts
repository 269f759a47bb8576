/*
 * Turns a recipe and a saved automation into flat form values, and those values back into what the
 * API takes. An offset is stored as signed minutes but edited as amount, unit and direction:
 * splitOffset takes it apart and offsetOf puts it together again. The same values tell whether the
 * moment for an event has passed and when the message would run. Sell-through recipes go by a
 * percentage instead of a time, so several functions branch on that anchor first.
 */
import type { TFunction } from "i18next";
import { hasPassed, isDayUnknown, type Dated } from "@/kernel/events/event-time";
import { readDate } from "@/kernel/format/dates";
import { momentInZone } from "@/kernel/format/zoned-time";
import type { AutomationRecipe, Channel, MessagingAutomation } from "../hub/messaging-records";

export const SELL_THROUGH = "sell_through";
const USUAL_THRESHOLD = 85;

/** The largest first. */
const MINUTES_IN = { weeks: 7 * 24 * 60, days: 24 * 60, hours: 60, minutes: 1 };
/**
 * Keeps the order of the keys above, which splitOffset relies on to find the largest unit first.
 */
export const UNITS = Object.keys(MINUTES_IN) as (keyof typeof MINUTES_IN)[];

/** An offset in the largest unit that divides it. Below 0 is before the moment. */
export function splitOffset(minutes: number) {
  // Zero is divisible by every unit and would come out as weeks, so it gets hours. 1500 minutes is
  // no whole number of weeks or days, but is 25 hours.
  const unit = (minutes ? UNITS.find((each) => minutes % MINUTES_IN[each] === 0) : "hours") ?? "minutes";
  return { amount: Math.abs(minutes) / MINUTES_IN[unit], unit, direction: minutes > 0 ? "after" : "before" };
}

export const momentOf = (t: TFunction, anchor: string): string =>
  t(`messaging:automations.anchor.${anchor}`, { defaultValue: anchor });

export function describeAutomationTiming(
  t: TFunction,
  anchor: string,
  { offsetMinutes, thresholdPercent }: Pick<AutomationRecipe, "offsetMinutes" | "thresholdPercent">,
): string {
  if (anchor === SELL_THROUGH)
    return t("messaging:automations.timing.sellThrough", { percent: thresholdPercent ?? USUAL_THRESHOLD });
  const { amount, unit, direction } = splitOffset(offsetMinutes ?? 0);
  // An amount of zero has no before or after, so it takes the "at" wording.
  return t(`messaging:automations.timing.${amount ? direction : "at"}`, {
    moment: momentOf(t, anchor),
    amount: t(`messaging:automations.units.${unit}`, { count: amount }),
  });
}

export const displayNameOf = (t: TFunction, recipe: AutomationRecipe, automation?: MessagingAutomation): string =>
  automation?.name || t(`messaging:recipes.${recipe.key}.name`, { defaultValue: recipe.name });

/** The editor holds the words of both channels, so that trying the other one loses none. */
export function automationFormValues(
  recipe: AutomationRecipe,
  automation: MessagingAutomation | undefined,
  forEvent: { id: string; name: string } | null,
) {
  // A saved automation's own event counts even when it is null; the event of the page is a default
  // for new ones.
  const event = automation ? automation.event : forEvent;
  const eventId = automation ? automation.eventId : (forEvent?.id ?? "");
  const { email, sms } = recipe.starterCopy;
  const { amount, ...offset } = splitOffset(automation?.offsetMinutes ?? recipe.offsetMinutes ?? 0);
  const channel: Channel = automation?.channel ?? recipe.channel;
  // Subject, preheader and body come from one source together. A saved email without a preheader
  // therefore doesn't pick up the recipe's.
  const savedEmail = automation?.subject ? automation : email;
  return {
    scope: eventId ? "event" : automation?.seriesId ? "series" : "all",
    eventId,
    eventName: event?.name ?? "",
    seriesId: automation?.series ? automation.seriesId : "",
    seriesName: automation?.series?.name ?? "",
    channel,
    amount: amount as number | null,
    ...offset,
    threshold: (automation?.thresholdPercent ?? recipe.thresholdPercent ?? USUAL_THRESHOLD) as number | null,
    audience: automation?.audience ?? recipe.audience,
    subject: savedEmail?.subject ?? "",
    preheader: savedEmail?.preheader ?? "",
    body: savedEmail?.body ?? "",
    smsBody: automation?.smsBody || (sms?.smsBody ?? ""),
    designDocument: automation?.designDocument ?? null,
    designId: automation?.designId ?? "",
    version: automation?.version,
  };
}
export type AutomationValues = ReturnType<typeof automationFormValues>;

function offsetOf({ amount, unit, direction }: AutomationValues): number {
  const minutes = (amount ?? 0) * MINUTES_IN[unit];
  // Subtracting from 0 avoids -0 for an amount of 0. Two days before gives 0 - 2 × 1440 = -2880.
  return direction === "after" ? minutes : 0 - minutes;
}

/** What is switched on after its moment doesn't go out any more. */
export function isMissed(
  { anchor }: AutomationRecipe,
  values: AutomationValues,
  event: Dated,
  now = Date.now(),
): boolean {
  if (anchor === SELL_THROUGH || isDayUnknown(event)) return false;
  const moment = anchor === "end" ? event.endDate : event.startDate;
  // Moving now by the offset is the same as moving the moment the other way. For two days before,
  // now is taken two days later, so it is missed once the event starts within two days.
  return hasPassed(moment, event.timezone, now - offsetOf(values) * 60_000);
}

/** When it goes out for an event, where that can be told. */
export function runsAt({ anchor }: AutomationRecipe, values: AutomationValues, event: Dated): Date | undefined {
  // Read as UTC, so that toISOString below gives the same clock digits back; momentInZone then
  // places those digits in the event's zone.
  const clock = readDate({ start: event.startDate, end: event.endDate }[anchor], "UTC");
  if (!clock || isDayUnknown(event)) return undefined;
  const moment = momentInZone(clock.toISOString().slice(0, 19), event.timezone || "UTC");
  return new Date(+moment + offsetOf(values) * 60_000);
}

export function toAutomationInput({ key, anchor }: AutomationRecipe, values: AutomationValues) {
  const { scope, channel, audience, subject, preheader, smsBody, designDocument, designId, version } = values;
  // The server works out the plain words of blocks.
  const words = designDocument ? {} : { body: values.body };
  // Scope, anchor and channel decide which fields are sent. The form may still hold an event or
  // the words of the other channel, and those are left out or sent as null.
  return {
    recipe: key,
    eventId: scope === "event" ? values.eventId : null,
    seriesId: scope === "series" ? values.seriesId : null,
    ...(anchor === SELL_THROUGH ? { thresholdPercent: values.threshold } : { offsetMinutes: offsetOf(values) }),
    ...(channel === "sms" ? { smsBody } : { subject, preheader, ...words, designDocument, designId }),
    channel,
    audience,
    version,
  };
}
