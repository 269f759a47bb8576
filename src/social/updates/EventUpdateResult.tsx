/*
 * Tells what starting an update did and, where the drafts are to be checked on the spot, shows
 * them for review in the same dialog. The start response fills the dialog at first; once the
 * active-update query has answered with an update, that answer takes over, so the state of the
 * drafts moves on while the dialog stays open. The draft review reports unsaved edits into one
 * flag, and that flag puts a question before closing and mounts the guard on leaving the route.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Callout } from "@/kit/status/Callout";
import { holdersAddress } from "@/messaging/holders-address";
import { AssistantDraftReview } from "../assistant/AssistantDraftReview";
import { eventUpdateActiveQuery, type EventUpdateStart } from "./event-updates";

interface EventUpdateResultProps {
  brandId: string;
  eventId: string;
  start: EventUpdateStart;
  onClose: () => void;
}

/** What came of starting an update, with its drafts to check on the spot. */
export function EventUpdateResult({ brandId, eventId, start, onClose }: EventUpdateResultProps) {
  const { t } = useTranslation("socialEventUpdate", { keyPrefix: "result" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const question = useConfirm();
  const [hasUnsaved, setUnsaved] = useState(false);
  // The raw number lets the translation pick its plural form, and the formatted one is what the
  // sentence shows.
  const counted = (count: number) => ({ count, formatted: format.number(count) });

  const { data: current } = useQuery(eventUpdateActiveQuery(brandId, eventId));
  // Undefined means the query has no answer yet, and null that no update is in progress. A loose
  // check would announce the end while the query is still loading.
  const hasEnded = current === null;
  const { effects } = start;
  // Once the update has ended this falls back to the start response, whose drafts may be out of
  // date. That is why the readiness check and the line about drafts both ask for `!hasEnded` as
  // well.
  const { drafts, options, replyTemplate } = current ?? start.update;
  const isReady = !hasEnded && drafts.status === "ready";
  const isReviewedHere = isReady && options.draftDestination === "review_now";
  const draftsNews = {
    queued: t("draftsWriting"),
    ready: t("draftsReady", counted(drafts.suggestionIds.length)),
    no_accounts: t("draftsNoAccounts"),
    failed: t("draftsFailed"),
  }[drafts.status];
  // Each entry is a text or something falsy, which the list skips. With 5 paused, 0 not paused and
  // drafts queued, the paused line and the line about drafts being written remain. Without
  // `effects` neither line about pausing appears, whereas 0 paused gets a text of its own.
  const points = [
    effects && (effects.paused ? t("paused", counted(effects.paused)) : t("nonePaused")),
    !!effects?.notPaused && t("notPaused", counted(effects.notPaused)),
    !hasEnded && options.draftUpdatePosts && draftsNews,
    replyTemplate && t("reply", { name: replyTemplate.name }),
  ];

  async function close() {
    const request = {
      title: common("unsavedChangesTitle"),
      message: common("unsavedChangesMessage"),
      confirmLabel: common("leave"),
      cancelLabel: common("stay"),
    };
    // Without unsaved edits the dialog closes at once. Otherwise it closes only on a confirmed
    // question and stays open on a refusal.
    if (!hasUnsaved || (await question.confirm({ ...request, tone: "danger" }))) onClose();
  }

  return (
    <BaseModal
      isOpen
      size="lg"
      title={t(start.created ? "title" : "alreadyActiveTitle")}
      shouldCloseOnOverlayClick={false}
      onClose={close}
      additionalContent={
        <>
          {question.dialog}
          {hasUnsaved && <RouteLeavingGuard isInDialog routerWillLeave={() => false} />}
        </>
      }
      actions={<Button onClick={close}>{common("close")}</Button>}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <div aria-live="polite" className="tw:flex tw:flex-col tw:gap-4">
          {!start.created && <p>{t("alreadyActive")}</p>}
          {hasEnded && <Callout>{t("ended")}</Callout>}
          <ul className="tw:flex tw:list-disc tw:flex-col tw:gap-1 tw:pl-5">
            {points.map((point) => point && <li key={point}>{point}</li>)}
          </ul>
        </div>
        {isReviewedHere && (
          <AssistantDraftReview brandId={brandId} suggestionIds={drafts.suggestionIds} onUnsaved={setUnsaved} />
        )}
        <Callout>
          {t("emailHint")}
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              as={Link}
              to={holdersAddress(eventId)}
              target="_blank"
              rel="noopener noreferrer"
              variant="tertiary"
              size="sm"
            >
              {t("emailTicketHolders")}
            </Button>
            {isReady && !isReviewedHere && (
              <Button
                as={Link}
                to={`/brand/${brandId}/social/assistant?event_id=${eventId}`}
                variant="tertiary"
                size="sm"
              >
                {t("seeDrafts")}
              </Button>
            )}
          </div>
        </Callout>
      </div>
    </BaseModal>
  );
}
