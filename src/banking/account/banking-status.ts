import { getI18n } from "react-i18next";

const say = (key: string) => getI18n().t(`banking:${key}`);

/** The label of any status that the provider gives: of an account, a card, a payment. */
export function bankingStatusLabel(status: string): string {
  const key = `status.${status.toLowerCase()}`;
  return say(/^\w+$/.test(status) && getI18n().exists(`banking:${key}`) ? key : "status.notRecognised");
}

const GATE_MESSAGES: Record<string, string> = {
  CREATED: "created",
  SUBMITTED: "submitted",
  ACTION_REQUIRED: "actionRequired",
  SUSPENDED: "suspended",
};

/** Why an account that isn't active can't be used. */
export const accountGateStatusMessage = (status: string): string =>
  say(`wrapper.accountGate.statusMessage.${GATE_MESSAGES[status.toUpperCase()] ?? "unknown"}`);
