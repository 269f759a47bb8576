import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { SCHEDULE_MODES } from "./ScheduleModeSwitch";

/** Whether the sets are shown as a timeline or as a table, which a phone starts with. */
export function useScheduleMode() {
  const isPhone = useWindowWidth((width) => width < 768);
  const [mode = "timeline", setMode] = useAddressTab(SCHEDULE_MODES, undefined, "mode", isPhone ? "table" : "timeline");
  return [mode, setMode] as const;
}
