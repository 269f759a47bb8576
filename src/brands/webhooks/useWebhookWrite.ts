/*
 * Fits webhook calls into the general write hook. A success patches the cached list of the owner,
 * a failure gets its words from the status and the action, and the list is refetched when the
 * failure shows that it is out of date.
 */
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { patchQuery } from "@/kernel/cache/patch";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite, type WriteOptions } from "@/kernel/form/useWrite";
import { webhookErrorMessage, type Webhook } from "./webhook";
import { webhookKeys, type WebhookOwner } from "./webhooks-api";

interface Options<Input, Answer> extends WriteOptions<Input, Answer> {
  action: Parameters<typeof webhookErrorMessage>[1];
  /** What the write makes of the list, which shows at once. */
  patch?: (webhooks: Webhook[], answer: Answer, input: Input) => Webhook[];
}

/** A write to an owner's webhooks, with the words for its failures. */
export function useWebhookWrite<Input, Answer>(
  owner: WebhookOwner,
  { action, patch, write, ...options }: Options<Input, Answer>,
) {
  const { t } = useTranslation("webhooks");
  const queryKey = webhookKeys.byScope(owner);
  return useWrite<Input, Answer>({
    ...options,
    write: (input, attempt) =>
      write(input, attempt).catch((failure: unknown) => {
        // Not found or a conflict means the list on screen is behind the server. The failure is
        // thrown again so that the write still counts as failed.
        if ([404, 409].includes(failureStatus(failure) ?? 0)) void refresh({ queryKey });
        throw failure;
      }),
    onSuccess: (answer, input) => patchQuery<Webhook[]>(queryKey, (all) => all && patch?.(all, answer, input)),
    refreshes: patch && { queryKey },
    failure: (failure) => webhookErrorMessage(failure, action, t),
  });
}

/**
 * Replaces a known id in place, which keeps the order, and otherwise appends, so no id is added
 * twice.
 */
export const withWebhook = (all: Webhook[], saved: Webhook): Webhook[] =>
  all.some(({ id }) => id === saved.id) ? all.map((each) => (each.id === saved.id ? saved : each)) : [...all, saved];
