/*
 * Reads, approves and adjusts the hours of a team through the token of its lead's link, with every
 * address built below that of the link's own hours.
 */
import { linkClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { linkPath } from "@/portals/token-link";
import { ApproveLinesResult, HoursLine, toAdjustmentBody, toApprovedLines, type HoursAdjustment } from "./hours-lines";

/** All that is read of hours behind somebody's link. */
export const myHoursPath = (token: string): string => `${linkPath("my-shifts", token)}/hours`;

/**
 * For the event "e1" this ends in "/hours/e1", to which the writes add "/approve" or the id of an
 * assignment.
 */
const teamPath = (token: string, eventId: string) => `${myHoursPath(token)}/${eventId}`;

/** The hours of the team that somebody leads, behind their own link. */
export const myHoursApi = {
  lines: (token: string, eventId: string) =>
    listQuery({ path: teamPath(token, eventId), of: HoursLine, isPublic: true }),

  async approveLines(token: string, eventId: string, lines: readonly HoursLine[], attempt?: Attempt) {
    const sent = { lines: toApprovedLines(lines) };
    // This answer is read as a record before it goes back, while that of adjust is handed on as it
    // comes.
    return readAnswer(ApproveLinesResult, await linkClient.post(`${teamPath(token, eventId)}/approve`, sent, attempt));
  },

  async adjust(token: string, eventId: string, assignmentId: string, change: HoursAdjustment, attempt?: Attempt) {
    const path = `${teamPath(token, eventId)}/${assignmentId}`;
    return linkClient.patch(path, toAdjustmentBody(change), attempt);
  },
};
