import { conflictCopyOf, isVersionConflict } from "@/kernel/api/failures";
import { parse, type Schema } from "@/kernel/api/record";

export type ConflictSubject = "section" | "page" | "item" | "settings" | "events";
export type ConflictAnswer = "reload" | "keep" | "dismiss";

/** The user has taken a colleague's version in place of the own change. Like any AbortError, it needs no message. */
export class ReloadedError extends DOMException {
  constructor() {
    super("The colleague's version was taken.", "AbortError");
  }
}

const MOST_ATTEMPTS = 5;

interface VersionedWrite<Copy, Answer> {
  subject: ConflictSubject;
  /** What the server sends along with a conflict. */
  of: Schema<Copy>;
  /** The version that the editor opened with, else that of the record in the cache. */
  readCachedVersion: () => number | null | undefined;
  /** Sends the version as `expected_version`. After "keep" it gets the server's copy, over which it lays the change. */
  write: (version: number | undefined, copy?: Copy) => Promise<Answer>;
  /** Reads the record again, where a conflict comes without a copy. */
  readNow?: () => Promise<Copy | undefined>;
  readServerVersion?: (copy: Copy) => number | null | undefined;
  /** Puts the server's copy into the cache, so that the screen shows it at once. */
  applyServerRecord: (copy: Copy) => void;
  /** From `useConflictChoice`. Without it, a conflict is the caller's. */
  askChoice?: (subject: ConflictSubject) => Promise<ConflictAnswer>;
  onReloaded?: () => void;
}

const lockVersionOf = (copy: unknown) => (copy as { lockVersion?: number | null }).lockVersion;

/** Writes a record that others may change too. On a conflict the user takes their version, or keeps the own one. */
export async function versionedWrite<Copy, Answer>(plan: VersionedWrite<Copy, Answer>): Promise<Answer> {
  const { readServerVersion = lockVersionOf, askChoice } = plan;
  let version = plan.readCachedVersion();
  let copy: Copy | undefined;
  for (let attempt = 1; ; attempt++) {
    try {
      // oxlint-disable-next-line no-await-in-loop -- each attempt follows the user's answer to the one before
      return await plan.write(version ?? undefined, copy);
    } catch (failure) {
      if (!isVersionConflict(failure)) throw failure;
      const sent = conflictCopyOf(failure);
      // oxlint-disable-next-line no-await-in-loop -- as above
      copy = sent ? parse(plan.of, sent) : await plan.readNow?.().catch(() => undefined);
      if (!copy) throw failure;
      plan.applyServerRecord(copy);
      if (!askChoice || attempt === MOST_ATTEMPTS) throw failure;
      const choice = await askChoice(plan.subject);
      if (choice === "dismiss") throw new DOMException("The change is held back.", "AbortError");
      if (choice === "reload") {
        plan.onReloaded?.();
        throw new ReloadedError();
      }
      version = readServerVersion(copy);
    }
  }
}
