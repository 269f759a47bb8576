/*
 * Reads what an account's fans said, as the server has summed it up, and checks the answer against
 * the records declared here. The smaller records build up to AudienceVoiceSnapshot, whose types
 * the views use. useAudienceVoice fetches it and polls while the server is still at work on it. A
 * ref carries the wish for a new reading from retry to the next request.
 */
import { useRef } from "react";
import { isAtWork } from "@/kernel/api/at-work";
import { apiClient } from "@/kernel/api/api-client";
import { idOrNull, onlyTrue } from "@/kernel/api/fallback-fields";
import { parseBinaryFlag, toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { dictionary, field, flag, id, list, number, oneOf, optional, readAnswer, record } from "@/kernel/api/record";
import { text, UnreadableAnswer, type Infer } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { toWebAddress } from "@/kit/values/web-address";
import { insightsPath } from "./post-insights";

/** Without one, a record is none, and its list leaves it out. */
const wholeId = field((value) => {
  const whole = toPositiveSafeInteger(value);
  if (!whole) throw new UnreadableAnswer("The record has no id.");
  return whole;
});
/**
 * The same reader as for ids, here for text that a record can't do without, such as a comment's
 * words or a topic's name.
 */
const filledIn = id;
const yesNoOrUnknown = field(parseBinaryFlag);

/** Somebody who takes part in a conversation. */
const VoiceProfile = record({
  id: wholeId,
  platform: text,
  username: optional(text),
  name: optional(text),
  profilePictureUrl: optional(text),
  followerCount: optional(number),
  isVerified: flag,
  followsAccount: yesNoOrUnknown,
  accountFollowsUser: yesNoOrUnknown,
  customerId: idOrNull,
  isTicketBuyer: flag,
  ticketOrderCount: number,
});
export type VoiceProfile = Infer<typeof VoiceProfile>;

/**
 * Comments come as a flat list: parentId places one below another, and authorId is what a
 * conversation's edges refer to, not the profile's id.
 */
const VoiceComment = record({
  id: wholeId,
  /** The comment that it answers. */
  parentId: idOrNull,
  authorId: filledIn,
  authorLabel: filledIn,
  /** The brand's own answer. */
  isBrand: flag,
  text: filledIn,
  sentiment: optional(text),
  likeCount: number,
  commentedAt: text,
  profile: optional(VoiceProfile),
});
export type VoiceComment = Infer<typeof VoiceComment>;

const VoiceConversation = record({
  rootCommentId: wholeId,
  mediaId: idOrNull,
  permalink: field(toWebAddress),
  caption: text,
  summary: optional(text),
  topic: optional(text),
  dominantSentiment: optional(text),
  sentimentCounts: dictionary(number),
  participantCount: number,
  replyCount: number,
  participants: list(VoiceProfile),
  /** Who has answered whom, by the authors' ids. */
  edges: list(record({ from: filledIn, to: filledIn })),
  comments: list(VoiceComment),
});
export type VoiceConversation = Infer<typeof VoiceConversation>;

export const AudienceVoiceSnapshot = record({
  snapshotId: idOrNull,
  isHistorical: flag,
  accountId: optional(number),
  eventId: idOrNull,
  days: optional(number),
  status: oneOf("pending", "running", "ready", "failed"),
  isRefreshing: onlyTrue,
  generatedAt: optional(text),
  /** The comments that were read, and those of them that were analysed. */
  sourceCommentsCount: number,
  sampledComments: number,
  summary: optional(text),
  topics: list(record({ topic: filledIn, count: number, sentiment: optional(text), example: optional(text) })),
  faqs: list(record({ question: filledIn, count: number })),
  conversations: list(VoiceConversation),
});
export type AudienceVoiceSnapshot = Infer<typeof AudienceVoiceSnapshot>;

/** What an account's fans said in these days: as it is read now, or as an earlier snapshot has it. */
export function useAudienceVoice(brandId: string, accountId: number, days: number, snapshotId: number | null) {
  // Also the start of the query key, with days and snapshotId after it. Another span or snapshot
  // therefore has a cache entry of its own, while a refresh by path can still reach them all.
  const path = `${insightsPath(brandId, accountId)}/audience-voice`;
  // A ref and not state, because setting it must not render again, and queryFn has to see the
  // newest value when it runs.
  const isBuiltAgain = useRef(false);
  const { hasTimedOut, keepWaiting, ...query } = usePolledQuery(
    {
      queryKey: [...keyOfPath(path), { days, snapshotId }],
      // An earlier snapshot is asked for by its id and without retry. An answer without data is
      // read as an empty record, and a missing account or span is filled in with the one that was
      // asked for.
      async queryFn({ signal }) {
        const retry = isBuiltAgain.current ? 1 : undefined;
        // Cleared before the request goes out, so the wish counts once. The first fetch after
        // retry sends retry 1; the polls that follow send none and don't ask the server to start
        // over.
        isBuiltAgain.current = false;
        const params = { days, ...(snapshotId ? { snapshot_id: snapshotId } : { retry }) };
        const { data } = await apiClient.get<{ data?: unknown }>(path, { params, signal });
        const snapshot = readAnswer(AudienceVoiceSnapshot, { data: data.data ?? {} });
        return { ...snapshot, accountId: snapshot.accountId ?? accountId, days: snapshot.days ?? days };
      },
      refetchOnWindowFocus: true,
    },
    {
      // An earlier snapshot is not polled, whatever its status says. The current reading is polled
      // while it is being refreshed or its status counts as work under way.
      isBusy: ({ status, isRefreshing }) => !snapshotId && (isRefreshing || isAtWork(status)),
    },
  );
  return {
    ...query,
    pollingTimedOut: hasTimedOut,
    /** Has the server read the comments again. */
    retry() {
      // Set before waiting goes on, so that a fetch started by keepWaiting already finds it.
      // checkAgain is the same call without this step: it looks again but asks for no new reading.
      isBuiltAgain.current = true;
      keepWaiting();
    },
    checkAgain: keepWaiting,
  };
}
