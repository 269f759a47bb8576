/*
 * Defines what a comment looks like when read from the API, where comments are fetched, and how
 * the outcome of hiding several is put into words. The record is both the parser used by the paged
 * query and the source of the static type. `fanNameOf` gives the table, the menus and the bulk
 * report one way to name a fan.
 */
import type { TFunction } from "i18next";
import { flag, id, number, optional, record, text, list, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { fanName } from "../fans/fan-name";

/** What a fan wrote under one of the brand's posts. */
export const SocialComment = record({
  id,
  accountId: number,
  socialUserId: optional(number),
  username: text,
  user: optional(
    record({
      username: text,
      name: text,
      profilePictureUrl: text,
      followerCount: optional(number),
      isVerified: flag,
      /** These two are null where it isn't known. */
      followsAccount: optional(flag),
      accountFollowsUser: optional(flag),
      isTicketBuyer: flag,
    }),
  ),
  text,
  commentedAt: text,
  media: optional(record({ captionExcerpt: text, thumbnailUrl: text, permalink: text })),
  sentiment: text,
  isHidden: flag,
  isDmWindowOpen: flag,
  privateReplySentAt: text,
  privateReplyDmId: text,
});
/**
 * The type shares its name with the parser above, so one import serves for both.
 */
export type SocialComment = Infer<typeof SocialComment>;

/** A comment can be answered by direct message once. */
export const wasMessaged = ({ privateReplySentAt, privateReplyDmId }: SocialComment): boolean =>
  !!privateReplySentAt || !!privateReplyDmId;

/**
 * Reads and writes build on this same path, which lets a write name the lists it must refresh.
 */
export const commentsPath = (brandId: string) => `brand/${brandId}/social/comments`;

export const commentsQuery = (brandId: string) =>
  pagedQuery({ path: commentsPath(brandId), of: SocialComment, paging: "cursor" });

type Texts = TFunction<"socialComments">;

/**
 * The profile's username wins over the comment's own; an empty one is passed over as well.
 */
export const fanNameOf = ({ user, username }: Pick<SocialComment, "user" | "username">, t: Texts): string =>
  fanName({ name: user?.name, username: user?.username || username }, t("unknownFan"));

export const BulkHideResult = record({
  hiddenCount: number,
  results: list(record({ commentId: text, status: text, message: text })),
});
export type BulkHideResult = Infer<typeof BulkHideResult>;

export interface HideFailure {
  id: string;
  fan: string;
  message: string;
}

/** What came of hiding several comments: those that still show, and what to say. */
export function describeBulkHideResult(
  { hiddenCount, results }: BulkHideResult,
  sent: readonly SocialComment[],
  t: Texts,
) {
  // Any status other than "hidden" is a failure, so a status not known here is reported and not
  // lost.
  const failures = results
    .filter(({ status }) => status !== "hidden")
    .map(({ commentId, status, message }): HideFailure => {
      // A result may name a comment that isn't among those sent; it is still listed, under the
      // text for an unknown fan.
      const comment = sent.find(({ id: each }) => each === commentId);
      const reason = message || t("toast.actionFailed");
      return {
        id: commentId,
        fan: comment ? fanNameOf(comment, t) : t("unknownFan"),
        message: status === "not_attempted" ? t("bulk.notAttempted") : reason,
      };
    });
  // Success rests on there being no failures, not on the count, so an empty result list also
  // counts as success.
  if (!failures.length)
    return { failures, kind: "success" as const, news: t("bulk.resultAll", { count: hiddenCount }) };
  const news = t("bulk.resultPartial", { hidden: hiddenCount, notHidden: failures.length });
  // A warning if at least one was hidden, an error if none was: 2 hidden and 1 failed is a
  // warning, 0 and 3 an error.
  return { failures, kind: hiddenCount > 0 ? ("warning" as const) : ("error" as const), news };
}
