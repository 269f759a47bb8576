/*
 * Shows one inbox conversation with its header, messages and reply form, next to a panel about the
 * fan. The outer component loads the thread and the fan's context separately, so the messages
 * don't depend on the context. Inside, the messages are polled every few seconds, and a new
 * message from the fan sets off a refresh of the reply window and the work items. Replies, hearts
 * and notes go through write hooks that share the same thread identifiers. The header looks up the
 * matching to-do item by itself and shows its actions as long as one is found.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { Form } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { MessageLog } from "@/messaging/MessageLog";
import { messagesFor, supportThreadQuery, type SupportMessage } from "@/messaging/support-thread";
import { SupportThreadBadges } from "@/messaging/SupportThreadBadges";
import { useIsKsStaff } from "@/messaging/use-messaging-access";
import { FocusedItemUnavailable } from "../frame/focused-item";
import { socialAccountOptionLabel, useSocialAccounts } from "../accounts/social-accounts";
import { useChangeWorkItem } from "../work/useChangeWorkItem";
import { useWorkItemActions } from "../work/useWorkItemActions";
import { WorkItemPerson } from "../work/work-item-cells";
import { workItemsPath, workItemsQuery, type WorkItem } from "../work/work-items";
import { FanPanel } from "./FanPanel";
import { fanContextQuery, inboxThreadQuery, suggestionIn, windowStatePath, windowStateQuery } from "./inbox";
import type { PresenceViewer, SocialInboxThread } from "./inbox";
import { useAddInboxNote, useReactToThread, useReplyToThread } from "./inbox-writes";
import { InboxMessageBubble, SuggestedReplyCard } from "./InboxMessage";
import { InboxNoteDialog } from "./InboxNoteDialog";
import { PresenceLine } from "./PresenceLine";
import { ReplyBox } from "./ReplyBox";

/**
 * Pause in milliseconds between two polls of the messages.
 */
const REFRESH_MS = 5000;

/**
 * `viewers` and `onTyping` are only passed through: they go to the presence line and the reply box
 * by way of the rest props.
 */
interface InboxConversationProps {
  brandId: string;
  threadId: string;
  viewers: PresenceViewer[] | undefined;
  onTyping: (isTyping: boolean) => void;
  onBack: () => void;
}

/** One conversation with a fan: its messages, the answer, and who the fan is. */
export function InboxConversation({ brandId, threadId, onBack, ...rest }: InboxConversationProps) {
  const { t } = useTranslation("socialInbox");
  // The two queries run side by side. The context has its own `LoadState` in the second column, so
  // while it loads or fails the conversation can still be read and answered.
  const thread = useQuery(inboxThreadQuery(brandId, threadId));
  const context = useQuery(fanContextQuery(brandId, threadId));
  // A thread that is forbidden or gone gets a view with a way back. Other failures fall through to
  // `LoadState`. The `?? 0` covers both no error and an error without a status, as 0 is in neither
  // case in the list.
  if ([403, 404].includes(failureStatus(thread.error) ?? 0))
    return (
      <SurfaceCard>
        <FocusedItemUnavailable onBack={onBack} />
      </SurfaceCard>
    );
  return (
    <LoadState of={thread} failedTitle={t("errors.loadFailed")}>
      {(shown) => (
        <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:@min-[720px]:grid-cols-[minmax(0,1fr)_16rem]">
          <Conversation brandId={brandId} thread={shown} {...rest} />
          <LoadState of={context} failedTitle={t("errors.fanFailed")} loading={<LoadingPanel rows={3} />}>
            {(fan) => <FanPanel brandId={brandId} context={fan} />}
          </LoadState>
        </div>
      )}
    </LoadState>
  );
}

/**
 * Takes the shared props from the outer interface so that the two can't drift apart; the thread is
 * here already loaded.
 */
interface ConversationProps extends Pick<InboxConversationProps, "brandId" | "viewers" | "onTyping"> {
  thread: SocialInboxThread;
}

function Conversation({ brandId, thread, viewers, onTyping }: ConversationProps) {
  const { t } = useTranslation("socialInbox");
  const { t: social } = useTranslation("social");
  const isKsStaff = useIsKsStaff();
  const reply = useReplyToThread(brandId);
  const react = useReactToThread(brandId);
  const addNote = useAddInboxNote(brandId);
  const [isNoting, setNoting] = useState(false);
  /** For a network that doesn't tell whether a message has a heart. */
  const [reacted, setReacted] = useState<{ messageId: number; hasHeart: boolean }>();
  // Polling stops while a reply or a note is being sent, since `refetchInterval` then becomes
  // false, and starts again once both are settled. A poll in the middle of a write could bring
  // back the list from before it.
  const detail = useQuery({
    ...supportThreadQuery(brandId, thread.id),
    refetchInterval: !reply.isPending && !addNote.isPending && REFRESH_MS,
  });
  // The name hides the browser's global `window` in this component. Here it is the state of the
  // reply window, undefined until loaded.
  const { data: window } = useQuery(windowStateQuery(brandId, thread));
  // A fan who writes again waits for somebody again, can be answered again, and has no heart for that message yet.
  const lastWord = detail.data?.messages.findLast(({ role }) => role === "visitor")?.id;
  // A ref and not state, because remembering the id must not cause another render.
  const knownWord = useRef(lastWord);
  // The first id to arrive is just remembered, as the ref is still empty then. Going from 5 to 7
  // refreshes; a poll that brings 5 again doesn't even run the effect.
  useEffect(() => {
    if (knownWord.current && knownWord.current !== lastWord)
      void refresh({ path: [windowStatePath(brandId), workItemsPath(brandId)] });
    // Must come after the comparison, or the old and new ids would always be equal and nothing
    // would be refreshed.
    knownWord.current = lastWord;
  }, [lastWord, brandId]);
  // Undefined while the accounts load or if the thread's account isn't among them. The reply box
  // then gets an empty label, and no heart is offered.
  const account = useSocialAccounts(brandId).data?.find((each) => each.id === thread.accountId);
  const fan = thread.contactName || t("unknownFan");
  const { id, accountId, recipientExternalId } = thread;
  // What the reply and the reaction both send to say which conversation, account and recipient
  // they mean.
  const parties = { id, accountId, recipientExternalId };

  // Offers a heart for the fan's latest message alone, and only while the window is open and the
  // account can react. The message is compared by identity, so both arguments must come from the
  // same array.
  function reactionTo(message: SupportMessage, messages: SupportMessage[]) {
    const last = messages.findLast(({ role }) => role === "visitor");
    if (message !== last || !window?.isOpen || !account?.capabilities.dmReactions) return null;
    // The network's own answer counts first, and a false from it counts too, because `??` passes
    // over just null and undefined. Otherwise the last reaction made here is used, if it was to
    // this message. True means that there is a heart, so pressing takes it away.
    const remove = window.hasReaction ?? (reacted?.messageId === message.id && reacted.hasHeart);
    // The local heart changes only after the request has succeeded. With `remove` true it is
    // stored as `hasHeart: false`, so the next press adds one again. A rejection is caught here
    // and leaves the heart as it was.
    return (
      <Button
        variant="ghost"
        size="xs"
        fitContent
        data-confirms
        aria-pressed={remove}
        isLoading={react.isPending}
        onClick={() =>
          void react({ thread: parties, remove }).then(
            () => setReacted({ messageId: message.id, hasHeart: !remove }),
            () => {},
          )
        }
      >
        <span aria-hidden>{remove ? "❤" : "♡"}</span> {t(remove ? "reaction.remove" : "reaction.add")}
      </Button>
    );
  }

  // The form encloses the messages as well as the reply box, because the suggested replies among
  // them are disabled while it submits. The draft's name contains the thread id, which keeps an
  // unfinished answer with its own conversation. The text is trimmed on sending, not while typing.
  return (
    <SurfaceCard as="section" aria-labelledby="inbox-fan" className="tw:flex tw:flex-col tw:gap-3">
      <ConversationHeader brandId={brandId} thread={thread} fan={fan} onNote={() => setNoting(true)} />
      <Form
        initialValues={{ text: "" }}
        draftName={`reply ${thread.id}`}
        clearsOnSubmit
        onSubmit={({ text }) => reply({ thread: parties, text: text.trim() })}
        className="tw:gap-3"
      >
        {({ isSubmitting }) => (
          <>
            <LoadState of={detail} failedTitle={t("errors.loadFailed")}>
              {(shown) => {
                // Which messages are shown depends on whether the reader is KS staff. The log, the
                // hearts and the waiting time all use this one list, so they agree on what the
                // last message is.
                const messages = messagesFor(shown, isKsStaff);
                return (
                  <>
                    <MessageLog count={messages.length} className="tw:xl:h-auto">
                      {messages.map((message) => {
                        // A message that carries a suggestion becomes a card in place of a bubble.
                        // The card is disabled when the window is known to be closed, but not
                        // while its state is still loading, which is why it is compared with
                        // false.
                        const suggestion = suggestionIn(message);
                        return suggestion ? (
                          <SuggestedReplyCard
                            key={message.id}
                            text={suggestion}
                            disabled={isSubmitting || window?.isOpen === false}
                          />
                        ) : (
                          <InboxMessageBubble key={message.id} message={message}>
                            {reactionTo(message, messages)}
                          </InboxMessageBubble>
                        );
                      })}
                    </MessageLog>
                    <ReplyWait messages={messages} />
                  </>
                );
              }}
            </LoadState>
            <PresenceLine viewers={viewers} />
            <ReplyBox
              fan={fan}
              account={account ? socialAccountOptionLabel(account, social) : ""}
              window={window}
              onTyping={onTyping}
            />
          </>
        )}
      </Form>
      {isNoting && (
        <InboxNoteDialog
          fanLabel={fan}
          onSave={(content) => addNote({ threadId: id, content })}
          onClose={() => setNoting(false)}
        />
      )}
    </SurfaceCard>
  );
}

/** For how long the fan has been waiting. */
function ReplyWait({ messages }: { messages: SupportMessage[] }) {
  // Finds the first public message from the fan after the team's last public one, so the wait
  // counts from there and not from the fan's latest message.
  const { t } = useTranslation("socialInbox");
  const format = useFormat();
  // Internal notes are left out, so a note among colleagues doesn't count as an answer.
  const spoken = messages.filter(({ visibility }) => visibility === "public");
  // For visitor, team, visitor, visitor this is 1, and the wait starts at index 2. If nobody has
  // answered it is -1, which leads to index 0, the fan's first message.
  const answered = spoken.findLastIndex(({ role }) => role !== "visitor");
  // If the team spoke last, or there are no messages, the index lies past the end and gives
  // undefined, so no line is shown.
  const waitsSince = spoken[answered + 1]?.createdAt;
  if (!waitsSince) return null;
  return <p className="tw:text-sm tw:text-caution">{t("replyWait", { time: format.moment(waitsSince) })}</p>;
}

/**
 * `fan` is the name already resolved by the conversation, with its fallback, so the header and the
 * dialogs call the fan the same.
 */
interface ConversationHeaderProps {
  brandId: string;
  thread: SocialInboxThread;
  fan: string;
  onNote: () => void;
}

/** Whose conversation it is, and who of the team looks after it. */
function ConversationHeader({ brandId, thread, fan, onNote }: ConversationHeaderProps) {
  const { t } = useTranslation("socialInbox", { keyPrefix: "header" });
  const { t: work } = useTranslation("socialWork", { keyPrefix: "actions" });
  const mayOpenSupport = useMay("brand.supportInbox");
  // Supplies both the menu entries for a work item and the dialogs they open. `actions.dialogs`
  // has to stay rendered in the header, or those entries would have nowhere to show theirs.
  const actions = useWorkItemActions(brandId);
  const change = useChangeWorkItem(brandId);
  // Undefined while loading, without the permission, or if nothing is open for this thread. The
  // assigned person, the done button and the work entries of the menu then all disappear, while
  // the note entry stays.
  const item = useConversationWork(brandId, thread);
  return (
    <header className="tw:flex tw:items-start tw:gap-2">
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1">
        <h2 id="inbox-fan" className="tw:text-lg tw:font-semibold tw:wrap-anywhere">
          {fan}
        </h2>
        <SupportThreadBadges thread={thread} />
        {item && (
          <div className="tw:text-sm">
            <WorkItemPerson item={item} />
          </div>
        )}
      </div>
      {item?.availableActions.includes("mark_done") && (
        <Button
          data-confirms
          variant="tertiary"
          size="sm"
          fitContent
          isLoading={change.isPending}
          onClick={() => change.start({ action: "done", item })}
        >
          {work("markDone")}
        </Button>
      )}
      <RowMenu
        name={fan}
        actions={[
          { label: t("addNote"), onClick: onNote },
          ...(item ? actions.menuOf(item) : []),
          mayOpenSupport && { label: t("openSupport"), to: `/brand/${brandId}/support-inbox/${thread.id}` },
        ]}
      />
      {actions.dialogs}
    </header>
  );
}

/** What the to-do list says of the conversation, while it waits for somebody. */
function useConversationWork(brandId: string, thread: SocialInboxThread) {
  // Shares the key of the work items, so the refresh after a fan's new message can reach this
  // lookup as well.
  const source = workItemsQuery(brandId);
  // Narrows the search to open direct-message items of the thread's account, which keeps the
  // number of pages to go through small. The account id is sent as text.
  const filters = { kind: "dm", status: "open", account_id: String(thread.accountId) };
  // The thread's id is a string, so the item's id is turned into one before the strict comparison.
  // An item without a thread gives "null" or "undefined" and doesn't match.
  const isAboutThread = ({ supportThreadId }: WorkItem) => String(supportThreadId) === thread.id;
  const { data } = useQuery({
    queryKey: [...source.key, "conversations", { filters }],
    async queryFn({ signal }) {
      // Pages are read one after another until one holds the thread's item or none is left. An
      // item on the third page takes three requests. `page` stays 1 throughout, as the cursor is
      // what moves the reading on, and it is needed only while `hasMore` is true.
      let page = await source.fetchPage({ page: 1, pageSize: 100, filters }, signal);
      while (page.hasMore && !page.rows.some(isAboutThread))
        page = await source.fetchPage({ page: 1, pageSize: 100, cursor: page.nextCursor!, filters }, signal);
      return page;
    },
    enabled: useMay("brand.social.work") && !!thread.accountId,
  });
  // Only the page last read is kept, which is the one with the match if there was any, so the same
  // test finds it again here.
  return data?.rows.find(isAboutThread);
}
