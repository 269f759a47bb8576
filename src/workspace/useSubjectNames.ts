// oxlint-disable no-restricted-imports -- a subject is a record of any area; no record file imports this one
import { useQueries } from "@tanstack/react-query";
import { artists } from "@/artists/artists";
import { stages } from "@/artists/stages";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { crew } from "@/people/crew";
import { volunteers } from "@/people/volunteers";
import { autographSessions, photoOpSessions, tastingFlights } from "@/site/bookable-sessions";
import { exhibitors } from "@/site/exhibitors";
import { eventFilms, juryMembers } from "@/site/films";
import { pressAccreditations } from "@/site/press-accreditations";
import { sponsors } from "@/site/sponsors";
import { traders } from "@/site/traders";
import type { Collection, WorkspaceRecord } from "./collection";
import { collectionQuery } from "./collection-rows";
import { subjectFromServer, subjectToServer, type Subject, type SubjectType } from "./subject";

const LISTS = {
  artists,
  crew,
  stages,
  eventFilms,
  juryMembers,
  salesVendors: traders,
  tastingFlights,
  photoOpSessions,
  autographSessions,
  exhibitors,
  sponsors,
  volunteers,
  pressAccreditations,
};
type Lists = typeof LISTS;
type ListName = keyof Lists;

/** The records that can be a subject. A list that isn't in use, or hasn't arrived, is missing. */
type SubjectLookups = {
  [Name in ListName]?: Lists[Name] extends Collection<infer Row> ? Row[] : never;
};

const LIST_OF: Partial<Record<SubjectType, ListName>> = {
  artist: "artists",
  // These are booked like artists.
  filmmaker: "artists",
  speaker: "artists",
  special_guest: "artists",
  crew: "crew",
  stage: "stages",
  film: "eventFilms",
  jury_member: "juryMembers",
  sales_vendor: "salesVendors",
  tasting_flight: "tastingFlights",
  photo_op: "photoOpSessions",
  autograph_session: "autographSessions",
  exhibitor: "exhibitors",
  sponsor: "sponsors",
  volunteer: "volunteers",
  press_member: "pressAccreditations",
};

const NAMES = Object.keys(LISTS) as ListName[];
const listNamed = (name: ListName) => LISTS[name] as unknown as Collection<WorkspaceRecord>;

/** The names of what tasks, notes and documents are about. It loads the lists of the given kinds only. */
export function useSubjectNames(types: readonly SubjectType[]) {
  const { id: eventId } = useOpenEvent();
  const used = new Set(types.map((type) => LIST_OF[type]));
  const lookups = useQueries({
    queries: NAMES.map((name) => ({ ...collectionQuery(listNamed(name), eventId), enabled: used.has(name) })),
    combine: (lists) => Object.fromEntries(NAMES.map((name, at) => [name, lists[at]?.data])) as SubjectLookups,
  });

  /** Nothing for the event as a whole, and for a record that is gone. */
  function nameOf(subject: Subject): string | undefined {
    const name = LIST_OF[subject.type];
    const { id } = subjectToServer(subject);
    const row = name && (lookups[name] as WorkspaceRecord[] | undefined)?.find((each) => each.id === id);
    return row && listNamed(name).nameOf(row);
  }

  /** The records of a kind that can be a subject, each with its name. */
  function subjectsOf(type: SubjectType): { subject: Subject; name: string }[] {
    const list = LIST_OF[type];
    if (!list) return [];
    const isOfKind = (row: object) => !("participantKind" in row) || row.participantKind === type;
    return ((lookups[list] ?? []) as WorkspaceRecord[])
      .filter(isOfKind)
      .map((row) => ({ subject: subjectFromServer(type, row.id), name: listNamed(list).nameOf(row) }));
  }
  return { lookups, nameOf, subjectsOf };
}
