import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { canApprove, type HoursLine } from "@/people/hours-lines";
import { myHoursApi } from "@/people/my-hours-api";
import { useHoursLabels } from "@/people/useHoursLabels";
import { useTeamWord } from "@/people/useTeamWord";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../later-dialog";
import { useMyHoursApproval } from "./useMyHoursApproval";

const AdjustHoursDialog = laterDialog(async () => (await import("@/people/AdjustHoursDialog")).AdjustHoursDialog);

interface TeamHoursProps {
  token: string;
  eventId: string;
  isLead: boolean | null;
}

/** The hours of the team that somebody leads, for them to check. */
export function TeamHours({ token, eventId, isLead }: TeamHoursProps) {
  const { t } = useHoursLabels();
  const lines = useQuery(myHoursApi.lines(token, eventId));
  const { approveLines, adjust } = useMyHoursApproval(token, eventId);
  const [opened, change] = useState<HoursLine>();
  const changed = lines.data?.find(({ assignmentId }) => assignmentId === opened?.assignmentId) ?? opened;
  if (!isLead && !lines.data?.length) return null;
  return (
    <Card title={t("team.title")} subtitle={t("team.intro")}>
      <LoadState
        of={lines}
        loading={<LoadingPanel title={t("loading")} />}
        failedTitle={t("errors.loadTitle")}
        isEmpty={(all) => !all.length}
        empty={<p className="tw:text-ink-soft">{t("team.empty")}</p>}
      >
        {(all) => (
          <RecordList>
            {all.map((line) => (
              <TeamLine
                key={line.assignmentId}
                line={line}
                isApproving={!!approveLines.pendingInput?.includes(line)}
                onApprove={() => approveLines.start([line])}
                onChange={() => change(line)}
              />
            ))}
          </RecordList>
        )}
      </LoadState>
      {changed && <AdjustHoursDialog isOpen line={changed} onAdjust={adjust} onClose={() => change(undefined)} />}
    </Card>
  );
}

interface TeamLineProps {
  line: HoursLine;
  isApproving: boolean;
  onApprove: () => void;
  onChange: () => void;
}

function TeamLine({ line, isApproving, onApprove, onChange }: TeamLineProps) {
  const { t, shiftWhen, duration, change, timeLabel, flagText } = useHoursLabels();
  const teamWord = useTeamWord();
  const { personName, state, checkedInAt, checkedOutAt, totalMinutes, adjustmentMinutes, flags } = line;
  const presence = checkedInAt
    ? [
        duration(totalMinutes),
        t("line.in", { time: timeLabel(checkedInAt) }),
        checkedOutAt ? t("line.out", { time: timeLabel(checkedOutAt) }) : t("line.noOut"),
      ]
    : [t("line.notIn")];
  return (
    <li className="tw:flex tw:flex-col tw:gap-2 tw:py-3">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
        <span className="tw:min-w-0 tw:wrap-anywhere">
          <span className="tw:font-medium">{personName}</span>
          <span className="tw:block tw:text-sm tw:text-ink-soft">
            {[shiftWhen(line), teamWord(line.department), line.role].filter(Boolean).join(" · ")}
          </span>
        </span>
        <StatusBadge status={state} texts="eventHours:states" />
      </div>
      {state !== "no_show" && (
        <p className="tw:tabular-nums">
          {[...presence, adjustmentMinutes !== 0 && t("line.adjusted", { change: change(adjustmentMinutes) })]
            .filter(Boolean)
            .join(" · ")}
        </p>
      )}
      {flags.length > 0 && (
        <div className="tw:flex tw:flex-wrap tw:gap-1.5">
          {flags.map((flag) => (
            <Badge key={flag} size="small" variant="danger" text={flagText(flag)} />
          ))}
        </div>
      )}
      {state !== "on_shift" && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {canApprove(line) && (
            <Button aria-label={labelled(t("actions.approve"), personName)} isLoading={isApproving} onClick={onApprove}>
              {t("actions.approve")}
            </Button>
          )}
          <Button variant="tertiary" aria-label={labelled(t("adjust.title"), personName)} onClick={onChange}>
            {t("adjust.title")}
          </Button>
        </div>
      )}
    </li>
  );
}
