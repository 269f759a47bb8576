import type { SelectOption } from "@/kit/select/Select";
import { noted } from "@/kit/values/sentences";

interface Person extends SelectOption {
  email?: string | null;
  role?: string | null;
}

/** The names that several have. */
export function sharedNames(names: readonly string[]): Set<string> {
  const seen = new Set<string>();
  return new Set(names.flatMap((name) => (seen.has(name) ? name : (seen.add(name), []))));
}

/** People to choose from. Those of one name also say their email address, or else their role. */
export function toldApart<Option extends Person>(people: readonly Option[]): Option[] {
  const shared = sharedNames(people.map(({ label }) => label));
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
