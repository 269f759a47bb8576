/*
 * Holds the rules for webhooks that need neither screen nor network: the shape of a record, the
 * formats each notification type allows, the address check, the merge of two edits and the words
 * for failures. A webhook is cut down to its four editable fields, and three such inputs, the
 * starting point and the two edits, go into a merge. The functions leave their arguments
 * unchanged.
 */
import { failureMessage, failureStatus } from "@/kernel/api/failures";
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, moment, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { toSecureWebAddress } from "@/kit/values/web-address";

export const Webhook = record({
  id: number,
  scope: oneOf("brand", "tour", "event"),
  attributeId: number,
  url: text,
  /** Only who added a webhook sees all of its address. */
  urlIsPartial: flag,
  version: text,
  notificationType: text,
  responseFormat: text,
  method: text,
  source: textOr("local"),
  enabled: flag,
  createdAt: moment,
  createdBy: optional(record({ name: text })),
});
export type Webhook = Infer<typeof Webhook>;
export type WebhookScope = Webhook["scope"];
export type WebhookInput = Pick<Webhook, "url" | "notificationType" | "responseFormat" | "enabled">;

export interface WebhookTestResult {
  delivered: boolean;
  /** What the address answered with. */
  statusCode: number | null;
  message: string;
}

/** The API's values, each with the key of its texts. */
const ORDER_FORMATS = {
  full_order: "fullOrder",
  zapier: "zapier",
  standard: "standard",
  symmetry: "symmetry",
  iterable: "iterable",
};
const EVENT_FORMATS = { summary: "summary", detailed: "detailed", standard: "standardEvent" };

export const NOTIFICATION_TYPES: Record<string, string> = {
  orders: "orders",
  new_events: "newEvents",
  event_updates: "eventUpdates",
  event_published: "eventPublished",
};

export const isEventChange = (type: string): boolean => type !== "orders" && type in NOTIFICATION_TYPES;

/**
 * A type that is neither orders nor an event change gets an empty record instead of undefined, so
 * callers can look into the result without a check.
 */
export function formatsOf(type: string): Record<string, string> {
  if (type === "orders") return ORDER_FORMATS;
  return isEventChange(type) ? EVENT_FORMATS : {};
}

export const NEW_WEBHOOK: WebhookInput = {
  url: "",
  notificationType: "orders",
  responseFormat: "full_order",
  enabled: true,
};

export const inputOf = ({ url, notificationType, responseFormat, enabled }: Webhook): WebhookInput => ({
  url,
  notificationType,
  responseFormat,
  enabled,
});

export function addressProblem(typed: string): "https" | "invalid" | undefined {
  const url = typed.trim();
  if (!/^https:\/\//i.test(url)) return "https";
  // Whitespace or an ellipsis rules an address out, and the host needs a dot between word
  // characters: "example.com" has one, "orders" has not. The order matters, because new URL throws
  // on text it cannot parse and so comes after the check by toSecureWebAddress.
  const isFull = !/[\s…]/.test(url) && toSecureWebAddress(url) && /\w\.\w/.test(new URL(url).hostname);
  return isFull ? undefined : "invalid";
}

interface WebhookMergeResult {
  values: WebhookInput;
  bothChanged: boolean;
  hiddenAddressMayHaveChanged: boolean;
  teammateAddress: string | null;
}

/** My edit of `base` on top of a teammate's. Where we both changed a setting theirs shows, but my address stays. */
export function mergeWebhookEdit(
  mine: WebhookInput,
  base: WebhookInput,
  theirs: WebhookInput,
  isAddressHidden: boolean,
): WebhookMergeResult {
  let bothChanged = false;
  function merged<Name extends keyof WebhookInput>(name: Name): WebhookInput[Name] {
    if (theirs[name] === base[name]) return mine[name];
    bothChanged ||= mine[name] !== base[name] && mine[name] !== theirs[name];
    return theirs[name];
  }
  const isAddressMine = mine.url !== base.url;
  // Needs three different addresses: A changed to B by me and C by them counts, but B by both does
  // not.
  const isAddressTheirsToo = isAddressMine && theirs.url !== base.url && theirs.url !== mine.url;
  const values = {
    url: isAddressMine ? mine.url : theirs.url,
    notificationType: merged("notificationType"),
    responseFormat: merged("responseFormat"),
    enabled: merged("enabled"),
  };
  // One of us chose a format for orders while the other turned to event changes, or the other way round.
  const fits = ({ notificationType, responseFormat }: WebhookInput) => responseFormat in formatsOf(notificationType);
  if (fits(mine) && fits(theirs) && !fits(values)) {
    Object.assign(values, { notificationType: theirs.notificationType, responseFormat: theirs.responseFormat });
    bothChanged = true;
  }
  // With a hidden address the teammate's change cannot be shown, so any change of mine raises the
  // flag and teammateAddress stays null.
  return {
    values,
    bothChanged,
    hiddenAddressMayHaveChanged: isAddressHidden && isAddressMine,
    teammateAddress: !isAddressHidden && isAddressTheirsToo ? theirs.url : null,
  };
}

export function webhookErrorMessage(
  failure: unknown,
  action: "save" | "toggle" | "delete" | "test",
  t: (key: string) => string,
): string {
  const status = failureStatus(failure);
  // No status is taken to mean that no answer came, whatever the action was.
  if (!status) return t("errors.connection");
  if (status === 429) return t(action === "test" ? "errors.testRateLimited" : "errors.rateLimited");
  if (status === 403) return t("errors.noAccess");
  if (status === 404) return t("errors.notFound");
  if (status === 409) return t(action === "save" ? "errors.changed" : "errors.changedList");
  const failed = t(`errors.${action}Failed`);
  // Only a 422 can show the server's own explanation; the text for the action is the fallback when
  // it has none.
  return status === 422 ? failureMessage(failure, failed) : failed;
}
