import { PhoneText } from "../phone/PhoneLink";
import { NotedCell } from "./NotedCell";

/** How somebody is reached. */
export function ContactCell({ email, phone }: { email: string | null; phone: string | null }) {
  const number = phone ? <PhoneText phone={phone} /> : null;
  return email ? <NotedCell notes={number}>{email}</NotedCell> : (number ?? "—");
}
