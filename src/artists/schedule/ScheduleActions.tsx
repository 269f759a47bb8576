import { useWorkspace } from "@/workspace/useWorkspace";
import { AddEventDayButton, AddPerformanceButton } from "./AddButtons";

export function ScheduleActions() {
  const { permissions } = useWorkspace();
  return (
    permissions.canManageSchedule && (
      <>
        <AddEventDayButton />
        <AddPerformanceButton />
      </>
    )
  );
}
