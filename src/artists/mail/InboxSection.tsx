/*
 * Splits the event's email threads into spam and the rest and shows one of the two lists, newest
 * first, beside the conversation opened from it. Which thread is open is up to `ListAndOpened`;
 * the spam switch and the connections dialog are state of the section. The brand's mailbox
 * connections are a query of their own, and they decide the subtitle, the empty states and whether
 * the connections can be opened. Apart from what is on screen, analyzed threads are handed on for
 * follow-up suggestions.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isAccessDeniedError } from "@/kernel/api/failures";
import { ThreadList } from "@/messaging/ThreadList";
import { Badge } from "@/kit/badges/Badge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { comma } from "@/kit/values/sentences";
import { inboxWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { emailThreads, type EmEmailThread } from "@/workspace/conversations";
import { useSuggestedFollowUps } from "@/workspace/task-suggestions";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { MailboxConnectionsModal } from "../MailboxConnectionsModal";
import { EmailConversation } from "./EmailConversation";
import { HandlingBadge } from "./HandlingBadge";
import { ListAndOpened } from "./ListAndOpened";
import { connectionStatus, mailboxConnectionsQuery, mailboxName } from "./mailbox-connections";

const { anchors } = inboxWalkthrough;

/** The email about this event, as Orin has filed it. */
export function InboxSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "inbox" });
  // A second set of texts, for the empty state that tells of a missing mailbox.
  const { t: words } = useTranslation("eventManagement", { keyPrefix: "connections" });
  const { brandId, isLive, permissions } = useWorkspace();
  const threads = useCollection(emailThreads);
  // `connections` stays undefined while loading and after a failure, which is kept apart from an
  // empty list: only a list of length 0 leads to the "no mailbox" text below.
  const { data: connections, error } = useQuery(mailboxConnectionsQuery(brandId));
  const [isSpamShown, setSpamShown] = useState(false);
  const [isConnectionsOpen, setConnectionsOpen] = useState(false);
  // Waits for a first thread, as the list it points at isn't drawn without rows. Spam counts here
  // too.
  useWalkthrough(inboxWalkthrough, { enabled: threads.rows.length > 0 });
  // Goes by all rows and not by `shown`, so switching to spam doesn't change what is handed over.
  // A thread joins once it has its `analyzedAt`.
  useSuggestedFollowUps(
    "email_thread",
    threads.rows.filter(({ analyzedAt, isSpam }) => analyzedAt && !isSpam),
  );

  const read = connections
    ?.filter((each) => connectionStatus(each) === "active")
    .flatMap((each) => mailboxName(each) ?? []);
  // Without an active, named mailbox this is an empty text or undefined. Both are falsy, so the
  // subtitle and the description that would name the mailboxes are left out.
  const mailboxes = read?.join(comma());
  const spam = threads.rows.filter(({ isSpam }) => isSpam);
  // `toSorted` copies, so the collection's own rows keep their order. The times are compared as
  // text, which is their order in time only as long as they are all written in the same format and
  // zone.
  const shown = (isSpamShown ? spam : threads.rows.filter(({ isSpam }) => !isSpam)).toSorted((one, other) =>
    other.lastMessageAt.localeCompare(one.lastMessageAt),
  );
  // The order of the cases matters: an empty spam list says so even where no mailbox is connected,
  // and the last case also covers connections that are still loading or were refused.
  const empty = isSpamShown ? (
    <EmptyState iconName="ban" title={t("noSpamTitle")} description={t("noSpamBody")} />
  ) : connections?.length === 0 ? (
    <EmptyState iconName="send" title={t("noMailboxTitle")} description={words("noMailbox")} />
  ) : (
    <EmptyState iconName="send" title={t("emptyTitle")} description={mailboxes && t("emptyBody", { mailboxes })} />
  );

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={mailboxes && t("readingFrom", { mailboxes })}
      secondaryActions={[
        (spam.length > 0 || isSpamShown) && {
          label: isSpamShown ? t("hideSpam") : t("showSpam", { count: spam.length }),
          // The action stays while spam is shown, even at a count of 0. Otherwise moving the last
          // spam thread back would leave no way to the other list.
          onClick: () => setSpamShown(!isSpamShown),
        },
        // Who works on this event alone may not see the brand's mailboxes.
        !isAccessDeniedError(error) &&
          (isLive || permissions.canConfigureOrin) && {
            label: t("connections"),
            onClick: () => setConnectionsOpen(true),
          },
      ]}
    >
      <LoadState of={threads} failedTitle={t("loadFailedTitle")} empty={empty} isEmpty={() => !shown.length}>
        {() => (
          <ListAndOpened
            rows={shown}
            name="thread"
            label={t("listLabel")}
            walkthroughId={anchors.threads}
            list={(openId, open) => (
              <ThreadList
                threads={shown.map((thread) => ({
                  id: thread.id,
                  thread,
                  summary: thread.subjectLine || t("noSubject"),
                  reason: "",
                  subject: "",
                  lastActivityAt: thread.lastMessageAt,
                }))}
                openId={openId}
                onOpen={({ id }) => open(id)}
                nameOf={({ thread }) => senderOf(thread)}
                notesOf={({ thread }) => <ThreadNotes thread={thread} />}
              />
            )}
          >
            {(thread) => <EmailConversation thread={thread} mayAct={permissions.canSendInboxReplies} />}
          </ListAndOpened>
        )}
      </LoadState>
      {isConnectionsOpen && <MailboxConnectionsModal mode="mailbox" onClose={() => setConnectionsOpen(false)} />}
    </DashboardSectionShell>
  );
}

const senderOf = ({ participants: [first] }: EmEmailThread) => first?.name || first?.email || "—";

/**
 * The handling badge and the priority badge exclude each other, since one needs "replied" or
 * "handled" and the other "open". With no badge at all the span is empty and `empty:hidden` takes
 * it out of the layout. A classification without a text is shown as it came.
 */
function ThreadNotes({ thread }: { thread: EmEmailThread }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "inbox" });
  const { classification, priority, handlingStatus } = thread;
  // Priority counts only while the thread is open: an urgent one that has been replied to shows no
  // priority, and neither does an open one below "high".
  const isPressing = handlingStatus === "open" && (priority === "urgent" || priority === "high");
  return (
    <span className="tw:flex tw:flex-wrap tw:gap-1.5 tw:empty:hidden">
      <HandlingBadge thread={thread} />
      {isPressing && (
        <Badge size="small" variant={priority === "urgent" ? "danger" : "pending"} text={t(`priority.${priority}`)} />
      )}
      {classification && (
        <Badge size="small" text={t(`classification.${classification}`, { defaultValue: classification })} />
      )}
    </span>
  );
}
