/*
 * Edits the subject and body of one follow-up email before it is sent. On submit the trimmed texts
 * are compared with the form's saved values, and onSave gets just the differences, with the
 * version they were based on.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useLeadLabels } from "@/site/useLeadLabels";
import type { FollowUp } from "./leads";

interface FollowUpEditModalProps {
  isOpen: boolean;
  followUp: FollowUp | null;
  onSave: (change: { followUp: FollowUp; changes: Partial<FollowUp> }) => Promise<unknown>;
  onClose: () => void;
}

export function FollowUpEditModal({ followUp, onSave, onClose }: FollowUpEditModalProps) {
  const { t } = useLeadLabels();
  // Without a follow-up there is nothing to take values from, so nothing is drawn.
  if (!followUp) return null;
  const { id, name, email, subject, body, version } = followUp;
  return (
    <FormDialog
      title={t("followUps.editTitle", { name: name ?? t("list.noName") })}
      initialValues={{ id, version, subject, body }}
      validate={(written) => {
        // One at a time.
        if (!written.subject.trim()) return { subject: t("errors.codes.subject_required") };
        return written.body.trim() ? undefined : { body: t("errors.codes.body_required") };
      }}
      onSubmit={(written, { saved }) => {
        // Spreading false adds no key, so an unchanged text is left out. A saved "Hello" that is
        // now "Hello " counts as unchanged.
        const changes = {
          ...(written.subject.trim() !== saved.subject && { subject: written.subject.trim() }),
          ...(written.body.trim() !== saved.body && { body: written.body.trim() }),
        };
        // The version goes with the saved values compared above, which needn't be those of the
        // followUp handed in.
        const seen = { ...followUp, version: saved.version };
        // With no difference, onSave isn't called and the submit ends without a request.
        return Object.keys(changes).length ? onSave({ followUp: seen, changes }) : undefined;
      }}
      onClose={onClose}
    >
      {email && <p className="tw:text-ink-soft">{t("followUps.to", { email })}</p>}
      <TextField name="subject" label={t("followUps.subject")} maxLength={200} />
      <TextAreaField
        name="body"
        label={t("followUps.body")}
        hint={t("followUps.bodyHint")}
        rows={10}
        maxLength={5000}
      />
    </FormDialog>
  );
}
