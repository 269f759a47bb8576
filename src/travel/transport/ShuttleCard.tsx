/*
 * Shows one shuttle route with its runs of a day and lets each run be marked as it goes. The card
 * chooses which runs are listed and remembers whether the arrived ones are unfolded. Each row
 * derives the next step from its run's status and holds the typed number of passengers until it is
 * sent with the departure. Marks go up through onMark, and a new status comes back down in the
 * shuttle.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput } from "@/kernel/form/FigureInput";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { Badge } from "@/kit/badges/Badge";
import { NotedCell } from "@/kit/table/NotedCell";
import type { RunMark, Shuttle, ShuttleRun } from "./ground-day";

interface MarkProps {
  canMark: boolean;
  isMarking: boolean;
  /**
   * A number of passengers comes only with "departed", and only if one was typed; the other marks
   * pass null.
   */
  onMark: (run: ShuttleRun, mark: RunMark, passengers: number | null) => void;
  /** For phones. */
  large?: boolean;
}

interface ShuttleCardProps extends MarkProps {
  shuttle: Shuttle;
  menu?: Actions | false;
  /** On a driver's own day it goes without saying. */
  hidesDriver?: boolean;
}

/** A shuttle with its runs of a day. Those that have arrived are folded away. */
export function ShuttleCard({ shuttle: { route, runs }, menu, hidesDriver, ...marks }: ShuttleCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const [showsDone, setShowsDone] = useState(false);
  // Counts the arrived runs whether they are shown or not, so the button stays once they are
  // unfolded and can fold them again. Of 10 runs with 4 arrived, 6 are listed beside a button that
  // counts 4; after a press all 10 are.
  const done = runs.filter(({ status }) => status === "arrived").length;
  const { name, fromPlace: from, toPlace: to, everyMinutes: minutes, capacity, driverName, notes } = route;
  return (
    <section aria-label={name} className="tw:rounded-control tw:border tw:border-line tw:p-3">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-2">
        <NotedCell
          isStacked
          notes={[
            [t("shuttleSummary", { from, to, minutes }), capacity !== null && t("seats", { seats: capacity })]
              .filter(Boolean)
              .join(" · "),
            !hidesDriver && driverName,
            notes,
          ]}
        >
          <h3 className="tw:text-base tw:font-semibold">{name}</h3>
        </NotedCell>
        {menu && <RowMenu name={name} actions={menu} />}
      </div>
      <ul className="tw:mt-2 tw:divide-y tw:divide-line">
        {runs
          .filter(({ status }) => showsDone || status !== "arrived")
          .map((run) => (
            <ShuttleRunRow key={run.startsAt + run.direction} run={run} {...marks} />
          ))}
      </ul>
      {done > 0 && (
        <Button size="sm" variant="tertiary" className="tw:mt-2" onClick={() => setShowsDone(!showsDone)}>
          {t(showsDone ? "hideDone" : "showDone", { runs: done })}
        </Button>
      )}
    </section>
  );
}

function ShuttleRunRow({ run, canMark, isMarking, onMark, large }: MarkProps & { run: ShuttleRun }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { clock } = useFormat();
  // Kept as text so that an empty field differs from zero: "" sends null, "0" is a non-empty
  // string and sends 0, "12" sends 12. It lives in the row, so it is lost when an arrived run is
  // folded away.
  const [people, setPeople] = useState("");
  const { status, from, to, passengers } = run;
  const size = large ? "default" : "sm";
  // Runs go from planned to departed to arrived. After that there is no next step, so the forward
  // button goes and only undo is left.
  const next = { planned: "departed", departed: "arrived", arrived: undefined } as const;
  const mark = next[status];
  // The text "NaN" stands for an entry that can't be read as a number. It marks the field and
  // blocks the departure, so that NaN never reaches onMark as a count.
  const isUnreadable = people === "NaN";
  // Covers undo as well as the next step. The hook is on the left of || because a call that
  // isMarking could skip would change the order of hooks between renders.
  const isOff = useIsResting(status) || isMarking;
  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2 tw:py-2">
      <span className="tw:min-w-12 tw:shrink-0 tw:font-medium tw:tabular-nums">{clock(run.startsAt)}</span>
      <span className="tw:min-w-40 tw:flex-1 tw:wrap-anywhere">
        {[t("route", { from, to }), passengers !== null && t("onBoard", { people: passengers })]
          .filter(Boolean)
          .join(" · ")}
      </span>
      <div className="tw:flex tw:items-center tw:gap-2">
        {status !== "planned" && (
          <Badge variant={status === "arrived" ? "success" : "orin"} text={t(`runStatuses.${status}`)} />
        )}
        {canMark && status !== "planned" && (
          <Button
            size={size}
            variant="tertiary"
            data-confirms
            disabled={isOff}
            onClick={() => onMark(run, "undone", null)}
          >
            {t("undo")}
          </Button>
        )}
        {canMark && status === "planned" && (
          <FigureInput
            className="tw:w-24"
            error={isUnreadable}
            aria-label={t("passengers")}
            placeholder={t("passengersShort")}
            value={people}
            onChange={setPeople}
          />
        )}
        {canMark && mark && (
          <Button
            size={size}
            variant="tertiary"
            data-confirms
            disabled={isOff || isUnreadable}
            onClick={() => onMark(run, mark, mark === "departed" && people ? Number(people) : null)}
          >
            {t(mark === "departed" ? "left" : "arrived")}
          </Button>
        )}
      </div>
    </li>
  );
}
