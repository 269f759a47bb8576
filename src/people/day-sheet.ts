import { flag, id, list, number, oneOf, oneOrNull, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { textOr } from "@/kernel/api/fallback-fields";
import { Cue, followsCues, showDayPath } from "./cues";

export const SHEET_KINDS = ["department", "performer", "stage"] as const;

export const NamedDepartment = record({
  id,
  key: text,
  name: text,
  /** A built-in department, whose name is shown in the reader's language. */
  isDefaultName: flag,
  colour: textOr("#bbbff4"),
});
export type NamedDepartment = Pick<Infer<typeof NamedDepartment>, "key" | "name" | "isDefaultName">;

const StayItem = record({
  key: text,
  /** "flight", "pickup", "hotel", or a call of the day. */
  kind: text,
  startsAt: optional(text),
  endsAt: optional(text),
  details: record({
    flightNumber: text,
    direction: text,
    from: text,
    to: text,
    location: text,
    driverName: text,
    vehicle: text,
    name: text,
    address: text,
    checkIn: text,
    checkOut: text,
    rooms: number,
    callKind: text,
    stage: text,
  }),
});
export type StayItem = Infer<typeof StayItem>;

const StayChange = record({
  key: text,
  change: oneOf("changed", "added", "removed"),
  kind: text,
  startsAt: optional(text),
  fields: list(record({ field: text, from: text, to: text })),
});
export type StayChange = Infer<typeof StayChange>;

/** An act's trip from its arrival to its departure, with what has changed since it last looked. */
export const WholeStay = record({
  items: list(StayItem),
  changes: list(StayChange),
  /** A moment; null before the first look. */
  lastSeenAt: optional(text),
});
export type WholeStay = Infer<typeof WholeStay>;

/** All that one team, act or stage needs on a day, and nothing else. */
export const DaySheet = record(
  {
    /** Null where the server doesn't say it. */
    kind: oneOrNull(...SHEET_KINDS),
    scopeId: text,
    name: text,
    /** Of a team's sheet. */
    department: optional(NamedDepartment),
    dayDate: text,
    cues: list(Cue),
    stages: list(record({ id, name: text, colour: text })),
    departments: list(NamedDepartment),
    runningLate: list(record({ stageId: optional(text), stageName: text, latenessMinutes: number })),
    dressingRooms: list(record({ roomName: text, occupant: text, startsAt: text, endsAt: text })),
    contacts: list(record({ name: text, role: text, phone: text, email: text })),

    // Of an act's sheet.
    setStartsAt: optional(text),
    setEndsAt: optional(text),
    stageName: text,
    hotel: optional(record({ name: text, address: text })),
    contact: optional(record({ name: text, phone: text })),
    partySize: optional(number),
    guestListCount: optional(number),
    hospitalityNotes: text,
    stay: optional(WholeStay),
  },
  { otherNames: { stay: "wholeStay" } },
);
export type DaySheet = Infer<typeof DaySheet>;

/** Where a sheet doesn't say whose it is, an act's is known by what only acts have. */
export function isOfAct(sheet: DaySheet): boolean {
  const { kind, setStartsAt, hotel, contact, partySize, guestListCount, hospitalityNotes, stay } = sheet;
  if (kind) return kind === "performer";
  const facts = [setStartsAt, hotel?.name, contact?.name, partySize, guestListCount, hospitalityNotes];
  return facts.some(Boolean) || !!stay?.items.length;
}

export interface SheetScope {
  kind: (typeof SHEET_KINDS)[number];
  id: string;
  day: string;
}

/** What the answer doesn't repeat is as it was asked for, with the `name` by which it was chosen. */
export const daySheetQuery = (eventId: string, { kind, id: scopeId, day }: SheetScope, name = "") => ({
  ...recordQuery({ path: `${showDayPath(eventId)}/day-sheet`, params: { kind, id: scopeId, day }, of: DaySheet }),
  select: (sheet: DaySheet): DaySheet => ({
    ...sheet,
    kind: sheet.kind ?? kind,
    scopeId: sheet.scopeId || scopeId,
    dayDate: sheet.dayDate || day,
    name: sheet.name || name,
  }),
  meta: {
    follows: [
      ...followsCues.meta.follows,
      "dressing_room",
      "dressing_room_booking",
      "talent_booking",
      "accommodation",
      "crew",
      "volunteer",
    ],
  },
});
