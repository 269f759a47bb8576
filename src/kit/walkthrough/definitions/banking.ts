/*
 * Builds the walkthroughs for the money screens: overview, cards, events, transfers, invoices,
 * payment batches and statements, and the capital portal. The constants are independent of one
 * another, apart from one anchor map that is spread from the batch builder's walkthrough. A step
 * gives its anchor to one of four placement helpers, and some screens add a text location through
 * textsIn. The ids end in a version that is part of the string, so raising it produces a different
 * id for whatever uses the id as a key.
 */
import { above, below, leftOf, rightOf, textsIn, walkthrough } from "../walkthrough";

export const vaultOverviewWalkthrough = walkthrough("vault-overview-v3", {
  intro: below("vault-overview-intro"),
  balances: below("vault-overview-balances"),
  attention: rightOf("vault-overview-attention"),
  quickActions: leftOf("vault-overview-quick-actions"),
  events: above("vault-overview-events"),
  account: above("vault-overview-account"),
});

/**
 * The text keys repeat financialProfile on both sides of the colon, and both parts are needed: the
 * send step reads financialProfile:financialProfile.requests.tour.send. Unlike the other text
 * locations in this module, these lie under tour, not walkthrough.
 */
export const providerRequestsWalkthrough = walkthrough("financial-profile-requests-v1", {
  list: above("financial-profile-requests-list", textsIn("financialProfile:financialProfile.requests.tour.list")),
  send: above("financial-profile-requests-send", textsIn("financialProfile:financialProfile.requests.tour.send")),
});

/**
 * Wording comes from vaultOrin while the anchors begin with vault-finance-help, so neither name
 * can be worked out from the other. Only the last part agrees: card goes with
 * vault-finance-help-card and vaultOrin:walkthrough.card.
 */
export const financeHelpWalkthrough = walkthrough("vault-finance-help-v1", {
  panel: above("vault-finance-help-panel", textsIn("vaultOrin:walkthrough.panel")),
  card: above("vault-finance-help-card", textsIn("vaultOrin:walkthrough.card")),
  actions: below("vault-finance-help-actions", textsIn("vaultOrin:walkthrough.actions")),
  settings: leftOf("vault-finance-help-settings", textsIn("vaultOrin:walkthrough.settings")),
});

export const vaultActionCenterWalkthrough = walkthrough("vault-action-center-v1", {
  intro: below("vault-action-center-intro"),
  filters: below("vault-action-center-filters"),
  queue: above("vault-action-center-queue"),
});

export const vaultCardsWalkthrough = walkthrough("vault-cards-v2", {
  issue: below("vault-cards-issue"),
  bulk: below("vault-cards-bulk"),
  list: above("vault-cards-list"),
  receiptReminder: above("vault-cards-receipt-reminder"),
});

export const vaultCardCreateWalkthrough = walkthrough("vault-card-create-v1", {
  presets: below("vault-card-create-presets"),
  adjust: above("vault-card-create-adjust"),
});

/**
 * The anchors use the shorter prefix vault-card-bulk, without the "issue" found in the id. They
 * are written out in full for that reason and do not follow from the id.
 */
export const vaultCardBulkIssueWalkthrough = walkthrough("vault-card-bulk-issue-v1", {
  people: below("vault-card-bulk-people"),
  preset: above("vault-card-bulk-preset"),
  names: above("vault-card-bulk-names"),
});

export const vaultCardReceiptsWalkthrough = walkthrough("vault-card-receipts-v1", {
  receipt: below("vault-card-receipts-receipt"),
  details: above("vault-card-receipts-details"),
  problem: above("vault-card-receipts-problem"),
});

/**
 * The id is at v2 while the anchor names carry no version, so a new version of the walkthrough can
 * keep pointing at the same anchors.
 */
export const vaultCardControlsWalkthrough = walkthrough("vault-card-controls-v2", {
  status: below("vault-card-controls-status"),
  freeze: above("vault-card-controls-freeze"),
  limits: above("vault-card-controls-limits"),
  rules: above("vault-card-controls-rules"),
  event: above("vault-card-controls-event"),
});

export const vaultCardActivityWalkthrough = walkthrough("vault-card-activity-v2", {
  tabs: below("vault-card-activity-tabs"),
  filters: below("vault-card-activity-filters"),
  ledger: above("vault-card-activity-ledger"),
});

export const vaultCardholdersWalkthrough = walkthrough("vault-cardholders-v1", {
  list: above("vault-cardholders-list"),
});

export const vaultEventsWalkthrough = walkthrough("vault-events-v1", {
  intro: below("vault-events-intro"),
  filters: below("vault-events-filters"),
  table: above("vault-events-table"),
});

export const vaultEventMoneyWalkthrough = walkthrough("vault-event-money-v1", {
  intro: below("vault-event-money-intro"),
  statement: rightOf("vault-event-money-statement"),
  payout: leftOf("vault-event-money-payout"),
  payees: above("vault-event-money-payees"),
  suggestions: above("vault-event-money-suggestions"),
});

/**
 * Shares the vaultMoney:walkthrough texts with the conversion and payment link walkthroughs, with
 * the activity segment keeping its keys apart. Its convert step reads
 * vaultMoney:walkthrough.activity.convert, which is a single text location, whereas
 * vaultMoney:walkthrough.convert is the group that vaultConvertWalkthrough reads from.
 */
export const vaultActivityWalkthrough = walkthrough("vault-activity-v1", {
  list: above("vault-activity-list", textsIn("vaultMoney:walkthrough.activity.list")),
  filters: below("vault-activity-filters", textsIn("vaultMoney:walkthrough.activity.filters")),
  convert: below("vault-activity-convert", textsIn("vaultMoney:walkthrough.activity.convert")),
  conversions: above("vault-activity-conversions", textsIn("vaultMoney:walkthrough.activity.conversions")),
});

export const vaultConvertWalkthrough = walkthrough("vault-convert-v1", {
  currencies: below("vault-convert-currencies", textsIn("vaultMoney:walkthrough.convert.currencies")),
  rate: above("vault-convert-rate", textsIn("vaultMoney:walkthrough.convert.rate")),
  agree: above("vault-convert-agree", textsIn("vaultMoney:walkthrough.convert.agree")),
});

/**
 * The group in the text keys is links, not the longer name used in the anchors: create goes with
 * vault-payment-links-create and vaultMoney:walkthrough.links.create.
 */
export const vaultPaymentLinksWalkthrough = walkthrough("vault-payment-links-v1", {
  create: below("vault-payment-links-create", textsIn("vaultMoney:walkthrough.links.create")),
  filters: below("vault-payment-links-filters", textsIn("vaultMoney:walkthrough.links.filters")),
  list: above("vault-payment-links-list", textsIn("vaultMoney:walkthrough.links.list")),
});

export const vaultTransfersWalkthrough = walkthrough("vault-transfers-v1", {
  list: above("vault-transfers-list"),
  pending: below("vault-transfers-pending"),
});

export const vaultRecipientsWalkthrough = walkthrough("vault-recipients-v1", {
  list: above("vault-recipients-list"),
});

export const vaultAccountsWalkthrough = walkthrough("vault-accounts-v1", {
  list: above("vault-accounts-list"),
});

export const vaultInvoicesWalkthrough = walkthrough("vault-invoices-v1", {
  tabs: below("vault-invoices-tabs"),
  list: above("vault-invoices-list"),
});

/**
 * The step keys keep a batch prefix where the anchors need it, and the anchors begin with
 * vault-payments, in the plural, unlike the id. Copying the id's prefix into a new anchor would
 * break that pattern.
 */
export const vaultPaymentBatchesWalkthrough = walkthrough("vault-payment-batches-v1", {
  batchCreate: below("vault-payments-batch-create"),
  approvals: below("vault-payments-approvals"),
  batchList: above("vault-payments-batch-list"),
});

/**
 * Its anchors are spread into vaultPaymentBatchBuilderAnchors below, so renaming a step key here
 * also renames the key that users of that map read. The key import is a reserved word: it works as
 * a property, but destructuring it needs another variable name.
 */
export const vaultPaymentBatchBuilderWalkthrough = walkthrough("vault-payment-batch-builder-v2", {
  details: below("vault-batch-builder-details"),
  when: above("vault-batch-builder-when"),
  rows: above("vault-batch-builder-rows"),
  import: below("vault-batch-builder-import"),
  totals: above("vault-batch-builder-totals"),
});

/**
 * Adds review to the five anchors of the builder's steps, giving six names in one map. No step of
 * the walkthrough uses review. It comes after the spread, so if a step called review were added,
 * the literal written here would still win over that step's anchor.
 */
export const vaultPaymentBatchBuilderAnchors = {
  ...vaultPaymentBatchBuilderWalkthrough.anchors,
  review: "vault-batch-builder-review",
};

/**
 * Anchors here start with vault-batch-detail and those of the builder with vault-batch-builder,
 * which keeps the two sets distinct even though both describe payment batches.
 */
export const vaultPaymentBatchDetailWalkthrough = walkthrough("vault-payment-batch-detail-v1", {
  status: below("vault-batch-detail-status"),
  actions: above("vault-batch-detail-actions"),
  items: above("vault-batch-detail-items"),
  history: above("vault-batch-detail-history"),
});

export const vaultRecurringPaymentsWalkthrough = walkthrough("vault-recurring-payments-v1", {
  create: below("vault-recurring-create"),
  list: above("vault-recurring-list"),
});

export const vaultStatementsWalkthrough = walkthrough("vault-statements-v1", {
  form: below("vault-statements-form"),
  range: below("vault-statements-range"),
  list: above("vault-statements-list"),
});

/**
 * Covers the list of providers, while the next constant covers a single one. The ids and anchors
 * differ only by the plural "providers", so a slip of one letter points to the other screen's
 * names.
 */
export const capitalPortalProvidersWalkthrough = walkthrough("capital-portal-providers-v1", {
  list: below("capital-portal-providers-list"),
});

export const capitalPortalProviderWalkthrough = walkthrough("capital-portal-provider-v1", {
  intro: below("capital-portal-provider-intro"),
  summary: below("capital-portal-provider-summary"),
  filters: below("capital-portal-provider-filters"),
  agreements: above("capital-portal-provider-agreements"),
});

/**
 * The key export is a reserved word. Reading it as a property is fine, but destructuring it needs
 * a new name, as in { export: exportAnchor }.
 */
export const capitalPortalAgreementWalkthrough = walkthrough("capital-portal-agreement-v1", {
  totals: below("capital-portal-agreement-totals"),
  terms: above("capital-portal-agreement-terms"),
  advances: above("capital-portal-agreement-advances"),
  repayments: above("capital-portal-agreement-repayments"),
  export: below("capital-portal-agreement-export"),
});
