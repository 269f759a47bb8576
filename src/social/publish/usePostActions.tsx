/*
 * Decides which actions a post can be offered, from its state, the user's role and the rules of
 * its account, and carries them out. Clicks from `menuOf` and `nextStepOf` end in one of two
 * writes, `change` or `move`, which give `changeAtOnce` both a change to the row and the request
 * to send. The caller has to render the returned `dialogs`, or neither the confirmations nor the
 * move dialog can appear.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { readDate } from "@/kernel/format/dates";
import { useWrite } from "@/kernel/form/useWrite";
import { useMay } from "@/kernel/roles/useMay";
import { whenWanted } from "@/kernel/when-wanted";
import type { Actions } from "@/kit/actions/Actions";
import { changeAtOnce } from "../change-at-once";
import { connectedOf, platformKey } from "../accounts/social-accounts";
import type { PostComposerProps } from "./composer/PostComposer";
import type { SocialPublishingAccount } from "./publishing-accounts";
import {
  canEdit,
  changedByPost,
  isLeaving,
  postsPath,
  PublishingService,
  SocialPost,
  type PostChange,
} from "./social-post";

const MovePostDialog = whenWanted(async () => (await import("./MovePostDialog")).MovePostDialog);

/**
 * Keys of the success toasts. The one for approve is used when the post comes back as scheduled.
 */
const NEWS = { approve: "approved", publish: "published", retry: "retried", cancel: "cancelled" } as const;

/**
 * Times are read as UTC. A post whose time is missing or can't be read counts as 1970, so it is
 * never ahead.
 */
const isAhead = ({ scheduledAt }: SocialPost) => (readDate(scheduledAt, "UTC")?.getTime() ?? 0) > Date.now();

/**
 * Applied both to the cached row and to the post that the service gets. The lock version is
 * carried over untouched, so the request names the version that the user saw.
 */
const changed = (change: PostChange) => (post: SocialPost) => {
  // At 12:00, approving a post set for 15:00 gives "scheduled"; one set for 11:00, or without a
  // time, gives "publishing".
  const next = change === "approve" && isAhead(post) ? "scheduled" : "publishing";
  return { ...post, status: change === "cancel" ? "cancelled" : next, errorMessage: null };
};

/**
 * Leaving posts belong under "scheduled", as `chipCount` counts them too. A draft published from
 * the "draft" list becomes "publishing" and drops out of that list, while a scheduled one stays in
 * its own.
 */
const belongs = (post: SocialPost, { status }: Record<string, unknown>) =>
  !status || status === post.status || (status === "scheduled" && isLeaving(post));

/** What can be done to a post, by its state and the user's role, and the dialogs for it. */
export function usePostActions(
  brandId: string,
  accounts: readonly SocialPublishingAccount[],
  compose: (composer: Pick<PostComposerProps, "post" | "initialValues">) => void,
) {
  const { t } = useTranslation("socialPublish");
  const { t: social } = useTranslation("social");
  const isManager = useMay("brand.social.accounts");
  const [moving, setMoving] = useState<SocialPost>();
  const path = postsPath(brandId);
  const outcome = {
    refreshes: changedByPost(brandId),
    failure: { version_conflict: t("toast.conflict"), otherwise: t("toast.actionFailed") },
  };
  const change = useWrite({
    ...outcome,
    write: (wish: { post: SocialPost; change: PostChange }, attempt) =>
      changeAtOnce({ path, id: wish.post.id, change: changed(wish.change), belongs, of: SocialPost }, () =>
        PublishingService.change(brandId, changed(wish.change)(wish.post), wish.change, attempt),
      ),
    // An approved post that comes back as anything but scheduled is on its way out, so it gets the
    // toast of a published one.
    success: ({ status }, wish) =>
      t(`toast.${wish.change === "approve" && status !== "scheduled" ? "published" : NEWS[wish.change]}`),
    confirm({ post: { platform, eventId }, change: wish }) {
      const network = social(platformKey(platform));
      if (wish === "publish")
        return {
          title: t("publishConfirm.title"),
          message: t("publishConfirm.description", { network }),
          details: <UnpublishedNotice eventId={eventId} />,
          confirmLabel: t("queue.actions.publishNow"),
          cancelLabel: t("publishConfirm.notYet"),
        };
      if (wish === "cancel")
        return {
          title: t("cancelConfirm.title"),
          message: t("cancelConfirm.description", { network }),
          confirmLabel: t("cancelConfirm.confirm"),
          cancelLabel: t("cancelConfirm.keep"),
          tone: "danger",
        };
      // Approve and retry put no question.
      return undefined;
    },
  });
  // No `belongs` is needed here: a move leaves the status alone, so the row still fits a list
  // narrowed by status.
  const move = useWrite({
    ...outcome,
    write: ({ post, scheduledAt }: { post: SocialPost; scheduledAt: string }, attempt) =>
      changeAtOnce({ path, id: post.id, change: (row) => ({ ...row, scheduledAt }), of: SocialPost }, () =>
        PublishingService.move(brandId, { ...post, scheduledAt }, attempt),
      ),
    success: ({ status }) => t(`calendar.move.${status === "pending_approval" ? "movedForApproval" : "moved"}`),
  });

  /** Without asking anybody. */
  const mayPublish = ({ accountId }: SocialPost) =>
    connectedOf(accounts).some(({ id, requiresApproval }) => id === accountId && (isManager || !requiresApproval));
  const edit = (post: SocialPost) => compose({ post });
  const canRetry = (post: SocialPost) => post.status === "failed" && mayPublish(post);

  /** The step that a post waits for. */
  function nextStepOf(post: SocialPost) {
    // Name and label can differ: an overdue post is labelled "publishNow" but still sends
    // "approve".
    const step = (name: PostChange, label: string) => ({
      label: t(`queue.actions.${label}`),
      onClick: () => change.start({ post, change: name }),
    });
    // What is approved after its time goes out at once, and so does what has none.
    if (post.status === "pending_approval")
      return isManager && step("approve", isAhead(post) ? "approve" : "publishNow");
    return canRetry(post) && step("retry", "tryAgain");
  }

  // Entries that don't apply are false. A scheduled post with a time gives a user who may publish
  // all four; a failed or paused one gives edit and cancel; a published one gives none.
  const menuOf = (post: SocialPost): Actions => [
    canEdit(post) && { label: t("queue.actions.edit"), onClick: () => edit(post) },
    ["draft", "scheduled"].includes(post.status) &&
      mayPublish(post) && {
        label: t("queue.actions.publishNow"),
        onClick: () => change.start({ post, change: "publish" }),
      },
    ["pending_approval", "scheduled"].includes(post.status) &&
      !!post.scheduledAt && { label: t("calendar.move.action"), onClick: () => setMoving(post) },
    canEdit(post) && {
      label: t("queue.actions.cancel"),
      variant: "danger",
      onClick: () => change.start({ post, change: "cancel" }),
    },
  ];

  const dialogs = (
    <>
      {change.dialog}
      {moving && <MovePostDialog post={moving} move={move} onClose={() => setMoving(undefined)} />}
    </>
  );
  return { canEdit, edit, canRetry, nextStepOf, menuOf, dialogs };
}

export type PostActions = ReturnType<typeof usePostActions>;
