/*
 * Takes somebody who opened an invitation link from the token in the query to membership, or tells
 * them why that can't be. The session is settled first, then the invitation is checked, and only
 * an open invitation goes on to the inner component, which picks a step from the signed-in user,
 * the invitation and any address typed so far. Each way of joining ends in the same accept
 * function, held by the outer page; its refusal comes back there and replaces the open invitation
 * with a warning.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation, useNavigate } from "react-router";
import { failureMessage, isPassingFailure } from "@/kernel/api/failures";
import { useDocumentTitle } from "@/kernel/document-title";
import { SessionPending } from "@/kernel/session/SessionPending";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { showToast } from "@/kit/popups/toast";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthLink } from "../page/AuthLink";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { AuthProgress } from "../AuthProgress";
import { AuthButton } from "../AuthForm";
import { useAttempt } from "../useAttempt";
import { signInUrlForLocation } from "../post-auth-next";
import { countryCodeOf } from "@/kit/values/country-table";
import { useSignOut } from "../useSignOut";
import { WayOn } from "../WayOn";
import { firstInvitationStep, resolveInvitationType, type InvitationStep, type InvitationType } from "./invitation";
import { isExistingCustomer } from "./invitation-actions";
import { InvitedAccountForm, InvitedAddressForm } from "./InvitedPersonForms";
import { OtherAccountChoice } from "./OtherAccountChoice";
import { useAcceptInvitation } from "./useAcceptInvitation";
import { useInvitationCheck } from "./useInvitationCheck";

export function ConfirmTeamInvitationPage() {
  const { t } = useTranslation("auth");
  const { search } = useLocation();
  const token = new URLSearchParams(search).get("token") ?? "";
  const isKnown = useSessionCheck();
  const { accept, refusal, isLeaving } = useAcceptInvitation(token);
  // The check is enabled only once the session is known, and turned off again while the page is
  // leaving.
  const { data: check, failure, isPending, retry } = useInvitationCheck(search, isKnown && !isLeaving);
  useDocumentTitle(t("confirmInvitationPage.title"));

  function body(): ReactNode {
    // Leaving is tested before pending, so the joining text stays whatever the disabled check
    // reports.
    if (isLeaving) return <AuthProgress>{t("confirmInvitationPage.joining")}</AuthProgress>;
    if (isPending) return <AuthProgress>{t("confirmInvitationPage.checking")}</AuthProgress>;
    const status = check?.invitation?.status;
    // Only accepted and disabled count as closed here. Any other status, a missing one included,
    // still opens the invitation, unless accepting it has been refused.
    if (check && !refusal && status !== "accepted" && status !== "disabled")
      return <OpenInvitation check={check} type={resolveInvitationType(token, check)} accept={accept} />;
    const problem = check
      ? t("confirmInvitationPage.invitationDisabled")
      : failureMessage(failure, t("confirmInvitationPage.tokenInvalid"));
    // An accepted invitation gets a plain notice even if there is a refusal; otherwise a refusal
    // goes before the general problem. Trying again is offered only when no check was loaded and
    // the failure is a passing one.
    return (
      <>
        {status === "accepted" ? (
          <AuthNotice>{t("confirmInvitationPage.alreadyAccepted")}</AuthNotice>
        ) : (
          <AuthLayoutWarning>{refusal ?? problem}</AuthLayoutWarning>
        )}
        <WayOn onRetry={!check && isPassingFailure(failure) && retry} />
      </>
    );
  }

  // This return has to stay below the hooks, since React needs them called in the same order on
  // each render.
  if (!isKnown) return <SessionPending />;
  const name = check?.invitation?.resourceName;
  return (
    <AuthLayout
      className="sign-up-layout tw:[--auth-width:520px]!"
      title={name ? t("confirmInvitationPage.titleNamed", { name }) : t("confirmInvitationPage.title")}
      subtitle={name && t("confirmInvitationPage.subtitle")}
    >
      {body()}
    </AuthLayout>
  );
}

interface OpenInvitationProps {
  check: NonNullable<ReturnType<typeof useInvitationCheck>["data"]>;
  type: InvitationType;
  accept: ReturnType<typeof useAcceptInvitation>["accept"];
}

/**
 * With a user the choice is between accepting and the other-account question; without one it is
 * the address form, the sign-in hint or the new account form. Both halves read the same step.
 */
function OpenInvitation({ check, type, accept }: OpenInvitationProps) {
  const { t } = useTranslation("auth");
  const signInUrl = signInUrlForLocation(useLocation());
  const navigate = useNavigate();
  const signOut = useSignOut();
  const user = useAppSelector((state) => state.auth.user);
  const joining = useAttempt(t("confirmInvitationPage.failed"));
  // Signing out has an attempt of its own, so its progress doesn't show as joining. It has no
  // failure text because switchAccount reports a failed sign-out by a toast.
  const switching = useAttempt();
  const [typed, setTyped] = useState<{ email: string; step?: InvitationStep }>({ email: "" });
  const { isNewCustomer, isReserved, extraFields, invitation } = check;
  const isEmailMismatch = !!invitation?.isEmailMismatch;
  // Until a look-up sets a step, it is worked out again on each render, so it follows the user
  // when somebody signs out on this page.
  const step =
    typed.step ?? firstInvitationStep({ type, isSignedIn: !!user, isNewCustomer, isEmailMismatch, isReserved });

  // An existing customer is sent to sign in after the sign-out. A new customer stays, and the page
  // goes on with the signed-out steps.
  async function switchAccount(): Promise<void> {
    if (!(await signOut())) showToast(t("confirmInvitationPage.signOutFailed"), "error");
    else if (!isNewCustomer) await navigate(signInUrl);
  }

  // The address and its step are set together, after the answer, so the step can't belong to
  // another address. If the look-up fails, the earlier state stays.
  async function lookUp(email: string): Promise<void> {
    setTyped({ email, step: (await isExistingCustomer(email)) ? "sign-in" : "sign-up" });
  }

  const footnote = "tw:self-center tw:text-sm";
  // Dropping the step but keeping the address returns to the first step with the form filled in.
  // Before any look-up this is undefined, which the account form below relies on.
  const anotherAddress = typed.step && (
    <AuthLinkButton className={footnote} onClick={() => setTyped({ email: typed.email })}>
      {t("confirmInvitationPage.anotherAddress")}
    </AuthLinkButton>
  );

  if (user) {
    const { firstName, lastName, email } = user;
    const joinDirectly = () => accept("direct", { country: null });
    // Only a generic invitation sends the user's own name and address along; for other types the
    // type sent is "direct", not the resolved one.
    const join = type === "generic" ? () => accept(type, { firstName, lastName, email, country: 1 }) : joinDirectly;
    return (
      <>
        {joining.failure && <AuthLayoutWarning>{joining.failure}</AuthLayoutWarning>}
        {step === "accept" ? (
          <>
            <p className="tw:text-center tw:text-ink-soft">{t("confirmInvitationPage.signedInAs", { email })}</p>
            <AuthButton isLoading={joining.isRunning} onClick={() => void joining.run(join)}>
              {t("confirmInvitationPage.accept")}
            </AuthButton>
            <AuthLinkButton
              className={footnote}
              disabled={switching.isRunning}
              onClick={() => void switching.run(switchAccount)}
            >
              {t("confirmInvitationPage.switchAccount")}
            </AuthLinkButton>
          </>
        ) : (
          <OtherAccountChoice
            isRestricted={step === "restricted"}
            invitationEmail={invitation?.email}
            currentEmail={email.toLowerCase()}
            isSigningOut={switching.isRunning}
            isJoining={joining.isRunning}
            onSwitch={() => void switching.run(switchAccount)}
            onJoin={() => void joining.run(joinDirectly)}
          />
        )}
      </>
    );
  }

  if (step === "address") return <InvitedAddressForm email={typed.email} onSubmit={lookUp} />;
  // The address just looked up travels in the link's state, not in the URL.
  if (step === "sign-in")
    return (
      <>
        <AuthNotice iconName="info">{t("confirmInvitationPage.hasAccount")}</AuthNotice>
        <AuthButton as={Link} to={signInUrl} state={{ email: typed.email }}>
          {t("confirmInvitationPage.signInToAccept")}
        </AuthButton>
        {anotherAddress}
      </>
    );
  // The remaining case, such as "sign-up" after a look-up. The address and country come after the
  // spread, so they replace what the form holds: an address never typed becomes undefined, and a
  // country without a code becomes null. The link at the foot leads back to the address form if
  // there was a look-up, and to signing in if not.
  return (
    <>
      <AuthNotice iconName="invitation">
        {t("confirmInvitationPage.accountFor", { email: typed.email || invitation?.email })}
      </AuthNotice>
      <InvitedAccountForm
        extraFields={extraFields}
        onSubmit={(values) =>
          accept(type, { ...values, email: typed.email || undefined, country: countryCodeOf(values.country) ?? null })
        }
      />
      {anotherAddress ?? (
        <AuthLink className={footnote} to={signInUrl}>
          {t("confirmInvitationPage.haveAccount")}
        </AuthLink>
      )}
    </>
  );
}
