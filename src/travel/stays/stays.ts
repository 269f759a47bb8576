import { differenceInCalendarDays, parseISO } from "date-fns";
import type { ArtistBooking } from "@/artists/artists";
import type { CrewMember } from "@/people/crew";

/** Somebody's stay. It is kept with the person, not with the place. */
export interface Stay {
  /** "artist-3" or "crew-7". */
  id: string;
  kind: "artist" | "crew";
  personId: string;
  name: string;
  accommodationId: string | null;
  checkInDate: string | null;
  checkOutDate: string | null;
}

/** Everybody who can be placed, with where they stay so far. */
export function staysOf(artists: ArtistBooking[], crew: CrewMember[]): Stay[] {
  const stayOf =
    (kind: Stay["kind"]) =>
    ({ id, name, accommodationId, checkInDate, checkOutDate }: ArtistBooking | CrewMember): Stay => ({
      id: `${kind}-${id}`,
      kind,
      personId: id,
      name,
      accommodationId,
      checkInDate,
      checkOutDate,
    });
  return [...artists.map(stayOf("artist")), ...crew.map(stayOf("crew"))];
}

/** From the first arrival to the last departure; null while no dates are known. */
export function periodOf(stays: Stay[]): { first: string; last: string; nights: number } | null {
  const days = stays.flatMap(({ checkInDate, checkOutDate }) => [checkInDate, checkOutDate].filter((day) => !!day));
  const [first, last] = [days.toSorted()[0], days.toSorted().at(-1)];
  if (!first || !last) return null;
  return { first, last, nights: differenceInCalendarDays(parseISO(last), parseISO(first)) };
}
