import { field, parse, type Schema } from "@/kernel/api/record";
import type { EmModule } from "./modules";

/** The field that holds the record's id, by what a task, a note or a document is about. */
const ID_FIELDS = {
  crew: "crewId",
  stage: "stageId",
  filmmaker: "filmmakerId",
  film: "filmId",
  jury_member: "juryMemberId",
  speaker: "speakerId",
  session: "sessionId",
  track: "trackId",
  special_guest: "specialGuestId",
  panel: "panelId",
  photo_op: "photoOpId",
  autograph_session: "autographSessionId",
  sales_vendor: "salesVendorId",
  tasting_flight: "tastingFlightId",
  demo: "demoId",
  exhibitor: "exhibitorId",
  sponsor: "sponsorId",
  volunteer: "volunteerId",
  press_member: "pressMemberId",
  athlete: "athleteId",
  team: "teamId",
  match: "matchId",
} as const;

type IdFields = typeof ID_FIELDS;
type RecordType = keyof IdFields;

export type Subject =
  | { type: "event" | "production" | "global" }
  | { type: "artist"; artistId: number }
  | { [Type in RecordType]: { type: Type } & Record<IdFields[Type], string> }[RecordType];

export type SubjectType = Subject["type"];

export function subjectFromServer(kind?: string | null, id?: string | null): Subject {
  if (kind === "artist") return { type: kind, artistId: Number.parseInt(id ?? "", 10) || 0 };
  if (kind === "event" || kind === "production" || kind === "global") return { type: kind };
  if (kind && Object.hasOwn(ID_FIELDS, kind))
    return { type: kind, [ID_FIELDS[kind as RecordType]]: id ?? "" } as unknown as Subject;
  console.error(
    `[event-management] mapTask: unknown subject_kind '${kind}' from server. Coercing to event. Update Subject discriminated union.`,
  );
  return { type: "event" };
}

/** The subject's kind and, where it is a record, the record's id. */
export function subjectToServer(subject: Subject): { kind: SubjectType; id?: string } {
  if (subject.type === "artist") return { kind: subject.type, id: String(subject.artistId) };
  if (subject.type === "event" || subject.type === "production" || subject.type === "global")
    return { kind: subject.type };
  const name = ID_FIELDS[subject.type];
  return name ? { kind: subject.type, id: (subject as unknown as Record<string, string>)[name] } : { kind: "event" };
}

/** "stage:12" */
export function subjectToKey(subject: Subject): string {
  const { kind, id } = subjectToServer(subject);
  return id === undefined ? kind : `${kind}:${id}`;
}

const BOOKED: readonly SubjectType[] = ["artist", "filmmaker", "speaker", "special_guest"];

/** The id of the booking that this is about. Speakers, filmmakers and special guests are booked like artists. */
export function bookingIdOf(subject: Subject): string | undefined {
  const { kind, id } = subjectToServer(subject);
  return BOOKED.includes(kind) ? id : undefined;
}

/** Also where one names a booking's kind and the other just calls it an artist. */
export function isSameSubject(one: Subject, other: Subject): boolean {
  const bookingId = bookingIdOf(one);
  return bookingId === undefined ? subjectToKey(one) === subjectToKey(other) : bookingIdOf(other) === bookingId;
}

/** Anything else is the event as a whole. */
export function subjectFromKey(key: string): Subject {
  const [kind = "", id] = key.split(":");
  if (kind === "production" || kind === "global") return { type: kind };
  const isKnown = id !== undefined && subjectToServer({ type: kind } as Subject).kind === kind;
  return isKnown ? subjectFromServer(kind, id) : { type: "event" };
}

export interface About {
  subject: Subject;
  /** One part of the work; all of it, unless given. */
  module?: EmModule;
}

/** Whether a task, a note or an item is about this. */
export const isAbout =
  ({ subject, module }: About) =>
  (row: { subject: Subject; module: EmModule | null }): boolean =>
    isSameSubject(row.subject, subject) && (!module || row.module === module);

interface SentSubject {
  subjectKind: string;
  subjectId: string | null;
}

/** For a record that is about something: its `subjectKind` and `subjectId` become its `subject`. */
export const withSubject = <Sent extends SentSubject>(of: Schema<Sent>) =>
  field((value) => {
    const { subjectKind, subjectId, ...row } = parse(of, value);
    return { ...row, subject: subjectFromServer(subjectKind, subjectId) };
  });

/** The same back again, for a request's body. A subject without a record clears the id of the one before. */
export function subjectBody(subject: Subject) {
  const { kind, id = null } = subjectToServer(subject);
  return { subject_kind: kind, subject_id: id };
}
