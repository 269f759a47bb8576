/*
 * Offers a newcomer the ways to begin: registering as an organizer, going to the ticket site or
 * starting an event first. A claim code kept in the browser is exchanged for a visitor who isn't
 * signed in, and the loader stays until the outcome can be told above the cards. Somebody who is
 * signed in is sent on at once, unless there was a claim code that couldn't be used; then the page
 * stays and says so.
 */
import type { TFunction } from "i18next";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation } from "react-router";
import { appendAttributionToUrl, getSignupAttribution } from "@/kernel/acquisition/attribution";
import { isDesktop } from "@/kernel/desktop";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { sentenceGap } from "@/kit/values/sentences";
import { AuthLayout } from "../AuthLayout";
import { AuthLink } from "../page/AuthLink";
import { AuthNotice } from "../AuthNotice";
import { clearClaimCode, readClaimCode } from "../handoff/link-tokens";
import { readPostAuthNext, withPostAuthNext } from "../post-auth-next";
import { AlreadySetUp } from "../sign-up/AlreadySetUp";
import { useSignupEntry } from "../sign-up/useSignupEntry";
import { usePageTitle } from "../page/usePageTitle";
import { useTicketSite } from "../useTicketSite";
import { ActionLinkCard } from "./ActionLinkCard";
import { exchangeClaimWithRetry, exchangeVenueClaim, shortenVenueName, type ClaimExchangeOutcome } from "./venue-claim";

export function WelcomePage() {
  const { t } = useTranslation("auth");
  const { search, state } = useLocation();
  const referral = useSignupEntry();
  const isChecked = useSessionCheck();
  // An unreachable server counts as known, too. Otherwise the page would stay on the loader for as
  // long as the check can't finish.
  const isKnown = useAppSelector(({ auth }) => isChecked || auth.unreachable);
  const signedIn = useAppSelector(({ auth }) => !!auth.user);
  const ticketSite = useTicketSite();
  // Read once and kept, because the stored code is cleared along the way while the rendering still
  // has to know that there was one.
  const [code] = useState(readClaimCode);
  const [claim, setClaim] = useState<ClaimExchangeOutcome>();
  usePageTitle(t("welcome.pageTitle"));

  useEffect(() => {
    // The stored code is read again here, so a later run of the effect doesn't exchange a code
    // that has been cleared since.
    if (!isKnown || !code || !readClaimCode()) return;
    // A signed-in user's code is dropped without an exchange, and the warning below tells them.
    if (signedIn) clearClaimCode();
    else void exchangeClaimWithRetry(code, { exchange: exchangeVenueClaim }).then(setClaim);
  }, [isKnown, signedIn, code]);

  // A signed-in user with a code but no outcome stays for the warning. With an outcome, the
  // exchange came before the sign-in, and nothing is left to tell.
  if (signedIn && (!code || claim)) return <Navigate replace to={readPostAuthNext(search)} />;
  // The last condition ends the wait when no outcome will come: after a signed-in user's code was
  // cleared and they signed out, the effect exchanges nothing.
  if (!isKnown || (code && !signedIn && !claim && readClaimCode())) return <PreLoader />;

  const message = signedIn
    ? { iconName: "warning" as const, children: t("welcome.venueClaimSignedIn") }
    : claimMessage(claim, t);
  // Encoded, since a referral that contains "&" would otherwise end the parameter early.
  const start = referral ? `/registration?r=${encodeURIComponent(referral)}` : "/registration";
  return (
    <AuthLayout className="sign-up-layout" title={t("welcome.title")} subtitle={<AlreadySetUp />}>
      {message && <AuthNotice {...message} />}
      <div className="tw:flex tw:flex-col tw:gap-3 tw:md:flex-row">
        <ActionLinkCard
          href={withPostAuthNext(appendAttributionToUrl(start, getSignupAttribution({ state })), search)}
          title={t("newSignup.signUpAsOrganizer")}
          description={t("welcome.organizerDescription")}
          iconName="music"
        />
        {!isDesktop() && (
          <ActionLinkCard
            href={ticketSite}
            title={t("welcome.buyOrResellTitle")}
            description={t("welcome.buyOrResellDescription")}
            iconName="ticket-discount"
          />
        )}
      </div>
      <p className="tw:mt-1 tw:text-center tw:text-ink-soft">
        {t("welcome.startEventFirst")}
        {sentenceGap()}
        <AuthLink to={withPostAuthNext("/start", search)}>{t("welcome.startEventFirstAction")}</AuthLink>
      </p>
    </AuthLayout>
  );
}

function claimMessage(claim: ClaimExchangeOutcome | undefined, t: TFunction) {
  if (claim?.outcome === "failed") return { iconName: "warning" as const, children: t("welcome.venueClaimFailed") };
  // A spent code gets no message, just like a visit without any claim.
  if (claim?.outcome !== "claimed") return undefined;
  const venue = shortenVenueName(claim.venueName);
  return { children: venue ? t("welcome.venueClaim", { venue }) : t("welcome.venueClaimUnnamed") };
}
