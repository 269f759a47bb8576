/*
 * Defines the tours of the dashboard, the account and the pages that lead into them. The order of
 * the entries is the order of the steps. Each key is also part of the path to the step's texts, so
 * renaming one means moving its texts, except where a step names its own. What a user has seen is
 * remembered by tour id, so a new id makes a tour unseen again for everybody.
 */
import { above, below, leftOf, nearby, walkthrough } from "../walkthrough";

export const dashboardHomeWalkthrough = walkthrough("dashboard-home-v1", {
  welcome: below("dashboard-welcome"),
  yourInvitations: below("dashboard-your-invitations"),
  personalisedWelcome: below("dashboard-personalised-welcome"),
  manageEvents: below("dashboard-manage-events"),
  manageBrands: below("dashboard-manage-brands"),
  quickActions: nearby("dashboard-quick-actions"),
  eventsList: above("dashboard-events-list"),
});

/**
 * Its last step points at the same anchor as manageEvents in the dashboard's tour, with a text of
 * its own under this id.
 */
export const welcomeBackWalkthrough = walkthrough("welcome-back-v1", {
  banner: below("welcome-back-banner"),
  whatsNew: below("welcome-back-whats-new"),
  askOrin: below("welcome-back-ask-orin"),
  newEvent: below("dashboard-manage-events"),
});

export const accountTwoFactorWalkthrough = walkthrough("account-two-factor-v1", {
  intro: below("account-two-factor-intro"),
  action: below("account-two-factor-action"),
});

export const accountTwoFactorSetupWalkthrough = walkthrough("account-two-factor-setup-v1", {
  start: below("account-two-factor-setup-start"),
  field: below("account-two-factor-setup-field"),
});

export const organiserSetupWalkthrough = walkthrough("organiser-setup-v1", {
  review: below("organiser-setup-review"),
  continue: above("organiser-setup-continue"),
});

export const invitationJoinWalkthrough = walkthrough("invitation-join-v1", {
  summary: below("invitation-join-summary"),
  action: above("invitation-join-action"),
});

export const agentClaimWalkthrough = walkthrough("agent-claim-v1", {
  summary: below("agent-claim-summary"),
  code: below("agent-claim-code"),
  approve: above("agent-claim-approve"),
});

/**
 * These steps name their keys in the agent namespace, so nothing is looked up for them under
 * walkthroughs:steps. The titles are kept apart from the walkthrough texts there, while most
 * bodies have a key under onboarding.walkthrough.
 */
export const onboardingVoiceWalkthrough = walkthrough("onboarding-voice-v3", {
  artwork: below("onboarding-artwork", {
    titleKey: "agent:onboarding.artworkTitle",
    bodyKey: "agent:onboarding.walkthrough.artwork",
  }),
  callControls: above("onboarding-call-controls", {
    titleKey: "agent:onboarding.startCall",
    bodyKey: "agent:onboarding.walkthrough.call",
  }),
  progress: leftOf("onboarding-progress", {
    titleKey: "agent:onboarding.progressTitle",
    bodyKey: "agent:onboarding.progressHint",
  }),
  conversation: above("onboarding-conversation", {
    titleKey: "agent:onboarding.transcriptTitle",
    bodyKey: "agent:onboarding.walkthrough.conversation",
  }),
});
