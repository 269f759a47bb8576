/*
 * Builds the walkthroughs for the messaging page, its compose dialog, the messaging suite with its
 * composer, and the support inbox. The suite and the composer have separate ids but share one
 * merged anchor map.
 */
import { above, below, leftOf, rightOf, walkthrough } from "../walkthrough";

export const messagingPageWalkthrough = walkthrough("messaging-page-v1", {
  emailCard: below("messaging-email-card"),
  scheduledCard: below("messaging-scheduled-card"),
  smsCard: above("messaging-sms-card"),
});

/**
 * The body step passes a target as well as its anchor. The value is a CSS id selector, so the
 * element's id must stay event-messaging-compose-email-body for it to match.
 */
export const messagingModalWalkthrough = walkthrough("messaging-modal-v1", {
  template: below("messaging-modal-template"),
  body: above("messaging-modal-body", { target: "#event-messaging-compose-email-body" }),
  send: above("messaging-modal-send"),
});

export const messagingSuiteWalkthrough = walkthrough("messaging-suite-v1", {
  intro: below("messaging-suite-intro"),
  nav: below("messaging-suite-nav"),
  suggestions: above("messaging-suite-suggestions"),
  newMessage: below("messaging-suite-new-message"),
  automations: below("messaging-suite-automations"),
  textNumber: above("messaging-suite-text-number"),
});

export const messagingComposerWalkthrough = walkthrough("messaging-composer-v1", {
  composerAudience: rightOf("messaging-composer-audience"),
  composerOrin: leftOf("messaging-composer-orin"),
  composerChecks: leftOf("messaging-composer-checks"),
  composerSend: leftOf("messaging-composer-send"),
});

/**
 * The composer's step keys all begin with composer, which keeps its spread from replacing a suite
 * key.
 */
export const messagingSuiteAnchors = {
  ...messagingSuiteWalkthrough.anchors,
  ...messagingComposerWalkthrough.anchors,
};

export const supportInboxWalkthrough = walkthrough("support-inbox-v1", {
  intro: below("support-inbox-intro"),
  actions: below("support-inbox-actions"),
  filters: below("support-inbox-filters"),
  threads: rightOf("support-inbox-threads"),
  conversation: leftOf("support-inbox-conversation"),
});
