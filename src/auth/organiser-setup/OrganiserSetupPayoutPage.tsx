/*
 * Takes an organiser on to the payout step of their set-up. Once the session is known, the payout
 * token kept for this set-up is exchanged for the next path and, where sent, a brand id. The
 * person then continues by a button, which remembers the brand before navigating. Without a token
 * the link counts as expired; after a failure the page offers signing in for a 401 and another try
 * for the rest.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation, useNavigate, useParams } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { sanitizeNext } from "@/kernel/session/next-path";
import { SessionPending } from "@/kernel/session/SessionPending";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthNotice } from "../AuthNotice";
import { AuthProgress } from "../AuthProgress";
import { AuthButton } from "../AuthForm";
import { readHandoffValue } from "../handoff/setup-handoff";
import { buildSignInUrl } from "../post-auth-next";
import { rememberSignupBrand } from "../sign-up/signup-progress";
import { useLinkCheck } from "../page/useLinkCheck";
import { WayOn } from "../WayOn";
import { OrganiserSetupLayout } from "./OrganiserSetupLayout";
import { fetchPayoutContinuation, setupFailureKey } from "./setup-service";

export function OrganiserSetupPayoutPage() {
  const { t } = useTranslation("auth");
  const { onboardingId = "" } = useParams();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const isKnown = useSessionCheck();
  const userId = useAppSelector((state) => state.auth.user?.id);
  const payout = readHandoffValue(onboardingId, "payout") ?? "";
  // The user's id is in the key as well as in the request, so an answer fetched for one account
  // isn't filed under another's key.
  const { data, failure, isPending, retry } = useLinkCheck(isKnown && !!payout && `${onboardingId} ${userId}`, () =>
    fetchPayoutContinuation(onboardingId, userId, payout),
  );

  function goOn(path: string): void {
    // The answer may come without a brand id. Then nothing is remembered, and the navigation state
    // carries undefined.
    const brandId = data?.brandId;
    if (brandId) rememberSignupBrand(brandId);
    // Whoever comes back to the step after another set-up in this tab finds its own brand there.
    void navigate(path, { state: { brandId } });
  }

  function body(): ReactNode {
    // This comes before the pending state because no request is made without a token. WayOn gets
    // no retry here, as trying again would lack the token too.
    if (!payout)
      return (
        <>
          <AuthLayoutWarning>{t("organiserSetup.expired")}</AuthLayoutWarning>
          <WayOn />
        </>
      );
    if (isPending) return <AuthProgress>{t("organiserSetup.loading")}</AuthProgress>;
    // Until data has arrived there is no path, so a failed request and an answer whose path is
    // refused both end at the warning below.
    const nextPath = sanitizeNext(data?.nextPath);
    if (nextPath)
      return (
        <>
          <AuthNotice>{t("organiserSetup.payoutContinue")}</AuthNotice>
          <AuthButton onClick={() => goOn(nextPath)}>{t("organiserSetup.continue")}</AuthButton>
        </>
      );
    return (
      <>
        <AuthLayoutWarning>{t(setupFailureKey(failure))}</AuthLayoutWarning>
        {failureStatus(failure) === 401 ? (
          <AuthButton as={Link} to={buildSignInUrl({ returnTo: pathname })}>
            {t("signIn")}
          </AuthButton>
        ) : (
          <AuthButton onClick={retry}>{t("organiserSetup.tryAgain")}</AuthButton>
        )}
      </>
    );
  }

  return isKnown ? <OrganiserSetupLayout>{body()}</OrganiserSetupLayout> : <SessionPending />;
}
