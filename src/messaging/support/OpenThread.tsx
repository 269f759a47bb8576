/*
 * Shows one support thread with its conversation, composer, contact details and actions. The
 * thread is read again on a timer, and the loaded detail decides which actions are offered. Status
 * changes go through a single shared write that takes the action's name, while notes and the
 * export each have a write of their own. Messages are filtered by the reader's role before they
 * reach the conversation.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { messagesFor, supportThreadQuery, type SupportThreadDetail } from "../support-thread";
import { useAddSupportNote, useExportSupportThread, useThreadAction, type ThreadAction } from "./support-service";
import { SupportComposer } from "./SupportComposer";
import { SupportContactPanel, SupportSummaryCard } from "./SupportContactPanel";
import { SupportConversation } from "./SupportConversation";
import { SupportThreadBadges } from "../SupportThreadBadges";

const THREAD_REFRESH_MS = 10_000;

interface Props {
  brandId: string;
  threadId: string;
  isKsStaff: boolean;
  /** Where a narrow screen goes back to. */
  listAddress: string;
}

/**
 * The subject heading has a fixed id that labels the section, so a page should hold one of these
 * at a time.
 */
export function OpenThread({ brandId, threadId, isKsStaff, listAddress }: Props) {
  const { t } = useTranslation("supportInbox");
  const addNote = useAddSupportNote(brandId, threadId);
  const act = useThreadAction(brandId, threadId);
  const download = useExportSupportThread(brandId, isKsStaff);
  // The timer is off while a note is being sent. Otherwise a timed read that began before the note
  // was stored could bring back a conversation without it.
  const thread = useQuery({
    ...supportThreadQuery(brandId, threadId),
    refetchInterval: !addNote.isPending && THREAD_REFRESH_MS,
  });
  // Left undefined without the right to the social inbox. The composer then shows a different hint
  // and no link.
  const socialReplyHref = useMay("brand.social.inbox")
    ? `/brand/${brandId}/social/inbox?thread_id=${threadId}`
    : undefined;

  // Menu entries and buttons start the same write and take their labels from the action's name, so
  // a new action needs a text under "actions" as well.
  const entry = (action: ThreadAction) => ({ label: t(`actions.${action}`), onClick: () => act.start(action) });
  // All buttons share one write, so each compares the pending input with its own action. While
  // "reopen" runs, the button for "resumeNotifications" shows no loading state.
  const button = (action: ThreadAction) => (
    <Button
      data-confirms
      variant="tertiary"
      size="sm"
      fitContent
      isLoading={act.pendingInput === action}
      onClick={() => act.start(action)}
    >
      {t(`actions.${action}`)}
    </Button>
  );
  // Entries that don't apply are left in the list as false. An open email thread assigned to the
  // brand offers markPending, handOver and the export. A resolved "brand_support" thread offers
  // just the export, since that channel is never handed over or taken back. Resolving and
  // reopening are not here because they have their own button in the header.
  const menuOf = (detail: SupportThreadDetail) => [
    (detail.status === "open" || detail.status === "reopened") && entry("markPending"),
    detail.channel !== "brand_support" && entry(detail.assignedTo === "brand" ? "handOver" : "takeBack"),
    { label: t("actions.export"), disabled: download.isPending, onClick: () => download.start(detail) },
  ];

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <Link to={listAddress} className="tw:link tw:flex tw:items-center tw:gap-1 tw:self-start tw:xl:hidden">
        <Icon name="chevron-left" />
        {t("conversation.back")}
      </Link>
      <LoadState of={thread} failedTitle={t("conversation.loadFailed")}>
        {(detail) => (
          <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:@min-[720px]:grid-cols-[minmax(0,1fr)_15rem]">
            <SurfaceCard as="section" aria-labelledby="support-subject" className="tw:flex tw:flex-col tw:gap-3">
              <header className="tw:flex tw:items-start tw:gap-2">
                <div className="tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-start tw:gap-2">
                  <div className="tw:flex tw:min-w-0 tw:grow tw:basis-32 tw:flex-col tw:gap-1">
                    <h2 id="support-subject" className="tw:text-lg tw:font-semibold tw:wrap-anywhere">
                      {detail.subject.trim() || t("conversation.label")}
                    </h2>
                    <SupportThreadBadges thread={detail} />
                  </div>
                  {button(detail.status === "resolved" ? "reopen" : "markResolved")}
                </div>
                <RowMenu name={t("conversation.label")} actions={menuOf(detail)} />
              </header>
              {detail.notificationsPaused && (
                <Callout role="alert" iconName="warning">
                  <p>{t("conversation.emailsPaused")}</p>
                  {button("resumeNotifications")}
                </Callout>
              )}
              <SupportConversation messages={messagesFor(detail, isKsStaff)} contactEmail={detail.contactEmail} />
              <SupportComposer channel={detail.channel} {...{ isKsStaff, socialReplyHref }} onSubmit={addNote} />
            </SurfaceCard>
            <div className="tw:flex tw:flex-col tw:gap-4">
              {detail.summary && <SupportSummaryCard text={detail.summary} />}
              <SupportContactPanel detail={detail} />
            </div>
          </div>
        )}
      </LoadState>
    </div>
  );
}
