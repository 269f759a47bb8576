/*
 * Edits the custom text of the confirmation email and its reply-to address, with a preview that
 * opens on demand. The fields belong to the surrounding settings form, and the preview reads that
 * same form, so it shows text that hasn't been saved yet.
 */
import { useDeferredValue, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { RichTextField } from "@/kernel/form/upload-fields";
import { uploadEmailImage } from "@/kernel/uploads/editor-media";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { PreviewFrame } from "@/kit/html/PreviewFrame";
import { Note } from "../cards/Note";
import { SettingsCard } from "../cards/SettingsCard";
import type { Settings } from "../settings-values";
import { renderConfirmationEmailPreview } from "./confirmation-email";

/**
 * Kept apart from the card so that the email is rendered only while the preview is open.
 */
function EmailPreview() {
  const { t } = useTranslation("events", { keyPrefix: "confirmationEmail" });
  const event = useOpenEvent();
  // Deferring lets typing go first; the preview may trail the editor for a moment.
  const text = useDeferredValue(useForm<Settings>().values.confirmationEmailText);
  // Works together with the deferred text: while that still has its old value, the memo returns
  // the earlier HTML and the costly render is skipped.
  const html = useMemo(() => renderConfirmationEmailPreview(text, event), [text, event]);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <PreviewFrame title={t("iframeTitle")} html={html} />
      <Note>{t("previewNotice")}</Note>
    </div>
  );
}

export function BuyerCopyCard() {
  const { t } = useTranslation("events", { keyPrefix: "confirmationEmail" });
  // Local to the card and not part of the form, so toggling the preview doesn't change the
  // settings.
  const [isPreviewing, setPreviewing] = useState(false);
  return (
    <SettingsCard
      title={t("cardTitle")}
      icon="email-templates"
      data-walkthrough="event-settings-buyer-copy"
      rightAction={
        <Button variant="tertiary" size="sm" onClick={() => setPreviewing(!isPreviewing)}>
          {t(isPreviewing ? "hidePreview" : "showPreview")}
        </Button>
      }
    >
      <RichTextField
        name="confirmationEmailText"
        label={t("customText")}
        placeholder={t("placeholder")}
        height={140}
        disableEmbeds
        uploadImage={uploadEmailImage}
      />
      {isPreviewing && <EmailPreview />}
      <TextField
        name="confirmationEmailReplyTo"
        type="email"
        label={t("replyToLabel")}
        hint={t("replyToHint")}
        placeholder={t("replyToPlaceholder")}
      />
    </SettingsCard>
  );
}
