/*
 * Connects one kind of API key to the card that shows it. A query reads the key; a mutation posts
 * to the same path and puts the new key straight into the query's cache, so the card changes
 * without another read. The kind picks the path, the cache key and the texts.
 */
import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readResource, readText, unwrapData } from "@/kernel/api/loose-values";
import { holdsSecret } from "@/kernel/cache/query-options";
import { notifySuccess, reportFailedWrite } from "@/kernel/store/notices";
import { accountKeys } from "../settings/account";
import { SectionFailure } from "../settings/SectionFailure";
import { ApiKeyCard } from "./ApiKeyCard";

/**
 * These are parts of translation keys, as in api.generateWebhookKey, not words to show.
 */
const nameInTexts = { general: "General", webhook: "Webhook", revenue: "Revenue" };

/**
 * A query function must not resolve to undefined, so a missing key becomes null.
 */
const keyOf = ({ data }: { data: unknown }) => readText(readResource(unwrapData(data)).key) ?? null;

/** The user's one API key of a kind. */
export function ApiKeySection({ kind }: { kind: keyof typeof nameInTexts }) {
  const { t } = useTranslation("brands");
  const queryClient = useQueryClient();
  const path = `/user/api-keys/${kind}`;
  const queryKey = accountKeys.apiKey(kind);
  const key = useQuery({ ...holdsSecret, queryKey, queryFn: () => apiClient.get(path).then(keyOf) });
  async function generate() {
    const generated = keyOf(await apiClient.post(path));
    if (!generated) throw new Error("The answer holds no key.");
    // A read begun before the post could otherwise arrive late and put the old key back over the
    // new one.
    await queryClient.cancelQueries({ queryKey });
    queryClient.setQueryData(queryKey, generated);
  }
  const generation = useMutation({
    ...holdsSecret,
    mutationFn: () => reportFailedWrite(path, generate()),
    onSuccess: () => notifySuccess(t(`api.${kind}KeyGenerated`)),
    // The key may have been replaced although the answer was lost.
    onError: () => void key.refetch(),
  });

  // The card needs an onGenerate that doesn't reject, hence the catch; reportFailedWrite has been
  // given the failure by then.
  return (
    <ApiKeyCard
      title={t(`api.${kind}Title`)}
      apiKey={key.data}
      isLoading={key.isPending}
      isGenerating={generation.isPending}
      emptyDescription={t(`api.${kind}EmptyDescription`)}
      usageDescription={t(`api.${kind}ActiveDescription`)}
      regenerateConfirmDescription={t(`api.${kind}RegenerateWarning`)}
      generateLabel={t(`api.generate${nameInTexts[kind]}Key`)}
      regenerateLabel={t(`api.regenerate${nameInTexts[kind]}Key`)}
      onGenerate={() => generation.mutateAsync().catch(() => {})}
      loadFailure={
        key.isError && <SectionFailure of={key} message={t("api.loadFailed")} retryLabel={t("common:tryAgain")} />
      }
    />
  );
}
