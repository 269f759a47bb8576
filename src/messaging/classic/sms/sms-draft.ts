import { htmlToText } from "@/kernel/format/text";

export const SMS_LIMIT = 480;

/** The scopes that the API takes, with their labels. */
export const SMS_SCOPES = {
  all: "allTicketHolders",
  checked_in: "checkedInOnly",
  opted_in: "optedInHolders",
  ticket_holders: "specificTicketHolders",
  add_on_holders: "specificAddonHolders",
  refunded: "refundedHolders",
  preregistered: "preregisteredHolders",
  preregistered_no_orders: "preregisteredHoldersNoOrders",
  influencers: "allInfluencers",
  event_team: "allEventTeam",
  brand_team: "allBrandTeam",
} as const;

export interface SmsDraft {
  scope: keyof typeof SMS_SCOPES | "";
  /** The editor's HTML. */
  SMSBodyTags: string;
  status_checked_in: boolean;
  ticket_holders: string[];
  add_on_holders: string[];
}

export const BLANK_SMS: SmsDraft = {
  scope: "",
  SMSBodyTags: "",
  status_checked_in: false,
  ticket_holders: [],
  add_on_holders: [],
};

const bare = (address: string) => address.replace(/^(https?:\/\/|mailto:|tel:)/i, "").replace(/\/$/, "");

/** What is sent of the editor's HTML. A text holds no links, so each one's address goes beside its words. */
function wordsOf(html: string): string {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  for (const link of body.querySelectorAll("a[href]")) {
    const address = link.getAttribute("href") ?? "";
    if (!link.textContent.includes(bare(address))) link.append(` ${address.replace(/^(mailto|tel):/i, "")}`);
  }
  return htmlToText(body.innerHTML);
}

/** Counts what is sent, not what the editor holds. */
export const smsLengthOf = (html: string): number => wordsOf(html).length;

export function smsBodyOf({ scope, SMSBodyTags, status_checked_in, ticket_holders, add_on_holders }: SmsDraft) {
  const message = { content: wordsOf(SMSBodyTags), scope };
  if (scope === "ticket_holders")
    return { ...message, scopeData: { status_checked_in, ticket_holders_ids: ticket_holders } };
  return scope === "add_on_holders" ? { ...message, scopeData: { add_on_holders_ids: add_on_holders } } : message;
}
