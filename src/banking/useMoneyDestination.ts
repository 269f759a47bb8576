import { useQuery } from "@tanstack/react-query";
import { useBrand } from "@/kernel/brands/brand-service";
import { paymentMethodsQuery } from "./payment-methods/payment-method-service";
import { hasBankAccount } from "./payout-details";

/** Where the money from a brand's ticket sales goes; undefined while that isn't known. "none": the platform keeps it. */
export function useMoneyDestination(brandId: string): "method" | "bank" | "none" | undefined {
  const { data: methods } = useQuery(paymentMethodsQuery(brandId));
  const { data: brand } = useBrand(brandId);
  if (methods?.some(({ isEligible }) => isEligible)) return "method";
  if (!methods || !brand) return undefined;
  return hasBankAccount(brand) ? "bank" : "none";
}
