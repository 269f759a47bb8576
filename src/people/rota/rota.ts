// What the rota reads beside its shifts.
import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { rotaKeys, RotaShift, ShiftPlace } from "../shifts";
import { PersonRecord } from "../usePeopleLabels";

/** Each change of a shift, a place or an offer is told as one of its shift. */
const follows = { meta: { follows: ["shift"] } };

export const rotaPath = (eventId: string) => rotaKeys.rota(eventId).join("/");

export const MissingDocuments = record({
  personName: text,
  missing: list(record({ title: text, state: text })),
});
export type MissingDocumentsPerson = Infer<typeof MissingDocuments>;

const Candidate = record({
  personKind: text,
  personId: id,
  personName: text,
  role: optional(text),
  reasons: list(text),
  clashes: list(record({ kind: text, personName: text, hours: number, day: text })),
  /** What they wrote about when they can work, with their hours on that day. */
  said: optional(record({ from: optional(text), until: optional(text), note: optional(text) })),
  missing: list(record({ title: text, state: text })),
  record: optional(PersonRecord),
  /** Why they get no offer of the shift; null where they can. */
  leftOut: optional(text),
});
export type Candidate = Infer<typeof Candidate>;

/** Who could work a shift, the most fitting first. */
export const candidatesQuery = (eventId: string, shiftId: string) => ({
  ...listQuery({ path: `${rotaPath(eventId)}/${shiftId}/candidates`, of: Candidate }),
  ...follows,
});

const ShiftOffer = record({
  id,
  personName: text,
  /** "offered", "accepted", "declined", "filled", "withdrawn" or "expired". */
  status: text,
  /** "orin" for those that went out by themselves. */
  source: textOr("team"),
});
export type ShiftOffer = Infer<typeof ShiftOffer>;

export const shiftOffersQuery = (eventId: string, shiftId: string) => ({
  ...listQuery({ path: `${rotaPath(eventId)}/${shiftId}/offers`, of: ShiftOffer }),
  ...follows,
});

const NotHerePlace = record({
  ...ShiftPlace.fields,
  startsAt: text,
  endsAt: text,
  department: optional(text),
  role: optional(text),
  zone: optional(text),
});
export type NotHerePlace = Infer<typeof NotHerePlace>;

const OfferedShift = record({ ...RotaShift.fields, offers: list(ShiftOffer) });
export type OfferedShift = Infer<typeof OfferedShift>;

const ShiftOffersPage = record({
  /** Those with open places. */
  shifts: list(OfferedShift),
  /** Whoever should be on site by now. */
  notHere: list(NotHerePlace),
  meta: record({ canManage: trueUnlessDenied, autoSendOffers: flag, hasMore: flag }),
});

export const offersPageQuery = (eventId: string, page: number) => ({
  ...recordQuery({ path: `${rotaPath(eventId)}/offers`, params: { page }, of: ShiftOffersPage }),
  ...follows,
});

const StillComingSummary = record({
  /** Places whose person can be asked now. */
  due: number,
  autoSend: flag,
  answers: record({ yes: number, no: number, waiting: number }),
});

export const stillComingQuery = (eventId: string) => ({
  ...recordQuery({ path: `${rotaPath(eventId)}/still-coming`, of: StillComingSummary }),
  ...follows,
});

const Forecast = record({
  /** What it goes by: what was said, or else what the event knows. */
  facts: record({ capacity: optional(number), doorsOpen: text, doorsClose: text }),
  /** None where a fact is missing. */
  hours: list(record({ hour: text, onSite: number })),
  departments: list(record({ key: text, hours: list(number) })),
});
export interface ForecastFacts {
  capacity: number | null;
  doorsOpen: string;
  doorsClose: string;
}

export const forecastQuery = (eventId: string, day: string, facts: Partial<ForecastFacts> = {}) =>
  recordQuery({
    path: `${rotaPath(eventId)}/forecast`,
    params: {
      day,
      capacity: facts.capacity || undefined,
      doors_open: facts.doorsOpen || undefined,
      doors_close: facts.doorsClose || undefined,
    },
    of: Forecast,
  });

const ShiftSummaryPreview = record({
  withEmail: number,
  withoutEmail: number,
  /** What one of them gets. */
  example: optional(record({ name: text, subject: text, body: text })),
});

export const summariesQuery = (eventId: string, day: string) => ({
  ...recordQuery({ path: `${rotaPath(eventId)}/summaries`, params: { day }, of: ShiftSummaryPreview }),
  ...follows,
});
