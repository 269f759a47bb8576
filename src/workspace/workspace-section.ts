import type { AppRoute } from "@/kernel/frame/route";
import type { Right } from "@/kernel/roles/rights";
import { TAB_SLUGS, type SectionKey } from "./sections";

interface SectionOptions extends Pick<AppRoute, "catalogues" | "sample" | "prefetch"> {
  /** Everybody in the workspace, unless given. */
  right?: Right;
  /** For the section's other pages: their address below its own, such as ":artist/:tab?". */
  below?: string;
}

/** The sections that have a page, each with the right that opens it. */
export const openableSections = new Map<SectionKey, Right>();

export const workspaceFrame = async () => (await import("./frame/WorkspaceFrame")).WorkspaceFrame;

/** A page of an event's workspace, for the `routes.ts` of its area. */
export function workspaceSection(
  key: SectionKey,
  load: AppRoute["page"],
  { right = "event.workspace", catalogues = [], below, sample, prefetch }: SectionOptions = {},
): AppRoute {
  if (!openableSections.has(key)) openableSections.set(key, right);
  return {
    path: `/event/:id/management/${TAB_SLUGS[key]}${below ? `/${below}` : ""}`,
    right,
    frame: workspaceFrame,
    catalogues: ["eventOps", "eventManagement", "mobile", ...catalogues],
    page: load,
    // The section list stands on it, and whether the user has one.
    async prefetch(id, params) {
      const own = prefetch?.(id, params);
      await (await import("./frame/overview")).prefetchOverview(id);
      await own;
    },
    sample,
  };
}
