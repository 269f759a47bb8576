/*
 * Draws one suggestion with its content, its circumstances and what can be done about it. While
 * editing, DraftEditor replaces the proposal and its actions; otherwise an open suggestion gets
 * buttons and a closed one its outcome. The card keeps no state: the parent holds whether it is
 * being edited, and decisions holds the running approvals and their dialogs. What may be done
 * follows from availableActions and the shared suggestion rules, so the small components below all
 * judge from the same suggestion.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { asset } from "@/kernel/asset";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { toSafeAddress } from "@/kit/values/web-address";
import type { AssistantSuggestion } from "./assistant-suggestion";
import { MessagePreview } from "../workflows/MessagePreview";
import { platformKey, shortAccountName, type SocialAccount } from "../accounts/social-accounts";
import { eventUpdateActiveQuery } from "../updates/event-updates";
import { DraftEditor } from "./DraftEditor";
import { FlowSuggestionCard } from "./FlowSuggestionCard";
import { canApprove, canEdit, goesOutNow, isOpen, isPromotional, needsImage, subjectOf } from "./suggestion-rules";
import type { Decisions } from "./useDecisions";

interface SuggestionCardProps {
  suggestion: AssistantSuggestion;
  accounts: readonly SocialAccount[];
  /**
   * Shared between cards, so a pending action has to be matched with this suggestion before it is
   * shown here.
   */
  decisions: Decisions;
  /** Where whatever stands around the card asks before changes are lost; else the page does. */
  onUnsaved?: (isUnsaved: boolean) => void;
  /** Stands before the title: the tick box of a list. */
  start?: ReactNode;
  /**
   * Called when the card or something inside it gets the focus, as React's focus events bubble.
   */
  onFocus: () => void;
  /**
   * Held by the parent, together with the setter below. The editor's onClose sets it back to false
   * after an approval or a cancelled edit.
   */
  isEditing: boolean;
  setIsEditing: (isEditing: boolean) => void;
}

/** What the assistant proposes or has done, and what can be decided about it. */
export function SuggestionCard(props: SuggestionCardProps) {
  const { suggestion, accounts, decisions, onUnsaved, start, onFocus, isEditing, setIsEditing } = props;
  const { t } = useTranslation("socialAssistant", { keyPrefix: "card" });
  const { t: kinds } = useTranslation("socialAssistant", { keyPrefix: "kinds" });
  const { kind, title, reason, status, errorMessage, payload } = suggestion;
  // Also the accessible name of the list item, so a suggestion without a title can still be told
  // by screen readers.
  const name = title || t("untitled");
  return (
    <SurfaceCard as="li" tabIndex={-1} onFocus={onFocus} aria-label={name} className="tw:flex tw:items-start tw:gap-3">
      {start}
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-3">
        <div>
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
            <h2 className="tw:text-base tw:font-medium tw:wrap-anywhere">{name}</h2>
            <Badge size="small" text={kinds(kind)} />
            {status !== "pending" && (
              <StatusBadge
                size="small"
                status={status}
                texts="socialAssistant:history.status"
                exceptions={{ applied: "success" }}
              />
            )}
          </div>
          {reason && <p className="tw:text-sm tw:text-ink-soft">{reason}</p>}
        </div>
        {errorMessage && status === "failed" && <Callout iconName="warning">{errorMessage}</Callout>}
        {payload.kind === "reply" && payload.reply.originalExcerpt && <Quote>{payload.reply.originalExcerpt}</Quote>}
        {isEditing ? (
          <DraftEditor
            suggestion={suggestion}
            accounts={accounts}
            onApprove={(edited, edits) => decisions.approve({ suggestion: edited, edits })}
            onClose={() => setIsEditing(false)}
            onUnsaved={onUnsaved}
          />
        ) : (
          <>
            <Proposal suggestion={suggestion} />
            <Circumstances {...{ suggestion, accounts, decisions }} />
            {isOpen(suggestion) ? (
              <OpenActions {...{ suggestion, accounts, decisions }} onEdit={() => setIsEditing(true)} />
            ) : (
              <Outcome {...{ suggestion, decisions }} />
            )}
          </>
        )}
      </div>
    </SurfaceCard>
  );
}

/**
 * Keeps the line breaks that were written and lets long words wrap, such as an address without
 * spaces.
 */
const Words = ({ children }: { children: string }) => (
  <p className="tw:wrap-anywhere tw:whitespace-pre-line">{children}</p>
);

/**
 * For words that aren't the assistant's own, such as the message to which a reply belongs or the
 * comment to be hidden.
 */
const Quote = ({ children }: { children: string }) => (
  <blockquote className="tw:border-l-2 tw:border-line-strong tw:pl-3 tw:wrap-anywhere tw:whitespace-pre-line tw:text-ink-soft">
    {children}
  </blockquote>
);

/** The work itself, by its kind. */
function Proposal({ suggestion }: { suggestion: AssistantSuggestion }) {
  // The kind of the payload decides, not the kind of the suggestion, because TypeScript narrows
  // the payload by it and so allows access to the matching part.
  const { payload, eventName } = suggestion;
  const { t } = useTranslation("socialAssistant", { keyPrefix: "card" });
  if (payload.kind === "post")
    return (
      <div className="tw:flex tw:items-start tw:gap-3">
        {payload.post.media.map(({ url, thumbnailUrl, kind: type }) => {
          // A video's own file can't be drawn by an img element, so without a thumbnail it has no
          // picture. An image falls back to its full file.
          const picture = thumbnailUrl ?? (type === "video" ? undefined : url);
          // Runs on the finished address, after asset has been applied. If no address comes out,
          // the file is skipped and the caption still appears.
          const shown = toSafeAddress(picture && asset(picture));
          return (
            shown && (
              <img
                key={url}
                src={shown}
                alt=""
                loading="lazy"
                className="tw:size-16 tw:rounded-control tw:object-cover"
              />
            )
          );
        })}
        <Words>{payload.post.caption}</Words>
      </div>
    );
  if (payload.kind === "reply") return <Words>{payload.reply.text}</Words>;
  // The comment is quoted together with the signals that speak for hiding it, so one can judge
  // without opening it.
  if (payload.kind === "hide_comment")
    return (
      <>
        <Quote>{payload.hideComment.excerpt}</Quote>
        <div className="tw:flex tw:flex-wrap tw:gap-1">
          {payload.hideComment.signals.map((signal) => (
            <Badge key={signal} size="small" variant="pending" text={signal} />
          ))}
        </div>
      </>
    );
  if (payload.kind === "campaign")
    return (
      <>
        <MessagePreview message={payload.campaign.message} eventName={eventName} eventId={payload.campaign.eventId} />
        <p className="tw:text-sm tw:text-ink-soft">{t("to", { audience: payload.campaign.audienceSummary })}</p>
      </>
    );
  if (payload.kind === "flow") {
    // Once the suggestion is no longer open, the card leaves out its note about approval.
    const isDecided = !isOpen(suggestion);
    return (
      <FlowSuggestionCard
        flow={payload.flow}
        eventName={eventName}
        eventId={payload.flow.eventId}
        isDecided={isDecided}
      />
    );
  }
  // Reached by payloads of another kind than those above; they get a plain line instead of an
  // empty card.
  return <p className="tw:text-ink-soft">{t("unknown")}</p>;
}

/**
 * Picked from the card's props, so these types follow when the card's change.
 */
type CircumstancesProps = Pick<SuggestionCardProps, "suggestion" | "accounts" | "decisions">;

/** Where and when it would happen. */
function Circumstances({ suggestion, accounts, decisions }: CircumstancesProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "card" });
  const { t: social } = useTranslation("social");
  const format = useFormat();
  const { payload, accountId, eventName, confidence, expiresAt } = suggestion;
  // Null becomes undefined, which date formatting takes as no zone given.
  const timeZone = suggestion.timeZone ?? undefined;
  // A post can name several accounts, while the other kinds have the one of the suggestion itself.
  // Both become a list, so the lookup below is the same.
  const ids = payload.kind === "post" ? payload.post.accountIds : [accountId];
  // Follows the order of accounts, not that of the ids. An id without a matching account adds
  // nothing, which is also the case while the accounts are loading.
  const on = accounts
    .filter(({ id }) => ids.includes(id))
    .map((account) => `${social(platformKey(account.platform))} ${shortAccountName(account, social)}`);
  /** On the event's clock, which is named where it isn't the viewer's. */
  function timeOf(moment: string | null): string {
    // Written once on the event's clock and once on the viewer's, and the results are compared as
    // text. If 14:00 in America/New_York is 19:00 for the viewer, it reads "14:00 (America/New
    // York)"; if both read 14:00, the zone is left out, even where the zones have different names.
    const there = format.moment(moment, { timeZone });
    return !timeZone || there === format.moment(moment) ? there : `${there} (${timeZone.replaceAll("_", " ")})`;
  }
  // False for other kinds. For a post it is used only in the sentence about a later time, not
  // where the post goes out at once.
  const date = payload.kind === "post" && timeOf(payload.post.scheduledAt);
  // Approval by someone who needs a manager doesn't send yet, so a post that would go out now
  // drops that claim and says that it waits for the manager.
  const waits = decisions.waitsForManager(suggestion);
  // Conditions leave false, null or an empty string in the list, which the filter removes before
  // joining, so no stray separators appear. A closed suggestion keeps only its event and accounts,
  // because the rest speaks of what is still to come.
  const facts = [
    eventName,
    ...on,
    ...(isOpen(suggestion)
      ? [
          payload.kind === "post" && (goesOutNow(suggestion) ? !waits && t("goesOutNow") : t("goesOut", { date })),
          waits && t("waitsForManager"),
          expiresAt && t("expires", { date: timeOf(expiresAt) }),
          confidence && t(`confidence.${confidence}`),
        ]
      : []),
  ].filter((fact) => !!fact);
  return <p className="tw:text-sm tw:text-ink-soft">{facts.join(" · ")}</p>;
}

/**
 * The callback only opens the editor; everything else is decided through decisions.
 */
type ActionsProps = CircumstancesProps & { onEdit: () => void };

/**
 * A missing image turns the actions around: the approve button goes, the edit button is labelled
 * as adding media and becomes more prominent, and dismissing stays possible. The spinner compares
 * ids because all cards share one approval, so only the card being approved shows it. A failed
 * suggestion offers the same approval again under another label.
 */
function OpenActions({ suggestion, accounts, decisions, onEdit }: ActionsProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "card" });
  const { approve, dismiss, dismissWithReason } = decisions;
  const lacksImage = needsImage(suggestion, accounts);
  // Also governs the link to the subject and the row menu, which appear only together with the
  // dismiss button.
  const canDismiss = suggestion.availableActions.includes("dismiss");
  // With no action at all, the user is told so, and the notices about images or the event are left
  // out as there is nothing to approve.
  if (!suggestion.availableActions.length) return <p className="tw:text-sm tw:text-ink-soft">{t("notAllowed")}</p>;
  return (
    <>
      {lacksImage && <Callout>{t("needsMedia")}</Callout>}
      {isPromotional(suggestion) && canApprove(suggestion) && <UpdateInProgress suggestion={suggestion} />}
      {suggestion.kind === "post" && canApprove(suggestion) && <UnpublishedNotice eventId={suggestion.eventId} />}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        {canApprove(suggestion) && !lacksImage && (
          <Button
            variant="tertiary"
            size="sm"
            data-confirms
            isLoading={approve.pendingInput?.suggestion.id === suggestion.id}
            onClick={() => approve.start({ suggestion })}
          >
            {suggestion.status === "failed" ? t("tryAgain") : t(`approve.${suggestion.kind}`)}
          </Button>
        )}
        {canEdit(suggestion) && (
          <Button variant={lacksImage ? "tertiary" : "ghost"} size="sm" onClick={onEdit}>
            {t(lacksImage ? "addMedia" : "edit")}
          </Button>
        )}
        {canDismiss && (
          <>
            <Button variant="ghost" size="sm" data-confirms onClick={() => dismiss(suggestion)}>
              {t("dismiss")}
            </Button>
            <SubjectLink suggestion={suggestion} />
            <RowMenu
              name={suggestion.title}
              actions={[{ label: t("dismissWithReason"), onClick: () => dismissWithReason(suggestion) }]}
            />
          </>
        )}
      </div>
    </>
  );
}

/** A post that was written before something about its event has changed may no longer be true. */
function UpdateInProgress({ suggestion: { brandId, eventId, eventName } }: { suggestion: AssistantSuggestion }) {
  // Rendered only for promotional suggestions that can be approved, so the query isn't made for
  // the others.
  const { t } = useTranslation("socialAssistant", { keyPrefix: "card" });
  // The ids are turned into strings, and a missing event would become the text "null". The query
  // therefore stays disabled without an event.
  const { data: update } = useQuery({
    ...eventUpdateActiveQuery(String(brandId), String(eventId)),
    enabled: eventId !== null,
  });
  // Covers loading, failure and a suggestion without an event as well, since data is then
  // undefined.
  if (update?.status !== "active") return null;
  // The name from the suggestion comes first, and the one from the update fills in if it is empty
  // or missing.
  return <Callout iconName="warning">{t("updateInProgress", { event: eventName || update.eventName })}</Callout>;
}

/** The way to the comment, the conversation or the post, for those who may open its section. */
function SubjectLink({ suggestion }: { suggestion: AssistantSuggestion }) {
  // Used for open and closed suggestions alike, so both lead to the same place.
  const { t } = useTranslation("socialAssistant", { keyPrefix: "card" });
  const { viewer } = useFrameNavigation();
  const subject = subjectOf(suggestion);
  // The section names both the right that is checked and the part of the address below, so the
  // link can't lead to another section than the one that was checked.
  if (!subject || !may(viewer, `brand.social.${subject.section}`)) return null;
  // URLSearchParams takes pairs of strings, so each id is converted: 42 becomes "42". It also
  // escapes the values and gives the query without a question mark.
  const query = new URLSearchParams(Object.entries(subject.query).map(([name, id]) => [name, String(id)]));
  return (
    <Button as={Link} variant="ghost" size="sm" to={`/brand/${suggestion.brandId}/social/${subject.section}?${query}`}>
      {t(subject.label, { count: suggestion.appliedRef.publishingItemIds.length })}
    </Button>
  );
}

/** Who decided, what came of it, and the way back. */
function Outcome({ suggestion, decisions }: Pick<SuggestionCardProps, "suggestion" | "decisions">) {
  // No key prefix here, because the texts come from both the history and the card.
  const { t } = useTranslation("socialAssistant");
  const format = useFormat();
  // A person who decided is named. Without one, only an applied suggestion is credited to the
  // assistant; an expired one, for example, gets no sentence. Undo depends on availableActions
  // alone, not on the status.
  const { decidedBy, decidedAt, status, availableActions } = suggestion;
  const date = format.moment(decidedAt);
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      <span className="tw:text-sm tw:text-ink-soft">
        {decidedBy
          ? t("history.by", { name: decidedBy.displayName, date })
          : status === "applied" && t("history.byAssistant", { date })}
      </span>
      <SubjectLink suggestion={suggestion} />
      {availableActions.includes("undo") && (
        <Button variant="tertiary" size="sm" data-confirms onClick={() => decisions.undo.start(suggestion)}>
          {t("card.undo")}
        </Button>
      )}
    </div>
  );
}
