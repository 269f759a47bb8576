/*
 * Reads one hours line by its id and shows it in a drawer, with its flags, times and history.
 * Those who can manage hours also get a footer to correct the times or approve the line. Both
 * steps come from `useHoursActions`, while the line itself comes from the query, so what is shown
 * and what is approved are the same record. Whether the correction dialog is open is the only
 * state kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { sectionAddress } from "@/workspace/sections";
import { AdjustHoursDialog } from "../AdjustHoursDialog";
import { canApprove } from "../hours-lines";
import { useHoursLabels } from "../useHoursLabels";
import { useTeamNames } from "../useTeamNames";
import { hoursLineQuery, type HoursLineDetails } from "./hours";
import { useHoursActions } from "./useHoursActions";

interface HoursLineDrawerProps {
  eventId: string;
  assignmentId: string;
  /**
   * Hides only the footer; the details are shown either way.
   */
  canManage: boolean;
  onClose: () => void;
}

/** One person's hours on one shift, with what is odd about them and what was changed. */
export function HoursLineDrawer({ eventId, assignmentId, canManage, onClose }: HoursLineDrawerProps) {
  const { t } = useHoursLabels();
  const line = useQuery(hoursLineQuery(eventId, assignmentId));
  const { approveLines, adjust } = useHoursActions(eventId);
  // The dialog is mounted only while this is true, so each opening starts with fresh form values
  // from the line as last read.
  const [isAdjusting, setAdjusting] = useState(false);
  // Taken out of the query because the title, footer and dialog lie outside `LoadState` and need
  // the line too. Each checks it first: until the line is there, the title says it is loading and
  // there are no buttons.
  const { data } = line;
  // Approve appears only for a waiting line with a check-out. Flags don't hold it back here,
  // unlike in the list, where a flagged line offers a check that opens this drawer. The whole
  // `data` is passed on, so the approval can name the version that was read.
  return (
    <Drawer
      open
      isBodyTabStop
      title={data ? t("drawer.title", { name: data.personName }) : t("loading")}
      panelClassName="tw:w-[520px]"
      onClose={onClose}
      footer={
        canManage &&
        data && (
          <>
            <Button variant="tertiary" onClick={() => setAdjusting(true)}>
              {t("adjust.title")}
            </Button>
            {canApprove(data) && (
              <Button data-confirms isLoading={approveLines.isPending} onClick={() => approveLines.start([data])}>
                {t("actions.approve")}
              </Button>
            )}
          </>
        )
      }
    >
      <LoadState of={line} loading={<LoadingPanel title={t("drawer.loading")} />} failedTitle={t("errors.loadTitle")}>
        {(details) => <LineDetails eventId={eventId} line={details} />}
      </LoadState>
      {isAdjusting && data && <AdjustHoursDialog line={data} onAdjust={adjust} onClose={() => setAdjusting(false)} />}
    </Drawer>
  );
}

/**
 * Draws a line that has been loaded, so it needs no loading or error state of its own.
 */
function LineDetails({ eventId, line }: { eventId: string; line: HoursLineDetails }) {
  const { t, shiftWhen, duration, change, timeLabel, instantLabel, flagText, flagHelp } = useHoursLabels();
  const { teamLabel } = useTeamNames();
  // Each missing time has its own text: no check-in reads as not in, no check-out as no end. An
  // adjustment of 0 hides its row, while a negative one is shown like a positive one.
  const { checkedInAt, checkedOutAt, organisation, adjustmentMinutes } = line;
  // Flags serve as React keys and so must not repeat within a line. History entries are keyed by
  // their place in the list. An entry of a kind without its own title is titled as adjusted, but
  // the two times are shown only where the kind really is "adjusted"; a reason is shown for
  // either. Organisation, team and role are joined from whichever are filled, with a dash if none
  // is.
  return (
    <div className="tw:flex tw:flex-col tw:gap-6">
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
        <p className="tw:text-ink-soft">{shiftWhen(line)}</p>
        <StatusBadge status={line.state} texts="eventHours:states" />
      </div>
      {line.flags.map((flag) => (
        <Callout key={flag} iconName="warning">
          <div>
            <p className="tw:font-medium">{flagText(flag)}</p>
            <p>{flagHelp(flag)}</p>
          </div>
        </Callout>
      ))}
      <DefinitionList>
        <DefinitionItem label={t("adjust.checkedIn")}>
          {checkedInAt ? timeLabel(checkedInAt) : t("line.notIn")}
        </DefinitionItem>
        <DefinitionItem label={t("adjust.checkedOut")}>
          {checkedOutAt ? timeLabel(checkedOutAt) : t("line.noOut")}
        </DefinitionItem>
        <DefinitionItem label={t("drawer.recorded")}>{duration(line.totalMinutes)}</DefinitionItem>
        <DefinitionItem label={t("drawer.planned")}>{duration(line.scheduledMinutes)}</DefinitionItem>
        {adjustmentMinutes !== 0 && (
          <DefinitionItem label={t("drawer.changed")}>{change(adjustmentMinutes)}</DefinitionItem>
        )}
        <DefinitionItem label={t("drawer.team")}>
          {[organisation?.name, teamLabel(line.department ?? ""), line.role].filter(Boolean).join(" · ") || "—"}
        </DefinitionItem>
      </DefinitionList>
      <p>
        <Link to={sectionAddress(eventId, "rota", { shift: line.shiftId })}>{t("drawer.openShift")}</Link>
      </p>
      <Part title={t("history.title")}>
        {line.history.length ? (
          <Timeline>
            {line.history.map((entry, place) => (
              <TimelineItem
                key={place}
                spacing="compact"
                title={t([`history.${entry.kind}`, "history.adjusted"])}
                meta={entry.by}
                timestamp={instantLabel(entry.at)}
              >
                {[
                  entry.kind === "adjusted" &&
                    t("history.times", { start: timeLabel(entry.checkedInAt), end: timeLabel(entry.checkedOutAt) }),
                  entry.reason,
                ]
                  .filter(Boolean)
                  .join(" · ")}
              </TimelineItem>
            ))}
          </Timeline>
        ) : (
          <p className="tw:text-ink-soft">{t("history.empty")}</p>
        )}
      </Part>
    </div>
  );
}
