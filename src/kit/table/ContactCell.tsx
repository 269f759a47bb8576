/*
 * Shows the email with the phone number as its note, the number alone, or a dash without either.
 */
import { PhoneLink } from "../phone/PhoneLink";
import { NotedCell } from "./NotedCell";

/** How somebody is reached. */
export function ContactCell({ email, phone }: { email: string | null; phone: string | null }) {
  const number = phone ? <PhoneLink phone={phone} /> : null;
  return email ? <NotedCell notes={number}>{email}</NotedCell> : (number ?? "—");
}
