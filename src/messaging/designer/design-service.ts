import { apiClient } from "@/kernel/api/api-client";
import { readSaved, toSnakeCase } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import type { EmailDesignDocument } from "../design-document";
import { messagingPath } from "../hub/messaging-api";
import { MessagingDesign } from "../hub/messaging-records";

export interface DesignInput {
  /** A new design has neither id nor version. */
  id?: string;
  version?: number;
  name: string;
  designDocument: EmailDesignDocument | null;
}

export async function saveDesign(brandId: string, { id, ...input }: DesignInput, attempt: Attempt) {
  const body = toSnakeCase(input);
  const answer = id
    ? apiClient.patch(messagingPath(brandId, "designs", id), body, attempt)
    : apiClient.post(messagingPath(brandId, "designs"), body, attempt);
  return readSaved(MessagingDesign, await answer, { id, name: input.name });
}
