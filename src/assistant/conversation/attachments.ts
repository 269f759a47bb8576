/*
 * Turns a chosen file into a base64 attachment for the agent, or into a translated text that says
 * why it can't be one. A single map from extension to media type feeds both the file input's
 * filter and the later check, so the two agree. Type, emptiness and size are checked before the
 * read, so a file that fails them is not read at all. A failure of the read itself is caught and
 * worded as a refusal too.
 */
import { t } from "i18next";
import { comma } from "@/kit/values/sentences";
import { extensionOf, IMPORT_FILES, MIB } from "../protocol/ad-video-import";
import { isRecord, textOrNull } from "../protocol/outside-value";
import type { AgentAttachment } from "../protocol/run-records";

export const IMAGE_TYPES = IMPORT_FILES.thumbnail.types;
const ATTACHMENT_TYPES = new Map([...IMAGE_TYPES, ["pdf", "application/pdf"]]);
const LARGEST_MB = 5;
const ABORTED = "File read was aborted.";

/** For a file input's `accept`. */
export const ATTACHMENT_ACCEPT = [...ATTACHMENT_TYPES.keys()].map((extension) => `.${extension}`).join(",");

export const megabytesOf = (bytes: number): number => Math.round((bytes / MIB) * 10) / 10;

export function readFileAsBase64(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener("error", () => reject(reader.error ?? new Error("FileReader failed.")));
    reader.addEventListener("abort", () => reject(new Error(ABORTED)));
    reader.addEventListener("load", () => {
      if (typeof reader.result !== "string") return reject(new Error("FileReader returned non-string result."));
      // The result is a data URL: of "data:image/png;base64,iVBO" only "iVBO" is kept.
      const [, data] = reader.result.split(";base64,");
      if (data === undefined) reject(new Error("FileReader did not return a base64 data URL."));
      else resolve(data);
    });
    reader.readAsDataURL(file);
  });
}

function describeReadError(failure: unknown): string {
  // A plain Error gives its bare message, with no name in front; readAgentAttachment relies on
  // this when it compares the message with ABORTED.
  if (failure instanceof Error && ["Error", ""].includes(failure.name)) return failure.message || "FileReader failed.";
  const words = isRecord(failure) ? [failure.name, failure.message].filter(textOrNull) : [];
  return words.join(": ") || String(failure);
}

const refusal = (name: string, values = {}) => ({ error: t(`agent:composer.errors.${name}`, values) });

/** Never fails: a file that won't do gives the text to show under its name. */
export async function readAgentAttachment(file: File): Promise<{ attachment: AgentAttachment } | { error: string }> {
  const extension = extensionOf(file.name);
  // The extension alone decides the type; file.type isn't consulted.
  const media_type = ATTACHMENT_TYPES.get(extension);
  const allowed = [...ATTACHMENT_TYPES.keys()].join(comma());
  if (!media_type) return refusal("unsupportedAttachmentType", { extension: `.${extension}`, allowed });
  if (!file.size) return refusal("emptyAttachment");
  // A file of exactly LARGEST_MB still passes.
  if (file.size > LARGEST_MB * MIB)
    return refusal("attachmentTooLarge", { size: megabytesOf(file.size), max: LARGEST_MB });
  try {
    const source = { type: "base64", media_type, data: await readFileAsBase64(file) } as const;
    return { attachment: { source, filename: file.name, size_bytes: file.size } };
  } catch (failure) {
    const message = describeReadError(failure);
    return refusal(message === ABORTED ? "attachmentUnavailable" : "attachmentReadFailed", { message });
  }
}
