import { htmlToText } from "@/kernel/format/text";
import { asClock } from "@/kernel/format/wall-clock";

export interface EmailContent {
  subject: string;
  body: string;
}

/** Markup alone is no message, nor is the "+" that older editors leave in an empty one. */
export const hasText = (body: string): boolean => !["", "+"].includes(htmlToText(body));

/** In the order of the choice: each audience's label, and the attribute that addresses it. */
export const AUDIENCES = {
  all: ["audienceAll", "toAll"],
  checked_in: ["audienceCheckedIn", "toCheckedInCustomersOnly"],
  not_checked_in: ["audienceNotCheckedIn", "toNotCheckedInTicketHolders"],
  orders_no_checked_in: ["audienceOrdersNoCheckedIn", "toOrdersWithNoCheckedInTickets"],
  waiting_list: ["audienceWaitingList", "toWaitingList"],
  waiting_list_no_orders: ["audienceWaitingListNoOrders", "toWaitingListWithoutOrders"],
  preregistered: ["audiencePreregistered", "toPreregisteredUsers"],
  preregistered_no_orders: ["audiencePreregisteredNoOrders", "toPreregisteredUsersWithoutOrders"],
  opted_in: ["audienceOptedIn", "toBrandSubscribers"],
  all_event_team_members: ["audienceTeamMembers", "toAllEventTeamMembers"],
  ticket_holders: ["audienceTicketHolders", "toSelected"],
  add_on_holders: ["audienceAddOnHolders", "toSelectedAddonHolders"],
  refunded: ["audienceRefunded", "toRefundedTicketHolders"],
  influencers: ["audienceInfluencers", "toInfluencers"],
  abandoned_carts: ["audienceAbandonedCarts", "toAbandonedCarts"],
  specific_email_holders: ["audienceSpecificEmails", "toSpecificEmailHolders"],
  test: ["audienceSendTest", "toTestEmailFlag"],
} as const;
export type EmailAudienceType = keyof typeof AUDIENCES;

/** What some audiences need said. */
interface Choices {
  toSelected: string[];
  toSelectedAddonHolders: string[];
  specificEmailAddresses: string[];
  toTestEmail: string;
}

type Flag = Exclude<(typeof AUDIENCES)[EmailAudienceType][1], keyof Choices>;

/** An e-mail as the API takes it, and as a caller prefills the composer. */
export type EmailAttributes = Partial<EmailContent & Choices & Record<Flag, boolean>>;

export interface EmailDraft extends EmailContent, Choices {
  audience: EmailAudienceType;
  slotFilters: SlotFilter[];
  marketingDisclaimer: boolean;
  isScheduled: boolean;
  /** On the clocks at the event's venue. */
  scheduleDate: string;
}

// prettier-ignore
const NARROWEST_FIRST: EmailAudienceType[] = [
  "test", "specific_email_holders", "add_on_holders", "ticket_holders", "checked_in", "not_checked_in",
  "orders_no_checked_in", "waiting_list_no_orders", "waiting_list", "preregistered_no_orders", "preregistered",
  "opted_in", "all_event_team_members", "refunded", "influencers", "abandoned_carts",
];

export function audienceOf(attributes: EmailAttributes): EmailAudienceType {
  const isSet = (value: unknown) => (Array.isArray(value) ? value.length > 0 : !!value);
  return NARROWEST_FIRST.find((audience) => isSet(attributes[AUDIENCES[audience][1]])) ?? "all";
}

export const draftOf = (given: EmailAttributes, usual: { subject: string; testAddress: string }): EmailDraft => ({
  audience: audienceOf(given),
  subject: given.subject || usual.subject,
  body: given.body ?? "",
  toSelected: given.toSelected ?? [],
  slotFilters: [ANY_SLOT],
  toSelectedAddonHolders: given.toSelectedAddonHolders ?? [],
  specificEmailAddresses: given.specificEmailAddresses ?? [],
  toTestEmail: given.toTestEmail ?? usual.testAddress,
  marketingDisclaimer: false,
  isScheduled: false,
  scheduleDate: "",
});

export const goesLater = ({ isScheduled, audience }: EmailDraft) => isScheduled && audience !== "test";

/** Names exactly one audience, whatever was chosen for others before. */
export function attributesOf(draft: EmailDraft) {
  const { audience, subject, body, toSelected, toSelectedAddonHolders, specificEmailAddresses, toTestEmail } = draft;
  const choices: Partial<Record<EmailAudienceType, EmailAttributes>> = {
    ticket_holders: { toSelected },
    add_on_holders: { toSelectedAddonHolders },
    specific_email_holders: { specificEmailAddresses },
    test: { toTestEmail: toTestEmail.trim() },
  };
  const when = goesLater(draft) && { scheduleDate: asClock(draft.scheduleDate) };
  return { subject, body, [AUDIENCES[audience][1]]: true, ...choices[audience], ...when };
}

const SLOT_KEYS = ["group", "date", "time"] as const;
type SlotKey = (typeof SLOT_KEYS)[number];

export type Slot = Record<"id" | SlotKey, string>;

/** The accepted values of each field; none accepts all. */
export type SlotFilter = Record<SlotKey, string[]>;

export const ANY_SLOT: SlotFilter = { group: [], date: [], time: [] };

/**
 * The slots that pass all of any one filter; one without a choice counts only while no other has any. Where no slot
 * passes, nobody is meant: never everybody.
 */
export function matchingSlotIds(slots: Slot[], filters: SlotFilter[]): string[] {
  const chosen = filters.filter((filter) => SLOT_KEYS.some((key) => filter[key].length));
  const passes = (slot: Slot, filter: SlotFilter) =>
    SLOT_KEYS.every((key) => !filter[key].length || filter[key].includes(slot[key]));
  return slots
    .filter((slot) => (chosen.length ? chosen : filters).some((filter) => passes(slot, filter)))
    .map(({ id }) => id);
}
