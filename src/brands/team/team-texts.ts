/*
 * Finds the words for a team's pages by scope. Each scope has a table from short names to full
 * translation keys, and the tables build on one another: an event starts from the brand's and a
 * tour from the event's, replacing what reads differently. `useTeamTexts` picks the table and
 * returns the functions with which components get their texts.
 */
import { useTranslation } from "react-i18next";
import type { TeamScope } from "../team-invitations";

/**
 * Has to hold every name, since the type of `say` is taken from its keys and the other tables fall
 * back on it.
 */
const brand = {
  members: "brands:team.teamMembersTitle",
  invitations: "brands:team.invitationsTitle",
  add: "brands:team.addTeamMember",
  inviteTitle: "team:modal.title",
  searchMembers: "brands:team.searchMembersPlaceholder",
  searchInvitations: "brands:team.searchInvitationsPlaceholder",
  noMembers: "brands:team.noMembersFound",
  noInvitations: "brands:team.noInvitationsFound",
  resent: "brands:team.invitationResent",
  cancelTitle: "brands:team.cancelInvitationTitle",
  cancelQuestion: "brands:team.cancelInvitationConfirm",
  removeQuestion: "brands:team.removeConfirm",
  staysByBrand: "brands:team.staysByParentBrand",
  linkTitle: "brands:team.invitePromotersTitle",
  linkLabel: "brands:team.invitePromotersLinkLabel",
  fromBrand: "brands:team.fromParentBrand",
  fromBrandTooltip: "brands:team.fromParentBrandTooltip",
};

/**
 * `members`, `add` and `resent` are among those that stay the brand's.
 */
const event = {
  ...brand,
  invitations: "events:team.cardTitleInvitations",
  searchMembers: "events:team.searchMembers",
  searchInvitations: "events:team.searchInvitations",
  noMembers: "events:team.noMembersFound",
  noInvitations: "events:team.noInvitationsFound",
  removeQuestion: "events:team.removeFromEventConfirm",
  staysByBrand: "brands:team.staysByBrand",
  linkTitle: "events:team.invitePromotersTitle",
  linkLabel: "events:team.promoterLinkDescription",
  fromBrand: "events:team.fromBrand",
  fromBrandTooltip: "events:team.inheritedFromBrand",
};

/**
 * What isn't replaced comes from the event first: `staysByBrand` is the event's wording here, not
 * the one about a parent brand.
 */
const tour = {
  ...event,
  members: "events:tours.teamMembers",
  invitations: "events:tours.teamInvitations",
  add: "events:tours.inviteNewTeamMember",
  inviteTitle: "events:tours.newTeamInvitation",
  noMembers: "events:tours.noMembersFound",
  resent: "events:tours.invitationResentSuccess",
  cancelTitle: "events:tours.invitationCancel",
  cancelQuestion: "events:tours.cancelInvitationConfirm",
  removeQuestion: "events:tours.removeMemberConfirm",
  linkLabel: "events:tours.copyPromoterInvitationLink",
};

const TEXTS = { brand, event, tour };

/**
 * The endings of translation keys: `staff` gives `roleLabelDoorStaff`.
 */
const ROLE_LABELS: Record<string, string | undefined> = {
  owner: "Owner",
  admin: "Admin",
  producer: "Producer",
  stats: "Stats",
  limited_stats: "LimitedStats",
  promoter: "Promoter",
  curator: "Curator",
  support: "CustomerSupport",
  limited_support: "LimitedSupport",
  staff: "DoorStaff",
  agent: "Agent",
  onsite: "Onsite",
  marketing: "Marketing",
};

/** `t` has the words that all teams share, `say` those that differ between an event, a brand and a tour. */
export function useTeamTexts(scope: TeamScope) {
  const { t } = useTranslation("brands", { keyPrefix: "team" });
  // Has no prefix, because the keys in the tables name their namespace themselves, as in
  // `events:team.fromBrand`.
  const { t: anywhere } = useTranslation(["brands", "events", "team"]);
  return {
    t,
    say: (name: keyof typeof brand, values: Record<string, unknown> = {}) => anywhere(TEXTS[scope][name], values),
    // A role without an entry is shown as it is, so an unknown one still has a label.
    roleLabel: (role: string) => (ROLE_LABELS[role] ? t(`roleLabel${ROLE_LABELS[role]}`) : role),
  };
}
