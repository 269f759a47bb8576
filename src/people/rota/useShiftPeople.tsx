/*
 * Finds the full record, and from it the phone number, behind each place on a shift. The kind
 * picks one of three lists and the id finds the person in it.
 */
import { useQuery } from "@tanstack/react-query";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { collectionQuery } from "@/workspace/collection-rows";
import { crew as crewList } from "../crew";
import { passes as passList } from "../passes";
import type { ShiftPlace } from "../shifts";
import { volunteers as volunteerList } from "../volunteers";

type Place = Pick<ShiftPlace, "personKind" | "personId">;

/** The records of these people, such as those who hold a shift's places; each list is read only where it has one of them. */
export function useShiftPeople(eventId: string, places: readonly Place[], canManage: boolean) {
  // A place without a personId has no record to look up, so it doesn't cause a list to be read.
  const has = (kind: string) => places.some(({ personKind, personId }) => personKind === kind && personId);
  const crew = useQuery({ ...collectionQuery(crewList, eventId), enabled: has("crew") }).data;
  const volunteers = useQuery({ ...collectionQuery(volunteerList, eventId), enabled: has("volunteer") }).data;
  // Passes are asked for only on behalf of somebody who can manage.
  const passes = useQuery({ ...collectionQuery(passList, eventId), enabled: canManage && has("pass") }).data;
  const byKind: Record<string, { id: string; email: string | null; phone: string | null }[] | undefined> = {
    crew,
    volunteer: volunteers,
    pass: passes,
  };

  // Undefined for another kind, an unknown id, or a list that hasn't arrived.
  const personOf = ({ personKind, personId }: Place) => byKind[personKind]?.find(({ id }) => id === personId);
  function phoneOf(place: Place) {
    const phone = personOf(place)?.phone;
    return phone && <PhoneLink phone={phone} />;
  }
  return { volunteers, passes, personOf, phoneOf };
}
