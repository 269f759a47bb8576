import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";
import { comma, noted } from "@/kit/values/sentences";
import { unpricedLinesOf, type BookingValues } from "./booking-form";
import type { GroupBooking } from "./group-booking";

export const BookingStatusBadge = ({ status }: Pick<GroupBooking, "status">) => (
  <StatusBadge status={status} texts="groupBookings:statuses" />
);

export const priceText = (format: Format, decimal: string, currency: string): string =>
  format.money(decimalToMinor(decimal, currency), currency);

/** Terms that are new to the page show as the platform names them. */
export const termsText = (terms: string, t: TFunction): string =>
  terms && t(`groupBookings:paymentTerms.${terms}`, { defaultValue: terms });

export function UnpricedLines({ of }: { of: Pick<BookingValues, "lineItems" | "lumpSum"> }) {
  const { t } = useTranslation("groupBookings", { keyPrefix: "form.cart" });
  const format = useFormat();
  const lines = unpricedLinesOf(of).map((line) => noted(line.itemName, format.number(line.quantity)));
  return lines.length > 0 && <Callout iconName="warning">{labelled(t("unpriced"), lines.join(comma()))}</Callout>;
}
