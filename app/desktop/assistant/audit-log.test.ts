/*
 * Runs the audit log on a real temporary folder and looks at what lies on the disk or is read back
 * from it. Each test has a fresh folder that is deleted afterwards. Recording an event gives
 * nothing to wait for, so the tests close the run before they look at its files.
 */
import { appendFile, mkdir, mkdtemp, readdir, readFile, rm, utimes, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { AuditLog, pictureName } from "./audit-log";

/**
 * Has the form that read() demands; any other id would give null.
 */
const ID = "run-1700000000000-1";
const PIXEL = "iVBORw0KGgo=";
const usage = { input_tokens: 12, output_tokens: 3 };
let folder: string;
let root: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "audit-"));
  // Not created here: the log has to make its own root, and the last line of the forgetting test
  // relies on its absence.
  root = join(folder, "runs");
});
afterEach(() => rm(folder, { recursive: true }));

test("a run is read back as it went, without pictures in its lines", async () => {
  const log = new AuditLog(root);
  await log.begin(ID, "Publish the spring party");
  log.record({
    runId: ID,
    type: "tool_use",
    toolId: "toolu/01:ab",
    toolName: "computer",
    input: { action: "screenshot" },
  });
  log.record({
    runId: ID,
    type: "tool_result",
    toolId: "toolu/01:ab",
    toolName: "computer",
    ok: true,
    screenshot: PIXEL,
  });
  // Forty events without a pause between them would show it if writes overtook one another.
  for (let i = 0; i < 40; i++) log.record({ runId: ID, type: "text_delta", text: String(i) });
  log.record({ runId: ID, type: "done", reason: "end_turn", usage });
  await log.close(ID);
  // Stands for a line that was only half written. It must be skipped without spoiling the lines
  // before it.
  await appendFile(join(root, ID, "events.jsonl"), '{"cut off\n');

  const run = await log.read(ID);
  expect(run?.metadata).toMatchObject({ toolCallCount: 1, screenshotCount: 1, reason: "end_turn", usage });
  expect(run?.events[1]).toMatchObject({ ok: true, screenshot_path: "tool-toolu_01_ab.png" });
  expect(run?.events[1]).not.toHaveProperty("screenshot");
  // The tool's call and its result are events 0 and 1, so the texts are 2 to 41.
  expect(run?.events.slice(2, 42).map(({ text }) => text)).toEqual(Array.from({ length: 40 }, (_, i) => String(i)));
  expect(run?.screenshots).toEqual({ "tool-toolu_01_ab.png": PIXEL });
});

test("nothing that was typed or answered, and no authentication, reaches the disk", async () => {
  const log = new AuditLog(root);
  const secret = "hunter2-plain";
  const typed = { action: "type", text: secret };
  await log.begin(ID, "Sign me in");
  log.record({ runId: ID, type: "tool_use", toolId: "1", toolName: "computer", input: typed });
  // The secret also sits inside a longer sentence, where hiding the "text" field alone would miss
  // it.
  const asked = { ...typed, _about: `Use ${secret}?` };
  log.record({ runId: ID, type: "awaiting_approval", toolId: "1", toolName: "computer", input: asked, reason: "" });
  log.record({
    runId: ID,
    type: "tool_result",
    toolId: "1",
    toolName: "computer",
    ok: true,
    summary: `type "${secret}"`,
  });
  log.record({ runId: ID, type: "tool_use", toolId: "2", toolName: "add_hook", input: { list: [{ apiKey: secret }] } });
  log.record({ runId: ID, type: "tool_result", toolId: "3", toolName: "request_help", ok: true, summary: secret });
  log.record({ runId: ID, type: "awaiting_sca", toolId: "4", scaSessionCode: secret, userEmail: "a@b.example" });
  await log.close(ID);
  const lines = await readFile(join(root, ID, "events.jsonl"), "utf8");
  // Six events were recorded; awaiting_sca leaves no line at all.
  expect(lines.trim().split("\n")).toHaveLength(5);
  expect(lines).not.toContain(secret);
});

test("the newest runs stay, listed newest first, damaged ones left out", async () => {
  const log = new AuditLog(root, 3);
  for (const n of [1, 2, 3]) {
    await mkdir(join(root, `run-${n}-0`), { recursive: true });
    const metadata = { runId: `run-${n}-0`, startedAt: `2026-01-0${n}T10:00:00.000Z` };
    // Run 3 can't be parsed, so it is missing from the list, yet its folder still counts towards
    // the three that are kept.
    await writeFile(join(root, `run-${n}-0`, "metadata.json"), n === 3 ? "{" : JSON.stringify(metadata));
    // Has to come after the files are written, since adding a file to a folder changes the
    // folder's time.
    await utimes(join(root, `run-${n}-0`), n, n);
  }
  await log.begin(ID, "And another");
  // begin() doesn't wait for old runs to be deleted, hence the polling. Four folders with room for
  // three cost the oldest, run-1-0.
  await expect.poll(() => readdir(root)).toEqual([ID, "run-2-0", "run-3-0"]);
  await log.close(ID);
  expect((await log.list()).map(({ runId }) => runId)).toEqual([ID, "run-2-0"]);
});

test("only a run's own folder can be read", async () => {
  const log = new AuditLog(root);
  // The files in this folder are valid, so a null can only come from the refused id.
  await mkdir(join(folder, "elsewhere"));
  await writeFile(join(folder, "elsewhere", "metadata.json"), '{"runId":"x","startedAt":"x"}');
  await writeFile(join(folder, "elsewhere", "events.jsonl"), "");
  // The second id begins like a real one, and the last is well formed but has no folder.
  for (const id of ["../elsewhere", "run-1-1/../../elsewhere", "", "run-9-9"]) expect(await log.read(id)).toBeNull();
  expect(await log.list()).toEqual([]);
});

test("forgetting deletes every run, also one that still writes", async () => {
  const log = new AuditLog(root);
  await log.begin(ID, "Forget me");
  for (let i = 0; i < 20; i++) log.record({ runId: ID, type: "text_delta", text: "…" });
  await log.forget();
  // The run is no longer open, so neither this event nor the close may create the root again.
  log.record({ runId: ID, type: "done", reason: "cancelled", usage });
  await log.close(ID);
  expect(await readdir(folder)).toEqual([]);
});

// An empty id gets a name too, each of the six dots and slashes in "../../up" becomes an
// underscore, and 80 characters are cut to 64.
test.each([
  ["", "tool-unknown.png"],
  ["../../up", "tool-______up.png"],
  ["x".repeat(80), `tool-${"x".repeat(64)}.png`],
])("the picture of the tool call %j", (toolId, name) => {
  expect(pictureName(toolId)).toBe(name);
});
