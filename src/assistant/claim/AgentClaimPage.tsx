/*
 * Leads a user from an agent's link to an approval by code. The page waits for the session check
 * and then mounts the claim, which looks up the attempt named by the token. A chain of early
 * returns picks what to show, and the form is reached only by a pending attempt meant for this
 * user. Approving either sets `outcome`, which changes the whole view, or throws a failure for the
 * form to show. The order of the returns matters: an approval wins over a failure, and a failure
 * over the attempt's status.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation, useNavigate } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { AuthLayoutWarning } from "@/auth/AuthLayoutWarning";
import { AuthLinkButton } from "@/auth/AuthLinkButton";
import { AuthNotice } from "@/auth/AuthNotice";
import { AuthProgress } from "@/auth/AuthProgress";
import { FactList } from "@/auth/FactList";
import { buildSignInUrl } from "@/auth/post-auth-next";
import { useSignOut } from "@/auth/useSignOut";
import { WayOn } from "@/auth/WayOn";
import { failureStatus, ShownFailure } from "@/kernel/api/failures";
import { useDocumentTitle } from "@/kernel/document-title";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { agentClaimWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { agentIdentityService, type AgentClaimAttempt } from "../agent-identity-service";
import {
  claimMessageKey,
  CODE_LENGTH,
  isFinalClaimRefusal,
  isUserCode,
  isWrongCode,
  useSessionFingerprint,
} from "./claim";

/** Where an outside agent sends a user, who lets it act for them by typing the code that it shows. */
export function AgentClaimPage() {
  const { t } = useTranslation("agentAccess");
  // Without a token this is empty, which keeps the lookup from running and leads to a dead end.
  const token = new URLSearchParams(useLocation().search).get("token") ?? "";
  const isKnown = useSessionCheck();
  // Part of the claim's key, with the token: under another session or link the claim is mounted
  // anew, so no outcome or typed code is carried over.
  const fingerprint = useSessionFingerprint();
  useDocumentTitle(t("claim.title"));
  return (
    <AuthLayout title={t("claim.title")} subtitle={t("claim.subtitle")}>
      {isKnown ? (
        <Claim key={`${fingerprint} ${token}`} token={token} fingerprint={fingerprint} />
      ) : (
        <AuthProgress>{t("claim.checking")}</AuthProgress>
      )}
    </AuthLayout>
  );
}

function Claim({ token, fingerprint }: { token: string; fingerprint: string }) {
  const { t } = useTranslation("agentAccess");
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  const signOut = useSignOut();
  // Stays empty while the form can still be used. A wrong code or a passing failure isn't kept
  // here, since either would replace the form.
  const [outcome, setOutcome] = useState<{ isApproved?: true; refusal?: unknown }>({});
  // The answer depends on who asks, hence the fingerprint in the key. A failure is shown at once
  // instead of being retried, and nothing stays cached after the page is left.
  const lookup = useQuery({
    queryKey: ["agent-access", "attempt", fingerprint, token],
    queryFn: () => agentIdentityService.lookup(token),
    enabled: !!token,
    retry: false,
    gcTime: 0,
  });
  const attempt = lookup.data;
  // A refusal of the approval comes first. An error of the lookup counts only while there is no
  // attempt, so a refetch that fails after a first success doesn't take the form away.
  const failure = outcome.refusal ?? (attempt ? undefined : lookup.error);
  // The query is kept because it holds the token, without which the user would come back to a dead
  // end.
  const signInUrl = buildSignInUrl({ returnTo: pathname + search });
  const switchAccount = () => void signOut().then(() => navigate(signInUrl));

  // Ends in one of three ways: approved, refused for good, or thrown back to the form for another
  // try. After a 500, for instance, the form stays and shows the message.
  async function approve({ code }: { code: string }): Promise<void> {
    try {
      await agentIdentityService.approve(token, code);
      setOutcome({ isApproved: true });
    } catch (refusal) {
      // Leaves before the refetch, as a wrong code that can be corrected says nothing new about
      // the attempt.
      if (isWrongCode(refusal)) throw new ShownFailure(t("claim.codeWrong"), { field: "code" });
      // An approval whose answer was lost has gone through all the same.
      await lookup.refetch();
      // These end the form. If the refetch has found the attempt claimed by this user, the
      // approval is shown all the same, because it is checked before any failure.
      if (isFinalClaimRefusal(refusal) || failureStatus(refusal) === 401) setOutcome({ refusal });
      else throw new ShownFailure(t(claimMessageKey(refusal)));
    }
  }

  const deadEnd = (message: string, wayOn: ReactNode = <WayOn />) => (
    <>
      <AuthLayoutWarning>{message}</AuthLayoutWarning>
      {wayOn}
    </>
  );

  if (!token) return deadEnd(t("claim.noToken"));
  // Also true for a user who opens the link again after approving, and for an approval found by
  // the refetch.
  if (outcome.isApproved || attempt?.alreadyClaimedByYou)
    return (
      <>
        <AuthNotice>{t("claim.approved", { agent: attempt?.agentName || t("access.unnamed") })}</AuthNotice>
        <WayOn />
      </>
    );
  // Comes from the lookup or from an approval after the session has ended; the service turns off
  // the usual redirect for both.
  if (failureStatus(failure) === 401)
    return (
      <>
        <AuthNotice iconName="info">{t("claim.signInFirst")}</AuthNotice>
        <Button as={Link} to={signInUrl} fullWidth>
          {t("auth:signIn")}
        </Button>
      </>
    );
  // A retry is offered only where the refusal isn't final.
  if (failure)
    return deadEnd(t(claimMessageKey(failure)), <WayOn onRetry={!isFinalClaimRefusal(failure) && lookup.refetch} />);
  if (!attempt) return <AuthProgress>{t("claim.checking")}</AuthProgress>;
  // What this user has claimed was dealt with above, so "claimed" here means by somebody else; it
  // shares its text with "unavailable".
  if (attempt.status !== "pending")
    return deadEnd(t(attempt.status === "expired" ? "claim.expired" : "claim.noLongerValid"));
  if (!attempt.isForYou)
    return deadEnd(
      t("claim.notForYou", { email: attempt.maskedEmail }),
      <Button fullWidth onClick={switchAccount}>
        {t("claim.switchAccount")}
      </Button>,
    );
  return (
    <>
      <ClaimForm attempt={attempt} onApprove={approve} />
      <AuthLinkButton className="tw:self-center tw:text-sm" onClick={switchAccount}>
        {t("claim.switchAccount")}
      </AuthLinkButton>
    </>
  );
}

interface ClaimFormProps {
  attempt: AgentClaimAttempt;
  onApprove: (values: { code: string }) => Promise<void>;
}

/**
 * Typed codes are cleaned before the check: "012 345" and "012-345" both become "012345", and
 * full-width digits become plain ones.
 */
function ClaimForm({ attempt, onApprove }: ClaimFormProps) {
  const { t } = useTranslation("agentAccess");
  const format = useFormat();
  useWalkthrough(agentClaimWalkthrough);
  return (
    <Form draftName={false} initialValues={{ code: "" }} onSubmit={onApprove}>
      <div data-walkthrough="agent-claim-summary" className="tw:rounded-card tw:bg-canvas tw:p-4">
        <FactList
          facts={[
            [t("claim.agent"), attempt.agentName || t("access.unnamed")],
            [t("claim.account"), attempt.maskedEmail],
            [t("claim.expires"), format.momentClock(attempt.expiresAt, { fallback: "" })],
          ]}
        />
      </div>
      <div data-walkthrough="agent-claim-code">
        <TextField
          name="code"
          label={t("claim.code")}
          hint={t("claim.codeHint")}
          required={t("claim.codeInvalid")}
          check={(code) => !isUserCode(code) && t("claim.codeInvalid")}
          clean={(typed) => typed.normalize("NFKC").replaceAll(/[\s-]/g, "").slice(0, CODE_LENGTH)}
          inputMode="numeric"
          autoComplete="one-time-code"
          inputClassName="tw:font-mono tw:text-lg tw:tracking-[0.3em]"
          isFirst
        />
      </div>
      <FormFailure />
      <SubmitButton data-walkthrough="agent-claim-approve" fitContent={false} fullWidth>
        {t("claim.approve")}
      </SubmitButton>
    </Form>
  );
}
