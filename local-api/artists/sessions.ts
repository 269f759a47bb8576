// Talks and workshops that ticket holders pick a place in.
import { HOUR } from "../clock.ts";
import { seededDay } from "../seed.ts";
import { toApiTime } from "../times.ts";
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";

export const sessionFields = {
  title: "",
  /** "talk", "workshop", "panel" or "other". */
  kind: "talk",
  /** "draft", "open", "finished" or "cancelled". */
  status: "draft",
  /** Moments, unlike the programme's times. */
  starts_at: noText,
  ends_at: noText,
  capacity: noNumber,
  room: noText,
  track: noText,
  /** The item of the programme that it was made from. */
  programming_item_id: noNumber,
};

export const sessions = workspaceTable(sessionFields, (world) => {
  const at = (hour: number) => toApiTime(seededDay(world, "101") + hour * HOUR);
  const session = { eventId: "101", kind: "workshop", room: "Balcony Bar" };
  return [
    {
      ...session,
      id: "1",
      title: "Songwriting in an hour",
      status: "open",
      starts_at: at(16),
      ends_at: at(17),
      capacity: 30,
    },
    { ...session, id: "2", title: "Mixing for small rooms", starts_at: at(17), ends_at: at(18), capacity: 12 },
  ];
});

/** A ticket holder's place in a session. */
export const sessionPickFields = {
  session_id: 0,
  /** The sold ticket. */
  ticket_id: "",
  /** When they were let in at the door. */
  attended_at: noText,
};

export const sessionPicks = workspaceTable(sessionPickFields, () => []);
