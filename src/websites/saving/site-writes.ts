// The writes of each open site that run, and those that have failed: the editor's header tells of them and tries again.
import { isObject } from "@/kernel/api/loose-values";
import { newRequestKey, requestKeyHeader } from "@/kernel/api/request-key";
import { fingerprint, type Attempt } from "@/kernel/form/useWrite";
import { onSignOut, onUserChange } from "@/kernel/session/sign-out-steps";

export interface SiteWrite {
  siteId: string;
  /** What is written: "pages", "blocks", "site"… */
  kind: string;
  input: unknown;
  /** Holds the request's key, so that the server knows a write whose answer was lost. */
  attempt: Attempt;
  state: "running" | "failed";
  /** False for one that was refused, or that the user has held back because of a colleague's. */
  canRetry: boolean;
  /** No answer came: it is tried again as soon as the network is back. */
  isCutOff: boolean;
  failure?: unknown;
  /** Writes it anew, with what is left of its input. */
  retry: (input: unknown) => Promise<unknown>;
}

/** A change of a record, as the inputs of writes hold it. */
export interface RecordChange {
  id: string;
  /** Only the fields that the user has changed. */
  changes: Record<string, unknown>;
  /** The record's version when the user began; without one, the version in the cache counts. */
  version?: number | null;
}

let writes: readonly SiteWrite[] = [];
let savedSites: readonly string[] = [];
const watchers = new Set<() => void>();

export const siteWrites = () => writes;
export const hasSaved = (siteId: string): boolean => savedSites.includes(siteId);

const isRunningFor = (siteId: string) => (write: SiteWrite) => write.siteId === siteId && write.state === "running";

export function watchSiteWrites(onChange: () => void): () => void {
  watchers.add(onChange);
  return () => void watchers.delete(onChange);
}

function setWrites(next: readonly SiteWrite[]): void {
  writes = next;
  for (const tell of watchers) tell();
}

/** What is kept beside a website changes nothing for its visitors. */
export const isForVisitors = ({ kind }: SiteWrite): boolean => !["submissions", "media", "themes"].includes(kind);

export const isChange = (input: unknown): input is RecordChange => isObject(input) && isObject(input.changes);

const isOf = (write: SiteWrite, { siteId, kind }: Pick<SiteWrite, "siteId" | "kind">) =>
  write.siteId === siteId && write.kind === kind;

export function newAttempt(): Attempt {
  const key = newRequestKey();
  return { key, headers: requestKeyHeader(key) };
}

/** A failed write of the very same input, whose key the new one takes over. */
export const failedTwin = (write: Pick<SiteWrite, "siteId" | "kind" | "input">): SiteWrite | undefined =>
  writes.find(
    (each) => each.state === "failed" && isOf(each, write) && fingerprint(each.input) === fingerprint(write.input),
  );

export function addWrite(write: SiteWrite): void {
  const twin = failedTwin(write);
  setWrites([...writes.filter((each) => each !== twin), write]);
}

/** The changes without the fields that later ones hold; nothing when none is left. */
function leaveOut(
  changes: Record<string, unknown>,
  later: Record<string, unknown>,
): Record<string, unknown> | undefined {
  const left = Object.entries(changes).flatMap(([name, value]) => {
    if (!(name in later)) return [[name, value]];
    const isList = Array.isArray(value);
    const inner = !isList && isObject(value) && isObject(later[name]) && leaveOut(value, later[name]);
    return inner ? [[name, inner]] : [];
  });
  return left.length ? Object.fromEntries(left) : undefined;
}

/** Of what failed before, only that stays which this write hasn't written by now. */
export function finishWrite(done: SiteWrite): void {
  if (!hasSaved(done.siteId)) savedSites = [...savedSites, done.siteId];
  const { input } = done;
  setWrites(
    writes.flatMap((write) => {
      if (write === done) return [];
      const failed = write.input;
      const isOlder = write.state === "failed" && isOf(write, done);
      if (!isOlder || !isChange(failed) || !isChange(input) || failed.id !== input.id) return [write];
      const changes = write.canRetry && leaveOut(failed.changes, input.changes);
      if (!changes) return [];
      // The version that it was based on is behind by now.
      const rest = { ...failed, changes, version: undefined };
      return [{ ...write, input: rest, attempt: newAttempt(), failure: undefined }];
    }),
  );
}

export function failWrite(failed: SiteWrite, outcome: Pick<SiteWrite, "canRetry" | "isCutOff" | "failure">): void {
  setWrites(writes.map((write) => (write === failed ? { ...write, ...outcome, state: "failed" } : write)));
}

/** Waits for what is being written on a site, and tells whether all of it got through. */
export async function runningWritesSucceed(siteId: string): Promise<boolean> {
  const attempts = writes.filter(isRunningFor(siteId)).map(({ attempt }) => attempt);
  await new Promise<void>((resolve) => {
    const stop = watchSiteWrites(check);
    function check(): void {
      if (writes.some(isRunningFor(siteId))) return;
      stop();
      resolve();
    }
    check();
  });
  return !writes.some(({ attempt }) => attempts.includes(attempt));
}

export const dropWrites = (isDropped: (write: SiteWrite) => boolean): void =>
  setWrites(writes.filter((write) => !isDropped(write)));

onSignOut(() => dropWrites(() => true));
// They wait for a user whose session has ended. Somebody else would save them in their own name.
onUserChange((hasAnotherCome) => hasAnotherCome && dropWrites(() => true));

const lines = new Map<string, Promise<unknown>>();

/** Carries writes of one scope out one after another. */
export function inLine<Answer>(scope: string, write: () => Promise<Answer>): Promise<Answer> {
  const before = lines.get(scope) ?? Promise.resolve();
  const answer = before.then(write);
  const settled = answer.catch(() => {});
  lines.set(scope, settled);
  return answer;
}
