import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useVendorLabels } from "../useTraderLabels";

const LOOKS = { unpaid: "pending", part_paid: "pending" } as const;

export function PaymentBadge({ payment }: { payment: string }) {
  const { paymentLabel } = useVendorLabels();
  return <StatusBadge status={payment} text={paymentLabel(payment)} exceptions={LOOKS} />;
}
