import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";
import { figuresOf, isTicketRow, type WizardRow } from "./rows";

/** A row's name, to which a time slot adds its start: those of a group would all read the same. */
export const rowName = (row: WizardRow, format: Format): string =>
  [figuresOf(row).name, isTicketRow(row) && row.slotGroupName && format.venueTime(row.checkInStart)]
    .filter(Boolean)
    .join(", ");

/** "£25" and "£12.50". */
export const formatRowPrice = (amount: string | number, currency: string, format: Format): string =>
  format.money(decimalToMinor(amount, currency), currency, { trailingZeroDisplay: "stripIfInteger" });
