/*
 * Builds the page of one stage, with a block for each day on which it has a set or a dressing
 * room. The sets come from the event's schedule, narrowed to the stage, while the tasks and rooms
 * come with the hub. Sets and rooms are put under the same event days, so the two cards of a block
 * belong together. The second column holds what isn't split by day: open tasks and hired items.
 */
import { useQuery } from "@tanstack/react-query";
import { Fragment } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { DressingRoomsCard, type DressingRoomBooking } from "../DressingRoomsCard";
import { hubPath } from "../hub-ref";
import { useHubFormat } from "./useHubFormat";
import { appearancesOf } from "../programming-items";
import { useSchedule } from "../schedule/useSchedule";
import { HireNeedsHubCard } from "./HireNeedsHubCard";
import { HubColumns, HubFrame } from "./HubFrame";
import { stageHubQuery } from "./hubs";
import { HubTasksCard } from "./HubTaskList";
import { SetsCard } from "./SetsCard";
import { useSectionOpener } from "./useSectionOpener";

/** Who plays on one stage, day by day, and what it needs. */
export function StageHubPage() {
  const { t } = useTranslation("eventHubs", { keyPrefix: "stage" });
  const { number } = useFormat();
  const format = useHubFormat();
  const { stage: stageId = "" } = useParams();
  const { eventId } = useWorkspace();
  const navigate = useNavigate();
  const openerOf = useSectionOpener();
  const hub = useQuery(stageHubQuery(eventId, stageId));
  const schedule = useSchedule(appearancesOf);
  // Undefined until the schedule has loaded, so the title has a general word to fall back on and
  // the facts are simply left out.
  const stage = schedule.stages.find(({ id }) => id === stageId);
  // Looks a set up by the day the schedule files it under, not by the set's own date, so one that
  // starts after midnight stays with the evening it belongs to. A date unknown to the schedule
  // gives an empty list, as for a day with rooms alone.
  const setsOn = (date: string) =>
    schedule.days.find((day) => day.date === date)?.slots.filter((slot) => slot.stageId === stageId) ?? [];
  // Days on which other stages play but this one doesn't are left out. The days of the rooms are
  // added below without doubles and sorted: sets on the 6th and 7th with rooms on the 5th and 6th
  // give the 5th, 6th and 7th.
  const showDates = schedule.days.map(({ date }) => date).filter((date) => setsOn(date).length > 0);
  /** Rooms may be booked before the first set. */
  const datesWith = (rooms: readonly DressingRoomBooking[]) =>
    [...new Set([...showDates, ...rooms.map(({ startsAt }) => schedule.dayOf(startsAt))])].toSorted();
  // Each fact is falsy when its value is missing or zero and is then dropped from the subtitle.
  // The opening hours need both ends: a stage with a capacity and an opening time but no closing
  // time shows the capacity alone.
  const facts = [
    stage?.capacity && t("capacity", { count: stage.capacity, people: number(stage.capacity) }),
    stage?.opensAt &&
      stage.closesAt &&
      t("open", { from: format.clock(stage.opensAt), until: format.clock(stage.closesAt) }),
    stage?.minChangeoverMinutes && t("changeover", { count: stage.minChangeoverMinutes }),
  ];
  // Without sets on any day one empty card says so, and days with rooms may still follow it. Rooms
  // are picked for a day with the same dayOf that made the list of dates, so each room lands under
  // exactly one of them.
  return (
    <HubFrame
      kind="stage"
      hub={hub}
      reading={schedule.reading}
      title={stage?.name ?? t("title")}
      subtitle={facts.filter(Boolean).join(" · ")}
      list="stages"
      actions={[{ label: t("schedule"), to: sectionAddress(eventId, "schedule", { stage: stageId }) }]}
    >
      {({ tasks, dressingRooms }) => (
        <HubColumns>
          <>
            {!showDates.length && (
              <SetsCard
                title={t("sets")}
                sets={[]}
                empty={t("noSets")}
                {...{ schedule }}
                onOpen={openerOf("schedule")}
              />
            )}
            {datesWith(dressingRooms).map((date) => (
              <Fragment key={date}>
                <SetsCard
                  title={format.longDay(date)}
                  sets={setsOn(date)}
                  empty={t("noSetsThen")}
                  schedule={schedule}
                  onOpen={() => void navigate(hubPath(eventId, { kind: "day", date }))}
                />
                <DressingRoomsCard
                  bookings={dressingRooms.filter(({ startsAt }) => schedule.dayOf(startsAt) === date)}
                  showOccupant
                  onOpen={openerOf("run_of_show", { day: date })}
                />
              </Fragment>
            ))}
          </>
          <>
            <HubTasksCard tasks={tasks} onOpen={openerOf("tasks")} />
            <HireNeedsHubCard eventId={eventId} stageId={stageId} onOpen={openerOf("hire_list")} />
          </>
        </HubColumns>
      )}
    </HubFrame>
  );
}
