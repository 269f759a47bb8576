/*
 * Builds the walkthroughs for guest start, the event wizard, event editing and settings, forms,
 * templates, the event site and accommodation. The wizard has a separate walkthrough for each of
 * several stages, and the anchors of three of them are merged into one map. The form editor's
 * walkthroughs reuse anchors and wording of the main forms walkthrough through a helper that reads
 * its id, so that walkthrough has to be declared before them.
 */
import { above, at, below, leftOf, rightOf, textsIn, walkthrough } from "../walkthrough";

export const guestStartWalkthrough = walkthrough("guest-start-v1", {
  form: below("guest-start-form"),
  panel: leftOf("guest-start-panel"),
  continue: above("guest-start-continue"),
});

export const eventWizardTemplateWalkthrough = walkthrough("event-wizard-template-v2", {
  assistant: below("wizard-template-assistant"),
  grid: below("wizard-template-grid"),
  scratch: above("wizard-template-scratch"),
});

export const eventWizardTemplateQuestionsWalkthrough = walkthrough("event-wizard-template-questions-v1", {
  strategy: below("wizard-template-strategy"),
  figures: below("wizard-template-figures"),
  summary: leftOf("wizard-template-summary"),
  editor: above("wizard-template-editor"),
  use: above("wizard-template-use"),
});

/**
 * The step keys carry the name of their wizard stage, except stepper, because these anchors are
 * merged with those of two other stages. A plain key such as form could collide there.
 */
export const eventWizardBasicsWalkthrough = walkthrough("event-wizard-basics-v2", {
  stepper: below("wizard-stepper"),
  basicsForm: rightOf("wizard-basics-form"),
  basicsTime: rightOf("wizard-basics-time"),
  basicsType: rightOf("wizard-basics-type"),
  basicsVenue: above("wizard-basics-venue"),
  basicsDescription: above("wizard-basics-description"),
});

export const eventWizardEssentialsWalkthrough = walkthrough("event-wizard-essentials-v1", {
  essentialsRewards: rightOf("wizard-essentials-rewards"),
  essentialsSales: rightOf("wizard-essentials-sales"),
  essentialsAntiScalping: rightOf("wizard-essentials-anti-scalping"),
  essentialsFees: above("wizard-essentials-fees"),
});

export const eventWizardTicketsWalkthrough = walkthrough("event-wizard-tickets-v1", {
  ticketsTypes: rightOf("wizard-tickets-types"),
  ticketsTables: rightOf("wizard-tickets-tables"),
  ticketsAddons: above("wizard-tickets-addons"),
  ticketsFundlark: above("wizard-tickets-fundlark"),
  toolbar: above("wizard-toolbar"),
});

/**
 * Merges three stages into one flat map. In an object spread the later value silently replaces an
 * earlier one with the same key, so step keys must stay unique across the three; prefixes such as
 * basics, essentials and tickets see to that. The two template walkthroughs are not part of the
 * map.
 */
export const eventWizardAnchors = {
  ...eventWizardBasicsWalkthrough.anchors,
  ...eventWizardEssentialsWalkthrough.anchors,
  ...eventWizardTicketsWalkthrough.anchors,
};

export const eventEditWalkthrough = walkthrough("event-edit-v1", {
  details: below("event-edit-details"),
  times: above("event-edit-times"),
  venue: above("event-edit-venue"),
  description: above("event-edit-description"),
  images: above("event-edit-images"),
});

export const eventSettingsWalkthrough = walkthrough("event-settings-v3", {
  options: below("event-settings-options"),
  supersededEvent: leftOf("event-settings-superseded-event"),
  accessControls: above("event-settings-access-controls"),
  walletPasses: above("event-settings-wallet-passes"),
  ticketDesign: above("event-settings-ticket-design"),
  seats: above("event-settings-seats"),
  buyerCopy: above("event-settings-buyer-copy"),
  metaPixels: above("event-settings-meta-pixels"),
  trackingPixels: above("event-settings-tracking-pixels"),
  advancedOptions: above("event-settings-advanced-options"),
  save: above("event-settings-save"),
});

/**
 * Its id and three of its anchors, for questions, add and routing, are used again by the form
 * editor walkthroughs below. Raising the version here also changes the text keys they ask for.
 */
export const eventFormsWalkthrough = walkthrough("event-forms-v1", {
  create: below("event-forms-create"),
  start: rightOf("event-forms-start"),
  questions: above("event-forms-questions"),
  add: above("event-forms-add"),
  routing: above("event-forms-routing"),
  answers: above("event-forms-answers"),
});

// The steps that lie inside the form's editor come up again when their tab is first opened.
const inFormEditor = (id: string) => above(id, textsIn(`walkthroughs:steps.${eventFormsWalkthrough.id}.${id}`));

/**
 * Both steps get their text key from the id of the forms walkthrough, not from this one's.
 * "event-forms-add" becomes walkthroughs:steps.event-forms-v1.event-forms-add, so the wording is
 * shared and this id can change without moving it.
 */
export const formQuestionsWalkthrough = walkthrough("event-form-questions-v1", {
  questions: inFormEditor("event-forms-questions"),
  add: inFormEditor("event-forms-add"),
});

export const formRoutingWalkthrough = walkthrough("event-form-routing-v1", {
  routing: inFormEditor("event-forms-routing"),
});

export const eventTemplatesWalkthrough = walkthrough("event-templates-v1", {
  intro: below("event-templates-intro"),
  share: below("event-templates-share"),
  list: above("event-templates-list"),
});

export const eventTemplateShareWalkthrough = walkthrough("event-template-share-v1", {
  event: below("event-templates-form-event"),
  wording: below("event-templates-form-wording"),
  anchor: above("event-templates-form-anchor"),
});

export const eventSiteWalkthrough = walkthrough("event-site-v1", {
  start: below("event-site-start"),
  templates: below("event-site-templates"),
  buildAi: above("event-site-build-ai"),
  blank: above("event-site-blank"),
});

/**
 * The intro step names the anchor of the tabs step as well, through at. Renaming
 * accommodation-tabs therefore means changing it in both steps.
 */
export const accommodationWalkthrough = walkthrough("accommodation-v1", {
  intro: below("accommodation-intro", at("accommodation-tabs")),
  tabs: below("accommodation-tabs"),
  addProperty: below("accommodation-add-property"),
});
