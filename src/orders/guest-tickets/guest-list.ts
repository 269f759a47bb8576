import Papa from "papaparse";
import { isValidEmail } from "@/kit/values/email-address";
import { MOST_PER_GUEST, type GuestRecipient } from "./guest-recipients";

/** The keys of the texts for what is wrong with a guest, by field. */
export function guestProblems({ firstName, lastName, email, quantity }: GuestRecipient) {
  const problems: Partial<Record<keyof GuestRecipient, string>> = {};
  if (!firstName.trim()) problems.firstName = "common:required";
  if (!lastName.trim()) problems.lastName = "common:required";
  if (!isValidEmail(email.trim())) problems.email = "emailTicketHolders.errorInvalidEmail";
  if (!Number.isInteger(quantity) || quantity < 1)
    problems.quantity = "guestTickets.validation.quantityGreaterThanZero";
  else if (quantity > MOST_PER_GUEST) problems.quantity = "guestTickets.validation.maxQuantity50";
  return problems;
}

/** The guests of a file of first name, last name, e-mail and quantity, and the numbers of the lines that hold none. */
export function readGuestList(csv: string): { guests: GuestRecipient[]; badLines: number[] } {
  const guests: GuestRecipient[] = [];
  const badLines: number[] = [];
  for (const [place, cells] of Papa.parse<string[]>(csv).data.entries()) {
    const [firstName = "", lastName = "", email = "", quantity = ""] = cells.map((cell) => cell.trim());
    const isHeader = place === 0 && /^e-?mail/i.test(email) && !email.includes("@");
    if (isHeader || !cells.join("").trim()) continue;
    const guest = { firstName, lastName, email, quantity: Number(quantity || 1) };
    if (Object.keys(guestProblems(guest)).length) badLines.push(place + 1);
    else guests.push(guest);
  }
  return { guests, badLines };
}
