/*
 * Follows a Stripe onboarding that happens in another window. `connect` drops old results, opens
 * the link and marks the user as gone, which starts the waiting. While that lasts, a timer and the
 * `storage` event both call `look`, which either keeps a refusal or fetches the payment data
 * again. Waiting ends once the caller passes `isConnected` as true or a refusal is kept.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useAttempt } from "@/auth/useAttempt";
import { takeAccountLinkResult, takeStripeOutcome } from "@/auth/account-link";
import { openTab } from "@/kernel/open-tab";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { BrandPaymentMethodService } from "../payment-methods/payment-method-service";
import { stripeProblemKey } from "../payment-methods/connect/stripe-links";

const ASK_EVERY_MS = 3000;
const WINDOW = "width=560,height=760";

/** Sends the organiser to the provider in a window of its own, and asks for the payment data until they are connected. */
export function useStripeConnection(brandId: string, isConnected: boolean, fetchPaymentData: () => unknown) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod" });
  const { run, isRunning, failure } = useAttempt();
  const [hasLeft, setHasLeft] = useState(false);
  const [refusal, setRefusal] = useState<string>();
  const isWaiting = hasLeft && !isConnected && !refusal;

  // As an effect event it sees the latest `fetchPaymentData` without being a dependency; otherwise
  // a new function on each render would restart the timer.
  const look = useEffectEvent(() => {
    const { errorMessage } = takeAccountLinkResult();
    const problem = stripeProblemKey(takeStripeOutcome());
    if (errorMessage) setRefusal(errorMessage);
    else if (problem) setRefusal(t(problem));
    else fetchPaymentData();
  });
  useEffect(() => {
    if (!isWaiting) return undefined;
    const hear = () => look();
    // In the desktop application the provider opens in another browser, whose storage this page never hears of.
    const timer = setInterval(hear, ASK_EVERY_MS);
    // Browsers fire this for changes made by other windows of the same origin, so a result stored
    // there is noticed before the next tick.
    window.addEventListener("storage", hear);
    return () => {
      clearInterval(timer);
      window.removeEventListener("storage", hear);
    };
  }, [isWaiting]);

  async function connect(): Promise<void> {
    // Called only to clear what an earlier attempt left, which the first look would otherwise take
    // for a refusal of this one.
    takeAccountLinkResult();
    takeStripeOutcome();
    setRefusal(undefined);
    const returnUrl = shareableAddressOf("/account-link/callback");
    await openTab(() => BrandPaymentMethodService.getStripeConnectLink(brandId, { returnUrl }), WINDOW);
    // Comes after the wait for `openTab`, so an attempt that throws there doesn't start the
    // asking.
    setHasLeft(true);
  }

  return { connect: () => void run(connect), isOpening: isRunning, isWaiting, failure: failure ?? refusal };
}
