import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";

const Person = record({
  id,
  personName: text,
  email: optional(text),
  role: optional(text),
  vehiclePlate: optional(text),
  hasPhoto: flag,
});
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

export const PeopleData = record({ groups: list(PeopleGroup) });
export type PeopleData = Infer<typeof PeopleData>;
