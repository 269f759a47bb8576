/*
 * Lists proposals, folds those of one kind into a group that can be opened, and draws each as a
 * row with its effect, its evidence, its failure and its buttons. The callbacks and busyId go down
 * unchanged from the list, through a group or straight to the row, and end at the buttons. The
 * buttons are blocked for two reasons: a proposal is being decided, or something has just changed
 * under the pointer. A row can also be used without the list, and then only its own changes make
 * it rest.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { HubLink } from "@/artists/HubLink";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { Badge } from "@/kit/badges/Badge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Callout } from "@/kit/status/Callout";
import { groupBy } from "@/kit/values/group-by";
import { comma } from "@/kit/values/sentences";
import type { TodayProposal } from "../proposals";
import {
  createsTasks,
  hasFailed,
  hubOf,
  IMPACT_LOOKS,
  isUncertain,
  sendsEmail,
  tasksOf,
  textsOf,
} from "./proposal-rules";

/** What can be done with a proposal, wherever it is listed. */
export interface ProposalActions {
  /**
   * Where this is false, rows can be read but have no buttons.
   */
  canDecide: boolean;
  /** The proposal that is being decided: nothing else can be meanwhile. It is empty where the list itself has changed. */
  busyId: string | null;
  /**
   * The extra is passed only for a proposal whose earlier sending is uncertain. Its type allows
   * just true, so a caller either confirms the resend or leaves it out.
   */
  onApprove: (proposal: TodayProposal, extra?: { confirmResend: true }) => void;
  onEdit: (proposal: TodayProposal) => void;
  onNotNow: (proposal: TodayProposal) => void;
}

/** Proposals, with those of one kind folded together. */
export function ProposalList({ proposals, ...props }: ProposalActions & { proposals: readonly TodayProposal[] }) {
  // Once one is decided, the next moves up to its place.
  const isResting = useIsResting(proposals.map(({ id }) => id).join());
  // A real busyId wins over resting. With none, a resting list passes an empty string: as it isn't
  // null it blocks the buttons in every row, and as it matches no proposal's id none of them shows
  // as loading.
  const actions = { ...props, busyId: props.busyId ?? (isResting ? "" : null) };
  // A proposal with an empty kind is grouped under its own id and so stands alone. Three proposals
  // of the kinds "a", "b" and "a" give two entries: a group of two, and a single row.
  return (
    <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
      {groupBy(proposals, ({ kind, id }) => kind || id).map(([kind, ofKind]) => (
        <li key={kind} className="tw:py-4 tw:first:pt-0 tw:last:pb-0">
          {ofKind.length > 1 ? (
            <ProposalGroup group={{ kind, proposals: ofKind }} {...actions} />
          ) : (
            <ProposalRow proposal={ofKind[0]!} {...actions} />
          )}
        </li>
      ))}
    </ul>
  );
}

function ImpactBadge({ impact }: Pick<TodayProposal, "impact">) {
  const { t } = useTranslation("eventOps", { keyPrefix: "queue.impact" });
  return <Badge size="small" variant={IMPACT_LOOKS[impact]} text={t(impact)} className="tw:mt-0.5 tw:shrink-0" />;
}

interface Group {
  kind: string;
  proposals: readonly TodayProposal[];
}

/**
 * A group begins folded, with its titles joined in one line, and that line gives way to the full
 * rows once it is opened. The heading takes its title and impact from the first proposal, and its
 * text falls back to groups.other for a kind that has none of its own.
 */
function ProposalGroup({ group: { kind, proposals }, ...actions }: ProposalActions & { group: Group }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "queue" });
  const [isOpen, setOpen] = useState(false);
  // Several groups can stand on one page, so each needs its own id for aria-controls to point at
  // its own list.
  const listId = useId();
  // The list builds a group only from two or more proposals, which is what the non-null marks on
  // first rely on.
  const [first] = proposals;
  const { length } = proposals;
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-3 tw:gap-y-1">
        <div className="tw:min-w-0 tw:grow tw:basis-60">
          <h3 className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-2 tw:gap-y-1 tw:text-base tw:font-medium">
            {t([`groups.${kind}`, "groups.other"], { count: length, title: first!.title })}
            <ImpactBadge impact={first!.impact} />
          </h3>
          {!isOpen && (
            <p className="tw:mt-0.5 tw:text-sm tw:text-ink-soft">{proposals.map(({ title }) => title).join(" · ")}</p>
          )}
        </div>
        <Button
          variant="tertiary"
          size="sm"
          aria-expanded={isOpen}
          aria-controls={listId}
          onClick={() => setOpen(!isOpen)}
        >
          {isOpen ? t("group.hide") : t("group.show", { number: length })}
        </Button>
      </div>
      {isOpen && (
        <ul id={listId} className="tw:flex tw:flex-col tw:gap-5 tw:border-l-2 tw:border-line tw:py-1 tw:pl-4">
          {proposals.map((proposal) => (
            <li key={proposal.id}>
              <ProposalRow proposal={proposal} {...actions} />
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}

/**
 * A redacted proposal keeps its title, summary and evidence, but shows neither what approving
 * would do nor any buttons, even to somebody who can decide.
 */
export function ProposalRow({ proposal, ...actions }: ProposalActions & { proposal: TodayProposal }) {
  const { t, i18n } = useTranslation("eventOps");
  const { title, summary, impact, evidence, errorCode, errorMessage, redacted } = proposal;
  // The namespace is spelled out because i18n.exists doesn't know the one given to the hook. A
  // failure is explained by the text for its code if there is one, then by the proposal's own
  // errorMessage, and at last by a generic sentence.
  const problem = `eventOps:errors.${errorCode}`;
  return (
    <NamedItem as="article" aria-label={title} className="tw:flex tw:flex-col tw:gap-2">
      <div>
        <h3 className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-2 tw:gap-y-1 tw:text-base tw:font-medium tw:wrap-anywhere">
          {title}
          <ImpactBadge impact={impact} />
        </h3>
        {summary && <p className="tw:mt-0.5 tw:whitespace-pre-line tw:text-ink-soft">{summary}</p>}
      </div>
      <div className="tw:text-sm tw:text-ink-soft tw:empty:hidden">
        {!redacted && <Effect proposal={proposal} />}
        {evidence.length > 0 && (
          <p>
            {t("queue.basedOn")}{" "}
            {evidence.map((each, place) => {
              // Evidence without a hub to link to stays plain text.
              const hub = hubOf(each);
              return (
                <span key={place}>
                  {place > 0 && comma()}
                  {hub ? (
                    <HubLink hub={hub} className="tw:font-medium tw:text-ink">
                      {each.label}
                    </HubLink>
                  ) : (
                    each.label
                  )}
                </span>
              );
            })}
          </p>
        )}
      </div>
      {hasFailed(proposal) && (
        <Callout iconName="warning" role="alert">
          {i18n.exists(problem) ? t(problem) : errorMessage || t("errors.generic")}
        </Callout>
      )}
      {actions.canDecide && !redacted && <Decide proposal={proposal} {...actions} />}
    </NamedItem>
  );
}

/** What approving will do. */
function Effect({ proposal }: { proposal: TodayProposal }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "queue.effect" });
  const { and } = useFormat();
  const { action, payload } = proposal;
  const tasks = tasksOf(proposal);
  // Recipients and copies are told as one list of names. The titles are joined even where there
  // are no tasks, which gives an empty text and a count of 0.
  const values = {
    to: and([...textsOf(payload.to), ...textsOf(payload.cc)]),
    subject: payload.subject,
    count: tasks.length,
    titles: textsOf(tasks.map(({ title }) => title)).join(" · "),
  };
  // An email counts as one here only if there is somebody to name. With no recipients the sentence
  // falls to the task check, and then to "other".
  const key = sendsEmail(proposal) && values.to ? "send_email" : createsTasks(proposal) ? action : "other";
  // The second key is a fallback, so an action that creates tasks but has no sentence of its own
  // is still described.
  return <p className="tw:wrap-anywhere">{t([key, "other"], values)}</p>;
}

function Decide({ proposal, busyId, onApprove, onEdit, onNotNow }: ProposalActions & { proposal: TodayProposal }) {
  const { t } = useTranslation("eventOps", { keyPrefix: "queue.actions" });
  const isUnsure = isUncertain(proposal);
  // Uncertainty is asked first, so a proposal that is both uncertain and failed offers "sendAgain"
  // and not "tryAgain". The click below follows the same test, so the label and the confirmResend
  // it sends always agree.
  const approval = isUnsure ? "sendAgain" : hasFailed(proposal) ? "tryAgain" : "approve";
  // The label is what is watched: when "approve" turns into "tryAgain" in the same place, the
  // buttons rest, so that a click meant for the old label doesn't trigger the new one.
  const isResting = useIsResting(approval);
  // This compares with null on purpose. A plain truth test would let the empty busyId of a resting
  // list through. All the buttons of the row are blocked together, but only the proposal whose id
  // is busyId shows as loading.
  const isBlocked = isResting || busyId !== null;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      <Button
        variant="tertiary"
        size="sm"
        data-confirms
        isLoading={busyId === proposal.id}
        disabled={isBlocked}
        onClick={() => (isUnsure ? onApprove(proposal, { confirmResend: true }) : onApprove(proposal))}
      >
        {t(approval)}
      </Button>
      {(sendsEmail(proposal) || createsTasks(proposal)) && (
        <Button variant="ghost" size="sm" disabled={isBlocked} onClick={() => onEdit(proposal)}>
          {t("edit")}
        </Button>
      )}
      <Button variant="ghost" size="sm" disabled={isBlocked} onClick={() => onNotNow(proposal)}>
        {t("notNow")}
      </Button>
    </div>
  );
}
