import type { CSSProperties } from "react";
import { useTranslation } from "react-i18next";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { groupBy } from "@/kit/values/group-by";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useSchedule } from "../useSchedule";
import { useScheduleFormat } from "./useScheduleFormat";

const CELL: CSSProperties = { borderTop: "1px solid #ccc", padding: "4px 8px 4px 0", verticalAlign: "top" };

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
      <main key={date} style={{ padding: "12mm", breakAfter: "page" }}>
        <h1 style={{ fontSize: 20, margin: "0 0 4px" }}>{longDayText(date)}</h1>
        <p style={{ color: "#555", margin: 0 }}>{eventName}</p>
        {groupBy(slots, ({ stageId }) => stageId)
          .toSorted(([one], [other]) => placeOf(one) - placeOf(other))
          .map(([stageId, onStage]) => (
            <section key={stageId} style={{ breakInside: "avoid", marginTop: 16 }}>
              <h2 style={{ fontSize: 15, margin: "0 0 4px" }}>{stages[placeOf(stageId)]?.name ?? t("unknownStage")}</h2>
              <table style={{ width: "100%", fontSize: 12, borderCollapse: "collapse" }}>
                <tbody>
                  {onStage.map((slot) => (
                    <tr key={slot.id}>
                      <td style={{ ...CELL, width: "22%", whiteSpace: "nowrap" }}>{rangeText(slot)}</td>
                      <td style={{ ...CELL, width: "38%" }}>
                        <strong>{performerLabel(slot)}</strong>
                      </td>
                      <td style={CELL}>{[slot.setType, slot.notes].filter(Boolean).join(" · ")}</td>
                    </tr>
                  ))}
                </tbody>
              </table>
            </section>
          ))}
      </main>
    ));
  return <PrintDialog title={t("printTitle")} page={page} onClose={onClose} />;
}
