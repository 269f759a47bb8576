import type { TFunction } from "i18next";
import { addressWords } from "../kit/values/email-address.ts";
import type { CampaignAudience, Channel, Purpose } from "./hub/messaging-records.ts";

export const MAX_AUDIENCE_EMAILS = 500;

interface Addressing {
  channel: Channel;
  purpose: Purpose;
  hasEvent: boolean;
}

// prettier-ignore
const OF_EVENT = [
  "event_all", "event_ticket_types", "event_addon_holders", "event_checked_in", "event_not_checked_in",
  "event_orders_no_checked_in", "event_waiting_list", "event_waiting_list_all", "event_preregistered",
  "event_preregistered_all", "event_refunded", "event_influencers", "event_team",
];

/** They asked to hear when there are tickets, whatever else they agreed to. */
export const askedForTickets = ({ type }: { type: string }): boolean =>
  /^event_(waiting_list|preregistered)(_all)?$/.test(type);

/** The groups that such a message can go to; the first is the usual one. */
export function audienceTypesFor({ channel, purpose, hasEvent }: Addressing): string[] {
  const ofEvent = (...types: string[]) => (hasEvent ? types : []);
  if (purpose === "service")
    return [...ofEvent(...OF_EVENT), ...(channel === "email" ? ofEvent("event_specific_emails") : []), "brand_team"];
  if (channel === "sms") return [...ofEvent("event_sms_opted_in"), "brand_sms_subscribers"];
  return [
    ...ofEvent("event_opted_in"),
    "brand_subscribers",
    // Whoever left their checkout has no ticket to be informed about.
    ...ofEvent("brand_fans_not_attending", "event_abandoned_carts", ...OF_EVENT, "event_specific_emails"),
    "brand_team",
  ];
}

export const audienceOf = (type: string): CampaignAudience => ({ type, ticketTypeIds: [], addOnIds: [], emails: [] });

/** Event information is for ticket holders, also while the event is still to be chosen. */
export const defaultAudienceFor = (message: Addressing): CampaignAudience =>
  audienceOf(message.purpose === "service" ? "event_all" : (audienceTypesFor(message)[0] ?? ""));

/** Whether such a message can go to a group, if need be once its event is chosen. */
export const mayGoTo = (message: Omit<Addressing, "hasEvent">, { type }: CampaignAudience): boolean =>
  audienceTypesFor({ ...message, hasEvent: true }).includes(type);

/**
 * The group of a message whose channel or kind is changed, and the one to remember: what doesn't fit is to be chosen
 * anew, but comes back as soon as it fits again, also in place of one for the channel that was only tried.
 */
export function audienceAfter(
  message: Omit<Addressing, "hasEvent">,
  chosen: CampaignAudience,
  remembered: CampaignAudience | undefined,
) {
  const known = [chosen, remembered].filter((each) => each?.type);
  const fitting = known.find((each) => each && mayGoTo(message, each));
  return { audience: fitting ?? audienceOf(""), remembered: known.find((each) => each !== fitting) };
}

/** The groups that need something chosen: its field, and the text that asks for it. */
const CHOICES = {
  event_ticket_types: ["ticketTypeIds", "ticketTypesPlaceholder"],
  event_addon_holders: ["addOnIds", "addOnsPlaceholder"],
  event_specific_emails: ["emails", "noAddresses"],
} as const;

export function missingChoiceOf(audience: CampaignAudience) {
  const choice = CHOICES[audience.type as keyof typeof CHOICES] as (typeof CHOICES)[keyof typeof CHOICES] | undefined;
  return choice && !audience[choice[0]].length ? choice : undefined;
}

/** Why a message would reach nobody, as a text of the editor. */
export function reasonForNobody(audience: CampaignAudience, purpose: Purpose): string {
  const isAgreed = purpose !== "marketing" || audience.type.endsWith("_team");
  return missingChoiceOf(audience)?.[1] ?? (isAgreed ? "emptyGroup" : "nobodyForMarketing");
}

export const readAddresses = (typed: string): string[] => [...new Set(addressWords(typed.toLowerCase()))];

/** The catalogue's label, else the server's. */
export const audienceLabelOf = (
  t: TFunction,
  { audience, audienceLabel }: { audience: { type: string }; audienceLabel: string },
) => t(`messaging:audiences.${audience.type}`, { defaultValue: audienceLabel || "—" });
