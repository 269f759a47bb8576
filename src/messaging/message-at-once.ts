import type { QueryKey } from "@tanstack/react-query";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import type { SupportMessage, SupportThreadDetail } from "./support-thread";

let lastTemporaryId = 0;

/**
 * Shows a message in its conversation while it is sent, and then as `send` gives it. One that fails is taken back, and
 * whatever else was written meanwhile stays.
 */
export async function addMessageAtOnce<Answer>(
  { queryKey }: { queryKey: QueryKey },
  input: Pick<SupportMessage, "content" | "visibility" | "audience">,
  send: () => Promise<Answer & (SupportMessage | { id?: undefined })>,
): Promise<Answer> {
  const id = --lastTemporaryId;
  const change = (edit: (others: SupportMessage[]) => SupportMessage[]) =>
    patchQuery<SupportThreadDetail>(
      queryKey,
      (detail) => detail && { ...detail, messages: edit(detail.messages.filter((each) => each.id !== id)) },
    );
  // An answer on its way would drop the message.
  await queryClient.cancelQueries({ queryKey });
  const createdAt = new Date().toISOString();
  const from = { role: "brand_staff", authorLabel: "", externalFromEmail: null, isInbound: false } as const;
  change((others) => [...others, { ...input, ...from, id, createdAt }]);
  try {
    const answer = await send();
    if (answer.id !== undefined) change((others) => [...others.filter((each) => each.id !== answer.id), answer]);
    return answer;
  } catch (failure) {
    change((others) => others);
    throw failure;
  }
}
