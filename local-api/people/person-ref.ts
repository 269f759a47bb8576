/** Names somebody's one row, in the table of their kind. */
export interface PersonRef {
  /** An outside organisation's person has no row but their pass. */
  person_kind: "crew" | "volunteer" | "talent_booking" | "pass";
  person_id: number;
}

/** The same as one word: "volunteer:3". */
export const nameRef = ({ person_kind, person_id }: PersonRef): string => `${person_kind}:${person_id}`;

/** Two of one list are two people, also where they share a name and an address, as guards do who aren't named yet. */
export const isAnotherOfList = (one: PersonRef, other: PersonRef): boolean =>
  one.person_kind === other.person_kind && one.person_id !== other.person_id;

export function refIn(name: string): PersonRef {
  const [person_kind, id] = name.split(":");
  return { person_kind: person_kind as PersonRef["person_kind"], person_id: Number(id) };
}
