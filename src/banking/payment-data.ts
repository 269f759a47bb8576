/*
 * Sums up a brand's payment methods as two yes-or-no answers, on top of the payment methods query.
 */
import { useQuery } from "@tanstack/react-query";
import { isStripeMethod, paymentMethodsQuery, type BrandPaymentMethod } from "./payment-methods/payment-method-service";

export interface BrandPaymentData {
  isStripeConnected: boolean;
  /** Through any provider. */
  canTakePayments: boolean;
}

function paymentDataOf(methods: BrandPaymentMethod[]): BrandPaymentData {
  // Methods that aren't eligible count for neither answer.
  const usable = methods.filter(({ isEligible }) => isEligible);
  return { isStripeConnected: usable.some(isStripeMethod), canTakePayments: usable.length > 0 };
}

/**
 * Without a brand id nothing is fetched, and data stays undefined.
 */
export const useBrandPaymentData = (brandId: string | undefined) =>
  useQuery({ ...paymentMethodsQuery(brandId ?? ""), select: paymentDataOf, enabled: !!brandId });
