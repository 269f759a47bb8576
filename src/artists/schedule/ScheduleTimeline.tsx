/*
 * Lays out the days of a schedule under one another, each with a row for every stage that plays,
 * on one shared horizontal scale. The parent component decides which days are open and which
 * stages each shows, then hands that, with lasting handlers, to `TimelineDay`, which sorts the
 * day's slots by stage and gives each group to a memoised `StageTimelineRow`. The on-air card is
 * placed over the whole stack from the same list of days, so it has to be worked out after the
 * folds. Edits and resizes travel back up through the props, and slots without a bar are listed as
 * buttons underneath.
 */
import { useDeferredValue, useId, useLayoutEffect, useMemo, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { statusColors } from "@/kit/badges/StatusDot";
import { StageBadge } from "@/kit/badges/StageBadge";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { cn } from "@/kit/cn";
import { Caret } from "@/kit/icons/Caret";
import { groupBy } from "@/kit/values/group-by";
import { scheduleWalkthrough } from "@/kit/walkthrough/definitions/artists";
import type { TimeSlotRecord } from "../programming-items";
import type { ScheduleDay } from "./schedule-days";
import type { StageRecord } from "../stages";
import { useEventNow } from "../useEventNow";
import { DayStageSwatches, DaySummaryStrip } from "./DaySummaryStrip";
import { OnAirCard } from "./OnAirCard";
import { StageTimelineRow } from "./StageTimelineRow";
import {
  barOf,
  barsOn,
  findOnAirPerformance,
  isOver,
  MEASURES,
  nowPctOf,
  onAirCardPlacement,
  stagesOn,
  tickCountOf,
  type TimelineStage,
} from "./timeline";
import { TimelineTimeAxis } from "./TimelineTimeAxis";
import { useScheduleFormat } from "./useScheduleFormat";

interface ScheduleTimelineProps {
  days: readonly ScheduleDay[];
  stages: readonly StageRecord[];
  conflicts: ReadonlyMap<string, readonly string[]>;
  performerLabel: (slot: TimeSlotRecord) => string;
  selectedSlotId: string | null;
  onEditSlot: (slot: TimeSlotRecord) => void;
  onResizeSlot?: (slot: TimeSlotRecord) => void;
  /** What can be done with a day. */
  dayMenu: (day: ScheduleDay) => Actions;
}

/** The room for an axis's arrows, at both ends of the tracks. */
const TRACK_PADDING = 12;

/** The event's days one under the other, each with a track for every stage that plays. */
export function ScheduleTimeline(props: ScheduleTimelineProps) {
  const { days, stages, performerLabel } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { dayText, rangeText } = useScheduleFormat();
  const now = useEventNow();
  const isPhone = useWindowWidth((width) => width < 768);
  // The sticky label column counts in the minimum width, in the card's offset and in the scroll
  // position, so all of them must use this one value.
  const labelWidth = isPhone ? 144 : 176;
  // Once the show runs, the days behind it are folded. So are days on which nobody plays.
  const [folds, setFolds] = useState<Record<string, boolean>>({});
  // With no slots on any day, every day opens by default; otherwise the rule for days on which
  // nobody plays would fold them all.
  const isEmpty = days.every(({ slots }) => !slots.length);
  // Once every day is over, being over no longer folds a day, so the finished event doesn't show
  // as nothing but folded strips.
  const isBehind = days.every((day) => isOver(day, now));
  // A reader's own choice, stored by date as the opposite of what was shown, wins over the
  // default. With Friday over, Saturday still to end and Sunday without slots, only Saturday
  // starts open.
  const isOpen = (day: ScheduleDay) =>
    folds[day.date] ?? (isEmpty || (day.slots.length > 0 && (isBehind || !isOver(day, now))));

  // Kept between renders, so that it can't by itself look like a changed stage to the memoised
  // rows.
  const unknown = useMemo<TimelineStage>(() => ({ id: "", name: t("unknownStage"), color: statusColors.inert }), [t]);
  // The order matters below: on the first render only the days up to and including the first open
  // one draw their rows. If that is at index 2, three days count as drawn; if none is open, the
  // count is 0. The deferred value then becomes Infinity, which takes in the rest.
  const shown = days.map((day) => ({ day, isOpen: isOpen(day), stages: stagesOn(day, stages, unknown) }));
  // The page is there with the first day's sets; those of the others follow at once.
  const drawnDays = useDeferredValue(Infinity, shown.findIndex((each) => each.isOpen) + 1);
  // The widest day sets the width for all of them. Ticks stand at both ends, so 13 ticks make 12
  // gaps and ask for 12 times the hour's measure.
  const stripWidthPx = Math.max(
    ...days.map((day) => (tickCountOf(day) - 1) * (isPhone ? MEASURES.hourOnPhone : MEASURES.hour)),
  );
  // The tracks hold hundreds of sets. They are drawn again for what they show, not for new handlers.
  const latest = useRef(props);
  // There is no dependency list on purpose: it runs after every render, so that the lasting
  // handlers below call the newest props and not those of the first render.
  useLayoutEffect(() => void (latest.current = props));
  // The initialiser runs once, so these two functions keep their identity and don't break the memo
  // of the rows. `performerLabel` and `conflicts` are passed on as they come, so a caller that
  // makes new ones on each render redraws every row.
  const [does] = useState(() => ({
    onEditSlot: (slot: TimeSlotRecord) => latest.current.onEditSlot(slot),
    // Rows get this handler only while `onResizeSlot` is given, since its absence is what turns
    // resizing off in them.
    onResizeSlot: (slot: TimeSlotRecord) => latest.current.onResizeSlot?.(slot),
  }));
  const onAir = findOnAirPerformance(days, stages, now);
  // The tracks begin after the label column and the padding, so the card's offset starts there
  // too.
  const card = onAir && onAirCardPlacement(onAir, shown, labelWidth + TRACK_PADDING);

  // On a narrow page, what is on now comes into sight, or else the first set.
  const scroller = useRef<HTMLDivElement>(null);
  // Fixed at the first render, so that the advancing clock doesn't scroll the page away from where
  // the reader has moved it.
  const [firstPct] = useState(() => {
    // The empty array drops days that the present moment isn't in, while a position of 0 is kept.
    const nowPct = days.flatMap((day) => nowPctOf(day, now) ?? []);
    // Without a current day, the smallest of the days' first bar positions counts: 25 and 10 give
    // 10. With no bars at all, `Math.min()` of nothing is Infinity, which the effect below
    // ignores.
    return Math.min(...(nowPct.length ? nowPct : days.flatMap((day) => barsOn(day.slots, day)[0]?.leftPct ?? [])));
  });
  // Runs before the first paint, so the reader sees no jump, and again when the label width
  // changes between phone and desktop.
  useLayoutEffect(() => {
    const { scrollWidth = 0 } = scroller.current ?? {};
    // Percentages refer to the tracks, so the label column is taken off first. At 50 percent, a
    // scroll width of 1144 and labels of 144 give 500, less one hour on a phone so that something
    // before it stays in sight.
    const left = (firstPct / 100) * (scrollWidth - labelWidth) - MEASURES.hourOnPhone;
    // A negative result needs no care, as the browser stops at the left edge.
    if (Number.isFinite(left)) scroller.current?.scrollTo({ left });
  }, [firstPct, labelWidth]);

  // Nobody knows how long they are, so they have no bar.
  const openEnded = days.flatMap((day) => day.slots.filter((slot) => !barOf(slot, day)));
  return (
    <>
      <div
        ref={scroller}
        data-walkthrough={scheduleWalkthrough.anchors.timeline}
        className="tw:overflow-x-auto tw:overscroll-x-contain tw:p-px tw:pb-6"
      >
        <div
          className="tw:relative tw:flex tw:flex-col"
          style={{ minWidth: labelWidth + stripWidthPx + 2 * TRACK_PADDING, gap: MEASURES.gap }}
        >
          {shown.map((each, place) => (
            <TimelineDay
              key={each.day.date}
              {...props}
              {...each}
              onEditSlot={does.onEditSlot}
              onResizeSlot={props.onResizeSlot && does.onResizeSlot}
              isDrawn={place < drawnDays}
              allStages={stages}
              now={now}
              labelWidth={labelWidth}
              stripWidthPx={stripWidthPx}
              onToggle={() => setFolds({ ...folds, [each.day.date]: !each.isOpen })}
            />
          ))}
          {onAir && card && (
            <OnAirCard {...onAir} label={performerLabel(onAir.slot)} style={card} onOpen={props.onEditSlot} />
          )}
        </div>
      </div>
      {openEnded.length > 0 && (
        <section className="tw:-mt-4 tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <h2 className="tw:text-sm tw:font-medium">{t("timeline.noEnd")}</h2>
          {openEnded.map((slot) => (
            <Button key={slot.id} size="sm" variant="tertiary" onClick={() => props.onEditSlot(slot)}>
              {`${performerLabel(slot)}, ${dayText(slot.date)}, ${rangeText(slot)}`}
            </Button>
          ))}
        </section>
      )}
      {props.onResizeSlot && !isPhone && !isEmpty && (
        <p className="tw:-mt-4 tw:text-sm tw:text-ink-soft">{t("timeline.howToMove")}</p>
      )}
    </>
  );
}

interface TimelineDayProps extends Omit<ScheduleTimelineProps, "days" | "stages"> {
  day: ScheduleDay;
  isOpen: boolean;
  /** Else only its room is kept. */
  isDrawn: boolean;
  /** Those that play on this day. */
  stages: readonly TimelineStage[];
  /**
   * The full list, needed to tell which slots name a stage that isn't in it; `stages` holds just
   * the rows to draw.
   */
  allStages: readonly StageRecord[];
  now: string;
  labelWidth: number;
  stripWidthPx: number;
  onToggle: () => void;
}

/**
 * A folded day shows a summary strip in its head, an open one the time axis with the rows below.
 * The body element stays in the page when folded, so that the button's `aria-controls` still finds
 * its id.
 */
function TimelineDay({ day, isOpen, stages, allStages, now, labelWidth, stripWidthPx, ...props }: TimelineDayProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { dayText, longDayText } = useScheduleFormat();
  const id = useId();
  const tickCount = tickCountOf(day);
  const nowPct = nowPctOf(day, now);
  // Slots whose stage isn't in the full list share a single group. The memo matters: it hands each
  // row the same array until the day or the stages change, without which every row would be drawn
  // on every tick of the clock or change of selection.
  const slotsOf = useMemo(() => {
    const known = new Set(allStages.map((stage) => stage.id));
    return new Map(groupBy(day.slots, ({ stageId }) => (known.has(stageId) ? stageId : "")));
  }, [day, allStages]);
  // Only the row that holds the selected slot is told of it and the others get null, so a new
  // selection leaves the rest untouched.
  const selectedStage = [...slotsOf].find(([, slots]) => slots.some((slot) => slot.id === props.selectedSlotId))?.[0];
  // Shared by the head and the row labels. The background is opaque and the z-index of 3 is above
  // the now line's 2, so tracks pass underneath while scrolling.
  const label = "tw:sticky tw:-left-px tw:z-[3] tw:shrink-0 tw:bg-surface tw:border-r tw:border-line";
  // Compared with undefined because 0, the very start of the day, is a valid position.
  const isToday = nowPct !== undefined;
  const headHeight = isOpen ? MEASURES.dayHeader : MEASURES.strip;
  // Must match what is rendered, since it also reserves the room of days not yet drawn. Three
  // stages take the head and three tracks; an open day without stages takes one track for its
  // message; a folded day takes its strip alone.
  const height = headHeight + (isOpen ? Math.max(1, stages.length) * MEASURES.track : 0);

  return (
    <section
      aria-label={longDayText(day.date)}
      // Days out of sight cost nothing.
      style={{ height, contentVisibility: "auto", containIntrinsicHeight: `${height}px` }}
      className="tw:shrink-0 tw:rounded-card tw:bg-surface tw:ring-1 tw:ring-line"
    >
      <div className={cn("tw:flex", isOpen && "tw:border-b tw:border-line")} style={{ height: headHeight }}>
        <div style={{ width: labelWidth }} className={cn(label, "tw:flex tw:items-center tw:rounded-l-card tw:pr-1")}>
          <button
            type="button"
            aria-expanded={isOpen}
            aria-controls={id}
            onClick={props.onToggle}
            className="tw:flex tw:h-full tw:min-w-0 tw:grow tw:items-center tw:gap-2 tw:pl-2 tw:text-left tw:md:pl-3"
          >
            <Caret isOpen={isOpen} />
            <span className="tw:min-w-0">
              <span className={cn("tw:block tw:truncate tw:font-semibold", isToday && "tw:text-danger")}>
                {dayText(day.date)}
              </span>
              <span className="tw:flex tw:items-center tw:gap-1.5 tw:whitespace-nowrap tw:text-xs tw:text-ink-soft">
                {!isOpen && <DayStageSwatches slots={day.slots} stages={allStages} />}
                {t("setCount", { count: day.slots.length })}
              </span>
            </span>
          </button>
          <RowMenu name={dayText(day.date)} actions={props.dayMenu(day)} />
        </div>
        <div className="tw:min-w-0 tw:grow tw:px-3">
          {isOpen ? (
            <TimelineTimeAxis
              dayStartMinutes={day.start}
              dayEndMinutes={day.end}
              stripWidthPx={stripWidthPx}
              tickCount={tickCount}
            />
          ) : (
            <DaySummaryStrip day={day} stages={allStages} currentTimeLeftPct={nowPct} tickCount={tickCount} />
          )}
        </div>
      </div>
      <div id={id} hidden={!isOpen}>
        {isOpen && !stages.length && (
          <p style={{ height: MEASURES.track }} className="tw:flex tw:items-center tw:px-4 tw:text-ink-soft">
            {t("timeline.noPerformancesForDay")}
          </p>
        )}
        {isOpen &&
          props.isDrawn &&
          stages.map((stage, place) => (
            <div key={stage.id} className="tw:flex">
              <div
                style={{ width: labelWidth }}
                className={cn(
                  label,
                  "tw:flex tw:items-center tw:px-2 tw:md:px-4",
                  place < stages.length - 1 ? "tw:border-b" : "tw:rounded-bl-card",
                )}
              >
                <StageBadge name={stage.name} color={stage.color} labelClassName="tw:text-ink" />
              </div>
              <div className="tw:min-w-0 tw:grow tw:px-3">
                <StageTimelineRow
                  stage={stage}
                  day={day}
                  slots={slotsOf.get(stage.id) ?? []}
                  conflicts={props.conflicts}
                  performerLabel={props.performerLabel}
                  currentTimeLeftPct={nowPct}
                  tickCount={tickCount}
                  isLastRow={place === stages.length - 1}
                  selectedSlotId={selectedStage === stage.id ? props.selectedSlotId : null}
                  onEditSlot={props.onEditSlot}
                  onResizeSlot={props.onResizeSlot}
                />
              </div>
            </div>
          ))}
      </div>
    </section>
  );
}
