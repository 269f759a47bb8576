// Whether the assistant's panel was left open, for each user of this browser.
export const AGENT_PANEL_OPEN_KEY = "ksa-agent-panel-open-v1";
export const AGENT_PANEL_FULLSCREEN_KEY = "ksa-agent-panel-fullscreen";

export function readAgentPanelOpen(userId: string | null): boolean {
  try {
    return userId !== null && localStorage.getItem(`${AGENT_PANEL_OPEN_KEY}:${userId}`) === "true";
  } catch {
    return false;
  }
}

export function writeAgentPanelOpen(isOpen: boolean, userId: string | null): void {
  try {
    if (userId !== null) localStorage.setItem(`${AGENT_PANEL_OPEN_KEY}:${userId}`, String(isOpen));
  } catch {
    // The panel then starts closed next time.
  }
}
