/*
 * Draws one day of the rota from the loaded shifts and the filters of `useRotaDay`. The same rows
 * are narrowed in two ways: the list by day, team and open places, the coverage by team alone. A
 * click on a row opens its drawer by the shift's id, and the drawer's edit button opens the form
 * beside it, so the form doesn't depend on the drawer staying open.
 */
import { useState } from "react";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { Select } from "@/kit/select/Select";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { compareNames } from "@/kit/values/compare-names";
import type { RotaViewProps } from "./RotaSection";
import type { RotaShift } from "../shifts";
import { useTeamNames } from "../useTeamNames";
import { useStaffingLabels } from "./useStaffingLabels";
import { coverageOf, shiftsStaffing } from "./coverage";
import { RotaActions } from "./RotaActions";
import { RotaCoverageGrid } from "./RotaCoverageGrid";
import { ShiftDrawer } from "./ShiftDrawer";
import { ShiftForm } from "./ShiftForm";
import { useRotaDay } from "./useRotaDay";
import { useShiftColumns } from "./useShiftColumns";

/** A day of the rota: how well its hours are staffed, and its shifts. */
export function RotaView({ eventId, canManage }: RotaViewProps) {
  const { t, dayLabel } = useStaffingLabels();
  const { departmentLabel } = useTeamNames();
  const { shifts, day, dayOf, days, team, isOpenOnly, setFilters } = useRotaDay();
  const columns = useShiftColumns();
  const opened = useOpenRecord("shift");
  // The row as it was when editing began. ShiftForm looks up the current one by its id, so this
  // copy may grow old.
  const [edited, setEdited] = useState<RotaShift>();

  // `dayOf` decides which day a shift belongs to, here and when the drawer closes. Comparing the
  // date of `startsAt` instead could disagree with the day picker.
  const ofDay = shifts.rows.filter((shift) => dayOf(shift) === day);
  // Taken before the team and open filters, so choosing one team doesn't empty the list of the
  // others. Shifts without a department add nothing, as `?? []` flattens away.
  const teams = [...new Set(ofDay.flatMap(({ department }) => department ?? []))].toSorted(compareNames);
  // A new shift of another team would seem lost on a day that has nobody of the chosen one.
  const inTeam = ({ department }: RotaShift) => !teams.includes(team) || department === team;
  // On a day with Bar and Gate, the team "Bar" leaves Bar's shifts. On a day with Gate alone,
  // "Bar" isn't among `teams`, so the filter lets Gate's shifts through.
  const shown = ofDay.filter((shift) => inTeam(shift) && (!isOpenOnly || shift.status === "open"));
  // Rows of other days stay in, as `coverageOf` and `shiftsStaffing` are given the day and `dayOf`
  // themselves. The open filter is left out on purpose: without the fully staffed shifts, the
  // coverage would show fewer people than there are.
  const ofTeam = shifts.rows.filter(inTeam);
  // Counts places, not people: somebody invited to two of these shifts counts as 2.
  const unconfirmed = shiftsStaffing(ofTeam, day, dayOf)
    .flatMap(({ assignments }) => assignments)
    .filter(({ status }) => status === "invited").length;
  // Looked up among all rows rather than `shown`, so the drawer can stay when a filter hides its
  // shift or an edit moves it to another day.
  const open = useOpenRow(shifts.rows, opened.id);

  const dayOptions = days.map((value) => ({ value, label: dayLabel(value) }));
  const teamOptions = teams.map((value) => ({ value, label: departmentLabel(value) }));
  // The order matters: the chosen option is read by position, 0 for all shifts and 1 for those
  // that need people.
  const showOptions = [
    { value: "", label: t("filters.allShifts") },
    { value: "open", label: t("filters.needPeople") },
  ];
  return (
    <DashboardSectionShell actions={<RotaActions {...{ eventId, canManage }} />}>
      <LoadState
        of={shifts}
        empty={
          <EmptyState
            iconName="calendar-2"
            title={t("rota.emptyTitle")}
            description={canManage && t("rota.emptyBody")}
          />
        }
      >
        {() => (
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
            <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-2">
              {/* A phone folds the filters away, and nobody should lose sight of the day. */}
              <div className="tw:w-44">
                <Select
                  ariaLabel={t("filters.day")}
                  options={dayOptions}
                  value={dayOptions.find(({ value }) => value === day) ?? null}
                  onChange={(option) => setFilters({ day: option?.value ?? "", team: "" })}
                />
              </div>
              <div className="tw:grow">
                <FilterBar>
                  <Select
                    ariaLabel={t("filters.department")}
                    placeholder={t("filters.allDepartments")}
                    isClearable
                    options={teamOptions}
                    value={teamOptions.find(({ value }) => value === team) ?? null}
                    onChange={(option) => setFilters({ team: option?.value ?? "" })}
                  />
                  <Select
                    ariaLabel={t("filters.show")}
                    options={showOptions}
                    value={showOptions[isOpenOnly ? 1 : 0]!}
                    onChange={(option) => setFilters({ show: option?.value ?? "" })}
                  />
                </FilterBar>
              </div>
            </div>
            <RotaCoverageGrid coverage={coverageOf(ofTeam, day, dayOf)} unconfirmed={unconfirmed} />
            <DataTable
              aria-label={t("rota.list", { day: dayLabel(day) })}
              data={shown}
              getRowId={({ id }) => id}
              columns={columns}
              initialSort={{ key: "startsAt", direction: "asc" }}
              emptyViewProps={{ emptyDataTitle: t("rota.noMatches") }}
              onRowClick={({ id }) => opened.open(id)}
            />
          </div>
        )}
      </LoadState>
      {open && (
        <ShiftDrawer
          key={open.id}
          {...{ eventId, canManage }}
          shift={open}
          onEdit={() => setEdited(open)}
          // The day that it was moved to is the one whose people are to be told.
          onClose={() => (dayOf(open) === day ? opened.close() : setFilters({ day: dayOf(open), shift: "" }))}
        />
      )}
      {edited && <ShiftForm shift={edited} day={day} onClose={() => setEdited(undefined)} />}
    </DashboardSectionShell>
  );
}
