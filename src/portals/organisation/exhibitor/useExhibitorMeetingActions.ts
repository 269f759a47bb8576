/*
 * Gives the meetings section its four writes, all under the "meetings" path of the organisation's
 * link. They share the link's query and the wording of failures. For removing a time and answering
 * a booking, isDone tells from the page's data whether the change has already happened, whatever
 * became of the request's own answer.
 */
import { linkClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { number, readAnswer, record } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import type { TimesBlock } from "@/site/meeting-times";
import { useNetworkingLabels } from "@/site/useNetworkingLabels";
import { toServerBody } from "@/workspace/collection";
import { useLinkAction } from "../../useLinkAction";
import { organisationLinkPath, organisationLinkQuery, sectionIn, type OrganisationPage } from "../organisation-link";
import {
  MeetingsData,
  type MeetingBooking,
  type MeetingMove,
  type MeetingSettings,
  type MeetingTime,
} from "./meetings";

const AddedTimes = record({ added: number, kept: number, overlapping: number });

interface Answer {
  booking: MeetingBooking;
  move: MeetingMove;
  slotId: string | null;
}

/**
 * The status that a booking has once each move is carried out; isDone compares the page with it.
 */
const STATUS_AFTER = { accept: "accepted", decline: "declined", cancel: "cancelled" };

/** How an exhibitor takes meetings with ticket holders, and answers for each. */
export function useExhibitorMeetingActions(token: string) {
  const { t, errorMessage } = useNetworkingLabels();
  // A time that is already full gets words of its own; other refusals fall back on the general
  // message.
  const failure = (refusal: unknown) =>
    failureCode(refusal) === "time_full" ? t("exhibitorPage.timeFull") : errorMessage(refusal);
  const path = `${organisationLinkPath(token)}/meetings`;
  const shared = { link: organisationLinkQuery(token), failure };
  const meetingsIn = (page: OrganisationPage) => sectionIn(page, "meetings", MeetingsData);
  return {
    saveSettings: useLinkAction({
      ...shared,
      // The version goes along under another name, so the server can refuse a save that was based
      // on older settings.
      write: ({ version, input }: { version: number; input: Omit<MeetingSettings, "version"> }, attempt) =>
        linkClient.patch(`${path}/settings`, { ...toServerBody(input), expected_version: version }, attempt),
      success: t("exhibitorPage.saved"),
    }),
    addTimes: useLinkAction({
      ...shared,
      write: async (input: TimesBlock, attempt) =>
        readAnswer(AddedTimes, await linkClient.post(`${path}/times`, input, attempt)),
    }),
    removeTime: useLinkAction({
      ...shared,
      write: ({ id }: MeetingTime, attempt) => linkClient.delete(`${path}/times/${id}`, attempt),
      isDone: (page, { id }) => !meetingsIn(page)?.times.some((time) => time.id === id),
    }),
    answer: useLinkAction({
      ...shared,
      write: ({ booking, move, slotId }: Answer, attempt) =>
        linkClient.post(`${path}/bookings/${booking.id}/${move}`, { slot_id: toServerId(slotId) }, attempt),
      // A booking that is not found gives undefined, which equals none of the statuses, so it does
      // not count as done.
      isDone: (page, { booking, move }) =>
        meetingsIn(page)?.bookings.find(({ id }) => id === booking.id)?.status === STATUS_AFTER[move],
      // Undefined means no question: accepting goes ahead at once, while declining and cancelling
      // ask first. The move is part of the label's key, so "decline" leads to
      // exhibitorPage.declineTitle.
      confirm: ({ booking: { other }, move }) =>
        move === "accept"
          ? undefined
          : {
              title: t(`exhibitorPage.${move}Title`),
              message: t("exhibitorPage.emailedBody", { name: other?.name ?? t("people.someoneLeft") }),
              confirmLabel: t(`exhibitorPage.${move}`),
              cancelLabel: t("actions.close"),
              tone: "danger",
            },
      success: (_, { move }) => t(`exhibitorPage.${move}Done`),
    }),
  };
}
