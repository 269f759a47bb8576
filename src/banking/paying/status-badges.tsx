import type { ComponentProps } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";

type Tone = ComponentProps<typeof Badge>["variant"];

function badgeOf(texts: string, tones: Record<string, Tone>) {
  return function StatusBadge({ status }: { status: string }) {
    const { t } = useTranslation();
    const isKnown = Object.hasOwn(tones, status);
    const text = isKnown ? t(`${texts}.${status}`) : status.replaceAll("_", " ").toLowerCase() || "—";
    return <Badge text={text} variant={isKnown ? tones[status] : "silver"} />;
  };
}

export const BATCH_TONES = {
  ready: "orin",
  awaiting_approval: "pending",
  scheduled: "orin",
  sending: "pending",
  paid: "success",
  partly_paid: "danger",
  failed: "danger",
  cancelled: "silver",
} as const;

export const PayoutBatchStatusBadge = badgeOf("vaultPayments:status", BATCH_TONES);

export const PayoutItemStatusBadge = badgeOf("vaultPayments:itemStatus", {
  pending: "silver",
  scheduled: "orin",
  sending: "pending",
  paid: "success",
  failed: "danger",
  cancelled: "silver",
});

export const TransferStatusBadge = badgeOf("banking:transfers.status", {
  PAID: "success",
  COMPLETED: "success",
  CREATED: "pending",
  IN_APPROVAL: "pending",
  SCHEDULED: "pending",
  PROCESSING: "pending",
  CANCELLATION_REQUESTED: "pending",
  SENT: "pending",
  PENDING: "pending",
  AWAITING_FUNDING: "pending",
  APPROVAL_REJECTED: "danger",
  APPROVAL_BLOCKED: "danger",
  OVERDUE: "danger",
  FAILED: "danger",
  CANCELLED: "danger",
});

export const RecurringStatusBadge = badgeOf("vaultPayments:recurring.status", {
  awaitingApproval: "pending",
  settingUp: "pending",
  active: "success",
  paused: "orin",
  stopped: "silver",
  declined: "silver",
  finished: "silver",
  failed: "danger",
});
