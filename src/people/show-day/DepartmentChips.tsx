/*
 * Turns department keys into coloured names by looking each one up in the list it is given, and
 * renders nothing while that list is undefined or when there are no keys.
 */
import { StatusDot } from "@/kit/badges/StatusDot";
import type { Department } from "../departments";
import { useShowDayLabels } from "./useShowDayLabels";

interface DepartmentChipsProps {
  keys: string[];
  /** Until they are read, none is shown. */
  departments: Pick<Department, "key" | "name" | "isDefaultName" | "colour">[] | undefined;
}

/** The departments that a cue needs. */
export function DepartmentChips({ keys, departments }: DepartmentChipsProps) {
  const { t, departmentName } = useShowDayLabels();
  if (!keys.length || !departments) return null;
  return (
    <span className="tw:flex tw:min-w-0 tw:flex-wrap tw:gap-x-3 tw:gap-y-0.5 tw:text-sm tw:text-ink-soft">
      {keys.map((key) => {
        // A key without a match keeps its chip, with the text for a removed department and no
        // colour, so the cue still shows that it needed someone.
        const department = departments.find((each) => each.key === key);
        return (
          <span key={key} className="tw:inline-flex tw:min-w-0 tw:items-center tw:gap-1.5">
            <StatusDot size="sm" color={department?.colour} />
            {department ? departmentName(department) : t("runOfShow.removedDepartment")}
          </span>
        );
      })}
    </span>
  );
}
