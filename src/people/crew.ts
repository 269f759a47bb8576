/*
 * Describes the record of one crew member and hands that shape to `collection`, with the name as
 * its title and the accommodation id and both stay dates listed together as its reference to an
 * accommodation.
 */
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const CrewMember = record({
  id,
  name: text,
  role: text,
  email: optional(text),
  phone: optional(text),
  accommodationId: optional(text),
  checkInDate: optional(text),
  checkOutDate: optional(text),
  transportNotes: optional(text),
  version: number,
});
export type CrewMember = Infer<typeof CrewMember>;

export const crew = collection({
  path: "crew",
  kind: "crew",
  of: CrewMember,
  label: "eventManagement:records.crew",
  nameOf: ({ name }) => name,
  refersTo: { accommodation: ["accommodationId", "checkInDate", "checkOutDate"] },
});
