import type { TFunction } from "i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { GroupBooking } from "./group-booking";

export const BookingStatusBadge = ({ status }: Pick<GroupBooking, "status">) => (
  <StatusBadge status={status} texts="groupBookings:statuses" />
);

export const priceText = (format: Format, decimal: string, currency: string): string =>
  format.money(decimalToMinor(decimal, currency), currency);

/** Terms that are new to the page show as the platform names them. */
export const termsText = (terms: string, t: TFunction): string =>
  terms && t(`groupBookings:paymentTerms.${terms}`, { defaultValue: terms });
