/*
 * Draws one proposal: its title and facts, the working and sources behind it, notes, and the
 * actions open to the viewer. proposalView supplies the flags and most of the words, and the card
 * combines them with the viewer's rights. It keeps no state: decisions go out through the
 * callbacks, and the parent reports progress through `busy`.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { hasAgentAccess } from "@/assistant/agent-access";
import { openAssistantWithPrompt } from "@/assistant/open-assistant";
import { useMay } from "@/kernel/roles/useMay";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { NamedItem } from "@/kit/layout/NamedItem";
import { sentences } from "@/kit/values/sentences";
import { financeHelpWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { formatBankingMoney } from "../../money/amounts";
import type { BankingProposal, Decision } from "./proposal";
import { lowBalanceLinks, proposalView } from "./proposal-rules";

const { anchors } = financeHelpWalkthrough;

interface Props {
  brandId: string;
  proposal: BankingProposal;
  /**
   * Set where the list spans several events. The badge also needs the event to have a name.
   */
  showsEvent: boolean;
  /**
   * Whatever its value, it disables the card's own buttons, while "accept" also puts the accept
   * button in its loading state. Plain links, such as those for a low balance, stay usable.
   */
  busy: Decision["action"] | undefined;
  /**
   * Takes the proposal as it stands, whereas in ProposalList the two callbacks below open a dialog
   * first.
   */
  onAccept: () => void;
  onChange: () => void;
  onDismiss: () => void;
}

export function ProposalCard({ brandId, proposal, showsEvent, busy, onAccept, onChange, onDismiss }: Props) {
  const { t } = useTranslation("vaultOrin");
  // Separate from the right to accept, so someone who can only look may still ask the assistant.
  const canAskOrin = useAppSelector((state) => hasAgentAccess(state.auth.user));
  const view = proposalView(proposal, t);
  // `useMay` has to stand first: behind the `||` it would be skipped for some proposals, and React
  // needs the same hooks on every render. A proposal that doesn't need an owner or admin can be
  // accepted without the money right.
  const mayAccept = useMay("brand.moveMoney") || !view.needsOwnerOrAdmin;
  const small = { size: "sm", variant: "tertiary", disabled: !!busy } as const;
  // Gives the id along with the title, as nothing here makes a title unique.
  const ask = () =>
    openAssistantWithPrompt(t("actions.askOrinPrompt", { title: view.title, reference: proposal.proposalId }));
  // If a choice is needed first, the direct accept button is left out and the change button takes
  // over its label, so that accepting leads through the dialog. Otherwise both can appear side by
  // side. Dismissing needs the same right as accepting. Rows of the working are keyed by position,
  // since their labels may repeat. A source whose address starts with "/" opens in place, any
  // other in a new tab.
  return (
    <NamedItem
      as="article"
      aria-label={view.title}
      data-walkthrough={anchors.card}
      className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-4 tw:text-sm"
    >
      <div>
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <h3 className="tw:text-base tw:font-semibold">{view.title}</h3>
          {showsEvent && proposal.event.name && <Badge variant="silver" text={proposal.event.name} />}
          {view.isUnsure && <Badge variant="pending" text={t("card.unsure")} />}
        </div>
        <p className="tw:mt-1 tw:text-ink-soft">
          {view.summary} {view.unsureDetail}
        </p>
      </div>
      <dl className="tw:flex tw:flex-wrap tw:gap-x-8 tw:gap-y-2">
        {view.facts.map(({ key, label, value }) => (
          <div key={key}>
            <dt className="tw:text-xs tw:text-ink-soft">{label}</dt>
            <dd className="tw:font-medium tw:tabular-nums">{value}</dd>
          </div>
        ))}
      </dl>
      {proposal.working.length + view.sources.length > 0 && (
        <DisclosurePanel title={t("card.working")}>
          <DefinitionList layout="rows">
            {proposal.working.map(({ label, amount }, place) => (
              <DefinitionItem key={place} label={label}>
                {formatBankingMoney(amount)}
              </DefinitionItem>
            ))}
            {view.sources.map(({ id, label, kindLabel, href }) => (
              <DefinitionItem key={id} label={kindLabel ?? t("sources.other")}>
                {href ? (
                  <Link
                    className="tw:link"
                    to={href}
                    {...(!href.startsWith("/") && { target: "_blank", rel: "noreferrer" })}
                  >
                    {label}
                  </Link>
                ) : (
                  label
                )}
              </DefinitionItem>
            ))}
          </DefinitionList>
        </DisclosurePanel>
      )}
      {view.notes.length > 0 && <p className="tw:text-xs tw:text-ink-soft">{sentences(...view.notes)}</p>}
      <div data-walkthrough={anchors.actions} className="tw:mt-auto tw:flex tw:flex-wrap tw:gap-2">
        {mayAccept && view.acceptLabel && !view.needsChoiceFirst && (
          <Button {...small} isLoading={busy === "accept"} onClick={onAccept} data-confirms>
            {view.acceptLabel}
          </Button>
        )}
        {mayAccept && view.changeFields.length > 0 && (
          <Button {...small} onClick={onChange}>
            {view.needsChoiceFirst ? view.acceptLabel : t("change.open")}
          </Button>
        )}
        {lowBalanceLinks(brandId, proposal, t).map(({ href, label }) => (
          <Button key={href} as={Link} to={href} size="sm" variant="tertiary">
            {label}
          </Button>
        ))}
        {mayAccept && (
          <Button {...small} onClick={onDismiss}>
            {view.dismissLabel}
          </Button>
        )}
        {canAskOrin && (
          <Button {...small} onClick={ask}>
            {t("actions.askOrin")}
          </Button>
        )}
      </div>
    </NamedItem>
  );
}
