/*
 * Sends the organiser's changes to networking, and the moderators' changes to Q&A boards, to the
 * server. Each action is a useWrite that turns the caller's input into one request and passes the
 * attempt on to apiClient. Through shared, each hook names the path to refresh: the networking
 * path for one, the boards' path for the other. Edits of settings, places, boards and polls return
 * the version that was read as expected_version; cancelling a meeting, moderating a question and
 * moving a poll send none.
 */
import { apiClient } from "@/kernel/api/api-client";
import { number, readAnswer, record } from "@/kernel/api/record";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import type { TimesBlock } from "../meeting-times";
import { useNetworkingLabels } from "../useNetworkingLabels";
import {
  networkingPath,
  qaBoardsPath,
  type Attendee,
  type MeetingPlace,
  type MeetingTime,
  type NetworkingSettings,
  type QaBoard,
  type QaPoll,
} from "./networking";

/**
 * The counts in the server's answer to a new block of times. addTimes parses them so that
 * timesAddedText can word the result.
 */
const AddedTimes = record({ added: number, kept: number, overlapping: number });

/**
 * Picked from the record, so the types stay in step with it. The id and version aren't part of the
 * input; updatePlace takes them from the place.
 */
type PlaceInput = Pick<MeetingPlace, "name" | "tableCount">;

/** What the organiser does about the directory, and about when and where people meet. */
export function useNetworkingActions(eventId: string, timezone?: string) {
  // The timezone only reaches the labels; nothing that is sent to the server depends on it.
  const { t, errorMessage: failure, whenLabel, timesAddedText } = useNetworkingLabels(timezone);
  const path = networkingPath(eventId);
  const shared = { refreshes: { path }, failure };
  return {
    saveSettings: useWrite({
      ...shared,
      // The changes may be just one setting, such as { directoryOpen: true }, together with the
      // version it was read at.
      write: ({ version, changes }: { version: number; changes: Partial<NetworkingSettings> }, attempt) =>
        apiClient.patch(`${path}/settings`, { ...toServerBody(changes), expected_version: version }, attempt),
    }),
    addPlace: useWrite({
      ...shared,
      write: (input: PlaceInput, attempt) =>
        apiClient.post(`${path}/places`, toServerBody(input), { ...attempt, keyInBody: true }),
      success: (_, { name }) => t("places.saved", { name }),
    }),
    updatePlace: useWrite({
      ...shared,
      // The place supplies the address and the version, the input supplies the new values. The
      // place's old name and table count aren't sent.
      write: ({ place, input }: { place: MeetingPlace; input: PlaceInput }, attempt) =>
        apiClient.patch(
          `${path}/places/${place.id}`,
          { ...toServerBody(input), expected_version: place.version },
          attempt,
        ),
      // Names the place by its new name, so that a rename is confirmed with what it is called from
      // now on.
      success: (_, { input }) => t("places.saved", { name: input.name }),
    }),
    removePlace: useWrite({
      ...shared,
      // The version travels as a query parameter, since this request has no body of its own. As
      // params is set after the spread, it would replace any that attempt held.
      write: ({ id, version }: MeetingPlace, attempt: Attempt) =>
        apiClient.delete(`${path}/places/${id}`, { ...attempt, params: { expected_version: version } }),
      success: (_, { name }) => t("places.removed", { name }),
      confirm: ({ name }) => ({
        title: t("places.removeTitle", { name }),
        message: t("places.removeBody"),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
    }),
    addTimes: useWrite({
      ...shared,
      // Awaited before parsing, so a refused request rejects here and readAnswer doesn't run.
      write: async (block: TimesBlock, attempt) =>
        readAnswer(AddedTimes, await apiClient.post(`${path}/times`, block, attempt)),
      success: timesAddedText,
    }),
    removeTime: useWrite({
      ...shared,
      // MeetingTime has no version, so unlike a place it is removed without one.
      write: ({ id }: MeetingTime, attempt: Attempt) => apiClient.delete(`${path}/times/${id}`, attempt),
      success: t("times.removed"),
      // The message spells out the start and end through whenLabel, because a time has no name to
      // tell it by.
      confirm: ({ startsAt, endsAt }) => ({
        title: t("times.removeTitle"),
        message: t("times.removeBody", { time: whenLabel(startsAt, endsAt) }),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
    }),
    cancelMeeting: useWrite({
      ...shared,
      // The reason is passed on as it is, even when empty; nothing here insists on one.
      write: ({ meetingId, reason }: { meetingId: string; reason: string }, attempt) =>
        apiClient.post(`${path}/meetings/${meetingId}/cancel`, { reason }, attempt),
      success: t("meetings.cancelled"),
    }),
    removePerson: useWrite({
      ...shared,
      // Posted to an address of its own instead of deleted, with the reason in the body.
      write: ({ person, reason }: { person: Attendee; reason: string }, attempt) =>
        apiClient.post(`${path}/people/${person.id}/remove`, { reason }, attempt),
      success: (_, { person }) => t("people.removed", { name: person.name }),
    }),
  };
}

interface BoardInput {
  title: string;
  sessionId: string;
  isModerated: boolean;
}

/**
 * Sent without toServerBody, unlike a board, so these names reach the server exactly as written
 * here. The options are their words alone, without the ids and votes that QaPoll reads.
 */
interface PollInput {
  question: string;
  options: string[];
}

/** What moderators do during a Q&A. */
export function useQaBoardActions(eventId: string) {
  const { t, errorMessage: failure } = useNetworkingLabels();
  const path = qaBoardsPath(eventId);
  // A board contains its questions and polls, so refreshing this one path covers moderation and
  // polls as well.
  const shared = { refreshes: { path }, failure };
  return {
    create: useWrite({
      ...shared,
      write: (input: BoardInput, attempt) => apiClient.post(path, toServerBody(input), attempt),
      success: t("qa.added"),
    }),
    update: useWrite({
      ...shared,
      write: ({ board, input }: { board: QaBoard; input: BoardInput }, attempt) =>
        apiClient.patch(`${path}/${board.id}`, { ...toServerBody(input), expected_version: board.version }, attempt),
      success: t("qa.saved"),
    }),
    remove: useWrite({
      ...shared,
      write: ({ id }: QaBoard, attempt: Attempt) => apiClient.delete(`${path}/${id}`, attempt),
      success: t("qa.deleted"),
      confirm: ({ title }) => ({
        title: t("qa.deleteTitle", { title }),
        message: t("qa.deleteBody"),
        confirmLabel: t("actions.delete"),
        tone: "danger",
      }),
    }),
    move: useWrite({
      ...shared,
      write: ({ board, move }: { board: QaBoard; move: "open" | "close" }, attempt) =>
        apiClient.post(`${path}/${board.id}/move`, { move, expected_version: board.version }, attempt),
      // Chosen by the step that was asked for, not by the answer: "close" gives qa.closed.
      success: (_, { board, move }) => t(move === "open" ? "qa.opened" : "qa.closed", { title: board.title }),
    }),
    moderate: useWrite({
      ...shared,
      // The move is a step and not a status: "show" is sent, while QaQuestion reads "shown". A
      // question has no version to send along.
      write: (
        { boardId, questionId, move }: { boardId: string; questionId: string; move: "show" | "hide" | "answer" },
        attempt,
      ) => apiClient.post(`${path}/${boardId}/questions/${questionId}/move`, { move }, attempt),
    }),
    createPoll: useWrite({
      ...shared,
      write: ({ boardId, input }: { boardId: string; input: PollInput }, attempt) =>
        apiClient.post(`${path}/${boardId}/polls`, input, attempt),
      success: t("polls.added"),
    }),
    updatePoll: useWrite({
      ...shared,
      // The address needs both ids, but expected_version is the poll's own and not the board's.
      write: ({ boardId, poll, input }: { boardId: string; poll: QaPoll; input: PollInput }, attempt) =>
        apiClient.patch(`${path}/${boardId}/polls/${poll.id}`, { ...input, expected_version: poll.version }, attempt),
      success: t("polls.saved"),
    }),
    movePoll: useWrite({
      ...shared,
      // "start" and "end" are steps too; the poll's status is read back as "open" or "closed".
      write: ({ boardId, poll, move }: { boardId: string; poll: QaPoll; move: "start" | "end" }, attempt) =>
        apiClient.post(`${path}/${boardId}/polls/${poll.id}/move`, { move }, attempt),
    }),
  };
}
