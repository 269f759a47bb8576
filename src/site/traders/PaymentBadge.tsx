/*
 * Shows a payment status as a badge with translated text.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";

export const PaymentBadge = ({ payment }: { payment: string }) => (
  <StatusBadge status={payment} texts="eventVendors:payment" />
);
