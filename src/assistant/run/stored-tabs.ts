// What of the tabs outlives a reload. Their logs come back from the server, which doesn't keep the charts.
import { browserStorage } from "@/kit/browser/stored";
import type { AgentLogEntry, AgentPanelTab } from "../conversation/log-entry";
import { parseChartSpec } from "../protocol/artifacts";
import { isFilledText, isRecord } from "../protocol/outside-value";
import { newTab } from "./run-log";

/**
 * Holds for each tab, both when writing and when reading.
 */
const ARTIFACT_LIMIT = 10;

export interface PanelTabs {
  tabs: AgentPanelTab[];
  activeTabId: string;
}

/**
 * Of the log only the newest charts are stored: with 12 of them, the third to the twelfth.
 * Everything tied to a run is left out, so a tab comes back idle.
 */
export function serialisePanelTabs({ tabs, activeTabId }: PanelTabs): string {
  const stored = tabs.map(({ id, title, conversationId, log }) => {
    const artifacts = log.filter(({ kind }) => kind === "chart_artifact").slice(-ARTIFACT_LIMIT);
    return { id, title, conversationId, ...(artifacts.length > 0 && { artifacts }) };
  });
  return JSON.stringify({ tabs: stored, activeTabId });
}

/**
 * Charts are judged one by one: a damaged one is dropped and the others stay, whereas a damaged
 * tab makes the whole store count as unreadable.
 */
function readPersistedChartArtifacts(entries: unknown): AgentLogEntry[] {
  const charts = (Array.isArray(entries) ? entries : []).filter(isRecord).flatMap((entry): AgentLogEntry[] => {
    const { id, kind, toolId, summary } = entry;
    const chart = parseChartSpec(entry.chart);
    const isWhole = chart && isFilledText(id) && typeof toolId === "string" && typeof summary === "string";
    return isWhole && kind === "chart_artifact" ? [{ id, kind, toolId, summary, chart }] : [];
  });
  return charts.slice(-ARTIFACT_LIMIT);
}

/**
 * Throws on a wrong field, and the reader below catches it. A conversation id of null is valid, as
 * a new tab has none yet; a missing one is not.
 */
function readTab({ id, title, conversationId, artifacts }: Record<string, unknown>): AgentPanelTab {
  if (
    typeof id !== "string" ||
    typeof title !== "string" ||
    (conversationId !== null && typeof conversationId !== "string")
  )
    throw new Error("A stored tab is damaged.");
  return newTab({ id, title, conversationId, log: readPersistedChartArtifacts(artifacts) });
}

/** Nothing where any of it is damaged. */
function readPersistedPanelTabs(key: string): PanelTabs | undefined {
  try {
    const stored = JSON.parse(browserStorage.read(key) ?? "");
    const tabs: AgentPanelTab[] = stored.tabs.map(readTab);
    // The active tab must be among the stored ones, or the panel would have none to show.
    return tabs.some(({ id }) => id === stored.activeTabId) ? { tabs, activeTabId: stored.activeTabId } : undefined;
  } catch {
    return undefined;
  }
}

/** Keeps the conversations that the dashboard's other windows have stored meanwhile, except those closed here. */
export function storePanelTabs(key: string, { tabs, activeTabId }: PanelTabs, closed: ReadonlySet<string>): void {
  const own = new Set(tabs.map(({ id }) => id));
  // The store is read again right before writing. With a, b and c stored, b open here and c closed
  // here, a is kept, b is written as this window has it, and c is gone.
  const others = readPersistedPanelTabs(key)?.tabs.filter(({ id }) => !own.has(id) && !closed.has(id)) ?? [];
  browserStorage.write(key, serialisePanelTabs({ tabs: [...others, ...tabs], activeTabId }));
}

/**
 * Falls back to one fresh tab, which is also the active one, so the panel has at least one tab
 * even without a key.
 */
export function restorePanelTabs(key: string | undefined): PanelTabs {
  const tab = newTab();
  return (key && readPersistedPanelTabs(key)) || { tabs: [tab], activeTabId: tab.id };
}
