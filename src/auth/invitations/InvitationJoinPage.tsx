/*
 * Shows an invitation to join and accepts it, either for the signed-in user or together with a new
 * account. The token comes from the query; the invitation is fetched with it, and the body then
 * moves from loading to a failure or the offer, and from the offer to the joined notice. Both ways
 * of accepting pass through one join function, whose result is the state that ends the offer. The
 * session must be known before any of this is drawn, because the offer depends on whether there is
 * a user.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation } from "react-router";
import { failureMessage, isPassingFailure } from "@/kernel/api/failures";
import { useDocumentTitle } from "@/kernel/document-title";
import { SessionPending } from "@/kernel/session/SessionPending";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { useAppSelector } from "@/kernel/store/store";
import { invitationJoinWalkthrough } from "@/kit/walkthrough/definitions/account";
import { showToast } from "@/kit/popups/toast";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { TextField } from "@/kit/form/TextField";
import { FieldRow } from "@/kit/form/Field";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthNotice } from "../AuthNotice";
import { AuthProgress } from "../AuthProgress";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthButton, AuthForm, AuthSubmit } from "../AuthForm";
import { EmailField, PasswordField } from "../fields";
import { emailProblem, MIN_PASSWORD_LENGTH } from "../rules";
import { buildSignInUrl } from "../post-auth-next";
import { useLinkCheck } from "../page/useLinkCheck";
import { useAttempt } from "../useAttempt";
import { useSignOut } from "../useSignOut";
import { WayOn } from "../WayOn";
import { acceptJoinInvitation, fetchJoinInvitation, type JoiningAccount, type JoinKind } from "./invitation-join";
import { InvitationJoinSummary } from "./InvitationJoinSummary";

/**
 * Each call makes a new component type. Call it once per kind outside rendering, since a new type
 * on each render would make React mount the page afresh and lose its state.
 */
export const invitationJoinPageOf = (kind: JoinKind) => () => <InvitationJoinPage kind={kind} />;

function InvitationJoinPage({ kind }: { kind: JoinKind }) {
  const { t } = useTranslation(["invitations", "auth"]);
  const { pathname, search } = useLocation();
  const token = new URLSearchParams(search).get("token") ?? "";
  const isKnown = useSessionCheck();
  const user = useAppSelector((state) => state.auth.user);
  // The fetch isn't held back for the session check; only the drawing waits for that.
  const { data: invitation, failure, isPending, retry } = useLinkCheck(token, () => fetchJoinInvitation(kind, token));
  const [joined, setJoined] = useState<Awaited<ReturnType<typeof acceptJoinInvitation>>>();
  const signOut = useSignOut();
  const switching = useAttempt();
  useDocumentTitle(t("join.title"));
  // The tour runs only while the offer is there: its marks sit on the summary and the submit
  // button, and both are gone once the visitor has joined.
  useWalkthrough(invitationJoinWalkthrough, { enabled: isKnown && !!invitation && !joined });

  // Nothing needs to follow a successful sign-out, because the body chooses by user: once the
  // store has none, the account form takes the place of the accept button.
  async function switchAccount(): Promise<void> {
    if (!(await signOut())) showToast(t("auth:confirmInvitationPage.signOutFailed"), "error");
  }

  // Called without an account for a signed-in user and with one for a newcomer. If accepting
  // fails, joined stays unset and the rejection reaches the form that submitted.
  const join = async (account?: JoiningAccount) => setJoined(await acceptJoinInvitation(kind, token, account));

  function body(): ReactNode {
    if (isPending) return <AuthProgress>{t("join.loading")}</AuthProgress>;
    // Only a passing failure shows its own message and a retry. Any other is put down to the link,
    // where trying again isn't offered.
    if (!invitation)
      return (
        <>
          <AuthLayoutWarning>
            {isPassingFailure(failure) ? failureMessage(failure) : t("join.invalid")}
          </AuthLayoutWarning>
          <WayOn onRetry={isPassingFailure(failure) && retry} />
        </>
      );
    // Comes after the invitation test because the notice needs its resource name. The link
    // replaces the history entry, so going back doesn't lead to an invitation already used.
    // Without a user it goes to signing in, with the joined address in the link's state.
    if (joined)
      return (
        <>
          <AuthNotice>
            <p>{t("join.joined", { name: invitation.resourceName })}</p>
            {joined.accountCreated && <p>{t("join.accountCreated", { email: joined.accountEmail })}</p>}
          </AuthNotice>
          <AuthButton as={Link} replace to={user ? "/" : "/signin"} state={{ email: joined.accountEmail }}>
            {t("join.continue")}
          </AuthButton>
        </>
      );
    // Just one of the two forms is drawn, so the mark for the tour's action is on the page once.
    // The sign-in link carries path and query as its return address; the query holds the token,
    // without which this page could not load the invitation again.
    return (
      <>
        <InvitationJoinSummary kind={kind} invitation={invitation} />
        {kind === "collective" && <p className="tw:text-ink-soft">{t("join.collectiveIsPaid")}</p>}
        {user ? (
          <AuthForm initialValues={{}} onSubmit={() => join()} failureText={t("join.failed")}>
            <p className="tw:text-ink-soft">{t("auth:confirmInvitationPage.signedInAs", { email: user.email })}</p>
            <AuthSubmit data-walkthrough="invitation-join-action">{t("join.accept")}</AuthSubmit>
            <AuthLinkButton
              className="tw:self-center tw:text-sm"
              disabled={switching.isRunning}
              onClick={() => void switching.run(switchAccount)}
            >
              {t("auth:confirmInvitationPage.switchAccount")}
            </AuthLinkButton>
          </AuthForm>
        ) : (
          <>
            <p className="tw:text-ink-soft">{t("join.signInFirst")}</p>
            <JoiningAccountForm asksAddress={!invitation.invitedEmail} onSubmit={join} />
            <AuthButton
              as={Link}
              variant="tertiary"
              className="tw:-mt-2"
              to={buildSignInUrl({ returnTo: pathname + search })}
            >
              {t("join.signIn")}
            </AuthButton>
          </>
        )}
      </>
    );
  }

  // Stays below the hooks, which must run on each render, the ones before the session is known
  // included.
  if (!isKnown) return <SessionPending />;
  return (
    <AuthLayout title={t("join.title")} subtitle={t("join.subtitle")}>
      {body()}
    </AuthLayout>
  );
}

/**
 * The keys have to match the name of each field. The email is present even when no field asks for
 * it, and then stays empty.
 */
const noAccount = { first_name: "", last_name: "", password: "", email: "" };

function JoiningAccountForm({
  asksAddress,
  onSubmit,
}: {
  /**
   * True when the invitation names no address, so the newcomer has to give one.
   */
  asksAddress: boolean;
  onSubmit: (account: JoiningAccount) => Promise<void>;
}) {
  const { t } = useTranslation(["invitations", "auth"]);
  const required = t("common:required");
  // Undefined means no problem. Names are judged without surrounding spaces, so "  " counts as
  // missing, while the password's length is counted as typed. The email is checked only when asked
  // for; otherwise its empty value would block the form with no field to correct.
  const validate = ({ first_name, last_name, password, email }: typeof noAccount) => ({
    first_name: first_name.trim() ? undefined : required,
    last_name: last_name.trim() ? undefined : required,
    email: asksAddress ? emailProblem(email, required, t("common:invalidEmail")) : undefined,
    password:
      password.length < MIN_PASSWORD_LENGTH ? t("auth:confirmInvitation.validation.passwordMinLength") : undefined,
  });
  return (
    <AuthForm initialValues={noAccount} validate={validate} onSubmit={onSubmit} failureText={t("join.failed")}>
      <FieldRow>
        <TextField required name="first_name" label={t("join.firstName")} autoComplete="given-name" />
        <TextField required name="last_name" label={t("join.lastName")} autoComplete="family-name" />
      </FieldRow>
      {asksAddress && <EmailField name="email" label={t("join.email")} />}
      <PasswordField name="password" label={t("join.password")} autoComplete="new-password" />
      <AuthSubmit data-walkthrough="invitation-join-action">{t("join.createAccount")}</AuthSubmit>
    </AuthForm>
  );
}
