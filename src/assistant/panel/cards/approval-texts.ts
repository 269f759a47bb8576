import { exists, t } from "i18next";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { cutText } from "@/kit/values/cut-text";
import { labelled } from "@/kit/values/labelled";
import { isFilledText, isRecord, textOrNull } from "../../protocol/outside-value";
import type { PlainRecord } from "../../protocol/run-records";
import { inWords, toolLabel } from "../log/log-labels";

export function approvalActionTitle(toolName: string, input: unknown): string | undefined {
  if (!isRecord(input)) return undefined;
  const { event_id: id, enabled, selector, _hit_label: label } = input;
  switch (toolName) {
    case "publish_event":
      return t("agent:actions.publishEvent", { id });
    case "update_event_dashboard_refunds":
      return t(enabled === true ? "agent:actions.enableRefunds" : "agent:actions.disableRefunds", { id });
    case "page_submit":
      return t(typeof selector === "string" ? "agent:actions.submitForm" : "agent:actions.submitFormFallback", {
        selector,
      });
    case "computer":
    case "page_click":
      return typeof label === "string" ? t("agent:actions.clickButton", { label }) : undefined;
    default:
      return undefined;
  }
}

/** A reason is a sentence, or a JSON record with one. */
function recordOf(reason: string): PlainRecord | undefined {
  try {
    return reason.startsWith("{") ? JSON.parse(reason) : undefined;
  } catch {
    return undefined;
  }
}

export function approvalReasonText(reason = ""): string | undefined {
  const record = recordOf(reason);
  return (record ? [record.message, record.reason, record.summary] : [reason]).find(isFilledText);
}

export const approvalWarnings = (reason = ""): { code: string; message: string }[] =>
  readList(recordOf(reason)?.warnings)
    .map(readRecord)
    .flatMap(({ code, message }) => (isFilledText(code) && isFilledText(message) ? [{ code, message }] : []));

/** How the page is used stands in the title and on the screen. */
export const IN_PAGE = /^(computer|page_\w+)$/;
const MANNER = new Set(["action", "coordinate", "start_coordinate", "selector"]);

const nameOf = (toolName: string, key: string): string => {
  const known = [`agent:inputs.ofTool.${toolName}.${key}`, `agent:inputs.names.${key}`].find((text) => exists(text));
  return known ? t(known) : inWords(key);
};

/** Nothing is pushed out of sight by signs that show nothing. */
const displayOf = (value: unknown): string => {
  if (typeof value === "boolean") return t(value ? "agent:inputs.on" : "agent:inputs.off");
  const text = typeof value === "string" ? value : JSON.stringify(value);
  return text.replaceAll(/[\s\p{DI}\u2800\uFFF9-\uFFFC]{9,}/gu, (gap) =>
    /[\n\r\u2028\u2029]/.test(gap) ? "\n\n" : " ",
  );
};

/** Every field, whole: the user approves what they see. The words of a button stand in the title. */
export function approvalInputRows(
  toolName: string,
  { _hit_label, _about, _fields, ...input }: PlainRecord,
): { key: string; display: string }[] {
  const given = Object.entries(input).filter(([key]) => !(IN_PAGE.test(toolName) && MANNER.has(key)));
  return [
    ...given.map(([key, value]) => ({ key: displayOf(nameOf(toolName, key)), display: displayOf(value) })),
    ...Object.entries(readRecord(_fields)).map(([key, value]) => ({ key, display: displayOf(value) })),
  ];
}

const LONGEST_SPOKEN = 200;
const isTooLong = (text: string) => text.length > LONGEST_SPOKEN;
/** Ends at a whole word, in languages that have spaces between them. */
const shorten = (text: string) =>
  isTooLong(text) ? `${cutText(text, LONGEST_SPOKEN).replace(/\s+\S{0,30}$/, "")}…` : text;

/** A page's fields are named in the user's language. */
const ACCOUNT_OR_CARD = /iban|clabe|account|card|konto|compte|cuenta|tili|rekening|сч[её]т|口座/i;

/** Who stands by hears it too: an account or a card is told by its last digits, as on the bank's pages. */
const withShortNumbers = (input: PlainRecord): PlainRecord =>
  JSON.parse(JSON.stringify(input), (name: string, value: unknown) =>
    ACCOUNT_OR_CARD.test(name) && /^(?=(\D*\d){6})[A-Z\d -]{6,40}$/i.test(String(value))
      ? `•••• ${String(value).replaceAll(/[ -]/g, "").slice(-4)}`
      : value,
  );

/**
 * What a caller hears of the card: the action with all that it is done with, why it is asked about, and what to beware
 * of. A title tells the tool's own input, though not what the page's form holds.
 */
export function spokenApproval(toolName: string, input: PlainRecord, reason: string): string {
  const title = approvalActionTitle(toolName, input);
  const untold = title ? { _fields: input._fields } : input;
  const fields = approvalInputRows(toolName, withShortNumbers(untold));
  const about = textOrNull(input._about) ?? "";
  return [
    [title ?? toolLabel(toolName), ...fields.map(({ key, display }) => labelled(key, shorten(display)))].join(", "),
    shorten(about),
    approvalReasonText(reason),
    ...approvalWarnings(reason).map(({ message }) => message),
    [about, ...fields.map(({ display }) => display)].some(isTooLong) ? t("agent:call.restOnScreen") : undefined,
  ]
    .flatMap((text) => text?.replace(/\.$/, "") || [])
    .join("; ");
}
