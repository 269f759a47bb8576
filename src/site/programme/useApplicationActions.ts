/*
 * Provides the writes behind an event's applications: one hook for the decisions about a single
 * application, one for the reviewers and their settings. Each action is a useWrite that calls the
 * server with the caller's input and passes the attempt on. The shared object of each hook says
 * which paths to refresh and how to word a failure. Moves, acceptances and settings carry the
 * version that was read as expected_version, so that the server can compare it with its own.
 */
import { apiClient } from "@/kernel/api/api-client";
import { asClock } from "@/kernel/format/wall-clock";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import {
  applicationsPath,
  reviewSetupPath,
  type CfpApplication,
  type Reviewer,
  type ReviewSettings,
} from "./applications";

/** What accepting makes the first records from. What is left out can follow. */
export interface AcceptValues {
  feeCents?: number | null;
  /** By the event's clocks. */
  startsAt?: string;
  venueId?: string;
}

/** The decisions about one application. */
export function useApplicationActions(eventId: string, applicationId: string) {
  const { t, errorMessage: failure } = useSectionLabels("eventApplications");
  const path = `${applicationsPath(eventId)}/${applicationId}`;
  // Spread first into each action, so that a key set after it wins.
  const shared = { refreshes: { path: [applicationsPath(eventId), reviewSetupPath(eventId)] }, failure };
  return {
    move: useWrite({
      ...shared,
      write: (
        { application, status, reason }: { application: CfpApplication; status: string; reason: string | null },
        attempt,
      ) => apiClient.post(`${path}/move`, { status, reason, expected_version: application.version }, attempt),
      // The inner lookup words the status itself: "accepted" is looked up as status.accepted, and
      // the result is put into the sentence.
      success: (_, { status }) => t("move.done", { status: t(`status.${status}`) }),
    }),
    accept: useWrite({
      ...shared,
      write({ application, values }: { application: CfpApplication; values: AcceptValues }, attempt) {
        // Whoever finishes what the first time has left out needn't have seen the last change.
        const version = application.status === "accepted" ? undefined : application.version;
        // A start that was left out passes through as it is, so asClock only gets a value it can
        // convert.
        const made = toServerBody({ ...values, startsAt: values.startsAt && asClock(values.startsAt) });
        // An undefined version disappears when the body becomes JSON, so finishing an accepted
        // application sends no version at all.
        return apiClient.post(`${path}/accept`, { ...made, expected_version: version }, attempt);
      },
      // The application is the one passed in, with its status from before the write. "accepted"
      // therefore means that details were added later, which is worded as a save and not as a new
      // acceptance.
      success: (_, { application }) => t(application.status === "accepted" ? "setup.saved" : "accept.done"),
    }),
    score: useWrite({
      ...shared,
      // An empty comment is sent as null. No version goes along, so a score doesn't depend on
      // which state of the application was read.
      write: ({ score, comment }: { score: number; comment: string }, attempt) =>
        apiClient.post(`${path}/score`, { score, comment: comment || null }, { ...attempt, keyInBody: true }),
    }),
    readAgain: useWrite({ ...shared, write: (_: void, attempt) => apiClient.post(`${path}/read`, undefined, attempt) }),
  };
}

/** Who scores the applications, and what they see. */
export function useCfpReviewActions(eventId: string) {
  const { t, errorMessage: failure } = useSectionLabels("eventApplications");
  const path = reviewSetupPath(eventId);
  // Refreshes the review setup alone; settings sets refreshes again after the spread to take in
  // the applications too.
  const shared = { refreshes: { path }, failure };
  // One address with two uses: sendLink posts to it and stopLink deletes it.
  const linkOf = ({ id }: Reviewer) => `${path}/reviewers/${id}/link`;
  return {
    settings: useWrite({
      ...shared,
      refreshes: { path: [path, applicationsPath(eventId)] },
      // The version is taken out before toServerBody, so it travels only as expected_version and
      // not as one of the changed settings.
      write: ({ version, ...changes }: ReviewSettings, attempt) =>
        apiClient.patch(`${path}/settings`, { ...toServerBody(changes), expected_version: version }, attempt),
      success: t("setup.saved"),
    }),
    addReviewer: useWrite({
      ...shared,
      isLetter: true,
      write: (person: { name: string; email: string }, attempt) => apiClient.post(`${path}/reviewers`, person, attempt),
      // The name comes from what was typed in, not from the server's answer, which is ignored.
      success: (_, { name }) => t("setup.added", { name }),
    }),
    removeReviewer: useWrite({
      ...shared,
      write: ({ id }: Reviewer, attempt: Attempt) => apiClient.delete(`${path}/reviewers/${id}`, attempt),
      success: t("setup.removed"),
      confirm: ({ name }) => ({
        title: t("setup.removeTitle"),
        message: t("setup.removeBody", { name }),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
    }),
    sendLink: useWrite({
      ...shared,
      isLetter: true,
      write: (reviewer: Reviewer, attempt) => apiClient.post(linkOf(reviewer), undefined, attempt),
      success: (_, { name }) => t("setup.linkSent", { name }),
    }),
    stopLink: useWrite({
      ...shared,
      write: (reviewer: Reviewer, attempt) => apiClient.delete(linkOf(reviewer), attempt),
      success: t("setup.linkStopped"),
    }),
  };
}
