/*
 * Draws one entry of the activity feed and lets the user answer it on the spot. The item's type,
 * its subject and the abilities of its account decide which answer buttons appear. Pressing one
 * sets the mode, which swaps the buttons for a composer; a successful send or a cancel clears it
 * again. Messages aren't answered here but through a link to their inbox thread.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { camelCase } from "@/kit/values/camel-case";
import type { ActivityItem } from "./activity-feed";
import { fanName } from "../fans/fan-name";
import { PostLine } from "../posts/PostLine";
import { dmWindowDaysLeft, useReply, type ReplyMode } from "../comments/replies";
import type { SocialAccount } from "../accounts/social-accounts";
import { ActivityReplyComposer } from "./ActivityReplyComposer";

/** The ways in which an item can be answered here. */
function modesFor({ type, subjectId, occurredAt }: ActivityItem, account: SocialAccount | undefined): ReplyMode[] {
  // Each answer is sent to a subject, so an item without one offers no buttons. `send` counts on
  // this when it takes `subjectId` for granted.
  if (!subjectId) return [];
  // Mentions can be answered whatever the account's capabilities say, even before the accounts
  // have loaded.
  if (type === "mention" || type === "story_mention") return ["mentionReply"];
  if (type !== "comment") return [];
  // A comment whose account isn't found gets no buttons, since both ways of answering depend on
  // that account's capabilities.
  const isDmWindowOpen = !!account?.capabilities.privateReply;
  // A comment can offer both answers, the public one first. The private one goes away when no days
  // are left of the window that is counted from the comment's own time.
  return [
    ...(account?.capabilities.comments ? (["reply"] as const) : []),
    ...(dmWindowDaysLeft({ commentedAt: occurredAt, isDmWindowOpen }) ? (["privateReply"] as const) : []),
  ];
}

interface ActivityEntryProps {
  brandId: string;
  item: ActivityItem;
  accounts: readonly SocialAccount[];
}

/** One thing that a fan did, with the answer to it. */
export function ActivityEntry({ brandId, item, accounts }: ActivityEntryProps) {
  const { t } = useTranslation("socialActivity");
  const format = useFormat();
  const mayOpenInbox = useMay("brand.social.inbox");
  const reply = useReply(brandId);
  // Undefined means that no composer is open.
  const [mode, setMode] = useState<ReplyMode>();
  const { id, fan, type, text, occurredAt, post, subjectId } = item;
  const name = fanName(fan, t("unknownFan"));
  // Undefined while the accounts load, or when the item's account was left out as unreadable.
  const account = accounts.find((each) => each.id === item.accountId);
  // Holds the thread's id rather than true, because the link below puts it in its address. Users
  // who may not open the inbox get no link.
  const thread = type === "message" && mayOpenInbox && subjectId;
  // Without a post the key ends in "undefined", which finds no text, so the general word for a
  // post is shown.
  const postType = t(`postTypes.${post?.type}`, { defaultValue: t("postTypes.post") });

  // Runs only from the composer, which is drawn only with a mode set, and `modesFor` offers modes
  // only for items with a subject; hence the two `!`.
  async function send(answer: string) {
    await reply({ mode: mode!, subjectId: subjectId!, text: answer });
    // Reached only when the reply went through. If it fails, the await throws, the mode stays and
    // the composer remains open with its text.
    setMode(undefined);
  }

  return (
    <li className="tw:flex tw:items-start tw:gap-3 tw:py-4 tw:first:pt-0 tw:last:pb-0">
      <InlineAvatar name={name} imageUrl={fan?.profilePictureUrl} size={32} ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1.5">
        <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <span className="tw:font-medium">{name}</span>
          <Badge size="small" text={t(`types.${camelCase(type)}`)} />
          {fan?.isNew && <Badge size="small" variant="orin" text={t("newFan")} />}
          {fan?.isCustomer && <Badge size="small" variant="success" text={t("customerFlag")} />}
          {fan?.isVerified && <Badge size="small" variant="tertiary" text={t("verified")} />}
          {typeof fan?.followerCount === "number" && (
            <span className="tw:text-sm tw:text-ink-soft">
              {t("followers", { value: format.number(fan.followerCount) })}
            </span>
          )}
          <time title={format.moment(occurredAt)} className="tw:text-sm tw:text-ink-soft tw:sm:ml-auto">
            {format.relative(occurredAt)}
          </time>
        </p>
        {text && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{text}</p>}
        <PostLine account={accounts.length > 1 ? account : undefined} post={post} fallback={postType} />
        {mode ? (
          <ActivityReplyComposer mode={mode} name={id} onSubmit={send} onCancel={() => setMode(undefined)} />
        ) : (
          <div className="tw:flex tw:gap-2 tw:empty:hidden">
            {modesFor(item, account).map((each) => (
              <Button key={each} variant="tertiary" size="xs" onClick={() => setMode(each)}>
                {t(each === "privateReply" ? "reply.message" : "reply.reply")}
              </Button>
            ))}
            {thread && (
              <Button as={Link} to={`/brand/${brandId}/social/inbox?thread_id=${thread}`} variant="tertiary" size="xs">
                {t("reply.reply")}
              </Button>
            )}
          </div>
        )}
      </div>
    </li>
  );
}
