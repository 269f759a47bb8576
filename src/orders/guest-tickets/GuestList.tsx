/*
 * Lists the guests who are about to get tickets, with a warning above for those who already have
 * some, and lets each be edited in a dialog or removed. The list itself belongs to the parent:
 * edits and removals are passed up through callbacks, and the component keeps nothing but the
 * guest being edited.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MultiSelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import { isValidEmail } from "@/kit/values/email-address";
import { comma } from "@/kit/values/sentences";
import { ticketLabel } from "@/tickets/slot-groups";
import { AlreadyIssued } from "./AlreadyIssued";
import { NameFields, NotesAndTags, TypeAndQuantity } from "./guest-fields";
import type { GuestRecipient } from "./guest-form";
import { addOnOptions, typesOf, type GuestInventory } from "./guest-inventory";

interface GuestListProps<Guest extends GuestRecipient> {
  event: Event;
  inventory: GuestInventory;
  recipients: Guest[];
  /**
   * Gets the guest object as it was in `recipients` and the edited copy, so the parent can tell
   * which entry to replace.
   */
  onChange: (before: Guest, after: Guest) => void;
  onRemove: (guests: Guest[]) => void;
  /** Guests need no last name and no address, as those of time slots don't. */
  isLenient?: boolean;
}

/** Guests who are about to get tickets; each can be changed or removed. */
export function GuestList<Guest extends GuestRecipient>(props: GuestListProps<Guest>) {
  const { event, inventory, recipients, onChange, onRemove, isLenient } = props;
  const { t } = useTranslation("events");
  // Undefined means that the dialog is closed. The same object fills the form and later serves as
  // `before`.
  const [edited, setEdited] = useState<Guest>();
  const types = typesOf(inventory);
  const addOns = addOnOptions(inventory);
  // Trimmed because a lenient list may have guests without a last name.
  const nameOf = (guest: Guest) => `${guest.first_name} ${guest.last_name}`.trim();
  // Shows a dash when the inventory has no type with the guest's id, for example before one is
  // chosen.
  const typeOf = (guest: Guest) =>
    types.filter(({ id }) => id === guest.ticketTypeID).map((type) => ticketLabel(type))[0] ?? "—";
  // Goes through the options and not the guest's own list, so add-ons appear in the inventory's
  // order, and one that isn't on offer is left out.
  const addOnsOf = (guest: Guest) =>
    addOns.flatMap(({ value, label }) => (guest.ticketAddOns.includes(value) ? [label] : [])).join(comma());

  const columns: DataTableColumn<Guest>[] = [
    {
      key: "email",
      title: t("common:name"),
      width: "minmax(200px, 2fr)",
      render: (guest) => <PersonCell variant="condensed" name={nameOf(guest)} email={guest.email} note={guest.notes} />,
    },
    {
      key: "type",
      title: t("importGuests.fieldTicketType"),
      isMobileSummary: true,
      render: typeOf,
      // The narrow layout puts the quantity in front, such as "2 × Balcony".
      renderMobile: (guest) => `${guest.quantity} × ${typeOf(guest)}`,
      copyValueNormalizer: typeOf,
    },
    { key: "quantity", title: t("guestTickets.fieldQuantity"), width: "90px", align: "right" },
    { key: "addOns", title: t("importGuests.fieldAddOns"), render: (guest) => addOnsOf(guest) || "—" },
  ];

  // Rows are identified by position, so two guests with the same details stay separate rows.
  // Search and paging appear from the eleventh guest on. The address is trimmed both for its check
  // and on saving, so a stray space neither blocks the form nor ends up in the list.
  return (
    <>
      <AlreadyIssued eventId={event.id} guests={recipients} onRemove={onRemove} />
      <DataTable
        aria-label={t("invitation.recipients")}
        columns={columns}
        data={recipients}
        getRowId={(_, index) => index}
        isSearchable={recipients.length > 10}
        isPaginationEnabled={recipients.length > 10}
        initialPageSize={10}
        mobileBreakpoint={560}
        emptyViewProps={{ emptyDataTitle: t("invitation.noRecipientsAdded"), size: "small" }}
        rowMenu={(guest) => [
          { label: t("common:edit"), onClick: () => setEdited(guest) },
          { label: t("common:remove"), variant: "danger", onClick: () => onRemove([guest]) },
        ]}
      />
      {edited && (
        <FormDialog
          title={t("invitation.editRecipient")}
          size="lg"
          draftName={false}
          initialValues={edited}
          onSubmit={(guest) => onChange(edited, { ...guest, email: guest.email.trim() })}
          onClose={() => setEdited(undefined)}
        >
          <NameFields needsLastName={!isLenient} />
          <TextField
            name="email"
            type="email"
            label={t("guestTickets.fieldEmail")}
            required={!isLenient}
            check={(email) => !isValidEmail(email.trim()) && t("common:invalidEmail")}
          />
          <TypeAndQuantity eventId={event.id} types={types} tables={inventory.tables} />
          {addOns.length > 0 && (
            <MultiSelectField name="ticketAddOns" label={t("importGuests.fieldAddOns")} options={addOns} />
          )}
          <NotesAndTags event={event} />
        </FormDialog>
      )}
    </>
  );
}
