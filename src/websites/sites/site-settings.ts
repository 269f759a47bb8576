import { isAtWork } from "@/kernel/api/at-work";
import { isObject, readText } from "@/kernel/api/loose-values";
import type { Site } from "./site-records";

/** "auto" lists all upcoming public events of the brand, "selected" the chosen ones. */
export type EventsSource = "auto" | "selected";

export function eventsSourceOf({ settings }: Pick<Site, "settings">): EventsSource | undefined {
  const source = settings.events_source;
  return source === "auto" || source === "selected" ? source : undefined;
}

/** Orin's filling of a new website with content. */
interface SiteAiFill {
  requestedAt: string;
  isRunning: boolean;
  /** When it counts as slow, where the server says so. */
  slowAt: string;
  outcome: "failed" | "skipped" | undefined;
}

export function readAiFill({ settings, aiFill }: Pick<Site, "settings" | "aiFill">): SiteAiFill | undefined {
  const fill = settings.ai_fill ?? aiFill;
  if (!isObject(fill)) return undefined;
  const { status, requested_at: requestedAt, slow_at: slowAt } = fill;
  return {
    requestedAt: readText(requestedAt) ?? "",
    isRunning: isAtWork(readText(status) ?? ""),
    slowAt: readText(slowAt) ?? "",
    outcome: status === "failed" || status === "skipped" ? status : undefined,
  };
}
