/*
 * Draws one stage of a show day and passes on what its caller presses. The stage record says which
 * cues are now and next and how late the stage is, while the cards themselves are made from the
 * list of cues. Calls go up through onCall, and new props bring the result back, as no status is
 * held here. What is held is the button that was pressed, so that keyboard focus can be put back
 * once the button has gone. Without onCall the Undo row, the note on a skipped set and the
 * correcting of times go too.
 */
import { LockOpen } from "lucide-react";
import { useLayoutEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { labelled } from "@/kit/values/labelled";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StageBadge } from "@/kit/badges/StageBadge";
import { Icon } from "@/kit/icons/Icon";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import type { Cue, CueStatus, CueTiming } from "../../cues";
import type { Department } from "../../departments";
import type { StageNowNext } from "../../stage-now-next";
import { latenessOf, useRunningOrderLabels } from "../useRunningOrderLabels";
import { useShowDayLabels } from "../useShowDayLabels";
import { CUE_STEPS } from "../cue-steps";
import { lockStates } from "../run-of-show";
import { CueCard } from "./CueCard";

interface StageShowProps {
  stage: StageNowNext;
  /** Those of the stage, in the order of the day. */
  cues: Cue[];
  /**
   * By the id of the cue. A cue without an entry is drawn with an undefined timing.
   */
  timings: Map<string, CueTiming>;
  departments: Department[] | undefined;
  /**
   * The cue with a call under way: its card is told that it is busy, and its Undo is disabled.
   */
  busyCueId?: string;
  onCall?: (cue: Cue, status: CueStatus) => void;
  onFixTimes?: (cue: Cue) => void;
  /** Moves what is still to come by as much as the stage is behind. */
  onCatchUp?: (from: Cue, minutes: number) => void;
  /** Undefined where the server doesn't tell. */
  isLocked: boolean | undefined;
  /**
   * It gets the state that the button starts from: true from the button labelled for unlocking,
   * false from the one for locking. Without it a locked stage shows a badge in place of buttons.
   */
  onLock?: (isLocked: boolean) => void;
}

/** One stage as it runs: what is on, what is next, and all else of its day below. */
export function StageShow(props: StageShowProps) {
  const { stage, cues, timings, departments, busyCueId, onFixTimes, onCatchUp, isLocked, onLock } = props;
  const { t } = useShowDayLabels();
  const order = useRunningOrderLabels();
  const { t: screenT } = useTranslation("eventSmallItems", { keyPrefix: "screen" });
  const cueOf = (id: string | undefined) => cues.find((cue) => cue.id === id);
  // Both are looked up in cues, so they are the very objects that the filter for the others
  // compares with. A cue that the stage names but the list lacks counts as nothing on.
  const [now, next] = [cueOf(stage.now?.id), cueOf(stage.next?.id)];
  // The last by the order of the day, not by when it was called. With the first cue done, the
  // third skipped and then the second done, Undo is for the third.
  const last = cues.findLast(({ status }) => status === "done" || status === "skipped");
  const isLate = latenessOf(stage.lateMinutes) === "late";
  const others = cues.filter((cue) => cue !== now && cue !== next);

  const due = useRef<HTMLDivElement>(null);
  const pressed = useRef<Element>(null);
  // Stays undefined when the prop is, because the cards get it as it is. Otherwise it notes the
  // focused element first: after the call that button may be gone.
  const onCall =
    props.onCall &&
    ((cue: Cue, status: CueStatus) => {
      pressed.current = document.activeElement;
      props.onCall!(cue, status);
    });
  // A cue that is done takes its buttons with it. Whoever calls by keyboard goes on with the next one's.
  useLayoutEffect(() => {
    // The effect has no dependencies, so it runs after each render. It waits here while the button
    // is still in the document, and clears the ref before it goes on, so one press moves the focus
    // once at most.
    if (!pressed.current || pressed.current.isConnected) return;
    pressed.current = null;
    // Browsers fall back to the body when the focused element is removed. Focus found anywhere
    // else was moved there by the user and is left alone. With no enabled button under now and
    // next, the box around them takes it, which its tabIndex of -1 allows.
    if (document.activeElement === document.body)
      (due.current?.querySelector<HTMLElement>("[data-confirms]:not(:disabled)") ?? due.current)?.focus();
  });

  const shown = (cue: Cue) => ({
    cue,
    timing: timings.get(cue.id),
    departments,
    isBusy: busyCueId === cue.id,
    onFixTimes: props.onCall && onFixTimes,
  });

  // Catching up is offered for a late, unlocked stage whose next cue isn't the curfew. At 12
  // minutes late, onCatchUp gets the cue that restFrom names, or the next one if that isn't in the
  // list, and 12.
  return (
    <SurfaceCard as="section" aria-label={stage.name} className="tw:flex tw:flex-col tw:gap-3">
      <header className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <h2 className="tw:min-w-0 tw:grow tw:text-lg tw:font-semibold">
          {stage.colour ? (
            <StageBadge name={stage.name} color={stage.colour} labelClassName="tw:text-lg tw:text-ink" />
          ) : (
            stage.name
          )}
        </h2>
        {stage.tracking && (now || next) && (
          <Badge variant={isLate ? "danger" : "success"} text={order.latenessText(isLate ? stage.lateMinutes : 0)} />
        )}
        {onLock
          ? lockStates(isLocked).map((from, place) => (
              <Button
                key={place}
                size="icon-compact"
                variant="ghost"
                data-confirms
                aria-pressed={isLocked}
                aria-label={t(from ? "runOfShow.unlockStage" : "runOfShow.lockStage", { stage: stage.name })}
                className="tw:text-ink-faint tw:aria-pressed:text-accent"
                startIcon={place ? <LockOpen size={16} aria-hidden /> : <Icon name="lock" size={16} />}
                onClick={() => onLock(from)}
              />
            ))
          : isLocked && <Badge iconName="lock" text={t("runOfShow.locked")} />}
      </header>
      {last && props.onCall && (
        <p key={last.id} className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          <span className="tw:min-w-0 tw:grow tw:truncate">{labelled(t(`statuses.${last.status}`), last.title)}</span>
          <Button
            size="xs"
            variant="ghost"
            data-confirms
            disabled={busyCueId === last.id}
            aria-label={t("showDay.undo", { title: last.title })}
            onClick={() => onCall?.(last, CUE_STEPS[last.status].undo!)}
          >
            {t("actions.undo")}
          </Button>
        </p>
      )}
      <div ref={due} tabIndex={-1} className="tw:flex tw:flex-col tw:gap-3 tw:outline-none">
        {/* By the cue, so that its card stays the same one when it goes live. */}
        {[
          { cue: now, label: screenT("now"), none: screenT("nothingNow") },
          { cue: next, label: screenT("next"), none: screenT("nothingNext") },
        ].map(({ cue, label, none }) => (
          <div key={cue?.id ?? label} className="tw:flex tw:flex-col tw:gap-1.5">
            <h3 className="tw:text-sm tw:font-medium tw:text-ink-soft">{label}</h3>
            {cue ? <CueCard {...shown(cue)} onCall={onCall} /> : <p className="tw:text-ink-soft">{none}</p>}
          </div>
        ))}
      </div>
      {isLate && next && next.kind !== "curfew" && onCatchUp && !isLocked && (
        <Button variant="tertiary" onClick={() => onCatchUp(cueOf(stage.restFrom) ?? next, stage.lateMinutes)}>
          {t("showDay.catchUp", { count: stage.lateMinutes })}
        </Button>
      )}
      {last?.status === "skipped" && last.kind === "set" && props.onCall && (
        <p className="tw:text-sm tw:text-caution">{t("showDay.skippedStays")}</p>
      )}
      {others.length > 0 && (
        <CollapsibleSection defaultOpen={false} title={t("showDay.others", { count: others.length })}>
          <div className="tw:flex tw:flex-col tw:gap-2">
            {others.map((cue) => (
              <CueCard key={cue.id} {...shown(cue)} onCall={onCall} />
            ))}
          </div>
        </CollapsibleSection>
      )}
    </SurfaceCard>
  );
}
