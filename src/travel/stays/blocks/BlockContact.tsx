/*
 * Lists a block's contact details, leaving out those that are absent. Email and phone become links
 * only when they look usable, and otherwise stay plain text.
 */
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { isValidEmail, mailTo } from "@/kit/values/email-address";
import type { HotelBlock } from "./hotel-blocks";

/** Whom to ask at the hotel. */
export function BlockContact({ block }: { block: Pick<HotelBlock, "contactName" | "contactEmail" | "contactPhone"> }) {
  const { contactName: name, contactEmail: email, contactPhone: phone } = block;
  // An optional plus, then five or more digits, spaces, dots, hyphens or brackets. `ext. 12` fails
  // for its letters and `1234` for its length.
  const isNumber = !!phone && /^\+?[\d\s().-]{5,}$/.test(phone);
  return (
    <div className="tw:flex tw:flex-col tw:items-start tw:wrap-anywhere">
      {name && <span>{name}</span>}
      {email && (isValidEmail(email) ? <a href={mailTo(email)}>{email}</a> : <span>{email}</span>)}
      {phone && (isNumber ? <PhoneLink phone={phone} /> : <span>{phone}</span>)}
    </div>
  );
}
