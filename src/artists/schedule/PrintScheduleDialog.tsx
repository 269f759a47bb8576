import { useTranslation } from "react-i18next";
import { PaperPage, PaperPart, PaperTable } from "@/kit/print/paper";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { groupBy } from "@/kit/values/group-by";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useSchedule } from "./useSchedule";
import { useScheduleFormat } from "./useScheduleFormat";

/** The running order on paper: each day begins a page, with a table for each stage. */
export function PrintScheduleDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { eventName } = useWorkspace();
  const { longDayText, rangeText } = useScheduleFormat();
  const { days, stages, performerLabel } = useSchedule();
  const placeOf = (stageId: string) => stages.findIndex(({ id }) => id === stageId);
  const page = days
    .filter(({ slots }) => slots.length > 0)
    .map(({ date, slots }) => (
      <PaperPage key={date} title={longDayText(date)} subtitle={eventName}>
        {groupBy(slots, ({ stageId }) => stageId)
          .toSorted(([one], [other]) => placeOf(one) - placeOf(other))
          .map(([stageId, onStage]) => (
            <PaperPart key={stageId} title={stages[placeOf(stageId)]?.name ?? t("unknownStage")}>
              <PaperTable
                columns={[{ width: "22%" }, { width: "38%" }, {}]}
                rows={onStage.map((slot) => [
                  rangeText(slot),
                  <strong key="who">{performerLabel(slot)}</strong>,
                  [slot.setType, slot.notes].filter(Boolean).join(" · "),
                ])}
              />
            </PaperPart>
          ))}
      </PaperPage>
    ));
  return <PrintDialog title={t("printTitle")} page={page} onClose={onClose} />;
}
