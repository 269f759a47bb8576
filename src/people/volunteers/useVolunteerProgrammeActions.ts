/*
 * Gathers the writes that the team's pages run on an event's volunteering: decisions, answers
 * about shifts, personal links, documents, rewards, invitations and the programme's settings. Most
 * of them spread the same shared options, so a success refreshes the programme and the volunteers,
 * and a failure is worded in one way. Requests go through one helper that puts the event's path in
 * front and hands on the attempt from useWrite. Answers whose content matters are read through a
 * record before a message or a caller uses them.
 */
import { apiClient } from "@/kernel/api/api-client";
import { flag, number, readAnswer, record, text } from "@/kernel/api/record";
import { saveDownload } from "@/kernel/downloads/save-file";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { toServerBody } from "@/workspace/collection";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { sendVolunteerLinks } from "../volunteer-links";
import type { Volunteer } from "../volunteers";
import {
  applicationQuery,
  volunteeringPath,
  type Application,
  type Programme,
  type ShiftRequest,
  type VolunteerDocument,
} from "./volunteering";

export type VolunteerDecision = "accept" | "waitlist" | "decline" | "shortlist";

/**
 * Its fields are spread into request bodies under these very names, so renaming one changes what
 * is sent.
 */
interface Letter {
  subject: string;
  message: string;
}

export interface DecisionAnswer extends Letter {
  /** Whether everybody gets an email. */
  notify: boolean;
}

interface DocumentCheck {
  document: VolunteerDocument;
  step: "accept" | "reject";
}

/**
 * With waitingApproval nobody has been decided on yet. Otherwise skipped counts those whom the
 * server left as they were.
 */
const Decided = record({ decided: number, skipped: number, waitingApproval: flag });
const Sent = record({ sent: number });
const Queued = record({ queued: number });
const NewLink = record({ path: text });

/**
 * Partial, so that a caller may send a single setting. What is left out is the form's address, its
 * days and the two counts, which aren't settings to save.
 */
type ProgrammeChange = Partial<Omit<Programme, "formPath" | "days" | "pendingRequests" | "withoutPage">>;

/** What the team does with its volunteers, beside changing their details. */
export function useVolunteerProgrammeActions(eventId: string) {
  const { t, errorText } = useVolunteeringLabels();
  const path = volunteeringPath(eventId);
  // Spread first in each write, so that an option named after it wins, as the refreshes of
  // decideRequest do.
  const shared = { refreshes: { path: [path, `event/${eventId}/volunteers`] }, failure: errorText };
  const post = (route: string, body?: object, attempt?: Attempt) => apiClient.post(`${path}/${route}`, body, attempt);

  return {
    decide: useWrite({
      ...shared,
      write: async (
        { people, decision, ...letter }: DecisionAnswer & { people: Volunteer[]; decision: VolunteerDecision },
        attempt,
      ) => {
        // The version is the one that the page last saw. By it the server can tell whom a teammate
        // has changed since, and skip them.
        const asked = people.map(({ id, version }) => ({ id: Number(id), version }));
        return readAnswer(Decided, await post("decisions", { decision, volunteers: asked, ...letter }, attempt));
      },
      // A suggestion ends here, as nothing was decided. Otherwise both messages may appear: 23
      // people of whom one was skipped give a success and a warning.
      onSuccess({ decided, skipped, waitingApproval }) {
        if (waitingApproval) return void showToast(t("decide.waitingApproval"), "info");
        if (decided) showToast(t("decide.done"));
        if (skipped) showToast(t("decide.skipped", { count: skipped }), "warning");
      },
    }),
    readNew: useWrite({
      ...shared,
      // The void parameter lets a button call this with nothing. The undefined body keeps the
      // attempt in its own third place.
      write: async (_: void, attempt) => readAnswer(Queued, await post("readings", undefined, attempt)),
      success: ({ queued }) => t("applications.screenQueued", { count: queued }),
    }),
    decideRequest: useWrite({
      ...shared,
      refreshes: { path: [path, `event/${eventId}/shifts`] },
      write: ({ request, decision }: { request: ShiftRequest; decision: "approve" | "decline" }, attempt) =>
        post(`requests/${request.id}/decision`, { decision, expected_version: request.version }, attempt),
      success: t("requests.done"),
    }),
    sendLinks: useWrite({
      ...shared,
      isLetter: true,
      write: (letter: Letter, attempt) => sendVolunteerLinks(eventId, letter, attempt),
      success: t("links.sent"),
    }),
    makeLink: useWrite({
      ...shared,
      // Only a link that still works is worth a question, because a new one ends it. For any other
      // state there is nothing to confirm.
      confirm: ({ link }: Application) =>
        link.state === "active"
          ? { title: t("detail.newLinkTitle"), message: t("detail.newLinkBody"), confirmLabel: t("detail.newLink") }
          : undefined,
      async write(application: Application, attempt) {
        // The one that a colleague has sent them since would stop working.
        await checkUnchanged(applicationQuery(eventId, application.id), application, ({ link }) => [link.state]);
        // Callers receive the bare path of the new link, not the record around it.
        return readAnswer(NewLink, await post(`applications/${application.id}/link`, undefined, attempt)).path;
      },
    }),
    stopLink: useWrite({
      ...shared,
      write: (volunteerId: string, attempt) => post(`applications/${volunteerId}/stop-link`, undefined, attempt),
      success: t("detail.linkOff"),
    }),
    removeDetails: useWrite({
      ...shared,
      write: ({ volunteerId, reason }: { volunteerId: string; reason: string }, attempt) =>
        post(`applications/${volunteerId}/remove-details`, { reason }, attempt),
      success: t("detail.removed"),
    }),
    checkDocument: useWrite({
      ...shared,
      // Rejecting asks first; accepting goes straight through.
      confirm: ({ step }: DocumentCheck) =>
        step === "reject"
          ? {
              title: t("detail.rejectTitle"),
              message: t("detail.rejectBody"),
              confirmLabel: t("detail.rejectDocument"),
              tone: "danger",
            }
          : undefined,
      write: ({ document, step }: DocumentCheck, attempt) =>
        post(`documents/${document.id}/${step}`, { expected_version: document.version }, attempt),
    }),
    downloadDocument: useWrite({
      failure: errorText,
      async write({ id, filename }: VolunteerDocument) {
        const file = await apiClient.get<Blob>(`${path}/documents/${id}/file`, { responseType: "blob" });
        saveDownload(file, filename);
      },
    }),
    downloadHours: useWrite({
      failure: errorText,
      // The server's answer is saved under a fixed name, while a volunteer's document keeps its
      // own.
      async write() {
        const file = await apiClient.get<Blob>(`${path}/hours/file`, { responseType: "blob" });
        saveDownload(file, "volunteer-hours.csv");
      },
    }),
    issueRewards: useWrite({
      ...shared,
      // The key becomes part of the address, so it is encoded, just as rewardEarnersQuery does to
      // list the same rule's earners.
      write: async (ruleKey: string, attempt) =>
        readAnswer(Sent, await post(`rewards/${encodeURIComponent(ruleKey)}`, undefined, attempt)),
      success: ({ sent }) => t("rewards.sent", { count: sent }),
    }),
    inviteReturning: useWrite({
      ...shared,
      isLetter: true,
      write: async (
        { fromEventId, volunteerIds, ...letter }: Letter & { fromEventId: string; volunteerIds: string[] },
        attempt,
      ) => {
        // Ids are text in the pages and numbers in the request.
        const asked = { from_event_id: Number(fromEventId), volunteer_ids: volunteerIds.map(Number), ...letter };
        return readAnswer(Sent, await post("returning", asked, attempt));
      },
      success: ({ sent }) => t("returning.sent", { count: sent }),
    }),
    saveProgramme: useWrite({
      ...shared,
      // Questions and rewards bypass toServerBody: questions go as they are, and each rule has
      // shiftsNeeded renamed by hand. Rewards that weren't given stay undefined instead of
      // becoming an empty list.
      write: ({ version, questions, rewards, ...change }: ProgrammeChange, attempt) =>
        apiClient.put(
          path,
          {
            ...toServerBody(change),
            questions,
            rewards: rewards?.map(({ shiftsNeeded, ...rule }) => ({ ...rule, shifts_needed: shiftsNeeded })),
            expected_version: version,
          },
          attempt,
        ),
    }),
  };
}
