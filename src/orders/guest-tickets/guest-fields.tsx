/*
 * Holds the form fields that guest ticket dialogs share, and the warning shown when stock runs
 * short. The fields get a name but no value here, so those names tie them to the form and must
 * match the keys of its values. The stock toggle also depends on the signed-in user's rights over
 * the event.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { may } from "@/kernel/roles/rights";
import { useAppSelector } from "@/kernel/store/store";
import { FieldRow } from "@/kit/form/Field";
import { MultiSelectField, NumberField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { TicketField } from "@/tickets/TicketPicker";
import type { TicketType } from "@/tickets/ticket-type";
import { MOST_PER_GUEST } from "../guest-upload";
import type { Shortage } from "./guest-inventory";

interface TypeAndQuantityProps {
  eventId: string;
  types: TicketType[];
  /**
   * Tells which of `types` are tables; a table that isn't among `types` is ignored.
   */
  tables: TicketType[];
  /**
   * Field names that replace "ticketTypeID" and "quantity"; they then serve as the ids too.
   */
  names?: { type: string; quantity: string };
  quantityLabel?: string;
  onQuantity?: (quantity: number | null) => void;
}

/**
 * Offers just the given types, though the picker itself is told only the event. The quantity must
 * lie between 1 and MOST_PER_GUEST.
 */
export function TypeAndQuantity({ eventId, types, tables, names, quantityLabel, onQuantity }: TypeAndQuantityProps) {
  const { t } = useTranslation("events");
  const ids = new Set(types.map(({ id }) => id));
  const tableCount = tables.filter(({ id }) => ids.has(id)).length;
  // With three types, no table among them gives "Ticket", three tables give "Table", and one or
  // two give "TicketTable". An empty list counts as "Ticket".
  const kind = !tableCount ? "Ticket" : tableCount === ids.size ? "Table" : "TicketTable";
  const label = t(`guestTickets.label${kind}Type`);
  return (
    <FieldRow>
      <TicketField
        name={names?.type ?? "ticketTypeID"}
        id={names?.type}
        label={label}
        placeholder={t("guestTickets.selectTicketTableType", { type: label })}
        required
        eventId={eventId}
        withTables={tableCount > 0}
        filter={({ id }) => ids.has(id)}
      />
      <NumberField
        name={names?.quantity ?? "quantity"}
        id={names?.quantity}
        label={quantityLabel ?? t(tableCount ? "ticket.ticketTableQuantity" : "guestTickets.fieldQuantity")}
        required
        check={(quantity) =>
          (quantity < 1 && t("guestTickets.validation.quantityGreaterThanZero")) ||
          (quantity > MOST_PER_GUEST && t("guestTickets.validation.maxQuantity50"))
        }
        onChange={onQuantity}
      />
    </FieldRow>
  );
}

/** `at` is what the names begin with, such as "ticketHolders.0.". */
export function NameFields({ at = "", needsLastName = true }: { at?: string; needsLastName?: boolean }) {
  const { t } = useTranslation("events");
  return (
    <FieldRow>
      <TextField name={`${at}first_name`} label={t("guestTickets.fieldFirstName")} required />
      <TextField name={`${at}last_name`} label={t("guestTickets.fieldLastName")} required={needsLastName} />
    </FieldRow>
  );
}

/**
 * Without attendee tags on the event there is nothing to choose from, so the tag field is left
 * out.
 */
export function NotesAndTags({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  return (
    <>
      {!!event.attendeeTags?.length && (
        <MultiSelectField
          name="tags"
          label={t("guestTickets.attendeeTagsLabel")}
          placeholder={t("guestTickets.selectAttendeeTags")}
          options={event.attendeeTags.map((tag) => ({ value: tag, label: tag }))}
        />
      )}
      <TextAreaField name="notes" label={t("guestTickets.notesOptional")} rows={2} />
    </>
  );
}

/**
 * A super admin passes without a look at the event; others need the "event.manage" right for this
 * very event, and nobody passes while no user is signed in.
 */
export function useMayOverrideStock(event: Event): boolean {
  const user = useAppSelector(({ auth }) => auth.user);
  return !!user && (!!user.isSuperAdmin || may({ user, event }, "event.manage"));
}

/**
 * Only displays the numbers; StockOverride adds the toggle.
 */
export function Shortages({ shortages }: { shortages: Shortage[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  return (
    <div>
      <p className="tw:font-semibold">{t("importGuests.insufficientStock")}</p>
      {shortages.map(({ name, requested, available }) => (
        <p key={name}>
          {t("importGuests.stockDetail", {
            name,
            requested: format.number(requested),
            available: format.number(available),
          })}
        </p>
      ))}
    </div>
  );
}

/** Says what there is too little of, and lets an owner or admin issue it all the same. */
export function StockOverride({ event, shortages }: { event: Event; shortages: Shortage[] }) {
  const { t } = useTranslation("events");
  const mayOverride = useMayOverrideStock(event);
  // Has to stay below the hooks, which must run on every render, even when nothing is short.
  if (!shortages.length) return null;
  // Users without the right still see the toggle, but disabled and with a different hint.
  return (
    <Callout iconName="warning">
      <Shortages shortages={shortages} />
      <ToggleField
        name="flagOverrideStock"
        label={t("importGuests.overrideStockLabel")}
        hint={mayOverride ? t("guestTickets.stockOverrideDescription") : t("importGuests.overrideStockTooltip")}
        disabled={!mayOverride}
      />
    </Callout>
  );
}
