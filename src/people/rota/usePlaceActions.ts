/*
 * Puts people on shifts and changes the status of the places they hold. A status change shows in
 * the cached lists before the request goes out and is undone if the request fails, while an
 * addition shows nothing until the server answers. Both hand the answer to the same step, which
 * takes a whole shift into the collection, and both name the rota's path to be refreshed. A
 * refusal over missing documents is returned as a result, so that the caller learns whom it
 * concerns; other failures are thrown.
 */
import { apiClient } from "@/kernel/api/api-client";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { failureDetails, isVersionConflict } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { contentOf, parse } from "@/kernel/api/record";
import { useWrite, type WriteOptions } from "@/kernel/form/useWrite";
import { takeRow } from "@/workspace/collection-rows";
import { RotaShift, shifts, type ShiftPlace } from "../shifts";
import { useStaffingLabels } from "./useStaffingLabels";
import { MissingDocuments, rotaPath, type Candidate, type MissingDocumentsPerson } from "./rota";
import { useRotaOptimisticUpdate } from "./useRotaOptimisticUpdate";

interface PlaceChange {
  place: ShiftPlace;
  status: ShiftPlace["status"];
}

/**
 * Kind and id together, as the record is looked up by both.
 */
type PersonRef = Pick<Candidate, "personKind" | "personId">;

interface NewPlaces {
  shiftId: string;
  people: PersonRef[];
  /** Why those who lack a document are put on the shift all the same. */
  reason?: string;
}

/**
 * The server takes numeric ids, so "42" goes out as 42. An id must be digits: "" would become 0,
 * and other text NaN, which JSON writes as null.
 */
export const toPersonRefs = (people: PersonRef[]) =>
  people.map(({ personKind, personId }) => ({ person_kind: personKind, person_id: Number(personId) }));

/** The answer may be the place alone; the rota is read again in any case. */
function takeShift(eventId: string, { data }: { data: unknown }): void {
  // Only a whole shift has assignments; a place has none. An empty list still counts, since [] is
  // truthy.
  const answer = contentOf(data);
  if (readRecord(answer).assignments) takeRow(shifts, eventId, parse(RotaShift, answer));
}

/** Whom a refusal lists for lack of a document. */
function stoppedBy(failure: unknown): MissingDocumentsPerson[] {
  // The people may stand in the details themselves or under their data. Those with nothing missing
  // are dropped, so an empty result means that the refusal had another cause.
  const { people, data } = failureDetails(failure);
  const listed = parse(listOrNone(MissingDocuments), people ?? readRecord(data).people);
  return listed.filter(({ missing }) => missing.length);
}

/** Changes a place's status, which shows at once in every list. */
export function useSetPlaceStatus(eventId: string, told: Pick<WriteOptions<PlaceChange, void>, "success" | "failure">) {
  const shown = useRotaOptimisticUpdate(eventId);
  return useWrite<PlaceChange, void>({
    async write({ place, status }) {
      // Must come first and be awaited: it stops reads under way, which could otherwise put the
      // old status back over the new one.
      const before = await shown.snapshot();
      shown.apply(before, place.assignmentId, (held) => ({ ...held, status }));
      try {
        // The version that the caller saw, so that a place changed meanwhile can be refused as a
        // conflict.
        const body = { status, expected_version: place.version };
        takeShift(eventId, await apiClient.patch(`${rotaPath(eventId)}/places/${place.assignmentId}`, body));
      } catch (failure) {
        // Needs the same snapshot that apply was given, as apply notes in it what each list shows.
        // Throwing again afterwards lets the caller's failure text appear.
        shown.restore(before);
        throw failure;
      }
    },
    refreshes: { path: rotaPath(eventId) },
    ...told,
  });
}

/** Who is on a shift. */
export function usePlaceActions(eventId: string) {
  const { t, errorMessage } = useStaffingLabels();
  const refreshes = { path: rotaPath(eventId) };

  /** Gives back whoever was stopped for lack of a document; then nobody was added. */
  const add = useWrite<NewPlaces, MissingDocumentsPerson[]>({
    async write({ shiftId, people, reason }, attempt) {
      const body = { people: toPersonRefs(people), reason };
      try {
        takeShift(eventId, await apiClient.post(`${rotaPath(eventId)}/${shiftId}/places`, body, attempt));
        return [];
      } catch (failure) {
        const stopped = stoppedBy(failure);
        // Without anybody listed this is an ordinary failure. Returning the list instead would
        // look like success.
        if (!stopped.length) throw failure;
        return stopped;
      }
    },
    refreshes,
    // Also runs when people were stopped, and then says nothing.
    success: (stopped, { people }) =>
      stopped.length ? undefined : t("rota.toasts.peopleAdded", { count: people.length }),
    failure: errorMessage,
  });
  const setStatus = useSetPlaceStatus(eventId, {
    // The place still has its status from before the change, since the lists get copies: confirmed
    // to removed brings the reminder, invited to removed doesn't.
    success: (_, { place, status }) =>
      status === "removed" && place.status === "confirmed" ? t("rota.tellThem") : undefined,
    failure: (failure) => (isVersionConflict(failure) ? t("errors.conflict") : errorMessage(failure)),
  });
  return { add, setStatus };
}
