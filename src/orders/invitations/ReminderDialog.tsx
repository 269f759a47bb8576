/*
 * Sends a reminder for the open event's invitations, either repeating the earlier message or with
 * a new subject and text. The chosen option decides whether the two text fields are drawn and, on
 * submit, whether their contents are used.
 */
import { useTranslation } from "react-i18next";
import { isCalledOff } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { RadioField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SalesStartNotice } from "@/tickets/SalesStartNotice";
import { sendInvitationReminder, type Reminder } from "../invitation-service";

/**
 * Used twice: as the form's starting values, with the option adjusted to the event, and as the
 * complete reminder sent for "old".
 */
const SAME_MESSAGE: Reminder = { option: "old", custom_subject: "", custom_template: "" };

export function ReminderDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const remind = useWrite({
    isLetter: true,
    // Text typed under "new" may remain in the form after a switch back to "old". Sending the
    // constant in that case keeps it out of the request: option "old" goes out with an empty
    // subject and template, whatever was typed before.
    write: (reminder: Reminder, attempt) =>
      sendInvitationReminder(event.id, reminder.option === "new" ? reminder : SAME_MESSAGE, attempt),
    success: t("eventInvitation.successSent"),
  });
  return (
    <FormDialog
      title={t("invitation.reminderTitle")}
      submitLabel={t("invitation.send")}
      // What they were first told doesn't hold for an event that is called off.
      initialValues={{ ...SAME_MESSAGE, option: isCalledOff(event) ? "new" : "old" }}
      onSubmit={remind}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <p>{t("invitation.reminderDescription")}</p>
          <SalesStartNotice eventId={event.id} />
          <RadioField
            name="option"
            label={t("invitation.messageType")}
            options={[
              { value: "old", label: t("invitation.resendSameMessage") },
              { value: "new", label: t("invitation.newMessage") },
            ]}
          />
          {values.option === "new" && (
            <>
              <TextField name="custom_subject" label={t("invitation.subject")} required />
              <TextAreaField
                name="custom_template"
                label={t("invitation.message")}
                placeholder={t("invitation.messagePlaceholder")}
                required
                rows={5}
              />
            </>
          )}
        </>
      )}
    </FormDialog>
  );
}
