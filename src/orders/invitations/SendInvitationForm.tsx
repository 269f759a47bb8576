/*
 * Composes an invitation, to one given person or to a list, and sends it now or at a set time. The
 * form's values carry two helpers, the chosen template and the schedule switch, which `sendingOf`
 * strips before the request. For a list, the write first checks again who has been invited in the
 * meantime. Picking a template fills in the subject and the body, which remain ordinary fields.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RichTextField } from "@/kernel/form/upload-fields";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useWrite } from "@/kernel/form/useWrite";
import { asClock } from "@/kernel/format/wall-clock";
import { formatZonedDateTime } from "@/kernel/format/zoned-time";
import { uploadEmailImage } from "@/kernel/uploads/editor-media";
import { DateField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { useEventEmailTemplatesQuery, type EmailTemplate } from "@/messaging/email-template-service";
import { issuedBefore } from "@/tickets/issued-before";
import { guestOf } from "../guest-tickets/guest-ticket-service";
import type { KnownRecipient } from "../guest-upload";
import {
  allInvitationsQuery,
  invitationsPath,
  scheduledInvitationsQuery,
  scheduledPath,
  sendInvitations,
  type InvitationSending,
} from "../invitation-service";
import { RecipientFields, TicketChoiceFields } from "./invitation-fields";
import { ANY_TICKETS, invitedAmong, recipientsOf, withUsesCapped } from "./invitation-rules";
import { RecipientsField } from "./RecipientsField";

/**
 * The form needs a value for each field, hence `Required`, even for the date that a sending may
 * lack.
 */
type Values = Required<InvitationSending> & { templateId: string; isScheduled: boolean };

/**
 * With an invitee the list starts with that one entry, and the form edits it in place under
 * "recipients.0.". Without one it starts empty and `RecipientsField` fills it.
 */
const blank = (invitee?: KnownRecipient): Values => ({
  recipients: invitee
    ? [{ first_name: invitee.firstName, last_name: invitee.lastName, email: invitee.email, maxQuantity: 1, maxUses: 1 }]
    : [],
  templateId: "",
  subject: "",
  body: "",
  ...ANY_TICKETS,
  isScheduled: false,
  schedule_date: "",
});

/**
 * Takes `schedule_date` out of the rest and puts it back just when the switch is on. A date picked
 * before switching off again is thus not sent, as spreading `false` adds nothing. The cap on uses
 * is applied here to the entire list, which also covers imported people and the single invitee.
 */
const sendingOf = ({ templateId: _, isScheduled, schedule_date, ...sending }: Values): InvitationSending => ({
  ...sending,
  recipients: sending.recipients.map(withUsesCapped),
  ...(isScheduled && { schedule_date: asClock(schedule_date) }),
});

interface SendInvitationFormProps {
  event: Event;
  title: string;
  /** The one person to invite, in place of a list. */
  invitee?: KnownRecipient;
  /**
   * Spares the form its own templates when the caller has them already; otherwise those of the
   * event are used.
   */
  templates?: EmailTemplate[];
  onClose: () => void;
}

export function SendInvitationForm({ event, title, invitee, templates: given, onClose }: SendInvitationFormProps) {
  const { t } = useTranslation("events");
  const own = useEventEmailTemplatesQuery(event.id);
  // One that came as an archive has no text to start from.
  const templates = (given ?? own.data)?.filter(({ body }) => body);
  // The hint and the check on the send time share this zone. The check uses `<=`, so a time equal
  // to the current one is refused too.
  const zone = event.timezone || "UTC";
  // Kept in a variable because the same query is read here and checked again in `write`.
  const invitationsQuery = allInvitationsQuery(event.id);
  // A single invitee needs no comparison with earlier invitations, so neither list is fetched then
  // and both stay at their empty default.
  const { data: invitations = [] } = useQuery({ ...invitationsQuery, enabled: !invitee });
  const scheduledQuery = scheduledInvitationsQuery(event.id);
  const { data: scheduled = [] } = useQuery({ ...scheduledQuery, enabled: !invitee });
  const send = useWrite({
    isLetter: true,
    // The order matters: the checks are awaited before anything is sent, and if one of them
    // rejects, `sendInvitations` isn't reached.
    async write(values: Values, attempt) {
      // A colleague may have invited the same list since.
      const again = (invited: Parameters<typeof invitedAmong>[0]) => [
        issuedBefore(values.recipients, guestOf, invitedAmong(invited)),
      ];
      // `again` narrows a list of invited people to what `issuedBefore` finds for the present
      // recipients. Both lists are looked at, because somebody may have been scheduled and not yet
      // sent to.
      if (!invitee)
        await Promise.all([
          checkUnchanged(invitationsQuery, invitations, again),
          checkUnchanged(scheduledQuery, scheduled, (now) => again(recipientsOf(now))),
        ]);
      return sendInvitations(event.id, sendingOf(values), attempt);
    },
    refreshes: { path: [invitationsPath(event.id), scheduledPath(event.id)] },
    // The submitted values decide the wording, so it fits the request that was made.
    success: (_, { isScheduled }) =>
      isScheduled ? t("eventInvitation.successScheduled") : t("eventInvitation.successSent"),
  });

  return (
    <FormDialog
      id="event-invitation-modal-form"
      title={title}
      size="lg"
      submitLabel={({ isScheduled }) => (isScheduled ? t("common:schedule") : t("invitation.send"))}
      initialValues={blank(invitee)}
      onSubmit={send}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {invitee ? (
            <RecipientFields at="recipients.0." maxQuantity={values.recipients[0]?.maxQuantity ?? 1} />
          ) : (
            <RecipientsField eventId={event.id} />
          )}
          <TemplateField
            templates={templates}
            isLoading={!templates && own.isLoading}
            noOptionsMessage={own.isError ? t("common:somethingWentWrong") : t("invitation.noTemplatesAdded")}
          />
          <TextField name="subject" label={t("invitation.subject")} required />
          <RichTextField
            name="body"
            label={t("invitation.invitationContent")}
            uploadImage={uploadEmailImage}
            required
          />
          <TicketChoiceFields eventId={event.id} hiddenLabel={t("invitation.unhideHiddenTicketType")} />
          <ToggleField name="isScheduled" label={t("invitation.sendLater")}>
            <DateField
              name="schedule_date"
              withTime
              usualTime="10:00"
              label={t("invitation.sendAt")}
              hint={t("invitation.sendAtHint", { zone })}
              required
              check={(picked) => asClock(picked) <= formatZonedDateTime(zone) && t("invitation.sendAtPast")}
            />
          </ToggleField>
        </>
      )}
    </FormDialog>
  );
}

interface TemplateFieldProps {
  /**
   * Undefined means not known yet; an empty array means there are none, and that is when the hint
   * appears.
   */
  templates: EmailTemplate[] | undefined;
  isLoading: boolean;
  noOptionsMessage: string;
}

/** Fills in the subject and the words of the invitation. */
function TemplateField({ templates, ...select }: TemplateFieldProps) {
  const { t } = useTranslation("events", { keyPrefix: "invitation" });
  // Reads the form around it, so this field has to be rendered inside a `FormDialog` with these
  // values.
  const { values } = useForm<Values>();
  const { put, undo } = useReadyText<Pick<Values, "templateId" | "subject" | "body">>();
  return (
    <>
      <SelectField
        {...select}
        name="templateId"
        label={t("emailTemplate")}
        hint={templates?.length === 0 && t("noTemplatesMessage")}
        options={templates?.map(({ id, name }) => ({ value: id, label: name })) ?? []}
        onChange={(templateId) => {
          // An id that matches no template leaves the subject and body as they are.
          const template = templates?.find(({ id }) => id === templateId);
          // Hands over the new texts together with the `templateId` read in this render, and
          // `undo` is drawn below the field.
          if (template) put({ subject: template.subject, body: template.body }, { templateId: values.templateId });
        }}
      />
      {undo}
    </>
  );
}
