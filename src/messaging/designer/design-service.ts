/*
 * Reads a single design together with its document, and saves a design as new or changed. The
 * list's copy is used where it has blocks of its own; otherwise the design is fetched by its id.
 */
import { apiClient } from "@/kernel/api/api-client";
import { useQuery } from "@tanstack/react-query";
import { field, parse, readSaved, toSnakeCase, UnreadableAnswer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { hasOwnBlocks, type EmailDesignDocument } from "../design-document";
import { messagingPath } from "../hub/messaging-api";
import { MessagingDesign } from "../hub/messaging-records";

export interface DesignInput {
  /** A new design has neither id nor version. */
  id?: string;
  version?: number;
  name: string;
  designDocument: EmailDesignDocument | null;
}

/** A design with its document, which a list may leave out. Without one, it would be saved as an empty design. */
export const WholeDesign = field((value) => {
  const { designDocument, ...design } = parse(MessagingDesign, value);
  if (!designDocument) throw new UnreadableAnswer("The design lacks its document.");
  // Returns the document separately so that its type no longer allows null.
  return { ...design, designDocument };
});

export function useWholeDesign(brandId: string, listed: MessagingDesign | undefined) {
  const isWhole = hasOwnBlocks(listed?.designDocument);
  const path = messagingPath(brandId, "designs", listed?.id ?? "");
  // Without a listed design the path has an empty id, so the query must stay disabled then.
  const read = useQuery({ ...recordQuery({ path, of: WholeDesign }), enabled: !!listed && !isWhole });
  return { ...read, data: isWhole ? listed : listed && read.data };
}

/**
 * The id chooses between patch and post and goes into the path, not the body; the version stays in
 * the body.
 */
export async function saveDesign(brandId: string, { id, ...input }: DesignInput, attempt: Attempt) {
  const body = toSnakeCase(input);
  const answer = id
    ? apiClient.patch(messagingPath(brandId, "designs", id), body, attempt)
    : apiClient.post(messagingPath(brandId, "designs"), body, attempt);
  return readSaved(MessagingDesign, await answer, { id, name: input.name });
}
