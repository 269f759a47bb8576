/*
 * Renders one stage's cues for a day as a table, with a heading that shows and switches the
 * stage's lock. Opening, editing and moving a cue are handed to the parent through onOpen, while
 * removing and locking are written from here. The right to manage and the lock together decide
 * whether rows respond; the lock button depends on the right alone, so a locked stage can still be
 * unlocked.
 */
import { memo } from "react";
import { HubLink } from "@/artists/HubLink";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StageBadge } from "@/kit/badges/StageBadge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { showDayPath, type Cue } from "../../cues";
import type { Department } from "../../departments";
import { useShowDayLabels } from "../useShowDayLabels";
import { CUE_LOOKS } from "../cue-steps";
import { DepartmentChips } from "../DepartmentChips";
import { describeShowDayFailure, lockStates, useStageLock } from "../run-of-show";

interface StageCuesProps {
  eventId: string;
  day: string;
  /** "" for the whole site. */
  stageId: string;
  name: string;
  colour: string;
  cues: Cue[];
  /**
   * May be undefined, and is passed on to DepartmentChips like that, so the table doesn't wait for
   * it.
   */
  departments: Department[] | undefined;
  /** Undefined where the server doesn't tell. */
  isLocked: boolean | undefined;
  canManage: boolean;
  /**
   * The component is wrapped in memo, which compares props shallowly. A new function or a new cues
   * array at each parent render makes the whole table render again.
   */
  onOpen: (opened: { what: "cue" | "move"; cue: Cue }) => void;
  "data-walkthrough"?: string;
}

/** What happens on one stage on a day. */
export const StageCues = memo((props: StageCuesProps) => {
  // The data-walkthrough prop is left out here and read from props further down, as its hyphen
  // rules out a plain variable of the same name.
  const { eventId, day, stageId, name, colour, cues, departments, isLocked, canManage, onOpen } = props;
  const { t, clocks, kindLabel } = useShowDayLabels();
  const path = showDayPath(eventId);
  const lock = useStageLock(eventId);
  const remove = useWrite({
    // The version the cue was read with goes along as expected_version, which ties the delete to
    // that state of the cue. As params follows the spread, it would replace any params that
    // attempt carried.
    write: ({ id, version }: Cue, attempt) =>
      apiClient.delete(`${path}/cues/${id}`, { ...attempt, params: { expected_version: version } }),
    refreshes: { path },
    failure: describeShowDayFailure,
    confirm: ({ title }) => ({
      title: t("runOfShow.removeTitle", { title }),
      message: t("runOfShow.removeBody"),
      confirmLabel: t("actions.remove"),
      cancelLabel: t("actions.keep"),
      tone: "danger",
    }),
  });
  // An unknown lock counts as open: with canManage true, an isLocked of undefined gives true, and
  // only a definite true blocks changes. The row click and the row menu both hang on this value,
  // so they disappear together.
  const mayChange = canManage && !isLocked;
  // Move and edit only tell the parent which dialog to open for the cue; remove starts the
  // confirmed write above.
  const menuOf = (cue: Cue): Actions => [
    { label: t("moveCue.open"), onClick: () => onOpen({ what: "move", cue }) },
    { label: t("actions.edit"), onClick: () => onOpen({ what: "cue", cue }) },
    { label: t("actions.remove"), variant: "danger", onClick: () => remove.start(cue) },
  ];
  // In the lock buttons, from is the state being left, not the one wanted: true gives the unlock
  // wording and false the lock wording. The spinner compares it with the pending input, so just
  // the button that was pressed shows it. A stageId of "" is turned into null for the lock, which
  // stands for the whole site.
  return (
    <section aria-label={name} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      <div className="tw:flex tw:min-h-8 tw:flex-wrap tw:items-center tw:gap-2">
        <h2 className="tw:min-w-0 tw:text-base tw:font-semibold">
          {colour ? <StageBadge name={name} color={colour} labelClassName="tw:text-base tw:text-ink" /> : name}
        </h2>
        {isLocked && <Badge iconName="lock" text={t("runOfShow.locked")} />}
        {canManage && (
          <div className="tw:ml-auto tw:flex" data-walkthrough={props["data-walkthrough"]}>
            {lockStates(isLocked).map((from, place) => (
              <Button
                key={place}
                size="xs"
                variant="ghost"
                data-confirms
                isLoading={lock.isPending && lock.pendingInput?.isLocked === from}
                aria-label={t(from ? "runOfShow.unlockStage" : "runOfShow.lockStage", { stage: name })}
                startIcon={<Icon name="lock" size={14} />}
                onClick={() => lock.start({ day, stageId: stageId || null, stage: name, isLocked: from })}
              >
                {t(from ? "runOfShow.unlock" : "runOfShow.lock")}
              </Button>
            ))}
          </div>
        )}
      </div>
      <DataTable
        aria-label={name}
        data={cues}
        getRowId={({ id }) => id}
        primaryColumnIndex={1}
        columnsHeaderClassName="tw:sr-only"
        onRowClick={mayChange ? (cue) => onOpen({ what: "cue", cue }) : undefined}
        rowMenu={mayChange ? menuOf : undefined}
        columns={[
          {
            key: "startsAt",
            title: t("runOfShow.time"),
            width: "160px",
            className: "tw:whitespace-nowrap tw:tabular-nums",
            isMobileSummary: true,
            render: clocks,
          },
          {
            key: "title",
            title: t("runOfShow.cue"),
            width: "minmax(200px, 3fr)",
            // The kind is noted under the title only when it adds something: a cue titled "Doors"
            // whose kind is also labelled "Doors" shows the word once. A cue with a
            // talentBookingId links its title to that performer.
            render: ({ title, kind, talentBookingId }) => (
              <NotedCell notes={kindLabel(kind) !== title && kindLabel(kind)}>
                <span className="tw:font-medium tw:text-ink">
                  {talentBookingId ? (
                    <HubLink hub={{ kind: "performer", id: talentBookingId }}>{title}</HubLink>
                  ) : (
                    title
                  )}
                </span>
              </NotedCell>
            ),
          },
          {
            key: "departmentKeys",
            title: t("runOfShow.departments"),
            width: "minmax(160px, 2fr)",
            isMobileSummary: true,
            render: ({ departmentKeys }) => <DepartmentChips keys={departmentKeys} departments={departments} />,
          },
          {
            key: "status",
            title: t("runOfShow.status"),
            width: "104px",
            isMobileSummary: true,
            // A planned cue leaves the cell empty, so the column draws the eye only to cues in
            // another state.
            render: ({ status }) =>
              status !== "planned" && (
                <StatusBadge status={status} texts="eventShowDay:statuses" exceptions={CUE_LOOKS} />
              ),
          },
        ]}
      />
      {remove.dialog}
    </section>
  );
});
// The arrow function given to memo is anonymous, so without this line React's developer tools have
// no name to show.
StageCues.displayName = "StageCues";
