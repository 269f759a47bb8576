/*
 * Checks the import of an ad's clip and thumbnail against a connection made of mocks, so no
 * request leaves the process. The constants describe one import in which the request, the files
 * and the server's answer agree. importWith changes parts of that answer or of the request, runs
 * the import and hands back the recorded calls with the result. Cases of refusal can then show
 * that nothing was uploaded, or nothing completed.
 */
import { expect, test, vi } from "vitest";
import {
  checkPickedFile,
  IMPORT_FAILED,
  importAdVideo,
  MIB,
  type ImportConnection,
} from "../../../src/assistant/protocol/ad-video-import";

/**
 * The 20 is the campaign of the input and the 300 the id of the import in the answer. A full key
 * adds 32 characters and the kind of file, as form() does.
 */
const PREFIX = "meta-acquisition/video-staging/1/20/300/";
const input = { campaign_id: 20, copy_source_ad_id: 5, idempotency_key: "once", landing_page_id: 9 };
/**
 * The size has to stay the length of "abc". The type is empty by default, so "video/mp4" in the
 * first test's request comes from the file's extension.
 */
const file = (name: string, type = "") => ({ name, type, size: 3, bytes: new Blob(["abc"]) });
const files = { clip: file("clip.mp4"), thumbnail: file("still.png") };

/**
 * The options let a case spoil the address or the length of the key and leave the rest of the form
 * valid.
 */
const form = (
  kind: string,
  type: string,
  { action = "https://storage.example/ads", digits = "a".repeat(32) } = {},
) => ({
  attributes: { action },
  fields: { key: `${PREFIX}${digits}-${kind}`, "Content-Type": type },
});
const destination = { origin: "https://storage.example", key_prefix: PREFIX, path: "/ads" };
/**
 * Key, names, sizes and types repeat those of input and files, so a single changed field is enough
 * for a mismatch.
 */
const receiving = {
  id: 300,
  revision: 1,
  state: "receiving",
  idempotency_key: "once",
  clip_filename: "clip.mp4",
  original_clip_size_bytes: 3,
  original_clip_mime_type: "video/mp4",
  thumbnail_filename: "still.png",
  original_thumbnail_size_bytes: 3,
  original_thumbnail_mime_type: "image/png",
  upload_forms: { clip: form("clip", "video/mp4"), thumbnail: form("thumbnail", "image/png") },
  upload_destination: destination,
};
/**
 * importWith merges only the top level, so the clip's form has to be repeated here or it would be
 * lost.
 */
const withThumbnail = (thumbnail: object) => ({ upload_forms: { ...receiving.upload_forms, thumbnail } });

async function importWith(changes: object, { status = 204, given = {} } = {}) {
  // The order counts: the first answer belongs to the creation of the import, the second to its
  // completion.
  const post = vi
    .fn<ImportConnection["post"]>()
    .mockResolvedValueOnce({ data: { ...receiving, ...changes } })
    .mockResolvedValueOnce({ data: { ...receiving, revision: 2, state: "ready", asset_digest: { not: "plain" } } });
  // A 204 response must have no body, hence null; the constructor throws otherwise.
  const fetch = vi.fn<ImportConnection["fetch"]>(async () => new Response(null, { status }));
  const connection = { post, fetch, allowsLoopback: false };
  return {
    post,
    fetch,
    result: await importAdVideo({ ...input, ...given }, files, connection, new AbortController().signal),
  };
}

test("both files go to the storage without credentials, and the model learns nothing of the forms", async () => {
  const { post, fetch, result } = await importWith({});
  // toEqual allows no extra field, so the forms and the asset_digest of the second answer must
  // both be gone.
  expect(result).toEqual({
    ok: true,
    data: { video_review: { id: 300, revision: 2, state: "ready", idempotency_key: "once" } },
  });
  const safely = ["https://storage.example/ads", { credentials: "omit", redirect: "error" }];
  expect(fetch.mock.calls).toMatchObject([safely, safely]);
  expect(post.mock.calls).toMatchObject([
    ["/admin/meta-ads/campaigns/20/video-imports", { landing_page_id: 9, clip: { mime_type: "video/mp4" } }],
    ["/admin/meta-ads/video-imports/300/complete", { expected_revision: 1, idempotency_key: "once" }],
  ]);
});

// The last case swaps the address everywhere at once. Forms and destination still agree with each
// other, which leaves the unencrypted loopback address as the reason to refuse.
test.each([
  ["another import's key", { idempotency_key: "other" }],
  ["another file", { original_clip_size_bytes: 4 }],
  ["a short key", withThumbnail(form("thumbnail", "image/png", { digits: "a".repeat(31) }))],
  ["the other file's key", withThumbnail(form("clip", "image/png"))],
  ["another type", withThumbnail(form("thumbnail", "text/html"))],
  ["another origin", withThumbnail(form("thumbnail", "image/png", { action: "https://elsewhere.example/ads" }))],
  ["another path", withThumbnail(form("thumbnail", "image/png", { action: "https://storage.example/public" }))],
  ["a query", withThumbnail(form("thumbnail", "image/png", { action: "https://storage.example/ads?acl" }))],
  ["a prefix that matches anything", { upload_destination: { ...destination, key_prefix: ".*" } }],
  [
    "a storage without encryption",
    JSON.parse(JSON.stringify(receiving).replaceAll("https://storage.example", "http://127.0.0.1:9")),
  ],
])("an answer with %s uploads nothing", async (_, changes) => {
  const { fetch, result } = await importWith(changes);
  expect(result).toEqual({ ok: false, error: IMPORT_FAILED });
  expect(fetch).not.toHaveBeenCalled();
});

test("a refused upload completes nothing, a finished import uploads nothing, and an id can't change the path", async () => {
  // One post means that the import was created and its completion never asked for.
  const refused = await importWith({}, { status: 403 });
  expect([refused.result.ok, refused.post.mock.calls.length]).toEqual([false, 1]);
  const finished = await importWith({ state: "ready" });
  expect([finished.result.ok, finished.fetch.mock.calls.length]).toEqual([true, 0]);
  // The id would climb out of the campaign's path if it were put in as it is, so not even the
  // first request may be made.
  expect((await importWith({}, { given: { campaign_id: "1/../../users" } })).post).not.toHaveBeenCalled();
});

// Case and spaces around a declared type don't matter, and "application/octet-stream" counts as no
// declaration. The limit itself, 256 MiB, is still allowed and one byte more is not. A type that
// contradicts the extension is refused, as is a name without a dot.
test.each([
  ["clip.MOV", "", 3, "video/quicktime"],
  ["clip.mp4", " Video/X-M4V", 3, "video/mp4"],
  ["clip.webm", "application/octet-stream", 256 * MIB, "video/webm"],
  ["clip.webm", "", 256 * MIB + 1, IMPORT_FAILED],
  ["clip.mov", "video/mp4", 3, IMPORT_FAILED],
  ["mp4", "", 3, IMPORT_FAILED],
])("the video %s, declared %j with %d bytes, gives %s", (name, type, size, expected) => {
  // An own property hides the Blob's real size, so the limit is tested without holding 256 MiB in
  // memory.
  const bytes = Object.defineProperty(new Blob(), "size", { value: size });
  // A refusal is thrown; turning it into a value lets one table hold both outcomes.
  const outcome = () => {
    try {
      return checkPickedFile({ name, type, size, bytes }, "clip").mime_type;
    } catch {
      return IMPORT_FAILED;
    }
  };
  expect(outcome()).toBe(expected);
});
