/*
 * Draws the two travel cards of a hub: the journeys of a group of people, and the hotel of one
 * act. Both write days and times through `useHubFormat`, leave out what isn't known, and show a
 * note in place of an empty card. `onOpen` goes straight on to `HubCard`.
 */
import { useTranslation } from "react-i18next";
import { RecordRow } from "@/kit/display/RecordList";
import { comma } from "@/kit/values/sentences";
import { pickupTimeOf, type TravelReservation } from "@/travel/travel-reservations";
import type { ArtistBooking } from "../artists";
import { travelFacts } from "../acts/module-facts";
import { HubCard, HubNote } from "../HubCard";
import { useHubFormat } from "./useHubFormat";

interface JourneysCardProps {
  title: string;
  journeys: readonly TravelReservation[];
  onOpen?: () => void;
}

/** Who travels, with which flights, and where they are picked up. */
export function JourneysCard({ title, journeys, onOpen }: JourneysCardProps) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "performer" });
  const format = useHubFormat();

  // Sums up the whole journey in one line, from the first departure to the last arrival; changes
  // on the way show only in the list of flights.
  function timesOf(journey: TravelReservation): string {
    const { segments, pickupLocation } = journey;
    const pickupAt = pickupTimeOf(journey);
    // With one flight both are the same segment. With none both are undefined, and at most the
    // pickup is left to tell.
    const [first, last] = [segments[0], segments.at(-1)];
    // Only the departure carries its day. An estimated arrival replaces the scheduled one, but
    // isn't shown without it, and the pickup place is told only along with a pickup time.
    const parts = [
      first?.scheduledDepartureAt && t("departs", { time: format.dayTime(first.scheduledDepartureAt) }),
      last?.scheduledArrivalAt &&
        t("arrives", { time: format.time(last.estimatedArrivalAt ?? last.scheduledArrivalAt) }),
      pickupAt && [t("pickup", { time: format.time(pickupAt) }), pickupLocation].filter(Boolean).join(", "),
    ];
    return parts.filter(Boolean).join(" · ") || t("noTravelDetails");
  }
  return (
    <HubCard title={title} icon="airplane" onOpen={onOpen}>
      {!journeys.length && <HubNote>{t("empty.travel")}</HubNote>}
      {journeys.map((journey) => {
        const { id, travelerName, segments } = journey;
        const flights = segments.map(
          ({ flightNumber, originIata, destinationIata }) => `${flightNumber} ${originIata} → ${destinationIata}`,
        );
        return (
          <RecordRow key={id} title={travelerName} notes={timesOf(journey)}>
            {flights.join(comma())}
          </RecordRow>
        );
      })}
    </HubCard>
  );
}

interface HotelCardProps {
  artist: ArtistBooking;
  /** The name of the event's place where they stay. */
  hotel?: string;
  onOpen?: () => void;
}

export function HotelCard({ artist, hotel, onOpen }: HotelCardProps) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "performer" });
  const { t: words } = useTranslation("eventManagement", { keyPrefix: "artists.travel" });
  const format = useHubFormat();
  // `stay` picks the title: the hotel's name for `booked`, the act's own text for `custom`. Where
  // that is missing, and for other kinds of stay, the general words for `stay` are used.
  const { stay, custom } = travelFacts(artist);
  const { checkInDate, checkOutDate } = artist;
  // Either day may be missing; the gaps are filtered out before joining, so no stray comma is
  // left.
  const nights = [
    checkInDate && t("checkIn", { date: format.day(checkInDate) }),
    checkOutDate && t("checkOut", { date: format.day(checkOutDate) }),
  ];
  return (
    <HubCard title={t("cards.hotel")} icon="building" onOpen={onOpen}>
      {stay === "pending" ? (
        <HubNote>{t("empty.hotel")}</HubNote>
      ) : (
        <RecordRow
          title={(stay === "booked" && hotel) || (stay === "custom" && custom) || words(stay)}
          notes={nights.filter(Boolean).join(comma())}
        />
      )}
    </HubCard>
  );
}
