/*
 * Edits how an event's emails look in one language, next to a preview that follows the typing. The
 * stored look is split in two: its rendered preview goes to the preview pane, and the rest becomes
 * the form's starting values. LivePreview reads the values back from the surrounding form, waits
 * for a pause and has the server render the draft. Saving goes through saveEmailLook, while
 * TellUnsaved passes the form's unsaved state up to the owner.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { keyOfPath } from "@/kernel/cache/refresh";
import { FormFailure, Form, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { ColorField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { Callout } from "@/kit/status/Callout";
import { useSectionLabels } from "../useSectionLabels";
import { previewEmailLook, saveEmailLook, type EmailLook, type EmailLookDraft } from "./email-look";
import { EmailLookPreview } from "./EmailLookPreview";

interface EmailLookEditorProps {
  eventId: string;
  look: EmailLook;
  language: string;
  mayEdit: boolean;
  /** Asks about what isn't saved. */
  onClose: () => void;
  onUnsaved: (isUnsaved: boolean) => void;
}

export function EmailLookEditor({ eventId, look, language, mayEdit, onClose, onUnsaved }: EmailLookEditorProps) {
  const { t, errorMessage } = useSectionLabels("eventEmailLook");
  // The preview is rendered from the look and can't be edited, so it stays out of the form. The
  // version stays in, as saveEmailLook sends it back as the expected one.
  const { preview, ...saved } = look;
  const save = useWrite({
    write: (draft: EmailLookDraft) => saveEmailLook(eventId, language, draft),
    refreshes: { path: `event/${eventId}/email-look` },
    success: t("saved"),
    failure: errorMessage,
  });
  // The draft place names both event and language, so words typed for one language don't turn up
  // in another. Without mayEdit the fields are disabled and the save button is absent, but closing
  // still works.
  return (
    <Form
      initialValues={saved}
      onSubmit={save}
      draftPlace={`email-look/${eventId}/${language}`}
      className="tw:grid tw:items-start tw:gap-6 tw:md:grid-cols-2"
    >
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
        {!mayEdit && <Callout>{t("readOnly")}</Callout>}
        <ReadOnlySection disabled={!mayEdit} className="tw:flex tw:flex-col tw:gap-4">
          <TextField name="senderName" label={t("fields.senderName")} required maxLength={60} />
          <UploadField name="logoUrl" label={t("fields.logo")} filetype="image" />
          <ColorField name="accentColour" label={t("fields.accentColour")} required />
          <ColorField name="backgroundColour" label={t("fields.backgroundColour")} required />
          <TextField name="greeting" label={t("fields.greeting")} maxLength={80} />
          <TextField name="signOff" label={t("fields.signOff")} maxLength={80} />
          <TextAreaField name="footer" label={t("fields.footer")} hint={t("fields.footerHint")} rows={2} />
        </ReadOnlySection>
        <FormFailure />
        <div className="tw:flex tw:gap-2">
          {mayEdit && <SubmitButton>{t("actions.save")}</SubmitButton>}
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.close")}
          </Button>
        </div>
      </div>
      <LivePreview eventId={eventId} language={language} saved={preview} />
      <TellUnsaved onUnsaved={onUnsaved} />
    </Form>
  );
}

/**
 * Three letters typed 100 ms apart settle into one draft, about 700 ms after the first.
 */
const PAUSE_MS = 500;

/**
 * Has to be rendered inside the Form, as useForm takes the values from there.
 */
function LivePreview({ eventId, language, saved }: { eventId: string; language: string; saved: EmailLook["preview"] }) {
  const { t } = useTranslation("eventEmailLook", { keyPrefix: "preview" });
  const { values, isDirty } = useForm<EmailLookDraft>();
  const draft = useDebouncedValue(values, PAUSE_MS);
  // The draft is part of the key, so each settled draft is a query of its own. The previous
  // rendering fills in while the next one loads. Without retries a failure shows at once, and the
  // saved preview then takes its place.
  const changed = useQuery({
    queryKey: [...keyOfPath(`event/${eventId}/email-look/preview`), language, draft],
    // Passing the signal on lets a request for an outdated draft be cancelled.
    queryFn: ({ signal }) => previewEmailLook(eventId, language, draft, signal),
    placeholderData: keepPreviousData,
    enabled: isDirty,
    retry: false,
  });
  // The sender's name comes from the undelayed values, so it changes with each letter. Once
  // nothing is unsaved, the saved preview wins over any draft rendering still held.
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
      <EmailLookPreview
        preview={(isDirty && changed.data) || saved}
        senderName={values.senderName}
        isUpdating={isDirty && changed.isFetching}
      />
      {isDirty && changed.isError && <Callout iconName="warning">{t("failed")}</Callout>}
    </div>
  );
}
