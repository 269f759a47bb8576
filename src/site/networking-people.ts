import { list, optional, record, text, type Infer } from "@/kernel/api/record";

/** A ticket holder as the attendee directory shows them, or an exhibitor. */
export const MeetingPerson = record({
  name: text,
  jobTitle: optional(text),
  company: optional(text),
  interests: list(text),
  lookingFor: optional(text),
});
export type MeetingPerson = Infer<typeof MeetingPerson>;
