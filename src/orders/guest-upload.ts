// What the platform takes to issue guest tickets, whichever way the guests were named.
import { getFormat } from "@/kernel/format/useFormat";
import { readFigure } from "@/kit/values/typed-figure";

export interface AddOnChoice {
  id: string;
  quantity: number;
}

export interface GuestTicketHolder {
  first_name: string;
  last_name: string;
  email?: string;
  add_ons: AddOnChoice[];
}

/** One recipient's tickets of one type; it becomes one order. */
export interface GuestTicketUploadItem {
  first_name: string;
  last_name: string;
  email: string;
  /** A ticket type, a time slot or a table type. */
  ticketTypeID: string;
  tableTypeID?: string;
  quantity: number;
  ticketHolders: GuestTicketHolder[];
  notes?: string;
  tags?: string[];
  reservation_id?: string | null;
  seats_io_event_id?: string;
  /** The seats' ids, between commas. */
  seats_io_seats?: string;
}

export interface GuestUpload {
  items: GuestTicketUploadItem[];
  isSeatMap?: boolean;
  flagOverrideStock?: boolean;
  fromTopCustomers?: boolean;
}

/** Somebody whose details are known before a dialog opens, such as the sender of a form. */
export interface KnownRecipient {
  firstName: string;
  lastName: string;
  email: string;
}

export const MOST_PER_GUEST = 50;

/** How many tickets a cell says; NaN for what is no count, such as a phone number or a postcode. */
export function readTicketCount(cell: string): number {
  const count = Number(readFigure(cell, getFormat().locale) ?? Number.NaN);
  return count < 1000 ? count : Number.NaN;
}

export const ticketCountOf = (items: readonly { quantity: number }[]): number =>
  items.reduce((count, { quantity }) => count + quantity, 0);
