/*
 * Composes a text message to a chosen audience of one event, asks for confirmation and posts it.
 * The form's draft goes to send, which turns it into the request with smsBodyOf. The confirmation,
 * the character count and the request all take their words from the same conversion of the
 * editor's HTML, so what is counted and shown is what goes out. The scope decides which further
 * fields appear and which ids count.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RichTextField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { TicketsField } from "@/tickets/TicketPicker";
import { AddOnHoldersField } from "../AddOnHoldersField";
import { ChosenAudience } from "../ChosenAudience";
import { mailoutsQuery } from "../history/mailout";
import { BLANK_SMS, SMS_LIMIT, SMS_SCOPES, smsBodyOf, smsLengthOf, type SmsDraft } from "./sms-draft";

export function SmsComposer({ event, onClose }: { event: Event; onClose: () => void }) {
  const { t } = useTranslation("events");
  const scopes = Object.entries(SMS_SCOPES).map(([value, label]) => ({ value, label: t(`sms.${label}`) }));

  // Ticket and add-on ids count only under their own scope, just as in smsBodyOf. Ids left in the
  // draft under another scope are neither shown here nor sent.
  function audienceOf({ scope, status_checked_in, ticket_holders, add_on_holders }: SmsDraft) {
    const isOfTickets = scope === "ticket_holders";
    const label = scopes.find(({ value }) => value === scope)?.label;
    return (
      <ChosenAudience
        eventId={event.id}
        label={[label, isOfTickets && status_checked_in && t("sms.onlyCheckedIn")].filter(Boolean).join(" · ")}
        ticketIds={isOfTickets ? ticket_holders : []}
        addOnIds={scope === "add_on_holders" ? add_on_holders : []}
      />
    );
  }

  const { queryKey } = mailoutsQuery({ type: "events", id: event.id }, "sms_messages");
  // Read from the cache once, when the composer mounts, and kept for its lifetime. The count in
  // the key below therefore stays put when the sent messages are refreshed. If the same words were
  // sent twice before, the key ends in 2; with nothing cached it ends in 0.
  const [sent] = useState(() => queryClient.getQueryData(queryKey) ?? []);
  const send = useWrite({
    write: (draft: SmsDraft, attempt) =>
      apiClient.post(`events/${event.id}/relationships/sms_messages`, smsBodyOf(draft), attempt),
    // Who has seen a text among those that were sent, and writes it again, means it a second time.
    once: (draft) => [event.id, draft, sent.filter(({ content }) => content === smsBodyOf(draft).content).length],
    // Shows the converted words, not the editor's HTML, so link addresses that were put beside
    // their words can be seen before sending.
    confirm: (draft) => ({
      title: t("sms.reviewSms"),
      message: (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <p>{t("sms.confirmMessage")}</p>
          <DatedEventName event={event} />
          <p>{audienceOf(draft)}</p>
          <p className="tw:rounded-card tw:bg-canvas tw:p-3 tw:wrap-anywhere">{smsBodyOf(draft).content}</p>
        </div>
      ),
      confirmLabel: t("sms.sendSms"),
    }),
    refreshes: { path: `events/${event.id}/relationships`, brandId: event.owner.id },
    success: t("messaging.successSmsSent"),
  });
  return (
    <FormDialog
      title={t("sms.sendSms")}
      submitLabel={t("sms.sendSms")}
      initialValues={BLANK_SMS}
      onSubmit={send}
      onClose={onClose}
    >
      {({ values: { scope } }) => (
        <>
          <SelectField
            name="scope"
            label={t("sms.audience")}
            placeholder={t("sms.selectAudience")}
            hint={t("messaging:editor.audience.serviceSmsHint")}
            options={scopes}
            required
          />
          {scope === "ticket_holders" && (
            <>
              <TicketsField
                name="ticket_holders"
                label={t("sms.selectTicketTypes")}
                eventId={event.id}
                withTables
                required
              />
              <CheckboxField name="status_checked_in" label={t("sms.onlyCheckedIn")} />
            </>
          )}
          {scope === "add_on_holders" && <AddOnHoldersField name="add_on_holders" eventId={event.id} />}
          <ClassicSmsBodyField />
          {send.dialog}
        </>
      )}
    </FormDialog>
  );
}

/**
 * Takes the draft from the surrounding form, so it has to be rendered inside the FormDialog.
 */
function ClassicSmsBodyField() {
  const { t } = useTranslation("events", { keyPrefix: "sms" });
  const count = smsLengthOf(useForm<SmsDraft>().values.SMSBodyTags);
  function check(html: string) {
    const length = smsLengthOf(html);
    // Gives a message for a faulty text and false for a good one. A length of 0 asks for a
    // message, 480 passes and 481 is too long. Markup without words has length 0 as well.
    return length ? length > SMS_LIMIT && t("maxCharExceeded") : t("messageRequired");
  }
  return (
    <RichTextField
      id="SMSBody"
      name="SMSBodyTags"
      label={t("eventMessage")}
      required={t("messageRequired")}
      check={check}
      height={180}
      smsField
      statusBar={
        <span className={count > SMS_LIMIT ? "tw:text-danger" : "tw:text-ink-faint"}>{`${count}/${SMS_LIMIT}`}</span>
      }
    />
  );
}
