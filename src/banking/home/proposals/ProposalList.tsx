/*
 * Lists the proposals of a brand or of one event and takes each to its decision. useProposalList
 * supplies the open, applied and recently decided ones and sends the decisions, while this code
 * only remembers which dialog is open. Accepting unchanged and undoing go straight to
 * `list.start`; a changed acceptance or a dismissal collects its input first and then goes to
 * `list.submit`.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ServerPagination } from "@/kit/table/ServerPagination";
import { sentenceGap } from "@/kit/values/sentences";
import { ChangeProposalDialog } from "./ChangeProposalDialog";
import type { BankingProposal } from "./proposal";
import { proposalResultLink, proposalView } from "./proposal-rules";
import { ProposalCard } from "./ProposalCard";
import { useProposalList, type RecentDecision } from "./useProposalList";

/**
 * Endings of the keys under `recent.`, so an undo reads `recent.undone`. An acceptance that moves
 * money has wording of its own and bypasses this map.
 */
const OUTCOMES = { accept: "accepted", dismiss: "dismissed", undo: "undone" };

/** The decided card is gone, and the money waits behind the link, maybe far above it. */
const goOnThere = (link: HTMLAnchorElement | null) => link?.focus();

function RecentDecisionNotice(props: { brandId: string; decision: RecentDecision; onClose: () => void }) {
  const { t } = useTranslation("vaultOrin");
  const { action, proposal } = props.decision;
  const isAccepted = action === "accept";
  // False for a dismissal or an undo, so that no link is drawn for them.
  const link = isAccepted && proposalResultLink(props.brandId, proposal, t);
  const outcome = isAccepted && proposal.moneyMoving ? "acceptedMoney" : OUTCOMES[action];
  // Focus moves to the link only if money is moving. `goOnThere` is defined outside the component
  // because React calls a ref function again whenever it is a new one: written inline, it would
  // pull the focus back on every render.
  return (
    <Callout
      role="status"
      iconName={isAccepted ? "tick-circle" : "info"}
      dismissLabel={t("recent.close")}
      onDismiss={props.onClose}
    >
      <span>{t(`recent.${outcome}`, { title: proposalView(proposal, t).title })}</span>
      {sentenceGap()}
      {link && (
        <Link ref={proposal.moneyMoving ? goOnThere : undefined} className="tw:link" to={link.href}>
          {link.label}
        </Link>
      )}
    </Callout>
  );
}

export function ProposalList({ brandId, eventId }: { brandId: string; eventId?: string }) {
  const { t } = useTranslation("vaultOrin");
  const canAcceptMoney = useMay("brand.moveMoney");
  const list = useProposalList(brandId, eventId);
  // Holds the action together with its proposal, so a decision goes to the proposal the dialog was
  // opened for, even if the list refreshes meanwhile. Nothing but `close` clears it, so a dialog
  // stays until it calls `onClose`.
  const [asked, setAsked] = useState<{ action: "accept" | "dismiss"; proposal: BankingProposal }>();
  const close = () => setAsked(undefined);
  // Compares ids rather than objects, since a refresh can bring a new object for the same
  // proposal. Other cards get undefined and stay usable.
  const busyWith = ({ proposalId }: BankingProposal) =>
    list.busy?.proposal.proposalId === proposalId ? list.busy.action : undefined;
  // The pager appears only when there is more than one page: with a page size of 20, a total of 20
  // shows none and 21 does. Its size is fixed, hence the single entry in `sizes` and the handler
  // set to undefined.
  const paging = list.open.table.serverMode;

  // LoadState is given the hook's `retry` in place of the query's own refetch, and emptiness is
  // judged by `openProposals`, the very list that is drawn. Notices and applied proposals stand
  // outside it, so they remain visible while the open ones load or fail.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {list.recentDecisions.map((decision) => {
        // Serves as the key and as the handle for closing, so closing one notice leaves the
        // others.
        const id = decision.proposal.proposalId;
        return (
          <RecentDecisionNotice key={id} {...{ brandId, decision }} onClose={() => list.clearRecentDecision(id)} />
        );
      })}
      <LoadState
        of={{ ...list.open, refetch: list.retry }}
        failedTitle={t("panel.loadError")}
        isEmpty={() => list.openProposals.length === 0}
        empty={<EmptyState iconName="tick-circle" title={t("panel.emptyTitle")} description={t("panel.emptyBody")} />}
      >
        {() => (
          <div className="tw:grid tw:gap-3 tw:lg:grid-cols-2">
            {list.openProposals.map((proposal) => (
              <ProposalCard
                key={proposal.proposalId}
                {...{ brandId, proposal }}
                showsEvent={!eventId}
                busy={busyWith(proposal)}
                onAccept={() => list.start({ action: "accept", proposal })}
                onChange={() => setAsked({ action: "accept", proposal })}
                onDismiss={() => setAsked({ action: "dismiss", proposal })}
              />
            ))}
          </div>
        )}
      </LoadState>
      {paging.total > paging.pageSize && (
        <ServerPagination of={{ ...paging, onPageSizeChange: undefined }} sizes={[paging.pageSize]} />
      )}
      {list.appliedProposals.length > 0 && (
        <section className="tw:flex tw:flex-col tw:gap-2 tw:text-sm">
          <h3 className="tw:text-sm tw:font-semibold">{t("applied.title")}</h3>
          {list.appliedProposals.map((proposal) => {
            const { title, facts, needsOwnerOrAdmin } = proposalView(proposal, t);
            // Two facts at most, then a mark if the change was applied automatically. The `false`
            // of a manual one is filtered out before joining, so no separator is left dangling:
            // facts A, B and C give "A · B".
            const details = [
              ...facts.slice(0, 2).map(({ value }) => value),
              proposal.appliedAutomatically && t("applied.byOrin"),
            ];
            // Undoing follows the rule that ProposalCard has for accepting: the money right, or a
            // proposal that doesn't need an owner or admin. Without either, the row stays but has
            // no button.
            return (
              <div key={proposal.proposalId} className="tw:flex tw:items-center tw:justify-between tw:gap-3">
                <div className="tw:min-w-0">
                  {title} <span className="tw:text-ink-soft">{details.filter(Boolean).join(" · ")}</span>
                </div>
                {(canAcceptMoney || !needsOwnerOrAdmin) && (
                  <Button
                    size="sm"
                    variant="tertiary"
                    aria-label={t("applied.undoNamed", { title })}
                    isLoading={!!busyWith(proposal)}
                    onClick={() => list.start({ action: "undo", proposal })}
                    data-confirms
                  >
                    {t("applied.undo")}
                  </Button>
                )}
              </div>
            );
          })}
        </section>
      )}
      {asked?.action === "accept" && (
        <ChangeProposalDialog
          proposal={asked.proposal}
          onAccept={(changes) => list.submit({ ...asked, changes })}
          onClose={close}
        />
      )}
      {asked?.action === "dismiss" && (
        <ReasonDialog
          title={t("dismiss.title")}
          body={
            <>
              <p className="tw:font-medium">{proposalView(asked.proposal, t).title}</p>
              <p className="tw:text-ink-soft">{t("dismiss.body")}</p>
            </>
          }
          label={t("dismiss.reason")}
          hint={t("dismiss.reasonHint")}
          required={false}
          maxLength={500}
          cancelLabel={t("dismiss.cancel")}
          confirmLabel={proposalView(asked.proposal, t).dismissLabel}
          onConfirm={(reason) => list.submit({ ...asked, reason })}
          onClose={close}
        />
      )}
      {list.dialog}
    </div>
  );
}
