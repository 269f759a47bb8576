// Every run is kept on the user's disk: what was asked, each event in order, each picture that a tool took.
import { createHash } from "node:crypto";
import { appendFile, mkdir, readdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { join, resolve, sep } from "node:path";
import { isRecord } from "../../../src/assistant/protocol/outside-value";
import { redactSecrets, redactToolInput, redactToolSummary } from "./redaction";
import type {
  AgentRunMetadata,
  AgentStreamEvent,
  PlainRecord,
  StoredRun,
} from "../../../src/assistant/protocol/run-records";

/**
 * Anchored at both ends and without room for dots or slashes, so a matching id can't lead out of
 * the log's folder.
 */
export const RUN_ID = /^run-\d+-\d+$/;
const KEPT_RUNS = 50;

/**
 * The metadata is counted up in memory and written when the run begins and again on its "done"
 * event.
 */
interface OpenRun {
  dir: string;
  metadata: AgentRunMetadata;
}

/** Each user of this computer has a log of their own. */
export class AuditLogs {
  /**
   * One instance for each folder, because the open runs and the queue of writes live in the
   * instance. A second one for the same folder would not know which runs it must spare.
   */
  private readonly logs = new Map<string, AuditLog>();

  constructor(private readonly root: string) {}

  of(userId: unknown): AuditLog {
    // The digest gives a valid folder name for whatever the id contains. The id is made a string
    // first, so 7 and "7" share a log.
    const folder = createHash("sha256").update(String(userId)).digest("hex");
    const log = this.logs.get(folder) ?? new AuditLog(join(this.root, folder));
    this.logs.set(folder, log);
    return log;
  }

  /** Runs once lay here side by side, and named no user. */
  async deleteUnnamed(): Promise<void> {
    const names = await readdir(this.root).catch(() => []);
    // Users' folders have names of 64 hex digits, which can't match, so they stay.
    const unnamed = names.filter((name) => RUN_ID.test(name));
    await Promise.all(unnamed.map((name) => rm(join(this.root, name), { recursive: true, force: true })));
  }
}

export class AuditLog {
  private readonly open = new Map<string, OpenRun>();
  /** All file work, one after the other: lines keep their order, and a reader finds what was recorded before it. */
  private written = Promise.resolve();

  constructor(
    private readonly root: string,
    private readonly keptRuns = KEPT_RUNS,
  ) {}

  /**
   * Registers the run before the first wait, so events recorded right after the call are accepted
   * and queue up behind the making of the folder. A second call for an open run changes nothing.
   * Failures are logged and not thrown: a run goes on without its log.
   */
  async begin(runId: string, prompt: string, model?: string): Promise<void> {
    if (this.open.has(runId)) return;
    const run: OpenRun = {
      dir: join(this.root, runId),
      metadata: {
        runId,
        startedAt: new Date().toISOString(),
        prompt,
        ...(model && { model }),
        toolCallCount: 0,
        screenshotCount: 0,
      },
    };
    this.open.set(runId, run);
    await this.write(async () => {
      try {
        // Makes the root and the run's folder on the way. On POSIX systems the new folders are
        // open to their owner alone.
        await mkdir(join(run.dir, "screenshots"), { recursive: true, mode: 0o700 });
      } catch (failure) {
        console.error("[agent-audit] failed to create run dir:", failure);
        // Later events are then dropped at once and don't each fail on the missing folder.
        this.open.delete(runId);
        return;
      }
      await writeMetadata(run);
    });
    // The folder could not be made, or the run was closed or forgotten in the meantime.
    if (!this.open.has(runId)) return;
    void this.prune().catch((failure) => console.error("[agent-audit] prune failed:", failure));
  }

  /**
   * Returns at once and leaves the writing to the queue. Events of a run that isn't open are
   * dropped, and awaiting_sca is never written because it carries the session code.
   */
  record(event: AgentStreamEvent): void {
    const run = this.open.get(event.runId);
    if (!run || event.type === "awaiting_sca") return;
    const ts = new Date().toISOString();
    // Has to come before the line is queued: keep() queues the picture first, so a line never
    // names a picture whose turn is still to come.
    const kept = this.keep(run, event);
    void this.write(() => appendFile(join(run.dir, "events.jsonl"), `${JSON.stringify({ ts, ...kept })}\n`));
    // The run stays open after "done"; only close(), forget() or a failed start removes it.
    if (event.type !== "done") return;
    Object.assign(run.metadata, { endedAt: ts, reason: event.reason, usage: event.usage });
    void this.write(() => writeMetadata(run));
  }

  /** Ends the recording; settles once everything is on the disk. */
  async close(runId: string): Promise<void> {
    // Removed first, so nothing new joins the queue for this run while the rest is written.
    this.open.delete(runId);
    await this.written;
  }

  async list(): Promise<AgentRunMetadata[]> {
    await this.written;
    const names = await readdir(this.root).catch(() => []);
    const found = await Promise.all(names.map((name) => readMetadata(join(this.root, name))));
    // Times from toISOString have one length and one zone, so comparing them as text puts them in
    // order of time.
    return found.filter((run) => run !== null).toSorted((a, b) => (a.startedAt < b.startedAt ? 1 : -1));
  }

  async read(runId: string): Promise<StoredRun | null> {
    if (!RUN_ID.test(runId)) return null;
    const dir = resolve(this.root, runId);
    // The separator belongs to the comparison: with the root /a/runs, a folder /a/runs-old must
    // not count as inside.
    if (!dir.startsWith(resolve(this.root) + sep)) return null;
    await this.written;
    const metadata = await readMetadata(dir);
    // The first recorded event creates this file, so a run without any event reads as null.
    const lines = await readFile(join(dir, "events.jsonl"), "utf8").catch(() => null);
    if (!metadata || lines === null) return null;
    return { metadata, events: lines.split("\n").flatMap(parsedLine), screenshots: await readPictures(dir) };
  }

  /** Deletes every run. What still runs is no longer recorded. */
  async forget(): Promise<void> {
    // The order matters: first no run accepts events, then the queued writes finish, then the
    // folder goes. A write still pending after the deletion could fail or leave files behind.
    this.open.clear();
    await this.written;
    await rm(this.root, { recursive: true, force: true });
  }

  /**
   * Gives the form of an event that may go to the disk, and on the way counts calls and pictures
   * and queues the picture. Only tool_use raises the count, so a call that also waits for approval
   * isn't counted twice.
   */
  private keep(run: OpenRun, event: AgentStreamEvent): PlainRecord {
    if (event.type === "tool_use" || event.type === "awaiting_approval") {
      if (event.type === "tool_use") run.metadata.toolCallCount++;
      return { ...event, input: redactToolInput(event.toolName, event.input) };
    }
    if (event.type !== "tool_result") return { ...event };
    // Taking summary and data out of the rest means that they get back in only through redaction.
    const { screenshot, summary, data, ...rest } = event;
    const kept = {
      ...rest,
      ...(summary !== undefined && { summary: redactToolSummary(event.toolName, summary) }),
      ...(data && { data: redactSecrets(data) }),
    };
    if (!screenshot) return kept;
    run.metadata.screenshotCount++;
    const screenshot_path = pictureName(event.toolId);
    // The picture arrives as base64 and is stored as its bytes; readPictures turns it back.
    void this.write(() => writeFile(join(run.dir, "screenshots", screenshot_path), screenshot, "base64"));
    return { ...kept, screenshot_path };
  }

  /**
   * Each piece of work starts when the one before has settled. The catch keeps the chain alive:
   * without it, one failed write would skip all later ones. The returned promise therefore doesn't
   * reject, and callers may ignore it.
   */
  private write(work: () => Promise<void>): Promise<void> {
    this.written = this.written.then(work).catch((failure) => console.error("[agent-audit] write failed:", failure));
    return this.written;
  }

  private async prune(): Promise<void> {
    const names = await readdir(this.root);
    if (names.length <= this.keptRuns) return;
    const changed = await Promise.all(
      names.map(async (name) => {
        const path = join(this.root, name);
        // A folder's time tells when entries were last added or removed, not when events.jsonl
        // last grew. One that can't be examined gets 0 and counts as the oldest.
        return {
          name,
          path,
          at: await stat(path).then(
            ({ mtimeMs }) => mtimeMs,
            () => 0,
          ),
        };
      }),
    );
    // With 52 folders and 50 to keep, these are the two oldest.
    const oldest = changed.toSorted((a, b) => a.at - b.at).slice(0, names.length - this.keptRuns);
    // An open run is spared and no other goes in its place, so more than keptRuns can remain for a
    // while.
    const finished = oldest.filter(({ name }) => !this.open.has(name));
    await Promise.all(finished.map(({ path }) => rm(path, { recursive: true, force: true }).catch(() => undefined)));
  }
}

export function pictureName(toolId: string): string {
  // Slashes and dots become underscores, which keeps the file in its folder: "toolu/01:ab" gives
  // "tool-toolu_01_ab.png".
  const cleaned = toolId.replace(/[^A-Za-z0-9_-]/g, "_").slice(0, 64);
  return `tool-${cleaned || "unknown"}.png`;
}

function writeMetadata(run: OpenRun): Promise<void> {
  // The metadata is turned into text when the queue gets here, so it includes counts that were
  // raised while the write was waiting.
  return writeFile(join(run.dir, "metadata.json"), JSON.stringify(run.metadata, null, 2));
}

async function readMetadata(dir: string): Promise<AgentRunMetadata | null> {
  try {
    const metadata: unknown = JSON.parse(await readFile(join(dir, "metadata.json"), "utf8"));
    // A missing file, broken JSON and a wrong shape all give null, so one damaged run doesn't stop
    // the list.
    return isMetadata(metadata) ? metadata : null;
  } catch {
    return null;
  }
}

function isMetadata(value: unknown): value is AgentRunMetadata {
  // Checks just these two fields, of which list() needs startedAt for its order. The others may be
  // absent from a stored file.
  return isRecord(value) && typeof value.runId === "string" && typeof value.startedAt === "string";
}

/**
 * Gives an array of one or none for flatMap. The empty text after the last line break fails to
 * parse and so disappears, like a line that was cut off.
 */
function parsedLine(line: string): PlainRecord[] {
  try {
    const event: unknown = JSON.parse(line);
    return isRecord(event) ? [event] : [];
  } catch {
    return [];
  }
}

async function readPictures(dir: string): Promise<Record<string, string>> {
  const folder = join(dir, "screenshots");
  const names = await readdir(folder).catch(() => []);
  const pictures = await Promise.all(
    names.map(async (name) => {
      const picture = await readFile(join(folder, name), "base64").catch(() => null);
      // The extra brackets are for flat(), which removes one level: a readable picture leaves its
      // pair of name and content, an unreadable one leaves nothing. The names are those that
      // events carry as screenshot_path.
      return picture === null ? [] : [[name, picture] as const];
    }),
  );
  return Object.fromEntries(pictures.flat());
}
