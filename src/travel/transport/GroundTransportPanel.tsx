/*
 * Shows one day of pickups and shuttle routes, with the dialogs to plan and change them and the
 * links for drivers. The day is that of the open dialog, else the one chosen, else the one from
 * `useFirstDay`, and it is what both the query and the actions of `useGroundTransport` work on. A
 * single `open` value says which dialog is shown, so one takes the place of another. Pickups and
 * routes in a dialog are looked up again by id in the latest data, with the row that was clicked
 * as a fallback.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useChosenDay } from "@/artists/useChosenDay";
import { useEventNow } from "@/artists/useEventNow";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { eveningOf, shiftClock } from "@/kernel/format/wall-clock";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { groundTransportWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useSendRegularly } from "@/people/useSendRegularly";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { pickupTimeOf, travelReservations } from "../travel-reservations";
import { DriversAndVehiclesDialog } from "./DriversAndVehiclesDialog";
import { DriverLinksCard } from "./DriverLinksCard";
import { FlightLateDialog } from "./FlightLateDialog";
import { groundDayQuery, isInSmallHours, type GroundDay, type Pickup, type ShuttleRoute } from "./ground-day";
import { PickupRow } from "./PickupRow";
import { PlannerWarnings } from "./PlannerWarnings";
import { PlanPickupDialog } from "./PlanPickupDialog";
import { ReplanCards } from "./ReplanCards";
import { ShuttleCard } from "./ShuttleCard";
import { ShuttleForm } from "./ShuttleForm";
import { useGroundTransport } from "./useGroundTransport";

/**
 * `what` decides which other fields there are. A shuttle without a `route` is one that is being
 * added.
 */
type Open =
  | { what: "plan"; pickup: Pickup }
  | { what: "late"; pickup: Pickup }
  | { what: "shuttle"; route?: ShuttleRoute }
  | { what: "roster" };

interface GroundTransportPanelProps {
  eventId: string;
  canManage: boolean;
}

/** The pickups and shuttle runs of a day, who drives them, and what doesn't fit. */
export function GroundTransportPanel({ eventId, canManage }: GroundTransportPanelProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { canExport } = useWorkspace();
  const [chosen, setChosen] = useChosenDay();
  const firstDay = useFirstDay();
  // Holds the dialog together with the day it was opened on; undefined when none is open.
  const [open, keepOpen] = useState<Open & { day: string }>();
  // Under an open dialog it stays, also when the next morning comes.
  const day = open?.day ?? chosen ?? firstDay;
  // Going from one dialog straight to another keeps the same day, because `day` is itself read
  // from `open` first.
  const setOpen = (next: Open) => keepOpen({ ...next, day });
  const close = () => keepOpen(undefined);
  // Waits while the day is empty, which it is until one is chosen or `useFirstDay` has found one.
  const ground = useQuery({ ...groundDayQuery(eventId, day), enabled: !!day });
  const transport = useGroundTransport(eventId, day);
  const regularly = useSendRegularly(eventId, "pickups");
  /** Others may have changed it since it was opened. */
  const asItIs = (pickup: Pickup) => ground.data?.pickups.find(({ id }) => id === pickup.id) ?? pickup;
  // Starts only after the day is loaded, since one of its anchors sits on the list of pickups,
  // which isn't drawn before.
  useWalkthrough(groundTransportWalkthrough, { enabled: ground.isSuccess });
  const { anchors } = groundTransportWalkthrough;

  return (
    <>
      {regularly.dialog}
      <Card
        icon="navigation-arrow"
        title={t("title")}
        subtitle={t("subtitle")}
        data-walkthrough={anchors.panel}
        rightAction={<SecondaryActions size="sm" actions={[canExport && regularly.action]} />}
      >
        <div className="tw:mb-4 tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <DatePicker
            className="tw:w-full tw:sm:w-48"
            ariaLabel={t("day")}
            showTimeSelect={false}
            value={day}
            onChange={(text) => text && setChosen(text.slice(0, 10))}
          />
          {canManage && (
            <>
              <Button
                size="sm"
                variant="tertiary"
                data-walkthrough={anchors.roster}
                onClick={() => setOpen({ what: "roster" })}
              >
                {t("planner.rosterTitle")}
              </Button>
              <Button size="sm" variant="tertiary" onClick={() => setOpen({ what: "shuttle" })}>
                {t("form.addShuttle")}
              </Button>
            </>
          )}
        </div>
        <LoadState
          of={ground}
          isEmpty={({ pickups, shuttles }) => !pickups.length && !shuttles.length}
          empty={<p className="tw:text-ink-soft">{t("empty")}</p>}
        >
          {({ pickups, shuttles, warnings, planner }) => (
            <div className="tw:flex tw:flex-col tw:gap-4">
              <PlannerWarnings
                warnings={warnings}
                pickups={pickups}
                actions={
                  canManage &&
                  warnings.some(({ code }) => /^(driver_busy|on_shift)$/.test(code)) && (
                    <Button
                      size="sm"
                      variant="tertiary"
                      isLoading={transport.askReplan.isPending}
                      onClick={() => transport.askReplan.start()}
                    >
                      {t("planner.askOrin")}
                    </Button>
                  )
                }
                onOpen={canManage ? (pickup) => setOpen({ what: "plan", pickup }) : undefined}
              />
              <ReplanCards replans={planner.replans} canDecide={canManage} decide={transport.decideReplan} />
              {pickups.length > 0 && (
                <ul aria-label={t("pickups")} data-walkthrough={anchors.plan} className="tw:divide-y tw:divide-line">
                  {pickups.map((pickup) => (
                    <PickupRow
                      key={pickup.id}
                      pickup={pickup}
                      vehicles={planner.vehicles}
                      canMark={canManage}
                      isMarking={transport.markPickup.pendingInput?.pickup.id === pickup.id}
                      onMark={(mark) => transport.markPickup.start({ pickup, mark })}
                      onPlan={() => setOpen({ what: "plan", pickup })}
                      menu={[
                        { label: t("planner.plan"), onClick: () => setOpen({ what: "plan", pickup }) },
                        (pickup.flightNumber || pickup.arrivesAt) && {
                          label: t("planner.flightLate"),
                          // Offered only with a flight number or an arrival time; without both
                          // there is no flight to speak of.
                          onClick: () => setOpen({ what: "late", pickup }),
                        },
                      ]}
                    />
                  ))}
                </ul>
              )}
              {shuttles.map((shuttle) => (
                <ShuttleCard
                  key={shuttle.route.id}
                  shuttle={shuttle}
                  canMark={canManage}
                  isMarking={transport.markRun.isPending}
                  onMark={(run, mark, passengers) =>
                    transport.markRun.start({ route: shuttle.route, run, mark, passengers })
                  }
                  menu={
                    canManage && [
                      { label: t("form.edit"), onClick: () => setOpen({ what: "shuttle", route: shuttle.route }) },
                      {
                        label: t("form.remove"),
                        variant: "danger",
                        // Goes together with `removeShuttle.dialog` at the end of the card, which
                        // has to stay drawn for the removal to be able to ask anything.
                        onClick: () => transport.removeShuttle.start(shuttle.route),
                      },
                    ]
                  }
                />
              ))}
            </div>
          )}
        </LoadState>
        <PickupsAtNight day={day} onOpen={setChosen} />
        {open?.what === "plan" && (
          <PlanPickupDialog
            pickup={asItIs(open.pickup)}
            day={ground.data!}
            onSave={transport.planPickup}
            onClose={close}
          />
        )}
        {open?.what === "shuttle" && (
          <ShuttleForm
            route={ground.data?.shuttles.find(({ route }) => route.id === open.route?.id)?.route ?? open.route}
            day={day}
            drivers={ground.data?.planner.drivers ?? []}
            onSave={transport.saveShuttle}
            onClose={close}
          />
        )}
        {open?.what === "roster" && ground.data && (
          <DriversAndVehiclesDialog planner={ground.data.planner} transport={transport} onClose={close} />
        )}
        <FlightLateDialog
          pickup={open?.what === "late" ? asItIs(open.pickup) : null}
          onMove={transport.flightLate}
          onClose={close}
        />
        {transport.removeShuttle.dialog}
      </Card>
      <DriverLinksCard
        eventId={eventId}
        canManage={canManage}
        day={day}
        drivers={ground.data ? driversOf(ground.data) : []}
      />
    </>
  );
}

/** Whoever plans an evening reads here who goes home after midnight, which stands with the next day. */
function PickupsAtNight({ day, onOpen }: { day: string; onOpen: (day: string) => void }) {
  const format = useFormat();
  const next = shiftClock(day, { days: 1 });
  // An empty list makes `flatMap` drop the journey. With the 5th shown, a pickup at 01:30 on the
  // 6th is named and one at 14:00 on the 6th isn't.
  const pickups = useCollection(travelReservations).rows.flatMap((journey) => {
    const time = pickupTimeOf(journey);
    // The clock comes first in the text because the finished texts are what is sorted below, and
    // the name only decides between equal times.
    return time?.startsWith(next) && isInSmallHours(time) ? `${format.clock(time)} ${journey.travelerName}` : [];
  });
  // Stands after the hooks, which have to run in every render, also while the day is still empty.
  if (!day || !pickups.length) return null;
  return (
    <button type="button" className="tw:link tw:mt-4 tw:text-left" onClick={() => onOpen(next)}>
      {labelled(format.shortDay(next), pickups.toSorted().join(comma()))}
    </button>
  );
}

/**
 * Drivers are taken from pickups and from routes, not from single runs. Those without a driver
 * drop out, and the set keeps each name once, in the order it first appears. That order matters,
 * as the link dialog preselects the first.
 */
const driversOf = ({ pickups, shuttles }: Pick<GroundDay, "pickups" | "shuttles">): string[] => [
  ...new Set([...pickups, ...shuttles.map(({ route }) => route)].flatMap(({ driverName }) => driverName ?? [])),
];

/** The next day on which somebody is fetched, or else that on which the event begins. Until five it is still the evening before. */
function useFirstDay(): string {
  // Reads the journeys of all days, unlike the panel's query, which needs a day before it can ask
  // for anything.
  const journeys = useCollection(travelReservations);
  // Without a start date this is empty text, which sorts before every date and so isn't picked
  // below.
  const begins = usePlannedEvent().startDate?.slice(0, 10) ?? "";
  const today = eveningOf(useEventNow());
  // Empty while the journeys are being read, so the panel doesn't load one day only to jump to
  // another. If they can't be read, today is shown rather than nothing.
  if (!journeys.data) return journeys.isError ? today : "";
  // Sorted in order of time, which both the search for the next day and the fallback to the last
  // one rely on.
  const days = journeys.rows.flatMap((journey) => pickupTimeOf(journey)?.slice(0, 10) ?? []).toSorted();
  // The event's beginning stands last, so any coming pickup goes before it. With today the 3rd,
  // pickups on the 2nd and 6th and the beginning on the 5th, this gives the 6th. When everything
  // is over it gives the last day with a pickup, or today if there never was one.
  return [...days, begins].find((each) => each >= today) ?? days.at(-1) ?? today;
}
