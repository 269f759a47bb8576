// The tools that run in the page. Their failures are written for the model, which reads them and tries another way.
import { placeToVenueFields } from "@/events/place-to-venue";
import { apiClient } from "@/kernel/api/api-client";
import { areMapsAvailable, isMapsPresent, loadGoogleMaps } from "@/kernel/places/maps-loader";
import { PlacesService } from "@/kernel/places/places-service";
import { uploadToStorage } from "@/kernel/uploads/upload-to-storage";
import { toOwnPath } from "@/kit/values/web-address";
import { IMAGE_TYPES, megabytesOf, readFileAsBase64 } from "../conversation/attachments";
import type { FilePurpose } from "../conversation/log-entry";
import { addressRules, pageContextOf } from "../conversation/page-context";
import { extensionOf, importAdVideo, MIB } from "../protocol/ad-video-import";
import { failureMessage, textOrNull } from "../protocol/outside-value";
import type { AgentToolResult, PlainRecord } from "../protocol/run-records";
import type { ClientToolDeclaration } from "../protocol/turn-protocol";

interface ToolSurroundings {
  signal: AbortSignal;
  /** Fails when the user chooses none. */
  askForFile(purpose: FilePurpose, accept: string): Promise<File>;
}

/**
 * A tool may simply throw or reject: handleWebToolCall turns either into a failed result.
 */
type Tool = (input: PlainRecord, around: ToolSurroundings) => AgentToolResult | Promise<AgentToolResult>;

/**
 * Used twice: runWebAgent sends the list along with the turn, and handleWebToolCall checks
 * caller-injected names against it. A tool added here also needs its entry in TOOLS.
 */
export const webClientToolDeclarations: ClientToolDeclaration[] = [
  {
    name: "desktop_navigate",
    description:
      'Navigate the current dashboard tab to a dashboard-relative path (e.g. "/event/123/details"). Use this AFTER create_event lands so the operator drops onto the new event\'s edit page; or whenever the operator asks to jump to another dashboard page. The "desktop_" prefix is historical — works on web too via the SPA router. Absolute URLs are rejected.',
    input_schema: {
      type: "object",
      properties: { path: { type: "string", description: 'Dashboard-relative path starting with "/".' } },
      required: ["path"],
      additionalProperties: false,
    },
  },
];

/**
 * This only guides the picker. uploadPicture checks the extension again once a file has been
 * chosen.
 */
const IMAGE_ACCEPT = "image/png,image/jpeg,image/webp,image/gif";
const VIDEO_ACCEPT = "video/mp4,video/quicktime,video/webm,.mp4,.mov,.webm";
const LARGEST_IMAGE_MB = 10;

/**
 * Returning `never` lets a call stand after `??` or `||` in an expression, and lets the compiler
 * treat the value as present afterwards.
 */
function fail(message: string): never {
  throw new Error(message);
}

/**
 * Makes a handler for `catch` that puts a start before the message of the failure, or before the
 * fallback where that message is empty.
 */
const failWith =
  (start: string, fallback = "") =>
  (failure: unknown) =>
    fail(start + (failureMessage(failure) || fallback));

/**
 * The checks come before reading and uploading, so a file of the wrong type or size never leaves
 * the page.
 */
async function uploadPicture(purpose: "image" | "flyer", around: ToolSurroundings): Promise<AgentToolResult> {
  const file = await around.askForFile(purpose, IMAGE_ACCEPT);
  const extension = extensionOf(file.name);
  // The type goes by the file's extension, not by what the browser reports, and is also the one
  // stated in the flyer's attachment.
  const media_type =
    IMAGE_TYPES.get(extension) ??
    fail(`Unsupported file type ".${extension}". Allowed: ${[...IMAGE_TYPES.keys()].join(", ")}.`);
  // A file of exactly the limit still passes.
  if (file.size > LARGEST_IMAGE_MB * MIB)
    fail(`File is ${megabytesOf(file.size)} MB; the upload limit is ${LARGEST_IMAGE_MB} MB.`);
  const isFlyer = purpose === "flyer";
  // Only a flyer is read into memory, and before the upload, so that a file that can't be read
  // leaves nothing in storage.
  const data = isFlyer ? await readFileAsBase64(file).catch(failWith("Could not read the selected file: ")) : "";
  const image_url = await uploadToStorage(file, undefined, around.signal).catch(
    failWith(`${isFlyer ? "Flyer" : "Image"} upload failed: `, "S3 upload failed."),
  );
  // Both purposes give back the address of the upload; a flyer also carries the picture itself as
  // an attachment.
  return {
    ok: true,
    summary: file.name,
    data: { image_url, filename: file.name, size_bytes: file.size },
    ...(isFlyer && { _attachments: [{ type: "image", source: { type: "base64", media_type, data } }] }),
  };
}

const importVideo: Tool = async (input, around) => {
  const { signal } = around;
  // Whatever made the choice fail, the model gets this one sentence.
  const pick = (purpose: FilePurpose, accept: string) =>
    around.askForFile(purpose, accept).then(
      (file) => ({ name: file.name, type: file.type, size: file.size, bytes: file }),
      () => fail("The video files were not selected. Choose your video and opening image to continue."),
    );
  // The awaits run in order: the opening image is asked for once the clip is there, and not at all
  // if no clip was chosen.
  const files = { clip: await pick("video", VIDEO_ACCEPT), thumbnail: await pick("openingImage", IMAGE_ACCEPT) };
  const post = async (path: string, body: PlainRecord) => (await apiClient.post(path, body, { signal })).data;
  // The browser's `fetch` fails with an illegal invocation when called as a method of another
  // object, hence the arrow function around it.
  const connection = { ...addressRules(), post, fetch: (url: string, init: RequestInit) => fetch(url, init) };
  const result = await importAdVideo(input, files, connection, signal);
  return result.ok ? { ...result, summary: files.clip.name } : result;
};

const navigate: Tool = async (input) => {
  const path = toOwnPath(input.path) ?? fail('desktop_navigate requires a dashboard-relative path starting with "/".');
  const router = window.__ksRouter;
  if (typeof router?.push !== "function")
    fail(
      "desktop_navigate router bridge is not mounted (open the agent panel first). On the web the panel installs the bridge via AgentRouterBridge.",
    );
  const { href } = location;
  // The async wrapper turns an error thrown at once by `push` into a rejection, so one handler
  // covers both kinds of failure.
  await (async () => router.push(path))().catch(failWith("Navigation failed: "));
  // An unchanged address means failure only if the path leads elsewhere. On /event/5, a call for
  // /event/5 resolves to the same address and succeeds.
  if (location.href === href && new URL(path, href).href !== href)
    fail("The page has unsaved changes, so the user is being asked whether to leave it.");
  return { ok: true, summary: path, data: { path, surface: "web" } };
};

/**
 * A failed load is swallowed because the check after it decides: what counts is whether Maps is
 * present. Where Maps isn't available at all, the service is handed out without loading anything.
 */
async function placesFor(job: "search" | "resolution"): Promise<PlacesService> {
  if (areMapsAvailable()) {
    await loadGoogleMaps().catch(() => {});
    if (!isMapsPresent()) fail(`Google Maps JS API is not loaded yet. Falling back to server-side venue ${job}.`);
  }
  return new PlacesService();
}

const searchVenues: Tool = async (input) => {
  // `||` rather than `??`, so that a query of nothing but spaces is refused as well.
  const query = textOrNull(input.query)?.trim() || fail("A `query` string is required.");
  if (query.length > 200) fail("Query is too long (max 200 chars). Shorten it and try again.");
  // The handler hangs on the search alone. A failure in placesFor keeps its own message, without
  // this start.
  const hits = await (await placesFor("search")).searchPlaces(query).catch(failWith("Could not search venues: "));
  // The `place_id` given here is what resolve_venue takes as its input.
  const candidates = hits.map(({ placeId, mainText, secondaryText, types }) => ({
    place_id: placeId,
    name: mainText,
    secondary_text: secondaryText,
    types,
  }));
  // No hits are still a success, with an empty list and a count of 0.
  const summary = candidates.map(({ name }) => name).join(", ");
  return { ok: true, summary, data: { query, candidates, count: candidates.length } };
};

const resolveVenue: Tool = async (input) => {
  const place_id = textOrNull(input.place_id)?.trim() || fail("A `place_id` string is required.");
  const places = await placesFor("resolution");
  const venue = placeToVenueFields(await places.getPlaceDetails(place_id).catch(failWith("Could not resolve venue: ")));
  return { ok: true, summary: venue.venueName, data: { place_id, venue } };
};

/**
 * A map, not a plain object: the name comes from outside, and one such as "constructor" would find
 * something on an object.
 */
const TOOLS = new Map<string, Tool>([
  [
    "get_dashboard_context",
    () => ({ ok: true, summary: document.title, data: { ...pageContextOf(), title: document.title } }),
  ],
  ["upload_image", (_, around) => uploadPicture("image", around)],
  ["read_event_flyer", (_, around) => uploadPicture("flyer", around)],
  ["upload_meta_ads_video_import", importVideo],
  ["desktop_navigate", navigate],
  ["search_venues", searchVenues],
  ["resolve_venue", resolveVenue],
]);

/** Never fails. */
export async function handleWebToolCall(
  name: string,
  input: PlainRecord,
  isCallerInjected: boolean,
  around: ToolSurroundings,
): Promise<AgentToolResult> {
  try {
    // An injected name must be among the declared tools. "search_venues" is refused here when
    // injected, although TOOLS has it.
    if (isCallerInjected && !webClientToolDeclarations.some((declared) => declared.name === name))
      fail(
        `The web agent doesn't ship the '${name}' tool. Caller-injected client tools (computer / page_* / desktop_*) are desktop-only; tell the user the task needs the desktop app.`,
      );
    // The `await` is needed: without it a rejected promise would be returned past the `catch`, and
    // the call could fail after all.
    return await (TOOLS.get(name) ?? fail(`Unknown server-manifest client tool: ${name}`))(input, around);
  } catch (failure) {
    return { ok: false, error: failureMessage(failure) || `${name} failed.` };
  }
}
