// The values of the guest ticket form, and the upload that they make.
import type { TFunction } from "i18next";
import { isValidEmail } from "@/kit/values/email-address";
import type { ChartSeat, GuestSeating } from "../guest-seating";
import { MOST_PER_GUEST, type GuestTicketHolder, type GuestTicketUploadItem } from "../guest-upload";
import type { KnownRecipient } from "../guest-upload";
import type { GuestInventory } from "./guest-inventory";

/** One line of a guest list. */
export interface GuestRecipient {
  first_name: string;
  last_name: string;
  email: string;
  quantity: number;
  ticketTypeID: string;
  /** Ids; every ticket gets one of each. */
  ticketAddOns: string[];
  notes: string;
  tags: string[];
}

export interface GuestSeatTicket extends GuestTicketHolder {
  seats_io_seats: string;
  seats_io_event_id: string;
  seatsIoLabel: string;
  /** "" where the seat's category has no ticket type. */
  ticketTypeId: string;
  ticketTypeOptions: { value: string; label: string }[];
}

export interface GuestFormValues {
  selectedTab: "regular" | "ticketsOnMap";
  email: string;
  confirmEmail: string;
  ticketTypeID: string;
  quantity: number | null;
  /** Those beyond the quantity stay, so that a mistyped quantity loses no names. */
  ticketHolders: GuestTicketHolder[];
  /** The night that seats are picked for. Another one starts without seats. */
  seatsIoActiveId: string;
  seat_io_tickets: GuestSeatTicket[];
  notes: string;
  tags: string[];
  recipients: GuestRecipient[];
  flagOverrideStock: boolean;
}

/** How the guests are named: one with a holder per ticket, one with a holder per seat, or a list. */
export type GuestWay = "form" | "seats" | "list";

const ALL_NIGHTS = "main";

const NOBODY: GuestTicketHolder = { first_name: "", last_name: "", add_ons: [] };

export const withHoldersFor = (quantity: number | null, holders: GuestTicketHolder[]): GuestTicketHolder[] =>
  Array.from(
    { length: Math.max(holders.length, Math.min(quantity ?? 0, MOST_PER_GUEST)) },
    (_, place) => holders[place] ?? NOBODY,
  );

/** The tickets for the chart's selection. A seat that was picked before keeps what was typed for it. */
export const seatTicketsOf = (
  seats: ChartSeat[],
  seating: GuestSeating,
  activeId = ALL_NIGHTS,
  before: GuestSeatTicket[] = [],
) =>
  seats.map(({ id, label, category }): GuestSeatTicket => {
    const types = seating.categories.find((each) => each.category === category)?.ticketTypes ?? [];
    return (
      before.find((seat) => seat.seats_io_seats === id) ?? {
        ...NOBODY,
        seats_io_seats: id,
        seats_io_event_id: seating.chartEventIdOf(activeId),
        seatsIoLabel: label,
        ticketTypeId: types[0]?.ticketType ?? "",
        ticketTypeOptions: types.map((type) => ({ value: type.ticketType, label: type.label })),
      }
    );
  });

export const blankGuestForm = (recipient?: KnownRecipient, seating?: GuestSeating): GuestFormValues => ({
  selectedTab: "regular",
  email: recipient?.email ?? "",
  confirmEmail: recipient?.email ?? "",
  ticketTypeID: "",
  quantity: 1,
  ticketHolders: [{ ...NOBODY, first_name: recipient?.firstName ?? "", last_name: recipient?.lastName ?? "" }],
  seatsIoActiveId: seating?.activeId ?? ALL_NIGHTS,
  seat_io_tickets: seating?.seats ? seatTicketsOf(seating.seats, seating, seating.activeId) : [],
  notes: "",
  tags: [],
  recipients: [],
  flagOverrideStock: false,
});

/** The rules over several fields; those of one field stand beside it. */
export function validateGuestTicketForm({ email, confirmEmail }: GuestFormValues, t: TFunction) {
  return {
    email: !!email.trim() && !isValidEmail(email.trim()) && t("common:invalidEmail"),
    confirmEmail:
      !!confirmEmail.trim() && confirmEmail.trim() !== email.trim() && t("events:guestTickets.validation.confirmEmail"),
  };
}

const namesOf = (person?: Pick<GuestTicketHolder, "first_name" | "last_name">) => ({
  first_name: person?.first_name.trim() ?? "",
  last_name: person?.last_name.trim() ?? "",
});

const holderOf = (holder: GuestTicketHolder): GuestTicketHolder => ({ ...namesOf(holder), add_ons: holder.add_ons });

function buildTicketHolders(recipient: GuestRecipient, count: number): GuestTicketHolder[] {
  const add_ons = recipient.ticketAddOns.map((id) => ({ quantity: 1, id }));
  return Array.from({ length: count }, () => ({ ...namesOf(recipient), email: recipient.email, add_ons }));
}

export const listItems = (recipients: GuestRecipient[]): GuestTicketUploadItem[] =>
  recipients.map((recipient) => {
    const { email, ticketTypeID, quantity, notes, tags } = recipient;
    const ticketHolders = buildTicketHolders(recipient, quantity);
    return { ...namesOf(recipient), email, ticketTypeID, quantity, ticketHolders, notes, tags };
  });

function seatItems({ email, seat_io_tickets: seats }: GuestFormValues): GuestTicketUploadItem[] {
  return [...new Set(seats.map((seat) => seat.ticketTypeId))].map((ticketTypeID) => {
    const own = seats.filter((seat) => seat.ticketTypeId === ticketTypeID);
    return {
      ...namesOf(own[0]),
      email: email.trim(),
      ticketTypeID,
      quantity: own.length,
      ticketHolders: own.map(holderOf),
      seats_io_event_id: own[0]?.seats_io_event_id,
      seats_io_seats: own.map((seat) => seat.seats_io_seats).join(","),
    };
  });
}

export function uploadItemsOf(values: GuestFormValues, way: GuestWay, { tables }: GuestInventory) {
  if (way === "list") return listItems(values.recipients);
  if (way === "seats") return seatItems(values);
  const { ticketTypeID, tags } = values;
  const quantity = values.quantity ?? 0;
  const item: GuestTicketUploadItem = {
    ...namesOf(values.ticketHolders[0]),
    email: values.email.trim(),
    ticketTypeID,
    tableTypeID: tables.some(({ id }) => id === ticketTypeID) ? ticketTypeID : "",
    quantity,
    ticketHolders: values.ticketHolders.slice(0, quantity).map(holderOf),
    notes: values.notes.trim(),
    tags,
  };
  return [item];
}

const FIELD_LABELS: [start: string, key: string][] = [
  ["ticketTypeID", "fieldTicketType"],
  ["quantity", "fieldQuantity"],
  ["email", "fieldEmail"],
  ["first_name", "fieldFirstName"],
  ["last_name", "fieldLastName"],
  ["notes", "fieldNotes"],
  ["ticketHolders", "fieldTicketHolders"],
  ["tags", "fieldTags"],
  ["recipients[", "fieldRecipientsFromCsv"],
];

/** The labels of the fields that the server refused; a list's fields share one. */
export function refusedLabels(fields: string[], t: TFunction): string[] {
  const labels = fields.map((field) => {
    const key = FIELD_LABELS.find(([start]) => field.startsWith(start))?.[1];
    return key ? t(`events:guestTickets.${key}`) : field;
  });
  return [...new Set(labels)];
}
