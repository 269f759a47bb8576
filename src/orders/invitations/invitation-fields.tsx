/*
 * Holds the form fields shared by the invitation dialogs: which tickets an invitation opens, how
 * many may be bought, and who receives it. They write into the surrounding form by name, so the
 * names here must match the keys of that form's values. A prefix lets the same fields edit an
 * entry inside a list.
 */
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { FieldRow } from "@/kit/form/Field";
import { MultiSelectField, NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { isValidEmail } from "@/kit/values/email-address";
import { labelWithStatus } from "@/tickets/closed-label";
import { useEventTicketsQuery } from "@/tickets/inventory-queries";
import { SalesStartNotice } from "@/tickets/SalesStartNotice";
import { TicketsField } from "@/tickets/TicketPicker";
import { ticketLabel } from "@/tickets/slot-groups";
import type { TicketType } from "@/tickets/ticket-type";
import { MOST_PER_GUEST } from "../guest-upload";

/** What an invitation lets its holder buy. Choices that the event has nothing for are left out. */
export function TicketChoiceFields({ eventId, hiddenLabel }: { eventId: string; hiddenLabel: string }) {
  const { t } = useTranslation("events");
  // Empty while loading, so the fields for hidden types and holds are absent at first and appear
  // once the types are known.
  const { data: types = [], isLoading } = useEventTicketsQuery(eventId);
  const { data: event } = useEvent(eventId);
  const labelOf = (name: string, type: TicketType) => labelWithStatus(name, type, event);
  // The double negation makes a missing flag count as not hidden, so a type lands in exactly one
  // of the two lists.
  const optionsOf = (isHidden: boolean) =>
    types
      .filter((type) => !!type.flagHidden === isHidden)
      .map((type) => ({ value: type.id, label: labelOf(ticketLabel(type), type) }));
  const hidden = optionsOf(true);
  // Joins type and hold into one value, as a hold is chosen together with its type: type "a1" with
  // hold "h2" gives "a1:h2". Types without holds add nothing.
  const holds = types.flatMap(
    (type) =>
      type.ticketHolds?.map(({ id, description }) => ({
        value: `${type.id}:${id}`,
        label: `${description} (${ticketLabel(type)})`,
      })) ?? [],
  );
  // One visible type with a slot group is enough to switch to the ticket picker; hidden types
  // don't count for this. Both variants write to "ticketTypeIds", so the form's values look the
  // same either way.
  return (
    <>
      {types.some(({ slotGroupName, flagHidden }) => slotGroupName && !flagHidden) ? (
        <TicketsField
          name="ticketTypeIds"
          label={t("linkInvitation.labelSelectTicketTypes")}
          hint={t("invitation.noChoiceMeansAny")}
          eventId={eventId}
          filter={({ flagHidden }) => !flagHidden}
          labelOf={labelOf}
        />
      ) : (
        <MultiSelectField
          name="ticketTypeIds"
          label={t("linkInvitation.labelSelectTicketTypes")}
          placeholder={t("invitation.anyTicketType")}
          isLoading={isLoading}
          isDropdownSearchable={types.length > 10}
          options={optionsOf(false)}
        />
      )}
      {hidden.length > 0 && (
        <MultiSelectField
          name="hiddenTicketTypeIds"
          label={hiddenLabel}
          placeholder={t("linkInvitation.placeholderTicketTypes")}
          options={hidden}
        />
      )}
      {holds.length > 0 && (
        <SelectField
          name="ticketHold"
          label={t("invitation.holdTickets")}
          placeholder={t("linkInvitation.placeholderHoldTickets")}
          isClearable
          options={holds}
        />
      )}
      <SalesStartNotice eventId={eventId} />
    </>
  );
}

/** `at` is what the names begin with, such as "recipients.0.". */
export function LimitFields({ at = "", max, onUses }: { at?: string; max?: number; onUses?: (uses: number) => void }) {
  const { t } = useTranslation("events");
  // Both numbers start at 1. Without `max`, as in the link dialog, this sets no upper limit.
  const limits = { min: 1, max, required: true };
  return (
    <FieldRow>
      <NumberField name={`${at}maxQuantity`} label={t("invitation.maximumNumberOfTickets")} {...limits} />
      <NumberField
        name={`${at}maxUses`}
        label={t("invitation.maximumNumberOfTransactions")}
        {...limits}
        onChange={(uses) => onUses?.(uses ?? 0)}
      />
    </FieldRow>
  );
}

/**
 * Fields for one person; a prefix of "recipients.0." makes the email field "recipients.0.email".
 * Raising the uses above the tickets lifts the tickets along: with 2 tickets, typing 5 uses sets
 * both to 5, provided `MOST_PER_GUEST` allows 5. A larger number is left to the field's own limit.
 * Emptied uses count as 0 and change nothing. Lowering the tickets doesn't lower the uses here;
 * `withUsesCapped` runs on saving and sending.
 */
export function RecipientFields({ at = "", maxQuantity }: { at?: string; maxQuantity: number }) {
  const { t } = useTranslation("events");
  // Needed because one field changes another: the uses field writes to `maxQuantity`.
  const { set } = useForm();
  return (
    <>
      <FieldRow>
        <TextField name={`${at}first_name`} label={t("invitation.firstName")} required isFirst={!at} />
        <TextField name={`${at}last_name`} label={t("invitation.lastName")} required />
      </FieldRow>
      <TextField
        name={`${at}email`}
        type="email"
        label={t("invitation.emailAddress")}
        required
        clean={(text) => text.trim()}
        check={(email) => !isValidEmail(email) && t("common:invalidEmail")}
      />
      <LimitFields
        at={at}
        max={MOST_PER_GUEST}
        onUses={(uses) => uses > maxQuantity && uses <= MOST_PER_GUEST && set(`${at}maxQuantity`, uses)}
      />
    </>
  );
}
