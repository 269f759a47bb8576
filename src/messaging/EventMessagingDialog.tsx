/*
 * Writes an email to a chosen group of an event's ticket holders, waiting list or team, or sends
 * it as a test. The form's values are posted unchanged as the message. A real audience brings up a
 * question first, while a test goes without one and asks the form to stay open.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { apiClient } from "@/kernel/api/api-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";

const TEST = "SendTest";
/**
 * Each value is sent to the server and also completes a text key, such as `audienceCheckedIn`, so
 * a new audience needs a text of its own.
 */
const AUDIENCES = ["All", "CheckedIn", "NotCheckedIn", "WaitingList", "TeamMembers", TEST];

export function EventMessagingDialog({
  isOpen,
  onClose,
  event,
}: {
  isOpen: boolean;
  onClose: () => void;
  event: Event;
}) {
  const { t } = useTranslation("events", { keyPrefix: "emailTicketHolders" });
  const { t: common } = useTranslation();
  // Holds the starting values and also gives the message its type. Its keys are the names of the
  // form's fields and of the posted properties.
  const blank = { audience: "All", subject: t("defaultSubject", { eventName: event.displayName }), body: "" };
  const question = {
    title: common("areYouSure"),
    message: t("confirmMessageToTicketHolders"),
    confirmLabel: t("sendEmail"),
  };
  const send = useWrite({
    write: (message: typeof blank, attempt) => apiClient.post(`events/${event.id}/messages`, message, attempt),
    confirm: ({ audience }) => (audience === TEST ? undefined : question),
    success: (_, { audience }) => t(audience === TEST ? "testSent" : "sent"),
  });

  return (
    <FormDialog
      isOpen={isOpen}
      title={common("quickActions.modalTitleWithName", { title: t("sendEmail"), name: event.displayName })}
      submitLabel={t("sendEmail")}
      initialValues={blank}
      onSubmit={(message, { keepEditing }) => {
        // Called before sending, and for tests only, so that the tested text is still there to be
        // sent to a real audience.
        if (message.audience === TEST) keepEditing();
        return send(message);
      }}
      onClose={onClose}
    >
      <SelectField
        name="audience"
        label={t("labelAudience")}
        options={AUDIENCES.map((value) => ({ value, label: t(`audience${value}`) }))}
      />
      <TextField name="subject" label={t("labelSubject")} required={t("errorRequired")} />
      <TextAreaField name="body" label={t("labelMessage")} required={t("errorRequired")} rows={7} autoResize isFirst />
      {send.dialog}
    </FormDialog>
  );
}
