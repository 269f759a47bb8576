/*
 * Looks up a status text in one table that yields both its translation key and its badge tone, so
 * that label and colour can't disagree.
 */
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { Badge, type BadgeProps } from "@/kit/badges/Badge";

/**
 * Keys must be trimmed and in lower case, because lookOf brings the status into that form first: "
 * Checked In " finds "checked in", while a key with a capital would never match.
 */
const STATUSES = new Map<string, [label: string, tone: BadgeProps["variant"]]>([
  ["paid", ["paid", "success"]],
  ["active", ["active", "success"]],
  ["valid", ["valid", "success"]],
  ["completed", ["completed", "success"]],
  ["checked in", ["checkedIn", "orin"]],
  ["guest", ["guest", "orin"]],
  ["for sale", ["forSale", "orin"]],
  ["sale in progress", ["saleInProgress", "orin"]],
  ["payment plan", ["paymentPlan", "orin"]],
  ["pending", ["pending", "pending"]],
  ["reserved", ["reserved", "pending"]],
  ["pending for oxxo", ["pendingOxxo", "pending"]],
  ["need id verification", ["needsVerification", "pending"]],
  ["sold", ["sold", "silver"]],
  ["refunded", ["refunded", "danger"]],
  ["cancelled", ["cancelled", "silver"]],
]);

const lookOf = (status: string) => STATUSES.get(status.trim().toLowerCase());

/** The status of an order, a ticket or an add-on in the user's language; one that is new to us stays as it is. */
export function statusLabelOf(status: string, t: TFunction): string {
  const [label] = lookOf(status) ?? [];
  // An empty status gets the "unknown" label; a non-empty one without a row is returned
  // untranslated.
  return label || !status ? t(`orders:table.statusLabels.${label ?? "unknown"}`) : status;
}

export function OrderStatusBadge({ status, ...badge }: { status: string } & Pick<BadgeProps, "size" | "variant">) {
  const { t } = useTranslation("orders");
  // A variant from the caller replaces the table's tone, as the spread comes after it.
  return <Badge variant={lookOf(status)?.[1]} {...badge} text={statusLabelOf(status, t)} />;
}
