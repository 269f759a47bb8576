import { PerformanceSchedule } from "./PerformanceSchedule";

export function VerticalScheduleLayout() {
  return <PerformanceSchedule />;
}
