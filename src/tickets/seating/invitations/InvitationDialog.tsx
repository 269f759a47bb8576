/*
 * Asks for an e-mail address, an optional promoter and, where the target has ticket types, one of
 * those, and posts the answers as a reserved seat of the event. The target's place and the form's
 * values are merged into one set of attributes, which `send` writes when the form is submitted.
 * `send` also brings its own dialog, rendered inside the form. Whoever opens this dialog owns the
 * target and unmounts it in `onClose`; `onSent` runs after a write that succeeded.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { toSnakeCase } from "@/kernel/api/record";
import { isUnpublished } from "@/kernel/events/event-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useUnpublishedWarning } from "@/kit/dialogs/useUnpublishedEventGuard";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { getEventPromoters } from "@/promoters/event-promoters";
import { SalesStartNotice } from "../../SalesStartNotice";
import { createReservedSeat } from "./reserved-seat-service";

/** What somebody is invited to: a seat, with the types that it is sold as, or a channel. */
export interface InvitationTarget {
  name: string;
  /**
   * These keys are spread into the request as they are, so they alone decide whether a seat or a
   * channel is reserved.
   */
  place: { seatId: string; activeId?: string } | { channelId: string; activeId?: string };
  /**
   * Left out and empty mean different things: without a list there is no type field and the form
   * can be sent, while an empty list shows a warning and disables sending.
   */
  ticketTypes?: { value: string; label: string }[];
}

interface InvitationDialogProps {
  eventId: string;
  target: InvitationTarget;
  onSent?: () => void;
  onClose: () => void;
}

export function InvitationDialog({
  eventId,
  target: { name, place, ticketTypes },
  onSent,
  onClose,
}: InvitationDialogProps) {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const warning = useUnpublishedWarning();
  const promoters = useQuery(getEventPromoters(eventId));
  // The first type is preselected, so a seat with a single type needs no choice.
  const initialValues = { email: "", promoterId: "", ticketTypeId: ticketTypes?.[0]?.value ?? "" };
  const send = useWrite({
    isLetter: true,
    write: ({ email, promoterId, ticketTypeId }: typeof initialValues, attempt) => {
      const chosen = {
        email: email.trim(),
        promoterId: promoterId || undefined,
        ticketTypeId: ticketTypeId || undefined,
      };
      return createReservedSeat(eventId, toSnakeCase({ ...place, ...chosen }), attempt);
    },
    confirm: isUnpublished(event) ? warning : undefined,
    refreshes: { eventId },
    success: t("predefinedInvitations.invitationSentSuccess"),
    onSuccess: onSent,
  });
  // Without a list the length is undefined, which is not 0, so a target that has no types to
  // choose from can still be sent.
  const isUnsellable = ticketTypes?.length === 0;
  return (
    <FormDialog
      title={t("seatMap.inviteTo", { name })}
      submitLabel={t("seatMap.sendInvitation")}
      draftName={false}
      isSubmitDisabled={isUnsellable}
      initialValues={initialValues}
      onSubmit={send}
      onClose={onClose}
    >
      {isUnsellable && <Callout iconName="warning">{t("guestTickets.seatWithoutType")}</Callout>}
      <TextField
        name="email"
        type="email"
        label={t("predefinedInvitations.recipientEmail")}
        check={(email) => !isValidEmail(email.trim()) && t("seatMap.invalidEmail")}
        required
        isFirst
      />
      {ticketTypes && (
        <SelectField name="ticketTypeId" label={t("predefinedInvitations.seatTicket")} options={ticketTypes} required />
      )}
      <SelectField
        name="promoterId"
        label={t("predefinedInvitations.promoter")}
        placeholder={t("predefinedInvitations.selectPromoterOptional")}
        hint={promoters.isError && t("seatMap.promotersFailed")}
        isClearable
        isLoading={promoters.isLoading}
        options={
          promoters.data?.map(({ id, name: promoter, email }) => ({ value: id, label: promoter || email })) ?? []
        }
      />
      <SalesStartNotice eventId={eventId} />
      {send.dialog}
    </FormDialog>
  );
}
