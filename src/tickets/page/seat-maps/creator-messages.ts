import { readRecord } from "@/kernel/api/loose-values";

type CreatorMessage =
  | { type: "SEND_JSON_DATA" | "SAVE_AND_EXIT"; data: unknown }
  | { type: "SEND_IMAGE"; image: string | null }
  | { type: "EXIT" };

/** A JSON text's value; null where there is no text, or an unreadable one. */
export function parseDocument(text: unknown): unknown {
  try {
    return typeof text === "string" ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}

export const toDocumentText = (document: unknown): string | null => (document ? JSON.stringify(document) : null);

/** What the creator said; nothing for a message of another origin or window, or one that means nothing here. */
export function readCreatorMessage(
  event: { origin: string; source: unknown; data: unknown },
  creator: { origin: string; window: unknown },
): CreatorMessage | undefined {
  if (event.origin !== creator.origin || !event.source || event.source !== creator.window) return undefined;
  const { type, data = null, image } = readRecord(parseDocument(event.data));
  if (type === "SEND_JSON_DATA" || type === "SAVE_AND_EXIT") return { type, data };
  if (type === "SEND_IMAGE") return { type, image: typeof image === "string" ? image : null };
  return type === "EXIT" ? { type } : undefined;
}
