/*
 * Starts the adding, resuming and viewing of provider accounts, and takes in the answer when the
 * user comes back from a hosted page. `add` first stores the wished nickname, then creates a
 * Xendit account, opens the embedded panel or leaves for Stripe's hosted onboarding. The row
 * handlers open the same panel, go back to the hosted page or open the provider's dashboard. The
 * panel's state is shared by all of these, so a return from outside can open it too.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { isDesktop } from "@/kernel/desktop";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { useOutsideConsent } from "@/kernel/useOutsideConsent";
import {
  BrandPaymentMethodService,
  isEmbeddedMethod,
  isXenditMethod,
  type BrandPaymentMethod,
  type ConnectLinkOptions,
} from "./payment-method-service";
import { forgetListedAccount } from "./connect/stripe-connect-service";
import {
  isStripeAccountId,
  stripeProblemKey,
  stripeSurfaceForTarget,
  type ConnectSurface,
} from "./connect/stripe-links";
import type { NewPaymentMethod } from "./method-dialogs";
import { useNewMethodNickname } from "./useNewMethodNickname";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * A provider that isn't listed, such as plain "stripe", gives `undefined`, and the link is then
 * asked for without a version.
 */
const ACCOUNT_VERSIONS: Record<string, ConnectLinkOptions["accountVersion"]> = {
  stripe_existing: "existing",
  stripe_full: "full",
};

/** Every way from the payments page to a provider, and back. */
export function usePaymentProviders(brandId: string, methods: BrandPaymentMethod[] | undefined) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod" });
  // `undefined` means that the panel is closed. An empty `accountId` means that onboarding starts
  // without an account that was begun before.
  const [embedded, setEmbedded] = useState<{ surface: ConnectSurface; accountId: string }>();
  const nextName = useNewMethodNickname(brandId, methods);
  useEffect(() => forgetListedAccount(brandId, methods ?? []), [brandId, methods]);

  const hosted = useOutsideConsent({
    // What is set here comes after the caller's options and so wins over them. The desktop
    // application sends a flag in place of a return address.
    address: (options: ConnectLinkOptions) =>
      BrandPaymentMethodService.getStripeConnectLink(brandId, {
        ...options,
        ...(isDesktop() ? { desktop: true } : { returnUrl: shareableAddressOf(`/brand/${brandId}/payments`) }),
      }),
    failure: t("stripeConnectFailedToast"),
    onFailure: nextName.giveUp,
    returns: ["stripe_connect", "stripe_account_id", "surface"],
    // A problem doesn't end the handler: a surface and an account named in the same return are
    // still opened.
    onReturn({ stripe_connect: outcome, stripe_account_id: accountId = "", surface: target }) {
      const problem = stripeProblemKey(outcome);
      if (problem) {
        notifyError(t(problem));
        nextName.giveUp();
      }
      if (outcome === "success") notifySuccess(t("stripeConnectedToast"));
      const surface = stripeSurfaceForTarget(target);
      // Both values come from outside, so the panel opens only for a known surface and a
      // well-formed account id.
      if (surface && isStripeAccountId(accountId)) setEmbedded({ surface, accountId });
    },
  });
  const createXenditAccount = useBrandWrite({
    brandId,
    write: (email: string, attempt) => BrandPaymentMethodService.createXenditAccount(brandId, email, attempt),
    refreshes: { brandId },
    success: t("xenditCreated"),
  });

  async function add({ provider, nickname, email }: NewPaymentMethod): Promise<void> {
    // An account that was begun is continued, so that closing the dialog never leaves a second one behind.
    const begun =
      provider === "stripe_embedded" ? methods?.find((one) => isEmbeddedMethod(one) && !one.isEligible) : undefined;
    // Must come before the branches, since the hosted one may leave the page. With methods 1 and 2
    // listed and 2 begun, the name goes to 2, or to a newcomer 3 that has no nickname, but not to
    // 1.
    nextName.keep(nickname, begun);
    if (provider === "xendit")
      await createXenditAccount(email.trim()).catch((failure: unknown) => {
        // The failure is passed along because a lost answer keeps the name waiting. It is thrown
        // again so that the caller of `add` hears of it as well.
        nextName.giveUp(failure);
        throw failure;
      });
    else if (provider === "stripe_embedded")
      setEmbedded({ surface: "onboarding", accountId: begun?.providerAccountRef ?? "" });
    else hosted.leave({ accountVersion: ACCOUNT_VERSIONS[provider], createNew: true });
  }

  const show = (surface: ConnectSurface) => (method: BrandPaymentMethod) =>
    setEmbedded({ surface, accountId: method.providerAccountRef });
  // Xendit has one address for both pages. For Stripe the account reference is encoded to stay a
  // single part of the path, as in `/acct_1Ab/settings`.
  const visit = (page: "dashboard" | "settings") => (method: BrandPaymentMethod) => {
    const atStripe = `${appConfig.STRIPE_DASHBOARD_URL}/${encodeURIComponent(method.providerAccountRef)}/${page}`;
    window.open(isXenditMethod(method) ? appConfig.XENDIT_DASHBOARD_URL : atStripe, "_blank", "noopener");
  };

  return {
    add,
    isLeaving: hosted.isLeaving,
    embedded,
    closeEmbedded: () => setEmbedded(undefined),
    handlers: {
      onResumeEmbedded: show("onboarding"),
      onResumeLegacy: (method: BrandPaymentMethod) => hosted.leave({ connectedAccountId: method.providerAccountRef }),
      onViewFinances: show("finances"),
      onViewPayments: show("payments"),
      onManageEmbedded: show("manage"),
      onViewAtProvider: visit("dashboard"),
      onManageAtProvider: visit("settings"),
    },
  };
}
