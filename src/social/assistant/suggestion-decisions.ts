/*
 * Sends the user's decisions on suggestions and keeps the cached lists in step. Approving,
 * dismissing and undoing share `useDecide`, which hides the row, sends, and records the answer or,
 * after a version conflict, the newer copy. A bulk decision hides its rows in the same way but
 * records an outcome for each. Every hook then names the paths to refresh; an approval or an undo
 * adds those of the sections that the suggestion's kind touches.
 */
import { useTranslation } from "react-i18next";
import { conflictCopyOf, isVersionConflict, ShownFailure } from "@/kernel/api/failures";
import { optional, parse } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite, type WriteOptions } from "@/kernel/form/useWrite";
import { AssistantSuggestionsService, recordDecidedSuggestions, type BulkAction } from "./assistant-receipts";
import {
  AssistantSuggestion,
  suggestionEditsBody,
  suggestionsPath,
  type SuggestionEdits,
} from "./assistant-suggestion";
import { isOpen } from "./suggestion-rules";
import { changeAtOnce } from "../change-at-once";

const FANS_WORDS = [
  "social/inbox/threads",
  "social/work-items",
  "social/comments",
  "social/activity",
  "support/threads",
];

/** What approving a suggestion changes elsewhere, below the brand's address. */
const RELATED: Partial<Record<string, string[]>> = {
  post: ["social/publishing"],
  reply: FANS_WORDS,
  hide_comment: FANS_WORDS,
  campaign: ["social/campaigns"],
  flow: ["social/workflows"],
};

const summaryPath = (brandId: string) => `${suggestionsPath(brandId)}/summary`;

/**
 * The summary is always among the paths; a kind without an entry in `RELATED` adds nothing. One
 * campaign of brand 10 gives the summary and `brand/10/social/campaigns`.
 */
const changedBy = (brandId: string, suggestions: readonly AssistantSuggestion[]) => ({
  path: [
    summaryPath(brandId),
    ...suggestions.flatMap(({ kind }) => RELATED[kind] ?? []).map((path) => `brand/${brandId}/${path}`),
  ],
});

/** Takes suggestions out of the lists while their decision is sent, and puts them back if it is refused. */
async function withoutThem(
  brandId: string,
  [first, ...others]: readonly AssistantSuggestion[],
  send: () => Promise<void>,
): Promise<void> {
  // End of the recursion: each call wraps the next in one more `changeAtOnce`, so `send` runs
  // once, innermost, after every row has its removal. A failure travels back out through all the
  // layers. An empty list just sends.
  if (!first) return send();
  const path = suggestionsPath(brandId);
  // Null in place of the row means that it leaves the lists.
  const removal = { path, id: first.id, change: (_row: AssistantSuggestion) => null };
  return changeAtOnce(removal, () => withoutThem(brandId, others, send));
}

/** Sends one decision. Where somebody else has decided first, it fails with words that say so. */
function useDecide(brandId: string) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "errors" });
  return async function decide(
    suggestion: AssistantSuggestion,
    send: () => Promise<AssistantSuggestion>,
    { staysInLists = false } = {},
  ): Promise<AssistantSuggestion> {
    // Assigned inside the callback, so it needs a value beforehand; once the sending succeeds, it
    // holds the server's answer.
    let answer = suggestion;
    try {
      await withoutThem(brandId, staysInLists ? [] : [suggestion], async () => void (answer = await send()));
    } catch (failure) {
      // Falsy for any other failure and for a conflict that brings no copy. The id is compared as
      // well, so that another record's copy is never taken for this one.
      const copy = isVersionConflict(failure) && parse(optional(AssistantSuggestion), conflictCopyOf(failure));
      if (copy && copy.id === suggestion.id) {
        recordDecidedSuggestions(brandId, [copy]);
        // Only a suggestion that was open and no longer is counts as decided by somebody else. If
        // just its text has changed, or an undo is refused, the original failure is thrown.
        if (isOpen(suggestion) && !isOpen(copy)) {
          void refresh({ path: summaryPath(brandId) });
          throw new ShownFailure(t("decided"), { cause: failure });
        }
      } else if (staysInLists) void refresh({ path: suggestionsPath(brandId) });
      throw failure;
    }
    recordDecidedSuggestions(brandId, [answer]);
    return answer;
  };
}

type Words<Input, Answer> = Pick<WriteOptions<Input, Answer>, "success" | "failure" | "onSuccess" | "confirm">;

interface Approval {
  suggestion: AssistantSuggestion;
  edits?: SuggestionEdits;
}

/** Carries out what the assistant proposes, with the user's changes to it. */
export function useApproveSuggestion(brandId: string, words: Words<Approval, AssistantSuggestion>) {
  const decide = useDecide(brandId);
  return useWrite({
    ...words,
    // Without edits the row leaves the lists at once. Any edit, even clearing the time, keeps it
    // there.
    write: ({ suggestion, edits = {} }: Approval, attempt) =>
      decide(suggestion, () => AssistantSuggestionsService.approve(brandId, suggestion, edits, attempt), {
        // What was typed stays on screen until it is through.
        staysInLists: Object.keys(suggestionEditsBody(edits)).length > 0,
      }),
    refreshes: ({ suggestion }) => changedBy(brandId, [suggestion]),
  });
}

interface Dismissal {
  suggestion: AssistantSuggestion;
  reason: string;
}

export function useDismissSuggestion(brandId: string, words: Words<Dismissal, AssistantSuggestion>) {
  const decide = useDecide(brandId);
  return useWrite({
    ...words,
    // A dismissal carries nothing out, so no other section needs a refresh.
    write: ({ suggestion, reason }: Dismissal, attempt) =>
      decide(suggestion, () => AssistantSuggestionsService.dismiss(brandId, suggestion, reason, attempt)),
    refreshes: { path: summaryPath(brandId) },
  });
}

/** Takes a decision back: the suggestion waits again. */
export function useUndoSuggestion(brandId: string, words: Words<AssistantSuggestion, AssistantSuggestion>) {
  const decide = useDecide(brandId);
  return useWrite({
    ...words,
    write: (suggestion: AssistantSuggestion, attempt) =>
      decide(suggestion, () => AssistantSuggestionsService.undo(brandId, suggestion, attempt)),
    // The lists are refreshed too, since the suggestion has to turn up among the waiting ones
    // again, and the related sections because the undone decision may have changed them.
    refreshes: (suggestion) => ({
      path: [suggestionsPath(brandId), ...changedBy(brandId, [suggestion]).path],
    }),
  });
}

export type BulkResult = Awaited<ReturnType<typeof AssistantSuggestionsService.bulk>>[number];

interface BulkDecision {
  action: BulkAction;
  suggestions: readonly AssistantSuggestion[];
}

/** Decides many at once; each has its own outcome. */
export function useBulkSuggestionAction(brandId: string, words: Words<BulkDecision, BulkResult[]>) {
  return useWrite({
    ...words,
    async write({ action, suggestions }: BulkDecision, attempt) {
      let results: BulkResult[] = [];
      await withoutThem(brandId, suggestions, async () => {
        results = await AssistantSuggestionsService.bulk(brandId, action, suggestions, attempt);
      });
      // Only suggestions that were sent are recorded; results without an item are passed over here
      // but still returned to the caller.
      const isAmongThem = ({ id }: AssistantSuggestion) => suggestions.some((each) => each.id === id);
      recordDecidedSuggestions(
        brandId,
        results.flatMap(({ item }) => (item && isAmongThem(item) ? [item] : [])),
      );
      return results;
    },
    // Refreshing the lists brings back rows whose own outcome was a failure, as the call as a
    // whole needn't throw for them. Only approvals reach into other sections; other actions pass
    // an empty list, which leaves the summary.
    refreshes: ({ action, suggestions }) => ({
      path: [suggestionsPath(brandId), ...changedBy(brandId, action === "approve" ? suggestions : []).path],
    }),
  });
}
