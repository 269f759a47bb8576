/*
 * Shows one vendor conversation as a list item: a summary that can be pressed, and below it, while
 * open, the details and what can be done next. The summary, the quote and the draft are taken from
 * the thread that the caller passes in, while the messages are read separately once the thread is
 * opened. Actions go through `useVendorActions`, either from the buttons directly or by way of the
 * email dialog. What is offered depends on the user's permissions, on whether the thread has ended
 * and on whether the workspace is live.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { recordQuery } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Caret } from "@/kit/icons/Caret";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { mailTo } from "@/kit/values/email-address";
import { toWebAddress } from "@/kit/values/web-address";
import { EventOffNotice } from "../EventOffNotice";
import { useWorkspace } from "../useWorkspace";
import { vendorThreads, type VendorThread } from "./vendor-threads";
import { EmailVendorDialog } from "./EmailVendorDialog";
import { VENDOR_LANES } from "./lanes";
import { useVendorActions } from "./useVendorActions";
import { useCategoryName } from "./useCategoryName";

interface VendorThreadRowProps {
  thread: VendorThread;
  /**
   * Held by the caller. The row itself only reports that it was pressed, so nothing opens unless
   * the caller answers `onToggle` with a new value.
   */
  isOpen: boolean;
  onToggle: () => void;
}

export function VendorThreadRow({ thread, isOpen, onToggle }: VendorThreadRowProps) {
  const format = useFormat();
  const categoryName = useCategoryName();
  const { vendorName, vendorCategory, status, quote, lastMessageAt } = thread;
  // The details are mounted only while the row is open. Closing it therefore drops a half-open
  // email dialog, and opening it again mounts a new query observer, which is what makes the
  // refetch on mount happen at each opening.
  return (
    <li>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={onToggle}
        className="tw:-mx-2 tw:flex tw:w-[calc(100%+16px)] tw:items-center tw:gap-3 tw:rounded-control tw:px-2 tw:py-3 tw:text-left tw:hover:bg-hover"
      >
        <Caret isOpen={isOpen} />
        <span className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-1.5">
          <span className="tw:min-w-0 tw:grow tw:basis-40">
            <NotedCell notes={[categoryName(vendorCategory), format.relative(lastMessageAt)]}>
              <span className="tw:font-medium">{vendorName}</span>
            </NotedCell>
          </span>
          {quote && (
            <span className="tw:font-medium tw:tabular-nums">{format.money(quote.amountCents, quote.currency)}</span>
          )}
          <StatusBadge
            status={status}
            texts="eventManagement:vendorThreads.status"
            exceptions={{ awaiting_vendor: "orin", lost: "silver" }}
          />
        </span>
      </button>
      {isOpen && <OpenThread thread={thread} />}
    </li>
  );
}

function OpenThread({ thread }: { thread: VendorThread }) {
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  const { eventId, canManage, isLive, permissions } = useWorkspace();
  // Used in two ways: the buttons call `act.start`, while the email dialog calls `act` itself and
  // gets its result back. `act.dialog` has to stay in the markup below, or the question before
  // accepting or declining would have no place to appear.
  const act = useVendorActions(thread);
  const [isWriting, setWriting] = useState(false);
  // Reads the single thread, with the same record type as the list, because messages come with an
  // opened thread. It stays disabled in the demonstration and for users who may not view finance.
  // In the demonstration `LoadState` is given the row's own thread as data instead, so messages
  // added there by `actHere` still show.
  const opened = useQuery({
    ...recordQuery({ path: `event/${eventId}/vendor-threads/${thread.id}`, of: vendorThreads.of }),
    // Each time that the thread is opened.
    refetchOnMount: "always",
    meta: { follows: [vendorThreads.kind] },
    enabled: isLive && permissions.canViewFinance,
  });
  // These come from the row's thread and not from `opened`. The version sent with accepting or
  // declining thus belongs to the quote and draft on the screen. Taking it from a fresher read
  // would let a change pass that the user hasn't seen here.
  const { quote, draft, requestSummary, vendorEmail, version } = thread;
  // True for confirmed, declined and lost. It hides the action buttons and the notice about the
  // event, while the quote and the messages can still be read.
  const isSettled = VENDOR_LANES.closed(thread);
  const website = toWebAddress(thread.websiteUrl);
  // Used only by the button that sends the draft as it is, which needs a draft and a workspace
  // that isn't live. No version goes with it, as `actHere` compares none. The email dialog hands
  // over its own letter and the version it has seen.
  const letter = { vendorEmail: vendorEmail ?? "", subject: draft?.subject ?? "", body: draft?.body ?? "" };

  return (
    <div className="tw:flex tw:flex-col tw:gap-4 tw:pb-4 tw:md:pl-7">
      {!isSettled && <EventOffNotice />}
      <div className="tw:text-sm">
        <p className="tw:wrap-anywhere tw:whitespace-pre-line">{t("production.asked", { request: requestSummary })}</p>
        <p className="tw:mt-1 tw:flex tw:flex-wrap tw:gap-x-4">
          {vendorEmail && <a href={mailTo(vendorEmail)}>{vendorEmail}</a>}
          {website && (
            <a href={website} target="_blank" rel="noopener noreferrer">
              {t("production.website")}
            </a>
          )}
        </p>
      </div>
      {quote && (
        <Callout iconName="tick-circle">
          <span>
            <b className="tw:font-semibold">{format.money(quote.amountCents, quote.currency)}</b>{" "}
            {t("production.quoted", { time: format.relative(quote.receivedAt) })}
          </span>
          {quote.summary}
        </Callout>
      )}
      {/* The vendors' answers name their prices. */}
      {permissions.canViewFinance && (
        <LoadState of={isLive ? opened : { ...opened, data: thread }} isEmpty={() => false}>
          {({ messages }) =>
            messages.length > 0 && (
              <ol aria-label={t("production.messages")} className="tw:flex tw:flex-col tw:gap-3">
                {messages.map(({ id, fromName, sentAt, body }) => (
                  <li key={id} className="tw:border-l-2 tw:border-line tw:pl-3 tw:text-sm">
                    <span className="tw:font-medium">{fromName}</span>{" "}
                    <span className="tw:text-xs tw:text-ink-faint">{format.moment(sentAt)}</span>
                    <p className="tw:wrap-anywhere tw:whitespace-pre-line">{body}</p>
                  </li>
                ))}
              </ol>
            )
          }
        </LoadState>
      )}
      {draft && (
        <section className="tw:rounded-control tw:bg-sunken tw:p-3 tw:text-sm">
          <h4 className="tw:text-xs tw:font-medium tw:text-ink-soft">{t("production.draft")}</h4>
          <p className="tw:mt-1 tw:font-medium">{draft.subject}</p>
          <p className="tw:mt-1 tw:wrap-anywhere tw:whitespace-pre-line">{draft.body}</p>
        </section>
      )}
      {canManage && !isSettled && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {quote && (
            <Button
              size="sm"
              variant="tertiary"
              isLoading={act.pendingInput?.action === "confirm"}
              onClick={() => act.start({ action: "confirm", version })}
            >
              {t("production.confirm.label")}
            </Button>
          )}
          {draft && !isLive && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              onClick={() => act.start({ action: "escalate", letter })}
            >
              {t("vendorThreads.sendDraft")}
            </Button>
          )}
          <Button size="sm" variant="tertiary" onClick={() => setWriting(true)}>
            {t("vendorThreads.emailVendor")}
          </Button>
          <Button
            size="sm"
            variant="tertiary"
            isLoading={act.pendingInput?.action === "decline"}
            onClick={() => act.start({ action: "decline", version })}
          >
            {t("production.decline.label")}
          </Button>
        </div>
      )}
      {isWriting && (
        <EmailVendorDialog
          thread={thread}
          onSend={(written, seen) => act({ action: "escalate", letter: written, version: seen })}
          onClose={() => setWriting(false)}
        />
      )}
      {act.dialog}
    </div>
  );
}
