/*
 * Shows one cue with its times, departments and status, and offers the calls that its status
 * allows. CUE_STEPS decides which buttons there are: one main step forward, skipping, and a step
 * back. Each of them reports the cue with its target status through onCall, and the card itself
 * changes nothing; it looks different once the parent passes a cue with a new status.
 */
import { HubLink } from "@/artists/HubLink";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { cn } from "@/kit/cn";
import { NamedItem } from "@/kit/layout/NamedItem";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { Cue, CueStatus, CueTiming } from "../../cues";
import type { Department } from "../../departments";
import { useShowDayLabels } from "../useShowDayLabels";
import { CUE_LOOKS, CUE_STEPS } from "../cue-steps";
import { CueTimes } from "./CueTimes";
import { DepartmentChips } from "../DepartmentChips";

interface CueCardProps {
  cue: Cue;
  timing?: CueTiming;
  departments: Department[] | undefined;
  /**
   * Switches off the card's call buttons; the button for correcting times stays usable.
   */
  isBusy: boolean;
  /** Given only to who may call the cue. */
  onCall?: (cue: Cue, status: CueStatus) => void;
  /**
   * Handed on to CueTimes, which shows its button by its own rule, whether or not onCall is given.
   */
  onFixTimes?: (cue: Cue) => void;
}

/** A cue with the buttons that call it, large enough for a thumb in the dark. */
export function CueCard({ cue, timing, departments, isBusy, onCall, onFixTimes }: CueCardProps) {
  const { t, clocks } = useShowDayLabels();
  // The title links to the performer only for members; others see it as plain text even where the
  // cue has a booking.
  const { isMember } = useWorkspace();
  const { title, status, talentBookingId, departmentKeys } = cue;
  // A standby cue, for example, offers live as the main button, skipped beside it and planned as
  // undo. A planned cue has no undo, and a live one can't be skipped.
  const { forward, undo } = CUE_STEPS[status];
  // Undefined for done and skipped cues, whose forward list is empty; they are left with undo
  // alone.
  const next = forward.find((each) => each !== "skipped");
  // Either reason disables main step, skip and undo together, so that no second call goes out from
  // a card that is still waiting.
  const isOff = useIsResting(status) || isBusy;
  // Builds the click handler for a target status. Undo takes the same path as a step forward, only
  // with the earlier status.
  const call = (to: CueStatus) => () => onCall?.(cue, to);
  return (
    <NamedItem
      as="article"
      aria-label={title}
      className={cn(
        "tw:flex tw:flex-col tw:gap-2 tw:rounded-control tw:border tw:p-3",
        status === "live" ? "tw:border-positive-line tw:bg-positive-soft" : "tw:border-line",
      )}
    >
      <div className="tw:flex tw:items-start tw:gap-2">
        <div className="tw:min-w-0 tw:grow">
          <div className="tw:text-sm tw:text-ink-soft tw:tabular-nums">{clocks(cue)}</div>
          <div className="tw:text-lg tw:font-semibold tw:wrap-anywhere">
            {talentBookingId && isMember ? (
              <HubLink hub={{ kind: "performer", id: talentBookingId }}>{title}</HubLink>
            ) : (
              title
            )}
          </div>
        </div>
        <StatusBadge status={status} texts="eventShowDay:statuses" exceptions={CUE_LOOKS} />
      </div>
      <DepartmentChips keys={departmentKeys} departments={departments} />
      <CueTimes cue={cue} timing={timing} onFix={onFixTimes} />
      {onCall && (
        <div className="tw:flex tw:gap-2">
          {next && (
            <Button size="lg" data-confirms disabled={isOff} className="tw:min-h-12 tw:grow-2" onClick={call(next)}>
              {t(`showDay.call.${next}`)}
            </Button>
          )}
          {forward.includes("skipped") && (
            <Button
              size="lg"
              variant="tertiary"
              data-confirms
              disabled={isOff}
              className="tw:min-h-12 tw:grow"
              onClick={call("skipped")}
            >
              {t("showDay.call.skipped")}
            </Button>
          )}
          {undo && (
            <Button
              size="lg"
              variant="tertiary"
              data-confirms
              disabled={isOff}
              className="tw:min-h-12 tw:grow"
              onClick={call(undo)}
            >
              {t("actions.undo")}
            </Button>
          )}
        </div>
      )}
    </NamedItem>
  );
}
