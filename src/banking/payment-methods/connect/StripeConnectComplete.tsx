/*
 * Receives the user after Stripe's hosted onboarding and shows how it went. The address alone
 * decides the path: a return meant for the desktop app is passed on to it, any other is handled
 * here with a session. The second path loads the brand's methods afresh and offers either to
 * create an event or to go back to the payment methods.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { Link, useParams, useSearchParams } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { AuthNotice } from "@/auth/AuthNotice";
import { useBrand } from "@/kernel/brands/brand-service";
import { withSession } from "@/kernel/session/withSession";
import { Button } from "@/kit/actions/Button";
import { browserStorage } from "@/kit/browser/stored";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { isStripeMethod, paymentMethodsQuery } from "../payment-method-service";
import { stripeProblemKey } from "./stripe-links";

/**
 * Both screens and the choice between them read the address through this hook, so they agree on
 * the brand and the outcome.
 */
function useReturn() {
  const { id: brandId = "" } = useParams();
  const [query] = useSearchParams();
  const outcome = query.get("stripe_connect");
  return { brandId, outcome, problem: stripeProblemKey(outcome), isForDesktop: query.get("source") === "desktop" };
}

/** The system's browser has no session, so this step asks the server nothing. */
function BackToDesktop() {
  const { t } = useTranslation("brands", { keyPrefix: "stripeConnectComplete" });
  const { brandId, outcome, problem } = useReturn();
  // The outcome is passed on only if it names a problem. Brand "b1" without one gives an address
  // ending in brand/b1/stripe-connect-complete, with no query.
  const query = problem ? `?stripe_connect=${outcome}` : "";
  const address = `ze-rariravo://brand/${encodeURIComponent(brandId)}/stripe-connect-complete${query}`;
  // Tries to open the app at once. The button below has the same address, for a browser that
  // doesn't follow without a click.
  useEffect(() => location.assign(address), [address]);
  return (
    <AuthLayout title={t("backToApp")} subtitle={t("backToAppHint")}>
      <Button as="a" href={address}>
        {t("openApp")}
      </Button>
    </AuthLayout>
  );
}

const Outcome = withSession(function Outcome() {
  const { t } = useTranslation("brands");
  const { brandId, problem } = useReturn();
  const displayName = useBrand(brandId).data?.displayName;
  // With no stale time the list is fetched again on mount even if a recent one is cached, since
  // that one may date from before the onboarding. LoadState below gets no data until this fetch is
  // done, nor after an error, so an old list can't decide what is shown.
  const methods = useQuery({ ...paymentMethodsQuery(brandId), staleTime: 0 });
  // A problem in the address outweighs the list. Otherwise one eligible Stripe method is enough,
  // whichever account it belongs to.
  const isConnected = !problem && !!methods.data?.some((method) => isStripeMethod(method) && method.isEligible);
  useEffect(() => {
    if (isConnected) browserStorage.write("stripe-connected", "true");
  }, [isConnected]);

  // The name is left out until the brand has loaded; URLSearchParams would turn undefined into the
  // text "undefined".
  const newEvent = new URLSearchParams({ brandId, ...(displayName && { displayName }) });
  return (
    <AuthLayout title={t("stripeConnectComplete.title")}>
      <LoadState of={{ ...methods, data: methods.isFetchedAfterMount && !methods.isError ? methods.data : undefined }}>
        {() =>
          isConnected ? (
            <>
              <AuthNotice>{t("stripeConnectComplete.successMessage")}</AuthNotice>
              <Button as={Link} to={`/events/new?${newEvent}`}>
                {t("stripeConnectComplete.createEventNow")}
              </Button>
            </>
          ) : (
            <>
              <Callout iconName="warning">
                {t(problem ? `paymentMethod.${problem}` : "stripeConnectComplete.notConnected")}
              </Callout>
              <Button as={Link} to={`/brand/${brandId}/payments`}>
                {t("paymentMethod.managePaymentMethods")}
              </Button>
            </>
          )
        }
      </LoadState>
      <Button as={Link} to={`/brand/${brandId}`} variant="tertiary">
        {t("stripeConnectComplete.viewBrandDetails")}
      </Button>
    </AuthLayout>
  );
});

/** Where Stripe's hosted onboarding ends. */
export const StripeConnectComplete = () => (useReturn().isForDesktop ? <BackToDesktop /> : <Outcome />);
