/*
 * Turns a booking's raw values into what the page shows: a status badge, money and terms as text,
 * add-ons as select options, and names for lines. `addOnOptionsOf` feeds both the add-on select
 * and `useLineNamer`, so an add-on without a saved name is called the same in both places.
 * `UnpricedLines` works on form values, so a saved booking has to go through
 * `buildGroupBookingFormValues` first.
 */
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { comma, noted } from "@/kit/values/sentences";
import { toAddOnEntries, type AddOn } from "@/tickets/add-on";
import { labelWithState } from "@/tickets/closed-label";
import { useEventAddonsQuery } from "@/tickets/inventory-queries";
import { useSellableTypes } from "@/tickets/useSellableTypes";
import { unpricedLinesOf, type BookingValues, type CartLine } from "./booking-form";
import type { GroupBooking } from "./group-booking";

export const BookingStatusBadge = ({ status }: Pick<GroupBooking, "status">) => (
  <StatusBadge status={status} texts="groupBookings:statuses" />
);

/**
 * The currency is needed twice: to know how many digits the decimal text has, and to format the
 * result. "50.00" in GBP becomes 5000 minor units before it is shown.
 */
export const priceText = (format: Format, decimal: string, currency: string): string =>
  format.money(decimalToMinor(decimal, currency), currency);

/** Terms that are new to the page show as the platform names them. */
export const termsText = (terms: string, t: TFunction): string =>
  terms && t(`groupBookings:paymentTerms.${terms}`, { defaultValue: terms });

/** The booking keeps the `name`. */
const addOnOption = (addOn: AddOn, name = addOn.name) => ({
  value: addOn.id,
  label: labelWithState(name, addOn),
  name,
});

/**
 * Groups are flattened, so each variant is an option of its own, named "Group · Variant" to tell
 * apart variants that share a name. Without data yet, the list is empty.
 */
export const addOnOptionsOf = (addOns: AddOn[] = []) =>
  toAddOnEntries(addOns).flatMap((entry) =>
    entry.isGroup
      ? entry.variants.map((variant) => addOnOption(variant, `${entry.name} · ${variant.name}`))
      : [addOnOption(entry)],
  );

/** Names a booking's lines, also those that come back without the name that they were saved with. */
export function useLineNamer() {
  const { id } = useOpenEvent();
  const { nameOf } = useSellableTypes(id);
  // An add-on line takes its saved name first, then that of the option with its id. A dash stands
  // in when neither is there, as before the add-ons have loaded.
  const addOns = addOnOptionsOf(useEventAddonsQuery(id).data);
  return ({ itemType, referenceId, itemName }: Pick<CartLine, "itemType" | "referenceId" | "itemName">): string =>
    itemType === "ticket"
      ? nameOf(referenceId, itemName)
      : itemName || (addOns.find(({ value }) => value === referenceId)?.name ?? "—");
}

export function UnpricedLines({ of }: { of: Pick<BookingValues, "lineItems" | "lumpSum"> }) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form.cart" });
  const format = useFormat();
  const nameLine = useLineNamer();
  const lines = unpricedLinesOf(of).map((line) => noted(nameLine(line), format.number(line.quantity)));
  // With no such lines this returns false, which React renders as nothing.
  return lines.length > 0 && <Callout iconName="warning">{labelled(t("unpriced"), lines.join(comma()))}</Callout>;
}
