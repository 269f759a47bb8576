import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useVendorLabels } from "../useTraderLabels";

export function PaymentBadge({ payment }: { payment: string }) {
  const { paymentLabel } = useVendorLabels();
  return <StatusBadge status={payment} text={paymentLabel(payment)} />;
}
