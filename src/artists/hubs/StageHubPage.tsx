import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate, useParams } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { DressingRoomsCard } from "../DressingRoomsCard";
import { hubPath } from "../hub-ref";
import { useHubFormat } from "../useHubFormat";
import { useSchedule } from "../useSchedule";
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
  const schedule = useSchedule();
  const stage = schedule.stages.find(({ id }) => id === stageId);
  const days = schedule.days
    .map(({ date, slots }) => ({ date, sets: slots.filter((slot) => slot.stageId === stageId) }))
    .filter(({ sets }) => sets.length > 0);
  const facts = [
    stage?.capacity && t("capacity", { count: stage.capacity, people: number(stage.capacity) }),
    stage?.opensAt && stage.closesAt && t("open", { from: stage.opensAt, until: stage.closesAt }),
    stage?.minChangeoverMinutes && t("changeover", { count: stage.minChangeoverMinutes }),
  ];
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
            {!days.length && (
              <SetsCard
                title={t("sets")}
                sets={[]}
                empty={t("noSets")}
                {...{ schedule }}
                onOpen={openerOf("schedule")}
              />
            )}
            {days.map(({ date, sets }) => (
              <SetsCard
                key={date}
                title={format.longDay(date)}
                sets={sets}
                empty={t("noSets")}
                schedule={schedule}
                onOpen={() => void navigate(hubPath(eventId, { kind: "day", date }))}
              />
            ))}
          </>
          <>
            <HubTasksCard tasks={tasks} onOpen={openerOf("tasks")} />
            <DressingRoomsCard bookings={dressingRooms} onOpen={openerOf("run_of_show")} />
            <HireNeedsHubCard eventId={eventId} stageId={stageId} onOpen={openerOf("hire_list")} />
          </>
        </HubColumns>
      )}
    </HubFrame>
  );
}
