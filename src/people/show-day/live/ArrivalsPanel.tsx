/*
 * Lists one day's arrivals with time, pickup place, driver and pickup status. The travel
 * reservations come from a shared collection, and arrivalsOn picks the day's arrivals from them
 * with the help of the show days. Loading and failure are those of the whole collection, while
 * emptiness is judged by the picked arrivals alone.
 */
import { HubLink } from "@/artists/HubLink";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { travelReservations } from "@/travel/travel-reservations";
import { useCollection } from "@/workspace/useCollection";
import { useShowDays } from "../show-days";
import { useShowDayLabels } from "../useShowDayLabels";
import { arrivalsOn } from "./arrivals";

/** Who arrives on a day, and who picks them up. */
export function ArrivalsPanel({ day }: { day: string }) {
  const { t, clock } = useShowDayLabels();
  const journeys = useCollection(travelReservations);
  // Worked out before LoadState renders, since its isEmpty needs the result: reservations may well
  // have loaded without one of them arriving on this day.
  const arrivals = arrivalsOn(journeys.rows, day, useShowDays().days);
  return (
    <Card icon="airplane" title={t("showDay.arrivals")} subtitle={t("showDay.arrivalsSubtitle")}>
      <LoadState
        of={journeys}
        isEmpty={() => !arrivals.length}
        empty={<p className="tw:text-ink-soft">{t("showDay.noArrivals")}</p>}
      >
        {() => (
          <ul className="tw:divide-y tw:divide-line">
            {arrivals.map((arrival) => {
              const { name, count, talentBookingId, driverName, driverPhone, pickupStatus } = arrival;
              // A group shows its size, so a count of 3 gives the name followed by (3), and a
              // count of 1 the bare name.
              const text = count > 1 ? `${name} (${count})` : name;
              // Hangs on the driver's name: without it the note is left out, and a phone number on
              // its own isn't shown.
              const driver = driverName && (
                <>
                  {t("sheet.driver", { name: driverName })} {driverPhone && <PhoneLink phone={driverPhone} />}
                </>
              );
              // The time is that of the pickup, or the arrival where no pickup time is set, with a
              // dash if neither yields a text. The name links to the performer's hub only when the
              // journey belongs to a talent booking.
              return (
                <li key={arrival.id} className="tw:flex tw:items-start tw:gap-3 tw:py-2.5">
                  <span className="tw:min-w-12 tw:shrink-0 tw:whitespace-nowrap tw:font-medium tw:tabular-nums">
                    {clock(arrival.pickupAt ?? arrival.arrivesAt) || "—"}
                  </span>
                  <div className="tw:min-w-0 tw:grow">
                    <NotedCell notes={[arrival.pickupLocation, driver]}>
                      {talentBookingId ? (
                        <HubLink hub={{ kind: "performer", id: talentBookingId }}>{text}</HubLink>
                      ) : (
                        text
                      )}
                    </NotedCell>
                  </div>
                  {pickupStatus && (
                    <StatusBadge
                      status={pickupStatus}
                      text={t([`pickupStatuses.${pickupStatus}`, "pickupStatuses.other"])}
                    />
                  )}
                </li>
              );
            })}
          </ul>
        )}
      </LoadState>
    </Card>
  );
}
