// Every channel between the pages and the main process. The bridges call them with these arguments; the main process
// takes the arguments as unknown (see page-channels.ts), because a page can send anything.
import type {
  AgentRunMetadata,
  AgentRunRequest,
  AgentStreamEvent,
  ScaOutcome,
  StoredRun,
  UserQuestionAnswer,
} from "../../src/assistant/protocol/run-records";
import type { AppleSignIn, CodeSignIn, LeaveQuestion, NavState, PasskeyHandoffStart, TabState } from "./records";

/** Requests of a dashboard tab: the page gets a promise. */
export interface TabRequests {
  "desktop:google-sign-in": () => CodeSignIn | null;
  "desktop:apple-sign-in": (nonce: string) => AppleSignIn | null;
  "desktop:passkey-handoff-prepare": () => PasskeyHandoffStart;
  "desktop:passkey-handoff-complete": (handoffId: string, authorisationUrl: string) => CodeSignIn | null;
  "desktop:passkey-handoff-cancel": (handoffId: string) => void;
  "desktop:passkey-enrollment-open": (enrolmentUrl: string) => void;
  "desktop:check-for-updates": () => void;
  "agent:start": (request: AgentRunRequest) => { runId: string };
  "agent:list-past-runs": (userId: string) => AgentRunMetadata[];
  "agent:forget-past-runs": (userId: string) => void;
  "agent:read-past-run": (runId: string, userId: string) => StoredRun | null;
}

/** Questions of a dashboard tab that stop the page until they are answered. */
export interface TabQuestions {
  "desktop:secure-store-available": () => boolean;
  "desktop:secure-get": (key: string) => string | null;
  "desktop:secure-set": (key: string, value: string | null) => boolean;
}

/** One-way messages of a dashboard tab. */
export interface TabMessages {
  "desktop:unsaved-input": (question: LeaveQuestion | null) => void;
  "agent:cancel": (runId: string) => void;
  "agent:approve": (runId: string, toolId: string, approved: boolean) => void;
  "agent:user-input-response": (runId: string, toolId: string, text: string) => void;
  "agent:user-question-response": (runId: string, toolId: string, answer: UserQuestionAnswer | null) => void;
  "agent:sca-response": (runId: string, toolId: string, outcome: ScaOutcome) => void;
  "agent:clear-conversation": () => void;
}

/** What the shell tells a dashboard tab. */
export interface TabEvents {
  "deep-link": string;
  "desktop:secure-changed": string;
  "agent:event": AgentStreamEvent;
}

export interface StripRequests {
  "tabs:get-state": () => TabState;
  "nav:get-state": () => NavState;
}

export interface StripMessages {
  "tabs:create": () => void;
  "tabs:close": (tabId: string) => void;
  "tabs:activate": (tabId: string) => void;
  "nav:back": () => void;
  "nav:forward": () => void;
  "nav:reload": () => void;
  "nav:home": () => void;
}

/** What the shell tells a window's tab strip. */
export interface StripEvents {
  "tabs:state": TabState;
  "nav:state": NavState;
  "update-available": { version: string };
  "update-downloaded": { version: string };
}
