import type { Decision } from "../useTraderActions";

export const DECISIONS: Decision["decision"][] = ["approve", "waitlist", "decline"];
