/*
 * Gathers what a user can do with a comment: reply in public or in private, hide or show it,
 * delete it, and open the fan's story. The buttons and menu entries either start a write or set a
 * piece of state, and `dialogs` renders whatever that state or a pending confirmation calls for.
 * The caller must therefore render `dialogs` as well, or the reply, story and delete entries would
 * seem to do nothing. What is offered depends on the capabilities of the account that the comment
 * belongs to.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import type { Actions } from "@/kit/actions/Actions";
import type { RowAction } from "@/kit/table/RowActions";
import { changeAtOnce } from "../change-at-once";
import { FanStoryDrawer, type FanPreview } from "../fans/later-story";
import { dmWindowDaysLeft, useReply } from "./replies";
import type { SocialAccount } from "../accounts/social-accounts";
import { CommentReplyModal } from "./CommentReplyModal";
import { commentsPath, fanNameOf, wasMessaged, type SocialComment } from "./comments";

/**
 * Tells whether a changed comment still belongs in a cached list: a hidden one stays only where
 * the filter `include_hidden` is "1".
 */
const isShown = ({ isHidden }: SocialComment, filters: Record<string, unknown>) =>
  !isHidden || filters.include_hidden === "1";

/** What can be done with a comment, which its account decides, and the dialogs for that. */
export function useCommentActions(brandId: string, accounts: readonly SocialAccount[]) {
  const { t } = useTranslation("socialComments");
  const path = commentsPath(brandId);
  const { t: story } = useTranslation("socialFanStory");
  const [fan, setFan] = useState<FanPreview>();
  // Holds the comment together with the mode, so one modal serves both public and private replies.
  // Undefined means closed.
  const [answered, setAnswered] = useState<{ comment: SocialComment; mode: "reply" | "privateReply" }>();
  const reply = useReply(brandId);
  const failure = t("toast.actionFailed");

  const toggle = useWrite({
    // `isHidden` is the state at the time of the click. It picks the endpoint and gives the
    // flipped value shown at once, so both always point the same way.
    write: ({ id, isHidden }: SocialComment, attempt) =>
      changeAtOnce(
        { path, id, change: (comment: SocialComment) => ({ ...comment, isHidden: !isHidden }), belongs: isShown },
        async () => void (await apiClient.post(`${path}/${id}/${isHidden ? "unhide" : "hide"}`, {}, attempt)),
      ),
    refreshes: { path },
    // Still the state before the write: true means the comment was hidden and has now been shown
    // again.
    success: (_, { isHidden }) => t(isHidden ? "toast.unhidden" : "toast.hidden"),
    failure,
  });
  const remove = useWrite({
    // A change to null stands for a comment that is gone, where `toggle` returns an altered copy.
    write: ({ id }: SocialComment, attempt) =>
      changeAtOnce(
        { path, id, change: (_comment: SocialComment) => null },
        async () => void (await apiClient.delete(`${path}/${id}`, attempt)),
      ),
    refreshes: { path },
    success: t("toast.deleted"),
    failure,
    confirm: {
      title: t("deleteConfirm.title"),
      message: t("deleteConfirm.description"),
      confirmLabel: t("deleteConfirm.confirm"),
      cancelLabel: t("deleteConfirm.keep"),
      tone: "danger",
    },
  });

  // Undefined if the account isn't in the list, in which case every action that needs a capability
  // is withheld.
  const capabilitiesOf = ({ accountId }: SocialComment) => accounts.find(({ id }) => id === accountId)?.capabilities;

  function buttonsOf(comment: SocialComment): RowAction<SocialComment>[] {
    const able = capabilitiesOf(comment);
    return [
      {
        type: "button",
        content: t("actions.reply"),
        isVisible: () => !!able?.comments,
        onClick: () => setAnswered({ comment, mode: "reply" }),
      },
      {
        type: "button",
        content: t(comment.isHidden ? "actions.unhide" : "actions.hide"),
        buttonProps: { variant: "ghost", "data-confirms": true } as object,
        // Hiding and deleting hang on the same capability, as does `mayHide` below.
        isVisible: () => !!able?.commentModeration,
        onClick: () => toggle.start(comment),
      },
    ];
  }

  // Entries that don't apply are left in the array as falsy values instead of being filtered out
  // here.
  function menuOf(comment: SocialComment): Actions {
    const able = capabilitiesOf(comment);
    const { socialUserId, user, username } = comment;
    // A private reply needs three things: an account that can send one, no earlier message to this
    // comment, and a window that is still open. The window is measured when the menu is built.
    return [
      able?.privateReply &&
        !wasMessaged(comment) &&
        dmWindowDaysLeft(comment) > 0 && {
          label: t("actions.privateReplyCompact"),
          onClick: () => setAnswered({ comment, mode: "privateReply" }),
        },
      !!socialUserId && {
        label: story("viewFor", { fan: fanNameOf(comment, t) }),
        // The order of the spread matters: the profile's username replaces the comment's. Without
        // a profile, the username and the id are all the drawer starts with.
        onClick: () => setFan({ username, ...user, socialUserId }),
      },
      able?.commentModeration && {
        label: t("actions.delete"),
        variant: "danger",
        // Only asks at first; the confirmation is `remove.dialog`, rendered in `dialogs`.
        onClick: () => remove.start(comment),
      },
    ];
  }

  const dialogs = (
    <>
      {remove.dialog}
      {fan && <FanStoryDrawer brandId={brandId} fan={fan} onClose={() => setFan(undefined)} />}
      {answered && (
        <CommentReplyModal
          {...answered}
          onSubmit={(text) => reply({ mode: answered.mode, subjectId: answered.comment.id, text })}
          onClose={() => setAnswered(undefined)}
        />
      )}
    </>
  );
  return {
    buttonsOf,
    menuOf,
    dialogs,
    // Lets the caller test a comment by the same rule as the hide button.
    mayHide: (comment: SocialComment) => !!capabilitiesOf(comment)?.commentModeration,
  };
}
