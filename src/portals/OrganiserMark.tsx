/*
 * Describes an organiser and shows their logo, or their name where `logoUrl` is empty. Null
 * renders nothing, so callers needn't check for an organiser first.
 */
import { record, text, type Infer } from "@/kernel/api/record";

export const Organiser = record({ name: text, logoUrl: text });
export type Organiser = Infer<typeof Organiser>;

/** The organiser's logo, else their name. */
export function OrganiserMark({ organiser }: { organiser: Organiser | null }) {
  if (!organiser) return null;
  const { name, logoUrl } = organiser;
  if (!logoUrl) return <p className="tw:font-medium tw:wrap-anywhere">{name}</p>;
  return <img src={logoUrl} alt={name} className="tw:max-h-10 tw:max-w-45 tw:self-start tw:object-contain" />;
}
