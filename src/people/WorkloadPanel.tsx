/*
 * Shows how much each of the team has to do within a chosen number of days and against a chosen
 * limit of hours. Both choices are held in `WorkloadPanel` and are arguments of its query, whose
 * one answer brings the people, the suggested moves and the tasks without an estimate. The latter
 * two go to parts of their own, which make their changes through `useWorkloadActions`.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Card } from "@/kit/layout/Card";
import { Part } from "@/kit/layout/Part";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { workloadWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { EstimateSelect, useDuration } from "@/workspace/EstimateSelect";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useWorkloadActions } from "./workload/useWorkloadActions";
import { workloadQuery, type TaskMove, type UnestimatedTask } from "./workload/workload";
import { WorkloadPersonRow } from "./workload/WorkloadPersonRow";

/**
 * The starting value of `days` has to be among these, or the select finds no option to show.
 */
const DAYS = [7, 14];
/**
 * The same holds for `hours`. The rows take their limit in minutes, so 8 reaches them as 480.
 */
const HOURS = [4, 6, 8, 10, 12];

/** Who of the event's team has too much to do in the coming days, and what could go to somebody else. */
export function WorkloadPanel({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "workload" });
  const format = useFormat();
  const duration = useDuration();
  const { permissions } = useWorkspace();
  const [days, setDays] = useState(7);
  const [hours, setHours] = useState(8);
  // `keepPreviousData` leaves the last figures in place while those for a new choice load; without
  // it the list would give way to the loading state at each change.
  const workload = useQuery({ ...workloadQuery(eventId, days, hours), placeholderData: keepPreviousData });
  useWalkthrough(workloadWalkthrough);
  const weekday = (day: string) => format.venueDay(day, { weekday: "short" });
  // Guards the two parts that change tasks. The people's rows don't depend on it.
  const mayEdit = permissions.canManageTasks;

  return (
    <Card title={t("title")} subtitle={t("subtitle")} data-walkthrough="em-workload">
      <div className="tw:mb-2 tw:flex tw:flex-wrap tw:gap-3">
        <Choice
          label={t("window")}
          value={days}
          options={DAYS.map((value) => ({ value, label: t("nextDays", { days: value }) }))}
          onChange={setDays}
        />
        <Choice
          label={t("limit")}
          value={hours}
          options={HOURS.map((value) => ({ value, label: t("limitOption", { hours: value }) }))}
          onChange={setHours}
        />
      </div>
      <LoadState
        of={workload}
        failedTitle={t("loadError")}
        isEmpty={({ people }) => !people.length}
        empty={<EmptyState title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {({ people, suggestions, missingEstimates, truncated }) => (
          <>
            {truncated && <Callout>{t("truncated")}</Callout>}
            {mayEdit && suggestions.length > 0 && (
              <SuggestedMoves
                eventId={eventId}
                moves={suggestions}
                overloaded={people.flatMap(({ overloaded, name }) => (overloaded ? name : []))}
              />
            )}
            <ul className="tw:divide-y tw:divide-line">
              {people.map((person, place) => (
                <WorkloadPersonRow key={place} limit={hours * 60} {...{ person, duration, weekday }} />
              ))}
            </ul>
            {mayEdit && missingEstimates.length > 0 && <MissingEstimates eventId={eventId} tasks={missingEstimates} />}
          </>
        )}
      </LoadState>
    </Card>
  );
}

interface ChoiceProps {
  label: string;
  value: number;
  options: { value: number; label: string }[];
  onChange: (value: number) => void;
}

/**
 * A labelled select for numbers. The select works with whole options, so the value is looked up
 * among them and only the chosen option's number is handed back. A cleared choice is ignored, so
 * the caller's state stays a number.
 */
function Choice({ label, value, options, onChange }: ChoiceProps) {
  // The panel shows two of these at once, and each label needs the id of its own select.
  const id = useId();
  return (
    <FormControl label={label} htmlFor={id} className="tw:w-60">
      <Select
        id={id}
        options={options}
        value={options.find((option) => option.value === value)}
        onChange={(option) => option && onChange(option.value)}
      />
    </FormControl>
  );
}

interface SuggestedMovesProps {
  eventId: string;
  moves: TaskMove[];
  /** Names them where the moves don't. */
  overloaded: string[];
}

/**
 * Offers each move with a button that starts it. The action's dialog is placed once below the list
 * and serves all the moves. A row's key joins the task with the person it leaves, so one task may
 * be suggested for two people.
 */
function SuggestedMoves({ eventId, moves, overloaded }: SuggestedMovesProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "workload" });
  const duration = useDuration();
  const format = useFormat();
  const { moveTask } = useWorkloadActions(eventId);
  // Collects the names of those who would give something away, each once: moves from A, A and B
  // name A and B. The empty array makes `flatMap` drop a move without a name.
  const named = new Set(moves.flatMap(({ fromName }) => fromName || []));
  // The overloaded people stand in only when no move has a name; a single named move is enough to
  // leave them out.
  const people = format.and(named.size ? [...named] : overloaded);
  return (
    <Callout iconName="sparkle">
      <p>{t("orinIntro", { people })}</p>
      <ul className="tw:flex tw:w-full tw:flex-col tw:gap-2">
        {moves.map((move) => (
          <li
            key={`${move.taskId} ${move.fromCustomerId}`}
            className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2"
          >
            {t(move.fromName ? "suggestion" : "suggestionTo", {
              task: move.taskTitle,
              time: duration(move.minutes),
              from: move.fromName,
              to: move.toName,
            })}
            <Button size="sm" variant="tertiary" onClick={() => moveTask.start(move)}>
              {t("moveTo", { name: move.toName })}
            </Button>
          </li>
        ))}
      </ul>
      {moveTask.dialog}
    </Callout>
  );
}

/**
 * With 5 tasks there is no button; with 6, five are shown and the button counts all 6.
 */
const SHOWN_AT_FIRST = 5;

/**
 * Lets the missing estimates be filled in right in the list. A choice is sent at once and not kept
 * here, which is why the select's `minutes` is fixed at null. An empty choice or 0 sends nothing.
 */
function MissingEstimates({ eventId, tasks }: { eventId: string; tasks: UnestimatedTask[] }) {
  const { t } = useTranslation("eventManagement");
  // `pendingInput` tells which task is being saved, so only its own select is disabled meanwhile.
  const { setEstimate } = useWorkloadActions(eventId);
  // Goes one way: once the whole list is shown, the button is gone and the list stays long until
  // this part is unmounted.
  const [isWhole, setWhole] = useState(false);
  return (
    <Part title={t("workload.missingTitle")} className="tw:border-t tw:border-line tw:pt-4">
      <p className="tw:text-ink-soft">{t("workload.missingBody")}</p>
      <ul>
        {(isWhole ? tasks : tasks.slice(0, SHOWN_AT_FIRST)).map((task) => (
          <li key={task.id} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:py-1.5">
            <span className="tw:min-w-0 tw:wrap-anywhere">{task.title}</span>
            <div className="tw:w-40">
              <EstimateSelect
                size="sm"
                ariaLabel={t("workload.timeNeededFor", { task: task.title })}
                minutes={null}
                disabled={setEstimate.pendingInput?.task.id === task.id}
                onChange={(minutes) => minutes && setEstimate.start({ task, minutes })}
              />
            </div>
          </li>
        ))}
      </ul>
      {!isWhole && tasks.length > SHOWN_AT_FIRST && (
        <Button variant="ghost" onClick={() => setWhole(true)}>
          {t("workload.showAll", { count: tasks.length })}
        </Button>
      )}
    </Part>
  );
}
