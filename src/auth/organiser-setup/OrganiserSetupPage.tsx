/*
 * Lets an organiser review a prepared set-up and take it over with their account. The page waits
 * for the session to be known, reads the link's token kept for this set-up, and fetches the set-up
 * with it; Review then shows the result. What Review offers depends on who is there: the intended
 * account can move the draft and continue, another account can switch, and a visitor can sign up
 * or sign in. Moving and completing share one attempt, and switching accounts is refused while it
 * runs.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate, useParams } from "react-router";
import { isPassingFailure, ShownFailure } from "@/kernel/api/failures";
import { FETCH_BRANDS } from "@/kernel/brands/brand-actions";
import { sanitizeNext } from "@/kernel/session/next-path";
import { SessionPending } from "@/kernel/session/SessionPending";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { organiserSetupWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthLink } from "../page/AuthLink";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { AuthProgress } from "../AuthProgress";
import { FactList } from "../FactList";
import { AuthButton } from "../AuthForm";
import { useAttempt } from "../useAttempt";
import { readHandoffValue, stripHandoffFromUrl } from "../handoff/setup-handoff";
import { buildSignInUrl } from "../post-auth-next";
import { useLinkCheck } from "../page/useLinkCheck";
import { WayOn } from "../WayOn";
import type { OrganiserSetup } from "./organiser-setup";
import { OrganiserSetupDraftCard } from "./OrganiserSetupDraftCard";
import { OrganiserSetupLayout } from "./OrganiserSetupLayout";
import { completeOrganiserSetup, fetchOrganiserSetup, moveSetupDraft, setupFailureKey } from "./setup-service";
import { setupPathOf, signUpForSetupPath, useOrganiserSetupAccountSwitch } from "./useOrganiserSetupAccountSwitch";

export function OrganiserSetupPage() {
  const { t } = useTranslation("auth");
  const { onboardingId = "" } = useParams();
  const isKnown = useSessionCheck();
  const userId = useAppSelector((state) => state.auth.user?.id);
  // A missing token becomes an empty string, which keeps the check from being enabled and leads to
  // the "expired" text.
  const handoff = readHandoffValue(onboardingId, "handoff") ?? "";
  // The answer says whether somebody else is signed in, so it holds for one user only. With the
  // user's id in the key, a change of account makes it a different check.
  const check = useLinkCheck(isKnown && !!handoff && `${onboardingId} ${userId}`, () =>
    fetchOrganiserSetup(onboardingId, handoff),
  );

  function body(): ReactNode {
    // The token is tested first because without one no check is made, and there is nothing to wait
    // for.
    if (handoff && check.isPending) return <AuthProgress>{t("organiserSetup.checking")}</AuthProgress>;
    if (check.data) return <Review onboardingId={onboardingId} handoff={handoff} setup={check.data} />;
    return (
      <>
        <AuthLayoutWarning>{t(handoff ? setupFailureKey(check.failure) : "organiserSetup.expired")}</AuthLayoutWarning>
        <WayOn onRetry={!!handoff && isPassingFailure(check.failure) && check.retry} />
      </>
    );
  }

  return isKnown ? <OrganiserSetupLayout>{body()}</OrganiserSetupLayout> : <SessionPending />;
}

function Review({ onboardingId, handoff, setup }: { onboardingId: string; handoff: string; setup: OrganiserSetup }) {
  const { t } = useTranslation("auth");
  const navigate = useNavigate();
  const user = useAppSelector((state) => state.auth.user);
  // Starts from the checked set-up and is replaced by the draft that a move returns, so the card
  // changes without a second check. The other facts stay as they were checked.
  const [draft, setDraft] = useState(setup.draft);
  const { run, isRunning, failure } = useAttempt();
  // The last argument refuses a switch while a move or the completion runs. It is needed because
  // the small switch button below is disabled only by the switch itself.
  const account = useOrganiserSetupAccountSwitch(onboardingId, !!user, navigate, () => isRunning);
  // Both halves count: isOtherAccount speaks of somebody else being signed in, so on its own it
  // doesn't show that anybody is.
  const isTheirs = !!user && !setup.isOtherAccount;
  useWalkthrough(organiserSetupWalkthrough, { enabled: isTheirs });

  // Makes a click handler of some work. A failure is turned into a ShownFailure with the set-up's
  // own text before run receives it: a 409, for example, is explained by
  // "organiserSetup.alreadyUsed".
  const attempt = (work: () => Promise<unknown>) => () =>
    void run(() => work().catch((cause: unknown) => Promise.reject(new ShownFailure(t(setupFailureKey(cause))))));

  const move = attempt(async () => setDraft((await moveSetupDraft(onboardingId, handoff)).draft));
  const complete = attempt(async () => {
    const { nextPath } = await completeOrganiserSetup(onboardingId, handoff);
    // Not awaited, so leaving the page doesn't wait for the list of brands.
    void FETCH_BRANDS();
    // The handoff is stripped first, so that sanitizeNext judges the very path that is navigated
    // to. If it yields none, the person goes to "/".
    await navigate(sanitizeNext(stripHandoffFromUrl(nextPath)) ?? "/");
  });
  const switchAccount = () => void account.switchAccount();

  // A failed switch takes the place of an earlier failure of moving or completing; one warning
  // shows at a time.
  const problem = account.failed ? t("organiserSetup.switchFailed") : failure;
  return (
    <>
      <FactList
        facts={[
          [t("organiserSetup.brand"), setup.brandName],
          [t("organiserSetup.account"), isTheirs ? undefined : setup.email],
          [t("organiserSetup.signedInAs"), user?.email],
        ]}
      />
      <OrganiserSetupDraftCard draft={draft} busy={isRunning || account.switching} move={isTheirs ? move : undefined} />
      {problem && <AuthLayoutWarning>{problem}</AuthLayoutWarning>}
      {isTheirs && (
        <>
          <AuthButton data-walkthrough="organiser-setup-continue" isLoading={isRunning} onClick={complete}>
            {t("organiserSetup.continue")}
          </AuthButton>
          <AuthLinkButton className="tw:self-center tw:text-sm" disabled={account.switching} onClick={switchAccount}>
            {t("organiserSetup.switchAccount")}
          </AuthLinkButton>
        </>
      )}
      {user && !isTheirs && (
        <>
          <AuthNotice iconName="warning">
            {t("organiserSetup.wrongAccount")} {!account.canReturn && t("organiserSetup.reopenLink")}
          </AuthNotice>
          <AuthButton isLoading={account.switching} onClick={switchAccount}>
            {t("organiserSetup.switchAccount")}
          </AuthButton>
        </>
      )}
      {!user && (
        <>
          <AuthButton as={Link} to={signUpForSetupPath(onboardingId)}>
            {t("organiserSetup.createAccount")}
          </AuthButton>
          <AuthLink className="tw:self-center tw:text-sm" to={buildSignInUrl({ returnTo: setupPathOf(onboardingId) })}>
            {t("organiserSetup.haveAccount")}
          </AuthLink>
        </>
      )}
    </>
  );
}
