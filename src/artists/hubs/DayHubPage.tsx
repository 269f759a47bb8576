/*
 * Brings together one day of an event, taken from the address, out of three sources: the day's hub
 * query for tasks and dressing rooms, the schedule for sets and hotel dates, and the travel
 * reservations for journeys. The sets are split by stage, with the rest in a card of their own.
 * HubFrame gets the states of all three sources and calls its child function with the hub's data.
 * The steps to other days change only the date in the address, from which everything else follows.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams } from "react-router";
import { Button } from "@/kit/actions/Button";
import { RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { isTravelling, pickupTimeOf, travelReservations, type TravelReservation } from "@/travel/travel-reservations";
import { useCollection } from "@/workspace/useCollection";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { DressingRoomsCard } from "../DressingRoomsCard";
import { HubCard, HubNote } from "../HubCard";
import { HubLink } from "../HubLink";
import { hubPath } from "../hub-ref";
import { useHubFormat } from "./useHubFormat";
import { appearancesOf } from "../programming-items";
import { useSchedule } from "../schedule/useSchedule";
import { HubColumns, HubFrame } from "./HubFrame";
import { dayHubQuery } from "./hubs";
import { HubTasksCard } from "./HubTaskList";
import { SetsCard } from "./SetsCard";
import { JourneysCard } from "./travel-cards";
import { useSectionOpener } from "./useSectionOpener";

/** When somebody flies, lands or is picked up. */
const timesOf = (journey: TravelReservation) => [
  pickupTimeOf(journey),
  ...journey.segments.flatMap((flight) => [flight.scheduledDepartureAt, flight.scheduledArrivalAt]),
];

/** Who plays, arrives and stays on one day, and what is due. */
export function DayHubPage() {
  const { t } = useTranslation("eventHubs", { keyPrefix: "day" });
  const format = useHubFormat();
  const navigate = useNavigate();
  // The date is compared as text throughout, so it has to be in the form 2027-06-12. The default
  // only satisfies the type when the address has no date.
  const { date = "" } = useParams();
  const { eventId } = useWorkspace();
  const openerOf = useSectionOpener();
  const hub = useQuery(dayHubQuery(eventId, date));
  // The schedule is read with appearancesOf, and its days, stages and artists feed most of the
  // page. Its dayOf decides below to which day a moment belongs.
  const schedule = useSchedule(appearancesOf);
  const journeys = useCollection(travelReservations);

  // Undefined when the schedule doesn't have this date. The page still works then: there are no
  // sets and no hours, but tasks, travel and hotels are shown.
  const day = schedule.days.find((each) => each.date === date);
  // Relies on the days being in ascending order, as findLast and find then give the nearest
  // neighbours. With days on the 11th, 12th and 14th, the 12th leads back to the 11th and on to
  // the 14th. The 13th, which isn't among them, still finds the 12th and the 14th.
  const before = schedule.days.findLast((each) => each.date < date);
  const after = schedule.days.find((each) => each.date > date);
  // The address follows, but Back still leads to where the user came from.
  const open = (to: string) => void navigate(hubPath(eventId, { kind: "day", date: to }), { replace: true });
  // Keeps the order of the schedule's stages and drops those without a set that day, so no empty
  // cards appear.
  const byStage = schedule.stages
    .map(({ id, name }) => ({ id, name, sets: day?.slots.filter(({ stageId }) => stageId === id) ?? [] }))
    .filter(({ sets }) => sets.length > 0);
  // Catches the slots that byStage can't show, because they have no stage or one that isn't in the
  // schedule. Without this they would silently be missing from the page.
  const elsewhere = day?.slots.filter(({ stageId }) => !schedule.stages.some(({ id }) => id === stageId)) ?? [];
  // Finds those who check in or out on this very day, not everyone with a room: a stay from the
  // 11th to the 13th is listed on those two days but not on the 12th. If both dates are this day,
  // the row says that they check in.
  const staying = schedule.artists.filter(({ checkInDate, checkOutDate }) =>
    [checkInDate, checkOutDate].includes(date),
  );

  // The reading passed on is the first of schedule and journeys that has no data yet, so the frame
  // learns of the one still missing. A journey is listed if one of its times starts with this date
  // or if dayOf assigns it to this day. A landing at 01:00 on the 13th can thus show on the 13th
  // by its date, and also on the 12th if the schedule counts that hour to the night before.
  return (
    <HubFrame
      kind="day"
      hub={hub}
      reading={[schedule.reading, journeys].find(({ data }) => !data) ?? journeys}
      title={format.longDay(date)}
      subtitle={day?.day && t("hours", { from: format.clock(day.day.startTime), until: format.clock(day.day.endTime) })}
      list="schedule"
      actions={[{ label: t("schedule"), to: sectionAddress(eventId, "schedule", { day: date }) }]}
      steps={
        (before || after) && (
          <nav aria-label={t("otherDays")} className="tw:flex tw:flex-wrap tw:justify-between tw:gap-2 tw:print:hidden">
            {before ? (
              <Button
                size="sm"
                variant="tertiary"
                startIcon={<Icon name="chevron-left" size={16} />}
                onClick={() => open(before.date)}
              >
                {format.day(before.date)}
              </Button>
            ) : (
              <span />
            )}
            {after && (
              <Button
                size="sm"
                variant="tertiary"
                endIcon={<Icon name="chevron-right" size={16} />}
                onClick={() => open(after.date)}
              >
                {format.day(after.date)}
              </Button>
            )}
          </nav>
        )
      }
    >
      {({ tasks, dressingRooms }) => (
        <HubColumns>
          <>
            {!day?.slots.length && (
              <SetsCard
                title={t("sets")}
                sets={[]}
                empty={t("noSets")}
                {...{ schedule }}
                onOpen={openerOf("schedule")}
              />
            )}
            {byStage.map(({ id, name, sets }) => (
              <SetsCard
                key={id}
                title={name}
                sets={sets}
                empty=""
                schedule={schedule}
                onOpen={() => void navigate(hubPath(eventId, { kind: "stage", id }))}
              />
            ))}
            {elsewhere.length > 0 && <SetsCard title={t("noStage")} sets={elsewhere} empty="" schedule={schedule} />}
          </>
          <>
            <HubTasksCard tasks={tasks} onOpen={openerOf("tasks")} />
            <JourneysCard
              title={t("travel")}
              journeys={journeys.rows.filter(
                (journey) =>
                  isTravelling(journey) &&
                  timesOf(journey).some((at) => at && (at.startsWith(date) || schedule.dayOf(at) === date)),
              )}
              onOpen={openerOf("travel")}
            />
            <HubCard title={t("hotels")} icon="building" onOpen={openerOf("accommodation")}>
              {!staying.length && <HubNote>{t("nobodyStays")}</HubNote>}
              {staying.map(({ id, name, checkInDate }) => (
                <RecordRow key={id} title={<HubLink hub={{ kind: "performer", id }}>{name}</HubLink>}>
                  {t(checkInDate === date ? "checksIn" : "checksOut")}
                </RecordRow>
              ))}
            </HubCard>
            <DressingRoomsCard
              bookings={dressingRooms.filter(({ startsAt }) => schedule.dayOf(startsAt) === date)}
              showOccupant
              onOpen={openerOf("run_of_show", { day: date })}
            />
          </>
        </HubColumns>
      )}
    </HubFrame>
  );
}
