import { useTranslation } from "react-i18next";
import { PaperPage, PaperPart, PaperTable } from "@/kit/print/paper";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { groupBy } from "@/kit/values/group-by";
import { PrintedLine } from "@/workspace/PrintedLine";
import { isSet, placeOf, slotsOf, type TimeSlotRecord } from "../programming-items";
import { useSchedule } from "./useSchedule";
import { useScheduleFormat } from "./useScheduleFormat";

/** The running order on paper, talks and all else included: each day begins a page, with a table for each place. */
export function PrintScheduleDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { longDayText, rangeText } = useScheduleFormat();
  const { days, stages, performerLabel } = useSchedule(slotsOf);
  const placeName = ({ stageId, venueLabel }: TimeSlotRecord) => placeOf({ venueId: stageId, venueLabel }, stages);
  /** The stages as they are listed, then the other rooms. */
  const rankOf = (place: string) => stages.findIndex(({ name }) => name === place) + 1 || Infinity;
  function rowOf(slot: TimeSlotRecord) {
    const { kind, label, participants, setType, notes } = slot;
    // A talk is called by its title, and its speakers are named beside it.
    const speakers = participants.length > 0 && performerLabel({ ...slot, label: undefined });
    const [title, detail] = isSet(slot)
      ? [performerLabel(slot), setType]
      : [label || t(`programmingKinds.${kind}`), speakers];
    return [rangeText(slot), <strong key="who">{title}</strong>, [detail, notes].filter(Boolean).join(" · ")];
  }
  const page = days
    .filter(({ slots }) => slots.length > 0)
    .map(({ date, slots }) => (
      <PaperPage key={date} title={longDayText(date)} subtitle={<PrintedLine />}>
        {groupBy(slots, placeName)
          .toSorted(([one], [other]) => rankOf(one) - rankOf(other))
          .map(([place, there]) => (
            <PaperPart key={place} title={place || t("unassignedVenue")}>
              <PaperTable columns={[{ width: "22%" }, { width: "38%" }, {}]} rows={there.map(rowOf)} />
            </PaperPart>
          ))}
      </PaperPage>
    ));
  return <PrintDialog title={t("printTitle")} page={page} onClose={onClose} />;
}
