import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import type { Notes } from "@/kit/table/NotedCell";
import { HubCard, HubNote } from "../HubCard";
import { HubLink } from "../HubLink";
import type { TimeSlotRecord } from "../programming-items";
import { useHubFormat } from "./useHubFormat";
import type { useSchedule } from "../schedule/useSchedule";

interface SetsCardProps {
  title: string;
  sets: readonly TimeSlotRecord[];
  schedule: ReturnType<typeof useSchedule>;
  /** The page is about the act that plays them. Else they are those of a stage on a day, and say who plays. */
  ofAct?: boolean;
  empty: string;
  onOpen?: () => void;
}

/** Who plays when, in the order given. */
export function SetsCard({ title, sets, schedule, ofAct, empty, onOpen }: SetsCardProps) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "common" });
  const format = useHubFormat();
  const { days, performerLabel, stages, conflicts } = schedule;

  function rowOf(set: TimeSlotRecord): { title: ReactNode; notes: Notes } {
    const { date, stageId, venueLabel, participants, setType } = set;
    const [only, ...others] = participants;
    const players = performerLabel(set);
    // A talk is called by its title, and its speakers are named beside it.
    const speakers = setType === players && performerLabel({ ...set, label: undefined });
    if (!ofAct)
      return {
        title:
          only?.artistId && !others.length ? (
            <HubLink hub={{ kind: "performer", id: only.artistId }}>{players}</HubLink>
          ) : (
            players
          ),
        notes: speakers || setType,
      };
    const stage = stages.find(({ id }) => id === stageId);
    // After midnight it is still part of the evening before.
    const eventDate = days.find(({ slots }) => slots.includes(set))?.date ?? date;
    return {
      title: <HubLink hub={{ kind: "day", date: eventDate }}>{format.day(date)}</HubLink>,
      notes: [
        stage ? <HubLink hub={{ kind: "stage", id: stage.id }}>{stage.name}</HubLink> : venueLabel,
        setType,
        others.length > 0 && (speakers || players),
      ],
    };
  }
  return (
    <HubCard title={title} icon="calendar-2" onOpen={onOpen}>
      {!sets.length && <HubNote>{empty}</HubNote>}
      {sets.map((set) => (
        <RecordRow key={set.id} {...rowOf(set)}>
          {conflicts.has(set.id) && <Badge size="small" variant="danger" text={t("overlaps")} />}
          <span className="tw:tabular-nums">{format.clockRange(set.startTime, set.endTime)}</span>
        </RecordRow>
      ))}
    </HubCard>
  );
}
