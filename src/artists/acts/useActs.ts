/*
 * Joins the booked artists with the programming items and the stages, so that a screen can ask
 * when and where an artist is on. Each appearance is copied once for every participant, and those
 * copies feed two paths: withFirstSets, whose result is looked up by artist id for dates, and the
 * sorted sets of one artist, which give places. Where the schedule has nothing to give, the
 * booking's own date, time and venue are used.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useCollection } from "@/workspace/useCollection";
import { artists as artistList, type ArtistBooking } from "../artists";
import { appearancesOf, placeOf, programmingItems, withFirstSets, type TimeSlotRecord } from "../programming-items";
import { isClock } from "../set-times";
import { stages as stageList } from "../stages";

/** When and where the artists are on: what the schedule has, else what their booking says. */
export function useActs() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists" });
  const format = useFormat();
  const artists = useCollection(artistList);
  const stages = useCollection(stageList).rows;
  const schedule = useCollection(programmingItems);
  const slots = appearancesOf(schedule.rows);
  // A set is each of its performers' own.
  const ownSlots = slots.flatMap((slot) => slot.participants.map(({ artistId }) => ({ ...slot, artistId })));
  const booked = new Map(withFirstSets(artists.rows, ownSlots).map((artist) => [artist.id, artist]));

  // Date and time become one text, so that comparing texts puts 2027-06-12T21:30 before
  // 2027-06-13T00:15.
  const momentOf = ({ date, startTime }: TimeSlotRecord) => `${date}T${startTime}`;
  const setsOf = ({ id }: ArtistBooking) =>
    ownSlots
      .filter(({ artistId }) => artistId === id)
      .toSorted((one, other) => momentOf(one).localeCompare(momentOf(other)));

  /** "12 Jun 2027, 21:30", or the words of the booking. */
  function whenOf(artist: ArtistBooking): string {
    const { date, setTime } = booked.get(artist.id) ?? artist;
    // A date with a "T" already carries its time, so setTime is left aside.
    if (date.includes("T")) return format.venueTime(date);
    const day = format.venueDay(date, { fallback: date });
    const time = isClock(setTime) ? format.clock(setTime) : setTime;
    return [day, time].filter(Boolean).join(", ") || t("noDate");
  }

  const placeOfSet = ({ stageId, venueLabel }: TimeSlotRecord) => placeOf({ venueId: stageId, venueLabel }, stages);

  function whereOf(artist: ArtistBooking): string {
    const [first] = setsOf(artist);
    return (first && placeOfSet(first)) || artist.venue;
  }

  /** The place, whether only the booking has a time, and every later set. */
  function placeNotesOf(artist: ArtistBooking) {
    const [first, ...later] = setsOf(artist);
    // Waits until the schedule has loaded, since before that every artist would look unscheduled.
    const isOnlyBooked = !!artist.setTime && schedule.isSuccess && !first;
    const laterSets = later.map((set) =>
      [format.shortVenueTime(momentOf(set)), placeOfSet(set)].filter(Boolean).join(", "),
    );
    // The second entry is false for an artist who has a set, so whoever shows these has to drop
    // falsy entries.
    return [whereOf(artist), isOnlyBooked && t("notScheduled"), ...laterSets];
  }

  const dateOf = ({ id }: ArtistBooking) => booked.get(id)?.date ?? "";

  return { artists, stages, setsOf, placeOfSet, whenOf, whereOf, placeNotesOf, dateOf };
}
