/*
 * Gathers the writes for an act's allowances, asks, suggested answers, source files and party.
 * Most share one refresh path and one wording of failures; the party preview stands apart, as it
 * just hands back the people read from a text. That list can then go to `addPeople`, which brings
 * its own request key. Changes to a single existing record send the version that the user saw, and
 * ids are turned from text into numbers where they go in a body.
 */
import { apiClient } from "@/kernel/api/api-client";
import { list, readAnswer, record } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { useWrite } from "@/kernel/form/useWrite";
import { advancePath, advancesPath, ReadPerson } from "../advancing";
import type { AdvanceSource, AllowanceItem, AllowanceRequest, PartyAddition, PartyPerson } from "../advancing";
import type { PersonChange } from "../PersonFormModal";
import { useAdvancePlanErrors } from "../useAdvancePlanErrors";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";

/** Everything that can be done with an act's allowances, its party and what Orin suggests. */
export function useAdvancePlanActions(eventId: string, advanceId: string) {
  const { t } = useAdvancePlanLabels();
  const errorText = useAdvancePlanErrors();
  const path = advancePath(eventId, advanceId);
  // Spread into the writes that change something; `previewParty` takes just the failure wording
  // from it by hand.
  const shared = { refreshes: { path: advancesPath(eventId) }, failure: errorText.forWrite };
  return {
    setAllowance: useWrite({
      ...shared,
      // The kind is the address of an allowance within its advance, so no id is needed.
      write: ({ kind, quantity, version }: Pick<AllowanceItem, "kind" | "quantity" | "version">) =>
        apiClient.patch(`${path}/allowances/${kind}`, { quantity, expected_version: version }),
      success: t("allowances.saved"),
    }),
    applyOffer: useWrite({
      ...shared,
      // Sends the version of each item by its kind: kinds "a" at version 2 and "b" at version 5
      // give { a: 2, b: 5 }. Kinds must be unique in the list, since a later duplicate would
      // replace the earlier one.
      write: (items: AllowanceItem[], attempt) =>
        apiClient.post(
          `${path}/allowances/offer`,
          { expected_versions: Object.fromEntries(items.map(({ kind, version }) => [kind, version])) },
          attempt,
        ),
      success: t("allowances.offerUsed"),
    }),
    decideAsk: useWrite({
      ...shared,
      // The reason alone decides. An empty one counts as none and approves, so a caller that means
      // to decline must pass some text.
      write: ({ ask, reason }: { ask: AllowanceRequest; /** Why not; none approves. */ reason?: string }, attempt) =>
        apiClient.post(
          `${path}/asks/${ask.id}/decision`,
          { decision: reason ? "decline" : "approve", reason, expected_version: ask.version },
          attempt,
        ),
      // Makes the same test as the request, so the toast can't disagree with the decision that was
      // sent.
      success: (_, { reason }) => t(reason ? "asks.declined" : "asks.approved"),
    }),
    acceptAnswers: useWrite({
      ...shared,
      // `replaceIds` defaults to an empty list, so the body has `replace_ids` even when nothing is
      // to be replaced.
      write: ({ ids, replaceIds = [] }: { ids: string[]; replaceIds?: string[] }, attempt) =>
        apiClient.post(
          `${path}/answers/accept`,
          { ids: ids.map(Number), replace_ids: replaceIds.map(Number) },
          attempt,
        ),
      // Counts the ids that were passed in, not anything in the server's answer.
      success: (_, { ids }) => t("answers.accepted", { count: ids.length }),
    }),
    rejectAnswers: useWrite({
      ...shared,
      write: (ids: string[], attempt) => apiClient.post(`${path}/answers/reject`, { ids: ids.map(Number) }, attempt),
      // Here the input is the list itself, so it is counted directly.
      success: (_, ids) => t("answers.rejected", { count: ids.length }),
    }),
    addSourceFile: useWrite({
      ...shared,
      write(file: File, attempt) {
        const form = new FormData();
        form.append("file", file);
        return apiClient.post(`${path}/sources`, form, attempt);
      },
      success: t("sources.added"),
    }),
    readAgain: useWrite({
      ...shared,
      // Takes the whole source but uses its id alone; the body is empty.
      write: ({ id }: AdvanceSource, attempt) => apiClient.post(`${path}/sources/${id}/read-again`, {}, attempt),
    }),
    readLastTime: useWrite({
      ...shared,
      write: (_: void, attempt) => apiClient.post(`${path}/sources/last-time`, {}, attempt),
    }),
    previewParty: useWrite({
      failure: errorText.forWrite,
      unclear: t("common:failures.unreachable"),
      // Resolves to the list of people itself, out of the answer's `people`. Nothing is refreshed,
      // and no `attempt` is passed on.
      write: async (text: string) =>
        readAnswer(record({ people: list(ReadPerson) }), await apiClient.post(`${path}/party/preview`, { text }))
          .people,
    }),
    addPeople: useWrite({
      ...shared,
      // The key comes with the input and not from `attempt`, so whoever makes the `PartyAddition`
      // decides whether a repeat carries the same key.
      write: ({ people, requestKey }: PartyAddition) =>
        apiClient.post(`${path}/party`, { people }, { headers: requestKeyHeader(requestKey), keyInBody: true }),
      success: (_, { people }) => t("party.added", { count: people.length }),
    }),
    updatePerson: useWrite({
      ...shared,
      // The draft is spread as it is, so its field names are also those of the request.
      write: ({ personId, draft, version }: PersonChange) =>
        apiClient.patch(`${path}/party/${personId}`, { ...draft, expected_version: version }),
      success: t("party.saved"),
    }),
    removePerson: useWrite({
      ...shared,
      // The version goes as a query parameter, as this request has no body.
      write: ({ id, version }: PartyPerson) =>
        apiClient.delete(`${path}/party/${id}`, { params: { expected_version: version } }),
      confirm: ({ name }) => ({
        title: t("party.removeTitle", { name }),
        message: t("party.removeBody"),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
      success: t("party.removed"),
    }),
  };
}

/**
 * Follows the hook's result, so components typed with it keep in step with the writes above.
 */
export type AdvancePlanActions = ReturnType<typeof useAdvancePlanActions>;
