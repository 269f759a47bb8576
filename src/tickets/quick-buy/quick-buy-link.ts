/*
 * Reads quick-buy links from the API and carries them into the form and back out. `linkValuesOf`
 * folds the two target ids into one type and one id, which `targetOf` later splits again. An
 * update sends just what differs between the saved and the edited values, while a creation sends
 * whatever is not null.
 */
import { flag, id, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { changesOf, isSame } from "@/kernel/form/form-values";
import { fromFieldTime, readDate, toFieldTime } from "@/kernel/format/dates";

/** Without an add-on or a ticket type (`optionMatrixId`) it sells the whole event. */
export const QuickBuyLink = record({
  id,
  code: text,
  publicUrl: text,
  eventId: text,
  active: flag,
  label: text,
  quantity: optional(number),
  maxQuantity: optional(number),
  promoCode: text,
  currency: text,
  expiresAt: moment,
  addOnId: text,
  optionMatrixId: text,
  isCurrentlyFulfillable: flag,
});
export type QuickBuyLink = Infer<typeof QuickBuyLink>;

type QuickBuyLinkTargetType = "whole_event" | "add_on" | "ticket_type";

export function targetTypeOf(link?: QuickBuyLink): QuickBuyLinkTargetType {
  // The add-on wins where both ids are set; `linkValuesOf` picks `targetId` in the same order, so
  // type and id agree.
  if (link?.addOnId) return "add_on";
  return link?.optionMatrixId ? "ticket_type" : "whole_event";
}

/**
 * Without a readable expiry the time is Infinity, so the link never expires. One that ends exactly
 * at `now` has expired.
 */
export const hasExpired = ({ expiresAt }: QuickBuyLink, now = new Date()): boolean =>
  (readDate(expiresAt, "UTC")?.getTime() ?? Infinity) <= now.getTime();

export function linkValuesOf(link: QuickBuyLink | undefined, eventId = "") {
  return {
    id: link?.id ?? "",
    eventId: link?.eventId ?? eventId,
    targetType: targetTypeOf(link),
    targetId: link?.addOnId || link?.optionMatrixId || "",
    label: link?.label ?? "",
    quantity: link?.quantity ?? null,
    maxQuantity: link?.maxQuantity ?? null,
    promoCode: link?.promoCode ?? "",
    currency: link?.currency.trim().toUpperCase() ?? "",
    /** On the viewer's clock. */
    expiresAt: toFieldTime(link?.expiresAt),
    active: link?.active ?? true,
  };
}
export type QuickBuyLinkFormValues = ReturnType<typeof linkValuesOf>;

/** What it sells, or null for the event as a whole. */
function targetOf({ targetType, targetId }: QuickBuyLinkFormValues) {
  // A target of "add_on" with id "401" gives `add_on_id` 401 and `option_matrix_id` null.
  const target = (type: QuickBuyLinkTargetType) => (targetType === type ? Number(targetId) : null);
  return { add_on_id: target("add_on"), option_matrix_id: target("ticket_type") };
}

/** What is empty is null, which clears it. */
function detailsOf(values: QuickBuyLinkFormValues) {
  return {
    active: values.active,
    label: values.label.trim() || null,
    promo_code: values.promoCode.trim() || null,
    quantity: values.quantity,
    max_quantity: values.maxQuantity,
    currency: values.currency.toUpperCase() || null,
    expires_at: fromFieldTime(values.expiresAt),
  };
}

export function toUpdateAttributes(saved: QuickBuyLinkFormValues, values: QuickBuyLinkFormValues) {
  // Both ids are sent once either changes: going from add-on 401 to ticket type 202 sends
  // `add_on_id` null beside `option_matrix_id` 202, so the old target is cleared.
  const [before, after] = [targetOf(saved), targetOf(values)];
  return {
    ...(saved.eventId !== values.eventId && { event_id: Number(values.eventId) }),
    ...changesOf(detailsOf(saved), detailsOf(values)),
    ...(!isSame(before, after) && after),
  };
}

/**
 * Drops nulls, as a new link has nothing to clear. `active: false` is kept, because the filter
 * tests for null alone.
 */
export const toQuickBuyLinkAttributes = (values: QuickBuyLinkFormValues) => ({
  event_id: Number(values.eventId),
  ...Object.fromEntries(
    Object.entries({ ...detailsOf(values), ...targetOf(values) }).filter(([, value]) => value !== null),
  ),
});
