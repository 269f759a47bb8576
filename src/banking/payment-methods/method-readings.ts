/*
 * Turns a payment method's record into what the screens show: a provider's name, a display name,
 * an account line and whether it can be selected.
 */
import { isStripeMethod, isXenditMethod, type BrandPaymentMethod } from "./payment-method-service";

/**
 * Variants such as "stripe_full" read as "Stripe"; an unknown provider is returned unchanged.
 */
export function paymentProviderLabel(provider: string): string {
  if (isStripeMethod({ provider })) return "Stripe";
  return isXenditMethod({ provider }) ? "Xendit" : provider;
}

export const paymentMethodDisplayName = ({ nickname, provider }: BrandPaymentMethod): string =>
  nickname || paymentProviderLabel(provider);

/** The provider and the account at it; empty where neither is known. */
export const paymentMethodAccount = ({ provider, providerAccountRef, apiCode }: BrandPaymentMethod): string =>
  [paymentProviderLabel(provider), providerAccountRef || apiCode].filter(Boolean).join(" - ");

export const isPaymentMethodSelectable = ({ isEligible }: BrandPaymentMethod): boolean => isEligible;
