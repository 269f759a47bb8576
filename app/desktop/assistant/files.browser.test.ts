/*
 * Runs the file tools in a started shell, with real files in a scratch folder and a queue,
 * `filesToPick`, that answers the file dialogs in their place. Each entry answers one dialog, so
 * the entries have to be queued in the order in which the dialogs open. The first test covers the
 * image upload and its refusals, the second the import of a video with its opening image,
 * including a cancelled run and a session that runs out.
 */
import { createHash } from "node:crypto";
import { truncateSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { scratchFolder, until } from "../test-shell";
import { IMPORT_FAILED, MIB } from "../../../src/assistant/protocol/ad-video-import";
import { inTurn, SESSION_ENTRY, startAssistantShell } from "./test-runs";

function fileOnDisk(name: string, size?: number): string {
  const path = join(scratchFolder(), name);
  writeFileSync(path, `the bytes of ${name}`);
  // Truncating to a larger size fills the file up with zero bytes, so a huge file needs no
  // content; a size of 0 empties it.
  if (size !== undefined) truncateSync(path, size);
  return path;
}

test("the image that the user picks is uploaded, and what can't be says why", async () => {
  const { shell, panel } = await startAssistantShell();
  const upload = async (picked: string[], request = {}) => {
    // Replaces whatever an earlier call left in the queue, such as the entry of a run that opened
    // no dialog.
    void shell.desk.filesToPick.splice(0, Infinity, picked);
    await panel.start(inTurn(["upload_image", { path: "/etc/passwd" }]), request);
    return (await panel.outcome()).results[0];
  };

  expect((await upload([], { cdnUrl: "" }))?.error).toMatch(/^Upload is unavailable/);
  expect(shell.desk.fileDialogs).toEqual([]);

  const data = (await upload([fileOnDisk("Poster.PNG")]))?.data;
  // 13 characters of "the bytes of " and 10 of the name make 23. The capital extension is accepted
  // and the name keeps its case.
  expect(data).toMatchObject({ filename: "Poster.PNG", size_bytes: 23 });
  expect(await (await fetch(String(data?.image_url))).text()).toBe("the bytes of Poster.PNG");

  for (const [picked, error] of [
    [[], "User cancelled the file picker."],
    [[fileOnDisk("notes.txt")], 'Unsupported file type ".txt". Allowed: png, jpg, jpeg, webp, gif.'],
    [[fileOnDisk("huge.jpg", 12.5 * MIB)], "File is 12.5 MB; the upload limit is 10 MB."],
    [[join(scratchFolder(), "gone.png")], "Could not read the selected file: ENOENT"],
  ] as const)
    expect((await upload([...picked]))?.error).toContain(error);
});

test("an ad video and its opening image are imported, as long as the session holds", async () => {
  const { shell, panel } = await startAssistantShell();

  shell.desk.filesToPick.push([fileOnDisk("clip.MOV")], [fileOnDisk("still.jpg")]);
  await panel.start("Import my video", { videoPickerLabels: { videoTitle: "Video wählen", imageTitle: "Two\nlines" } });
  expect((await panel.outcome()).results[0]?.data?.video_review).toMatchObject({
    state: "ready",
    revision: 2,
    asset_digest: createHash("sha256").update("the bytes of clip.MOV").digest("hex"),
  });
  // The title with a line break gave way to the default one.
  expect(shell.desk.fileDialogs.map(({ title }) => title)).toEqual(["Video wählen", "Select your opening image"]);

  shell.desk.filesToPick.push([fileOnDisk("empty.mp4", 0)]);
  await panel.start("Import my video");
  expect((await panel.outcome()).text).toMatch(/^The video files could not be selected or read/);

  // A dialog that stays open holds no run that was cancelled.
  shell.desk.filesToPick.push(new Promise(() => {}));
  const waiting = await panel.start("Import my video");
  // An empty queue means that the dialog has taken its entry, so the cancellation arrives while it
  // is open.
  await until(() => expect(shell.desk.filesToPick).toEqual([]));
  await panel.call("cancel", waiting);
  expect((await panel.outcome()).reason).toBe("cancelled");

  // The session runs out while the user is picking.
  let pick = (_paths: string[]): void => undefined;
  shell.desk.filesToPick.push(new Promise((picked) => (pick = picked)), [fileOnDisk("still.jpg")]);
  await panel.start("Import my video");
  await panel.next("tool_use");
  // Has to happen before `pick` is called: the tool is then still waiting for the video, and its
  // first request comes after the expiry.
  await panel.page.evaluate((key) => {
    localStorage.setItem(key, JSON.stringify({ ...JSON.parse(localStorage.getItem(key)!), expiresAt: 1 }));
  }, SESSION_ENTRY);
  pick([fileOnDisk("clip.mp4")]);
  expect((await panel.outcome()).results[0]?.error).toBe(IMPORT_FAILED);
});
