/*
 * Lists the dates a trader applied for across a series and lets a manager decide on the other
 * dates without leaving this event. The buttons follow the nextDecisions of the date, and clicks
 * go through one shared action whose pending input tells which row and which button are busy. A
 * trader with fewer than two dates gets no output at all.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import { type Trader } from "../traders";
import { useTraderActions } from "./useTraderActions";
import { useTraderLabels } from "../useTraderLabels";

interface TraderSeriesProps {
  trader: Trader;
  canManage: boolean;
}

/** The dates of the series for which the trader has applied at once. */
export function TraderSeries({ trader, canManage }: TraderSeriesProps) {
  const { t, day } = useTraderLabels();
  const { eventId } = useWorkspace();
  const { decideSeriesDate } = useTraderActions(eventId);
  const running = decideSeriesDate.pendingInput;
  // Must stay below the hooks, because React needs them called in the same order on every render.
  if (trader.seriesDates.length < 2) return null;
  return (
    <Part title={t("series.title")}>
      <p className="tw:text-sm tw:text-ink-soft">{sentences(t("series.hint"), canManage && t("series.tell"))}</p>
      <RecordList>
        {trader.seriesDates.map((date) => {
          // The date of the open event is marked in its title and gets no decision buttons in this
          // list.
          const isHere = date.eventId === eventId;
          // Both buttons of the row are disabled while one decision runs, but only the one that
          // was clicked shows as loading.
          const isRunning = running?.date.salesVendorId === date.salesVendorId;
          const name = [day(date.date), date.eventName].filter(Boolean).join(" · ");
          // Filtering the fixed pair keeps approve before decline whatever order the date lists
          // them in: ["decline", "approve"] still gives approve, decline. Other decisions in the
          // list get no button here.
          const decisions = (["approve", "decline"] as const).filter((each) => date.nextDecisions.includes(each));
          return (
            <RecordRow
              key={date.salesVendorId}
              title={isHere ? `${name} · ${t("series.thisDate")}` : name}
              notes={date.pitchCode && t("series.pitch", { code: date.pitchCode })}
            >
              <StatusBadge status={date.status} texts="eventVendors:status" />
              {canManage &&
                !isHere &&
                decisions.map((decision) => (
                  <Button
                    key={decision}
                    size="sm"
                    variant="tertiary"
                    data-confirms
                    aria-label={labelled(t(`series.${decision}`), name)}
                    isLoading={isRunning && running.decision === decision}
                    disabled={isRunning}
                    onClick={() => decideSeriesDate.start({ trader, date, decision })}
                  >
                    {t(`series.${decision}`)}
                  </Button>
                ))}
            </RecordRow>
          );
        })}
      </RecordList>
    </Part>
  );
}
