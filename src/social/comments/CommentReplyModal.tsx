/*
 * Asks for the text of a reply to one comment, public or private, in a form dialog that quotes the
 * comment above the field. The mode picks the wording and the rule for when the text can be sent;
 * the sending itself is left to `onSubmit`, which gets the text without outer spaces.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { canSendReply, type ReplyMode } from "./replies";
import { ReplyField } from "./ReplyField";
import type { SocialComment } from "./comments";

interface CommentReplyModalProps {
  comment: SocialComment;
  /**
   * With replies to mentions excluded, two modes remain, so everything that isn't private can be
   * worded as a public reply.
   */
  mode: Exclude<ReplyMode, "mentionReply">;
  onSubmit: (text: string) => Promise<unknown>;
  onClose: () => void;
}

export function CommentReplyModal({ comment, mode, onSubmit, onClose }: CommentReplyModalProps) {
  const { t } = useTranslation("socialComments");
  const isPrivate = mode === "privateReply";
  // Serves as heading, field label and part of the draft's name. Together with the comment's id it
  // gives a public and a private reply to the same comment separate drafts.
  const title = t(isPrivate ? "replyModal.privateTitle" : "replyModal.replyTitle");
  return (
    <FormDialog
      title={title}
      draftName={`${title} ${comment.id}`}
      submitLabel={t(isPrivate ? "replyModal.sendPrivate" : "replyModal.sendReply")}
      initialValues={{ text: "" }}
      isSubmitDisabled={({ text }) => !canSendReply(mode, text)}
      onSubmit={({ text }) => onSubmit(text.trim())}
      onClose={onClose}
    >
      <blockquote className="tw:border-l-2 tw:border-line-strong tw:pl-3 tw:wrap-anywhere tw:whitespace-pre-line tw:text-ink-soft">
        {comment.username ? `@${comment.username}` : t("unknownFan")} · {comment.text}
      </blockquote>
      <ReplyField
        mode={mode}
        label={title}
        placeholder={t(isPrivate ? "replyModal.privatePlaceholder" : "replyModal.replyPlaceholder")}
        privateHint={t("replyModal.privateHint")}
        rows={4}
      />
    </FormDialog>
  );
}
