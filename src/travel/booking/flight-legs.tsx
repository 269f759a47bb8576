/*
 * Draws flights for the traveller: a direction in brief, its flights and waits in full, a fare to
 * pick, and a whole booking. ItineraryLegs gets its directions from itineraryLegs, shows each
 * through FlightLegSummary and adds FlightLegDetails where there is more than one flight. The fare
 * tile reads its baggage through baggageAllowance and leaves the choice to its parent. None of the
 * components keeps state of its own, and details that aren't known mostly drop out of their line
 * instead of leaving a gap.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { comma } from "@/kit/values/sentences";
import { baggageAllowance, itineraryLegs, type BookedSegment, type FlightLeg } from "./flights";
import type { Fare } from "./travel-client";
import { useTravelFormat } from "./useTravelFormat";

/**
 * Falsy parts go before the joining, so callers can write conditions right into the list without a
 * stray dot: "A", false, "B" gives "A · B".
 */
const joined = (texts: (string | false | null)[]) => texts.filter(Boolean).join(" · ");
/**
 * Two flights of one carrier name it once, in the order of first appearance.
 */
const distinct = (texts: string[]) => [...new Set(texts.filter(Boolean))].join(comma());

/**
 * compact takes the short form of the day and lifts the width limit; the second line stays the
 * same.
 */
interface FlightLegSummaryProps {
  leg: FlightLeg;
  showFlightNumbers?: boolean;
  compact?: boolean;
}

/** One direction in two lines: from where and when to where and when, then who flies and how long. */
export function FlightLegSummary({ leg, showFlightNumbers = true, compact = false }: FlightLegSummaryProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  const { segments, stops, durationMinutes, dayOffset } = leg;
  const day = compact ? format.shortDay : format.longDay;
  const stopsText = stops === 0 ? t("nonstop") : stops === 1 ? t("oneStop") : t("stops", { count: stops });
  // Draws either end of the leg. The departure passes 0, so only the arrival can carry a day mark:
  // an offset of 1 prints "+1" after the clock time, while 0 or less prints nothing.
  const end = (code: string, time: string, offset: number) => (
    <span className="tw:min-w-0">
      <span className="tw:block tw:font-semibold tw:tabular-nums">
        {format.clock(time)}
        {offset > 0 && ` +${offset}`} <span className="tw:font-medium tw:text-ink-soft">{code}</span>
      </span>
      <span className="tw:block tw:text-xs tw:text-ink-faint">{day(time)}</span>
    </span>
  );
  return (
    <div className="tw:min-w-0">
      <div className={cn("tw:grid tw:grid-cols-[auto_1fr_auto] tw:items-center tw:gap-3", !compact && "tw:max-w-md")}>
        {end(leg.originCode, leg.departure, 0)}
        <span className="tw:flex tw:min-w-8 tw:items-center tw:gap-1.5 tw:text-ink-faint">
          <span className="tw:h-px tw:grow tw:bg-line-strong" />
          <Icon name="airplane" size={16} />
          <span className="tw:h-px tw:grow tw:bg-line-strong" />
        </span>
        {end(leg.destinationCode, leg.arrival, dayOffset)}
      </div>
      <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">
        {joined([
          distinct(segments.map(({ carrier }) => carrier)),
          showFlightNumbers && distinct(segments.map(({ flightNumber }) => flightNumber)),
          durationMinutes !== null && format.duration(durationMinutes),
          stopsText,
        ])}
      </p>
    </div>
  );
}

/**
 * In minutes. A wait of 59 gets the badge, one of 60 doesn't, and an unknown wait gets none.
 */
const SHORT_CONNECTION = 60;

/** Every flight of one direction, with the waits between them. */
export function FlightLegDetails({ leg }: { leg: FlightLeg }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  return (
    <ol
      aria-label={t("flight.legDetails", { from: leg.originCode, to: leg.destinationCode })}
      className="tw:flex tw:flex-col tw:gap-3 tw:border-l-2 tw:border-line tw:pl-3 tw:text-sm"
    >
      {leg.segments.map((segment, index) => {
        // The wait before a flight sits one place back: layovers[0] lies between flights 0 and 1.
        // The first flight reads index -1, which is undefined, so it shows no wait, and neither
        // does a flight for which the leg has no layover.
        const layover = leg.layovers[index - 1];
        const place = (code: string, time: string) => (
          <div>
            <b className="tw:font-semibold tw:tabular-nums">{format.clock(time)}</b>{" "}
            {joined([code, format.shortDay(time)])}
          </div>
        );
        return (
          <li key={index} className="tw:flex tw:flex-col tw:gap-0.5">
            {layover && (
              <div className="tw:mb-2 tw:flex tw:flex-wrap tw:items-center tw:gap-1.5 tw:text-ink-soft">
                {layover.minutes === null
                  ? t("flight.connectionAt", { airport: layover.airport })
                  : t("flight.layoverAt", { duration: format.duration(layover.minutes), airport: layover.airport })}
                {layover.changeAirport && <Badge size="small" variant="pending" text={t("flight.changeAirport")} />}
                {layover.overnight && <Badge size="small" variant="pending" text={t("flight.overnightLayover")} />}
                {layover.minutes !== null && layover.minutes < SHORT_CONNECTION && (
                  <Badge size="small" variant="pending" text={t("flight.shortConnection")} />
                )}
              </div>
            )}
            {place(segment.originCode, segment.departure)}
            <div className="tw:text-ink-soft">
              {joined([
                segment.flightNumber,
                segment.carrier,
                segment.operatedBy && t("flight.operatedBy", { carrier: segment.operatedBy }),
                segment.durationMinutes !== null && format.duration(segment.durationMinutes),
                segment.aircraft,
              ])}
            </div>
            {place(segment.destinationCode, segment.arrival)}
          </li>
        );
      })}
    </ol>
  );
}

/**
 * The parent holds the selection. The currency given here only steps in where the fare's own total
 * names none.
 */
interface FlightFareOptionProps {
  offer: Fare;
  selected: boolean;
  currency: string;
  onSelect: () => void;
}

/** One fare of a flight, with what it includes and allows. */
export function FlightFareOption({ offer, selected, currency, onSelect }: FlightFareOptionProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // Without a summary all four are undefined: their lines drop out and the name falls back to that
  // of a standard fare.
  const { family, changeable, changeFee, seatsRemaining } = offer.fareSummary ?? {};
  const { carryOn, checked } = baggageAllowance(offer);
  // A fee of 0 and a missing fee both become null, and a changeable fare then says so without an
  // amount.
  const fee = changeFee?.amount ? format.sum(changeFee) : null;
  // changeable and checked have three states: unknown says nothing, while false and 0 are said
  // outright. Seats are mentioned from 5 down. The texts also serve as React keys below, so no two
  // lines of one fare may read the same.
  const lines = [
    t(offer.refundable ? "flight.refundable" : "flight.nonRefundable"),
    changeable === true && (fee ? t("flight.changeFee", { amount: fee }) : t("flight.changeable")),
    changeable === false && t("flight.notChangeable"),
    carryOn && t("flight.carryOnIncluded"),
    checked !== null && (checked > 0 ? t("flight.checkedBags", { count: checked }) : t("flight.noCheckedBag")),
    typeof seatsRemaining === "number" && seatsRemaining <= 5 && t("flight.seatsLeft", { count: seatsRemaining }),
  ];
  return (
    <SelectableTile selected={selected} onClick={onSelect} className="tw:flex-col tw:items-stretch">
      <span className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-3 tw:font-semibold">
        <span>{family || t("flight.standardFare")}</span>
        <span className="tw:tabular-nums">
          {format.money(offer.total.amount ?? NaN, offer.total.currency || currency)}
        </span>
      </span>
      <span className="tw:flex tw:flex-col tw:gap-0.5 tw:text-sm tw:text-ink-soft">
        {lines.map((line) => line && <span key={line}>{line}</span>)}
      </span>
    </SelectableTile>
  );
}

/**
 * destinationCode helps to find where the way back starts, and only matters when none of the
 * flights gives a direction.
 */
interface ItineraryLegsProps {
  segments: BookedSegment[];
  destinationCode?: string;
}

/** The flights of a booking, direction by direction. */
export function ItineraryLegs({ segments, destinationCode }: ItineraryLegsProps) {
  const { t } = useTranslation("organisationTravel");
  // The details start at two flights, since a single one has no wait to show and its times are
  // already in the summary.
  return (
    <div className="tw:flex tw:flex-col tw:gap-5">
      {itineraryLegs(segments, destinationCode).map((leg, index) => (
        <section key={index} className="tw:flex tw:flex-col tw:gap-3">
          <h3 className="tw:text-sm tw:font-medium tw:text-ink-soft">
            {t(leg.direction === "inbound" ? "flight.return" : "flight.outbound")}
          </h3>
          <FlightLegSummary leg={leg} compact />
          {leg.segments.length > 1 && <FlightLegDetails leg={leg} />}
        </section>
      ))}
    </div>
  );
}
