/*
 * Asks for a change of the brand's primary contact through a dialog, and reports the outcome
 * beside the button that opens it. Submitting trims the values, picks a request id and sends the
 * change. A change that is already in progress counts as an outcome to show, not as a failure. The
 * identity of a request that failed in a retryable way is kept for the next submission.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { isRetryableFailure } from "../banking-errors";
import { reuseOrNewRequest, type RequestIdentity } from "../requests/request-ids";
import { requestPrimaryContactChange } from "./profile-service";
import { useBrandWrite } from "../requests/useBrandWrite";

const BLANK = { email: "", firstName: "", lastName: "" };

export function PrimaryContactChangeForm({ brandId }: { brandId: string }) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile" });
  const [isOpen, setIsOpen] = useState(false);
  const [outcome, setOutcome] = useState<"requested" | "inProgress">();
  // The last request that ended in a retryable failure, so that it may have arrived without an
  // answer. A ref is enough, because nothing on screen depends on it.
  const unanswered = useRef<RequestIdentity>(undefined);
  const ask = useBrandWrite({
    brandId,
    async write({ email, firstName, lastName }: typeof BLANK) {
      const change = {
        email: email.trim(),
        first_name: firstName.trim() || undefined,
        last_name: lastName.trim() || undefined,
      };
      const request = reuseOrNewRequest(unanswered.current, JSON.stringify(change), "fppc");
      // Cleared before the call and put back only on a retryable failure. After a success or a
      // final refusal, the next submission has no old identity to reuse.
      unanswered.current = undefined;
      try {
        await requestPrimaryContactChange(brandId, { ...change, request_id: request.requestId });
        setOutcome("requested");
      } catch (failure) {
        if (isRetryableFailure(failure)) unanswered.current = request;
        // Other failures are thrown on to `useBrandWrite`. This one is swallowed, so the write
        // resolves as it does after a success.
        if (failureCode(failure) !== "PRIMARY_CONTACT_CHANGE_IN_PROGRESS") throw failure;
        setOutcome("inProgress");
      }
    },
    failure: t("primaryContact.outcomes.failed"),
  });

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <div aria-live="polite" className="tw:empty:sr-only">
        {outcome && (
          <Callout iconName={outcome === "requested" ? "tick-circle" : "info"}>
            {t(`primaryContact.outcomes.${outcome}`)}
          </Callout>
        )}
      </div>
      <Button
        variant="tertiary"
        fitContent
        onClick={() => {
          // Takes away the message of the last attempt, so that it can't be read as the result of
          // the one now starting.
          setOutcome(undefined);
          setIsOpen(true);
        }}
      >
        {t("primaryContact.open")}
      </Button>
      <FormDialog
        isOpen={isOpen}
        title={t("primaryContact.title")}
        submitLabel={t("primaryContact.submit")}
        cancelLabel={t("primaryContact.cancel")}
        initialValues={BLANK}
        onSubmit={ask}
        onClose={() => setIsOpen(false)}
      >
        <p className="tw:text-sm tw:text-ink-soft">{t("primaryContact.description")}</p>
        <TextField
          name="email"
          type="email"
          label={t("primaryContact.email")}
          required={t("primaryContact.outcomes.invalid")}
          check={(email) => !isValidEmail(email.trim()) && t("primaryContact.outcomes.invalid")}
          isFirst
        />
        <FieldRow>
          <TextField name="firstName" label={t("fields.firstName")} />
          <TextField name="lastName" label={t("fields.lastName")} />
        </FieldRow>
      </FormDialog>
    </div>
  );
}
