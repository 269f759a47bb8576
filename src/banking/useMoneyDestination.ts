import { useQuery } from "@tanstack/react-query";
import { useBrand } from "@/kernel/brands/brand-service";
import type { Event } from "@/kernel/events/event";
import { useMayInBrand } from "@/kernel/roles/useMay";
import { useHasActiveAccount } from "./account/useBankingAccount";
import { paymentMethodsQuery } from "./payment-methods/payment-method-service";
import { hasBankAccount } from "./payout-details";

/** An event may be paid out to a bank account of its own. */
const hasOwnAccount = ({ flagPaymentDetails, bankingDetails = {} }: Event): boolean =>
  flagPaymentDetails ?? hasBankAccount(bankingDetails);

/**
 * Where the money from ticket sales goes, a brand's or those of one of its events; undefined while that isn't known.
 * "vault": the brand's own account here, which says it of each event. "none": the platform keeps it.
 */
export function useMoneyDestination(
  brandId: string,
  event?: Event,
): "method" | "vault" | "ownBank" | "bank" | "none" | undefined {
  const { data: methods } = useQuery(paymentMethodsQuery(brandId));
  const { data: brand } = useBrand(brandId);
  const maySeeVault = useMayInBrand(brandId, "brand.banking");
  const hasVault = useHasActiveAccount(maySeeVault && brand?.isBankingEnabled ? brandId : undefined);
  if (methods?.some(({ isEligible }) => isEligible)) return "method";
  if (hasVault) return "vault";
  if (hasVault === undefined || (brand?.isBankingEnabled && !maySeeVault)) return undefined;
  if (methods && event && hasOwnAccount(event)) return "ownBank";
  if (!methods || !brand) return undefined;
  return hasBankAccount(brand) ? "bank" : "none";
}
