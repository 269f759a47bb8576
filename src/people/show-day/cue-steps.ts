import type { StatusLooks } from "@/kit/badges/StatusBadge";
import type { CueStatus } from "../cues";

interface CueSteps {
  /** In the order in which they are offered; the first but "skipped" is the call that is due. */
  forward: CueStatus[];
  undo?: CueStatus;
}

export const CUE_STEPS: Record<CueStatus, CueSteps> = {
  planned: { forward: ["standby", "skipped"] },
  standby: { forward: ["live", "skipped"], undo: "planned" },
  live: { forward: ["done"], undo: "standby" },
  done: { forward: [], undo: "live" },
  skipped: { forward: [], undo: "planned" },
};

export const CUE_LOOKS: StatusLooks = { planned: "tertiary", done: "silver" };
