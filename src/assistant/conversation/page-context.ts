import { t } from "i18next";
import { appConfig } from "@/kernel/config";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import type { AgentPageContext } from "../protocol/run-records";
import type { AddressRules } from "../protocol/service-address";

declare global {
  interface Window {
    /** Lent by the panel, so that links and tools move the page without a reload. */
    __ksRouter?: { push(path: string): void | Promise<void> };
  }
}

export function pageContextOf(path = location.pathname): AgentPageContext {
  const section = sectionOfPath(path);
  const idOf = (kind: string) =>
    section?.kind === kind && /^\d+$/.test(section.itemId) ? Number(section.itemId) : null;
  return { brand_id: idOf("brand"), event_id: idOf("event"), tour_id: idOf("tour"), path };
}

export const contextHeader = (context: AgentPageContext) => ({
  "X-Agent-Page-Context": encodeURIComponent(JSON.stringify(context)),
});

/** "Winter Ball (Event #12)", as far as it is known. */
export function contextLabel(
  of: "event" | "brand" | "tour" | "dashboard",
  id?: number | null,
  record?: { id: string | number; displayName?: string; name?: string } | null,
): string {
  const kind = t(`agent:context.kinds.${of}`);
  if (id === null || id === undefined) return kind;
  const name = Number(record?.id) === id && (record?.displayName?.trim() || record?.name?.trim());
  return name ? t("agent:context.namedIdLabel", { name, kind, id }) : t("agent:context.idLabel", { kind, id });
}

/** Plain http will do only where the API itself is on this machine. */
export const addressRules = (): AddressRules => ({
  allowsLoopback: ["127.0.0.1", "localhost"].includes(new URL(appConfig.API_BASE, location.href).hostname),
});
