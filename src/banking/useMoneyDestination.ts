import { useQuery } from "@tanstack/react-query";
import { useBrand } from "@/kernel/brands/brand-service";
import type { Event } from "@/kernel/events/event";
import { paymentMethodsQuery } from "./payment-methods/payment-method-service";
import { hasBankAccount } from "./payout-details";

/** An event may be paid out to a bank account of its own. */
const hasOwnAccount = ({ flagPaymentDetails, bankingDetails = {} }: Event): boolean =>
  flagPaymentDetails ?? hasBankAccount(bankingDetails);

/**
 * Where the money from ticket sales goes, a brand's or those of one of its events; undefined while that isn't known.
 * "none": the platform keeps it.
 */
export function useMoneyDestination(
  brandId: string,
  event?: Event,
): "method" | "ownBank" | "bank" | "none" | undefined {
  const { data: methods } = useQuery(paymentMethodsQuery(brandId));
  const { data: brand } = useBrand(brandId);
  if (methods?.some(({ isEligible }) => isEligible)) return "method";
  if (methods && event && hasOwnAccount(event)) return "ownBank";
  if (!methods || !brand) return undefined;
  return hasBankAccount(brand) ? "bank" : "none";
}
