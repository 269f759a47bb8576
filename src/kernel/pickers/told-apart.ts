import type { SelectOption } from "@/kit/select/Select";
import { noted } from "@/kit/values/sentences";

interface Person extends SelectOption {
  email?: string | null;
  role?: string | null;
}

/** People to choose from. Those of one name also say their email address, or else their role. */
export function toldApart<Option extends Person>(people: readonly Option[]): Option[] {
  const seen = new Set<string>();
  const shared = new Set(people.flatMap(({ label }) => (seen.has(label) ? label : (seen.add(label), []))));
  return people.map((person) => {
    const note = person.email || person.role;
    return note && shared.has(person.label) ? { ...person, label: noted(person.label, note) } : person;
  });
}

interface Member {
  customerId: string;
  name: string;
  email: string;
}

/** The same for those of a team. */
export const memberOptions = (members: readonly Member[]) =>
  toldApart(members.map(({ customerId, name, email }) => ({ value: customerId, label: name || email, email })));
