/*
 * Talks to the webhook endpoints and turns their answers into checked records. Listing and
 * creating go through the owner's path, while updating, deleting and testing address a webhook by
 * id and send the version the caller last saw. The query and its key are built here too, so that
 * reads and cache patches meet at the same entry.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { list, parse, readAnswer, UnreadableAnswer } from "@/kernel/api/record";
import { Webhook, type WebhookInput, type WebhookScope, type WebhookTestResult } from "./webhook";

export interface WebhookOwner {
  scope: WebhookScope;
  scopeId: string;
  /** How much of an address shows depends on who looks. */
  viewerId: string;
}

type Versioned = Pick<Webhook, "id" | "version">;

const listPath = ({ scope, scopeId }: WebhookOwner) => `${scope}s/${scopeId}/webhooks`;
/**
 * The version lets the server answer with a conflict when the caller's copy is old. An empty one
 * becomes undefined.
 */
const versionOf = ({ version }: Versioned) => ({ params: { version: version || undefined } });

/**
 * The extra fields are spread last and so override the input's. The switch is sent as 1 or 0.
 */
const toBody = ({ url, enabled, ...others }: WebhookInput, more: object) => ({
  data: { type: "webhook", attributes: { ...others, url: url.trim(), enabled: Number(enabled), ...more } },
});

function readWebhook(answer: { data: unknown }): Webhook {
  const webhook = readAnswer(Webhook, answer);
  // An id of zero or below counts as no webhook, so an answer without a real record fails here
  // instead of entering the list.
  if (webhook.id <= 0) throw new UnreadableAnswer("The answer holds no webhook.");
  return webhook;
}

export const WebhooksApi = {
  async listWebhooks(owner: WebhookOwner, signal?: AbortSignal): Promise<Webhook[]> {
    const { data } = readRecord((await apiClient.get(listPath(owner), { signal })).data);
    // Anything but an array reads as an empty list, and entries without a positive id are dropped.
    return parse(list(Webhook), Array.isArray(data) ? data : []).filter(({ id }) => id > 0);
  },

  createWebhook: async (owner: WebhookOwner, input: WebhookInput, options?: ClientOptions) =>
    readWebhook(await apiClient.post(listPath(owner), toBody(input, { method: "POST" }), options)),

  async updateWebhook({ id, version }: Versioned, input: WebhookInput) {
    // An empty format is overridden with undefined, which JSON leaves out.
    const body = toBody(input, { version, responseFormat: input.responseFormat || undefined });
    return readWebhook(await apiClient.put(`webhooks/${id}`, body));
  },

  deleteWebhook: (webhook: Versioned) => apiClient.delete(`webhooks/${webhook.id}`, versionOf(webhook)),

  async sendTest(webhook: Versioned): Promise<WebhookTestResult> {
    const answer = await apiClient.post(`webhooks/${webhook.id}/test`, undefined, versionOf(webhook));
    const { delivered, statusCode, message } = readRecord(readRecord(answer.data).data);
    // A false here is a normal result, a test that did not arrive; only an answer without a
    // boolean throws.
    if (typeof delivered !== "boolean")
      throw new UnreadableAnswer("The webhook test response did not include a result");
    return { delivered, statusCode: toFiniteNumber(statusCode), message: readText(message) ?? "" };
  },
};

export const webhookKeys = {
  byScope: ({ scope, scopeId, viewerId }: WebhookOwner) => ["webhooks", scope, scopeId, viewerId],
};

export const webhooksQuery = (owner: WebhookOwner) =>
  queryOptions({
    queryKey: webhookKeys.byScope(owner),
    queryFn: ({ signal }) => WebhooksApi.listWebhooks(owner, signal),
  });
