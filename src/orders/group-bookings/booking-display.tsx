import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { GroupBooking } from "./group-booking";

export function BookingStatusBadge({ status }: Pick<GroupBooking, "status">) {
  const { t } = useTranslation("groupBookings");
  return <StatusBadge status={status} text={t(`statuses.${status}`)} />;
}

export const priceText = (format: Format, decimal: string, currency: string): string =>
  format.money(decimalToMinor(decimal, currency), currency);
