/*
 * Builds the guided walkthroughs for the contract, paperwork, schedule, advancing, hire, inbox and
 * document screens as constants, while the module loads. A walkthrough joins an id to named steps,
 * and a step calls a placement helper with an anchor name and, on some screens, a text location
 * made by textsIn. Small arrow functions assemble those locations from a fixed prefix. They are
 * const and get called during loading, so they must stay above the first walkthrough that uses
 * them.
 */
import { above, below, textsIn, walkthrough } from "../walkthrough";

/**
 * Expects the full anchor name: "em-contracts-new" gives the key
 * eventContracts:walkthrough.em-contracts-new. Renaming an anchor in a call below therefore also
 * moves the place its wording is read from.
 */
const contractsTexts = (anchor: string) => textsIn(`eventContracts:walkthrough.${anchor}`);

export const contractsWalkthrough = walkthrough("em-contracts-v1", {
  header: below("em-contracts-header", contractsTexts("em-contracts-header")),
  views: below("em-contracts-views", contractsTexts("em-contracts-views")),
  new: below("em-contracts-new", contractsTexts("em-contracts-new")),
  list: above("em-contracts-list", contractsTexts("em-contracts-list")),
});

/**
 * Takes its wording through contractsTexts, so the texts sit in eventContracts next to the
 * contract ones although the anchors have a prefix of their own.
 */
export const paperworkWalkthrough = walkthrough("em-paperwork-v1", {
  panel: below("em-paperwork-panel", contractsTexts("em-paperwork-panel")),
  inbox: below("em-paperwork-inbox", contractsTexts("em-paperwork-inbox")),
  add: below("em-paperwork-add", contractsTexts("em-paperwork-add")),
  acts: above("em-paperwork-acts", contractsTexts("em-paperwork-acts")),
});

export const scheduleWalkthrough = walkthrough("em-schedule-v1", {
  mode: below("em-schedule-mode"),
  timeline: above("em-schedule-timeline"),
  add: below("em-schedule-add"),
});

export const eventDayWalkthrough = walkthrough("em-event-day-v1", { form: above("em-event-day-form") });

/**
 * Expects the short step name, not the anchor: "who" gives eventContractBatches:walkthrough.who
 * while the anchor is em-contract-batch-who. Anchor and text key can thus be renamed separately.
 */
const batchTexts = (step: string) => textsIn(`eventContractBatches:walkthrough.${step}`);

export const contractBatchWalkthrough = walkthrough("em-contract-batch-v1", {
  who: below("em-contract-batch-who", batchTexts("who")),
  template: above("em-contract-batch-template", batchTexts("template")),
  mode: above("em-contract-batch-mode", batchTexts("mode")),
});

/**
 * Shared with advanceWalkthrough, whose contacts step uses the anchor em-advancing-contacts and
 * the key eventAdvancing:walkthrough.contacts. A change to this prefix moves the wording of both
 * walkthroughs.
 */
const advancingTexts = (step: string) => textsIn(`eventAdvancing:walkthrough.${step}`);

export const advancingWalkthrough = walkthrough("em-advancing-v1", {
  header: below("em-advancing-header", advancingTexts("header")),
  filters: below("em-advancing-filters", advancingTexts("filters")),
  list: above("em-advancing-list", advancingTexts("list")),
});

/**
 * Serves three of the four steps of advanceWalkthrough; the fourth, contacts, reads from
 * eventAdvancing instead.
 */
const advancePlanTexts = (step: string) => textsIn(`eventAdvancePlan:walkthrough.${step}`);

/** Of an opened advance. */
export const advanceWalkthrough = walkthrough("em-advance-plan-v1", {
  answers: below("em-advance-plan-answers", advancePlanTexts("answers")),
  party: below("em-advance-plan-party", advancePlanTexts("party")),
  allowances: below("em-advance-plan-allowances", advancePlanTexts("allowances")),
  contacts: below("em-advancing-contacts", advancingTexts("contacts")),
});

const hireListsTexts = (step: string) => textsIn(`eventHireLists:walkthrough.${step}`);

export const hireListsWalkthrough = walkthrough("em-hire-lists-v1", {
  header: below("em-hire-lists-header", hireListsTexts("header")),
  views: below("em-hire-lists-views", hireListsTexts("views")),
  lines: above("em-hire-lists-lines", hireListsTexts("lines")),
  suppliers: below("em-hire-lists-suppliers", hireListsTexts("suppliers")),
});

/** On the page of an act, a stage or a day. */
export const hubsWalkthrough = walkthrough("em-hubs-v1", {
  performer: above("em-hubs-performer"),
  stage: above("em-hubs-stage"),
  day: above("em-hubs-day"),
  search: below("em-hubs-search"),
});

export const inboxWalkthrough = walkthrough("em-inbox-v1", {
  threads: below("em-inbox-threads"),
  conversation: above("em-inbox-conversation"),
});

export const meetingsWalkthrough = walkthrough("em-meetings-v1", {
  send: below("em-meetings-send"),
  calls: below("em-meetings-calls"),
});

/** Of the dialog that shows the brand's mailboxes. */
export const connectionsWalkthrough = walkthrough("em-ingest-setup-v1", {
  context: below("em-ingest-setup-context"),
  address: below("em-ingest-setup-address"),
});

/**
 * Goes back to full anchor names, like contractsTexts. Passing just "make" would point at
 * eventDocumentPacks:walkthrough.make rather than at
 * eventDocumentPacks:walkthrough.em-document-packs-make.
 */
const packsStep = (anchor: string) => textsIn(`eventDocumentPacks:walkthrough.${anchor}`);

export const packsWalkthrough = walkthrough("em-document-packs-v1", {
  header: below("em-document-packs-header", packsStep("em-document-packs-header")),
  make: below("em-document-packs-make", packsStep("em-document-packs-make")),
  list: above("em-document-packs-list", packsStep("em-document-packs-list")),
});

const staffDocumentsStep = (step: string) => textsIn(`eventStaffDocuments:walkthrough.${step}`);

export const staffDocumentsWalkthrough = walkthrough("em-staff-documents-v1", {
  header: below("em-staff-documents-header", staffDocumentsStep("header")),
  requirements: below("em-staff-documents-requirements", staffDocumentsStep("requirements")),
  people: above("em-staff-documents-people", staffDocumentsStep("people")),
  induction: below("em-staff-documents-induction", staffDocumentsStep("induction")),
});
