import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureDetails, isVersionConflict } from "@/kernel/api/failures";
import { list, parse, readAnswer } from "@/kernel/api/record";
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

type PersonRef = Pick<Candidate, "personKind" | "personId">;

interface NewPlaces {
  shiftId: string;
  people: PersonRef[];
  /** Why those who lack a document are put on the shift all the same. */
  reason?: string;
}

export const toPersonRefs = (people: PersonRef[]) =>
  people.map(({ personKind, personId }) => ({ person_kind: personKind, person_id: Number(personId) }));

/** Changes a place's status, which shows at once in every list. */
export function useSetPlaceStatus(eventId: string, told: Pick<WriteOptions<PlaceChange, void>, "success" | "failure">) {
  const shown = useRotaOptimisticUpdate(eventId);
  return useWrite<PlaceChange, void>({
    async write({ place, status }) {
      const before = await shown.snapshot();
      shown.apply(before, place.assignmentId, (held) => ({ ...held, status }));
      try {
        const body = { status, expected_version: place.version };
        const answer = await apiClient.patch(`${rotaPath(eventId)}/places/${place.assignmentId}`, body);
        takeRow(shifts, eventId, readAnswer(RotaShift, answer));
      } catch (failure) {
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
        const answer = await apiClient.post(`${rotaPath(eventId)}/${shiftId}/places`, body, attempt);
        takeRow(shifts, eventId, readAnswer(RotaShift, answer));
        return [];
      } catch (failure) {
        if (failureCode(failure) !== "missing_documents") throw failure;
        return parse(list(MissingDocuments), failureDetails(failure).people);
      }
    },
    refreshes,
    success: (stopped, { people }) =>
      stopped.length ? undefined : t("rota.toasts.peopleAdded", { count: people.length }),
    failure: errorMessage,
  });
  const setStatus = useSetPlaceStatus(eventId, {
    success: (_, { place, status }) =>
      status === "removed" && place.status === "confirmed" ? t("rota.tellThem") : undefined,
    failure: (failure) => (isVersionConflict(failure) ? t("errors.conflict") : errorMessage(failure)),
  });
  return { add, setStatus };
}
