import { getWhiteLabelConfig } from "./frame/white-label";

const PRODUCT_NAME = "Kestrune";

interface Messages {
  copyright?: unknown;
  documentTitle?: unknown;
}
interface NamedConfig {
  messages?: Messages;
  "*"?: { messages?: Messages };
}

const clean = (value: unknown): string => (typeof value === "string" ? value.trim() : "");

const messagesOf = (config: NamedConfig | null | undefined) => config?.messages ?? config?.["*"]?.messages;

/** What the dashboard calls itself: the white-label partner's name, else the product's. */
export function resolveClientName(config: NamedConfig | null = { "*": getWhiteLabelConfig()["*"] }): string {
  const messages = messagesOf(config);
  const template = clean(messages?.documentTitle).replace(/\{.*?\}[\s|–-]*/g, "");
  const title = template.replace(/\s*[–-]\s*Powered by\s+Kestrune.*$/i, "");
  const lastPiece = clean(title.split(/\s-\s/).at(-1));
  return clean(messages?.copyright) || lastPiece.replace(/\s+(Ticketing|Dashboard)$/i, "") || PRODUCT_NAME;
}

// The configuration is loaded before any page is drawn, and stays.
export const useClientName = (): string => resolveClientName();
