/*
 * Lists the flights of a search with tabs for sorting, filters and a card for each flight. The
 * filters live in one state object, and the visible list is worked out anew from the offers on
 * each render, so nothing has to be kept in step. A card opens either its details or its fares,
 * and choosing a fare hands the finished choice to the caller.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RangeSlider } from "@/kit/inputs/RangeSlider";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Fold } from "@/kit/layout/Fold";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import type { TravelChoice } from "./choice";
import { FlightFareOption, FlightLegDetails, FlightLegSummary } from "./flight-legs";
import { allAirlines, arrangeFlights, DAY_PARTS, flightItem, NO_FILTERS, type FlightItem } from "./flight-filters";
import { arrivalBeforeEvent } from "./flights";
import type { TravelOffers } from "./travel-client";
import type { TravelEvent } from "./useTravelEvent";
import { useTravelFormat } from "./useTravelFormat";

interface FlightResultsProps {
  offers: TravelOffers;
  event: TravelEvent;
  /**
   * Receives the fare's reference and total along with the legs and the fare, so the next step
   * needs no lookup in the offers.
   */
  onChoose: (choice: TravelChoice) => void;
}

/** The flights that were found; one opens with its fares. */
export function FlightResults({ offers, event, onChoose }: FlightResultsProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // Kept apart from the offers, so a new set of offers passed to the same mounted list is still
  // filtered as before.
  const [filters, setFilters] = useState(NO_FILTERS);
  // Only folds the extra filters away; those already set keep working while they are hidden.
  const [showsMore, setShowsMore] = useState(false);
  // The heading counts this list, not all offers. If it is empty, the message depends on whether
  // there were any flights before filtering.
  const shown = arrangeFlights(offers.flights, filters, offers.orders);
  // Merges into the filters of the current render, so a handler that changes several at once must
  // do so in a single call; a second call would undo the first.
  const change = (changes: Partial<typeof filters>) => setFilters({ ...filters, ...changes });
  // End of the duration slider: the longest trip, rounded up to the next half hour, so 200 minutes
  // give 210. Unknown durations count as 0. The floor of 90 keeps the end above the slider's start
  // of 60, even without any flights.
  const longest = Math.ceil(Math.max(90, ...offers.flights.map((flight) => flightItem(flight).minutes ?? 0)) / 30) * 30;
  // Without a limit the slider rests at its end. Moving it stores a number of minutes.
  const maxMinutes = filters.maxMinutes ?? longest;
  // The select needs a real value for "any", so -1 stands in for it and is turned back into null
  // on change. 0 is a true limit, which is why the code tests with `??` and `>= 0` and not for
  // truthiness.
  const stops = [
    { value: -1, label: t("flight.anyStops") },
    { value: 0, label: t("nonstop") },
    { value: 1, label: t("flight.oneStopOrFewer") },
  ];
  const dayParts = DAY_PARTS.map((value) => ({ value, label: t(`flight.dayParts.${value}`) }));
  // Taken from all offers and not from the filtered ones, so picking one airline doesn't remove
  // the others from the menu.
  const airlines = allAirlines(offers.flights).map((value) => ({ value, label: value }));

  return (
    <>
      <h2 className="tw:text-lg tw:font-semibold">{t("flightsFound", { count: shown.length })}</h2>
      <TabsGroup
        aria-label={t("flight.sortTabs")}
        tabs={(["best", "cheapest", "fastest"] as const).map((value) => ({ value, label: t(`flight.tabs.${value}`) }))}
        selectedValue={filters.sort}
        onChange={(sort) => change({ sort })}
      />
      <fieldset aria-label={t("flight.filters")} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
        <div className="tw:flex tw:flex-wrap tw:items-end tw:gap-x-4 tw:gap-y-3">
          <Select
            size="sm"
            label={t("flight.stopsFilter")}
            options={stops}
            value={stops.find(({ value }) => value === (filters.maxStops ?? -1))}
            onChange={(option) => change({ maxStops: option && option.value >= 0 ? option.value : null })}
            className="tw:w-52"
          />
          <TwCheckbox
            label={t("flight.carryOnFilter")}
            checked={filters.isWithCarryOn}
            onChange={({ target }) => change({ isWithCarryOn: target.checked })}
            className="tw:min-h-8 tw:items-center"
          />
          <TwCheckbox
            label={t("flight.checkedBagFilter")}
            checked={filters.isWithCheckedBag}
            onChange={({ target }) => change({ isWithCheckedBag: target.checked })}
            className="tw:min-h-8 tw:items-center"
          />
          <Button size="sm" variant="ghost" aria-expanded={showsMore} onClick={() => setShowsMore(!showsMore)}>
            {t("flight.moreFilters")}
          </Button>
        </div>
        <Fold isOpen={showsMore} className="tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-3">
          <Select
            size="sm"
            label={t("flight.departureTime")}
            options={dayParts}
            value={dayParts.find(({ value }) => value === filters.leaves)}
            onChange={(option) => change({ leaves: option?.value ?? "any" })}
          />
          <Select
            isMulti
            size="sm"
            label={t("flight.airlines")}
            placeholder={t("any")}
            options={airlines}
            value={airlines.filter(({ value }) => filters.airlines.includes(value))}
            onChange={(options) => change({ airlines: options.map(({ value }) => value) })}
          />
          <div className="tw:flex tw:flex-col tw:gap-1.5 tw:text-sm">
            <span className="tw:font-medium">{t("flight.maxDuration", { duration: format.duration(maxMinutes) })}</span>
            <RangeSlider
              ariaLabel={t("flight.maxDurationLabel")}
              ariaValueText={format.duration(maxMinutes)}
              min={60}
              max={longest}
              step={30}
              value={maxMinutes}
              onChange={(minutes) => change({ maxMinutes: minutes })}
            />
          </div>
        </Fold>
      </fieldset>
      {!shown.length && (
        <EmptyState iconName="airplane" title={offers.flights.length ? t("flight.noMatchesDetail") : t("noResults")} />
      )}
      <ul className="tw:flex tw:flex-col tw:gap-3">
        {shown.map((item) => (
          <li key={item.id}>
            <FlightCard item={item} event={event} onChoose={onChoose} />
          </li>
        ))}
      </ul>
    </>
  );
}

/**
 * Borrows the two props from the list, so the types stay the same when they are passed through.
 */
interface FlightCardProps extends Pick<FlightResultsProps, "event" | "onChoose"> {
  item: FlightItem;
}

/**
 * Shows one flight with its legs, its lowest price and hints on how it fits the event's dates. The
 * price is left out where none is known, and each fare passes on its own total when chosen, not
 * the lowest one.
 */
function FlightCard({ item, event, onChoose }: FlightCardProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // One state for both panels, so details and fares can't be open together.
  const [opened, setOpened] = useState<"details" | "fares">();
  const { flight, legs, fares, cheapest } = item;
  // All amounts on the card use the first fare's currency; the event's own steps in if there is no
  // fare or it names none.
  const currency = fares[0]?.total.currency || event.currency;
  // Gives nothing where no comparison is made, and then no badge appears. If the hours are null,
  // the badge says only that the flight arrives before the event.
  const arrival = arrivalBeforeEvent(flight, legs, event.start);
  // A one-way trip has no inbound leg, so the warning about leaving early can't appear for it.
  const back = legs.find(({ direction }) => direction === "inbound");
  // Compares the times as text, which works only if both are written alike. A space sorts before
  // "T", so without the replacement a departure at 21:00 would count as earlier than an end at
  // 20:00 on the same day.
  const leavesEarly = !!back && !!event.end && back.departure.replace(" ", "T") < event.end.replace(" ", "T");
  // Clicking the open part closes it, and clicking the other one switches straight over.
  const toggle = (part: typeof opened) => setOpened(opened === part ? undefined : part);
  return (
    <SurfaceCard className="tw:flex tw:flex-col tw:gap-4 tw:md:p-4">
      <div className="tw:flex tw:gap-x-8 tw:gap-y-4 tw:max-sm:flex-col">
        <div className="tw:grid tw:min-w-0 tw:grow tw:gap-x-8 tw:gap-y-4 tw:lg:grid-cols-2">
          {legs.map((leg, index) => (
            <FlightLegSummary key={index} leg={leg} compact showFlightNumbers={false} />
          ))}
        </div>
        <div className="tw:flex tw:shrink-0 tw:flex-col tw:gap-2 tw:sm:items-end">
          {cheapest !== null && (
            <div className="tw:sm:text-right">
              <div className="tw:text-lg tw:font-semibold tw:tabular-nums">{format.money(cheapest, currency)}</div>
              <div className="tw:text-xs tw:text-ink-soft">{t("totalForTrip")}</div>
            </div>
          )}
        </div>
      </div>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        {arrival && (
          <Badge
            variant={arrival.arrivesBefore ? "success" : "pending"}
            wrapText
            text={
              !arrival.arrivesBefore
                ? t("flight.arrivesAfterEvent")
                : arrival.hours === null
                  ? t("flight.arrivesBeforeEvent")
                  : t("flight.arrivesBeforeEventHours", { count: arrival.hours })
            }
          />
        )}
        {leavesEarly && <Badge variant="pending" wrapText text={t("flight.leavesBeforeEventEnds")} />}
        <div className="tw:flex tw:flex-wrap tw:gap-2 tw:sm:ml-auto">
          <Button size="sm" variant="ghost" aria-expanded={opened === "details"} onClick={() => toggle("details")}>
            {t(opened === "details" ? "flight.hideDetails" : "flight.details")}
          </Button>
          <Button size="sm" variant="tertiary" aria-expanded={opened === "fares"} onClick={() => toggle("fares")}>
            {t("flight.chooseFare")}
          </Button>
        </div>
      </div>
      {opened === "details" && (
        <div className="tw:grid tw:gap-6 tw:sm:grid-cols-2">
          {legs.map((leg, index) => (
            <FlightLegDetails key={index} leg={leg} />
          ))}
        </div>
      )}
      {opened === "fares" && (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <p className="tw:text-sm tw:text-ink-soft">{t("flight.fareOptions", { count: fares.length })}</p>
          <div className="tw:grid tw:gap-3 tw:sm:grid-cols-2 tw:lg:grid-cols-3">
            {fares.map((fare) => (
              <FlightFareOption
                key={fare.offerRef}
                offer={fare}
                selected={false}
                currency={currency}
                onSelect={() => onChoose({ offerRef: fare.offerRef, total: fare.total, flight: { legs, fare } })}
              />
            ))}
          </div>
        </div>
      )}
    </SurfaceCard>
  );
}
