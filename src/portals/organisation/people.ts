import { flag, id, list, number, optional, pageList, record, text, type Infer } from "@/kernel/api/record";

/** Somebody who isn't on the organisation's list yet. */
export const NewPerson = record({
  personName: text,
  email: optional(text),
  role: optional(text),
  vehiclePlate: optional(text),
});
export type NewPerson = Infer<typeof NewPerson>;

const Person = record({ ...NewPerson.fields, id, hasPhoto: flag });
export type Person = Infer<typeof Person>;

/** The passes of one kind that an organisation may name people for. */
const PeopleGroup = record({
  groupId: id,
  name: text,
  /** Null for no limit. */
  quota: optional(number),
  /** Until when names are taken. */
  cutoffAt: optional(text),
  people: list(Person),
});
export type PeopleGroup = Infer<typeof PeopleGroup>;

export const PeopleData = record({ groups: pageList(PeopleGroup) });
export type PeopleData = Infer<typeof PeopleData>;

/** What else is known of somebody, in one line. */
export const detailsOf = ({ role, email, vehiclePlate }: Omit<NewPerson, "personName">, between = " · "): string =>
  [role, email, vehiclePlate].filter(Boolean).join(between);
