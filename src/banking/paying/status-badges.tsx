import { StatusBadge, type StatusLooks } from "@/kit/badges/StatusBadge";

const badgeOf = (texts: string, exceptions?: StatusLooks) =>
  function PaymentStatusBadge({ status }: { status: string }) {
    return <StatusBadge status={status} texts={texts} exceptions={exceptions} />;
  };

/** A batch that is ready still has to be sent. */
export const PayoutBatchStatusBadge = badgeOf("vaultPayments:status", { ready: "orin", partly_paid: "danger" });
export const PayoutItemStatusBadge = badgeOf("vaultPayments:itemStatus");
/** What is sent hasn't arrived yet, and what was called off never will. */
export const TransferStatusBadge = badgeOf("banking:transfers.status", {
  sent: "pending",
  created: "pending",
  scheduled: "pending",
  cancelled: "danger",
});
export const RecurringStatusBadge = badgeOf("vaultPayments:recurring.status");
