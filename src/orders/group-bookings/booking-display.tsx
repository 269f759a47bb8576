import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import type { GroupBooking } from "./group-booking";

const TONES: Record<GroupBooking["status"], BadgeVariant> = {
  draft: "silver",
  pending_approval: "pending",
  approved: "orin",
  invoiced: "orin",
  paid: "success",
  cancelled: "danger",
};

export function BookingStatusBadge({ status }: Pick<GroupBooking, "status">) {
  const { t } = useTranslation("groupBookings");
  return <Badge variant={TONES[status]} text={t(`statuses.${status}`)} />;
}

export const priceText = (format: Format, decimal: string, currency: string): string =>
  format.money(decimalToMinor(decimal, currency), currency);
