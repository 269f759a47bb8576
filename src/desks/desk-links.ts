import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, moment, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { collection, toServerBody } from "@/workspace/collection";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { linkState } from "@/workspace/link-state";

const DeskLink = record({
  id,
  deskKind: text,
  /** Who uses it, or where. What is done through the link is recorded under it. */
  name: text,
  canOverride: flag,
  /** A staff gate's; null for the site's entrance. */
  zoneId: optional(text),
  servicePoint: optional(text),
  state: linkState,
  expiresAt: optional(text),
  lastUsedAt: optional(text),
  version: number,
});
export type DeskLink = Infer<typeof DeskLink>;

type RenewedLink = Pick<DeskLink, "id" | "name"> & Partial<Pick<DeskLink, "state">>;

/** The desks that are worked by a link. */
export const deskLinks = collection({
  path: "desk-links",
  kind: "desk_link",
  isAlwaysLive: true,
  of: DeskLink,
  label: "eventManagement:records.deskLink",
  errors: "eventDesks",
  nameOf: ({ name }) => name,
});

/** The answer that makes or renews a link, and the only one that tells its address. */
export const DeskLinkMade = record({
  url: text,
  link: record({ id: optional(text), name: text, deskKind: text, expiresAt: moment }),
});
export type DeskLinkMade = Infer<typeof DeskLinkMade>;

interface DeskLinkInput {
  deskKind: string;
  name: string;
  /** As the API writes a moment. */
  expiresAt: string | null;
  canOverride: boolean;
  zoneId: string | null;
  /** Of a calendar; null for every stage. */
  stageId: string | null;
  servicePoint: string | null;
}

/** Whoever works by the old address is cut off, so this is asked first, unless that has ended anyway. */
export function questionOnRenewal({ name, state = "active" }: RenewedLink): ConfirmRequest | undefined {
  const { t } = getI18n();
  if (state !== "active") return undefined;
  return {
    title: t("eventDesks:links.renewTitle", { name }),
    message: t("eventDesks:links.renewBody"),
    confirmLabel: t("eventDesks:links.renew"),
  };
}

type DeskLinkChanges = Pick<DeskLinkInput, "name" | "expiresAt" | "canOverride" | "servicePoint">;

export function useDeskLinkActions(eventId: string) {
  const path = `event/${eventId}/desk-links`;
  const shared = {
    refreshes: { path },
    failure: (failure: unknown) => describeSectionFailure("eventDesks", failure),
  };
  return {
    create: useWrite({
      ...shared,
      write: async (input: DeskLinkInput, attempt) =>
        readAnswer(DeskLinkMade, await apiClient.post(path, toServerBody(input), attempt)),
    }),
    update: useWrite({
      ...shared,
      write: ({ link, changes }: { link: DeskLink; changes: DeskLinkChanges }, attempt) =>
        apiClient.patch(`${path}/${link.id}`, { ...toServerBody(changes), expected_version: link.version }, attempt),
    }),
    /** Gives it a new address; the old one stops working. */
    renew: useWrite({
      ...shared,
      confirm: questionOnRenewal,
      write: async ({ id: linkId }: RenewedLink, attempt) =>
        readAnswer(DeskLinkMade, await apiClient.post(`${path}/${linkId}/renew`, undefined, attempt)),
    }),
    revoke: useWrite({
      ...shared,
      write: ({ link, reason }: { link: DeskLink; reason: string }, attempt) =>
        apiClient.post(`${path}/${link.id}/revoke`, { reason: reason || null }, attempt),
    }),
  };
}
