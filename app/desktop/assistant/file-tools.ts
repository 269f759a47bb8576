// The tools that need a file of the user's. The user picks it in the system's own dialog: the model never names a path.
import { openAsBlob } from "node:fs";
import { readFile, stat } from "node:fs/promises";
import { basename } from "node:path";
import { app, dialog, type OpenDialogOptions } from "electron";
import { windowOfTab } from "../tabs";
import {
  extensionOf,
  IMPORT_FILES,
  importAdVideo,
  MIB,
  type ImportFileKind,
  type PickedFile,
} from "../../../src/assistant/protocol/ad-video-import";
import type { AgentRun } from "./agent-run";
import { readSessionHeader, trustedApiBase } from "./api-access";
import { failureMessage, isFilledText, isRecord } from "../../../src/assistant/protocol/outside-value";
import type { AgentToolResult, PlainRecord } from "../../../src/assistant/protocol/run-records";

const JSON_API = "application/vnd.api+json";
/**
 * Maps a file extension to its media type. The keys also serve as the dialog's filter.
 */
const IMAGE_TYPES = IMPORT_FILES.thumbnail.types;
const LARGEST_IMAGE = 10 * MIB;

/**
 * Takes no input of the call, so a path that the model sends has no effect. The steps depend on
 * each other: the closed tab and the CDN address are checked before a dialog opens, the form is
 * requested for the picked name, and the address is built from the form's `dest` only after
 * storage has accepted the file.
 */
export async function uploadImageTool(run: AgentRun): Promise<AgentToolResult> {
  const { cdnUrl } = run.request;
  try {
    if (run.page.isDestroyed()) throw new Error("Tab was closed before upload could start.");
    if (!isFilledText(cdnUrl))
      throw new Error(
        "Upload is unavailable: the desktop client did not receive a CDN URL at start time. Ask an admin to verify the desktop build has KSR_PUBLIC_CDN_URL set.",
      );
    const image = await pickImage(run);
    const form = await requestStorageForm(run, image.name);
    await postToStorage(form, image, run.signal);
    // Exactly one slash joins the two: "base//" and "/a/b.png" give "base/a/b.png".
    const image_url = `${cdnUrl.replace(/\/+$/, "")}/${String(form.dest).replace(/^\//, "")}`;
    return { ok: true, data: { image_url, filename: image.name, size_bytes: image.size } };
  } catch (failure) {
    return { ok: false, error: failureMessage(failure) };
  }
}

async function pickImage(run: AgentRun): Promise<File> {
  const extensions = [...IMAGE_TYPES.keys()];
  const path = await pickPath(run, "Select an image to upload", { name: "Images", extensions });
  if (path === undefined) throw new Error("User cancelled the file picker.");
  const name = basename(path);
  const type = IMAGE_TYPES.get(extensionOf(name));
  // The dialog's filter alone doesn't settle the type, so the extension is looked up again.
  if (!type) throw new Error(`Unsupported file type ".${extensionOf(name)}". Allowed: ${extensions.join(", ")}.`);
  const unreadable = failWith("Could not read the selected file: ");
  // The size is taken before the content is read, so a file over the limit never gets loaded into
  // memory.
  const { size } = await stat(path).catch(unreadable);
  if (size > LARGEST_IMAGE)
    throw new Error(`File is ${Math.round((size / MIB) * 10) / 10} MB; the upload limit is ${LARGEST_IMAGE / MIB} MB.`);
  return new File([await readFile(path).catch(unreadable)], name, { type });
}

async function requestStorageForm(run: AgentRun, filename: string): Promise<PlainRecord> {
  // A session header that can't be read isn't fatal here: the request goes out without it, still
  // with the cookies of the tab's session, and the server's answer decides.
  const session = await readSessionHeader(run.page, run.request.apiBase).catch(() => ({}));
  const answer = await postToApi(run, "/uploads/", { filename }, session).catch(
    failWith("Network error while requesting the presigned URL: "),
  );
  if (!answer.ok) throw await refusal("Could not get a presigned upload URL", answer);
  // An answer that isn't JSON becomes null and ends in the same error as one that lacks `url` or
  // `dest`.
  const form: unknown = await answer.json().catch(() => null);
  if (!isRecord(form) || !isFilledText(form.url) || !isFilledText(form.dest))
    throw new Error("Could not get a presigned upload URL: the answer holds none.");
  return form;
}

async function postToStorage(form: PlainRecord, file: File, signal: AbortSignal): Promise<void> {
  const { aws, key, policy, signature, contentType } = form;
  const fields = { AWSAccessKeyId: aws, acl: "public-read", success_action_status: "200", key, policy, signature };
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) body.append(name, String(value));
  if (isFilledText(contentType)) body.append("Content-Type", contentType);
  // The file has to come last, because S3 ignores the form fields that follow it.
  body.append("file", file);
  const answer = await fetch(String(form.url), { method: "POST", body, signal }).catch(
    failWith("Network error during S3 upload: "),
  );
  if (!answer.ok) throw await refusal("S3 upload failed", answer);
}

export async function pickAndImportAdVideo(run: AgentRun, input: PlainRecord): Promise<AgentToolResult> {
  // A cancelled dialog, a wrong type and an unreadable file all end in the one message below, so
  // the reasons thrown further down don't reach the model.
  const files = await pickAdFiles(run).catch(() => null);
  if (!files)
    return {
      ok: false,
      error: "The video files could not be selected or read. Choose your video and opening image to continue.",
    };

  async function post(path: string, body: PlainRecord): Promise<unknown> {
    // The header is read anew for each request, since the session can change or run out while the
    // user is picking. Unlike for an image, a failure to read it fails the request.
    const answer = await postToApi(run, path, body, await readSessionHeader(run.page, run.request.apiBase));
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    return answer.json();
  }
  return importAdVideo(input, files, { post, fetch, allowsLoopback: !app.isPackaged }, run.signal);
}

/**
 * The awaits run in the order of the properties: the video's dialog comes first, and the image's
 * opens only once a fitting video was picked.
 */
async function pickAdFiles(run: AgentRun): Promise<Record<ImportFileKind, PickedFile>> {
  const { videoTitle, videoFilter, imageTitle, imageFilter } = run.request.videoPickerLabels ?? {};
  return {
    clip: await pickAdFile(run, "clip", label(videoTitle, "Select your ad video"), label(videoFilter, "Videos")),
    thumbnail: await pickAdFile(
      run,
      "thumbnail",
      label(imageTitle, "Select your opening image"),
      label(imageFilter, "Images"),
    ),
  };
}

async function pickAdFile(run: AgentRun, kind: ImportFileKind, title: string, filter: string): Promise<PickedFile> {
  const { types, largest } = IMPORT_FILES[kind];
  const path = await pickPath(run, title, { name: filter, extensions: [...types.keys()] });
  if (path === undefined) throw new Error("nothing was picked");
  const name = basename(path);
  const type = types.get(extensionOf(name));
  const found = await stat(path);
  // A file of exactly the largest size still passes; an empty one or a folder doesn't.
  if (!type || !found.isFile() || found.size === 0 || found.size > largest) throw new Error("the file doesn't fit");
  // The blob is backed by the file and read on demand, so a long video isn't held in memory. The
  // file has to stay unchanged until it has been read.
  return { name, type, size: found.size, bytes: await openAsBlob(path, { type }) };
}

function label(given: unknown, otherwise: string): string {
  // The length counts surrounding spaces too: 200 characters pass, 201 don't. A label with a line
  // break is replaced as a whole, not shortened.
  const fits = typeof given === "string" && given.trim() !== "" && given.length <= 200 && !/[\r\n]/.test(given);
  return fits ? given : otherwise;
}

type FileFilter = NonNullable<OpenDialogOptions["filters"]>[number];

/** Nothing when the user cancels, or the run ends while the dialog is open. */
async function pickPath({ page, signal }: AgentRun, title: string, filter: FileFilter): Promise<string | undefined> {
  const window = windowOfTab(page);
  // A signal that has already aborted fires no further event, so without this check the race below
  // would wait for the dialog alone.
  if (!window || signal.aborted) return undefined;
  // The end of the run settles the race but doesn't close the dialog; what the user picks in it
  // afterwards is ignored.
  const picked = await Promise.race([
    dialog.showOpenDialog(window, { title, filters: [filter], properties: ["openFile"] }),
    new Promise<null>((ended) => signal.addEventListener("abort", () => ended(null), { once: true })),
  ]);
  return picked && !picked.canceled && picked.filePaths.length === 1 ? picked.filePaths[0] : undefined;
}

async function postToApi(
  { page, request, signal }: AgentRun,
  path: string,
  body: PlainRecord,
  session: Record<string, string>,
): Promise<Response> {
  const base = trustedApiBase(request.apiBase);
  // Thrown before anything is sent, so the session header and the cookies go to no address that
  // `trustedApiBase` turns down.
  if (!base) throw new Error("authentication");
  return page.session.fetch(`${base}/api${path}`, {
    method: "POST",
    credentials: "include",
    headers: { ...session, Accept: JSON_API, "Content-Type": JSON_API },
    body: JSON.stringify(body),
    redirect: "error",
    signal,
  });
}

/**
 * Keeps the first 200 characters of the answer's body. If the body can't be read, the status
 * stands alone.
 */
async function refusal(what: string, answer: Response): Promise<Error> {
  const text = await answer.text().catch(() => "");
  return new Error(`${what} (HTTP ${answer.status}). ${text.slice(0, 200)}`);
}

/**
 * Made for `.catch`: it puts the step that failed before the reason. As it returns never, the
 * awaited value keeps its type.
 */
const failWith =
  (beginning: string) =>
  (failure: unknown): never => {
    throw new Error(beginning + failureMessage(failure));
  };
