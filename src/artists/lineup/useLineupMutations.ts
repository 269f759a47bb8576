/*
 * Edits an event's public line-up, and publishes or withdraws it. The writes go through useWrite
 * and share one refresh path and one wording of failures. An edit to a single entry shows in the
 * cached overview before the server answers. A publish sends the sequence and fingerprint of a
 * review read earlier, and what it changed is then joined with earlier changes that ticket holders
 * have not heard of. Hiding an act combines these steps in a fixed order: switch the entry off,
 * read a fresh review, compare it with what the user saw, then publish or take down.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus, versionConflict } from "@/kernel/api/failures";
import { number, readAnswer, readSaved, record } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { toServerBody } from "@/workspace/collection";
import { describeSectionFailure } from "@/workspace/describe-failure";
import {
  LineupEntry,
  lineupPath,
  lineupQuery,
  otherChanges,
  PublishChanges,
  readReview,
  type EntryChange,
  type LineupOverview,
  type LineupReview,
} from "./lineup";
import { withUntold } from "./untold-changes";

/**
 * Uses the names of LineupEntry, because updateEntry lays the same object over the cached entry
 * and send turns it into the request body.
 */
type EntryInput = Partial<Pick<LineupEntry, "isPublic" | "isHeadline" | "announceAt" | "bio" | "links">>;

interface Hiding {
  entry: LineupEntry;
  /** What the user was told that it publishes too. */
  others: EntryChange[];
}

/**
 * Compares the JSON text, so order counts: the same changes listed in another order are taken as
 * different.
 */
const ofSameContent = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** Everything that changes an event's public line-up. */
export function useLineupMutations(eventId: string) {
  const { t } = useTranslation("eventLineup");
  const path = lineupPath(eventId);
  const shared = {
    refreshes: { path },
    failure: (failure: unknown) => describeSectionFailure("eventLineup", failure),
  };

  // A version of 0, or none, leaves expected_version out of the body: 0 means that nothing was
  // decided about the entry yet, so there is nothing to compare with.
  const send = async (entry: LineupEntry, input: EntryInput, version?: number) =>
    readSaved(
      LineupEntry,
      await apiClient.patch(`${path}/entries/${entry.subjectKind}/${entry.subjectId}`, {
        ...toServerBody(input),
        ...(version && { expected_version: version }),
      }),
      { ...entry, ...input },
    );

  const publishReviewed = async ({ latestSequence, fingerprint }: LineupReview, attempt: Attempt) => {
    const answer = await apiClient.post(`${path}/publish`, { sequence: latestSequence, fingerprint }, attempt);
    const { changes } = readAnswer(record({ changes: PublishChanges }), answer);
    // Read from the cache without a request. The entries let withUntold drop earlier changes that
    // no longer hold, such as a set added before whose act is now hidden.
    const overview = queryClient.getQueryData<LineupOverview>(lineupQuery(eventId).queryKey);
    return withUntold(eventId, changes, overview?.entries ?? []);
  };

  const takeDown = (attempt: Attempt) => apiClient.post(`${path}/withdraw`, {}, attempt);

  return {
    /** Shows at once. With `version`, it is refused where somebody else was first. */
    updateEntry: useWrite({
      ...shared,
      async write({ entry, input, version }: { entry: LineupEntry; input: EntryInput; version?: number }) {
        const { queryKey } = lineupQuery(eventId);
        // A read already under way could land after the change is shown and put the old values
        // back.
        await queryClient.cancelQueries({ queryKey, exact: true });
        const show = (change: (held: LineupEntry) => LineupEntry) =>
          patchQuery<LineupOverview>(
            queryKey,
            (held) =>
              held && { ...held, entries: held.entries.map((each) => (each.key === entry.key ? change(each) : each)) },
          );
        show((held) => ({ ...held, ...input }));
        try {
          const saved = await send(entry, input, version);
          show(() => saved);
          return saved;
        } catch (failure) {
          // Puts back the entry as the caller passed it, then throws on, so that useWrite still
          // learns of the failure.
          show(() => entry);
          throw failure;
        }
      },
    }),
    bulkUpdate: useWrite({
      ...shared,
      async write({ entries, input }: { entries: LineupEntry[]; input: EntryInput }, attempt) {
        // Ids are held as text here but sent as numbers: "12" goes out as 12.
        const named = entries.map(({ subjectKind, subjectId }) => ({
          subject_kind: subjectKind,
          subject_id: Number(subjectId),
        }));
        const answer = await apiClient.post(
          `${path}/entries/bulk`,
          { entries: named, ...toServerBody(input) },
          attempt,
        );
        return readSaved(record({ updated: number }), answer, { updated: entries.length }).updated;
      },
      success: (count) => t("bulk.done", { count }),
    }),
    draftBio: useWrite({
      ...shared,
      write: ({ bookingId, sourceUrl }: { bookingId: string; sourceUrl: string }, attempt) =>
        apiClient.post(`${path}/entries/talent_booking/${bookingId}/bio-draft`, { source_url: sourceUrl }, attempt),
      success: t("profile.orinWriting"),
    }),
    publish: useWrite({ ...shared, write: publishReviewed, success: t("publish.done") }),
    withdraw: useWrite({
      ...shared,
      write: (_: void, attempt) => takeDown(attempt),
      success: t("withdraw.done"),
      confirm: {
        title: t("withdraw.title"),
        message: t("withdraw.message"),
        confirmLabel: t("actions.withdraw"),
        tone: "danger",
      },
    }),
    /** Publishes only what the user was told of: else it stops once the entry is switched off. */
    hideAndPublish: useWrite({
      ...shared,
      async write({ entry, others }: Hiding, attempt) {
        // Must come before the review is read, so that the review already counts this entry as
        // hidden.
        await send(entry, { isPublic: false }, entry.version);
        const review = await readReview(eventId);
        // This entry is left out of the comparison, as its own change is expected. If the user was
        // told of no others and the review now lists "talent_booking:12" as well, this throws
        // before anything is published.
        if (!ofSameContent(otherChanges(review, entry.key), others)) throw versionConflict({});
        // A retry may find that it is done.
        if (!review.changes.hasChanges) return;
        // Nobody is left, and an empty line-up can't be published.
        if (!review.performerCount && !review.setCount) await takeDown(attempt);
        else await publishReviewed(review, attempt);
      },
      success: t("hide.done"),
    }),
  };
}

/** For who catches a refused publish: says that the line-up has changed since it was reviewed, which is no error. */
export function useWarnOfChange() {
  const { t } = useTranslation("eventLineup");
  return (failure: unknown): void => {
    // Failures with another status are neither claimed nor shown here.
    if (failureStatus(failure) !== 409) return;
    claimFailure(failure);
    showToast(t("errors.changedSinceReview"), "warning");
  };
}
