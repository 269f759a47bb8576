/*
 * Leads a brand through claiming a venue, in a dialog. First a venue is picked; then a code is
 * sent to an email address at the venue's domain, the code is confirmed, the person's role is
 * recorded and the venue is linked to the brand. The outer component holds the picked venue, and
 * the inner one holds the progress, where each successful write moves on to the next step. Going
 * back to the picker drops that progress.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Form, FormFailure, SubmitButton, type FormProps } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FieldRow } from "@/kit/form/Field";
import { RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { EmptyState } from "@/kit/status/EmptyState";
import { claimPath, isAtDomain, managedVenuesPath, VenueClaimsApi } from "./venue-claims";
import type { ClaimCandidate, ClaimRole, SentCode } from "./venue-claims";
import { VenuePicker } from "./VenuePicker";

interface Props {
  brandId: string;
  brandName: string;
  onClose: () => void;
  /**
   * Called from the button on the last step, not as soon as the link succeeds, so the user can
   * first read the result or claim another venue.
   */
  onClaimed: (venueId: string) => void;
}

const useClaimTexts = () => useTranslation("venuePages", { keyPrefix: "claim" }).t;

/** Drawn only while it is open, so each opening starts afresh. */
export function VenueClaimDialog(props: Props) {
  const t = useClaimTexts();
  // Undefined shows the picker. Once a venue is picked, a click beside the dialog no longer closes
  // it, which protects a claim under way. Setting it back to undefined unmounts the claim along
  // with its progress.
  const [venue, setVenue] = useState<ClaimCandidate>();
  return (
    <BaseModal
      isOpen
      title={t("title", { brand: props.brandName })}
      shouldCloseOnOverlayClick={!venue}
      onClose={props.onClose}
    >
      {venue ? (
        <Claim {...props} venue={venue} pickAgain={() => setVenue(undefined)} />
      ) : (
        <VenuePicker brandId={props.brandId} onPick={setVenue} />
      )}
    </BaseModal>
  );
}

/**
 * Each step carries just what its own request needs, so a code can't be confirmed without the
 * email it went to, nor a role recorded without a token.
 */
type Progress =
  | { step: "email" | "done" }
  | { step: "code"; email: string; sent: SentCode }
  | { step: "role"; handoffToken: string };

function Claim({
  brandId,
  brandName,
  venue,
  pickAgain,
  onClaimed,
}: Props & { venue: ClaimCandidate; pickAgain: () => void }) {
  const t = useClaimTexts();
  const [progress, setProgress] = useState<Progress>({ step: "email" });
  const names = { venue: venue.name, domain: venue.domain, brand: brandName };
  const failure = t("failed");

  // Serves both the first sending and the resending. The success message belongs to the resending,
  // where the step stays the same; at first the change of step is answer enough.
  const requestCode = useWrite({
    write: (email: string) => VenueClaimsApi.requestCode(venue.id, email),
    // After a resend this replaces the sent details, so the intro shows the new masked address and
    // lifetime.
    onSuccess: (sent, email) => setProgress({ step: "code", email, sent }),
    success: progress.step === "code" ? t("code.resent") : undefined,
    failure,
  });
  // Trades the code for the token that the role step needs. On failure the progress is untouched,
  // and the user can correct the code.
  const confirmCode = useWrite({
    write: ({ email, code }: { email: string; code: string }) => VenueClaimsApi.confirmCode(venue.id, email, code),
    onSuccess: (handoffToken) => setProgress({ step: "role", handoffToken }),
    failure,
  });
  const recordRole = useWrite({
    // The two writes run in order: the awaited inner call records the role, and its result is what
    // the link to the brand is made with.
    async write({ handoffToken, ...role }: ClaimRole & { handoffToken: string }) {
      // Where the link fails, the next try begins with the code step's token again.
      return VenueClaimsApi.linkToBrand(brandId, await VenueClaimsApi.recordRole(handoffToken, role));
    },
    onSuccess: () => setProgress({ step: "done" }),
    refreshes: { path: [managedVenuesPath(brandId), claimPath(brandId)] },
    failure,
  });

  // The steps have different keys, so React mounts a new form for each and no typed value or error
  // carries over from the one before.
  switch (progress.step) {
    // The address is trimmed and must be at the venue's domain before a code is requested. The
    // check yields false for a fitting address, which means no error.
    case "email":
      return (
        <Step
          key="email"
          title={t("email.title", names)}
          intro={t("email.intro", names)}
          labels={[t("email.send"), t("email.sending")]}
          initialValues={{ email: "" }}
          onSubmit={({ email }) => requestCode(email)}
          onBack={pickAgain}
        >
          <TextField
            name="email"
            inputMode="email"
            label={t("email.label", names)}
            placeholder={t("email.placeholder", names)}
            clean={(typed) => typed.trim()}
            required={t("email.required")}
            check={(email) => !isAtDomain(email, venue.domain) && t("email.wrongDomain", names)}
            isFirst
          />
        </Step>
      );
    // The lifetime is divided by 60 and rounded for the intro: 600 gives 10 minutes, 90 gives 2.
    // Typed codes are normalized first, so full-width digits become plain ones instead of being
    // removed with the non-digits; "12 34-567" ends as "123456". The resend button starts its
    // write with the stored email, outside the form's submit, so it works with the code field
    // empty.
    case "code":
      return (
        <Step
          key="code"
          title={t("code.title")}
          intro={t("code.intro", {
            email: progress.sent.maskedEmail,
            minutes: Math.round(progress.sent.expiresIn / 60),
          })}
          labels={[t("code.confirm"), t("code.confirming")]}
          initialValues={{ code: "" }}
          onSubmit={({ code }) => confirmCode({ email: progress.email, code })}
          onBack={() => setProgress({ step: "email" })}
        >
          <TextField
            name="code"
            inputMode="numeric"
            autoComplete="one-time-code"
            label={t("code.label")}
            placeholder={t("code.placeholder")}
            clean={(typed) => typed.normalize("NFKC").replaceAll(/\D/g, "").slice(0, 6)}
            required={t("code.required")}
            isFirst
          />
          <Button
            variant="tertiary"
            size="sm"
            fitContent
            isLoading={requestCode.isPending}
            data-confirms
            onClick={() => requestCode.start(progress.email)}
          >
            {t("code.resend")}
          </Button>
        </Step>
      );
    // Back leads to the venue picker here, not to the code step, and the token is dropped with the
    // progress. Only the authority is required; name and job title may stay empty.
    case "role":
      return (
        <Step
          key="role"
          title={t("role.title", names)}
          intro={t("role.intro")}
          labels={[t("role.finish"), t("role.finishing")]}
          initialValues={{ authority: "", name: "", jobTitle: "" }}
          onSubmit={(role) => recordRole({ ...role, handoffToken: progress.handoffToken })}
          onBack={pickAgain}
        >
          <RadioField
            name="authority"
            required={t("role.required")}
            options={[
              { value: "venue_lead", label: t("role.lead"), description: t("role.leadHint") },
              { value: "venue_team", label: t("role.team"), description: t("role.teamHint") },
            ]}
          />
          <FieldRow>
            <TextField name="name" label={t("role.nameLabel")} hint={t("role.nameHint")} />
            <TextField name="jobTitle" label={t("role.jobTitleLabel")} hint={t("role.jobTitleHint")} />
          </FieldRow>
        </Step>
      );
    // The venue is linked by now. Adding another returns to the picker in the same dialog, while
    // opening hands the venue's id to the caller.
    case "done":
      return (
        <EmptyState
          role="alert"
          iconName="tick-circle"
          title={t("done.title", names)}
          description={t("done.message", names)}
          actions={
            <>
              <Button variant="tertiary" onClick={pickAgain}>
                {t("done.addAnother")}
              </Button>
              <Button onClick={() => onClaimed(venue.id)}>{t("done.open")}</Button>
            </>
          }
        />
      );
  }
}

interface StepProps<Values> extends Pick<FormProps<Values>, "initialValues" | "onSubmit"> {
  title: string;
  intro: string;
  /**
   * The second label replaces the first while the form is submitting.
   */
  labels: [submit: string, submitting: string];
  onBack: () => void;
  children: ReactNode;
}

/**
 * What remains in the rest object is the initial values and the submit handler, which go straight
 * to the form. Back is disabled during a submit, so the step can't be left that way while its
 * write is running.
 */
function Step<Values extends object>({ title, intro, labels, onBack, children, ...form }: StepProps<Values>) {
  const t = useClaimTexts();
  return (
    <Form {...form} draftName={false}>
      {({ isSubmitting }) => (
        <>
          <div>
            <h3 className="tw:text-base tw:font-semibold">{title}</h3>
            <p className="tw:text-ink-soft">{intro}</p>
          </div>
          {children}
          <FormFailure />
          <div className="tw:flex tw:justify-end tw:gap-2">
            <Button variant="tertiary" disabled={isSubmitting} onClick={onBack}>
              {t("back")}
            </Button>
            <SubmitButton>{labels[isSubmitting ? 1 : 0]}</SubmitButton>
          </div>
        </>
      )}
    </Form>
  );
}
