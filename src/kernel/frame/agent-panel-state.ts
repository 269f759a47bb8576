import { browserStorage } from "@/kit/browser/stored";

// Whether the assistant's panel was left open, for each user of this browser.
const AGENT_PANEL_OPEN_KEY = "ksa-agent-panel-open-v1";
export const AGENT_PANEL_FULLSCREEN_KEY = "ksa-agent-panel-fullscreen";

/** Where a user's conversation tabs are kept until they sign out. */
export const agentTabsKey = (userId: string | null): string => `ksa-agent-tabs-v1:${userId}`;

export const readAgentPanelOpen = (userId: string | null): boolean =>
  userId !== null && browserStorage.read(`${AGENT_PANEL_OPEN_KEY}:${userId}`) === "true";

export function writeAgentPanelOpen(isOpen: boolean, userId: string | null): void {
  if (userId !== null) browserStorage.write(`${AGENT_PANEL_OPEN_KEY}:${userId}`, String(isOpen));
}
