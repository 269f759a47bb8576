import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection, toServerId } from "@/workspace/collection";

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
  toBody: ({ name, role, email, phone, accommodationId, checkInDate, checkOutDate, transportNotes }) => ({
    name,
    role,
    email,
    phone,
    accommodation_id: toServerId(accommodationId),
    check_in_date: checkInDate,
    check_out_date: checkOutDate,
    transport_notes: transportNotes,
  }),
  label: "eventManagement:records.crew",
  nameOf: ({ name }) => name,
  refersTo: { accommodation: ["accommodationId", "checkInDate", "checkOutDate"] },
});
