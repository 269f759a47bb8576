/*
 * Describes holds as the server sends them and holds every request about them: list, detail, save
 * and decision. The paths all grow from holdsPath, and answers are read through the record types.
 * A form works on a HoldDraft, made by emptyHold or holdDraftOf and turned into a request body by
 * saveHold.
 */
import { apiClient } from "@/kernel/api/api-client";
import { list, moment, number, readSaved, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { lastDayOf, VenueHold } from "../work/records";
import { venuePath } from "../work/venue-work";

const HoldEntry = record({
  /** "placed", "moved", "note" for a challenge that it sent, or the status that it came to. */
  kind: text,
  rank: number,
  at: moment,
  /** "person", "orin" or "system". */
  actorKind: text,
  actorName: text,
});

/**
 * Has all the fields of a VenueHold plus the history, so a loaded detail can go wherever a plain
 * hold is asked for, such as the badge or actionsOf.
 */
export const HoldDetail = record({ ...VenueHold.fields, history: list(HoldEntry) });
export type HoldDetail = Infer<typeof HoldDetail>;

const holdsPath = (brandId: string) => `${venuePath(brandId)}/holds`;

export const holdsQuery = (brandId: string, eventId?: string) =>
  pagedQuery({ path: holdsPath(brandId), of: VenueHold, paging: "either", params: { event_id: eventId } });

/**
 * The id is encoded because it becomes a single path segment.
 */
export const holdQuery = (brandId: string, holdId: string) =>
  recordQuery({ path: `${holdsPath(brandId)}/${encodeURIComponent(holdId)}`, of: HoldDetail });

/**
 * The keys are the names of the form's fields. HoldDraft is derived from this object, so a field
 * added here is also demanded of holdDraftOf by the type checker.
 */
export const emptyHold = {
  spaceId: "",
  startsOn: "",
  endsOn: "",
  holdFor: "",
  startTime: "",
  endTime: "",
  contactName: "",
  contactEmail: "",
  expiresOn: "",
  eventId: "",
};
/**
 * Only a draft made from an existing hold has a version.
 */
export type HoldDraft = typeof emptyHold & { version?: number };

/**
 * Copies by name, which keeps fields like status and rank out of the request. A missing event
 * becomes "", as the form holds text.
 */
export const holdDraftOf = (hold: VenueHold): HoldDraft => {
  const { spaceId, startsOn, endsOn, holdFor, startTime, endTime, contactName, contactEmail, expiresOn } = hold;
  const own = { spaceId, startsOn, endsOn, holdFor, startTime, endTime, contactName, contactEmail, expiresOn };
  return { ...own, eventId: hold.eventId ?? "", version: hold.version };
};

/**
 * Updates with an id, creates without one. The name is trimmed and the last day goes through
 * lastDayOf first, so the server gets the cleaned values while the form's draft stays untouched.
 */
export async function saveHold(brandId: string, holdId: string | undefined, draft: HoldDraft, attempt: Attempt) {
  const body = toServerBody({ ...draft, holdFor: draft.holdFor.trim(), endsOn: lastDayOf(draft) });
  const answer = holdId
    ? await apiClient.patch(`${holdsPath(brandId)}/${holdId}`, body, attempt)
    : await apiClient.post(holdsPath(brandId), body, attempt);
  return readSaved(VenueHold, answer, undefined);
}

/**
 * Each word is also the last segment of the request's path, so it must match the server's.
 */
type Decision = "confirm" | "challenge" | "release" | "give-date";

/** The server checks whether the hold as it is by now allows it. */
export const decide = (
  brandId: string,
  { id: holdId }: VenueHold,
  decision: Decision,
  values: object,
  attempt: Attempt,
) => apiClient.post(`${holdsPath(brandId)}/${holdId}/${decision}`, toServerBody(values), attempt);
