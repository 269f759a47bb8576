// The leads of an event's exhibitors, as the organiser reads and changes them.
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { id, list, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { refresh } from "@/kernel/cache/refresh";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { DeskLinkMade } from "@/desks/desk-links";
import { Lead, LeadLinkResults } from "../leads";
import { useLeadLabels } from "../useLeadLabels";

const Named = record({ id, name: text });

/** An exhibitor, with how its leads are collected and what came of them. */
export const LeadExhibitor = record({
  id,
  companyName: text,
  /** Its own words; none while it uses the usual ones. */
  ratings: list(text),
  trackingLink: optional(Named),
  /** The outside team that it is, which has a page of its own. */
  organisation: optional(Named),
  leads: number,
  contactable: number,
  emailsSent: number,
  registered: number,
  version: number,
});
export type LeadExhibitor = Infer<typeof LeadExhibitor>;

const BoothStaff = record({
  id,
  name: text,
  email: text,
  /** Their scanner. */
  deskLinkId: optional(text),
});
export type BoothStaff = Infer<typeof BoothStaff>;

const ExhibitorLeads = record({
  exhibitor: LeadExhibitor,
  leads: list(Lead),
  staff: list(BoothStaff),
  link: optional(LeadLinkResults),
});

const pathOf = (eventId: string) => `event/${eventId}/exhibitor-leads`;
const FOLLOWS = { follows: ["lead", "exhibitor", "booth_staff"] };

export const leadOverviewQuery = (eventId: string) => ({
  ...listQuery({ path: pathOf(eventId), of: LeadExhibitor }),
  meta: FOLLOWS,
});

export const exhibitorLeadsQuery = (eventId: string, exhibitorId: string) => ({
  ...recordQuery({ path: `${pathOf(eventId)}/${exhibitorId}`, of: ExhibitorLeads }),
  meta: FOLLOWS,
});

export interface LeadSetup {
  ratings: string[];
  trackingLinkId: string | null;
  organisationId: string | null;
}

/** The address of a page, which the server tells only when it makes the link. */
const MadeLink = record({ url: text });

/** What the organiser does about one exhibitor's leads, and with the people who collect them. */
export function useLeadActions(eventId: string, exhibitorId: string) {
  const { t, errorMessage: failure } = useLeadLabels();
  const { t: organisationT } = useTranslation("eventOrganisations");
  const words = { failure, unclear: t("common:linkPages.unclear") };
  const path = `${pathOf(eventId)}/${exhibitorId}`;
  // The exhibitor's own version counts its set-up too.
  const lists = [pathOf(eventId), `event/${eventId}/exhibitors`];
  const links = [...lists, `event/${eventId}/desk-links`];

  /** Also after a refusal, the page shows what the server has. */
  function settled<Answer>(request: Promise<Answer>, paths: string[]): Promise<Answer> {
    request.catch(() => void refresh({ path: paths }));
    return request;
  }

  return {
    withdrawContact: useWrite({
      write: ({ lead, reason }: { lead: Lead; reason: string }, attempt) =>
        settled(apiClient.post(`${path}/leads/${lead.id}/withdraw`, { reason }, attempt), lists),
      refreshes: { path: lists },
      success: t("withdraw.done"),
      ...words,
    }),
    removeLead: useWrite({
      write: (lead: Lead, attempt) => settled(apiClient.delete(`${path}/leads/${lead.id}`, attempt), lists),
      refreshes: { path: lists },
      confirm: ({ name }) => ({
        title: t("remove.title", { name: name ?? t("list.noName") }),
        message: t("remove.body"),
        confirmLabel: t("remove.confirm"),
        tone: "danger",
      }),
      success: t("remove.done"),
      ...words,
    }),
    exportLeads: useWrite({
      async write({ withContact }: { withContact: boolean }) {
        const params = withContact ? { with_contact: 1 } : {};
        saveDownload(await apiClient.get<Blob>(`${path}/export`, { params, responseType: "blob" }), "leads.csv");
      },
      failure,
    }),
    /** Gives the address of their scanner. */
    addStaff: useWrite({
      isLetter: true,
      write: async (person: Pick<BoothStaff, "name" | "email">, attempt) =>
        readAnswer(
          DeskLinkMade,
          await settled(apiClient.post(`${path}/staff`, person, { ...attempt, keyInBody: true }), links),
        ),
      refreshes: { path: links },
      ...words,
    }),
    removeStaff: useWrite({
      write: ({ id: staffId }: BoothStaff, attempt) =>
        settled(apiClient.delete(`${path}/staff/${staffId}`, attempt), links),
      refreshes: { path: links },
      confirm: ({ name }) => ({
        title: t("staff.removeTitle", { name }),
        message: t("staff.removeBody"),
        confirmLabel: t("staff.remove"),
        tone: "danger",
      }),
      success: t("staff.removed"),
      ...words,
    }),
    /** Takes only what has changed. */
    setup: useWrite({
      write: ({ version, changes }: { version: number; changes: Partial<LeadSetup> }, attempt: Attempt) =>
        settled(apiClient.patch(path, { ...setupBody(changes), expected_version: version }, attempt), lists),
      refreshes: { path: lists },
      success: t("setup.saved"),
      ...words,
    }),
    /** Gives the address of the exhibitor's own page. */
    makePage: useWrite({
      confirm: ({ replacesOld }: { replacesOld: boolean }) =>
        replacesOld
          ? {
              title: organisationT("link.makeNewTitle"),
              message: organisationT("link.makeNewBody"),
              confirmLabel: organisationT("link.makeNew"),
            }
          : undefined,
      write: async (_, attempt) =>
        readAnswer(MadeLink, await settled(apiClient.post(`${path}/page`, {}, attempt), lists)).url,
      refreshes: { path: [...lists, `event/${eventId}/organisations`] },
      ...words,
    }),
    refreshLinks: () => refresh({ path: links }),
  };
}

const setupBody = ({ ratings, trackingLinkId, organisationId }: Partial<LeadSetup>) => ({
  ratings,
  tracking_link_id: trackingLinkId === undefined ? undefined : toServerId(trackingLinkId),
  organisation_id: organisationId === undefined ? undefined : toServerId(organisationId),
});
