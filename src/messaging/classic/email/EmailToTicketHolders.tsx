/*
 * Lets a brand write an email in a dialog and send it to its subscribers or its team. The fields
 * share one form, and their names must match the keys of the draft type. Submitting hands the
 * draft to `send`, which first shows a review with audience, subject and body, and posts the email
 * after the user agrees. The dialog of that review is rendered inside the form dialog.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Brand } from "@/kernel/brands/brand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField, RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { EmailBodyField } from "../EmailBodyField";
import { hasText, type EmailContent } from "./email-draft";
import { EmailReview } from "./EmailReview";
import { TemplateButtons } from "./TemplateButtons";

interface BrandEmail extends EmailContent {
  audience: "subscribers" | "team_members";
  /**
   * Must be ticked before the form can be submitted, but it isn't part of the request.
   */
  marketingDisclaimer: boolean;
}

/** A brand's e-mail to everybody who opted in, or to its team. */
export function EmailToTicketHolders({ brand, onClose }: { brand: Brand; onClose: () => void }) {
  const { t } = useTranslation("brands", { keyPrefix: "messaging" });
  // Used for the radio options and for the review, so both name the audience in the same words.
  const audiences = { subscribers: t("audienceOptedIn"), team_members: t("audienceTeamMembers") };
  const send = useWrite({
    write({ audience, subject, body }: BrandEmail, attempt) {
      // The form holds one choice while the API takes two flags. "team_members" gives
      // `toBrandSubscribers` false and `toAllBrandTeamMembers` true, so exactly one of them is
      // set.
      const to = { toBrandSubscribers: audience === "subscribers", toAllBrandTeamMembers: audience === "team_members" };
      const relationships = { brand: { data: { type: "brand", id: brand.id } } };
      const data = { type: "email", attributes: { subject, body, ...to }, relationships };
      return apiClient.post("messaging/send_email", { data }, attempt);
    },
    // The whole draft belongs to the key. Sending an unchanged draft again counts as the same
    // email, while a changed subject makes it a new one.
    once: (draft) => [brand.id, draft],
    confirm: ({ audience, subject, body }) => ({
      title: t("reviewEmailTitle"),
      message: (
        <EmailReview
          facts={[
            [t("reviewAudiencePrefix"), audiences[audience]],
            [t("reviewSubjectPrefix"), subject],
          ]}
          body={body}
        />
      ),
      confirmLabel: t("sendEmail"),
    }),
    refreshes: { brandId: brand.id },
    success: t("successfullySent"),
  });

  const subject = t("defaultSubject", { brandName: brand.displayName });
  // The body needs a check besides `required`, because an editor can leave markup without words,
  // such as an empty paragraph, which is not an empty string. The check gives this same message
  // when there is no text, and false when there is.
  const required = t("errorRequired");
  return (
    <FormDialog<BrandEmail>
      size="lg"
      title={t("composeEmailLabel")}
      submitLabel={t("send")}
      initialValues={{ audience: "subscribers", subject, body: "", marketingDisclaimer: false }}
      onSubmit={send}
      onClose={onClose}
    >
      <TemplateButtons origin={{ type: "brand", id: brand.id }} />
      <RadioField
        name="audience"
        label={t("labelAudience")}
        options={[
          { value: "subscribers", id: "toBrandSubscribers", label: audiences.subscribers },
          { value: "team_members", id: "toAllBrandTeamMembers", label: audiences.team_members },
        ]}
      />
      <TextField id="brand-email-subject-error-anchor" name="subject" label={t("labelSubject")} required={required} />
      <EmailBodyField
        id="brand-email-body-error-anchor"
        name="body"
        label={t("labelBody")}
        required={required}
        check={(body) => !hasText(body) && required}
      />
      <CheckboxField
        id="brand-email-marketing-disclaimer-error-anchor"
        name="marketingDisclaimer"
        label={t("marketingDisclaimerText")}
        required={required}
      />
      {send.dialog}
    </FormDialog>
  );
}
