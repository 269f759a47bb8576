import type { WebContents } from "electron";
import type { AgentRunRequest } from "../../../src/assistant/protocol/run-records";
import type { WaitingRun, Waits } from "../../../src/assistant/protocol/waits";

/** A run while it lasts, as its loop and its tools know it. */
export interface AgentRun extends WaitingRun {
  readonly request: AgentRunRequest;
  /** The page of the tab that started it. */
  readonly page: WebContents;
  readonly waits: Waits;
}
