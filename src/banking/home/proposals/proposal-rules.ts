/*
 * Works out what a proposal's card shows, which links follow from it and which changes a person's
 * edits amount to. The KINDS table steers this: proposalView, canUndoProposal and automationRows
 * look a kind up there, so a kind outside the table gets the "unknown" texts and no accept label.
 * proposalChangeDefaults fills the form and buildChanges later compares that form with the same
 * proposal, so both read the amount through amountOf. The functions keep no state of their own,
 * and the card's texts come back already translated by the `t` that is passed in.
 */
import type { TFunction } from "i18next";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { getFormat } from "@/kernel/format/useFormat";
import { comma } from "@/kit/values/sentences";
import { toSafeAddress } from "@/kit/values/web-address";
import { formatBankingMoney, parseBankingAmount, toTypedAmount } from "../../money/amounts";
import { batchAddress } from "../../paying/payout-batch";
import type { BankingProposal, ProposalChanges } from "./proposal";

type ChangeField = "amount" | "recipient" | "section" | "message";

interface Kind {
  /**
   * Takes away the accept label and the change fields; the dismiss label stays.
   */
  isInfoOnly?: boolean;
  /**
   * Offers the "auto" mode in the settings, and also decides about undoing when a proposal carries
   * no canUndo of its own.
   */
  allowsAutomation?: boolean;
  changeFields?: ChangeField[];
  /**
   * Counts only together with "recipient" in changeFields. artist_settlement lists the field
   * without this flag, so its recipient may be changed but is not demanded.
   */
  recipientRequired?: boolean;
  /** Accepting asks first. */
  confirms?: boolean;
  needsOwnerOrAdmin?: boolean;
  /** Listed in the settings even without a saved mode. */
  isAlwaysListed?: boolean;
}

/**
 * The order here is the order of the rows in automationRows. A flag left out counts as false, and
 * a kind without changeFields can only be taken or dismissed as it stands.
 */
const KINDS = new Map<string, Kind>([
  ["payout_batch", { isAlwaysListed: true, confirms: true, needsOwnerOrAdmin: true }],
  ["supplier_invoice", { isAlwaysListed: true, changeFields: ["amount", "recipient"], recipientRequired: true }],
  ["artist_settlement", { isAlwaysListed: true, changeFields: ["amount", "recipient"] }],
  ["card_spend", { isAlwaysListed: true, allowsAutomation: true, changeFields: ["section"] }],
  ["unusual_spend", { isAlwaysListed: true }],
  ["low_balance", { isAlwaysListed: true, isInfoOnly: true }],
  ["deposit_link", { changeFields: ["amount", "message"], needsOwnerOrAdmin: true }],
]);

/**
 * Types with a translated label. A source of another type is still listed, with null as its
 * kindLabel.
 */
const SOURCE_TYPES = ["invoice", "ticket_sales", "card_transaction", "payees", "contract"];
// prettier-ignore
const MISSING_INPUTS = [
  "backend_percentage", "guarantee", "backend_basis", "breakeven", "refunds", "tax", "kestrune_fees", "processing_fees",
];

/**
 * The fallback applies only when facts.amount is null or undefined. Display, defaults and
 * comparison share this choice, so an edit is measured against the amount the person saw.
 */
const amountOf = ({ facts }: BankingProposal) => facts.amount ?? facts.proposedAmount;

/**
 * A canUndo from the server decides, even when it is false. Without one, an applied card_spend
 * that was applied automatically can be undone, while a payout_batch in the same position cannot,
 * as its kind has no allowsAutomation.
 */
export const canUndoProposal = ({ status, canUndo, appliedAutomatically, kind }: BankingProposal): boolean =>
  status === "applied" && (canUndo ?? (appliedAutomatically && !!KINDS.get(kind)?.allowsAutomation));

/**
 * Each key of `shown` is both the row's key and the end of its translation key, and their order is
 * the order on the card. Empty values give no row, which is why the dates fall back to an empty
 * string and not to a placeholder.
 */
function factsOf(proposal: BankingProposal, t: TFunction) {
  const { facts } = proposal;
  const amount = amountOf(proposal);
  const shown = {
    amount: amount && formatBankingMoney(amount),
    recipient: facts.recipientName,
    merchant: facts.merchantName,
    card: facts.cardLabel,
    customer: facts.customerName,
    section: facts.sectionLabel,
    due: getFormat().day(facts.dueDate, { fallback: "" }),
    paidOn: getFormat().day(facts.date, { fallback: "" }),
  };
  return Object.entries(shown).flatMap(([key, value]) => (value ? [{ key, label: t(`facts.${key}`), value }] : []));
}

/**
 * A supplier_invoice that moves money and has bank details gets two notes, the money note first. A
 * deposit_link gets either the money note or its own, never both.
 */
function notesOf({ kind, facts, moneyMoving }: BankingProposal, t: TFunction): string[] {
  return [
    moneyMoving && "actions.moneyNote",
    kind === "supplier_invoice" && facts.hasBankDetails && "kinds.supplier_invoice.bankDetailsNote",
    kind === "deposit_link" && !moneyMoving && "kinds.deposit_link.note",
  ].flatMap((key) => (key ? [t(key)] : []));
}

/** What a proposal's card shows and offers. `t` is that of "vaultOrin". */
export function proposalView(proposal: BankingProposal, t: TFunction) {
  const kind = KINDS.get(proposal.kind);
  // The kind is free text from the server, so a translation key is built from it only when the
  // table knows it.
  const texts = `kinds.${kind ? proposal.kind : "unknown"}`;
  const isActionable = !!kind && !kind.isInfoOnly;
  const changeFields = (isActionable && kind.changeFields) || [];
  // Input names without a translation are dropped. If none is left, unsureDetail is null, though
  // isUnsure can still be true because it depends on the confidence alone.
  const missing = proposal.facts.missingInputs.filter((input) => MISSING_INPUTS.includes(input));
  const items = missing.map((input) => t(`missing.${input}`)).join(comma());
  // A gap counts only where the person can fill it. A card_spend without an amount does not ask
  // for a choice, since it can change only its section; without a sectionKey it does.
  const lacks = (field: ChangeField, value: unknown) => changeFields.includes(field) && !value;
  return {
    title: t(`${texts}.title`),
    summary: t(`${texts}.summary`, { event: "" }).trim(),
    facts: factsOf(proposal, t),
    sources: proposal.sources.map(({ type, label, link }, place) => ({
      id: `${type}-${place}`,
      label,
      kindLabel: SOURCE_TYPES.includes(type) ? t(`sources.types.${type}`) : null,
      href: toSafeAddress(link),
    })),
    acceptLabel: isActionable ? t(`${texts}.accept`) : null,
    notes: notesOf(proposal, t),
    dismissLabel: t(proposal.kind === "unusual_spend" ? "kinds.unusual_spend.dismiss" : "actions.dismiss"),
    changeFields,
    recipientRequired: !!kind?.recipientRequired,
    needsChoiceFirst:
      lacks("amount", amountOf(proposal)) ||
      lacks("section", proposal.facts.sectionKey) ||
      (!!kind?.recipientRequired && lacks("recipient", proposal.facts.beneficiaryId)),
    confirmation: kind?.confirms
      ? { title: t(`${texts}.confirmTitle`), message: t("actions.moneyNote"), confirmLabel: t(`${texts}.accept`) }
      : undefined,
    isUnsure: proposal.confidence === "low",
    unsureDetail: missing.length ? t("missing.summary", { items, count: missing.length }) : null,
    needsOwnerOrAdmin: proposal.moneyMoving || !!kind?.needsOwnerOrAdmin,
  };
}

interface ProposalLink {
  href: string;
  label: string;
}

/**
 * Finds the page that shows what a decision brought about, or null when there is no result or its
 * type has no page here.
 */
export function proposalResultLink(brandId: string, { result, event }: BankingProposal, t: TFunction) {
  const link = (page: string, key: string) => ({
    href: `/brand/${brandId}/banking/${page}`,
    label: t(`result.${key}`),
  });
  switch (result?.type) {
    case "payout_batch":
      return { href: batchAddress(brandId, result.id), label: t("result.payoutBatch") };
    case "event_payee":
    case "event_payees":
    case "budget_actual":
      // These results are shown on the event's money page, so without an event id there is nothing
      // to link to.
      return event.eventId ? link(`events/${encodeURIComponent(event.eventId)}`, "eventMoney") : null;
    case "beneficiary":
      return link("beneficiaries", "recipients");
    case "invoice":
      return link("invoices", "invoices");
    case "card":
      return link("cards", "cards");
    default:
      return null;
  }
}

/**
 * Other kinds get an empty list, so a caller can go through the links without testing the kind.
 * The batch link is added only when the facts name a batch.
 */
export function lowBalanceLinks(brandId: string, { kind, facts }: BankingProposal, t: TFunction): ProposalLink[] {
  if (kind !== "low_balance") return [];
  return [
    { href: `/brand/${brandId}/banking/global-accounts`, label: t("kinds.low_balance.addMoney") },
    ...(facts.batchId ? [{ href: batchAddress(brandId, facts.batchId), label: t("kinds.low_balance.openBatch") }] : []),
  ];
}

/**
 * Starting values for the form that buildChanges reads back. The amount is text as a person would
 * type it, and a proposal without an amount gets an empty currency.
 */
export const proposalChangeDefaults = (proposal: BankingProposal) => ({
  amount: toTypedAmount(amountOf(proposal)),
  currency: amountOf(proposal)?.currency ?? "",
  beneficiaryId: proposal.facts.beneficiaryId,
  sectionKey: proposal.facts.sectionKey,
  message: proposal.facts.draftMessage,
});

/** Only what differs from the proposal. */
export function buildChanges(proposal: BankingProposal, values: ReturnType<typeof proposalChangeDefaults>) {
  const { facts } = proposal;
  const { currency, beneficiaryId, sectionKey } = values;
  const [amount, message] = [parseBankingAmount(values.amount, currency), values.message.trim()];
  const changes: ProposalChanges = {};
  // Compared in minor units but sent as a decimal. With a proposed 12500, text that parses to
  // 12500 sends nothing, while 13000 is sent as a decimal 130 in a currency with two decimals.
  // Text that parses to zero or nothing is left out too, so the proposal's own amount stands.
  if (amount && amount !== amountOf(proposal)?.amount)
    changes.amount = { amount: minorToDecimal(amount, currency), currency };
  if (beneficiaryId && beneficiaryId !== facts.beneficiaryId) changes.beneficiary_id = beneficiaryId;
  if (sectionKey && sectionKey !== facts.sectionKey) changes.section_key = sectionKey;
  // Both sides are trimmed, so spaces at the ends are no change. An emptied message is not sent
  // either.
  if (message && message !== facts.draftMessage.trim()) changes.message = message;
  return changes;
}

const MODES = ["off", "suggest", "auto"];

/**
 * Gives a settings row for each kind that is listed by default, and for any other kind in the
 * table that has a valid saved mode. With only `deposit_link: "off"` saved there are seven rows:
 * the six default ones, and deposit_link with mode "off".
 */
export function automationRows(saved: Record<string, string>) {
  return [...KINDS]
    .filter(([kind, { isAlwaysListed }]) => isAlwaysListed || MODES.includes(saved[kind] ?? ""))
    .map(([kind, { allowsAutomation }]) => {
      const modes = MODES.filter((mode) => allowsAutomation || mode !== "auto");
      // Searching the allowed modes, not MODES, keeps a saved "auto" from showing for a kind that
      // does not offer it. A payout_batch saved as "auto" shows "suggest", as does a kind with
      // nothing saved.
      return { kind, modes, mode: modes.find((mode) => mode === saved[kind]) ?? "suggest" };
    });
}
