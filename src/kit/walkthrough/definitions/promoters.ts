/*
 * Builds the walkthroughs for promoter applications, commission structures, payouts, sign-offs and
 * statements. Related walkthroughs have their anchors merged into three maps, one for
 * applications, one for commission and one for payouts. A merge flattens the step keys into one
 * object, so keys have to be unique among the walkthroughs it spreads, which is why many carry a
 * prefix such as editor, my or signOffs. The maps read finished walkthroughs and must therefore
 * come after them.
 */
import { above, below, leftOf, rightOf, walkthrough } from "../walkthrough";

export const promoterApplicationsWalkthrough = walkthrough("promoter-applications-v1", {
  statuses: below("promoter-applications-statuses"),
  table: above("promoter-applications-table"),
  link: below("promoter-applications-link"),
  settings: below("promoter-applications-settings"),
});

export const promoterApplicationReviewWalkthrough = walkthrough("promoter-application-review-v1", {
  orin: leftOf("promoter-applications-orin"),
  decide: leftOf("promoter-applications-decide"),
  askForMore: leftOf("promoter-applications-ask-for-more"),
  history: leftOf("promoter-applications-history"),
});

export const promoterApplicationSettingsWalkthrough = walkthrough("promoter-application-settings-v1", {
  accepting: leftOf("promoter-applications-accepting"),
  questions: leftOf("promoter-applications-questions"),
  customQuestions: leftOf("promoter-applications-custom-questions"),
  email: leftOf("promoter-applications-email"),
});

/**
 * The twelve step keys of the three walkthroughs are all different, so nothing is lost in the
 * merge. Several have no prefix, such as settings, history and email; a second history in one of
 * the other two would silently replace or be replaced, depending on the order of the spreads.
 */
export const promoterApplicationAnchors = {
  ...promoterApplicationsWalkthrough.anchors,
  ...promoterApplicationReviewWalkthrough.anchors,
  ...promoterApplicationSettingsWalkthrough.anchors,
};

/**
 * Also the source of eventTeamCommissionWalkthrough, so a step added here appears there too. The
 * key default is a reserved word and needs renaming when destructured.
 */
export const brandTeamCommissionWalkthrough = walkthrough("brand-team-commission-v1", {
  default: below("commission-default"),
  structures: above("commission-structures"),
  newStructure: below("commission-new-structure"),
  promoters: above("commission-promoters"),
});

/**
 * Same steps and anchors as the brand version under an id of its own. The id must come after the
 * spread; placed before it, brand-team-commission-v1 would overwrite it. The copy is shallow, so
 * nested objects such as anchors are the same ones the brand walkthrough holds.
 */
export const eventTeamCommissionWalkthrough = { ...brandTeamCommissionWalkthrough, id: "event-team-commission-v1" };

export const commissionStructureEditorWalkthrough = walkthrough("commission-structure-editor-v1", {
  editorName: below("commission-editor-name"),
  editorKind: rightOf("commission-editor-kind"),
  editorCurrencies: above("commission-editor-currencies"),
  editorRates: above("commission-editor-rates"),
  editorPreview: above("commission-editor-preview"),
});

export const myCommissionWalkthrough = walkthrough("my-commission-v1", {
  myTerms: below("commission-my-terms"),
  myTotals: above("commission-my-totals"),
  myLines: above("commission-my-lines"),
});

/**
 * The event version needs no spread here, since it has the brand walkthrough's anchors.
 */
export const commissionAnchors = {
  ...brandTeamCommissionWalkthrough.anchors,
  ...commissionStructureEditorWalkthrough.anchors,
  ...myCommissionWalkthrough.anchors,
};

export const commissionBankDetailsWalkthrough = walkthrough("commission-bank-details-v1", {
  bankDetailsList: below("commission-bank-details-list"),
  bankDetailsDecide: above("commission-bank-details-decide"),
});

export const payoutDetailsWalkthrough = walkthrough("payout-details-v1", {
  payoutBilling: below("commission-payout-billing"),
  payoutConsent: above("commission-payout-consent"),
  payoutBank: above("commission-payout-bank"),
});

export const commissionPayoutsWalkthrough = walkthrough("commission-payouts-v1", {
  payoutsViews: below("commission-payouts-views"),
  payoutsPeople: above("commission-payouts-people"),
  payoutsCreate: above("commission-payouts-create"),
});

export const commissionSignOffsWalkthrough = walkthrough("commission-sign-offs-v1", {
  signOffsList: above("commission-sign-offs-list"),
  signOffsFilter: below("commission-sign-offs-filter"),
});

export const commissionStatementWalkthrough = walkthrough("commission-statement-v1", {
  statementSummary: below("commission-statement-summary"),
  statementLines: above("commission-statement-lines"),
  statementHistory: above("commission-statement-history"),
});

export const commissionCreateStatementsWalkthrough = walkthrough("commission-create-statements-v1", {
  createPeople: below("commission-create-people"),
  createEvents: above("commission-create-events"),
});

export const eventSignOffWalkthrough = walkthrough("event-sign-off-v1", {
  signOffState: below("commission-sign-off-state"),
  signOffAction: above("commission-sign-off-action"),
  signOffHistory: above("commission-sign-off-history"),
});

export const myPayoutsWalkthrough = walkthrough("my-payouts-v1", {
  myPayoutsList: above("commission-my-payouts-list"),
});

/**
 * Uses the same two anchors and step keys as commissionStatementWalkthrough, without its history
 * step. Renaming either anchor means changing both walkthroughs.
 */
export const myPayoutStatementWalkthrough = walkthrough("my-payout-statement-v1", {
  statementSummary: below("commission-statement-summary"),
  statementLines: above("commission-statement-lines"),
});

/**
 * Leaves out myPayoutStatementWalkthrough, which loses nothing: its statementSummary and
 * statementLines come in with the same values from commissionStatementWalkthrough.
 */
export const commissionPayoutAnchors = {
  ...commissionBankDetailsWalkthrough.anchors,
  ...payoutDetailsWalkthrough.anchors,
  ...commissionPayoutsWalkthrough.anchors,
  ...commissionSignOffsWalkthrough.anchors,
  ...commissionStatementWalkthrough.anchors,
  ...commissionCreateStatementsWalkthrough.anchors,
  ...eventSignOffWalkthrough.anchors,
  ...myPayoutsWalkthrough.anchors,
};
