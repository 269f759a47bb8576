/*
 * Shows the details of one performance in a side drawer, with the card on top, then its event day,
 * stage and performers, and the people attached to its record. What it shows is derived from the
 * slot and from the schedule that the parent has already read. Editing is passed on to the parent,
 * while deletion is confirmed and started here. Both are offered just to those who may manage the
 * schedule.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { StageBadge } from "@/kit/badges/StageBadge";
import { statusColors } from "@/kit/badges/StatusDot";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { comma } from "@/kit/values/sentences";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { HubLink } from "../HubLink";
import { programmingItems, type TimeSlotRecord } from "../programming-items";
import type { useSchedule } from "./useSchedule";
import { PerformanceCard } from "./PerformanceCard";
import { PerformanceDeleteDialog } from "./PerformanceDeleteDialog";
import { usePerformanceWrites } from "./usePerformanceWrites";
import { useScheduleFormat } from "./useScheduleFormat";

interface PerformanceDrawerProps {
  slot: TimeSlotRecord;
  /**
   * The parent's own result and not a second reading, because the slot is looked up in its days by
   * identity.
   */
  schedule: ReturnType<typeof useSchedule>;
  onEdit: () => void;
  onClose: () => void;
}

export function PerformanceDrawer({ slot, schedule, onEdit, onClose }: PerformanceDrawerProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { participant, permissions } = useWorkspace();
  const { rangeText, dayText, longDayText } = useScheduleFormat();
  const { deleteTimeSlot } = usePerformanceWrites();
  // A slot carries the id of its programming item. The item is needed for its version; until it is
  // found, the section with the people is left out.
  const item = useCollection(programmingItems).rows.find(({ id }) => id === slot.id);
  const [isDeleting, setDeleting] = useState(false);
  const { days, slots, stages, conflicts, artistName, performerLabel } = schedule;
  const label = performerLabel(slot);
  const stage = stages.find(({ id }) => id === slot.stageId);
  // The event day is the one whose list holds this very object; a copy of the slot would not be
  // found and would fall back to the clocks' date. For a set at 01:00 on 6 July that is listed
  // under 5 July, this gives 5 July while `slot.date` says 6 July.
  const date = days.find((day) => day.slots.includes(slot))?.date ?? slot.date;
  // The map leads from a slot's id to the ids that it overlaps. A slot without an entry gives an
  // empty list, and the card then shows no conflict.
  const overlapping = slots.filter(({ id }) => conflicts.get(slot.id)?.includes(id));
  const mayEdit = permissions.canManageSchedule;

  return (
    <Drawer
      open
      title={t("timeline.detailsTitle")}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
    >
      <PerformanceCard
        slot={slot}
        // By the clock, a set after midnight is on the day after its event day.
        range={slot.date === date ? rangeText(slot) : dayText(slot.date) + comma() + rangeText(slot)}
        artistName={label}
        borderColor={stage?.color ?? statusColors.inert}
        conflictsWith={overlapping.map((other) => ({ artist: performerLabel(other), range: rangeText(other) }))}
        onEdit={mayEdit ? onEdit : undefined}
        onDelete={mayEdit ? () => setDeleting(true) : undefined}
      />
      <DefinitionList>
        <DefinitionItem label={t("filters.eventDay")}>{longDayText(date)}</DefinitionItem>
        <DefinitionItem label={t("filters.stage")}>
          <StageBadge name={stage?.name ?? t("unknownStage")} color={stage?.color} labelClassName="tw:text-ink" />
        </DefinitionItem>
        {slot.participants.length > 0 && (
          <DefinitionItem label={slot.participants.length > 1 ? participant.plural : participant.singular}>
            {slot.participants.map(({ artistId }) => (
              <HubLink key={artistId} hub={{ kind: "performer", id: artistId }} className="tw:link tw:block">
                {artistName(artistId)}
              </HubLink>
            ))}
          </DefinitionItem>
        )}
      </DefinitionList>
      {item && <RecordPeople kind="programming_item" id={item.id} label={label} version={item.version} />}
      {isDeleting && (
        <PerformanceDeleteDialog
          artistName={label}
          stage={stage}
          onClose={() => setDeleting(false)}
          onConfirm={() => {
            // The dialog and the drawer are closed before the deletion starts, so neither stays
            // open on a slot that is about to go.
            setDeleting(false);
            onClose();
            deleteTimeSlot(slot);
          }}
        />
      )}
    </Drawer>
  );
}
