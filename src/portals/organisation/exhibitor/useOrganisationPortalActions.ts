/*
 * Gathers the writes of an exhibitor's leads page: leads, follow-up emails, stand staff with their
 * scanner links, and rating words. Most go through useLinkAction with the same link query and
 * failure wording, while the export uses useWrite and ends in a download. Changes to a lead, and
 * sending or discarding an email, also pass through settled, which refreshes the paged list of
 * leads when the request fails. Edits carry the version they were based on, so that a stale one
 * can be refused.
 */
import { DeskLinkMade, questionOnRenewal } from "@/desks/desk-links";
import { linkClient } from "@/kernel/api/api-client";
import { readAnswer, readSaved, record, number } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useWrite } from "@/kernel/form/useWrite";
import { pagedQuery } from "@/kernel/cache/queries";
import { Lead } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";
import { useLinkAction } from "../../useLinkAction";
import { organisationLinkPath, organisationLinkQuery, sectionIn } from "../organisation-link";
import { LeadsData, type BoothStaff, type FollowUp, type PortalExhibitor } from "./leads";

const leadsPath = (token: string) => `${organisationLinkPath(token)}/leads`;

/**
 * Uses the same path that settled refreshes below. If the two differed, a refused change would
 * leave the old list on the screen.
 */
export const portalLeadsQuery = (token: string) => pagedQuery({ path: leadsPath(token), of: Lead, isPublic: true });

/** Whom to write to: one lead, those with a rating, or all who may be contacted. */
export interface DraftWish {
  leadId?: string;
  rating?: string;
}

/** What an exhibitor does about its leads, and with the people who collect them. */
export function useOrganisationPortalActions(token: string) {
  const { t, errorMessage: failure } = useLeadLabels();
  const page = organisationLinkPath(token);
  const leads = leadsPath(token);
  // Spread into every link action below; the export takes just the failure wording.
  const shared = { link: organisationLinkQuery(token), failure };

  /** The list of leads is read again too, also after a refusal. A success reads all of the page's. */
  function settled<Answer>(request: Promise<Answer>): Promise<Answer> {
    // The rejection is held back until the refresh has ended, so by the time the caller hears of
    // the refusal the list has been read again.
    return request.catch(async (reason: unknown) => {
      // A failing refresh is swallowed here, or its error would replace the reason for which the
      // request itself was refused.
      await refresh({ path: leads }).catch(() => {});
      // Thrown again so that the action still counts as failed; without it, the promise would
      // resolve with undefined and look like a success.
      throw reason;
    });
  }

  return {
    editLead: useLinkAction({
      ...shared,
      // Sends the changed fields and the version of the lead they were based on. If somebody has
      // saved in the meantime, the versions differ and the edit can be refused instead of
      // overwriting theirs.
      write: ({ lead, changes }: { lead: Lead; changes: Partial<Pick<Lead, "rating" | "notes">> }, attempt) =>
        settled(linkClient.patch(`${leads}/${lead.id}`, { ...changes, expected_version: lead.version }, attempt)),
    }),
    withdrawContact: useLinkAction({
      ...shared,
      write: ({ id }: Lead, attempt) => settled(linkClient.post(`${leads}/${id}/withdraw`, {}, attempt)),
      confirm: ({ name }) => ({
        title: t("withdraw.title", { name: name ?? t("list.noName") }),
        message: t("page.withdrawBody"),
        confirmLabel: t("withdraw.confirm"),
        tone: "danger",
      }),
      success: t("withdraw.done"),
    }),
    removeLead: useLinkAction({
      ...shared,
      write: ({ id }: Lead, attempt) => settled(linkClient.delete(`${leads}/${id}`, attempt)),
      confirm: ({ name }) => ({
        title: t("remove.title", { name: name ?? t("list.noName") }),
        message: t("remove.body"),
        confirmLabel: t("remove.confirm"),
        tone: "danger",
      }),
      success: t("remove.done"),
    }),
    exportLeads: useWrite({
      failure,
      async write({ withContact }: { withContact: boolean }) {
        // Without contact details the parameter is left out altogether, not sent as 0.
        const params = withContact ? { with_contact: 1 } : {};
        // The blob response type keeps the answer as a file instead of having it parsed.
        saveDownload(await linkClient.get<Blob>(`${leads}/export`, { params, responseType: "blob" }), "leads.csv");
      },
    }),
    /** Emails them their scanner, and gives its address. */
    addStaff: useLinkAction({
      ...shared,
      isLetter: true,
      write: async (person: Pick<BoothStaff, "name" | "email">, attempt) =>
        readSaved(DeskLinkMade, await linkClient.post(`${page}/booth-staff`, person, attempt), undefined),
    }),
    removeStaff: useLinkAction({
      ...shared,
      write: ({ id }: BoothStaff, attempt) => linkClient.delete(`${page}/booth-staff/${id}`, attempt),
      // Absence from the staff list is the proof of removal, so a lost answer need not be reported
      // as a failure.
      isDone: (now, { id }) => !sectionIn(now, "leads", LeadsData)?.staff.some((each) => each.id === id),
      confirm: ({ name }) => ({
        title: t("staff.removeTitle", { name }),
        message: t("staff.removeBody"),
        confirmLabel: t("staff.remove"),
        tone: "danger",
      }),
      success: t("staff.removed"),
    }),
    /** The scanner's address before stops working. */
    makeLink: useLinkAction({
      ...shared,
      // Hands the person over with linkState renamed to state, the name under which
      // questionOnRenewal takes it.
      confirm: ({ linkState: state, ...person }: BoothStaff) => questionOnRenewal({ ...person, state }),
      write: async ({ id }: BoothStaff, attempt) =>
        readAnswer(DeskLinkMade, await linkClient.post(`${page}/booth-staff/${id}/link`, {}, attempt)),
    }),
    stopLink: useLinkAction({
      ...shared,
      // Deletes the link alone and leaves the person on the staff list, unlike removeStaff.
      write: ({ id }: BoothStaff, attempt) => linkClient.delete(`${page}/booth-staff/${id}/link`, attempt),
      confirm: ({ name }) => ({
        title: t("staff.stopTitle", { name }),
        message: t("staff.stopBody"),
        confirmLabel: t("staff.stop"),
        tone: "danger",
      }),
      success: t("staff.stopped"),
    }),
    ratings: useLinkAction({
      ...shared,
      // The list replaces the exhibitor's words as a whole, so it has to hold the unchanged ones
      // as well. The version is that of the exhibitor, not of a lead.
      write: ({ exhibitor, ratings }: { exhibitor: PortalExhibitor; ratings: string[] }, attempt) =>
        linkClient.patch(`${leads}/ratings`, { ratings, expected_version: exhibitor.version }, attempt),
      success: t("setup.saved"),
    }),
    /** Orin writes, and nothing is sent. */
    draft: useLinkAction({
      ...shared,
      write: async ({ leadId, rating }: DraftWish, attempt) => {
        // Ids are strings in the client but a number in this body. A wish for lead "12" becomes {
        // lead_id: 12, rating: null }, one for a rating leaves lead_id null, and with both null
        // the drafts are for all who may be contacted.
        const body = { lead_id: leadId ? Number(leadId) : null, rating: rating || null };
        const answer = await linkClient.post(`${page}/follow-ups`, body, attempt);
        return readSaved(record({ drafted: number }), answer, undefined);
      },
      // The answer can be undefined, and then there is no count to put into a message.
      success: (answer) => answer && t("followUps.drafted", { count: answer.drafted }),
    }),
    editFollowUp: useLinkAction({
      ...shared,
      write: ({ followUp, changes }: { followUp: FollowUp; changes: Partial<FollowUp> }, attempt) => {
        const body = { ...changes, expected_version: followUp.version };
        return linkClient.patch(`${page}/follow-ups/${followUp.id}`, body, attempt);
      },
    }),
    moveFollowUp: useLinkAction({
      ...shared,
      // The isLetter option comes after the attempt's own options, so it wins over them; it is
      // true for sending and false for discarding. The version ties the move to the text that was
      // on the screen, so an email changed since then can be refused.
      write: ({ followUp, move }: { followUp: FollowUp; move: "send" | "discard" }, attempt) =>
        settled(
          linkClient.post(
            `${page}/follow-ups/${followUp.id}/${move}`,
            { expected_version: followUp.version },
            { ...attempt, isLetter: move === "send" },
          ),
        ),
      isDone(now, { followUp, move }) {
        // Looked up in the page as it is now, not in the followUp passed in, which still has the
        // state from before the move.
        const found = sectionIn(now, "leads", LeadsData)?.followUps.find(({ id }) => id === followUp.id);
        // The two moves leave different traces: a sent email stays in the list with the status
        // "sent", a discarded one is gone from it.
        return move === "send" ? found?.status === "sent" : !found;
      },
      // The question before sending shows the subject, a blank line and the body, so whoever
      // confirms has the full text in view. It has no danger tone, unlike the one for discarding.
      confirm: ({ followUp, move }) =>
        move === "discard"
          ? {
              title: t("followUps.discardTitle", { name: followUp.name ?? t("list.noName") }),
              message: t("followUps.discardBody"),
              confirmLabel: t("followUps.discard"),
              tone: "danger",
            }
          : {
              title: t("followUps.sendTitle", { name: followUp.name ?? t("list.noName") }),
              message: `${followUp.subject}\n\n${followUp.body}`,
              confirmLabel: t("followUps.send"),
            },
      success: (_, { followUp, move }) =>
        move === "send" ? t("followUps.sent", { email: followUp.email }) : t("followUps.discarded"),
    }),
  };
}
