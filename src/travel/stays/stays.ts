import { differenceInCalendarDays, parseISO } from "date-fns";
import type { ArtistBooking } from "@/artists/artists";
import type { CrewMember } from "@/people/crew";

interface StayOf<Kind, Person> {
  /** "artist-3" or "crew-7". */
  id: string;
  kind: Kind;
  person: Person;
  name: string;
  accommodationId: string | null;
  checkInDate: string | null;
  checkOutDate: string | null;
}

/** Somebody's stay. It is kept with the person, not with the place. */
export type Stay = StayOf<"artist", ArtistBooking> | StayOf<"crew", CrewMember>;

/** Everybody who can be placed, with where they stay so far. */
export function staysOf(artists: ArtistBooking[], crew: CrewMember[]): Stay[] {
  const stayOf = <Kind extends string, Person extends ArtistBooking | CrewMember>(kind: Kind, person: Person) => {
    const { id, name, accommodationId, checkInDate, checkOutDate } = person;
    return { id: `${kind}-${id}`, kind, person, name, accommodationId, checkInDate, checkOutDate };
  };
  return [
    ...artists.map((artist) => stayOf("artist" as const, artist)),
    ...crew.map((member) => stayOf("crew" as const, member)),
  ];
}

/** From the first arrival to the last departure; null while no dates are known. */
export function periodOf(
  stays: Pick<Stay, "checkInDate" | "checkOutDate">[],
): { first: string; last: string; nights: number } | null {
  const days = stays.flatMap(({ checkInDate, checkOutDate }) => [checkInDate, checkOutDate].filter((day) => !!day));
  const [first, last] = [days.toSorted()[0], days.toSorted().at(-1)];
  if (!first || !last) return null;
  return { first, last, nights: differenceInCalendarDays(parseISO(last), parseISO(first)) };
}
