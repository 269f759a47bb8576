/*
 * Asks for the subject and message of one email, starting from template texts, and hands both to
 * sendLinks.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { EmailTemplateFields } from "./EmailTemplateFields";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";

/** Sends everybody who was accepted the link to their own page. */
export function SendVolunteerLinksDialog({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t } = useVolunteeringLabels();
  // It receives only the two texts and no list of people, so who gets the email isn't chosen in
  // this dialog.
  const { sendLinks } = useVolunteerProgrammeActions(eventId);
  return (
    <FormDialog
      title={t("links.title")}
      submitLabel={t("links.confirm")}
      draftName={false}
      initialValues={{ subject: t("links.templates.subject"), message: t("links.templates.message") }}
      onSubmit={sendLinks}
      onClose={onClose}
    >
      <p>{t("links.body")}</p>
      <EmailTemplateFields idPrefix="volunteer-links" />
    </FormDialog>
  );
}
