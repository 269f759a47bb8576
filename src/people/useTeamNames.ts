import { useCollection } from "@/workspace/useCollection";
import { departments } from "./departments";
import { useShowDayLabels } from "./show-day/useShowDayLabels";

/**
 * A shift's team is any text. A built-in department is shown and typed in the viewer's language, and stored by its own
 * name, by which those who work in another language find it.
 */
export function useTeamNames() {
  const { t, departmentName } = useShowDayLabels();
  const { rows } = useCollection(departments);

  function teamLabel(stored: string): string {
    const department = rows.find(({ name }) => name === stored);
    return department ? departmentName(department) : stored;
  }
  function storedTeam(typed: string): string {
    const isTyped = (name: string) => name.toLowerCase() === typed.trim().toLowerCase();
    return rows.find((department) => isTyped(departmentName(department)))?.name ?? typed;
  }
  return {
    teamLabel,
    storedTeam,
    departmentLabel: (team: string | null) =>
      team ? teamLabel(team) : t("rota.noDepartment", { ns: "eventStaffing" }),
    /** As they are shown. */
    departmentNames: rows.map(departmentName),
  };
}
