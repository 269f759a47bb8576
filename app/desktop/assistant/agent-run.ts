import type { WebContents } from "electron";
import type { AgentRunRequest } from "../../../src/assistant/protocol/run-records";
import type { Run } from "../../../src/assistant/protocol/run-loop";

/** A run while it lasts, as its loop and its tools know it. */
export interface AgentRun extends Run {
  readonly request: AgentRunRequest;
  /** The page of the tab that started it. */
  readonly page: WebContents;
}
