/*
 * Shows the hotels and flights that a search found as cards to choose from. The hotel and flight
 * cards each boil their result down to a name and a list of notes, and a shared card lays these
 * out with the button. Choosing only calls `onChoose`; what follows is up to the caller. The
 * wording of a flight is kept in a hook of its own, so that a booking can name it in the same
 * words.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { NotedCell } from "@/kit/table/NotedCell";
import type { FlightItinerary, HotelOption } from "@/workspace/research-results";

interface OptionCardProps {
  name: string;
  notes: (string | null)[];
  onChoose: () => void;
}

/**
 * The visible button text is the same on every card, so the accessible label adds the name to tell
 * the options apart.
 */
function OptionCard({ name, notes, onChoose }: OptionCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.search" });
  return (
    <SurfaceCard className="tw:flex tw:items-start tw:justify-between tw:gap-3 tw:md:p-4">
      <NotedCell isStacked notes={notes}>
        <h3 className="tw:text-base tw:font-semibold">{name}</h3>
      </NotedCell>
      <Button size="sm" variant="tertiary" data-confirms aria-label={t("chooseNamed", { name })} onClick={onChoose}>
        {t("choose")}
      </Button>
    </SurfaceCard>
  );
}

export function HotelCard({ hotel, onChoose }: { hotel: HotelOption; onChoose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.search" });
  const format = useFormat();
  const { name, address, starRating, distanceKm, pricePerNightAmountCents: price, pricePerNightCurrency } = hotel;
  // Distance and price are compared with null because 0 is a real value for both and must still be
  // shown. A star rating of 0 is dropped like a missing one.
  const facts = [
    starRating && t("stars", { count: starRating }),
    distanceKm !== null && t("distance", { km: format.number(distanceKm) }),
    price !== null && t("perNight", { price: format.money(price, pricePerNightCurrency ?? "GBP") }),
  ];
  return (
    <OptionCard name={name} notes={[facts.filter(Boolean).join(" · "), address, hotel.notes]} onChoose={onChoose} />
  );
}

/** The words for a flight; `line` is how a booking names it. */
export function useFlightWords() {
  const format = useFormat();
  return ({ legs }: FlightItinerary) => {
    // Either half of a leg's name may be missing: a carrier without a number leaves just the
    // carrier, with no stray space.
    const name = legs
      .map(({ operatingCarrier, flightNumber }) => [operatingCarrier, flightNumber].filter(Boolean).join(" "))
      .join(", ");
    const route = legs.map(({ origin, destination, departAt }) =>
      [`${origin} → ${destination}`, departAt && format.venueTime(departAt)].filter(Boolean).join(", "),
    );
    // One leg could give "XY 12, Oslo → Bristol, 09:30". Without carrier and number the line
    // starts with the route.
    return { name, route, line: [name, ...route].filter(Boolean).join(", ") };
  };
}

export function FlightCard({ flight, onChoose }: { flight: FlightItinerary; onChoose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.search" });
  const format = useFormat();
  const { legs, pricePerPassengerAmountCents: price, priceCurrency } = flight;
  const { name, route } = useFlightWords()(flight);
  // Stops are added up over all legs, so a return with one stop out and none back counts 1. The
  // sum is shown even when it is 0.
  const facts = [
    t("stops", { count: legs.reduce((sum, { stops }) => sum + stops, 0) }),
    price !== null && t("perPerson", { price: format.money(price, priceCurrency ?? "GBP") }),
  ];
  return (
    <OptionCard
      name={name || t("flight")}
      notes={[...route, facts.filter(Boolean).join(" · "), flight.notes]}
      onChoose={onChoose}
    />
  );
}
